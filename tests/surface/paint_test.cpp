/*
 * Checks what the surface paints, either through ExpectGolden or by comparing two readings of the
 * same window. For the golden pictures a test takes a cell from next, draws into the rectangle it
 * gets and at the end passes on the list of named cells. The order of the next calls decides where
 * things lie, so a cell added in the middle shifts those after it. The comparing tests need no
 * stored picture, because what they expect follows from an earlier state of the surface.
 */
#include "golden.h"
#include "owner.h"
#include "runtime/runtime.h"
#include "surface/objects.h"

namespace {

// Four columns of 100 pixels fill the window's width of 400, and its height of 400 has room for
// eight rows of 50, so a test can use at most 32 cells.
constexpr int kColumns = 4;
constexpr SIZE kCell{100, 50};

class PaintTest : public SurfaceTest {
  protected:
    void SetUp() override {
        SurfaceTest::SetUp();
        font = kxDrawFont(surface, -9, 0, 400, false, false, false, 0, 2, 2, "Liberation Sans", true);
        clear = kxDrawBkgrnd(surface, TRANSPARENT, 0);
        yellow = kxDrawBkgrnd(surface, OPAQUE, 0xC0FFFF);
        // The band must reach below the last cell in use: twenty cells make five rows and end at
        // 250.
        section = kxDrawSection(surface, nullptr, 1, 360, "Detail", 0xFFF4E8, nullptr);
    }
    // The next cell's inner rectangle.
    RECT next(const std::string& name) {
        // Cells fill up row by row. With five cells taken, the index 5 gives column 1 and row 1,
        // so the cell is {100, 50, 200, 100} and the caller gets {110, 60, 190, 90}. The margin of
        // 10 leaves room for thick pens, borders and selection marks inside the recorded cell.
        const int index = static_cast<int>(cells.size());
        const int left = index % kColumns * kCell.cx;
        const int top = index / kColumns * kCell.cy;
        cells.push_back({name, {left, top, left + kCell.cx, top + kCell.cy}});
        return {left + 10, top + 10, left + kCell.cx - 10, top + kCell.cy - 10};
    }
    // Alignment travels in the low word and border in the high word of one number, so alignment 1
    // with border 2 is passed as 0x20001.
    HGOB text(const RECT& r, const char* words, int alignment, int border, HATTR ground, int flags = 1) {
        return kxDrawText(surface, section, &userWord, font, ground, words, 0x800000,
                          static_cast<DWORD>(MAKELONG(alignment, border)), r.left, r.top, r.right, r.bottom,
                          false, flags);
    }
    // A button with these looks.
    void button(const char* name, const char* caption, const KXDRAW_BUTTONLOOK& look) {
        const RECT r = next(name);
        kxDrawButton(surface, section, nullptr, font, kxDrawBkgrnd(surface, OPAQUE, COLORNUMBER_BTNFACE),
                     caption, 0, 0, r.left, r.top, r.right, r.bottom, look);
    }
    void drawShapes();
    void drawControls();

