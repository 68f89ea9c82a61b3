#include "win32/gdi/raster.h"

#include <algorithm>

#include "win32/gdi.h"

namespace win32 {

Raster::Raster(int width, int height, std::uint32_t pixel)
    : width_(std::max(width, 0)),
      height_(std::max(height, 0)),
      pixels_(std::size_t(width_) * height_, pixel) {}

QImage Raster::view() const {
    return QImage(reinterpret_cast<const uchar*>(pixels_.data()), width_, height_, width_ * 4,
                  QImage::Format_ARGB32_Premultiplied);
}

Raster Raster::resized(int width, int height) const {
    Raster result(width, height);
    const int common = std::min(width_, result.width_);
    for (int y = 0; y < std::min(height_, result.height_); ++y) std::copy_n(row(y), common, result.row(y));
    return result;
}

void Raster::touch(int left, int top, int right, int bottom) {
    if (left >= right || top >= bottom) return;
    if (IsRectEmpty(touched_)) {
        touched_ = {left, top, right, bottom};
        if (onFirstTouch) onFirstTouch();
        return;
    }
    touched_ = {std::min(touched_.left, left), std::min(touched_.top, top), std::max(touched_.right, right),
                std::max(touched_.bottom, bottom)};
}

RECT Raster::takeTouched() {
    return std::exchange(touched_, RECT{});
}

Clip::Clip(const QRegion& region) {
    rects.reserve(region.rectCount());
    for (const QRect& rect : region)
        rects.push_back({rect.left(), rect.top(), rect.left() + rect.width(), rect.top() + rect.height()});
    const QRect box = region.boundingRect();
    bounds = {box.left(), box.top(), box.left() + box.width(), box.top() + box.height()};
}

namespace {

void Combine(std::uint32_t* pixel, int count, std::uint32_t ink, int operation) {
    switch (operation) {
        case R2_NOT:
            for (int i = 0; i < count; ++i) pixel[i] ^= 0x00FFFFFF;
            return;
        case R2_XORPEN:
            for (int i = 0; i < count; ++i) pixel[i] ^= ink & 0x00FFFFFF;
            return;
        case R2_BLACK:
            std::fill_n(pixel, count, 0xFF000000);
            return;
        default:
            std::fill_n(pixel, count, ink);
    }
}

}  // namespace

void RowWriter::write(int y, int left, int right, const Ink& ink) {
    std::uint32_t* pixels = raster_.row(y);
    if (!ink.pattern) {
        Combine(pixels + left, right - left, ink.pixel, operation_);
        return;
    }
    const std::uint8_t bits = ink.pattern[y & 7];
    for (int x = left; x < right; ++x) {
        const bool set = bits & (0x80 >> (x & 7));
        if (set || ink.background) Combine(pixels + x, 1, set ? ink.pixel : ink.background, operation_);
    }
}

void RowWriter::row(int y, int left, int right, const Ink& ink) {
    if (y < clip_.bounds.top || y >= clip_.bounds.bottom) return;
    for (const RECT& rect : clip_.rects) {
        if (y < rect.top || y >= rect.bottom) continue;
        const int from = std::max(left, rect.left);
        const int to = std::min(right, rect.right);
        if (from < to) write(y, from, to, ink);
    }
}

void RowWriter::fill(const RECT& area, const Ink& ink) {
    for (const RECT& rect : clip_.rects) {
        RECT common;
        if (!IntersectRect(&common, rect, area)) continue;
        for (int y = common.top; y < common.bottom; ++y) write(y, common.left, common.right, ink);
    }
}

}  // namespace win32
