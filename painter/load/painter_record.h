// Makes painters' records whole, ready to take an object.
#pragma once

#include "dialogs/presentation/grid_options.h"
#include "painter/object/painter.h"

// What each painter has of its own beside the host's services: publisher, undo stack and drop service.
std::shared_ptr<KXServiceRegistry> pzvCreateServices(const KX_APPRECORD* app);

// Makes the record with its surface, bound to the design view's window. The caller destroys the record before
// that window.
std::unique_ptr<PZV_PAINTER> pzvCreatePainterRecord(KX_APPRECORD* app,
                                                    std::shared_ptr<KXServiceRegistry> services,
                                                    HWND designWindow, HWND documentWindow);
// How the surface helps to place controls.
void pzvUseGridOptions(HWND surface, const PZV_GRIDOPTIONS& options);
// Connects to the program's database, which may ask the person. False: there is no connection.
bool pzvConnect(PZV_PAINTER& painter);
// For an object that is only printed: its surface is hidden, and the caller destroys it after the record.
std::unique_ptr<PZV_PAINTER> pzvCreatePrintRecord(KX_APPRECORD* app);
