// Menus, what their owner hears, and accelerators.
#include <gtest/gtest.h>

#include <algorithm>

#include "win32/testing.h"
#include "win32/testing_menus.h"
#include "win32/win32.h"

namespace {

constexpr unsigned kOpen = 101;
constexpr unsigned kClose = 102;
constexpr unsigned kCut = 201;
constexpr unsigned kLeft = 301;
constexpr unsigned kRight = 302;

constexpr MenuItemTemplate kItems[] = {
    {0, "&File"},          {1, "&Open...\tCtrl+O", kOpen}, {1, ""},       {1, "&Close", kClose},
    {0, "&Edit"},          {1, "Cu&t\tCtrl+X", kCut},      {1, "&Align"}, {2, "&Left", kLeft},
    {2, "&Right", kRight},
};
constexpr MenuTemplate kMenu{kItems};
constexpr AcceleratorEntry kKeys[] = {
    {'O', true, false, false, kOpen}, {'X', true, false, false, kCut}, {VK_F1 + 4, false, false, false, 999}};

class Resources final : public ResourceModule {
  public:
    std::string_view text(unsigned) const override { return {}; }
    const DialogTemplate* dialog(unsigned) const override { return nullptr; }
    const MenuTemplate* menu(unsigned id) const override { return id == 1 ? &kMenu : nullptr; }
    std::span<const AcceleratorEntry> accelerators(unsigned) const override { return kKeys; }
    const PictureResource* bitmap(unsigned) const override { return nullptr; }
    const PictureResource* icon(unsigned) const override { return nullptr; }
    const PictureResource* cursor(unsigned) const override { return nullptr; }
};
const Resources kResources;

struct Heard {
    UINT message;
    WPARAM wParam;
    bool operator==(const Heard&) const = default;
};
std::vector<Heard> heard;

LRESULT Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    constexpr UINT kHeard[] = {WM_COMMAND, WM_CHAR, WM_INITMENU, WM_INITMENUPOPUP, WM_MENUSELECT};
    if (std::ranges::count(kHeard, message) > 0) heard.push_back({message, wParam});
    return DefWindowProc(window, message, wParam, lParam);
}

class MenusTest : public testing::Test {
  protected:
    void SetUp() override {
        WNDCLASS description;
        description.lpfnWndProc = Procedure;
        description.lpszClassName = "MenuOwner";
        RegisterClass(description);
        frame_ = CreateWindowEx(0, "MenuOwner", "Frame", WS_OVERLAPPEDWINDOW | WS_VISIBLE, 0, 0, 500, 300,
                                nullptr, nullptr, nullptr, nullptr);
        menu_ = LoadMenu(&kResources, 1);
        PumpMessages();
        heard.clear();
    }
    void TearDown() override {
        DestroyWindow(frame_);
        DestroyMenu(menu_);
        PumpMessages();
    }

    HWND frame_ = nullptr;
    HMENU menu_ = nullptr;
};

TEST_F(MenusTest, ItemsAreFoundByCommandAndPosition) {
    EXPECT_EQ(GetMenuItemCount(menu_), 2);
    const HMENU file = GetSubMenu(menu_, 0);
    EXPECT_EQ(GetMenuItemCount(file), 3);
    EXPECT_EQ(GetMenuItemID(file, 0), int(kOpen));
    EXPECT_EQ(GetMenuItemID(file, 1), 0);
    EXPECT_EQ(GetMenuItemID(file, 3), -1);
    EXPECT_EQ(GetMenuString(menu_, kOpen, MF_BYCOMMAND), "&Open...\tCtrl+O");

    EXPECT_EQ(CheckMenuItem(menu_, kLeft, MF_BYCOMMAND | MF_CHECKED), int(MF_UNCHECKED));
    EXPECT_EQ(CheckMenuItem(menu_, kLeft, MF_BYCOMMAND | MF_UNCHECKED), int(MF_CHECKED));
    EXPECT_EQ(EnableMenuItem(menu_, 1, MF_BYPOSITION | MF_GRAYED), int(MF_ENABLED));
    EXPECT_EQ(EnableMenuItem(menu_, 4711, MF_BYCOMMAND | MF_GRAYED), -1);
    EXPECT_EQ(GetMenuState(menu_, 1, MF_BYPOSITION), int(MF_GRAYED | MF_POPUP));
    EXPECT_EQ(GetMenuState(menu_, kLeft, MF_BYCOMMAND), int(MF_ENABLED));
}

