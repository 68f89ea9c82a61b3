#include "win32/gdi/raster.h"

#include <algorithm>
#include <cstring>
#include <utility>

#include "win32/gdi.h"

namespace win32 {

namespace {

constexpr std::uint32_t kWhite = 0xFFFFFFFF;

}  // namespace

Raster::Raster(int width, int height, std::uint32_t pixel, PixelScale scale) : scale_(scale) {
    measure(width, height);
    pixels_.assign(std::size_t(width_) * height_, pixel);
}

void Raster::measure(int width, int height) {
    size_ = {std::max(width, 0), std::max(height, 0)};
    width_ = static_cast<int>(std::ceil(size_.cx * scale_.factor));
    height_ = static_cast<int>(std::ceil(size_.cy * scale_.factor));
}

QImage Raster::view(QImage::Format format) const {
    return QImage(reinterpret_cast<const uchar*>(row(0)), width_, height_, width_ * 4, format);
}

void Raster::shift(int dx, int dy) {
    const std::ptrdiff_t size = std::ptrdiff_t(width_) * height_;
    const std::ptrdiff_t moved = start_ - std::ptrdiff_t(dy) * width_ - dx;
    if (moved >= 0 && moved + size <= std::ssize(pixels_)) {
        start_ = moved;
        return;
    }
    // Into the middle of a larger store, from where many more steps cost nothing.
    std::vector<std::uint32_t> store(static_cast<std::size_t>(3 * size), kWhite);
    const std::ptrdiff_t from = std::clamp<std::ptrdiff_t>(moved, 0, std::ssize(pixels_));
    const std::ptrdiff_t to = std::clamp<std::ptrdiff_t>(moved + size, 0, std::ssize(pixels_));
    std::copy(pixels_.begin() + from, pixels_.begin() + to, store.begin() + size + from - moved);
    pixels_ = std::move(store);
    start_ = size;
}

// In its own memory: to get new memory takes longer than to paint.
void Raster::resize(int width, int height) {
    const std::ptrdiff_t before = width_, rows = height_;
    if (start_) std::copy_n(pixels_.begin() + std::exchange(start_, 0), before * rows, pixels_.begin());
    measure(width, height);
    const std::size_t count = std::size_t(width_) * height_;
    // Scroll bars come and go, and edges are dragged.
    if (count > pixels_.capacity()) pixels_.reserve(count + count / 8);
    if (count > pixels_.size()) pixels_.resize(count, kWhite);
    const std::ptrdiff_t common = std::min<std::ptrdiff_t>(before, width_);
    const int kept = common ? std::min(static_cast<int>(rows), height_) : 0;
    const auto place = [&](int y) {
        std::memmove(row(y), pixels_.data() + y * before, static_cast<std::size_t>(common) * sizeof kWhite);
        std::fill(row(y) + common, row(y) + width_, kWhite);
    };
    if (width_ <= before)
        for (int y = 0; y < kept; ++y) place(y);
    else
        for (int y = kept; y-- > 0;) place(y);
    std::fill(row(kept), row(height_), kWhite);
    pixels_.resize(count);
    if (pixels_.capacity() / 4 > count) pixels_.shrink_to_fit();  // the window was wildly large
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

RECT Raster::resetTouched() {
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

// In blocks of a fixed length, which the compiler turns into wide instructions.
template <class Change>
void ChangeEach(std::uint32_t* pixel, int count, const Change& change) {
    constexpr int kBlock = 16;
    for (; count >= kBlock; count -= kBlock, pixel += kBlock)
        for (int i = 0; i < kBlock; ++i) pixel[i] = change(pixel[i]);
    for (int i = 0; i < count; ++i) pixel[i] = change(pixel[i]);
}

void Combine(std::uint32_t* pixel, int count, std::uint32_t ink, int operation) {
    switch (operation) {
        case R2_NOT:
            return ChangeEach(pixel, count, [](std::uint32_t old) { return old ^ 0x00FFFFFF; });
        case R2_XORPEN:
            return ChangeEach(pixel, count, [ink](std::uint32_t old) { return old ^ (ink & 0x00FFFFFF); });
        case R2_COPYPEN:
            return ChangeEach(pixel, count, [ink](std::uint32_t) { return ink; });
        default:
            return ChangeEach(pixel, count, [ink, operation](std::uint32_t old) {
                return Mixed(static_cast<unsigned>(operation) - 1, ink, old);
            });
    }
}

}  // namespace

void RowWriter::write(int y, int left, int right, const Ink& ink) {
    std::uint32_t* pixels = raster_.row(y);
    if (ink.tile) {
        const std::uint32_t* tile = ink.tile->row(y / ink.dot % ink.tile->height());
        for (int x = left; x < right; ++x)
            Combine(pixels + x, 1, tile[x / ink.dot % ink.tile->width()], operation_);
        return;
    }
    if (!ink.pattern) {
        Combine(pixels + left, right - left, ink.pixel, operation_);
        return;
    }
    const std::uint8_t bits = ink.pattern[(y / ink.dot) & 7];
    for (int x = left; x < right; ++x) {
        const bool set = bits & (0x80 >> ((x / ink.dot) & 7));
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