    int userWord = 0;
    HATTR font = nullptr;
    HATTR clear = nullptr;
    HATTR yellow = nullptr;
    HSECTION section = nullptr;
    std::vector<GoldenCell> cells;
};

void PaintTest::drawShapes() {
    const HATTR thick = kxDrawPen(surface, 0, 3, 0x0000C0);
    const HATTR hatch = kxDrawBrush(surface, 1, 0xC00000);
    // Arc, chord and pie get the same two end points, the upper right and the upper left corner of
    // their cells, so that the three pictures differ by kind and not by angle.
    RECT r = next("arc");
    kxDrawArc(surface, section, nullptr, thick, clear, r.left, r.top, r.right, r.bottom, r.right, r.top,
              r.left, r.top);
    r = next("chord");
    kxDrawChord(surface, section, nullptr, pen, clear, brush, r.left, r.top, r.right, r.bottom, r.right,
                r.top, r.left, r.top);
    r = next("pie");
    kxDrawPie(surface, section, nullptr, pen, clear, brush, r.left, r.top, r.right, r.bottom, r.right, r.top,
              r.left, r.top);
    r = next("ellipse");
    kxDrawEllipse(surface, section, nullptr, pen, clear, hatch, r.left, r.top, r.right, r.bottom);
    r = next("rectangle");
    kxDrawRect(surface, section, nullptr, thick, yellow, hatch, r.left, r.top, r.right, r.bottom);
    r = next("round rectangle");
    kxDrawRoundRect(surface, section, nullptr, pen, clear, brush, r.left, r.top, r.right, r.bottom, 16, 16);
    r = next("line");
    kxDrawLine(surface, section, nullptr, thick, clear, r.left, r.bottom, r.right, r.top);
}

void PaintTest::drawControls() {
    text(next("text"), "Text", 0, 0, yellow);
    RECT r = next("group box");
    kxDrawGroupBox(surface, section, nullptr, font, clear, "Group", 0, MAKELONG(0, 2), r.left, r.top, r.right,
                   r.bottom, false);
    r = next("check box");
    kxDrawCheckbox(surface, section, nullptr, font, clear, 2, "Check", 0, 0, 0, false, r.left, r.top, r.right,
                   r.bottom);
    r = next("radio buttons");
    // The array is passed as a bare pointer, so the 3 in the call has to match its length.
    const char* items[] = {"A", "B", "C"};
    kxDrawRadioButton(surface, section, nullptr, font, clear, 0, 3, 2, items, 0, 0, false, r.left, r.top,
                      r.right, r.bottom);
    button("button", "&Go", {});
    r = next("bitmap");
    kxDrawBitmap(surface, section, nullptr, "tests/surface/golden/sample.svg", r.left, r.top, r.right,
                 r.bottom, false, 2);
    r = next("graph");
    kxDrawGraph(surface, section, nullptr, r.left, r.top, r.right, r.bottom, 6, 0, 0xFFFFFF, 0);
    r = next("OLE object");
    kxDrawOle(surface, section, nullptr, r.left, r.top, r.right, r.bottom, 5);
    r = next("nested report");
    kxDrawReport(surface, section, nullptr, font, r.left, r.top, r.right, r.bottom, "orders");
    // Each expression serves twice, as the name of its cell and as the first text given to the
    // bitmap gob. The second one is a long path, to show how such a text fits into the 80 pixels
    // of the cell's inside.
    for (const char* expression : {"'a ' + b", "'a_very_long_path/' + name"}) {
        r = next(expression);
        const HGOB missing =
            kxDrawBitmap(surface, section, nullptr, "missing", r.left, r.top, r.right, r.bottom, false, 0);
        kxDrawSetBitmapTexts(surface, missing, font, {expression, "p_1"});
    }
}

TEST_F(PaintTest, EveryKindOfGob) {
    drawShapes();
    drawControls();
    const RECT r = next("group");
    // The boxes drawn before kxDrawGroupEnd become the group's members. Each is 30 wide in a space
    // of 80, which leaves a gap of 20 between them. The group is highlighted so that the picture
    // also holds its selection marks.
    const HGOB group = kxDrawGroupBegin(surface, section, &userWord, nullptr);
    box(r.left, r.top, r.left + 30, r.bottom, section);
    box(r.right - 30, r.top, r.right, r.bottom, section);
    kxDrawGroupEnd(surface);
    kxDrawHilite(surface, group);
    ExpectGolden(surface, "kinds", cells);
}

TEST_F(PaintTest, EveryBorderStyle) {
    // The background alternates, so odd borders are seen on an opaque yellow ground and even ones
    // on a transparent one.
    for (int border = 0; border < 12; ++border) {
        text(next("border " + std::to_string(border)), "Text", 0, border, border % 2 ? yellow : clear);
    }
    for (int border = 1; border < 7; ++border) {
        const RECT r = next("group box border " + std::to_string(border));
        kxDrawGroupBox(surface, section, nullptr, font, clear, "Box", 0,
                       static_cast<DWORD>(MAKELONG(0, border)), r.left, r.top, r.right, r.bottom,
                       border == 6);
    }
    ExpectGolden(surface, "borders", cells);
}

TEST_F(PaintTest, EveryAlignment) {
    const char* names[] = {"left", "right", "centre", "justified", "right to left"};
    for (int alignment = 0; alignment < 5; ++alignment) {
        // The flags are 0 here, while the other texts of these tests keep the default of 1.
        text(next(names[alignment]), "a few words in lines", alignment, 2, yellow, 0);
    }
    // Three values across and four down give twelve buttons. With the five texts before and the
    // three buttons after them the picture has twenty cells.
    for (int across = 0; across < 3; ++across) {
        for (int down = 0; down < 4; ++down) {
            const std::string name = "button " + std::to_string(across) + "/" + std::to_string(down);
            button(name.c_str(), "Go on", {.horizontalAlignment = across, .verticalAlignment = down});
        }
    }
    button("disabled button", "Off", {.enabled = false});
    button("button with an action's picture", "", {.action = 4, .defaultPicture = true});
    button("button of the user's own action", "", {.action = 0, .defaultPicture = true});
    ExpectGolden(surface, "alignments", cells);
}

TEST_F(PaintTest, BandsGridAndLayers) {
    // The first band now ends at 100 and the second at 200. The three boxes below reach from 60 to
    // 130 and so across that first end, which is what tells a gob behind the bands, one in front
    // of them and one inside a band apart.
    kxDrawSetSectionPos(surface, section, 100);
    kxDrawSection(surface, nullptr, 1, 200, "Summary", COLORNUMBER_TRANSPARENT, nullptr);
    kxDrawSetGridXY(surface, 10, 10);
    kxDrawShowGrid(surface, true);
    kxDrawOutline(surface, true);
    text({20, 20, 90, 40}, "Text", 0, 0, clear);
    box(120, 60, 180, 130, SECTION_BACKGROUND);
    box(220, 60, 280, 130, SECTION_FOREGROUND);
    box(320, 60, 380, 130, section);
    // These areas are written out by hand because nothing here was placed through next.
    ExpectGolden(surface, "bands",
                 {{"outline of a text", {0, 0, 110, 50}},
                  {"gob behind the bands", {110, 50, 200, 140}},
                  {"gob in front of the bands", {200, 50, 300, 140}},
                  {"gob cut at its band's end", {300, 50, 400, 140}},
                  {"lower band and bar", {0, 140, 400, 230}}});
}

TEST_F(PaintTest, ZoomedControls) {
    drawControls();
    // The recorded cells hold positions at 100 percent, so the enlarged picture is compared as one
    // area and the cells are used only after zooming back. That second comparison also shows that
    // zooming leaves no trace.
    kxDrawZoom(surface, 200);
    const std::vector<COLORREF> zoomed = pixels();
    ExpectGolden(surface, "zoomed", {{"zoomed controls", {0, 0, 400, 200}}});
    kxDrawZoom(surface, 100);
    ExpectGolden(surface, "unzoomed", cells);
    // Guards against a zoom that does nothing, which would make the two readings equal.
    EXPECT_NE(zoomed, pixels());
}

TEST_F(PaintTest, OleControlsAreDrawnByTheirOwners) {
    // The painter below captures nothing and gets at the list because it is static. A static
    // outlives the test, so it is emptied in case the test is repeated in one process.
    static std::vector<void*> drawn;
    drawn.clear();
    int mine = 0, others = 0;
    kxDrawSetOleControl(surface, kxDrawOle(surface, section, nullptr, 10, 10, 90, 40, 0), &mine,
                        [](void* control, looks::Canvas&, const RECT&) {
                            drawn.push_back(control);
                            return true;
                        });
    kxDrawSetOleControl(surface, kxDrawOle(surface, section, nullptr, 110, 10, 190, 40, 0), &others);
    pixels();
    ASSERT_FALSE(drawn.empty());
    // The control may be painted more than once, so the test does not count on a single call. It
    // asks that each call was for mine, and none for others, which was set without a painter.
    EXPECT_EQ(std::ranges::count(drawn, &mine), std::ssize(drawn));
}

TEST_F(PaintTest, PartialRepaintGivesTheSamePicture) {
    drawShapes();
    drawControls();
    // A highlighted gob brings its selection marks into the comparison.
    kxDrawHilite(surface, kxDrawGetGobLast(surface));
    const std::vector<COLORREF> whole = pixels();
    // The parts cut through gobs on purpose: the first starts inside the first cell and ends in
    // the second, the second lies across the line between two rows at 150, and the third is a
    // strip through the whole height. Only the part is repainted, so a gob drawn differently under
    // a clip shows up as a changed pixel.
    for (const RECT& part : {RECT{35, 15, 120, 37}, RECT{0, 140, 399, 163}, RECT{210, 0, 260, 400}}) {
        InvalidateRect(surface, &part, true);
        EXPECT_EQ(pixels(), whole);
    }
}

TEST_F(PaintTest, SpanningHeaderSplitsTheColumnLine) {
    kxDrawSectionText(surface, section, "Header[1]");
    kxDrawSetSectionPos(surface, section, 50);
    const HSECTION second = kxDrawSection(surface, nullptr, 1, 120, "Header[2]", 0xFFFFFF, nullptr);
    const HGRIDCOLUMN first = kxDrawColumn(surface, 0, 100, 0);
    const HGRIDCOLUMN next = kxDrawColumn(surface, 100, 200, 0);
    // The text spans 150 to 250 and so crosses 200, where the second column ends. It is created in
    // the first band and moved to the second one in the next call.
    text({150, 70, 250, 90}, "over both", 0, 0, clear);
    kxDrawSetSection(surface, kxDrawGetGobLast(surface), second);
    PumpMessages();
    // The first column ends at 100, left of the text, and gives 0. The other ends at 200, under
    // the text, and gives 1.
    EXPECT_EQ(kxDrawColumnSplit(surface, first), 0);
    EXPECT_EQ(kxDrawColumnSplit(surface, next), 1);
}

TEST_F(PaintTest, SingleObjectFillsTheWindow) {
    const HGOB graph = kxDrawGraph(surface, section, nullptr, 10, 10, 50, 50, 6, 0, 0x00FF00, 0);
    const HGOB other = box(100, 100, 200, 200, section);
    kxDrawGraphOnly(surface, graph);
    const auto alone = pixels();
    // The pixel (2, 2) lies outside the graph's own rectangle, which starts at 10, so green there
    // means that the graph fills the window.
    EXPECT_EQ(alone[2 * 400 + 2], 0x00FF00U);
    // The gob that is shown alone refuses this deletion: the call returns null and the gob is
    // still the first one.
    EXPECT_EQ(kxDrawGobDelete(surface, graph, false), nullptr);
    EXPECT_EQ(kxDrawGetGobFirst(surface), graph);
    kxDrawGraphOnly(surface, other);
    EXPECT_EQ(pixels(), alone) << "a gob of another kind changes nothing";
    box(300, 20, 350, 60, SECTION_FOREGROUND);
    EXPECT_NE(pixels(), alone) << "what lies before it is seen";
}

}  // namespace
