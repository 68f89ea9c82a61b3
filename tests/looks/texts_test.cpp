#include <gtest/gtest.h>

#include "looks/looks.h"

using namespace looks;

namespace {

constexpr int kLine = 15;

// Paper is 6.25 times as fine as the layout, so the edges of a place are rounded now up, now down.
TEST(Texts, ShowEachLineOfTheLayoutOnPaper) {
    const HDC dc = CreateCompatibleDC(nullptr);
    const HBITMAP paper = CreateCompatibleBitmap(dc, 300, 400);
    SelectObject(dc, paper);
    AttributeSet attributes;
    Look look;
    look.font = attributes.font({.height = -9, .face = "Arial"});
    look.background = attributes.background({.mode = TRANSPARENT});
    look.text = "HHH HHH HHH";
    look.lines = {"HHH", "HHH", "HHH"};
    look.lineHeight = kLine;
    for (int top = 0; top < 8; ++top) {
        Canvas canvas({.dpiY = 96, .running = true}, dc, Canvas::Device::Printer, {600, 96, 0}, {600, 96, 0},
                      {0, 0, 300, 400});
        canvas.fill({0, 0, 300, 400}, RGB(255, 255, 255));
        DrawTextBox(canvas, look, canvas.toDevice(RECT{0, top, 40, top + 2 * kLine + kLine / 2}));
        const int third = canvas.y().position(top + 2 * kLine + kLine / 3);
        bool hasInk = false;
        for (int x = 0; x < 250; ++x) hasInk |= GetPixel(dc, x, third) != RGB(255, 255, 255);
        EXPECT_TRUE(hasInk) << top;
    }
    DeleteDC(dc);
    DeleteObject(paper);
}

}  // namespace
