// Units, attributes, bands, columns, groups and identities: what needs no mouse.
#include "owner.h"
#include "surface/geometry.h"
#include "surface/objects.h"

namespace {

// One row of the table: a value in the given units, the pixels it becomes in x and y, and what
// those pixels become on the way back. The way back starts from the rounded pixels, so it need not
// reach the value again.
struct Conversion {
    int units;
    int value;
    int x;
    int y;
    int backX;
    int backY;
};

TEST_F(SurfaceTest, UnitsComeAndGoWithTheRoundingThatStoredLayoutsRelyOn) {
    // Units 0 scale x and y differently: 32 gives 7 and 8. In units 2, 5 * 96 / 1000 is 0.48 and
    // rounds to 0, while -31 gives -2.976 and rounds to -3, so negative values also go to the
    // nearest pixel. The last row would overflow 32 bits if multiplied by 96 before the division.
    const Conversion conversions[] = {
        {0, 32, 7, 8, 32, 32},
        {0, -32, -7, -8, -32, -32},
        {1, 50, 50, 50, 50, 50},
        {2, 1000, 96, 96, 1000, 1000},
        {2, 5, 0, 0, 0, 0},
        {3, 2540, 96, 96, 2540, 2540},
        {3, 13, 0, 0, 0, 0},
        {2, -31, -3, -3, -31, -31},
        {3, -79, -3, -3, -79, -79},
        {2, 2'000'000'000, 192'000'000, 192'000'000, 2'000'000'000, 2'000'000'000},
    };
    for (const Conversion& c : conversions) {
        SCOPED_TRACE(testing::Message() << "units " << c.units << " value " << c.value);
        // The conversions use the units in force, so a refused change would make the rest of the
        // row meaningless.
        ASSERT_TRUE(kxDrawSetUnits(surface, c.units));
        EXPECT_EQ(kxDrawGetLXtoPX(surface, c.value), c.x);
        EXPECT_EQ(kxDrawGetLYtoPY(surface, c.value), c.y);
        EXPECT_EQ(kxDrawGetPXtoLX(surface, c.x), c.backX);
        EXPECT_EQ(kxDrawGetPYtoLY(surface, c.y), c.backY);
    }
    EXPECT_FALSE(kxDrawSetUnits(surface, 4));
}

TEST_F(SurfaceTest, PointsSnapToTheGridOfTheirBand) {
    kxDrawSetGridXY(surface, 8, 8);
    const auto snapped = [&](int x, int y) {
        return surface::Snapped(*surface::ContextRef(surface), {x, y});
    };
    // Without bands, x goes down to the grid line and y to the nearest one: 13 becomes 8 in x but
    // 16 in y.
    EXPECT_EQ(snapped(13, 13), (POINT{8, 16}));
    EXPECT_EQ(snapped(13, 11), (POINT{8, 8}));
    band(100);
    band(200);
    EXPECT_EQ(snapped(0, 50).y, 48);
    // Between two bands the grid starts below the upper bar, at 115. 130 is 15 further down, which
    // holds one whole step of 8, hence 123. Below the last band there is no snapping, and 300
    // stays.
    EXPECT_EQ(snapped(0, 130).y, 123);
    EXPECT_EQ(snapped(0, 300).y, 300);
    kxDrawSetUnits(surface, 0);
    EXPECT_EQ(snapped(0, 130).y, 124);
}

TEST_F(SurfaceTest, ZoomKeepsTheLayoutAndAnswersWhatIsInForce) {
    const HGOB gob = box(10, 20, 110, 40);
    // Zoom 0 changes nothing and answers the zoom in force.
    EXPECT_EQ(kxDrawZoom(surface, 0), 100);
    EXPECT_EQ(kxDrawZoom(surface, 200), 200);
    RECT shown;
    kxDrawGetGobWindowRect(surface, gob, &shown);
    // Only the window rectangle is scaled, here doubled; the layout rectangle keeps its numbers,
    // so zooming cannot alter what is stored.
    EXPECT_EQ(shown, (RECT{20, 40, 220, 80}));
    EXPECT_EQ(rectOf(gob), (RECT{10, 20, 110, 40}));
    EXPECT_EQ(kxDrawZoom(surface, -5), 0);
    EXPECT_EQ(kxDrawZoom(surface, 100), 100);
}

TEST_F(SurfaceTest, EqualLooksAreOneAttribute) {
    // Handles are compared, not looks: 0 and 1 before the colour give the same pen, and the
    // highest byte of the colour makes no difference.
    EXPECT_EQ(kxDrawPen(surface, 2, 0, 0x80112233), kxDrawPen(surface, 2, 1, 0x00112233));
    EXPECT_NE(kxDrawPen(surface, 2, 1, 0x00112233), kxDrawPen(surface, 2, 2, 0x00112233));
    for (int style = 0; style <= 7; ++style) {
        KXDRAW_BRUSHINFO info;
        kxDrawGetBrush(surface, kxDrawBrush(surface, style, 0x445566), &info);
        EXPECT_EQ(info.style, style);
    }
    KXDRAW_BRUSHINFO transparent;
    kxDrawGetBrush(surface, kxDrawBrush(surface, 6, 0x20000000), &transparent);
    // With this colour value, style 6 is stored as style 7, so reading a brush back need not
    // return the style that was asked for.
    EXPECT_EQ(transparent.style, 7);
    const HATTR font = kxDrawFont(surface, 16, 0, 400, false, false, false, 0, 2, 3, "Courier", true);
    KXDRAW_FONTINFO info;
    kxDrawGetFont(surface, font, &info);
    // A positive height is converted to a negative one when the font is made. Asking again with
    // the converted height must find the same font, or reading and recreating a font would add a
    // new one each time.
    EXPECT_LT(info.height, 0);
    EXPECT_EQ(info.family, 3);
    EXPECT_EQ(kxDrawFont(surface, info.height, 0, 400, false, false, false, 0, 2, 3, "Courier", true), font);
}

TEST_F(SurfaceTest, WhatLiesBelowABandFollowsIt) {
    const HSECTION first = band(100);
    const HSECTION second = band(200);
    const HSECTION third = band(300);
    // A band starts where the bar above it ends, and a bar is 15 high: 100 + 15 = 115. The height
    // up to its own bar is then 200 - 115 = 85.
    EXPECT_EQ(kxDrawGetSectionStart(surface, second), 115);
    EXPECT_EQ(kxDrawGetSectionHeight(surface, second), 85);
    const HGOB above = box(10, 50, 60, 70, first);
    const HGOB below = box(10, 250, 60, 270, third);

    // The new band has no height of its own, so what follows moves down by just its bar, 15, and
    // the gob in the third band goes from 250 to 265.
    const HSECTION inserted = kxDrawSectionInsert(surface, nullptr, 1, first, "new");
    EXPECT_EQ(kxDrawGetSectionPos(surface, inserted), 115);
    EXPECT_EQ(kxDrawGetSectionHeight(surface, inserted), 0);
    EXPECT_EQ(kxDrawGetSectionPos(surface, second), 215);
    EXPECT_EQ(kxDrawGetSectionPos(surface, third), 315);
    EXPECT_EQ(rectOf(below).top, 265);
    EXPECT_EQ(rectOf(above).top, 50);

    kxDrawSectionDelete(surface, inserted);
    // Deleting the first of the two takes back the 15. The second takes its 85 and its bar away,
    // 100 together, which leaves the third band at 200 and its gob at 150.
    kxDrawSectionDelete(surface, second);
    EXPECT_EQ(kxDrawGetSectionPos(surface, third), 200);
    EXPECT_EQ(rectOf(below).top, 150);
    kxDrawSectionSize(surface, first, 30);
    EXPECT_EQ(kxDrawGetSectionPos(surface, third), 230);
    EXPECT_EQ(rectOf(below).top, 180);
    EXPECT_EQ(kxDrawGetSectionNext(surface, first), third);

    // A band that is gone is no wildcard for all others.
    kxDrawSectionDelete(surface, second);
    EXPECT_EQ(kxDrawGetSectionFirst(surface), first);
    // The foreground is no band in the layout, so it has no position and answers -1.
    EXPECT_EQ(kxDrawGetSectionPos(surface, SECTION_FOREGROUND), -1);
}

TEST_F(SurfaceTest, GridColumnsCarryTheirGobs) {
    const HGRIDCOLUMN first = kxDrawColumn(surface, 0, 100, 0);
    const HGRIDCOLUMN second = kxDrawColumn(surface, 100, 200, 0);
    const HGOB inner = box(5, 10, 95, 30);
    const HGOB right = box(105, 10, 195, 30);
    // A column of width 50 put between the two pushes the right one, and the gob in it goes from
    // 105 to 155. The gob in the first column stays, so only one change is reported.
    const HGRIDCOLUMN between = kxDrawColumn(surface, 100, 100, 50);
    int left = 0;
    int width = 0;
    ASSERT_TRUE(kxDrawColumnPosition(surface, between, &left, &width));
    EXPECT_EQ(left, 101);
    EXPECT_EQ(rectOf(inner), (RECT{5, 10, 95, 30}));
    EXPECT_EQ(rectOf(right), (RECT{155, 10, 245, 30}));
    EXPECT_EQ(times(KXDN_COORDCHANGED), 1);
    // A position beyond the last column finds the last column.
    EXPECT_EQ(kxDrawColumnGet(surface, 5000), second);

    std::vector<HGOB> released;
    // The gobs of the deleted column are handed to the callback, and only those. The gob to the
    // right survives and closes the gap.
    kxDrawColumnDelete(surface, first, true, [&](HGOB gob) { released.push_back(gob); });
    EXPECT_EQ(released, std::vector<HGOB>{inner});
    EXPECT_EQ(kxDrawGetGobFirst(surface), right);
    EXPECT_LT(rectOf(right).left, 100);
}

TEST_F(SurfaceTest, HandlesNeverNameAnotherGob) {
    const HGOB gob = box(10, 10, 50, 50);
    // Any address would do as user data; deleting the gob has to hand it back, so that its owner
    // can release it.
    kxDrawSetUserData(surface, gob, &codes);
    EXPECT_EQ(kxDrawGobDelete(surface, gob, true), &codes);
    // Same place and same kind, yet a new handle: one kept from before must find nothing, not the
    // newcomer.
    const HGOB again = box(10, 10, 50, 50);
    EXPECT_NE(again, gob);
    EXPECT_EQ(kxDrawGetUserData(surface, gob), nullptr);
    EXPECT_EQ(kxDrawGobDelete(surface, gob, true), nullptr);

    // The new gob takes over the old handle, and its own then names nothing, hence the empty
    // rectangle below. A handle that is in use cannot be given away a second time.
    ASSERT_TRUE(kxDrawGobRestoreHandle(surface, again, gob));
    EXPECT_EQ(kxDrawGetGobFirst(surface), gob);
    EXPECT_EQ(rectOf(gob), (RECT{10, 10, 50, 50}));
    EXPECT_EQ(rectOf(again), RECT{});
    EXPECT_FALSE(kxDrawGobRestoreHandle(surface, box(1, 1, 9, 9), gob));

    kxDrawGobDelete(surface, gob, true);
    // Taken before the replacement is made, since a new box would at first be the frontmost.
    const HGOB front = kxDrawGetGobLast(surface);
    ASSERT_TRUE(kxDrawGobRestoreHandle(surface, box(10, 10, 50, 50), gob));
    EXPECT_EQ(kxDrawGetGobLast(surface), front) << "it comes back where it stood, not in front of all";
}

TEST_F(SurfaceTest, ABandComesBackUnderItsHandle) {
    const HSECTION first = band(100);
    const HSECTION group = kxDrawSectionInsert(surface, nullptr, 1, first, "group");
    // Refused because the wanted handle still belongs to a living band. After the deletion further
    // down, the same kind of call succeeds, and the band is found in its place and with its text.
    EXPECT_FALSE(kxDrawSectionRestoreHandle(surface, group, first)) << "there it is still";
    kxDrawSectionDelete(surface, group);
    const HSECTION again = kxDrawSectionInsert(surface, nullptr, 1, first, "group");
    ASSERT_TRUE(kxDrawSectionRestoreHandle(surface, again, group));
    EXPECT_EQ(kxDrawGetSectionNext(surface, first), group);
    EXPECT_EQ(kxDrawGetSectionText(surface, group), "group");
}

TEST_F(SurfaceTest, PlacesNothingThatHasAWrongFont) {
    const char* const items[] = {"one"};
    // No handle and the handle of a pen are both wrong where a font is needed. The last check
    // makes sure that a refused call has not left a half-made gob in the list.
    for (const HATTR wrong : {HATTR(nullptr), pen}) {
        EXPECT_FALSE(
            kxDrawCheckbox(surface, nullptr, nullptr, wrong, background, 0, "c", 0, 0, 0, false, 0, 0, 9, 9));
        EXPECT_FALSE(kxDrawRadioButton(surface, nullptr, nullptr, wrong, background, 0, 1, 1, items, 0, 0,
                                       false, 0, 0, 9, 9));
        EXPECT_FALSE(kxDrawReport(surface, nullptr, nullptr, wrong, 0, 0, 9, 9, "report"));
    }
    EXPECT_FALSE(kxDrawGetGobFirst(surface));
}

TEST_F(SurfaceTest, EveryKindComesBackUnderItsHandleAndAtItsDepth) {
    const HWND w = surface;
    const HATTR font = kxDrawFont(w, -10, 0, 400, false, false, false, 0, 2, 2, "Arial", true);
    const char* const items[] = {"one", "two"};
    // Each maker is called twice in its round, for the gob that is deleted and for its
    // replacement, so it must not depend on what was made before.
    const std::function<HGOB()> makers[] = {
        [&] { return box(10, 10, 50, 50); },
        [&] { return kxDrawArc(w, nullptr, nullptr, pen, background, 0, 0, 50, 50, 50, 25, 25, 0); },
        [&] { return kxDrawChord(w, nullptr, nullptr, pen, background, brush, 0, 0, 50, 50, 50, 25, 25, 0); },
        [&] { return kxDrawPie(w, nullptr, nullptr, pen, background, brush, 0, 0, 50, 50, 50, 25, 25, 0); },
        [&] { return kxDrawEllipse(w, nullptr, nullptr, pen, background, brush, 0, 0, 50, 50); },
        [&] { return kxDrawRoundRect(w, nullptr, nullptr, pen, background, brush, 0, 0, 50, 50, 5, 5); },
        [&] { return kxDrawLine(w, nullptr, nullptr, pen, background, 0, 0, 50, 50); },
        [&] { return kxDrawBitmap(w, nullptr, nullptr, "", 0, 0, 50, 50, false, 0); },
        [&] {
            return kxDrawCheckbox(w, nullptr, nullptr, font, background, 0, "c", 0, 0, 0, false, 0, 0, 9, 9);
        },
        [&] {
            return kxDrawRadioButton(w, nullptr, nullptr, font, background, 0, 2, 1, items, 0, 0, false, 0, 0,
                                     50, 50);
        },
        [&] { return kxDrawReport(w, nullptr, nullptr, font, 0, 0, 50, 50, "report"); },
        [&] { return kxDrawText(w, nullptr, nullptr, font, background, "t", 0, 0, 0, 0, 50, 50, false, 0); },
        [&] { return kxDrawGroupBox(w, nullptr, nullptr, font, background, "g", 0, 0, 0, 0, 50, 50, false); },
        [&] { return kxDrawButton(w, nullptr, nullptr, font, background, "b", 0, 0, 0, 0, 50, 50, {}); },
        [&] { return kxDrawGraphCopy(w, nullptr, nullptr, 0, 0, 50, 50, nullptr, 0); },
        [&] { return kxDrawOle(w, nullptr, nullptr, 0, 0, 50, 50, 0); },
        [&] {
            // What is drawn between begin and end becomes a member, and the group itself is the
            // gob under test.
            kxDrawGroupBegin(w, nullptr, nullptr, nullptr);
            box(10, 10, 50, 50);
            return kxDrawGroupEnd(w);
        },
    };
    for (const auto& make : makers) {
        // The distance from the start of the array names the failing kind; this needs the loop
        // variable to be a reference.
        SCOPED_TRACE(&make - makers);
        const HGOB former = make();
        const std::int64_t order = kxDrawGetGobOrder(w, former);
        // Made after the first gob and so in front of it. The replacement is newer still, and only
        // taking over the old order puts it behind this box again. Gobs of earlier rounds stay on
        // the surface but lie further back.
        const HGOB front = box(0, 0, 9, 9);
        kxDrawGobDelete(w, former, true);
        const HGOB again = make();
        ASSERT_TRUE(kxDrawGobRestoreHandle(w, again, former));
        EXPECT_EQ(kxDrawGetGobOrder(w, former), order);
        EXPECT_EQ(kxDrawGetGobNext(w, former), front);
        EXPECT_EQ(kxDrawGetGobLast(w), front);
    }
}

TEST_F(SurfaceTest, AGobReturnsToADepthThatItHad) {
    const HGOB a = box(10, 10, 50, 50);
    const HGOB b = box(20, 20, 60, 60);
    const std::int64_t behind = kxDrawGetGobOrder(surface, a);
    kxDrawGobTop(surface, a);
    const std::int64_t front = kxDrawGetGobOrder(surface, a);
    // The order number read earlier is enough to undo the move to the top: a goes behind b again.
    kxDrawSetGobOrder(surface, a, behind);
    EXPECT_EQ(kxDrawGetGobLast(surface), b);

    // The number holds inside a multiple selection, and after it.
    const HGOB group = selectionOf({a, b});
    kxDrawSetGobOrder(surface, a, front);
    EXPECT_EQ(kxDrawGetGobOrder(surface, a), front);
    kxDrawGroupDisolve(surface, group);
    EXPECT_EQ(kxDrawGetGobLast(surface), a);
}

TEST_F(SurfaceTest, GroupsGiveTheirMembersBack) {
    const HGOB a = box(10, 10, 50, 50);
    const HGOB b = box(60, 60, 90, 90);
    const HGOB c = box(100, 10, 120, 20);
    const HGOB group = selectionOf({a, b});
    EXPECT_EQ(rectOf(group), (RECT{10, 10, 90, 90}));
    // Taking a member out leaves the rectangle of the group alone; only kxDrawSetGroupCoord fits
    // it to the members that remain.
    kxDrawGroupRemove(surface, group, b);
    EXPECT_EQ(rectOf(group), (RECT{10, 10, 90, 90}));
    kxDrawSetGroupCoord(surface, group);
    EXPECT_EQ(rectOf(group), (RECT{10, 10, 50, 50}));
    kxDrawGroupDisolve(surface, group);
    std::vector<HGOB> order;
    for (HGOB gob = kxDrawGetGobFirst(surface); gob; gob = kxDrawGetGobNext(surface, gob)) {
        order.push_back(gob);
    }
    EXPECT_EQ(order, (std::vector<HGOB>{a, b, c})) << "selecting changes no order";
    kxDrawGobBottom(surface, c);
    EXPECT_EQ(kxDrawGetGobFirst(surface), c);
    EXPECT_EQ(kxDrawGetGobLast(surface), b);
}

TEST_F(SurfaceTest, SeveralGobsComeToTheFrontTogether) {
    const HGOB a = box(10, 10, 50, 50);
    const HGOB b = box(20, 20, 60, 60);
    const HGOB c = box(30, 30, 70, 70);
    // Holds only for exactly three gobs at the top level, so the group has to be dissolved before
    // each call.
    const auto order = [&] {
        return std::vector<HGOB>{kxDrawGetGobFirst(surface),
                                 kxDrawGetGobNext(surface, kxDrawGetGobFirst(surface)),
                                 kxDrawGetGobLast(surface)};
    };
    // Selected as b, a, but a lies behind b. Moving the group keeps that depth among the members,
    // whichever was selected first.
    HGOB group = selectionOf({b, a});
    kxDrawGobTop(surface, group);
    kxDrawGroupDisolve(surface, group);
    EXPECT_EQ(order(), (std::vector<HGOB>{c, a, b}));
    group = selectionOf({b, a});
    kxDrawGobBottom(surface, group);
    kxDrawGroupDisolve(surface, group);
    EXPECT_EQ(order(), (std::vector<HGOB>{a, b, c}));
}

TEST_F(SurfaceTest, ASurfaceThatIsGoneAnswersNothing) {
    const HGOB gob = box(10, 10, 50, 50);
    // Keeps the handle value for the calls after the window is destroyed. Each of them answers a
    // value that means nothing found, and none may fail.
    const HWND gone = surface;
    DestroyWindow(surface);
    EXPECT_EQ(kxDrawGetGobFirst(gone), nullptr);
    EXPECT_EQ(kxDrawGetTabOrder(gone, gob), TABORDER_NONE);
    EXPECT_EQ(kxDrawGetSectionBarHeight(gone), -1);
    EXPECT_EQ(kxDrawGetBkColor(gone), 0x40000000u);
}

}  // namespace
