/*
 * Copies a window's client area into a bitmap and compares it, cell by cell, with a picture read
 * from disk. ExpectGolden drains pending messages, makes the bitmap large enough for the cells and
 * copies the window. It then either writes that copy to the file or loads the file and hands both
 * pictures to ExpectSame. The paths are relative, so the tests have to run from the directory that
 * holds tests/surface.
 */
#include "golden.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>

namespace {

// A picture in memory whose pixels can be read.
class Picture {
  public:
    explicit Picture(HBITMAP bitmap) : dc_(CreateCompatibleDC(nullptr)), bitmap_(bitmap) {
        SelectObject(dc_, bitmap);
    }
    ~Picture() {
        // The DC goes first, because GDI does not delete a bitmap that is still selected into one.
        DeleteDC(dc_);
        DeleteObject(bitmap_);
    }
    Picture(const Picture&) = delete;
    Picture& operator=(const Picture&) = delete;

    HDC dc() const { return dc_; }
    COLORREF at(int x, int y) const { return GetPixel(dc_, x, y); }
    bool save(const std::string& path) const { return SavePictureFile(bitmap_, path); }

  private:
    HDC dc_;
    HBITMAP bitmap_;
};

// The largest gap of the three channels: (10, 20, 30) against (12, 50, 30) gives 30, which is over
// kSmoothing.
int Difference(COLORREF a, COLORREF b) {
    return std::max({std::abs(GetRValue(a) - GetRValue(b)), std::abs(GetGValue(a) - GetGValue(b)),
                     std::abs(GetBValue(a) - GetBValue(b))});
}

void ExpectSame(const Picture& shown, const Picture& golden, const GoldenCell& cell) {
    constexpr int kSmoothing = 24;
    int pixels = 0;
    // Starts inside out, so that the first differing pixel sets all four sides: (5, 7) alone gives
    // (5, 7) to (6, 8).
    RECT area{cell.rect.right, cell.rect.bottom, 0, 0};
    for (int y = cell.rect.top; y < cell.rect.bottom; ++y) {
        for (int x = cell.rect.left; x < cell.rect.right; ++x) {
            if (Difference(shown.at(x, y), golden.at(x, y)) > kSmoothing) {
                ++pixels;
                area = {std::min(area.left, x), std::min(area.top, y), std::max(area.right, x + 1),
                        std::max(area.bottom, y + 1)};
            }
        }
    }
    EXPECT_EQ(pixels, 0) << cell.name << " looks different between (" << area.left << ", " << area.top
                         << ") and (" << area.right << ", " << area.bottom << ")";
}

}  // namespace

void ExpectGolden(HWND window, const std::string& name, const std::vector<GoldenCell>& cells) {
    PumpMessages();
    SIZE size;
    for (const GoldenCell& cell : cells) {
        size = {std::max(size.cx, cell.rect.right), std::max(size.cy, cell.rect.bottom)};
    }
    const HDC screen = GetDC(window);
    const Picture shown(CreateCompatibleBitmap(screen, size.cx, size.cy));
    BitBlt(shown.dc(), 0, 0, size.cx, size.cy, screen, 0, 0, SRCCOPY);
    ReleaseDC(window, screen);

    const std::string file = "tests/surface/golden/" + name + ".png";
    if (std::getenv("SURFACE_RENEW_GOLDEN")) {
        std::filesystem::create_directories("tests/surface/golden");
        ASSERT_TRUE(shown.save(file));
        return;
    }
    const HBITMAP saved = LoadPictureFile(file);
    ASSERT_TRUE(saved) << file << " is missing";
    const Picture golden(saved);
    for (const GoldenCell& cell : cells) {
        ExpectSame(shown, golden, cell);
    }
    // HasFailure covers the whole test so far, so an earlier failure also leaves a picture.
    if (testing::Test::HasFailure()) {
        const std::string seen = testing::TempDir() + name + "_seen.png";
        shown.save(seen);
        ADD_FAILURE() << "what was shown: " << seen;
    }
}
