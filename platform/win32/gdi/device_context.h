// What stands behind an HDC.
#pragma once

#include <memory>
#include <vector>

#include "win32/gdi/canvas.h"

namespace win32 {

class Printout;

struct DeviceContext {
    enum class Kind { Window, Memory, Printer };

    DeviceContext(Kind kind, std::unique_ptr<Canvas> canvas);
    // What may be drawn on at all; a clip region chosen by the caller narrows it.
    void setVisible(const QRegion& region);
    void updateClip();

    Kind kind;
    std::unique_ptr<Canvas> canvas;
    QRegion visible;
    DrawState state;
    std::vector<DrawState> saved;
    HBITMAP bitmap = nullptr;
    Printout* printout = nullptr;
};

HDC AddContext(std::unique_ptr<DeviceContext> context);
DeviceContext* FindContext(HDC dc);
bool RemoveContext(HDC dc);

}  // namespace win32
