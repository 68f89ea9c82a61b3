// Which pixels drawing touches, and texts that are as large as they were measured.
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

#include "win32/owned.h"

namespace {

constexpr int kSize = 40;

class Drawing : public testing::Test {
  protected:
    void SetUp() override {
        dc = CreateCompatibleDC(nullptr);
        bitmap = CreateCompatibleBitmap(dc, kSize, kSize);
        SelectObject(dc, bitmap);
        clear();
    }
    void TearDown() override {
        DeleteDC(dc);
        DeleteObject(bitmap);
    }
    void clear() const { FillRect(dc, {0, 0, kSize, kSize}, GetStockObject(StockBrush::White)); }
    // One character for each pixel: '.' white, '#' black, 'o' else.
    std::string row(int y, int width = 12) const {
        std::string pixels;
        for (int x = 0; x < width; ++x) {
            const COLORREF color = GetPixel(dc, x, y);
            pixels += color == RGB(255, 255, 255) ? '.' : color == 0 ? '#' : 'o';
        }
        return pixels;
    }
    // The smallest rectangle with everything that isn't white.
    RECT drawn() const {
        RECT box;
        for (int y = 0; y < kSize; ++y)
            for (int x = 0; x < kSize; ++x)
                if (GetPixel(dc, x, y) != RGB(255, 255, 255)) UnionRect(&box, box, {x, y, x + 1, y + 1});
        return box;
    }
    HDC dc = nullptr;
    HBITMAP bitmap = nullptr;
};

struct Shape {
    const char* name;
    std::function<void(HDC)> draw;
    RECT covers;
};

TEST_F(Drawing, LeavesRightAndBottomEdgesFree) {
    const HBRUSH grey = GetStockObject(StockBrush::Gray);
    const HPEN inside = CreatePen(PS_INSIDEFRAME, 4, 0);
    const HPEN thick = CreatePen(PS_SOLID, 3, 0);
    const Shape shapes[] = {
        {"Rectangle", [](HDC on) { Rectangle(on, 5, 6, 25, 16); }, {5, 6, 25, 16}},
        {"Rectangle, corners swapped", [](HDC on) { Rectangle(on, 25, 16, 5, 6); }, {5, 6, 25, 16}},
        {"Ellipse", [](HDC on) { Ellipse(on, 5, 6, 25, 16); }, {5, 6, 25, 16}},
        {"RoundRect", [](HDC on) { RoundRect(on, 5, 6, 25, 16, 6, 6); }, {5, 6, 25, 16}},
        {"FrameRect",
         [&](HDC on) {
             FrameRect(on, {5, 6, 25, 16}, grey);
         },
         {5, 6, 25, 16}},
        {"LineTo right", [](HDC on) { MoveToEx(on, 5, 6, nullptr), LineTo(on, 25, 6); }, {5, 6, 25, 7}},
        {"LineTo left", [](HDC on) { MoveToEx(on, 25, 6, nullptr), LineTo(on, 5, 6); }, {6, 6, 26, 7}},
        {"LineTo up", [](HDC on) { MoveToEx(on, 5, 16, nullptr), LineTo(on, 5, 6); }, {5, 7, 6, 17}},
        {"LineTo aslant", [](HDC on) { MoveToEx(on, 5, 6, nullptr), LineTo(on, 15, 11); }, {5, 6, 15, 11}},
        {"LineTo nowhere", [](HDC on) { MoveToEx(on, 5, 6, nullptr), LineTo(on, 5, 6); }, {}},
        {"Rectangle without pen",
         [](HDC on) {
             SelectObject(on, GetStockObject(StockPen::Null));
             SelectObject(on, GetStockObject(StockBrush::Black));
             Rectangle(on, 5, 6, 25, 16);
         },
         {5, 6, 24, 15}},
        {"Thick frame",
         [&](HDC on) { SelectObject(on, thick), Rectangle(on, 5, 6, 25, 16); },
         {4, 5, 26, 17}},
        {"Inside frame",
         [&](HDC on) { SelectObject(on, inside), Ellipse(on, 5, 6, 25, 16); },
         {5, 6, 25, 16}},
        {"Thick line",
         [&](HDC on) { SelectObject(on, thick), MoveToEx(on, 10, 10, nullptr), LineTo(on, 10, 20); },
         {9, 9, 12, 22}},
    };
    for (const Shape& shape : shapes) {
        clear();
        const int saved = SaveDC(dc);
        shape.draw(dc);
        RestoreDC(dc, saved);
        EXPECT_EQ(drawn(), shape.covers) << shape.name << ": " << drawn().left << ' ' << drawn().top << ' '
                                         << drawn().right << ' ' << drawn().bottom;
    }
    DeleteObject(inside);
    DeleteObject(thick);
}

TEST_F(Drawing, PensAndBrushesLeaveTheirGaps) {
    const HPEN dotted = CreatePen(PS_DOT, 1, 0);
    SelectObject(dc, dotted);
    SetBkMode(dc, TRANSPARENT);
    MoveToEx(dc, 0, 3, nullptr);
    LineTo(dc, 12, 3);
    EXPECT_EQ(row(3), "###...###...");

    const HBRUSH hatched = CreateHatchBrush(HS_VERTICAL, 0);
    FillRect(dc, {0, 5, 12, 6}, hatched);
    EXPECT_EQ(row(5), "....#.......");
    SetBkMode(dc, OPAQUE);
    SetBkColor(dc, RGB(200, 0, 0));
    FillRect(dc, {0, 5, 12, 6}, hatched);
    EXPECT_EQ(row(5), "oooo#ooooooo");
    DeleteObject(dotted);
    DeleteObject(hatched);
}

TEST_F(Drawing, SmoothShapesBlendOnlyWhereTheyAreSlanted) {
    const POINTF level[] = {{2, 3.3}, {9, 3.3}}, corners[] = {{0, 10}, {10, 10}, {0, 20}};
    StrokeSmooth(dc, level, 1, 0);
    EXPECT_EQ(row(2) + row(3) + row(4),
              "............"
              "..#######..."
              "............");
    clear();
    FillSmooth(dc, corners, 0);
    EXPECT_EQ(row(14), "#####o......");
    clear();
    IntersectClipRect(dc, 3, 0, kSize, kSize);
    FillSmooth(dc, corners, 0, 0.5);
    EXPECT_EQ(row(14), "...ooo......");
}

TEST_F(Drawing, ClipsToRegions) {
    const HRGN outer = CreateRectRgn(2, 2, 10, 10);
    const HRGN hole = CreateRectRgn(4, 4, 6, 6);
    CombineRgn(outer, outer, hole, RGN_DIFF);
    SelectClipRgn(dc, outer);
    EXPECT_FALSE(RectVisible(dc, {4, 4, 6, 6}));
    EXPECT_TRUE(RectVisible(dc, {5, 5, 7, 7}));
    FillRect(dc, {0, 0, kSize, kSize}, GetStockObject(StockBrush::Black));
    EXPECT_EQ(row(3), "..########..");
    EXPECT_EQ(row(4), "..##..####..");
    SelectClipRgn(dc, nullptr);
    DeleteObject(outer);
    DeleteObject(hole);
}

TEST_F(Drawing, CopiesOverlappingPixels) {
    for (const auto& [dx, dy] : {std::pair{3, 0}, {-3, 0}, {0, 3}, {0, -3}, {2, 2}}) {
        clear();
        Ellipse(dc, 10, 10, 25, 22);
        std::vector<COLORREF> before;
        for (int i = 0; i < 20 * 20; ++i) before.push_back(GetPixel(dc, 8 + i % 20, 8 + i / 20));
        BitBlt(dc, 8 + dx, 8 + dy, 20, 20, dc, 8, 8, SRCCOPY);
        for (int i = 0; i < 20 * 20; ++i)
            ASSERT_EQ(GetPixel(dc, 8 + dx + i % 20, 8 + dy + i / 20), before[static_cast<std::size_t>(i)]);
    }
}

TEST_F(Drawing, StaleObjectsAreRefused) {
    const HPEN pen = CreatePen(PS_SOLID, 1, RGB(255, 0, 0));
    EXPECT_TRUE(DeleteObject(pen));
    EXPECT_FALSE(DeleteObject(pen));
    const HPEN next = CreatePen(PS_SOLID, 1, RGB(0, 255, 0));
    EXPECT_NE(next, pen);
    EXPECT_EQ(SelectObject(dc, pen), nullptr);
    EXPECT_FALSE(DeleteDC(reinterpret_cast<HDC>(std::uintptr_t{12345})));
    EXPECT_TRUE(DeleteObject(GetStockObject(StockPen::Black)));
    EXPECT_NE(SelectObject(dc, GetStockObject(StockPen::Black)), nullptr);
    DeleteObject(next);
}

TEST_F(Drawing, TextsAreAsWideAsTheirCharacters) {
    for (const char* face : {"Arial", "Times New Roman", "Courier New", "MS Sans Serif"}) {
        LOGFONT description;
        description.lfHeight = -13;
        description.lfFaceName = face;
        const HFONT font = CreateFontIndirect(description);
        SelectObject(dc, font);
        const std::string text = "AVAWA, office 12.5 To";
        int sum = 0;
        for (const char c : text) sum += GetTextExtent(dc, std::string_view(&c, 1)).cx;
        EXPECT_EQ(GetTextExtent(dc, text).cx, sum) << face;
        // The same with a character that has its own way of measuring.
        EXPECT_EQ(GetTextExtent(dc, text + "é").cx, sum + GetTextExtent(dc, "é").cx) << face;
        DeleteObject(font);
    }
}

TEST_F(Drawing, JoinsLettersThatBelongTogether) {
    const auto width = [&](const char* text) { return GetTextExtent(dc, text).cx; };
    EXPECT_LT(width("ببب"), 3 * width("ب"));
    EXPECT_LT(width("لا"), width("ل") + width("ا"));
    EXPECT_EQ(width("e\u0301e\u0301"), 2 * width("e"));
}

struct TextCase {
    const char* text;
    UINT format;
    int width;
    int lines;
};

TEST_F(Drawing, MeasuresWhatItDraws) {
    TEXTMETRIC metrics;
    GetTextMetrics(dc, &metrics);
    const int word = GetTextExtent(dc, "wwww").cx;
    std::string withoutBlanks;
    for (int i = 0; i < 300; ++i) withoutBlanks += "東";
    const TextCase cases[] = {
        {"wwww wwww", DT_SINGLELINE, word, 1},
        {"wwww wwww", DT_WORDBREAK, word, 2},
        {"wwww wwww", DT_WORDBREAK, 3 * word, 1},
        {"wwww\r\nwwww\nwwww", DT_LEFT, word, 3},
        {"wwwwwwww", DT_WORDBREAK, word, 2},
        {withoutBlanks.c_str(), DT_WORDBREAK, GetTextExtent(dc, "東東東").cx, 100},
        {"wwww ", DT_WORDBREAK, word, 1},
        {"", DT_WORDBREAK, word, 1},
    };
    for (const TextCase& one : cases) {
        RECT rect{0, 0, one.width, 0};
        EXPECT_EQ(DrawText(dc, one.text, &rect, one.format | DT_CALCRECT), one.lines * metrics.tmHeight)
            << one.text;
        EXPECT_EQ(rect.bottom, one.lines * metrics.tmHeight);
    }
}

TEST_F(Drawing, BreaksLinesBetweenWholeLettersOfAnyLanguage) {
    using Lines = std::vector<std::string>;
    const auto broken = [&](const char* text, const char* line) {
        return BreakText(dc, text, GetTextExtent(dc, line).cx, DT_WORDBREAK);
    };
    // A line never begins with a full stop, and is filled also behind a blank.
    EXPECT_EQ(broken("東京都です。東京", "東京都です"), (Lines{"東京都で", "す。東京"}));
    EXPECT_EQ(broken("AB 東京都大阪", "AB 東京都"), (Lines{"AB 東京都", "大阪"}));
    EXPECT_EQ(broken("AB office", "AB offi"), (Lines{"AB", "office"}));
    EXPECT_EQ(broken("e\u0301e\u0301e\u0301", "ee"), (Lines{"e\u0301e\u0301", "e\u0301"}));
}

TEST_F(Drawing, SpreadLinesReachTheirEdgesWithEvenGaps) {
    const std::string line = "I I I I I";
    const int natural = GetTextExtent(dc, line).cx;
    SetBkMode(dc, TRANSPARENT);
    for (const int width : {natural - 4, natural, natural + 3, kSize}) {
        clear();
        DrawSpreadLine(dc, line, {0, 0, width, kSize});
        EXPECT_LE(drawn().left, 2) << width;
        EXPECT_NEAR(drawn().right, width, 2);
        const std::string pixels = row(8, drawn().right).substr(static_cast<std::size_t>(drawn().left));
        std::vector<std::size_t> gaps;
        for (std::size_t at = pixels.find('.'); at != std::string::npos; at = pixels.find('.', at)) {
            const std::size_t end = std::min(pixels.find_first_not_of('.', at), pixels.size());
            gaps.push_back(end - at);
            at = end;
        }
        ASSERT_EQ(gaps.size(), 4) << pixels;
        const auto [least, most] = std::ranges::minmax(gaps);
        EXPECT_LE(most - least, 1) << pixels;
    }
}

TEST_F(Drawing, MarksLettersAndShortensTexts) {
    const auto width = [this](std::string_view text, UINT format) {
        RECT rect{0, 0, 1000, 0};
        DrawText(dc, text, &rect, format | DT_CALCRECT | DT_SINGLELINE);
        return rect.right;
    };
    EXPECT_EQ(width("&Save && go", 0), GetTextExtent(dc, "Save & go").cx);
    EXPECT_EQ(width("Save & go &", 0), GetTextExtent(dc, "Save & go &").cx) << "no letter is marked";
    EXPECT_EQ(width("&Save", DT_NOPREFIX), GetTextExtent(dc, "&Save").cx);
    const int blank = GetTextExtent(dc, " ").cx;
    EXPECT_NEAR(width("a\tb", 0), width("aii\tb", 0), blank) << "tabs lead to stops";
    EXPECT_GT(width("a\tb", 0), GetTextExtent(dc, "a   b").cx);
    EXPECT_EQ(width("one\r\ntwo\nthree", 0), GetTextExtent(dc, "one two three").cx);

    RECT cell{0, 0, 30, 20};
    DrawText(dc, "A text that is much too long", &cell, DT_SINGLELINE | DT_END_ELLIPSIS | DT_NOCLIP);
    EXPECT_LE(drawn().right, 30);
    clear();
    DrawText(dc, "A text that is much too long", &cell, DT_SINGLELINE);
    EXPECT_LE(drawn().right, 30);
    clear();
    RECT low{0, 0, 30, 40};
    DrawText(dc, "x", &low, DT_SINGLELINE | DT_BOTTOM | DT_RIGHT);
    EXPECT_GT(drawn().left, 20);
    EXPECT_GT(drawn().top, 25);
}

TEST_F(Drawing, FontsHaveTheHeightThatWasAsked) {
    for (const int height : {8, 13, 20, 47}) {
        LOGFONT description;
        description.lfFaceName = "Arial";
        description.lfHeight = height;
        const HFONT line = CreateFontIndirect(description);
        SelectObject(dc, line);
        TEXTMETRIC metrics;
        GetTextMetrics(dc, &metrics);
        EXPECT_NEAR(metrics.tmHeight, height, 1);
        description.lfHeight = -height;
        const HFONT letters = CreateFontIndirect(description);
        SelectObject(dc, letters);
        GetTextMetrics(dc, &metrics);
        EXPECT_EQ(metrics.tmHeight - metrics.tmInternalLeading, height);
        DeleteObject(line);
        DeleteObject(letters);
    }
}

TEST_F(Drawing, GivesHandlesBackWithTheirOwnersAndSelectsTheFormerOnesAgain) {
    const HBRUSH former = SelectObject(dc, GetStockObject(StockBrush::Null));
    SelectObject(dc, former);
    HBRUSH made;
    {
        win32::Owned brush(CreateSolidBrush(0));
        made = brush;
        const win32::Selected selected(dc, std::move(brush));
        EXPECT_EQ(SelectObject(dc, former), made);
        EXPECT_FALSE(brush);
    }
    EXPECT_EQ(SelectObject(dc, former), former);
    EXPECT_FALSE(DeleteObject(made)) << "it was still there";
}

}  // namespace
