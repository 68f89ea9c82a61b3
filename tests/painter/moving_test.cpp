/*
 * Tests how controls are moved and sized. The first test gives the band calculation plain numbers;
 * the others open a sample object, send mouse and key messages to the surface and compare the
 * places of the controls before and after. Nearly all of them also go through the undo stack,
 * since a gesture or a run of key presses has to be one step that brings back the exact former
 * state. Most turn the grid off first, so that a control moves by exactly as many pixels as the
 * mouse.
 */
#include "painter/editing/move.h"

#include "host/commands.h"
#include "painter/parts/design.h"
#include "painter/selection/selection.h"
#include "tests/content.h"
#include "tests/painter/opened_object.h"
#include "tests/painter/program.h"
#include "tests/temporary_folder.h"

namespace {

// A handle made from a plain number, which serves only to tell the bands apart.
HSECTION Band(std::intptr_t number) {
    return reinterpret_cast<HSECTION>(number);
}

// Bands of 50 and 100 pixels, an empty one, and one of 30.
const KXDRAW_BANDPLACE kBands[] = {{Band(100), 0, 50, 65},
                                   {Band(101), 65, 165, 180},
                                   {Band(102), 180, 180, 195},
                                   {Band(103), 195, 225, 240}};

// Goes to the target in two moves with the button held, as a real drag does, and lets waiting
// messages be handled before the caller looks at the result. The distance is in pixels and may be
// negative.
void Drag(const PZV_PAINTER& painter, POINT from, int dx, int dy) {
    MouseMove(painter.surface, from.x, from.y);
    MousePress(painter.surface, from.x, from.y);
    MouseMove(painter.surface, from.x + dx / 2, from.y + dy / 2, MK_LBUTTON);
    MouseMove(painter.surface, from.x + dx, from.y + dy, MK_LBUTTON);
    MouseRelease(painter.surface, from.x + dx, from.y + dy);
    PumpMessages();
}

// The rectangle counts from the top of the control's band, not from that of the surface, so it has
// to be read together with the section.
KXDRAW_PLACE PlaceOf(const PZV_PAINTER& painter, std::string_view name) {
    return kxDrawGetGobPlace(painter.surface, Control(painter, name).gob);
}

}  // namespace

TEST(Moving, FindsTheBandThatAControlCameToLieIn) {
    struct Case {
        const char* what;
        // Top and bottom count from the start of the band named by "from" and may lie outside it:
        // -30 in band 1, which starts at 65, is 35 on the surface.
        int from, top, bottom;
        PZV_MOVED direction;
        bool keepsBand;
        // The band expected and the top within it; the height must never change.
        int to, newTop;
    };
    using enum PZV_MOVED;
    // Two cases traced: "down into the next" has its top at 70, which is 5 below the start of band
    // 1 at 65. "Up onto a bar" lies from 53 to 63 on the bar below band 0, so its lower edge goes
    // to that band's end at 50 and its top to 40. When band 1 is followed by an empty band, keys
    // go on to band 3, but a drop stays in band 1 at 100 - 20 = 80. A control of 40 in a band of
    // 30 would get the top -10 and is held at 0.
    const Case cases[] = {
        {"within its band", 0, 10, 30, DOWN, false, 0, 10},
        {"down into the next", 0, 70, 90, DOWN, false, 1, 5},
        {"up, with its lower edge still in the band", 1, -30, 10, UP, false, 1, -30},
        {"wholly up", 1, -60, -30, UP, false, 0, 5},
        {"down onto a bar", 0, 55, 75, DOWN, false, 1, 0},
        {"up onto a bar", 1, -12, -2, UP, false, 0, 40},
        {"by keys onto a bar above an empty band", 1, 105, 125, DOWN, false, 3, 0},
        {"dropped onto a bar above an empty band", 1, 105, 125, DROPPED, false, 1, 80},
        {"onto a bar where it has to stay", 0, 55, 75, DOWN, true, 0, 30},
        {"by keys past an empty band", 0, 185, 205, DOWN, false, 3, 0},
        {"dropped onto the bar of an empty band", 0, 185, 205, DROPPED, false, 2, 0},
        {"dropped onto another bar", 0, 55, 75, DROPPED, false, 1, 0},
        {"higher than its band", 3, 35, 75, DOWN, false, 3, 0},
        {"sideways under a bar", 0, 55, 75, SIDEWAYS, false, 0, 55},
    };
    for (const Case& c : cases) {
        const KXDRAW_PLACE moved = pzvPlaceInBand(kBands, {Band(100 + c.from), {5, c.top, 25, c.bottom}, 1},
                                                  c.direction, c.keepsBand);
        EXPECT_EQ(moved.section, Band(100 + c.to)) << c.what;
        EXPECT_EQ(moved.rect, RECT(5, c.newTop, 25, c.newTop + c.bottom - c.top)) << c.what;
    }
}