TEST_F(MenusTest, ItemsChangeLive) {
    SetMenu(frame_, menu_);
    EnableMenuItem(menu_, kCut, MF_BYCOMMAND | MF_GRAYED);
    EXPECT_TRUE(SetMenuItemText(menu_, kCut, MF_BYCOMMAND, "Can't cut"));
    EXPECT_EQ(GetMenuState(menu_, kCut, MF_BYCOMMAND), int(MF_GRAYED));
    EXPECT_TRUE(ModifyMenu(menu_, kCut, MF_BYCOMMAND | MF_CHECKED, 777, "New"));
    EXPECT_EQ(GetMenuState(menu_, 777, MF_BYCOMMAND), int(MF_CHECKED));

    EXPECT_TRUE(InsertMenu(menu_, kRight, MF_BYCOMMAND, 303, "&Middle"));
    const HMENU align = GetSubMenu(GetSubMenu(menu_, 1), 1);
    EXPECT_EQ(GetMenuItemID(align, 1), 303);
    EXPECT_TRUE(DeleteMenu(menu_, 1, MF_BYPOSITION));
    EXPECT_EQ(GetMenuItemCount(align), -1) << "a popup goes with its item";
    EXPECT_FALSE(DeleteMenu(menu_, kLeft, MF_BYCOMMAND));
    EXPECT_TRUE(AppendMenu(menu_, MF_POPUP, reinterpret_cast<std::uintptr_t>(CreatePopupMenu()), "&View"));
    EXPECT_EQ(GetMenuString(menu_, 1, MF_BYPOSITION), "&View");
}

TEST_F(MenusTest, ChoosingTellsTheOwnerAndPostsTheCommand) {
    SetMenu(frame_, menu_);
    EXPECT_TRUE(ChooseMenuCommand(frame_, kLeft));
    const HMENU edit = GetSubMenu(menu_, 1);
    const std::vector<Heard> before = {{WM_INITMENU, reinterpret_cast<WPARAM>(menu_)},
                                       {WM_INITMENUPOPUP, reinterpret_cast<WPARAM>(edit)},
                                       {WM_INITMENUPOPUP, reinterpret_cast<WPARAM>(GetSubMenu(edit, 1))},
                                       {WM_MENUSELECT, MAKEWPARAM(0, 0xFFFF)}};
    EXPECT_EQ(heard, before);
    PumpMessages();
    EXPECT_EQ(heard.back(), (Heard{WM_COMMAND, kLeft}));

    EnableMenuItem(menu_, 1, MF_BYPOSITION | MF_GRAYED);
    EXPECT_FALSE(ChooseMenuCommand(frame_, kLeft)) << "nobody gets into a greyed popup";
}

TEST_F(MenusTest, AMarkedItemKeepsItsMarkWhenChosen) {
    SetMenu(frame_, menu_);
    CheckMenuItem(menu_, kCut, MF_BYCOMMAND | MF_CHECKED);
    EXPECT_TRUE(ChooseMenuCommand(frame_, kCut));
    EXPECT_EQ(GetMenuState(menu_, kCut, MF_BYCOMMAND), int(MF_CHECKED));
}

TEST_F(MenusTest, SwappingMenusLeavesTheClientAreaAlone) {
    const HMENU other = LoadMenu(&kResources, 1);
    RECT bare, first, second;
    GetClientRect(frame_, &bare);
    SetMenu(frame_, menu_);
    GetClientRect(frame_, &first);
    EXPECT_LT(first.bottom, bare.bottom);
    SetMenu(frame_, other);
    GetClientRect(frame_, &second);
    EXPECT_EQ(first, second);
    EXPECT_EQ(GetMenu(frame_), other);
    EXPECT_EQ(GetMenuItemCount(menu_), 2) << "the document's menu waits for its return";
    SetMenu(frame_, nullptr);
    SetMenu(frame_, menu_);
    PumpMessages();
    EXPECT_EQ(GetMenu(frame_), menu_);
    GetClientRect(frame_, &second);
    EXPECT_EQ(first, second);
    DestroyMenu(other);
}

