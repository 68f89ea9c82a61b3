// What interrupts a gesture, and what scrolls away under it.
#include "owner.h"
#include "surface/objects.h"

namespace {

// Presses, moves and releases the mouse on a surface with two bands, a column line and two boxes,
// and breaks in between. Afterwards the tests compare positions, mouse capture, notifications to
// the owner and the pixels. The shared layout gives each kind of drag its own spot to press: the
// box, the bar under the first band, the column line and empty ground.
class GestureTest : public SurfaceTest {
  protected:
    void SetUp() override {
        SurfaceTest::SetUp();
        // The first band is 200 high, so a press at y 207 lands on its bar. The column line stands
        // at x 150, and gob's middle is at (50, 40).
        first = band(200);
        band(300);
        kxDrawColumn(surface, 0, 150, 0);
        gob = box(20, 20, 80, 60, first);
        other = box(160, 220, 220, 260);
    }
    // What the object, band and column drags could change, in one list that can be compared whole.
    std::vector<int> places() const {
        const RECT rect = rectOf(gob);
        int left = 0;
        int width = 0;
        kxDrawColumnPosition(surface, kxDrawColumnGet(surface, 0), &left, &width);
        return {rect.left, rect.top, rect.right, rect.bottom, kxDrawGetSectionPos(surface, first), width};
    }
    // A trace left behind by a gesture, or one that painting fails to draw again, would differ
    // after a full repaint.
    void expectRepaintChangesNothing() {
        const std::vector<COLORREF> shown = pixels();
        InvalidateRect(surface, nullptr, true);
        EXPECT_TRUE(pixels() == shown);
    }
    int scrolledDown() const {
        int x = 0;
        int y = 0;
        kxDrawGetScrollPositions(surface, &x, &y);
        return y;
    }

