#include <gtest/gtest.h>

#include "looks/looks.h"
#include "looks/number_text.h"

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

TEST(Texts, AreAsWideOnPaperAsOnTheScreen) {
    constexpr int kFiner = 10;
    const HDC dc = CreateCompatibleDC(nullptr);
    for (const int height : {-9, 13, 16}) {
        const auto widthOn = [&](int scale) {
            const HFONT font = CreateAttributeFont({.height = height, .face = "Arial"}, 96, scale);
            const HFONT before = SelectObject(dc, font);
            const int width = GetTextExtent(dc, "Mississippi, Illinois").cx;
            SelectObject(dc, before);
            DeleteObject(font);
            return width;
        };
        EXPECT_NEAR(widthOn(kFiner), kFiner * widthOn(1), kFiner) << height;
    }
    DeleteDC(dc);
}

TEST(Texts, ANumberALittleWiderThanItsPlaceShowsAllItsDigits) {
    constexpr int kLeft = 20, kSize = 120;
    const HDC dc = CreateCompatibleDC(nullptr);
    const HBITMAP screen = CreateCompatibleBitmap(dc, kSize, kSize);
    SelectObject(dc, screen);
    AttributeSet attributes;
    const struct {
        int points, width;
        const char* number;
        bool shows;
    } cases[] = {{12, 63, "-8,093.85", true}, {11, 58, "-8,093.85", true}, {12, 62, "112,345.00", false}};
    for (const auto& [points, width, number, shows] : cases) {
        Look look;
        look.font = attributes.font({.height = -points, .face = "Arial"});
        look.background = attributes.background({.mode = TRANSPARENT});
        look.text = number;
        look.textFlags = kNumberText | DT_RIGHT;
        Canvas canvas({.dpiY = 96, .running = true}, dc, Canvas::Device::Screen, {}, {},
                      {0, 0, kSize, kSize});
        canvas.useFont(*look.font);
        EXPECT_EQ(NumberWithin(dc, number, width) == number, shows) << number;
        canvas.fill({0, 0, kSize, kSize}, RGB(255, 255, 255));
        DrawTextBox(canvas, look, {kLeft, 0, kLeft + width, 20});
        for (int y = 0; y < 20; ++y)
            for (int x = 0; x < kSize; ++x)
                EXPECT_TRUE((kLeft <= x && x <= kLeft + width) || GetPixel(dc, x, y) == RGB(255, 255, 255))
                    << number << " at " << x;
    }
    DeleteDC(dc);
    DeleteObject(screen);
}

TEST(Texts, NumbersWithinAreWholeOrSigns) {
    const HDC dc = CreateCompatibleDC(nullptr);
    const struct {
        const char *text, *room, *shown;
        UINT flags;
    } cases[] = {{"Pupils: 21", "Pupils: 2", "Pupils: #", kComputedText},
                 {"Printed on 29.12.2026", "Printed on 29.12.20", "Printed on ##.##.##", kComputedText},
                 {"21 pupils", "21 pup", "21 pup", kComputedText},
                 {"21 pupils", "1 pupils", "# pupils", kComputedText | DT_RIGHT},
                 {"Main street 12", "Main street 1", "Main street 1", 0}};
    for (const auto& [text, room, shown, flags] : cases)
        EXPECT_EQ(LineWithin(dc, text, GetTextExtent(dc, room).cx, flags), shown) << text;
    DeleteDC(dc);
}

TEST(Rulers, FollowTheDesktopWhereTheUnitsNameNoMeasure) {
    for (const bool isMetric : {true, false}) {
        WriteProfileString("intl", "iMeasure", isMetric ? "0" : "1");
        EXPECT_EQ(HasMetricRulers(kOwnUnits), isMetric);
        EXPECT_EQ(HasMetricRulers(kPixels), isMetric);
        EXPECT_FALSE(HasMetricRulers(kInchThousandths));
        EXPECT_TRUE(HasMetricRulers(kCentimetreThousandths));
    }
}

}  // namespace