TEST_F(ProgramTest, MovesAndSizesByMouseAndKeysInOneStepEach) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    // With the grid on, the distances below would be rounded.
    kxDrawSnapGrid(painter->surface, false);
    const KXDRAW_PLACE name = PlaceOf(*painter, "emp_name");
    const KXDRAW_PLACE salary = PlaceOf(*painter, "salary");
    Click(*painter, "emp_name");
    // Control adds to the selection, so dragging salary takes emp_name along.
    Click(*painter, "salary", MK_CONTROL);
    Drag(*painter, CentreOf(*painter, Control(*painter, "salary")), 20, 2);
    EXPECT_EQ(PlaceOf(*painter, "emp_name").rect.left, name.rect.left + 20);
    EXPECT_EQ(PlaceOf(*painter, "salary").rect.left, salary.rect.left + 20);
    EXPECT_EQ(painter->undoStack->UndoDescription(), "Size/Move");

    // Five presses move both by 5 pixels; with Shift the arrow moves the right edge alone, back by
    // one. So the left edge ends at 20 + 5 = 25 and the right one at 24.
    for (int i = 0; i < 5; ++i) KeyPress(VK_RIGHT);
    KeyPress(VK_LEFT, MK_SHIFT);
    EXPECT_EQ(PlaceOf(*painter, "salary").rect.left, salary.rect.left + 25);
    EXPECT_EQ(PlaceOf(*painter, "salary").rect.right, salary.rect.right + 24);

    // One undo takes back all six key presses, as they came in a row, and leaves the drag.
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_UNDO));
    PumpMessages();
    EXPECT_EQ(PlaceOf(*painter, "salary").rect.left, salary.rect.left + 20);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_UNDO));
    PumpMessages();
    EXPECT_EQ(PlaceOf(*painter, "salary"), salary);
    EXPECT_EQ(PlaceOf(*painter, "emp_name"), name);
    // Two steps were all there was: selecting the controls added none.
    EXPECT_FALSE(painter->undoStack->CanUndo());
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, NothingIsMovedAboveItsBandsTop) {
    PZV_PAINTER* painter = open("order_entry");
    ASSERT_TRUE(painter);
    kxDrawSnapGrid(painter->surface, false);
    const std::string before = Written(*painter);
    const KXDRAW_PLACE upper = PlaceOf(*painter, "order_id"), lower = PlaceOf(*painter, "order_date");
    ASSERT_GT(lower.rect.top, upper.rect.top);
    Click(*painter, "order_id");
    Click(*painter, "order_date", MK_CONTROL);
    // This would put order_id 6 pixels above its band. The whole selection stops once its topmost
    // control is at 0, so order_date rises by the same distance and the gap between them is kept.
    Drag(*painter, CentreOf(*painter, Control(*painter, "order_id")), 0, -upper.rect.top - 6);
    EXPECT_EQ(PlaceOf(*painter, "order_id").section, upper.section);
    EXPECT_EQ(PlaceOf(*painter, "order_id").rect.top, 0);
    EXPECT_EQ(PlaceOf(*painter, "order_date").rect.top, lower.rect.top - upper.rect.top)
        << "they stay together";

    // Its upper edge alone leaves the lower one where it is.
    painter->undoStack->Undo();
    // Only order_id is selected now, or the edge of order_date would be in play too.
    pzvSelectGobs(*painter, {Control(*painter, "order_id").gob});
    RECT shown;
    kxDrawGetGobWindowRect(painter->surface, painter->current, &shown);
    // Two pixels above the middle of the upper edge the mouse takes hold of the edge instead of
    // the control, so this sizes it: the top stops at 0 and the control grows taller.
    Drag(*painter, {(shown.left + shown.right) / 2, shown.top - 2}, 0, -upper.rect.top - 6);
    EXPECT_EQ(PlaceOf(*painter, "order_id").rect,
              (RECT{upper.rect.left, 0, upper.rect.right, upper.rect.bottom}));
    painter->undoStack->Undo();
    EXPECT_EQ(Written(*painter), before);
}

