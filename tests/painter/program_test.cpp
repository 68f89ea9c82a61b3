#include <malloc.h>

#include <algorithm>
#include <filesystem>

#include "control/control.h"
#include "generate/save.h"
#include "host/commands.h"
#include "host/testing_propertyview.h"
#include "painter/selection/selection.h"
#include "tests/painter/opened_object.h"
#include "tests/painter/program.h"
#include "win32/system.h"
#include "win32/testing_choosers.h"

namespace {

std::vector<std::string> Selected(const PZV_PAINTER& painter) {
    std::vector<std::string> names = SelectedNames(painter);
    std::ranges::sort(names);
    return names;
}

using Names = std::vector<std::string>;

void DragDown(const PZV_PAINTER& painter, POINT from, int pixels) {
    const auto [x, y] = from;
    MouseMove(painter.surface, x, y);
    MousePress(painter.surface, x, y);
    MouseMove(painter.surface, x, y + pixels / 2, MK_LBUTTON);
    MouseMove(painter.surface, x, y + pixels, MK_LBUTTON);
    MouseRelease(painter.surface, x, y + pixels);
    PumpMessages();
}

// Makes the band under the bar higher by hand.
void DragBand(const PZV_PAINTER& painter, HSECTION band, int pixels) {
    RECT bar;
    kxDrawGetSectionRect(painter.surface, band, &bar);
    DragDown(painter, {200, (bar.top + bar.bottom) / 2}, pixels);
}

std::ptrdiff_t FilesIn(const std::string& folder) {
    return std::distance(std::filesystem::directory_iterator(folder), {});
}

bool ShowsProperties(HWND window) {
    if (IsWindowVisible(window) && !IsRectEmpty(PropertyRowRect(window, "redoUnits"))) return true;
    for (HWND child = GetWindow(window, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT))
        if (ShowsProperties(child)) return true;
    return false;
}

}  // namespace

TEST_F(ProgramTest, OpensAnObjectOnceAndSeveralSideBySide) {
    ASSERT_TRUE(open("employee_list"));
    const HWND first = document;
    EXPECT_EQ(GetWindowText(GetParent(first)), "employee_list (" + SampleLibrary() + ") - Zevoform");
    ASSERT_TRUE(open("order_entry"));
    EXPECT_TRUE(kxsysOpenObject(app, "order_entry"));
    EXPECT_EQ(documents(), 2);

    open("employee_list");
    EXPECT_EQ(documents(), 2);
    kxsysOpenObject(app, "samples/phone_list.srz");
    kxsysOpenObject(app, "./samples/phone_list.srz");
    EXPECT_EQ(documents(), 3);
    open("employee_list");
    EXPECT_EQ(SendMessage(app->mdiClient, WM_MDIGETACTIVE, 0, 0),
              reinterpret_cast<LRESULT>(GetParent(first)));
}

TEST_F(ProgramTest, TellsWhyAnObjectCannotBeOpenedAndGoesOn) {
    const MessageBoxAnswers answers;
    EXPECT_FALSE(
        PZV_Create(0, {"orders", "/nowhere/missing.kxl", KXOBJECT_ENTRY, {}, KXWINDOW_PAINTER}, app));
    ASSERT_EQ(answers.shown().size(), 1u);
    EXPECT_EQ(answers.shown()[0].text, "Unable to open library '/nowhere/missing.kxl'.");
    EXPECT_FALSE(
        PZV_Create(0, {"no_such_object", SampleLibrary(), KXOBJECT_ENTRY, {}, KXWINDOW_PAINTER}, app));
    ASSERT_EQ(answers.shown().size(), 2u);
    EXPECT_TRUE(answers.shown()[1].text.starts_with("Unable to open entry 'no_such_object' in library '" +
                                                    SampleLibrary() + "'.\n\nThe library has no object"))
        << answers.shown()[1].text;
    PumpMessages();
    EXPECT_EQ(documents(), 0);
    EXPECT_TRUE(open("employee_list"));
}

TEST_F(ProgramTest, SelectsWithMouseAndKeys) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    Click(*painter, "emp_name");
    EXPECT_EQ(Selected(*painter), Names({"emp_name"}));
    Click(*painter, "salary", MK_CONTROL);
    Click(*painter, "emp_id", MK_CONTROL);
    EXPECT_EQ(Selected(*painter), Names({"emp_id", "emp_name", "salary"}));
    // A press on one of them keeps all; Ctrl takes one out, down to a plain selection.
    Click(*painter, "salary");
    EXPECT_EQ(Selected(*painter).size(), 3u);
    Click(*painter, "salary", MK_CONTROL);
    Click(*painter, "emp_id", MK_CONTROL);
    EXPECT_EQ(painter->current, Control(*painter, "emp_name").gob);

    const HGOB before = painter->current;
    KeyPress(VK_TAB);
    EXPECT_NE(painter->current, before);
    KeyPress(VK_TAB, MK_SHIFT);
    EXPECT_EQ(painter->current, before);

    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_SELECT_ALL));
    PumpMessages();
    EXPECT_EQ(Selected(*painter).size(), painter->controls.size() - 1);  // all but the selection's own record
    KeyPress(VK_TAB);
    EXPECT_EQ(Selected(*painter).size(), 1u);
    // Nothing of the design was changed.
    const MessageBoxAnswers none;
    EXPECT_TRUE(close());
    EXPECT_TRUE(none.shown().empty());
}

