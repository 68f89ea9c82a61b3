// Texts, buttons and pictures: their flags, and fitting them to what they hold.
#include <limits>

#include "owner.h"
#include "runtime/runtime.h"

namespace {

class TextTest : public SurfaceTest {
  protected:
    void SetUp() override {
        SurfaceTest::SetUp();
        font = kxDrawFont(surface, -9, 0, 400, false, false, false, 0, 2, 2, "Liberation Sans", true);
    }
    HGOB text(const std::string& words, int alignment, int x1, int x2, int flags = 0) {
        return kxDrawText(surface, nullptr, nullptr, font, background, words, 0,
                          static_cast<DWORD>(alignment), x1, 20, x2, 40, false, flags);
    }
    SIZE sizeOf(const char* words) const {
        SIZE size;
        EXPECT_TRUE(kxDrawTextSize(surface, words, font, &size.cy, &size.cx));
        return size;
    }

    HATTR font = nullptr;
};

TEST_F(TextTest, MeasuresLinesAndLeavesMarksOut) {
    const SIZE line = sizeOf("AB");
    EXPECT_EQ(sizeOf("A&B"), line);
    EXPECT_GT(sizeOf("A&&B").cx, line.cx);
    EXPECT_EQ(sizeOf("A & B"), sizeOf("A && B"));
    EXPECT_EQ(sizeOf("AB\r\nAB"), (SIZE{line.cx, 2 * line.cy}));
    EXPECT_EQ(sizeOf("AB\r\n"), (SIZE{line.cx, 2 * line.cy}));
    EXPECT_EQ(sizeOf(""), (SIZE{0, line.cy}));
    kxDrawZoom(surface, 200);
    EXPECT_EQ(sizeOf("AB"), line) << "a size must not depend on how the surface is looked at";
}

TEST_F(TextTest, GrowsFromTheSideItIsAlignedTo) {
    const std::string words(20, 'm');
    const int width = sizeOf(words.c_str()).cx;
    struct Case {
        int alignment;
        int left;
    };
    const int middle = 200 + 100 / 2 - width / 2;
    for (const Case& c : {Case{0, 200}, Case{1, 300 - width}, Case{2, middle}}) {
        SCOPED_TRACE(c.alignment);
        const HGOB gob = text("m", c.alignment, 200, 300);
        kxDrawTextResize(surface, gob);
        EXPECT_EQ(rectOf(gob).left, 200) << "a short text keeps its width";
        EXPECT_EQ(rectOf(gob).right, 300);
        EXPECT_EQ(kxDrawSetTextString(surface, gob, words.c_str(), true), gob);
        EXPECT_EQ(rectOf(gob).left, c.left);
        EXPECT_EQ(rectOf(gob).right, c.left + width);
    }
    const HGOB atTheEdge = text(words, 1, 20, 120);
    kxDrawTextResize(surface, atTheEdge);
    EXPECT_EQ(rectOf(atTheEdge).left, 0);
    EXPECT_EQ(rectOf(atTheEdge).right, width);
}

TEST_F(TextTest, KeepsTheLinesOfAParagraph) {
    const std::string words = "Several words that stand on several lines below each other";
    const SIZE line = sizeOf(words.c_str());
    const int top = 10, width = line.cx / 3;
    const HGOB gob = kxDrawText(surface, nullptr, nullptr, font, background, words, 0, 0, 20, top, 20 + width,
                                top + 2 * line.cy, false, 0);
    kxDrawTextResize(surface, gob);
    EXPECT_EQ(rectOf(gob).right, 20 + width);
    EXPECT_GE(rectOf(gob).bottom, top + 3 * line.cy) << "what didn't fit gets its room";
    const RECT paragraph = rectOf(gob);
    kxDrawSetTextString(surface, gob, (words + '.').c_str(), true);
    EXPECT_EQ(rectOf(gob), paragraph);
    for (std::size_t typed = 0; typed <= words.size(); ++typed)
        kxDrawSetTextString(surface, gob, words.substr(0, typed).c_str(), true);
    EXPECT_EQ(rectOf(gob), paragraph) << "its first letters need less room";
}

TEST_F(TextTest, ABoxForSeveralLinesStaysOneWhateverIsChosenBeforeTyping) {
    const std::string words = "Departments and the people who work in them";
    const HATTR large =
        kxDrawFont(surface, -18, 0, 700, false, false, false, 0, 2, 2, "Liberation Sans", true);
    const int line = sizeOf("x").cy, word = sizeOf("Departments").cx, width = word / 2;
    for (const bool hasGrid : {false, true}) {
        SCOPED_TRACE(hasGrid);
        if (hasGrid) kxDrawColumn(surface, 0, width + 40, 0);
        const HGOB gob = kxDrawText(surface, nullptr, nullptr, font, background, "x", 0, 0, 20, 10,
                                    20 + width, 10 + 2 * line, false, 0);
        const RECT drawn = rectOf(gob);
        kxDrawSetTextFont(surface, gob, large);
        kxDrawTextResize(surface, gob);
        EXPECT_GE(rectOf(gob).bottom, 10 + 4 * line - 2) << "two lines are higher now";
        kxDrawSetTextFont(surface, gob, font);
        kxDrawTextResize(surface, gob);
        EXPECT_EQ(rectOf(gob), drawn);
        for (std::size_t typed = 1; typed <= words.size(); ++typed)
            kxDrawSetTextString(surface, gob, words.substr(0, typed).c_str(), true);
        EXPECT_EQ(rectOf(gob).right - 20, hasGrid ? width : word) << "no word is torn where there is room";
        EXPECT_GE(rectOf(gob).bottom, 10 + 4 * line);
    }
}

TEST_F(TextTest, AnAutosizedTextFillsItsGridColumn) {
    kxDrawColumn(surface, 0, 100, 0);
    kxDrawColumn(surface, 100, 200, 0);
    struct Case {
        int x;
        int left;
        int right;
    };
    const int width = sizeOf("word").cx;
    for (const Case& c : {Case{50, 1, 100}, Case{150, 102, 200}, Case{250, 250, 250 + width}}) {
        const RECT rect = rectOf(
            kxDrawText(surface, nullptr, nullptr, font, background, "word", 0, 0, c.x, 10, c.x, 10, true, 1));
        EXPECT_EQ(rect.left, c.left);
        EXPECT_EQ(rect.right, c.right);
    }
}

TEST_F(TextTest, AlignmentAndBordersReadBack) {
    const HGOB gob = text("words", 4, 0, 100, 1);
    EXPECT_EQ(kxDrawGetTextAlign(surface, gob), 1);
    for (int alignment = 0; alignment < 4; ++alignment) {
        kxDrawSetTextAlign(surface, gob, alignment);
        EXPECT_EQ(kxDrawGetTextAlign(surface, gob), alignment);
    }
    kxDrawSetTextAccent(surface, gob, 5, 3);
    EXPECT_EQ(kxDrawGetTextAccent(surface, gob), 5);
    kxDrawSetTextAccent(surface, gob, 12, 3);
    EXPECT_EQ(kxDrawGetTextAccent(surface, gob), 0);
    EXPECT_EQ(kxDrawSetTextString(surface, box(0, 0, 9, 9), "x", false), nullptr);
}

TEST_F(TextTest, PicturesGiveTheirSize) {
    const char* file = "tests/surface/golden/sample.svg";
    const HGOB bitmap = kxDrawBitmap(surface, nullptr, nullptr, nullptr, 10, 10, 20, 20, false, 0);
    kxDrawSetTextString(surface, bitmap, file, true);
    EXPECT_EQ(rectOf(bitmap), (RECT{10, 10, 90, 40}));
    kxDrawSetTextString(surface, bitmap, "no such file", true);
    EXPECT_EQ(rectOf(bitmap), (RECT{10, 10, 90, 40}));

    const HGOB button =
        kxDrawButton(surface, nullptr, nullptr, font, background, "", 0, 0, 10, 10, 20, 20, {});
    EXPECT_EQ(kxDrawSetPicture(surface, button, file, true, false), button);
    EXPECT_EQ(rectOf(button), (RECT{10, 10, 95, 45}));
    EXPECT_EQ(kxDrawSetPicture(surface, button, nullptr, false, false), nullptr);
    EXPECT_EQ(kxDrawGetButtonPictureFile(surface, button), "");
}

TEST(ColorNumbers, StandForTheUsersColors) {
    EXPECT_EQ(kxvmColorTranslate(0x123456), 0x123456U);
    EXPECT_EQ(kxvmColorTranslate(0x40FFFFFF), GetSysColor(COLOR_WINDOW));
    EXPECT_EQ(kxvmColorTranslate(0x04000000), GetSysColor(COLOR_BTNFACE));
    EXPECT_EQ(kxvmColorTranslate(0x08000000 + COLOR_HIGHLIGHT), GetSysColor(COLOR_HIGHLIGHT));
    EXPECT_EQ(kxvmColorTranslate(0x08000083), RGB(128, 0, 128));
    EXPECT_EQ(kxvmColorTranslate(0x20FFFFFF), 0xFFFFFFU);
}

TEST_F(TextTest, HugeLettersShowWhereTheyAreSeen) {
    struct {
        int height;
        int pixels;
    } const cases[] = {{-100, 133}, {-1000, 1333}, {-3000, 4000}, {std::numeric_limits<int>::min(), 16000}};
    for (const auto& c : cases) {
        const HATTR huge =
            kxDrawFont(surface, c.height, 0, 400, false, false, false, 0, 2, 2, "Liberation Sans", true);
        // The left stem of the first letter runs through the middle of the window.
        const int x = 200 - c.pixels / 8;
        const int y = 200 - c.pixels / 2;
        const HGOB gob = kxDrawText(surface, nullptr, nullptr, huge, background, "HHHH", 0, 0, x, y,
                                    x + 5 * c.pixels, y + 2 * c.pixels, false, 1);
        EXPECT_EQ(pixels()[200 * 400 + 200], 0u) << c.height;
        kxDrawGobDelete(surface, gob, true);
    }
}

}  // namespace
