#include <gtest/gtest.h>

#include "looks/cut_text.h"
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

TEST(Texts, RoundNumbersWithAnExponentOrEndlessFractions) {
    const HDC dc = CreateCompatibleDC(nullptr);
    const struct {
        const char *number, *room, *shown;
    } cases[] = {{"-9.85536563672972e-09", "-9.85536563672972e-09", "-9.85536563672972e-09"},
                 {"-9.85536563672972e-09", "-00000000000.0000", "-9.8553656367e-09"},
                 {"-9,85536563672972e-09", "-0,000e-00", "-9,855e-09"},
                 {"9.99999999999e-05", "0.0000e-00", "0.0001"},
                 {"1.23456789012345e+308", "0.00e+000", "1.23e+308"},
                 {"1.23456789012345e+308", "0.0e+000", "#"},
                 {"1.23456789012345E+20", "0.0000E+00", "#"},  // who asks for digits wants them
                 {"5,53954802259887", "0,00", "5,54"},
                 {"-12345.6789012345", "-00000.0000", "-12345.6789"},
                 {"12345.6789012345", "0000.0", "#"},
                 {"6.6666666666667", "0.0000", "6.6667"},  // a last zero is missing
                 {"12345.6789012", "00000.0000", "#"},
                 {"1234567890123.45", "0000000000.0", "#"},     // an amount
                 {"12345678-1234567", "00000000-00000", "#"}};  // no fraction
    for (const auto& [number, room, shown] : cases) {
        const std::string text = NumberWithin(dc, number, GetTextExtent(dc, room).cx);
        if (*shown == '#')
            EXPECT_EQ(text.find_first_not_of('#'), text.npos) << number;
        else
            EXPECT_EQ(text, shown) << number;
    }
    DeleteDC(dc);
}

// It was rounded for the layout. At another zoom its place can be a little narrower.
TEST(Texts, ARoundedNumberALittleWiderThanItsPlaceShowsAllItsDigits) {
    constexpr int kSize = 60;
    const HDC dc = CreateCompatibleDC(nullptr);
    const HBITMAP screen = CreateCompatibleBitmap(dc, kSize, kSize);
    SelectObject(dc, screen);
    AttributeSet attributes;
    Look look;
    look.font = attributes.font({.height = -12, .face = "Arial"});
    look.background = attributes.background({.mode = TRANSPARENT});
    look.textFlags = kNumberText | DT_RIGHT;
    look.lines = {"85.54"};
    Canvas canvas({.dpiY = 96, .running = true}, dc, Canvas::Device::Screen, {}, {}, {0, 0, kSize, kSize});
    const int width = GetTextExtent(dc, (canvas.useFont(*look.font), look.lines[0])).cx - 2;
    const auto drawn = [&](const char* number) {
        look.text = number;
        canvas.fill({0, 0, kSize, kSize}, RGB(255, 255, 255));
        DrawTextBox(canvas, look, {0, 0, width, 20});
        std::vector<COLORREF> pixels;
        for (int at = 0; at < kSize * kSize; ++at) pixels.push_back(GetPixel(dc, at % kSize, at / kSize));
        return pixels;
    };
    EXPECT_TRUE(drawn("85.5395480225989") == drawn("85.54"));
    DeleteDC(dc);
    DeleteObject(screen);
}

TEST(Texts, LoseNoDigitsOfANumber) {
    const HDC dc = CreateCompatibleDC(nullptr);
    constexpr UINT kComputed = kComputedText | DT_END_ELLIPSIS;
    const struct {
        const char *text, *room, *shown;
        UINT flags = kComputed;
    } cases[] = {{"Wednesday, 30 December 2026", "Wednesday, 30 December 20", "Wednesday, 30 December..."},
                 {"Printed on 29.12.2026", "Printed on 29.12.20", "Printed on..."},
                 {"Pupils: 21345", "Pupils: 2134", "Pupils:..."},
                 {"21345 pupils", "2134", "..."},
                 {"21345 pupils", "2", "#"},
                 {"21 pupils", "21 pup", "21 p..."},
                 {"29.12.2026", "29.12.20", "##.##.##"},
                 {"€ 12,345", "€ 12,3", "€ ##,#"},
                 {"42", "4", "#", DT_END_ELLIPSIS},
                 {"42", "4r", "#", DT_END_ELLIPSIS},  // half of the last digit
                 {"Main street 12", "Main street 1", "Main street 1", 0}};
    for (const auto& [text, room, shown, flags] : cases)
        EXPECT_EQ(LineWithin(dc, text, GetTextExtent(dc, room).cx, flags), shown) << text;
    DeleteDC(dc);
}

