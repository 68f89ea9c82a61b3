// Drawing at the resolution of a scaled display: callers go on counting in pixels of 96 dpi. Fills meet
// without gaps; thin lines are equally wide wherever they stand.
#pragma once

#include "win32/gdi/raster_canvas.h"

namespace win32 {

class ScaledCanvas final : public Canvas {
  public:
    explicit ScaledCanvas(RasterPointer raster);

    QRect area() const override;
    void setClip(const QRegion& clip) override;
    void fill(const RECT& rect, const Brush& brush, const DrawState& state) override;
    void frame(const RECT& rect, const Brush& brush, const DrawState& state) override;
    void box(const RECT& rect, SIZE corner, const DrawState& state) override;
    void arc(ArcKind kind, const RECT& rect, POINT start, POINT end, const DrawState& state) override;
    void line(std::span<const POINT> points, const DrawState& state) override;
    void polygon(std::span<const POINT> points, const DrawState& state) override;
    void smooth(const QPainterPath& path, const QColor& color) override;
    void text(POINT corner, std::string_view text, bool rightToLeft, const DrawState& state) override;
    void spreadLine(POINT corner, int width, std::string_view line, const DrawState& state) override;
    void copy(const RECT& target, const Raster& source, POINT from, DWORD operation) override;
    void picture(const RECT& target, const RasterPointer& source) override;
    Raster* raster() override { return canvas_.raster(); }

  private:
    int atX(int x) const;
    int atY(int y) const;
    POINT at(POINT point) const { return {atX(point.x), atY(point.y)}; }
    RECT at(const RECT& rect) const;
    std::vector<POINT> at(std::span<const POINT> points) const;
    // The same look in the device's measures; valid until the next call.
    const DrawState& at(const DrawState& state);
    void straightLine(POINT from, POINT to, const DrawState& state);

    RasterCanvas canvas_;
    PixelScale scale_;
    SIZE size_;
    DrawState state_;
};

std::unique_ptr<Canvas> CanvasOn(RasterPointer raster);

}  // namespace win32
