// Where things lie on a zoomed and scrolled surface, and how they follow when something moves.
#include <random>

#include "owner.h"
#include "surface/geometry.h"
#include "surface/objects.h"

namespace {

TEST_F(SurfaceTest, WindowAndLayoutAreEachOthersInverse) {
    // The seed is fixed so that a failure can be repeated. The standard leaves the results of
    // uniform_int_distribution open, so another library may try other places.
    std::mt19937 random(11);
    const auto roll = [&](int from, int to) { return std::uniform_int_distribution(from, to)(random); };
    // The band gives the layout its height and the box its width, so there is something to scroll
    // to in both directions.
    band(100000);
    box(0, 0, 100000, 10);
    for (int round = 0; round < 300; ++round) {
        // Every third round stays at 100 percent, the others take a zoom from 10 to 400.
        const int zoom = round % 3 ? roll(10, 400) : 100;
        kxDrawLabel(surface, roll(0, 1), 100, 100, 0, 0);
        kxDrawZoom(surface, zoom);
        SendMessage(surface, WM_VSCROLL, MAKEWPARAM(SB_THUMBTRACK, static_cast<unsigned>(roll(0, 100))), 0);
        SendMessage(surface, WM_HSCROLL, MAKEWPARAM(SB_THUMBTRACK, static_cast<unsigned>(roll(0, 100))), 0);
        const surface::ContextRef context(surface);
        for (int i = 0; i < 50; ++i) {
            // A reduced layout shows several places in one pixel, an enlarged one shows a place in several.
            const POINT place{roll(-50, 100000), roll(-50, 100000)};
            const POINT point{surface::WindowX(*context, place.x), surface::WindowY(*context, place.y)};
            const POINT back = surface::ToLayout(*context, point);
            // This holds at any zoom: a pixel turned into a place must lead back to the same
            // pixel, even if that place is not the one it came from.
            ASSERT_EQ((POINT{surface::WindowX(*context, back.x), surface::WindowY(*context, back.y)}), point)
                << zoom;
            if (zoom >= 100) {
                ASSERT_EQ(back, place) << zoom;
            }
        }
    }
}

TEST_F(SurfaceTest, WhatIsAddedWhileZoomedCanBeScrolledTo) {
    // The zoom comes first, so the scroll range has to grow when the band and the text are added.
    // At 200 percent the text lies from 1800 to 1900, far below the window's 400 pixels.
    kxDrawZoom(surface, 200);
    const HGOB far = kxDrawText(
        surface, band(1000), nullptr, kxDrawFont(surface, -8, 0, 400, 0, 0, 0, 0, 2, 2, "Arial", true),
        kxDrawBkgrnd(surface, OPAQUE, 0x0000FF), "", 0, 0, 20, 900, 80, 950, false, 0);
    SendMessage(surface, WM_VSCROLL, SB_BOTTOM, 0);
    SendMessage(surface, WM_VSCROLL, SB_PAGEUP, 0);
    RECT shown;
    kxDrawGetGobWindowRect(surface, far, &shown);
    ASSERT_TRUE(PtInRect({0, 0, 400, 400}, {shown.left, shown.top}));
    // The text measures 120 by 100 pixels at this zoom, so the point 20 in from its corner is well
    // inside. A COLORREF keeps red in its lowest byte, so 0x0000FF above is the same red.
    EXPECT_EQ(pixels()[static_cast<std::size_t>((shown.top + 20) * 400 + shown.left + 20)], RGB(255, 0, 0));
}

TEST_F(SurfaceTest, ChangesLeaveNoOldBordersOnAZoomedSurface) {
    const HGOB text = kxDrawText(surface, band(1000), nullptr,
                                 kxDrawFont(surface, -8, 0, 400, 0, 0, 0, 0, 2, 2, "Arial", true), background,
                                 "text", 0, 1 << 16, 40, 40, 100, 60, false, 0);
    for (const int border : {1, 3, 5}) {
        kxDrawZoom(surface, 300);
        kxDrawSetTextAccent(surface, text, border, 0);
        pixels();
        // Moving the text and then dropping its border must each repaint the area the old border
        // covered, which is wider at 300 percent than on the layout.
        kxDrawSetTextCoord(surface, text, 60, 60, 110, 80);
        kxDrawSetTextAccent(surface, text, 0, 0);
        const std::vector<COLORREF> shown = pixels();
        // A full repaint draws just what is there now. A line left over from the old border would
        // be in shown and missing from the new reading.
        InvalidateRect(surface, nullptr, true);
        EXPECT_TRUE(pixels() == shown) << border;
        // Puts the text back so that each border starts from the same place.
        kxDrawSetTextCoord(surface, text, 40, 40, 100, 60);
    }
}

TEST_F(SurfaceTest, WhatReachesBeyondTheEdgeStillFollows) {
    const HSECTION first = band(100);
    const HGOB gob = box(-10, 120, 50, 140, band(200));
    // The first band grows by 30, which moves the gob in the band below from 120 to 150. Its left
    // side stays at -10, outside the sheet.
    kxDrawSectionSize(surface, first, 30);
    EXPECT_EQ(rectOf(gob), (RECT{-10, 150, 50, 170}));
    kxDrawHilite(surface, gob);
    SetFocus(surface);
    KeyPress(VK_DOWN);
    KeyPress(VK_RIGHT);
    EXPECT_EQ(rectOf(gob), (RECT{-9, 151, 51, 171}));
    // The gob already reaches over the left edge. Moves back in were accepted above, but one
    // further out is refused.
    KeyPress(VK_LEFT);
    EXPECT_EQ(rectOf(gob).left, -9) << "no further out";
}

TEST_F(SurfaceTest, ABandWithoutHeightOrBarPushesOnlyWhatFollows) {
    const HSECTION first = band(100);
    const HSECTION flat = band(100);
    const HSECTION last = band(200);
    kxDrawLabel(surface, 2, 300, 300, 0, 0);
    const HGOB above = box(10, 50, 60, 70, first);
    const HGOB below = box(10, 150, 60, 170, last);
    // The flat band ends at 100 just like the one above it, so the position alone cannot tell
    // which band grew. The one above must stay at 100, while the flat band moves to 125, the last
    // to 225 and the gob in it from 150 to 175.
    kxDrawSectionSize(surface, flat, 25);
    EXPECT_EQ(kxDrawGetSectionPos(surface, first), 100);
    EXPECT_EQ(kxDrawGetSectionPos(surface, flat), 125);
    EXPECT_EQ(kxDrawGetSectionPos(surface, last), 225);
    EXPECT_EQ(rectOf(above).top, 50);
    EXPECT_EQ(rectOf(below).top, 175);
}

TEST_F(SurfaceTest, LinesDrawnFromTheRightBehaveLikeOthers) {
    kxDrawColumn(surface, 0, 100, 0);
    // The line starts at 80 and ends at 20, and rectOf gives the points back in that order, so
    // left is greater than right.
    const HGOB line = kxDrawLine(surface, band(200), nullptr, pen, background, 80, 10, 20, 40);
    kxDrawHilite(surface, line);
    SetFocus(surface);
    KeyPress(VK_RIGHT, MK_SHIFT);
    EXPECT_EQ(rectOf(line), (RECT{81, 10, 20, 40})) << "grows with its column";
    // The low word of lParam is the repeat count. Thirty steps would take the end at 20 to -10, so
    // the whole move is refused and not cut short. Twenty steps bring it exactly to 0.
    SendMessage(surface, WM_KEYDOWN, VK_LEFT, 30);
    EXPECT_EQ(rectOf(line), (RECT{81, 10, 20, 40})) << "stays on the sheet";
    SendMessage(surface, WM_KEYDOWN, VK_LEFT, 20);
    EXPECT_EQ(rectOf(line), (RECT{61, 10, 0, 40}));
}

TEST_F(SurfaceTest, AMovedPieKeepsItsShape) {
    const HGOB pie =
        kxDrawPie(surface, nullptr, nullptr, pen, background, brush, 20, 20, 120, 120, 120, 70, 70, 20);
    const auto cut = [&](int left, int top) {
        const std::vector<COLORREF> all = pixels();
        std::vector<COLORREF> part;
        for (int y = top; y < top + 110; ++y) {
            const auto row = all.begin() + y * 400 + left;
            part.insert(part.end(), row, row + 110);
        }
        return part;
    };
    // The cut leaves 5 pixels around the pie. The drag moves it by 100 and 140, so the same cut
    // afterwards starts at (115, 155).
    const std::vector<COLORREF> before = cut(15, 15);
    kxDrawHilite(surface, pie);
    drag({60, 60}, {160, 200});
    // Selection marks would show in the second picture but not in the first, so the highlight is
    // taken away before comparing.
    kxDrawHilite(surface, nullptr);
    EXPECT_EQ(rectOf(pie), (RECT{120, 160, 220, 260}));
    EXPECT_TRUE(cut(115, 155) == before);
}

TEST_F(SurfaceTest, ASingleObjectLeavesNothingToScrollTo) {
    const HGOB graph = kxDrawGraphCopy(surface, nullptr, nullptr, 0, 0, 50, 5000, nullptr, 0);
    SendMessage(surface, WM_VSCROLL, SB_BOTTOM, 0);
    kxDrawGraphOnly(surface, graph);
    // Ending the display of a single OLE object must not disturb the graph that is shown alone.
    kxDrawOleOnly(surface, nullptr);
    int x = 0;
    int y = 0;
    kxDrawGetScrollPositions(surface, &x, &y);
    EXPECT_EQ(y, 0);
    // Earlier scrolling may have left codes behind. From here on a scroll request must not notify
    // the owner at all.
    codes.clear();
    SendMessage(surface, WM_VSCROLL, SB_LINEDOWN, 0);
    EXPECT_TRUE(codes.empty());
    int least = 0;
    int most = 0;
    GetScrollRange(surface, SB_VERT, &least, &most);
    EXPECT_EQ(most, 0);
    kxDrawGraphOnly(surface, nullptr);
}

}  // namespace