TEST(Texts, EndInASignWhereMoreFollows) {
    const HDC dc = CreateCompatibleDC(nullptr);
    TEXTMETRIC metrics;
    GetTextMetrics(dc, &metrics);
    constexpr UINT kPlain = DT_WORDBREAK | DT_NOPREFIX | DT_END_ELLIPSIS;
    using Lines = std::vector<std::string>;
    const struct {
        const char *text, *widest;
        double lines;  // that have room
        Lines shown;
        UINT flags = kPlain;
    } cases[] = {
        {"Main street", "Main street", 1, {"Main street"}},
        {"Main street", "Main stree|", 1, {"Main street"}},  // half of the last letter shows
        {"Main street 12", "Main street", 1, {"Main stre..."}},
        {"Main street 12", "Main street", 1, {"Main stre..."}, kPlain | DT_RIGHT},
        {"Main street 12", "Main street", 1, {"Main street"}, kPlain & ~DT_END_ELLIPSIS},
        {"Main street 12", "Main st", 0.6, {"Main..."}},
        {"Act", "A", 1, {"A"}},  // the sign alone would say less
        {"Main street 12 Springfield", "Main street", 2, {"Main street", "12..."}},
        {"Main street 12 Springfield", "Main street", 1.7, {"Main stre..."}},
        {"Main street 12 Springfield", "Main street", 1.7, {"Main street", "12..."}, kPlain | DT_NOCLIP},
        {"Main street 12 Spring", "Main street", 2.6, {"Main street", "12 Spring"}},
        {"Ring twice.\nNo dog", "Ring twice. No", 1.4, {"Ring twice..."}},
        {"Ring twice.\nNo dog", "Ring twice. No", 1.8, {"Ring twice.", "No dog"}},
        {"Ring twice.\n\n\n", "Ring twice.", 2, {"Ring twice.", ""}},
        {"Ring        ", "Ring ", 1, {"Ring"}},
        {"Ring        ", "Ring ", 1, {"Ring"}, kPlain | DT_RIGHT},
        {"Name: ____________", "Name: ____", 1, {"Name: ____"}},  // to write on
        {"12 pupils of 345 in all", "12 pupils of 345", 1, {"12 pupils of..."}, kPlain | kComputedText},
        {"שלום לכולם בעיר", "שלום לכולם", 1, {"שלום לכו...\u200F"}}};
    for (const auto& [text, widest, lines, shown, flags] : cases) {
        const SIZE place{GetTextExtent(dc, widest).cx, static_cast<int>(lines * metrics.tmHeight)};
        EXPECT_EQ(LinesWithin(dc, text, place, flags), shown) << text << ", " << lines;
    }
    for (const std::string whole : {"Brazil", "Antilles Ltd."})  // are read with a pixel or two less
        EXPECT_EQ(LineWithin(dc, whole, GetTextExtent(dc, whole).cx - 2, kPlain), whole);
    DeleteDC(dc);
}

class PaintedTexts : public testing::Test {
  protected:
    PaintedTexts() {
        look.font = attributes.font({.height = -9, .face = "Arial"});
        look.background = attributes.background({.mode = TRANSPARENT});
    }

