// Pens, brushes, fonts, bitmaps and regions behind their handles.
#pragma once

#include <QRegion>
#include <memory>
#include <variant>

#include "win32/gdi.h"
#include "win32/gdi/font.h"
#include "win32/gdi/raster.h"

namespace win32 {

struct Pen {
    int style = PS_SOLID;
    int width = 1;
    COLORREF color = 0;
};

using FontPointer = std::shared_ptr<Font>;
using RasterPointer = std::shared_ptr<Raster>;

struct Brush {
    // Only metafiles have tiles, and they are drawn in memory, also for paper.
    enum class Kind { Null, Solid, Hatch, Tile };
    Kind kind = Kind::Solid;
    COLORREF color = RGB(255, 255, 255);
    int hatch = 0;
    RasterPointer tile = nullptr;
};

using DrawingObject = std::variant<Pen, Brush, FontPointer, RasterPointer, QRegion>;

HGDIOBJ AddObject(DrawingObject object);
// Null for a stale handle and for one of another kind.
template <class Kind>
Kind* FindObject(HGDIOBJ handle);

const FontPointer& DefaultFont();

}  // namespace win32
