// Modal and modeless dialogs: their protocol, their keys, their layout.
#include <gtest/gtest.h>

#include <functional>

#include "dialog_fixture.h"
#include "win32/testing_typing.h"

namespace {

enum Id { kName = 110, kMore, kList, kHelp, kPlaceholder, kStatus };

constexpr DialogControl kControls[] = {
    dialog::label("&Name:").at(0, 0),
    dialog::edit(kName).at(0, 1),
    dialog::label("&More:", kPlaceholder).at(1, 0),
    dialog::edit(kMore).at(1, 1),
    dialog::listBox(kList, 4).at(2, 0, 1, 2),
    dialog::label("Ready", kStatus).at(3, 0, 1, 2),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kDialog{"Choose a name", kControls, kButtons};

using Handler = std::function<std::intptr_t(HWND, UINT, WPARAM, LPARAM)>;
Handler handler;

std::intptr_t Procedure(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) {
    return handler ? handler(dialog, message, wParam, lParam) : FALSE;
}

std::intptr_t RunDialog(HWND owner, Handler does) {
    handler = std::move(does);
    const std::intptr_t result = DialogBoxIndirectParam(nullptr, kDialog, owner, Procedure, 42);
    handler = nullptr;
    return result;
}

HWND Open(Handler does = {}) {
    handler = std::move(does);
    const HWND dialog = CreateDialogIndirectParam(nullptr, kDialog, nullptr, Procedure, 42);
    PumpMessages();
    return dialog;
}

constexpr UINT kStep = WM_USER + 50;

// Ends by a command's id after `act` ran inside the modal loop.
Handler EndsByCommand(std::function<void(HWND)> act) {
    return [act = std::move(act)](HWND dialog, UINT message, WPARAM wParam, LPARAM) -> std::intptr_t {
        if (message == WM_INITDIALOG) PostMessage(dialog, kStep, 0, 0);
        if (message == kStep) act(dialog);
        if (message == WM_COMMAND && HIWORD(wParam) == BN_CLICKED) EndDialog(dialog, 1000 + LOWORD(wParam));
        return message == WM_INITDIALOG;
    };
}

TEST(Dialogs, EnterAndEscapePressButtons) {
    struct Case {
        int focus;
        int key;
        std::intptr_t result;
    };
    for (const Case& one : {Case{kName, VK_RETURN, 1000 + IDOK},
                            {kName, VK_ESCAPE, 1000 + IDCANCEL},
                            {kHelp, VK_RETURN, 1000 + kHelp}}) {
        const std::intptr_t result = RunDialog(nullptr, EndsByCommand([&](HWND dialog) {
                                                   SetFocus(GetDlgItem(dialog, one.focus));
                                                   KeyPress(one.key);
                                               }));
        EXPECT_EQ(result, one.result) << one.focus << " " << one.key;
    }
    EXPECT_EQ(RunDialog(nullptr, EndsByCommand([](HWND dialog) { SendMessage(dialog, WM_CLOSE, 0, 0); })),
              1000 + IDCANCEL);
}

TEST(Dialogs, TakeTheMouseFromWhoeverHeldIt) {
    const HWND owner = Open();
    SetCapture(owner);
    EXPECT_EQ(
        RunDialog(owner, EndsByCommand([](HWND dialog) { MouseClick(GetDlgItem(dialog, IDOK), 5, 5); })),
        1000 + IDOK);
    EXPECT_EQ(GetCapture(), nullptr);
    DestroyWindow(owner);
}

TEST(Dialogs, TheParameterAndTheFocusArriveFirst) {
    HWND proposed = nullptr;
    const HWND dialog = Open([&](HWND, UINT message, WPARAM wParam, LPARAM lParam) -> std::intptr_t {
        if (message != WM_INITDIALOG) return FALSE;
        EXPECT_EQ(lParam, 42);
        proposed = reinterpret_cast<HWND>(wParam);
        return TRUE;
    });
    EXPECT_EQ(proposed, GetDlgItem(dialog, kName));
    EXPECT_EQ(GetFocus(), proposed);
    KeyPress(VK_TAB);
    EXPECT_EQ(GetFocus(), GetDlgItem(dialog, kMore));
    KeyPress(VK_TAB, MK_SHIFT);
    EXPECT_EQ(GetFocus(), GetDlgItem(dialog, kName));
    DestroyWindow(dialog);
}

// No list gives way here.
TEST(Dialogs, MoveTheirRowsTogetherWhereTheScreenIsLow) {
    std::vector<DialogControl> rows;
    for (int row = 0; row < 26; ++row) rows.push_back(dialog::edit(kName + row).at(row, 0));
    const DialogTemplate high{"Many entries", rows, kButtons};
    handler = nullptr;
    const HWND dialog = CreateDialogIndirectParam(nullptr, high, nullptr, Procedure, 0);
    RECT place;
    GetWindowRect(dialog, &place);
    EXPECT_LT(place.bottom - place.top + GetSystemMetrics(SM_CYCAPTION), GetSystemMetrics(SM_CYSCREEN));
    DestroyWindow(dialog);
}

TEST(Dialogs, EndingInsideTheFirstMessageShowsNothing) {
    bool shown = false;
    const std::intptr_t result =
        RunDialog(nullptr, [&](HWND dialog, UINT message, WPARAM wParam, LPARAM) -> std::intptr_t {
            if (message == WM_INITDIALOG) EndDialog(dialog, 7);
            if (message == WM_SHOWWINDOW && wParam) shown = true;
            return TRUE;
        });
    EXPECT_EQ(result, 7);
    EXPECT_FALSE(shown);
}

TEST(Dialogs, EndWithTheirOwner) {
    const HWND owner = Open();
    const std::intptr_t result = RunDialog(owner, EndsByCommand([&](HWND) { DestroyWindow(owner); }));
    EXPECT_EQ(result, 0);
    EXPECT_FALSE(IsWindow(owner));
}

TEST(Dialogs, AnAnswerOutlivesMessagesSentAfterIt) {
    const HWND dialog = Open([](HWND window, UINT message, WPARAM, LPARAM) -> std::intptr_t {
        if (message != WM_NOTIFY) return FALSE;
        SetWindowLong(window, DWL_MSGRESULT, 5);
        SetDlgItemText(window, kName, "tells the dialog of its change");
        return TRUE;
    });
    NMHDR header;
    EXPECT_EQ(SendMessage(dialog, WM_NOTIFY, 0, Address(header)), 5);
    DestroyWindow(dialog);
}

TEST(Dialogs, NumbersAreReadStrictly) {
    const HWND dialog = Open();
    struct Case {
        const char* text;
        bool isSigned;
        bool isNumber;
        int value;
    };
    for (const Case& one : {Case{"12", false, true, 12},
                            {" -3 ", true, true, -3},
                            {"-3", false, false, 0},
                            {"12a", false, false, 0},
                            {"", true, false, 0},
                            {"99999999999", true, false, 0}}) {
        SetDlgItemText(dialog, kName, one.text);
        bool isNumber = !one.isNumber;
        EXPECT_EQ(static_cast<int>(GetDlgItemInt(dialog, kName, &isNumber, one.isSigned)), one.value)
            << one.text;
        EXPECT_EQ(isNumber, one.isNumber) << one.text;
    }
    DestroyWindow(dialog);
}

RECT PlaceOf(HWND dialog, int id) {
    RECT place;
    GetWindowRect(GetDlgItem(dialog, id), &place);
    POINT corners[] = {{place.left, place.top}, {place.right, place.bottom}};
    MapWindowPoints(nullptr, dialog, corners, 2);
    return {corners[0].x, corners[0].y, corners[1].x, corners[1].y};
}

TEST(Dialogs, GrowWithTheirTextsAndFont) {
    const HWND dialog = Open();
    RECT before;
    GetClientRect(dialog, &before);
    SetDlgItemText(dialog, kStatus, "A message that is a good deal longer than the dialog was wide before");
    LOGFONT large;
    large.lfHeight = -24;
    const HFONT font = CreateFontIndirect(large);
    SendMessage(dialog, WM_SETFONT, reinterpret_cast<WPARAM>(font), TRUE);
    PumpMessages();
    RECT after;
    GetClientRect(dialog, &after);
    EXPECT_GT(after.right, before.right);
    EXPECT_GT(after.bottom, before.bottom);
    for (const int id : {kName, kList, kStatus, kHelp}) {
        const RECT place = PlaceOf(dialog, id);
        EXPECT_TRUE(place.left >= 0 && place.right <= after.right && place.bottom <= after.bottom) << id;
    }
    EXPECT_TRUE(SaveWindowPicture(dialog, testing::TempDir() + "dialog_large_font.png"));
    DestroyWindow(dialog);
    DeleteObject(font);
}

TEST(Dialogs, StayAsTheCallerPlacesThem) {
    const HWND dialog = Open();
    const RECT list = PlaceOf(dialog, kList);
    MoveWindow(GetDlgItem(dialog, kHelp), 5, 6, 70, 20, true);
    MoveWindow(dialog, 0, 0, 300, 120, true);
    SetDlgItemText(dialog, kStatus,
                   "A message that would have widened the dialog, had it still its own layout");
    PumpMessages();
    EXPECT_EQ(PlaceOf(dialog, kHelp), (RECT{5, 6, 75, 26}));
    EXPECT_EQ(PlaceOf(dialog, kList), list);
    RECT client;
    GetClientRect(dialog, &client);
    EXPECT_EQ(client, (RECT{0, 0, 300, 120}));
    DestroyWindow(dialog);
}

TEST(Dialogs, AWindowOfTheProceduresTakesAPlaceholdersCell) {
    const HWND dialog = Open();
    const RECT cell = PlaceOf(dialog, kMore);
    const HWND field = CreateWindowEx(0, "EDIT", "", WS_CHILD | WS_VISIBLE | WS_BORDER | WS_TABSTOP, 0, 0, 0,
                                      0, dialog, ChildId(200), nullptr, nullptr);
    ASSERT_TRUE(PlaceInDialog(dialog, kMore, field));
    PumpMessages();
    EXPECT_EQ(PlaceOf(dialog, 200), cell);
    EXPECT_FALSE(IsWindowVisible(GetDlgItem(dialog, kMore)));
    SetFocus(GetDlgItem(dialog, kName));
    KeyPress(VK_TAB);
    EXPECT_EQ(GetFocus(), field);
    DestroyWindow(dialog);
}

TEST(Dialogs, TabFollowsTheTableThroughGroups) {
    static constexpr DialogControl kInside[] = {dialog::radio(2, "in").at(0, 0),
                                                dialog::radio(3, "side").at(1, 0)};
    static constexpr DialogControl kAround[] = {dialog::edit(1).at(0, 0),
                                                dialog::group("Group", kInside, 9).at(1, 0),
                                                dialog::radio(4, "behind").at(2, 0)};
    static constexpr DialogTemplate kNested{"Nested", kAround};
    const HWND window = CreateDialogIndirectParam(nullptr, kNested, nullptr, Procedure, 0);
    std::vector<int> order;
    for (HWND child = GetWindow(window, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT))
        order.push_back(GetDlgCtrlID(child));
    EXPECT_EQ(order, (std::vector<int>{1, 9, 2, 3, 4}));
    SendDlgItemMessage(window, 2, BM_CLICK, 0, 0);
    SendDlgItemMessage(window, 4, BM_CLICK, 0, 0);
    EXPECT_EQ(IsDlgButtonChecked(window, 2), BST_CHECKED) << "the button behind the group is on its own";
    DestroyWindow(window);
}

TEST(Dialogs, BeginAtTheChoiceOfRadioButtons) {
    static constexpr DialogControl kControls[] = {
        dialog::radio(1, "one").at(0, 0), dialog::radio(2, "two").at(1, 0),
        dialog::radio(3, "three").at(2, 0), dialog::edit(4).at(3, 0)};
    static constexpr DialogTemplate kChoice{"Choice", kControls};
    handler = [](HWND dialog, UINT message, WPARAM, LPARAM) -> std::intptr_t {
        return message == WM_INITDIALOG && CheckRadioButton(dialog, 1, 3, 2);
    };
    const HWND dialog = CreateDialogIndirectParam(nullptr, kChoice, nullptr, Procedure, 0);
    PumpMessages();
    EXPECT_EQ(GetDlgCtrlID(GetFocus()), 2);
    KeyPress(VK_UP);
    EXPECT_EQ(IsDlgButtonChecked(dialog, 1), BST_CHECKED);
    KeyPress(VK_TAB);
    EXPECT_EQ(GetDlgCtrlID(GetFocus()), 4);
    handler = nullptr;
    DestroyWindow(dialog);
}

TEST(MessageBoxes, AnswerByKeyAndByTheTestsWord) {
    struct Case {
        UINT flags;
        int key;
        int answer;
    };
    for (const Case& one : {Case{MB_OK, VK_ESCAPE, IDOK},
                            {MB_OKCANCEL | MB_DEFBUTTON2, VK_RETURN, IDCANCEL},
                            {MB_YESNOCANCEL | MB_ICONQUESTION, VK_RETURN, IDYES},
                            {MB_YESNOCANCEL, VK_ESCAPE, IDCANCEL},
                            {MB_YESNO, VK_ESCAPE, IDNO},
                            {MB_YESNOCANCEL, 'N', IDNO}}) {
        static int key;
        key = one.key;
        PauseTyping();
        SetTimer(nullptr, 0, 1, [](HWND, UINT, std::uintptr_t id, DWORD) {
            KillTimer(nullptr, id);
            KeyPress(key);
        });
        EXPECT_EQ(MessageBox(nullptr, "Save the changes?", "Painter", one.flags), one.answer) << one.flags;
    }
    const MessageBoxAnswers answers({IDNO});
    EXPECT_EQ(MessageBox(nullptr, "Delete?", "Painter", MB_YESNO), IDNO);
    EXPECT_EQ(MessageBox(nullptr, "Delete?", "Painter", MB_YESNO), IDYES)
        << "the default when no answer is left";
    EXPECT_EQ(answers.shown().front().text, "Delete?");
}

// The letters were meant for the field in which he was typing.
TEST(MessageBoxes, AreNotAnsweredByWhoGoesOnTyping) {
    static int keys;
    static DWORD lastAt;
    keys = 0;
    const auto type = [](HWND, UINT, std::uintptr_t id, DWORD) {
        constexpr int kKeys[] = {'N', VK_SPACE, VK_RETURN, VK_ESCAPE};
        if (keys == 20) {
            // He pauses, reads, and answers.
            KillTimer(nullptr, id);
            SetTimer(nullptr, 0, 600, [](HWND, UINT, std::uintptr_t last, DWORD) {
                KillTimer(nullptr, last);
                KeyPress('Y');
            });
            return;
        }
        lastAt = GetTickCount();
        KeyPress(kKeys[keys++ % std::size(kKeys)]);
    };
    const HWND field = CreateWindowEx(0, "EDIT", "", WS_POPUP | WS_VISIBLE, 0, 0, 90, 20, nullptr, nullptr,
                                      nullptr, nullptr);
    SetFocus(field);
    KeyPress('A');
    SetTimer(nullptr, 0, 20, type);
    EXPECT_EQ(MessageBox(nullptr, "Save the changes?", "Painter", MB_YESNOCANCEL), IDYES);
    EXPECT_EQ(keys, 20);
    EXPECT_GE(GetTickCount() - lastAt, 500u);
    EXPECT_EQ(GetWindowText(field), "a");
    DestroyWindow(field);
}

TEST(MessageBoxes, AreAnsweredAtOnceByWhoGoesToAnotherButtonOrPressesAltAndALetter) {
    static std::vector<int> keys;
    for (const auto& [pressed, answer] : {std::pair(std::vector<int>{VK_RIGHT, VK_TAB, VK_RETURN}, IDCANCEL),
                                          {std::vector<int>{VK_MENU, 'N'}, IDNO}}) {
        keys = pressed;
        PauseTyping();
        SetTimer(nullptr, 0, 1, [](HWND, UINT, std::uintptr_t id, DWORD) {
            if (!GetActiveWindow()) return;  // a program's first one comes late
            KillTimer(nullptr, id);
            for (const int key : keys) KeyPress(key);
        });
        EXPECT_EQ(MessageBox(nullptr, "Save the changes?", "Painter", MB_YESNOCANCEL), answer);
    }
}

TEST(MessageBoxes, KeepTheirButtonsOnTheScreen) {
    static int height;
    std::string text;
    PauseTyping();
    for (int line = 0; line < 200; ++line) text += "Line " + std::to_string(line) + '\n';
    SetTimer(nullptr, 0, 1, [](HWND, UINT, std::uintptr_t id, DWORD) {
        KillTimer(nullptr, id);
        RECT box;
        GetWindowRect(GetParent(GetFocus()), &box);
        height = box.bottom - box.top;
        KeyPress(VK_RETURN);
    });
    EXPECT_EQ(MessageBox(nullptr, text, "Painter", MB_OK), IDOK);
    EXPECT_GT(height, 0);
    EXPECT_LT(height, 600);
}

}  // namespace
