// What a person does with mouse and keys, and what the owner hears of it.
#include "owner.h"

namespace {

// Both boxes cover (60, 60), and the one made later is in front. Sent to the bottom, it loses the
// same click to the other box. The click at (300, 300) meets neither, which clears the selection
// and brings the only question about a lasso.
TEST_F(SurfaceTest, APressFindsTheFrontmostGob) {
    box(10, 10, 100, 100);
    const HGOB front = box(50, 50, 150, 150);
    MouseClick(surface, 60, 60);
    EXPECT_EQ(codes, (std::vector<WORD>{KXDN_BUTTONDOWN, KXDN_SELECTED}));
    EXPECT_EQ(kxDrawGetGob(surface), front);
    kxDrawGobBottom(surface, front);
    MouseClick(surface, 60, 60);
    EXPECT_NE(kxDrawGetGob(surface), front);
    MouseClick(surface, 300, 300);
    EXPECT_EQ(kxDrawGetGob(surface), nullptr);
    EXPECT_EQ(times(KXDN_QUERYLASSO), 1);
}

// Four pixels beside the flat line still hit and five miss. (250, 257) lies seven pixels below the
// slanted line, but only about 4.95 from it at right angles, so it hits; (250, 270) is about 14
// away.
TEST_F(SurfaceTest, LinesAreCaughtALittleBesideThem) {
    const HGOB flat = kxDrawLine(surface, nullptr, nullptr, pen, background, 0, 50, 200, 50);
    const HGOB slanted = kxDrawLine(surface, nullptr, nullptr, pen, background, 200, 200, 300, 300);
    struct {
        POINT point;
        HGOB hit;
    } const cases[] = {{{100, 54}, flat}, {{100, 55}, nullptr}, {{250, 257}, slanted}, {{250, 270}, nullptr}};
    for (const auto& c : cases) {
        MouseClick(surface, c.point.x, c.point.y);
        EXPECT_EQ(kxDrawGetGob(surface), c.hit) << c.point.x << ", " << c.point.y;
    }
}

TEST_F(SurfaceTest, ADragMovesOnceAndLeavesNothingBehind) {
    const HGOB gob = box(20, 20, 80, 60);
    kxDrawHilite(surface, gob);
    const std::vector<COLORREF> before = pixels();
    int deltas[4] = {};
    // The deltas are fetched while KXDN_MOVED is being sent. They are the old place minus the new
    // one, so a drag by +100, +50 reads as -100 and -50.
    answer = [&](WORD code) {
        if (code == KXDN_MOVED) {
            kxDrawGetMoveDeltas(surface, deltas);
        }
        return 0;
    };
    drag({50, 40}, {150, 90});
    EXPECT_EQ(rectOf(gob), (RECT{120, 70, 180, 110}));
    EXPECT_EQ(times(KXDN_MOVED), 1);
    EXPECT_EQ(deltas[0], -100);
    EXPECT_EQ(deltas[3], -50);
    // With the gob back at its old place, any pixel that differs from the first picture is a trace
    // of the drag.
    kxDrawSetRectCoord(surface, gob, 20, 20, 80, 60);
    EXPECT_TRUE(pixels() == before);
}

TEST_F(SurfaceTest, ARefusedVerticalStepSlides) {
    const HGOB gob = box(16, 16, 80, 64);
    kxDrawSetGridXY(surface, 8, 8);
    kxDrawSnapGrid(surface, true);
    kxDrawHilite(surface, gob);
    // A result other than 0 for KXDN_BEFOREMOVE refuses the step. This owner refuses only steps
    // with a vertical part, so the horizontal part of the same mouse move can still be carried
    // out.
    answer = [&](WORD code) -> LRESULT {
        int deltas[4] = {};
        kxDrawGetMoveRect(surface, deltas);
        return code == KXDN_BEFOREMOVE && deltas[1] != 0;
    };
    MousePress(surface, 40, 40);
    MouseMove(surface, 80, 80, MK_LBUTTON);
    POINT pointer;
    GetCursorPos(&pointer);
    ScreenToClient(surface, &pointer);
    // The pointer itself is held at the height of the press. The gob moves by 40 in x, five grid
    // steps, from 16 to 56, and its top stays at 16.
    EXPECT_EQ(pointer, (POINT{80, 40}));
    MouseRelease(surface, 80, 80);
    EXPECT_EQ(rectOf(gob), (RECT{56, 16, 120, 64}));
    EXPECT_EQ(times(KXDN_MOVED), 1);
}

// The grips lie just outside the box from 100 to 200, and each one is dragged by +10, +20. A
// corner takes both numbers: {97, 97} brings left to 110 and top to 120. The middle of a side
// takes one: {97, 150} moves left to 110 and ignores the 20.
TEST_F(SurfaceTest, EdgesResize) {
    struct {
        POINT grip;
        RECT result;
    } const cases[] = {
        {{97, 97}, {110, 120, 200, 200}},
        {{202, 97}, {100, 120, 210, 200}},
        {{97, 202}, {110, 100, 200, 220}},
        {{202, 202}, {100, 100, 210, 220}},
        {{97, 150}, {110, 100, 200, 200}},
        {{202, 150}, {100, 100, 210, 200}},
        {{150, 97}, {100, 120, 200, 200}},
        {{150, 202}, {100, 100, 200, 220}},
        // the outermost pixels of the handles, and those that a scaled screen takes for the next ones
        {{95, 95}, {110, 120, 200, 200}},
        {{205, 95}, {100, 120, 210, 200}},
        {{95, 205}, {110, 100, 200, 220}},
        {{205, 205}, {100, 100, 210, 220}},
    };
    const HGOB gob = box(100, 100, 200, 200);
    kxDrawHilite(surface, gob);
    for (const auto& c : cases) {
        drag(c.grip, {c.grip.x + 10, c.grip.y + 20});
        EXPECT_EQ(rectOf(gob), c.result) << "from " << c.grip.x << ", " << c.grip.y;
        // Each case starts from the same rectangle; otherwise the next grip would no longer lie on
        // a handle.
        kxDrawSetRectCoord(surface, gob, 100, 100, 200, 200);
    }
}

TEST_F(SurfaceTest, SelectingSeveralCoversNothing) {
    const HGOB ground = box(20, 20, 200, 200);
    const HGOB cover = box(50, 50, 100, 100);
    const HGOB other = box(220, 20, 260, 60);
    const std::vector<COLORREF> before = pixels();
    // The members are given as other, ground, while their depth is ground, cover, other. Selecting
    // them must not lift ground over cover, so the click at (60, 60) still finds cover, and
    // dissolving the group leaves ground first and other last.
    const HGOB group = selectionOf({other, ground});
    MouseClick(surface, 60, 60);
    EXPECT_EQ(kxDrawGetGob(surface), cover);
    kxDrawHilite(surface, nullptr);
    InvalidateRect(surface, nullptr, true);
    EXPECT_TRUE(pixels() == before);
    kxDrawGroupDisolve(surface, group);
    EXPECT_EQ(kxDrawGetGobFirst(surface), ground);
    EXPECT_EQ(kxDrawGetGobLast(surface), other);
}

TEST_F(SurfaceTest, ALassoReportsItsRectangleAndDisappears) {
    box(20, 20, 80, 60);
    const std::vector<COLORREF> before = pixels();
    RECT lasso;
    // Two answers matter here: a nonzero one to KXDN_QUERYLASSO lets the lasso start, and the one
    // to KXDN_LASSODONE reads the rectangle before switching the lasso off.
    answer = [&](WORD code) -> LRESULT {
        if (code == KXDN_LASSODONE) {
            EXPECT_TRUE(kxDrawLassoRect(surface, &lasso));
            kxDrawLasso(surface, false);
        }
        return code == KXDN_QUERYLASSO;
    };
    // Dragged up and to the left, so the rectangle has to come back with its corners in order:
    // (10, 5) to (200, 150).
    MousePress(surface, 200, 150);
    MouseMove(surface, 10, 5, MK_LBUTTON);
    EXPECT_FALSE(pixels() == before);
    MouseRelease(surface, 10, 5);
    EXPECT_EQ(lasso, (RECT{10, 5, 200, 150}));
    EXPECT_TRUE(pixels() == before);
    EXPECT_EQ(GetCapture(), nullptr);
}

// The press lands inside the selected gob, where a plain drag would move it. The exact list of
// codes also shows that with Shift the owner is not asked by KXDN_QUERYLASSO, and that no move is
// announced.
TEST_F(SurfaceTest, ShiftStartsALassoEvenOnAGob) {
    const HGOB gob = box(20, 20, 80, 60);
    kxDrawHilite(surface, gob);
    MousePress(surface, 40, 40, MouseButton::Left, MK_SHIFT);
    MouseMove(surface, 100, 100, MK_LBUTTON | MK_SHIFT);
    MouseRelease(surface, 100, 100, MouseButton::Left, MK_SHIFT);
    EXPECT_EQ(codes, (std::vector<WORD>{KXDN_BUTTONDOWN, KXDN_LASSODONE}));
    EXPECT_EQ(rectOf(gob), (RECT{20, 20, 80, 60}));
}

TEST_F(SurfaceTest, DragsBeyondTheEdgeScrollTheLayout) {
    const HGOB gob = box(20, 20, 80, 60);
    // The box far below gives the layout something to scroll to.
    box(20, 1500, 80, 1560);
    kxDrawHilite(surface, gob);
    int x = 0;
    int y = 0;
    // Pumps messages until the layout has scrolled far enough or five seconds have passed, so
    // scrolling that stalls fails the test and does not hang it. It leaves the last position in x
    // and y, which the test reads afterwards.
    const auto scrolledTo = [&](int position) {
        const DWORD start = GetTickCount();
        PumpMessagesUntil([&] {
            kxDrawGetScrollPositions(surface, &x, &y);
            return y >= position || GetTickCount() - start > 5000;
        });
        return y >= position;
    };
    MousePress(surface, 40, 40);
    MouseMove(surface, 40, 420, MK_LBUTTON);
    EXPECT_TRUE(scrolledTo(100));
    MouseMove(surface, 40, 300, MK_LBUTTON);
    const int scrolled = y;
    MouseRelease(surface, 40, 300);
    // The gob follows the pointer in layout coordinates: 260 pixels from the move within the
    // window, plus what was scrolled meanwhile. With 100 scrolled, the top would be 380.
    EXPECT_EQ(rectOf(gob).top, 20 + 260 + scrolled);
    const std::vector<COLORREF> after = pixels();
    InvalidateRect(surface, nullptr, true);
    EXPECT_TRUE(pixels() == after);
}

TEST_F(SurfaceTest, ArrowsMoveEveryMemberByWholeGridSteps) {
    const HGOB gobs[] = {box(40, 40, 60, 60), box(100, 40, 120, 60), box(40, 100, 60, 120)};
    selectionOf({gobs[0], gobs[1], gobs[2]});
    kxDrawSetGridXY(surface, 8, 8);
    kxDrawSnapGrid(surface, true);
    // The low bits of lParam are the repeat count, so this one message stands for three steps of
    // 8: 40 becomes 64. It is one move to the owner, with a single pair of codes.
    SendMessage(surface, WM_KEYDOWN, VK_RIGHT, 3);
    EXPECT_EQ(rectOf(gobs[0]), (RECT{64, 40, 84, 60}));
    EXPECT_EQ(rectOf(gobs[1]), (RECT{124, 40, 144, 60}));
    EXPECT_EQ(rectOf(gobs[2]), (RECT{64, 100, 84, 120}));
    SetFocus(surface);
    // Ctrl with an arrow moves nothing and sends nothing; the list of codes below covers both
    // keys.
    KeyPress(VK_DOWN, MK_CONTROL);
    EXPECT_EQ(rectOf(gobs[0]).top, 40);
    EXPECT_EQ(codes, (std::vector<WORD>{KXDN_BEFOREMOVE, KXDN_MOVED}));
}

TEST_F(SurfaceTest, ABandBarDraggedBeyondTheEdgeScrolls) {
    const HSECTION first = band(100);
    const HSECTION last = band(1500);
    int x = 0;
    int y = 0;
    // The bar is caught seven pixels below its top, hence the 107 in the sum further down. If y is
    // 100 at the end, the bar has moved by 293, and the last band by as much.
    MousePress(surface, 50, 107);
    MouseMove(surface, 50, 420, MK_LBUTTON);
    const DWORD start = GetTickCount();
    PumpMessagesUntil([&] {
        kxDrawGetScrollPositions(surface, &x, &y);
        return y >= 100 || GetTickCount() - start > 5000;
    });
    // Stops the test here, since the numbers that follow mean nothing unless the layout has
    // scrolled.
    ASSERT_GE(y, 100);
    MouseMove(surface, 50, 300, MK_LBUTTON);
    // Compared once while the button is down and once after release: a full repaint must show what
    // the drag had left on the screen.
    const std::vector<COLORREF> during = pixels();
    InvalidateRect(surface, nullptr, true);
    EXPECT_TRUE(pixels() == during) << "the bar has left traces";
    MouseRelease(surface, 50, 300);
    const int moved = 300 + y - 107;
    EXPECT_EQ(kxDrawGetSectionPos(surface, first), 100 + moved);
    EXPECT_EQ(kxDrawGetSectionPos(surface, last), 1500 + moved);
    const std::vector<COLORREF> after = pixels();
    InvalidateRect(surface, nullptr, true);
    EXPECT_TRUE(pixels() == after);
}

// Dragging the first bar by 40 takes the second band and its gob along: 200 becomes 240 and 150
// becomes 190, with one notification for all of it.
TEST_F(SurfaceTest, ABandBarCarriesWhatFollows) {
    const HSECTION first = band(100);
    const HSECTION second = band(200);
    const HGOB below = box(10, 150, 60, 170, second);
    drag({50, 107}, {50, 147});
    EXPECT_EQ(kxDrawGetSectionPos(surface, first), 140);
    EXPECT_EQ(kxDrawGetSectionPos(surface, second), 240);
    EXPECT_EQ(rectOf(below).top, 190);
    EXPECT_EQ(times(KXDN_SECTIONSIZED), 1);
    const std::vector<COLORREF> after = pixels();
    InvalidateRect(surface, nullptr, true);
    EXPECT_TRUE(pixels() == after);

    // Not through the bar above.
    drag({50, 247}, {50, 10});
    // The pull goes far above the first bar, yet the band must not get a negative height.
    EXPECT_GE(kxDrawGetSectionHeight(surface, second), 0);

    // A drag of one pixel may or may not move the bar. Either way the owner hears of it exactly
    // when it moved: both differences are 0 or both are 1.
    const int before = times(KXDN_SECTIONSIZED), place = kxDrawGetSectionPos(surface, first);
    drag({50, place + 7}, {50, place + 8});
    EXPECT_EQ(times(KXDN_SECTIONSIZED) - before, kxDrawGetSectionPos(surface, first) - place);
}

TEST_F(SurfaceTest, TabOrderIsRetyped) {
    const HSECTION section = band(300);
    std::vector<HGOB> gobs;
    for (const int order : {30, 0, 10, 32766, TABORDER_NONE}) {
        const int top = 30 + static_cast<int>(gobs.size()) * 40;
        gobs.push_back(box(20, top, 80, top + 20, section));
        kxDrawSetTabOrder(surface, gobs.back(), order);
    }
    const auto orders = [&] {
        std::vector<int> all;
        for (const HGOB gob : gobs) {
            all.push_back(kxDrawGetTabOrder(surface, gob));
        }
        return all;
    };
    const std::vector<int> before = orders();
    // Starting and stopping without typing gives back the numbers as they were, 30 included.
    kxDrawStartTab(surface, section);
    kxDrawStopTab(surface);
    EXPECT_EQ(orders(), before) << "looking changes nothing";
    // Counts the gobs that have an order, so TABORDER_NONE is left out. While the mode is on, the
    // low numbers are spaced by ten, which turns 30 into 20, and 32766 keeps its value.
    EXPECT_EQ(kxDrawStartTab(surface, section), 4);
    EXPECT_EQ(orders(), (std::vector<int>{20, 0, 10, 32766, TABORDER_NONE}));
    SetFocus(surface);
    // Typing begins at the gob with order 10, and the fifth digit is not taken.
    TypeText("12345");
    EXPECT_EQ(kxDrawGetTabOrder(surface, gobs[2]), 1234);
    RECT number;
    kxDrawGetTabRect(surface, gobs[0], &number);
    MouseClick(surface, number.left + 2, number.top + 2);
    TypeText("75");
    EXPECT_EQ(kxDrawGetTabOrder(surface, gobs[0]), 75);
    // Tab goes from 75 on to the gob that now has 1234. After Backspace nothing of that number is
    // left, so the 4 stands alone.
    KeyPress(VK_TAB);
    KeyPress(VK_BACK);
    TypeText("4");
    EXPECT_EQ(kxDrawGetTabOrder(surface, gobs[2]), 4);
    kxDrawStopTab(surface);
    // Stopping spaces the numbers again by their rank: 0, 4 and 75 become 0, 10 and 20.
    EXPECT_EQ(orders(), (std::vector<int>{20, 0, 10, 32766, TABORDER_NONE}));
}

TEST_F(SurfaceTest, AZoomedSurfaceOnlyShows) {
    const HGOB gob = box(20, 20, 80, 60);
    kxDrawHilite(surface, gob);
    kxDrawZoom(surface, 150);
    // At 150 percent the gob shows from (30, 30) to (120, 90), so the drag does start on it. Even
    // the press goes unreported.
    drag({60, 60}, {100, 100});
    SetFocus(surface);
    KeyPress(VK_RIGHT);
    EXPECT_TRUE(codes.empty());
    EXPECT_EQ(rectOf(gob), (RECT{20, 20, 80, 60}));
}

TEST_F(SurfaceTest, TheOwnerMayDestroyWhatItIsAskedAbout) {
    // Each round lets the owner purge all gobs in the middle of a different notification, while
    // the drag still goes on. A new selected box is needed every time, because the purge has
    // emptied the surface.
    for (const WORD moment : {KXDN_BUTTONDOWN, KXDN_SELECTED, KXDN_BEFOREMOVE, KXDN_MOVED}) {
        kxDrawHilite(surface, box(20, 20, 80, 60));
        answer = [&](WORD code) -> LRESULT {
            if (code == moment) {
                kxDrawGobPurge(surface);
            }
            return 0;
        };
        drag({50, 40}, {150, 90});
        answer = nullptr;
        EXPECT_EQ(kxDrawGetGobFirst(surface), nullptr) << moment;
    }
    kxDrawHilite(surface, box(20, 20, 80, 60));
    answer = [&](WORD code) -> LRESULT {
        if (code == KXDN_BEFOREMOVE) {
            DestroyWindow(surface);
        }
        return 0;
    };
    // No release follows, as the window is already gone when the move returns.
    MousePress(surface, 50, 40);
    MouseMove(surface, 80, 80, MK_LBUTTON);
    EXPECT_FALSE(IsWindow(surface));
}

TEST_F(SurfaceTest, ABarLandsOnTheGridHoweverFastItIsDragged) {
    kxDrawSetGridXY(surface, 8, 8);
    kxDrawSnapGrid(surface, true);
    const HSECTION section = band(100);
    band(300);
    MousePress(surface, 50, 107);
    MouseMove(surface, 50, 190, MK_LBUTTON);
    const int atOnce = kxDrawGetSectionPos(surface, section);
    // The second move goes to the same point. If the bar shifted again, its place would depend on
    // how many moves a drag is made of, not on where the pointer is.
    MouseMove(surface, 50, 190, MK_LBUTTON);
    EXPECT_EQ(kxDrawGetSectionPos(surface, section), atOnce);
    MouseRelease(surface, 50, 190);
}

TEST_F(SurfaceTest, ScrollingReachesTheEndOfOneHighBand) {
    band(900);
    SendMessage(surface, WM_VSCROLL, SB_BOTTOM, 0);
    RECT bar;
    kxDrawGetSectionRect(surface, kxDrawGetSectionFirst(surface), &bar);
    // The bar rectangle follows the scrolling: a bar placed at 900 has to come up above 400.
    EXPECT_LT(bar.top, 400);
}

TEST_F(SurfaceTest, ZoomKeepsTheSamePartInView) {
    band(4000);
    for (int line = 0; line < 12; ++line) {
        SendMessage(surface, WM_VSCROLL, SB_LINEDOWN, 0);
    }
    int x = 0;
    int y = 0;
    // Twelve line steps of 50 have led to 600. The position scales with the zoom, so 50 percent
    // gives 300 and 200 percent gives 1200, and going back to 100 finds 600 again without loss.
    for (const auto& [zoom, position] : {std::pair{50, 300}, {200, 1200}, {100, 600}}) {
        codes.clear();
        kxDrawZoom(surface, zoom);
        kxDrawGetScrollPositions(surface, &x, &y);
        EXPECT_EQ(y, position);
        EXPECT_EQ(codes, std::vector<WORD>{KXDN_VSCROLL}) << "rulers follow";
    }
}

TEST_F(SurfaceTest, ScrollingKeepsMarksAndBarsInPlace) {
    const HSECTION section = band(150);
    band(900);
    const HGOB gob = box(60, 120, 160, 148, section);
    box(10, 200, 900, 260);
    kxDrawHilite(surface, gob);
    pixels();
    // SB_LINEDOWN and SB_LINERIGHT have the same value, so one code serves both directions. What
    // scrolling leaves on the screen must equal a full repaint, handles and bars included.
    for (const UINT message : {WM_HSCROLL, WM_VSCROLL}) {
        SendMessage(surface, message, SB_LINEDOWN, 0);
        const std::vector<COLORREF> scrolled = pixels();
        InvalidateRect(surface, nullptr, true);
        EXPECT_TRUE(pixels() == scrolled) << message;
    }
    EXPECT_EQ(times(KXDN_HSCROLL), 1);
    int x = 0;
    int y = 0;
    kxDrawGetScrollPositions(surface, &x, &y);
    EXPECT_EQ(x, 50);
    EXPECT_EQ(y, 50);
}

}  // namespace