    std::vector<COLORREF> pixels(SIZE size, bool isBroken = false) {
        const HDC dc = CreateCompatibleDC(nullptr);
        const HBITMAP screen = CreateCompatibleBitmap(dc, size.cx, size.cy);
        SelectObject(dc, screen);
        std::vector<COLORREF> found;
        {
            Canvas canvas({.dpiY = 96, .running = true}, dc, Canvas::Device::Screen, {}, {},
                          {0, 0, size.cx, size.cy});
            canvas.fill({0, 0, size.cx, size.cy}, RGB(255, 255, 255));
            look.lineHeight = canvas.useFont(*look.font).tmHeight;
            look.lines.clear();
            if (isBroken) look.lines = LinesWithin(dc, look.text, size, look.textFlags);
            DrawTextBox(canvas, look, {0, 0, size.cx, size.cy});
        }
        for (int y = 0; y < size.cy; ++y)
            for (int x = 0; x < size.cx; ++x) found.push_back(GetPixel(dc, x, y));
        DeleteDC(dc);
        DeleteObject(screen);
        return found;
    }

    AttributeSet attributes;
    Look look;
};

TEST_F(PaintedTexts, LookAsInTheirLayoutWhereNoneBrokeThem) {
    look.text = "Historical Society of the Greater Antilles\nin Port Royal";
    for (const UINT alignment : {UINT{DT_LEFT}, UINT{DT_RIGHT}, UINT{DT_CENTER}, UINT{kJustifiedText}}) {
        look.textFlags = DT_WORDBREAK | DT_NOPREFIX | DT_END_ELLIPSIS | alignment;
        EXPECT_EQ(pixels({90, 40}), pixels({90, 40}, true)) << alignment;
    }
}

TEST_F(PaintedTexts, MissAPixelOrTwoAtTheEndOrBetweenDigits) {
    const std::pair<const char*, UINT> cases[] = {{"Harvey's", DT_END_ELLIPSIS},
                                                  {"030 1234568", kNumberText}};
    for (const auto& [text, usual] : cases) {
        look.text = text;
        const HDC dc = CreateCompatibleDC(nullptr);
        const win32::Owned<HFONT> font(CreateAttributeFont(look.font->font, 96, 1));
        SelectObject(dc, font);
        const int width = GetTextExtent(dc, look.text).cx;
        DeleteDC(dc);
        for (const int missing : {1, 2}) {
            look.textFlags = DT_NOPREFIX | usual;
            const auto asUsual = pixels({width - missing, 16});
            for (const UINT alignment : {DT_LEFT, DT_RIGHT, DT_CENTER}) {
                look.textFlags = DT_NOPREFIX | DT_END_ELLIPSIS | alignment;
                EXPECT_TRUE(pixels({width - missing, 16}) == asUsual)
                    << text << ", " << missing << ", " << alignment;
            }
        }
    }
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

TEST(Choices, OfTheScreenShowTheirTextsWholeOnPaper) {
    constexpr int kFiner = 5, kWide = 200, kHeight = 20, kBesideBox = 20;
    const HDC dc = CreateCompatibleDC(nullptr);
    const HBITMAP paper = CreateCompatibleBitmap(dc, kFiner * kWide, kFiner * kHeight);
    SelectObject(dc, paper);
    AttributeSet attributes;
    Look look;
    look.font = attributes.font({.height = -10, .face = "Arial"});
    look.background = attributes.background({.mode = TRANSPARENT});
    look.text = "signed";
    look.items = {look.text};
    for (const auto draw : {DrawCheck, DrawRadios}) {
        const auto inkWithin = [&](int width) {
            Canvas canvas({.dpiY = 96, .running = true}, dc, Canvas::Device::Printer, {kFiner}, {kFiner},
                          {0, 0, kFiner * kWide, kFiner * kHeight});
            canvas.fill({0, 0, kFiner * kWide, kFiner * kHeight}, RGB(255, 255, 255));
            draw(canvas, look, {0, 0, kFiner * width, kFiner * kHeight});
            int ink = 0;
            for (int x = 0; x < kFiner * kWide; ++x)
                for (int y = 0; y < kFiner * kHeight; ++y) ink += GetPixel(dc, x, y) != RGB(255, 255, 255);
            return ink;
        };
        Canvas screen({.dpiY = 96, .running = true}, dc, Canvas::Device::Screen, {}, {},
                      {0, 0, kWide, kHeight});
        screen.useFont(*look.font);
        EXPECT_EQ(inkWithin(kBesideBox + GetTextExtent(dc, look.text).cx), inkWithin(kWide));
    }
    DeleteDC(dc);
    DeleteObject(paper);
}

}  // namespace