    HSECTION first = nullptr;
    HGOB gob = nullptr;
    HGOB other = nullptr;
};

TEST_F(GestureTest, ABarOrALineStaysUntilItIsDropped) {
    for (const POINT press : {POINT{50, 207}, POINT{150, 100}}) {
        MousePress(surface, press.x, press.y);
        MouseMove(surface, press.x + 40, press.y + 30, MK_LBUTTON);
        // Checked in the middle of the drag too: the moving bar or line has to survive a repaint.
        expectRepaintChangesNothing();
        MouseRelease(surface, press.x + 40, press.y + 30);
        expectRepaintChangesNothing();
    }
}

TEST_F(GestureTest, WhateverInterruptsADragLeavesAllAsItWas) {
    struct {
        const char* name;
        POINT press;
    } const drags[] = {
        {"object", {50, 40}}, {"band", {50, 207}}, {"column", {150, 100}}, {"lasso", {300, 100}}};
    const std::pair<const char*, std::function<void()>> interruptions[] = {
        {"zoom",
         [&] {
             // Back to 100, so that places are compared at the same scale.
             kxDrawZoom(surface, 150);
             kxDrawZoom(surface, 100);
         }},
        {"tab order",
         [&] {
             kxDrawStartTab(surface, nullptr);
             kxDrawStopTab(surface);
         }},
        {"lost capture", [&] { SetCapture(owner); }},
        {"Escape",
         [&] {
             // The key goes to the window with the focus.
             SetFocus(surface);
             KeyPress(VK_ESCAPE);
         }},
    };
    // The owner agrees to a lasso and to nothing else it is asked.
    answer = [](WORD code) { return code == KXDN_QUERYLASSO; };
    for (const auto& drag : drags) {
        for (const auto& [interruption, interrupt] : interruptions) {
            SCOPED_TRACE(testing::Message() << drag.name << " and " << interruption);
            // The same object is selected at the start of all sixteen pairs, and the places are
            // noted only after that.
            kxDrawHilite(surface, gob);
            const std::vector<int> before = places();
            MousePress(surface, drag.press.x, drag.press.y);
            MouseMove(surface, drag.press.x + 20, drag.press.y + 20, MK_LBUTTON);
            interrupt();
            EXPECT_NE(GetCapture(), surface);
            // After the lost capture the owner still holds it, which would spill into the next
            // round.
            ReleaseCapture();
            // Only what is told after the interruption counts. The button is still down then, so
            // the rest of the drag must pass without a word.
            codes.clear();
            MouseMove(surface, drag.press.x + 40, drag.press.y + 30, MK_LBUTTON);
            MouseRelease(surface, drag.press.x + 40, drag.press.y + 30);
            EXPECT_TRUE(codes.empty());
            EXPECT_EQ(places(), before);
            expectRepaintChangesNothing();
        }
    }
}

TEST_F(GestureTest, ADragMovesOnlyWhatItBeganWith) {
    // The deletion comes last, because both rounds start by dragging gob.
    const std::function<void()> changes[] = {
        [&] { kxDrawHilite(surface, other); },
        [&] { kxDrawGobDelete(surface, gob, true); },
    };
    const RECT before = rectOf(other);
    for (const auto& change : changes) {
        kxDrawHilite(surface, gob);
        MousePress(surface, 50, 40);
        MouseMove(surface, 70, 60, MK_LBUTTON);
        change();
        // The change itself ends the gesture, before another mouse message comes.
        EXPECT_EQ(GetCapture(), nullptr);
        MouseMove(surface, 90, 80, MK_LBUTTON);
        MouseRelease(surface, 90, 80);
        EXPECT_EQ(rectOf(other), before);
        expectRepaintChangesNothing();
    }
    EXPECT_EQ(times(KXDN_MOVED), 0);
}

TEST_F(GestureTest, ADropAfterScrollingLandsUnderThePointer) {
    // Makes the surface tall enough to scroll by a page.
    box(20, 2000, 80, 2060);
    kxDrawHilite(surface, gob);
    MousePress(surface, 50, 40);
    MouseMove(surface, 60, 50, MK_LBUTTON);
    SendMessage(surface, WM_VSCROLL, SB_PAGEDOWN, 0);
    ASSERT_EQ(scrolledDown(), 400);
    MouseRelease(surface, 60, 50);
    // The press was 30 right of and 20 below gob's corner. The release at (60, 50) with 400
    // scrolled gives 60 - 30 = 30 and 50 + 400 - 20 = 430; the size stays 60 by 40.
    EXPECT_EQ(rectOf(gob), (RECT{30, 430, 90, 470}));
    expectRepaintChangesNothing();
}

TEST_F(GestureTest, AReleaseThatNeverCameEndsALasso) {
    MousePress(surface, 300, 100, MouseButton::Left, MK_SHIFT);
    MouseMove(surface, 320, 120, MK_LBUTTON | MK_SHIFT);
    // A move without a button in its keys shows that the release was missed, so the lasso ends
    // here, once.
    SendMessage(surface, WM_MOUSEMOVE, 0, MAKELPARAM(330, 130));
    EXPECT_EQ(times(KXDN_LASSODONE), 1);
    EXPECT_EQ(GetCapture(), nullptr);
    MouseRelease(surface, 330, 130);
}

TEST_F(GestureTest, TheWheelScrollsThreeLinesAndSidewaysWithShift) {
    // Leaves room to scroll both ways.
    box(2000, 2000, 2050, 2050);
    SetWindowLong(surface, GWL_STYLE, GetWindowLong(surface, GWL_STYLE) | WS_VSCROLL | WS_HSCROLL);
    const auto turn = [&](WPARAM keys, int notches) {
        // A notch is 120, and turning down is negative: -120 travels as 0xFF88 in the high word.
        SendMessage(surface, WM_MOUSEWHEEL, MAKEWPARAM(keys, static_cast<unsigned>(notches * 120)), 0);
        POINT place;
        kxDrawGetScrollPositions(surface, &place.x, &place.y);
        return place;
    };
    EXPECT_EQ(turn(0, -1), (POINT{0, 150}));
    // Two notches sideways are 2 * 150 = 300, and the height stays at 150. One notch back then
    // leaves 150.
    EXPECT_EQ(turn(MK_SHIFT, -2), (POINT{300, 150}));
    EXPECT_EQ(turn(MK_SHIFT, 1), (POINT{150, 150}));
}

TEST_F(GestureTest, ClicksBesideAnActiveObjectAreTold) {
    const HGOB active = kxDrawOle(surface, first, nullptr, 100, 100, 140, 140, 0);
    MouseClick(surface, 120, 120);
    kxDrawSetOleIPActiveOn(surface, active);
    MouseClick(surface, 220, 120);
    EXPECT_EQ(times(KXDN_CLICKOUTSIDEOLE), 0) << "nobody stands behind it";
    // From now on a click beside the object is told. One at (120, 120) is within its 100 to 140
    // and still isn't.
    kxDrawSetOleControl(surface, active, this);
    MouseClick(surface, 120, 120);
    EXPECT_EQ(times(KXDN_CLICKOUTSIDEOLE), 0);
    MouseClick(surface, 220, 120);
    EXPECT_EQ(times(KXDN_CLICKOUTSIDEOLE), 1);
    kxDrawSetOleIPActiveOff(surface, active);
    // With the object no longer active, the click selects as usual and isn't told.
    MouseClick(surface, 50, 40);
    EXPECT_EQ(times(KXDN_CLICKOUTSIDEOLE), 1);
    EXPECT_EQ(kxDrawGetGob(surface), gob);
}

TEST_F(GestureTest, PressesWorkAfterAnActiveObjectWasDeleted) {
    const HGOB active = kxDrawOle(surface, first, nullptr, 100, 100, 140, 140, 0);
    const HGOB idle = kxDrawOle(surface, first, nullptr, 200, 100, 240, 140, 0);
    MouseClick(surface, 120, 120);
    kxDrawSetOleIPActiveOn(surface, active);
    // The click falls on idle, yet the selection stays with the active object.
    MouseClick(surface, 220, 120);
    EXPECT_EQ(kxDrawGetGob(surface), active) << "the mouse belongs to it";
    // Deleted while still active: the surface must let go of it, or the next clicks would go on
    // belonging to it.
    kxDrawGobDelete(surface, active, true);
    MouseClick(surface, 220, 120);
    MouseClick(surface, 50, 40);
    EXPECT_EQ(kxDrawGetGob(surface), gob) << idle;
}

}  // namespace