TEST_F(ProgramTest, KeysTakeControlsOverTheBarIntoTheBandAbove) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    kxDrawSnapGrid(painter->surface, false);
    const HSECTION header = painter->object->headers[0];
    const KXDRAW_PLACE name = PlaceOf(*painter, "emp_name");
    Click(*painter, "emp_name");
    // Each press is one pixel, so as many presses as the top measures bring it to 0, still in its
    // own band.
    for (int i = 0; i < name.rect.top; ++i) KeyPress(VK_UP);
    EXPECT_EQ(PlaceOf(*painter, "emp_name").section, name.section);
    EXPECT_EQ(PlaceOf(*painter, "emp_name").rect.top, 0);
    KeyPress(VK_UP);
    const KXDRAW_PLACE above = PlaceOf(*painter, "emp_name");
    EXPECT_EQ(above.section, header);
    // The next press skips the whole bar and puts the lower edge at the end of the header. The
    // header is the first band and starts at 0, so its end is also its height.
    EXPECT_EQ(above.rect.bottom, kxDrawGetSectionPlaces(painter->surface)[0].end);
    // Changing the band doesn't begin a new step: one undo takes back every press.
    painter->undoStack->Undo();
    EXPECT_EQ(PlaceOf(*painter, "emp_name"), name);
    EXPECT_FALSE(painter->undoStack->CanUndo());
}

TEST_F(ProgramTest, KeysStopWhereNoBandBelowHasAnyHeight) {
    PZV_PAINTER* painter = open("dd_departments");
    ASSERT_TRUE(painter);
    kxDrawSnapGrid(painter->surface, false);
    Click(*painter, "dept_name");
    int top = PlaceOf(*painter, "dept_name").rect.top;
    // Enough presses to reach the end of the band and go on pushing against it.
    for (int i = 0; i < 60; ++i) {
        KeyPress(VK_DOWN);
        // The new place is read before the exchange, which then hands back the one from the press
        // before. A jump into another band would make the top fall back to 0 and fail the check.
        const int former = std::exchange(top, PlaceOf(*painter, "dept_name").rect.top);
        ASSERT_GE(top, former);
    }
    painter->undoStack->Undo();
    // Presses that moved nothing mustn't leave steps of their own.
    EXPECT_FALSE(painter->undoStack->CanUndo());
}

TEST_F(ProgramTest, AShapeDraggedOverItsOtherSideIsWrittenWithASize) {
    PZV_PAINTER* painter = open("order_entry");
    ASSERT_TRUE(painter);
    kxDrawSnapGrid(painter->surface, false);
    Click(*painter, "state_lamp");
    const PZV_CONTROL& lamp = Control(*painter, "state_lamp");
    RECT shown;
    kxDrawGetGobWindowRect(painter->surface, lamp.gob, &shown);
    // Takes the lower right corner past the left edge by 20 pixels. The sides change roles: the
    // old left edge becomes the right one, and the new left edge lies 20 further left.
    Drag(*painter, {shown.right, shown.bottom}, shown.left - shown.right - 20, 0);
    EXPECT_EQ(PlaceOf(*painter, "state_lamp").rect.right, shown.left);
    const zve::Element written = pzvWrittenControl(*painter, lamp);
    // The source text gets a positive width of 20 pixels in the object's units, not -20.
    EXPECT_EQ(written.number("width"), kxDrawGetPXtoLX(painter->surface, 20));
    EXPECT_EQ(written.number("x"), kxDrawGetPXtoLX(painter->surface, shown.left - 20));
}

TEST_F(ProgramTest, AGestureThatIsInterruptedLeavesNothing) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    Click(*painter, "emp_name");
    const KXDRAW_PLACE before = PlaceOf(*painter, "emp_name");
    const POINT at = CentreOf(*painter, Control(*painter, "emp_name"));
    // Presses and moves but doesn't release, so that each caller can interrupt the drag first.
    const auto dragHalfway = [&] {
        MousePress(painter->surface, at.x, at.y);
        MouseMove(painter->surface, at.x + 16, at.y, MK_LBUTTON);
        MouseMove(painter->surface, at.x + 40, at.y, MK_LBUTTON);
    };
    dragHalfway();
    KeyPress(VK_ESCAPE);
    // The release still arrives after Escape and must not finish the move that was given up.
    MouseRelease(painter->surface, at.x + 40, at.y);
    EXPECT_EQ(PlaceOf(*painter, "emp_name"), before);
    EXPECT_FALSE(painter->undoStack->CanUndo());

    // Gives the undo below a step to take back while a drag is under way. Both have to go, the key
    // press and the unfinished move.
    KeyPress(VK_DOWN);
    ASSERT_TRUE(painter->undoStack->CanUndo());
    dragHalfway();
    painter->undoStack->Undo();
    MouseRelease(painter->surface, at.x + 40, at.y);
    EXPECT_EQ(PlaceOf(*painter, "emp_name"), before);
    EXPECT_FALSE(painter->undoStack->CanUndo());
}