TEST_F(ProgramTest, SelectsWhatALassoTouches) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    const POINT from = CentreOf(*painter, Control(*painter, "emp_id"));
    const POINT to = CentreOf(*painter, Control(*painter, "emp_name"));
    RECT footer;
    kxDrawGetSectionRect(painter->surface, painter->object->footer, &footer);
    // From the empty space below the last band up across the detail's first two columns.
    MousePress(painter->surface, to.x, footer.bottom + 60);
    MouseMove(painter->surface, from.x, from.y + 20, MK_LBUTTON);
    MouseMove(painter->surface, from.x, from.y, MK_LBUTTON);
    MouseRelease(painter->surface, from.x, from.y);
    PumpMessages();
    const Names selected = Selected(*painter);
    EXPECT_TRUE(std::ranges::count(selected, "emp_id") && std::ranges::count(selected, "emp_name"));
    EXPECT_FALSE(std::ranges::count(selected, "salary"));

    MouseClick(painter->surface, 900, footer.bottom + 60);
    PumpMessages();
    EXPECT_FALSE(painter->current);
}

TEST_F(ProgramTest, ShowsAZoomedLayoutOnlyToLookAt) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    Click(*painter, "emp_name");
    kxDrawZoom(painter->surface, 200);
    Click(*painter, "emp_id");
    EXPECT_EQ(Selected(*painter), Names({"emp_name"}));
    EXPECT_FALSE(ChooseMenuCommand(app->frameWindow, IDM_SELECT_ALL));
    kxDrawZoom(painter->surface, 100);
    EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_SELECT_ALL));
}

TEST_F(ProgramTest, KeepsAChangedObjectOpenUntilThePersonLetsItGo) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    DragBand(*painter, painter->object->detail, 24);
    ASSERT_TRUE(pzvHasChanges(*painter));
    EXPECT_NE(GetWindowText(GetParent(document)).find("employee_list *"), std::string::npos);
    {
        const MessageBoxAnswers cancel({IDCANCEL});
        EXPECT_FALSE(close());
        EXPECT_EQ(cancel.shown().size(), 1u);
    }
    // It works on as before.
    Click(*painter, "emp_name");
    EXPECT_EQ(Selected(*painter), Names({"emp_name"}));
    EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_BRING_TO_FRONT));
    PumpMessages();
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
    EXPECT_EQ(documents(), 0);
}

// The cell keeps the focus meanwhile.
TEST_F(ProgramTest, TakesBackWhatIsSizedAndMovedWhileACellRefusesItsText) {
    kxdtsSetStandardLogin({.database = SampleDatabase()});
    const PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    kxDrawSnapGrid(painter->surface, false);
    Click(*painter, "title_t");
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    constexpr int kSalary = 6;
    const HWND preview = PreviewOf(*painter);
    SetFocus(preview);
    zveSetCurrentCell(preview, 1, kSalary);
    TypeText("x");
    const MessageBoxAnswers told;
    SetFocus(painter->surface);
    PumpMessages();
    ASSERT_FALSE(told.shown().empty());

    const auto title = [&] { return CentreOf(*painter, Control(*painter, "title_t")); };
    const POINT place = title();
    DragDown(*painter, place, 24);
    EXPECT_EQ(title().y, place.y + 24);
    ASSERT_EQ(painter->undoStack->Undo(), S_OK);
    EXPECT_EQ(title(), place);

    SetFocus(GetParent(preview));
    const auto height = [&] {
        for (const KXDRAW_BANDPLACE& band : kxDrawGetSectionPlaces(painter->surface))
            if (band.section == painter->object->detail) return band.end - band.top;
        return 0;
    };
    const int before = height();
    DragBand(*painter, painter->object->detail, 24);
    EXPECT_EQ(height(), before + 24);
    ASSERT_EQ(painter->undoStack->Undo(), S_OK);
    EXPECT_EQ(height(), before);
}

TEST_F(ProgramTest, NumbersColumnsAndTakesTheNumbersBack) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_TAB_ORDER));
    PumpMessages();
    ASSERT_TRUE(painter->tabOrderMode);
    EXPECT_FALSE(ChooseMenuCommand(app->frameWindow, IDM_CUSTOM_COLORS));  // all other menus wait
    const PZV_CONTROL& column = Control(*painter, "emp_name");
    const int before = column.number("tabsequence");
    kxDrawSetTabOrder(painter->surface, column.gob, 777);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_TAB_ORDER));
    PumpMessages();
    EXPECT_FALSE(painter->tabOrderMode);
    EXPECT_GT(column.number("tabsequence"), before);  // now the last one
    EXPECT_TRUE(pzvHasChanges(*painter));
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_UNDO));
    PumpMessages();
    EXPECT_EQ(column.number("tabsequence"), before);
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, TypesIntoTheSelectedText) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    Click(*painter, "title_t");
    ASSERT_EQ(Selected(*painter), Names({"title_t"}));
    TypeText("P");
    PumpMessages();
    TypeText("eople");
    PumpMessages();
    EXPECT_EQ(kxDrawGetText(painter->surface, painter->current), "People");
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}

