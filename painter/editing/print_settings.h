// How an object is printed, as the page of it says.
#pragma once

#include "dialogs/presentation/print_options.h"
#include "engine/object/model.h"
#include "painter/object/painter.h"

PZV_PRINTSPEC pzvPrintSpecOf(const PZV_PAINTER& painter);
bool pzvInvokePrintSpecUpdate(PZV_PAINTER& painter, const PZV_PRINTSPEC& settings);

// Into the object's header. What stays as it was isn't written; false when all does.
bool pzvStorePrintSettings(const PZV_PRINTSPEC& settings, zve::Element& header);