// On the status bar, before the button is released.
TEST_F(ProgramTest, ADragTellsWhereItLeads) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    kxDrawSnapGrid(painter->surface, false);
    Click(*painter, "title_t");
    HWND bar = GetWindow(app->frameWindow, GW_CHILD);
    while (bar && GetClassName(bar) != "KXSTATUSBAR") bar = GetWindow(bar, GW_HWNDNEXT);
    ASSERT_TRUE(bar);
    const TemporaryFolder folder;
    // The bar is compared as a picture: equal texts give equal files. The checks use EXPECT_TRUE,
    // as EXPECT_EQ would print the bytes of both pictures when it fails.
    const auto shown = [&] {
        PumpMessages();
        const std::string picture = (folder / "bar.png").string();
        EXPECT_TRUE(SaveWindowPicture(bar, picture));
        return ContentOf(picture);
    };
    const std::string before = shown();
    const POINT at = CentreOf(*painter, Control(*painter, "title_t"));
    const auto dragTo = [&](int dx, int dy) {
        MouseMove(painter->surface, at.x + dx, at.y + dy, MK_LBUTTON);
        return shown();
    };
    MousePress(painter->surface, at.x, at.y);
    EXPECT_TRUE(dragTo(30, 2) != before);
    EXPECT_TRUE(dragTo(0, 0) == before) << "back where it began";
    EXPECT_TRUE(dragTo(30, 2) != before);
    KeyPress(VK_ESCAPE);
    EXPECT_TRUE(shown() == before) << "given up";
    MouseRelease(painter->surface, at.x + 30, at.y + 2);

    // The height of the first band, which is far enough to take the title out of it.
    const int band = kxDrawGetSectionPlaces(painter->surface)[0].end;
    for (const int dy : {2, band}) {  // the second one leads into the next band
        MousePress(painter->surface, at.x, at.y);
        dragTo(15, dy / 2);
        // What the bar says just before the release has to be what it says after it, even where
        // the control changes its band.
        const std::string leads = dragTo(30, dy);
        MouseRelease(painter->surface, at.x + 30, at.y + dy);
        EXPECT_TRUE(shown() == leads) << dy;
        EXPECT_TRUE(leads != before);
        // Puts the control back, so that the second round starts from the same place and text.
        painter->undoStack->Undo();
        EXPECT_TRUE(shown() == before);
    }
}

TEST_F(ProgramTest, AGridKeepsItsFieldsInTheirColumnsAndTakesSizesBack) {
    PZV_PAINTER* painter = open("department_grid");
    ASSERT_TRUE(painter);
    std::string first;
    // Looks for a named control that belongs to a column, in the order of the columns, and keeps
    // the first one found.
    for (const KXDRAW_COLUMNPLACE& column : kxDrawGetColumns(painter->surface))
        for (const auto& [id, control] : painter->controls)
            if (first.empty() && control->gridColumn == column.column) first = control->name;
    Click(*painter, first);
    const KXDRAW_PLACE before = PlaceOf(*painter, first);
    // A field in a grid stands where its column does, so an arrow key alone moves nothing and
    // leaves no step.
    KeyPress(VK_RIGHT);
    EXPECT_EQ(PlaceOf(*painter, first), before);
    EXPECT_FALSE(painter->undoStack->CanUndo());

    const auto columns = kxDrawGetColumns(painter->surface);
    // With Shift the column itself gets wider. Both presses are one step, and undoing it has to
    // restore the columns as well as the field.
    KeyPress(VK_RIGHT, MK_SHIFT);
    KeyPress(VK_RIGHT, MK_SHIFT);
    const auto wider = kxDrawGetColumns(painter->surface);
    EXPECT_GT(wider.front().separator, columns.front().separator);
    painter->undoStack->Undo();
    EXPECT_EQ(kxDrawGetColumns(painter->surface), columns);
    EXPECT_EQ(PlaceOf(*painter, first), before);
    EXPECT_FALSE(painter->undoStack->CanUndo());
    painter->undoStack->Redo();
    EXPECT_EQ(kxDrawGetColumns(painter->surface), wider);
    // The redo left a change behind, so closing asks whether to save it. The answer has to be
    // ready before close() is called.
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}
