// Drawing on pixels in memory: every pixel is ours, without smoothing, so that inverting twice restores it.
#pragma once

#include "win32/gdi/canvas.h"
#include "win32/gdi/pixel_rows.h"

namespace win32 {

class RasterCanvas final : public Canvas {
  public:
    explicit RasterCanvas(RasterPointer raster);

    QRect area() const override;
    void setClip(const QRegion& clip) override;
    void fill(const RECT& rect, const Brush& brush, const DrawState& state) override;
    void box(const RECT& rect, SIZE corner, const DrawState& state) override;
    void arc(ArcKind kind, const RECT& rect, POINT start, POINT end, const DrawState& state) override;
    void line(std::span<const POINT> points, const DrawState& state) override;
    void polygon(std::span<const POINT> points, const DrawState& state) override;
    // What the path encloses, by its own rule, without a line around it.
    void inside(const QPainterPath& path, const DrawState& state);
    void smooth(const QPainterPath& path, const QColor& color) override;
    void text(POINT corner, std::string_view text, bool rightToLeft, const DrawState& state) override;
    void spreadLine(POINT corner, int width, std::string_view line, const DrawState& state) override;
    void copy(const RECT& target, const Raster& source, POINT from, DWORD operation) override;
    void picture(const RECT& target, const RasterPointer& source) override;
    Raster* raster() override { return raster_.get(); }

  private:
    void cover(POINT corner, const TextPicture& picture, const DrawState& state);
    void plainRectangle(const RECT& rect, const DrawState& state);
    void roundedBox(const RECT& rect, SIZE corner, const DrawState& state);
    // The edge's pixels in the pen's colour and dashes.
    void outline(const Rows& edge, const RECT& rect, bool straight, const DrawState& state);
    void thinLine(POINT from, POINT to, const DrawState& state);
    void thickLine(std::span<const POINT> points, bool closed, const DrawState& state);
    void rows(const Rows& rows, const Ink& ink, int operation);
    void touch(const RECT& rect, int margin = 0);

    RasterPointer raster_;
    Clip clip_;
};

}  // namespace win32