// In a running program, where what is closed is also freed.
TEST_F(ProgramTest, LeavesNothingBehindAfterAHundredObjects) {
    static ProgramTest* test;
    static int opened;
    test = this;
    opened = 0;
    const auto filesBefore = FilesIn(GetTempPath());
    SetTimer(nullptr, 0, 0, [](HWND, UINT, std::uintptr_t timer, DWORD) {
        constexpr const char* kEntries[] = {"employee_list", "order_entry", "sales_graph", "department_grid"};
        if (test->documents() > 0) {
            SendMessage(GetParent(test->document), WM_CLOSE, 0, 0);
        } else if (opened < 100) {
            test->document =
                kxsysOpenObject(test->app, kxvmLibJoinName(SampleLibrary(), kEntries[opened++ % 4]));
        } else {
            KillTimer(nullptr, timer);
            PostQuitMessage(0);
        }
    });
    const std::size_t before = mallinfo2().uordblks + mallinfo2().hblkhd;
    RunMessageLoop();
    EXPECT_EQ(opened, 100);
    EXPECT_EQ(FilesIn(GetTempPath()), filesBefore);
    // One window's picture takes some megabytes; the toolkit keeps up to ten of drawn parts.
    constexpr std::size_t kAllowed = 20 << 20;
    EXPECT_LT(mallinfo2().uordblks + mallinfo2().hblkhd, before + kAllowed);
}

TEST_F(ProgramTest, EditsAndDeletesTheGroupThatTheMenuNames) {
    PZV_PAINTER* painter = open("salaries_by_department");
    ASSERT_TRUE(painter);
    constexpr unsigned kEditSecondGroup = IDM_EDIT_GROUP + 2;
    constexpr unsigned kDeleteSecondGroup = IDM_DELETE_GROUP + 2;
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, kEditSecondGroup));
    PumpMessages();
    EXPECT_EQ(painter->contextBand, painter->object->groups[1].header);
    const MessageBoxAnswers none;
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, kDeleteSecondGroup));
    PumpMessages();
    EXPECT_EQ(painter->object->groups.size(), 1u);
    EXPECT_FALSE(ChooseMenuCommand(app->frameWindow, kEditSecondGroup));
}

TEST_F(ProgramTest, OffersWhatFitsTheSelection) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    std::vector<bool> offered;
    const PopupMenuAnswers answers([&](HMENU menu) {
        for (const unsigned command : {3017u, 1264u, 20024u})
            offered.push_back(GetMenuState(menu, command, MF_BYCOMMAND) == MF_ENABLED);
        return 0u;
    });
    const POINT point = CentreOf(*painter, Control(*painter, "emp_name"));
    MouseClick(painter->surface, point.x, point.y, MouseButton::Right);
    MouseClick(painter->surface, 900, 600, MouseButton::Right);
    PumpMessages();
    // Of the control its order; of the object its properties.
    EXPECT_EQ(offered, std::vector<bool>({true, false, true, false, false, true}));
}

TEST_F(ProgramTest, RecordsMovesAfterTheFocusCameFromAnotherView) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    pzvPublisherOf(*painter).Publish(nullptr, PZVOC_SHOWVIEW, reinterpret_cast<WPARAM>(PZVIEW_CONTROLS), 0);
    PumpMessages();
    const PZV_CONTROL& name = Control(*painter, "emp_name");
    pzvSelectGobs(*painter, {name.gob});
    const auto left = [&] { return kxDrawGetGobPlace(painter->surface, name.gob).rect.left; };
    const int before = left();
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_OBJECT_FOCUS));
    PumpMessages();
    KeyPress(VK_RIGHT);
    EXPECT_NE(left(), before);
    ASSERT_TRUE(painter->undoStack->CanUndo());
    painter->undoStack->Undo();
    EXPECT_EQ(left(), before);
}

TEST_F(ProgramTest, ReadsAnotherFileIntoTheSamePainter) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    Click(*painter, "emp_name");
    const ChooserAnswers file({"samples/phone_list.srz"});
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_OPEN_FILE));
    PumpMessages();
    EXPECT_EQ(documents(), 1);
    EXPECT_FALSE(painter->current);
    EXPECT_EQ(GetWindowText(GetParent(document)), "Zevoform - samples/phone_list.srz");
    EXPECT_EQ(kxsysProfileGetString(app, "recent objects", "1", ""), "samples/phone_list.srz");
    for (const char* name : {"samples/welcome_letter.srz", "samples/phone_list.srz"}) {
        const ChooserAnswers next({name});
        ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_OPEN_FILE));
        PumpMessages();
        EXPECT_EQ(ShowsProperties(document), name == std::string("samples/phone_list.srz"));
    }
    const MessageBoxAnswers none;
    EXPECT_TRUE(close());
    EXPECT_TRUE(none.shown().empty());
}
