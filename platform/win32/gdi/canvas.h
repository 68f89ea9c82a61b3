// What a device context draws on: pixels in memory or the pages of a printer. Positions are the device's.
#pragma once

#include <QColor>
#include <QPainterPath>
#include <QRegion>
#include <optional>
#include <span>

#include "win32/gdi/objects.h"

namespace win32 {

struct DrawState {
    Pen pen;
    Brush brush;
    FontPointer font;
    HPEN penHandle = nullptr;
    HBRUSH brushHandle = nullptr;
    HFONT fontHandle = nullptr;
    int operation = R2_COPYPEN;
    int backgroundMode = OPAQUE;
    COLORREF background = RGB(255, 255, 255);
    COLORREF textColor = 0;
    POINT position;
    std::optional<QRegion> clip;
    // How many pixels of the canvas make a thin line, and a dot of a dashed or hatched one.
    int dot = 1;
};

enum class ArcKind { Arc, Chord, Pie };
// Counter-clockwise between two rays from the middle.
QPainterPath ArcPath(ArcKind kind, const QRectF& box, POINT start, POINT end);

class Canvas {
  public:
    virtual ~Canvas() = default;

    virtual QRect area() const = 0;
    virtual void setClip(const QRegion& clip) = 0;
    virtual void fill(const RECT& rect, const Brush& brush, const DrawState& state) = 0;
    // Thin lines around what is inside.
    virtual void frame(const RECT& rect, const Brush& brush, const DrawState& state);
    // A rectangle with rounded corners, up to a full ellipse.
    virtual void box(const RECT& rect, SIZE corner, const DrawState& state) = 0;
    virtual void arc(ArcKind kind, const RECT& rect, POINT start, POINT end, const DrawState& state) = 0;
    // Without the last pixel.
    virtual void line(std::span<const POINT> points, const DrawState& state) = 0;
    virtual void polygon(std::span<const POINT> points, const DrawState& state) = 0;
    // With smooth edges; in pixels of the device, also on scaled displays.
    virtual void smooth(const QPainterPath& path, const QColor& color) = 0;
    virtual void text(POINT corner, std::string_view text, bool rightToLeft, const DrawState& state) = 0;
    // One line that is as wide.
    virtual void spreadLine(POINT corner, int width, std::string_view line, const DrawState& state) = 0;
    // Copies pixels by a raster operation.
    virtual void copy(const RECT& target, const Raster& source, POINT from, DWORD operation) = 0;
    // Lets the picture's transparent pixels show what is below, and stretches it.
    virtual void picture(const RECT& target, const RasterPointer& source) = 0;
    // Null where pixels can't be read.
    virtual Raster* raster() { return nullptr; }
    PixelScale scale() { return raster() ? raster()->scale() : PixelScale(); }
};

}  // namespace win32
