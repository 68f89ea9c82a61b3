// The list of controls beside the layout.
#include "views/control_list.h"
#include "tests/painter/opened_object.h"

#include <algorithm>

#include "host/commands.h"
#include "painter/selection/selection.h"
#include "tests/painter/program.h"
#include "win32/testing_texts.h"

namespace {

HWND ListIn(HWND window) {
    if (GetClassName(window) == WC_LISTVIEW) return window;
    for (HWND child = GetWindow(window, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT))
        if (const HWND list = ListIn(child)) return list;
    return nullptr;
}

using Names = std::vector<std::string>;
Names NamesIn(HWND list, bool onlySelected) {
    Names names;
    const auto count = static_cast<WPARAM>(SendMessage(list, LVM_GETITEMCOUNT, 0, 0));
    for (WPARAM i = 0; i < count; ++i) {
        if (onlySelected && !SendMessage(list, LVM_GETITEMSTATE, i, LVIS_SELECTED)) continue;
        LVITEM item;
        SendMessage(list, LVM_GETITEMTEXT, i, reinterpret_cast<LPARAM>(&item));
        names.push_back(item.pszText);
    }
    return names;
}

void Choose(HWND list, const std::string& name, bool selected) {
    const Names names = NamesIn(list, false);
    LVITEM item;
    item.state = selected ? LVIS_SELECTED : 0;
    item.stateMask = LVIS_SELECTED;
    SendMessage(list, LVM_SETITEMSTATE, static_cast<WPARAM>(std::ranges::find(names, name) - names.begin()),
                reinterpret_cast<LPARAM>(&item));
}

}  // namespace

TEST_F(ProgramTest, TheControlListAndTheSurfaceSelectTheSame) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    const HWND list = ListIn(document);
    ASSERT_TRUE(list);
    EXPECT_EQ(NamesIn(list, false).size(), painter->controls.size());

    Click(*painter, "salary");
    EXPECT_EQ(NamesIn(list, true), Names{"salary"});
    Choose(list, "title_t", true);
    EXPECT_EQ(SelectedNames(*painter), Names({"salary", "title_t"})) << "the first one leads";
    Choose(list, "salary", false);
    EXPECT_EQ(SelectedNames(*painter), Names{"title_t"});
    Choose(list, "title_t", false);
    EXPECT_FALSE(painter->current);

    // A click on the surface works after one in the list.
    SetFocus(list);
    Click(*painter, "salary");
    EXPECT_EQ(SelectedNames(*painter), Names{"salary"});
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, TheControlListHasRoomForNamesInLargeTexts) {
    const TextHeight twice(24);
    ASSERT_TRUE(open("employee_list"));
    const HWND list = ListIn(document);
    const LRESULT room = SendMessage(list, LVM_GETCOLUMNWIDTH, 0, 0);
    const HDC dc = GetDC(list);
    for (const std::string& name : NamesIn(list, false)) EXPECT_LT(GetTextExtent(dc, name).cx, room) << name;
    ReleaseDC(list, dc);
}

TEST_F(ProgramTest, WhoChoosesInTheControlListSeesTheDesignAndStaysThere) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    const auto panes = painter->registry->QueryService<IVS_PaneManager>();
    ASSERT_TRUE(panes->SetLayout("KXTV{0 KXTB{0 ZVLO{0 }ZVCS{0 }1 }50 ZVCL{0 }50 }"));
    PumpMessages();
    ASSERT_FALSE(IsWindowVisible(painter->designWindow));
    const HWND list = ListIn(document);
    SetFocus(list);
    Choose(list, "salary", true);
    EXPECT_TRUE(IsWindowVisible(painter->designWindow));
    EXPECT_EQ(GetFocus(), list);
    KeyPress('A', MK_CONTROL);
    PumpMessages();
    EXPECT_EQ(NamesIn(list, true), NamesIn(list, false));
    EXPECT_EQ(SelectedNames(*painter).size(), NamesIn(list, false).size());
    EXPECT_EQ(GetFocus(), list);
    Choose(list, "salary", false);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_SELECT_ALL));
    PumpMessages();
    EXPECT_EQ(NamesIn(list, true), NamesIn(list, false));
    EXPECT_EQ(GetFocus(), list);
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, TheControlListFollowsEdits) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    const HWND list = ListIn(document);
    const Names before = NamesIn(list, false);
    Click(*painter, "title_t");
    pzvEditControls(*painter, PZVSTEP_CHANGE, pzvSelectedControls(*painter),
                    [](PZV_SAVEDCONTROL& control) { control.rename("caption"); });
    EXPECT_EQ(NamesIn(list, true), Names{"caption"});
    SetFocus(list);
    KeyPress(VK_DELETE);
    PumpMessages();
    EXPECT_EQ(GetFocus(), list);
    EXPECT_EQ(NamesIn(list, false).size(), before.size() - 1);
    painter->undoStack->Undo();
    painter->undoStack->Undo();
    EXPECT_EQ(NamesIn(list, false), before);
    Click(*painter, "salary");
    SendMessage(document, WM_COMMAND, IDM_SEND_TO_BACK, 0);
    EXPECT_EQ(NamesIn(list, false).front(), "salary");
    SendMessage(document, WM_COMMAND, IDM_BRING_TO_FRONT, 0);
    EXPECT_EQ(NamesIn(list, false).back(), "salary");
    painter->undoStack->Undo();
    painter->undoStack->Undo();
    EXPECT_EQ(NamesIn(list, false), before);
    EXPECT_TRUE(close());
}

TEST(ControlList, SortsByNameKindAndTag) {
    const PZV_CONTROLROW text{1, PZV_KIND::TEXT, "a", ""};
    const PZV_CONTROLROW button{2, PZV_KIND::BUTTON, "b", "Z"};
    const PZV_CONTROLROW column{3, PZV_KIND::COLUMN, "c", "y"};
    const auto comesFirst = [](const PZV_CONTROLROW& first, const PZV_CONTROLROW& second,
                               PZV_CLSORTPARAM sort) {
        return ZVControlListViewCompareFunction(first, second, sort) < 0;
    };
    EXPECT_TRUE(comesFirst(text, button, {0, true, true}));
    EXPECT_TRUE(comesFirst(button, text, {0, false, true}));
    EXPECT_TRUE(comesFirst(button, text, {0, true, false}));
    EXPECT_TRUE(comesFirst(column, button, {1, true, true}));
    EXPECT_TRUE(comesFirst(button, text, {1, true, true})) << "tagged ones";
}
