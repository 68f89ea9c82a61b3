// Pixels in memory, and writing rows of them through a clip region by a raster operation.
#pragma once

#include <QImage>
#include <QRegion>
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <functional>
#include <vector>

#include "win32/types.h"

namespace win32 {

// Device pixels for the pixels that callers count in. Edges are rounded, so that neighbours meet.
struct PixelScale {
    double factor = 1;

    int at(int pixel) const {
        if (factor == 1) return pixel;
        // Wild coordinates stay far away.
        return static_cast<int>(std::clamp(std::floor(pixel * factor + 0.5), -1e9, 1e9));
    }
    int length(int pixels) const { return std::max(at(pixels), pixels > 0 ? 1 : 0); }
    // Of a line that callers want one pixel wide: the same wherever it stands.
    int dot() const { return std::max(static_cast<int>(factor), 1); }
    bool keepsWhole(int pixels) const { return pixels * factor == std::floor(pixels * factor); }
    bool operator==(const PixelScale&) const = default;
};

constexpr std::uint32_t PixelOf(COLORREF color) {
    return 0xFF000000 | (GetRValue(color) << 16) | (GetGValue(color) << 8) | GetBValue(color);
}
constexpr COLORREF ColorOf(std::uint32_t pixel) {
    return RGB(pixel >> 16, pixel >> 8, pixel);
}

// By the lowest four bits of a raster operation: each says whether a bit is set that was 0 or 1 below and
// above.
constexpr std::uint32_t Mixed(unsigned operation, std::uint32_t above, std::uint32_t below) {
    const auto when = [operation](int bit, std::uint32_t bits) { return operation >> bit & 1 ? bits : 0; };
    return 0xFF000000 | when(0, ~above & ~below) | when(1, ~above & below) | when(2, above & ~below) |
           when(3, above & below);
}

// Premultiplied 0xAARRGGBB. Windows and new bitmaps are opaque; loaded pictures keep their transparency.
class Raster {
  public:
    // One gigabyte.
    static constexpr std::int64_t kMostPixels = std::int64_t{1} << 28;

    // With so many pixels of the callers'; width, height and rows below are the device's.
    Raster(int width, int height, std::uint32_t pixel = 0xFFFFFFFF, PixelScale scale = {});

    const PixelScale& scale() const { return scale_; }
    const SIZE& size() const { return size_; }
    int width() const { return width_; }
    int height() const { return height_; }
    std::uint32_t* row(int y) { return pixels_.data() + start_ + std::ptrdiff_t(y) * width_; }
    const std::uint32_t* row(int y) const { return pixels_.data() + start_ + std::ptrdiff_t(y) * width_; }
    // Shares the pixels: use it at once, keep a copy().
    QImage view(QImage::Format format = QImage::Format_ARGB32_Premultiplied) const;
    // Moves the whole picture almost for nothing. What appears at the edges is anything.
    void shift(int dx, int dy);
    // Keeps what both sizes have in common; the rest is white.
    void resize(int width, int height);

    // Collects what was drawn; `onFirstTouch` is told once until the area is taken.
    void touch(int left, int top, int right, int bottom);
    RECT resetTouched();
    std::function<void()> onFirstTouch;

  private:
    void measure(int width, int height);

    PixelScale scale_;
    SIZE size_;
    int width_;
    int height_;
    std::vector<std::uint32_t> pixels_;
    // The first pixel; a picture that was shifted has room before and after it.
    std::ptrdiff_t start_ = 0;
    RECT touched_;
};

// A region made flat for quick walks.
struct Clip {
    explicit Clip(const QRegion& region);
    std::vector<RECT> rects;
    RECT bounds;
};

// What a pen or a brush puts on a pixel. A pattern has eight rows of eight bits; its gaps take `background`
// or, when that is 0, stay as they are.
struct Ink {
    std::uint32_t pixel = 0;
    const std::uint8_t* pattern = nullptr;
    std::uint32_t background = 0;
    // A picture that is repeated, instead of them all.
    const Raster* tile = nullptr;
    // Device pixels for each bit or pixel of the pattern.
    int dot = 1;
};

class RowWriter {
  public:
    RowWriter(Raster& raster, const Clip& clip, int operation)
        : raster_(raster), clip_(clip), operation_(operation) {}

    void row(int y, int left, int right, const Ink& ink);
    void fill(const RECT& rect, const Ink& ink);
    void pixel(int x, int y, const Ink& ink) { row(y, x, x + 1, ink); }

  private:
    void write(int y, int left, int right, const Ink& ink);

    Raster& raster_;
    const Clip& clip_;
    int operation_;
};

}  // namespace win32