TEST_F(MenusTest, PopupAnswersItsCommandOrPostsIt) {
    const PopupMenuAnswers answers([](HMENU menu) {
        EXPECT_EQ(GetMenuItemCount(menu), 2);
        return kLeft;
    });
    const HMENU align = GetSubMenu(GetSubMenu(menu_, 1), 1);
    EXPECT_EQ(TrackPopupMenu(align, TPM_RETURNCMD, 5, 5, frame_), int(kLeft));
    PumpMessages();
    EXPECT_FALSE(std::ranges::count(heard, WM_COMMAND, &Heard::message));
    EXPECT_EQ(TrackPopupMenu(align, TPM_RIGHTBUTTON, 5, 5, frame_), 1);
    DestroyMenu(menu_);
    PumpMessages();
    EXPECT_EQ(heard.back(), (Heard{WM_COMMAND, kLeft}));
}

TEST_F(MenusTest, TellsAlsoWhenNoItemIsLitAnyMore) {
    SetTimer(nullptr, 0, 1, [](HWND, UINT, std::uintptr_t id, DWORD) {
        KillTimer(nullptr, id);
        PassOverOpenMenu();
    });
    TrackPopupMenu(GetSubMenu(menu_, 0), TPM_RIGHTBUTTON, 5, 5, frame_);
    std::erase_if(heard, [](const Heard& each) { return each.message != WM_MENUSELECT; });
    const std::vector<Heard> selections = {
        {WM_MENUSELECT, kOpen}, {WM_MENUSELECT, 0}, {WM_MENUSELECT, MAKEWPARAM(0, 0xFFFF)}};
    EXPECT_EQ(heard, selections);
}

TEST_F(MenusTest, KeysBecomeCommandsUnlessGreyedOrNeededByAnEditor) {
    SetMenu(frame_, menu_);
    const HACCEL keys = LoadAccelerators(&kResources, 1);
    SetAccelerators(frame_, keys);
    const HWND inner = CreateWindowEx(0, "MenuOwner", "", WS_CHILD | WS_VISIBLE, 0, 0, 90, 90, frame_,
                                      ChildId(1), nullptr, nullptr);
    const HWND edit = CreateWindowEx(0, "EDIT", "text", WS_CHILD | WS_VISIBLE, 0, 100, 90, 24, frame_,
                                     ChildId(2), nullptr, nullptr);
    struct Case {
        HWND focus;
        int key;
        WPARAM keys;
        unsigned command;  // 0: none
    };
    EnableMenuItem(menu_, kOpen, MF_BYCOMMAND | MF_ENABLED);
    const Case cases[] = {{inner, 'O', MK_CONTROL, kOpen}, {inner, 'O', 0, 0},
                          {inner, 'X', MK_CONTROL, kCut},  {edit, 'X', MK_CONTROL, 0},
                          {edit, 'O', MK_CONTROL, kOpen},  {edit, VK_F1 + 4, 0, 999}};
    for (const Case& row : cases) {
        SetFocus(row.focus);
        PumpMessages();
        heard.clear();
        KeyPress(row.key, row.keys);
        PumpMessages();
        const auto command = std::ranges::find(heard, WPARAM{MAKEWPARAM(row.command, 1)}, &Heard::wParam);
        EXPECT_EQ(command != heard.end(), row.command != 0) << row.key << " " << GetClassName(row.focus);
    }
    EnableMenuItem(menu_, kOpen, MF_BYCOMMAND | MF_GRAYED);
    heard.clear();
    KeyPress('O', MK_CONTROL);
    PumpMessages();
    EXPECT_FALSE(std::ranges::count(heard, WM_COMMAND, &Heard::message));
    DestroyAcceleratorTable(keys);
}

TEST_F(MenusTest, ALetterThatNoItemHasReachesNobody) {
    SetMenu(frame_, menu_);
    const HWND inner = CreateWindowEx(0, "MenuOwner", "", WS_CHILD | WS_VISIBLE, 0, 0, 90, 90, frame_,
                                      ChildId(1), nullptr, nullptr);
    SetFocus(inner);
    PumpMessages();
    TypeIntoMenuBar(frame_, 'Z');
    EXPECT_EQ(GetFocus(), inner);
    EXPECT_FALSE(std::ranges::count(heard, WM_CHAR, &Heard::message));
}

}  // namespace
