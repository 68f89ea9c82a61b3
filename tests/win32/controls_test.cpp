// One dialog with every kind of control: filled and read by messages, used as a person would.
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>

#include "dialog_fixture.h"
#include "tests/temporary_folder.h"

namespace {

enum Id {
    kName = 100,
    kNotes,
    kKind,
    kOther,
    kBold,
    kThird,
    kLeft,
    kRight,
    kUp,
    kDown,
    kRows,
    kMany,
    kColors,
    kTree,
    kView,
    kBar,
    kCount,
    kCountArrows,
    kSample,
    kTitle,
    kHelp
};

constexpr DialogControl kAlignment[] = {
    dialog::radio(kLeft, "&Left").at(0, 0),
    dialog::radio(kRight, "&Right").at(1, 0),
    dialog::radio(kUp, "&Up").at(0, 1).with(WS_GROUP),
    dialog::radio(kDown, "&Down").at(1, 1),
};
constexpr DialogControl kFields[] = {
    dialog::label("&Name:").at(0, 0),
    dialog::edit(kName).at(0, 1),
    dialog::label("N&otes:").at(1, 0),
    dialog::textBox(kNotes, 3).at(1, 1),
    dialog::label("&Kind:").at(2, 0),
    dialog::comboBox(kKind).at(2, 1),
    dialog::label("O&ther:").at(3, 0),
    dialog::comboBox(kOther, CBS_DROPDOWN | CBS_SORT).at(3, 1),
    dialog::label("Colour:").at(4, 0),
    dialog::comboBox(kColors, CBS_DROPDOWNLIST | CBS_OWNERDRAWFIXED).at(4, 1),
    dialog::label("Count:").at(5, 0),
    dialog::edit(kCount, ES_NUMBER).at(5, 1),
    dialog::control(UPDOWN_CLASS, kCountArrows, "",
                    UDS_AUTOBUDDY | UDS_SETBUDDYINT | UDS_ALIGNRIGHT | UDS_ARROWKEYS)
        .at(5, 1),
    dialog::label("Painted", kTitle).at(6, 0, 1, 2),
};
constexpr DialogControl kLeftSide[] = {
    dialog::panel(kFields).at(0, 0),
    dialog::check(kBold, "&Bold").at(1, 0),
    dialog::control("BUTTON", kThird, "As in the style", WS_TABSTOP | BS_AUTO3STATE).at(2, 0),
    dialog::group("Alignment", kAlignment).at(3, 0),
};
constexpr DialogControl kLists[] = {
    dialog::listBox(kRows, 4, LBS_SORT).at(0, 0),
    dialog::listBox(kMany, 4, LBS_MULTIPLESEL).at(0, 1),
    dialog::control(WC_TREEVIEW, kTree, "", WS_TABSTOP | WS_BORDER | TVS_HASBUTTONS | TVS_LINESATROOT)
        .at(1, 0),
    dialog::control(WC_LISTVIEW, kView, "", WS_TABSTOP | WS_BORDER | LVS_REPORT).size(30, 5).at(1, 1),
    dialog::control("SCROLLBAR", kBar, "", SBS_HORZ).at(2, 0, 1, 2),
    dialog::control("STATIC", kSample, "", SS_OWNERDRAW | SS_SUNKEN).size(0, 2).at(3, 0, 1, 2),
};
constexpr DialogControl kAll[] = {
    dialog::panel(kLeftSide).at(0, 0),
    dialog::group("Lists", kLists).at(0, 1),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kEverything{"Every control", kAll, kButtons};

struct Command {
    int id;
    unsigned code;
    bool operator==(const Command&) const = default;
};
std::vector<Command> commands;
std::vector<NMHDR> notices;
std::function<LRESULT(const NMHDR&)> onNotice;
std::vector<int> scrolled;

void DrawOwnItem(const DRAWITEMSTRUCT& item) {
    const COLORREF color = item.CtlID == kSample ? RGB(0, 128, 0) : static_cast<COLORREF>(item.itemData);
    const HBRUSH brush = CreateSolidBrush(color);
    FillRect(item.hDC, item.rcItem, brush);
    DeleteObject(brush);
}

std::intptr_t Procedure(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_INITDIALOG:
            return TRUE;
        case WM_COMMAND:
            commands.push_back({LOWORD(wParam), HIWORD(wParam)});
            return TRUE;
        case WM_NOTIFY:
            notices.push_back(*reinterpret_cast<const NMHDR*>(lParam));
            SetWindowLong(dialog, DWL_MSGRESULT,
                          onNotice ? onNotice(*reinterpret_cast<const NMHDR*>(lParam)) : 0);
            return TRUE;
        case WM_HSCROLL:
            scrolled.push_back(LOWORD(wParam));
            return TRUE;
        case WM_DRAWITEM:
            DrawOwnItem(*reinterpret_cast<const DRAWITEMSTRUCT*>(lParam));
            return TRUE;
        case WM_CTLCOLORSTATIC: {
            if (reinterpret_cast<HWND>(lParam) != GetDlgItem(dialog, kTitle)) return FALSE;
            static const HBRUSH blue = CreateSolidBrush(RGB(0, 0, 200));
            SetTextColor(reinterpret_cast<HDC>(wParam), RGB(255, 255, 255));
            return reinterpret_cast<std::intptr_t>(blue);
        }
        default:
            return FALSE;
    }
}

class Controls : public testing::Test {
  protected:
    void SetUp() override {
        dialog_ = CreateDialogIndirectParam(nullptr, kEverything, nullptr, Procedure, 0);
        ASSERT_TRUE(dialog_);
        PumpMessages();
        commands.clear();
        notices.clear();
    }
    void TearDown() override {
        onNotice = nullptr;
        DestroyWindow(dialog_);
        PumpMessages();
    }

    LRESULT send(int id, UINT message, WPARAM wParam = 0, LPARAM lParam = 0) {
        return SendDlgItemMessage(dialog_, id, message, wParam, lParam);
    }
    HWND item(int id) const { return GetDlgItem(dialog_, id); }
    void click(int id, int x = 6, int y = 6) { MouseClick(item(id), x, y); }
    std::vector<Command> heard(int id) const {
        std::vector<Command> own;
        std::ranges::copy_if(commands, std::back_inserter(own),
                             [id](const Command& c) { return c.id == id; });
        return own;
    }
    bool wasNoticed(UINT code) const { return std::ranges::count(notices, code, &NMHDR::code) > 0; }
    HTREEITEM addTreeItem(HTREEITEM parent, const char* text) {
        TVINSERTSTRUCT insertion;
        insertion.hParent = parent;
        insertion.item.mask = TVIF_TEXT;
        insertion.item.pszText = text;
        return reinterpret_cast<HTREEITEM>(send(kTree, TVM_INSERTITEM, 0, Address(insertion)));
    }
    int addRow(const char* text, LPARAM parameter) {
        LVITEM row;
        row.mask = LVIF_TEXT | LVIF_PARAM;
        row.iItem = static_cast<int>(send(kView, LVM_GETITEMCOUNT));
        row.pszText = text;
        row.lParam = parameter;
        return static_cast<int>(send(kView, LVM_INSERTITEM, 0, Address(row)));
    }

    HWND dialog_ = nullptr;
};

TEST_F(Controls, AllAreTheDialogsChildren) {
    for (int id = kName; id <= kSample; ++id) {
        ASSERT_TRUE(item(id)) << id;
        EXPECT_EQ(GetParent(item(id)), dialog_) << id;
    }
}

TEST_F(Controls, EditsKeepTextSelectionAndLimit) {
    const HWND name = item(kName);
    SetFocus(name);
    SetDlgItemText(dialog_, kName, "Zürich");
    EXPECT_EQ(GetDlgItemText(dialog_, kName), "Zürich");
    EXPECT_EQ(heard(kName).back(), (Command{kName, EN_CHANGE}));

    int from = 0;
    int to = 0;
    send(kName, EM_SETSEL, 1, 3);
    send(kName, EM_GETSEL, reinterpret_cast<WPARAM>(&from), Address(to));
    EXPECT_EQ(std::pair(from, to), std::pair(1, 3)) << "the two bytes of the umlaut";
    send(kName, EM_REPLACESEL, TRUE, Text("u"));
    EXPECT_EQ(GetDlgItemText(dialog_, kName), "Zurich");

    send(kName, EM_LIMITTEXT, 8);
    send(kName, EM_SETSEL, 6, 6);
    TypeText("ABCD");
    EXPECT_EQ(GetDlgItemText(dialog_, kName), "ZurichAB");
    SetDlgItemText(dialog_, kName, "longer than a person may type");
    EXPECT_EQ(GetDlgItemText(dialog_, kName), "longer than a person may type");

    SetDlgItemText(dialog_, kName, "");
    for (const char character : {'-', '.', '%', '\'', 'p'})
        send(kName, WM_CHAR, static_cast<WPARAM>(character), 1);
    EXPECT_EQ(GetDlgItemText(dialog_, kName), "-.%'p") << "none of them is a key that moves or deletes";
}

TEST_F(Controls, EditsKeepTheirSelectionWhileAnotherHasTheFocus) {
    for (const int id : {kName, kNotes}) {
        SetFocus(item(id));
        SetDlgItemText(dialog_, id, "old text");
        send(id, EM_SETSEL, 0, 3);
        SetFocus(item(kRows));
        send(id, EM_REPLACESEL, TRUE, Text("new"));
        EXPECT_EQ(GetDlgItemText(dialog_, id), "new text");
        send(id, EM_SETSEL, 0, 3);
        SetFocus(item(id));
        SetFocus(item(kRows));
        SetFocus(item(id));
        TypeText("a");
        EXPECT_EQ(GetDlgItemText(dialog_, id), "a text");
    }
}

TEST_F(Controls, EditsTakeWhatPeopleTypeAsTheirStyleAsksForIt) {
    const HWND code = CreateWindowEx(0, "EDIT", "old", WS_CHILD | WS_VISIBLE | ES_UPPERCASE, 0, 0, 90, 20,
                                     dialog_, ChildId(900), nullptr, nullptr);
    SetFocus(code);
    KeyPress(VK_END);
    TypeText("ab");
    EXPECT_EQ(GetWindowText(code), "oldAB");
    KeyPress('Z', MK_CONTROL);
    EXPECT_EQ(GetWindowText(code), "old");
    KeyPress('Y', MK_CONTROL);
    EXPECT_EQ(GetWindowText(code), "oldAB");
    SetDlgItemText(dialog_, kNotes, "c\r\nd\r\n");
    send(kNotes, EM_SETSEL, 0, -1);
    send(kNotes, WM_COPY);
    SendMessage(code, WM_PASTE, 0, 0);
    EXPECT_EQ(GetWindowText(code), "oldABC D");
    SetDlgItemText(dialog_, kNotes, "e\xF0\x9F\x98\x80");
    send(kNotes, EM_SETSEL, 0, -1);
    send(kNotes, WM_COPY);
    SendMessage(code, EM_LIMITTEXT, 10, 0);
    SendMessage(code, WM_PASTE, 0, 0);
    EXPECT_EQ(GetWindowText(code), "oldABC DE") << "half a letter is none";
    DestroyWindow(code);
}

TEST_F(Controls, EditsCutPasteAndUndoByMessage) {
    for (const int id : {kName, kNotes}) {
        SetDlgItemText(dialog_, id, "");
        send(id, EM_REPLACESEL, TRUE, Text("abc"));
        send(id, EM_SETSEL, 0, 2);
        send(id, WM_CUT);
        EXPECT_EQ(GetDlgItemText(dialog_, id), "c");
        send(id, WM_PASTE);
        EXPECT_EQ(GetDlgItemText(dialog_, id), "abc");
        send(id, WM_UNDO);
        EXPECT_EQ(GetDlgItemText(dialog_, id), "c");
        send(id, EM_SETSEL, 0, 1);
        send(id, WM_COPY);
        ASSERT_TRUE(OpenClipboard(dialog_));
        EXPECT_EQ(GetClipboardData(CF_TEXT), "c");
        CloseClipboard();
    }
}

// A picture was copied, or the program from which it was has ended.
TEST_F(Controls, PastingNothingChangesNothing) {
    ASSERT_TRUE(OpenClipboard(dialog_));
    EmptyClipboard();
    CloseClipboard();
    for (const int id : {kName, kNotes, kOther}) {
        SetDlgItemText(dialog_, id, "abc");
        SetFocus(item(id));
        KeyPress('A', MK_CONTROL);
        KeyPress('V', MK_CONTROL);
        send(id, WM_PASTE);
        EXPECT_EQ(GetDlgItemText(dialog_, id), "abc") << id;
    }
    SetWindowLong(item(kTree), GWL_STYLE, GetWindowLong(item(kTree), GWL_STYLE) | TVS_EDITLABELS);
    const HTREEITEM named = addTreeItem(TVI_ROOT, "abc");
    ASSERT_TRUE(send(kTree, TVM_EDITLABEL, 0, reinterpret_cast<LPARAM>(named)));
    send(kTree, EM_SETSEL, 0, -1);
    send(kTree, WM_PASTE);
    send(kTree, WM_COPY);
    ASSERT_TRUE(OpenClipboard(dialog_));
    EXPECT_EQ(GetClipboardData(CF_TEXT), "abc");
    CloseClipboard();
}

// As when a dialog opens while the button is down.
TEST_F(Controls, ATextScrollsNoFurtherWhenTheReleaseWentElsewhere) {
    std::string lines;
    for (int i = 0; i < 99; ++i) lines += "line\r\n";
    SetDlgItemText(dialog_, kNotes, lines);
    MousePress(item(kNotes), 5, 5);
    MouseMove(item(kNotes), 5, 900);
    int from = 0, to = 0;
    const auto select = [&] { send(kNotes, EM_GETSEL, reinterpret_cast<WPARAM>(&from), Address(to)); };
    select();
    const int before = to;
    EXPECT_GT(before, 0);
    const DWORD start = GetTickCount();
    while (GetTickCount() - start < 300) PumpMessages();
    select();
    EXPECT_EQ(to, before);
}

TEST_F(Controls, LinesOfTextComeBackAsTheyWent) {
    SetDlgItemText(dialog_, kNotes, "one\r\ntwo\nthree");
    EXPECT_TRUE(heard(kNotes).empty());
    EXPECT_EQ(GetDlgItemText(dialog_, kNotes), "one\r\ntwo\r\nthree");
    send(kNotes, EM_SETSEL, 5, 8);
    send(kNotes, EM_REPLACESEL, TRUE, Text("2"));
    EXPECT_EQ(GetDlgItemText(dialog_, kNotes), "one\r\n2\r\nthree");
    EXPECT_FALSE(heard(kNotes).empty());
}

TEST_F(Controls, AButtonStaysPushedUntilTheProgramLetsItGo) {
    const auto isPushed = [this] { return (send(kHelp, BM_GETSTATE) & BST_PUSHED) != 0; };
    send(kHelp, BM_SETSTATE, TRUE);
    click(kHelp);
    EXPECT_TRUE(isPushed());
    SetFocus(item(kName));
    EXPECT_TRUE(isPushed());
    send(kHelp, BM_SETSTATE, FALSE);
    EXPECT_FALSE(isPushed());
}

TEST_F(Controls, ChecksAndRadiosFollowThePersonAndTheProgram) {
    CheckDlgButton(dialog_, kBold, BST_CHECKED);
    EXPECT_TRUE(commands.empty()) << "a program's check is no click";
    click(kBold);
    EXPECT_EQ(IsDlgButtonChecked(dialog_, kBold), BST_UNCHECKED);
    EXPECT_EQ(heard(kBold), (std::vector<Command>{{kBold, BN_CLICKED}}));

    for (const WPARAM state : {BST_CHECKED, BST_INDETERMINATE, BST_UNCHECKED}) {
        click(kThird);
        EXPECT_EQ(IsDlgButtonChecked(dialog_, kThird), state);
    }

    CheckDlgButton(dialog_, kUp, BST_CHECKED);
    click(kLeft);
    click(kRight);
    const auto states = [this] {
        return std::vector<WPARAM>{IsDlgButtonChecked(dialog_, kLeft), IsDlgButtonChecked(dialog_, kRight),
                                   IsDlgButtonChecked(dialog_, kUp), IsDlgButtonChecked(dialog_, kDown)};
    };
    EXPECT_EQ(states(), (std::vector<WPARAM>{0, 1, 1, 0})) << "each group has one choice";
    SetFocus(item(kRight));
    KeyPress(VK_UP);
    EXPECT_EQ(states(), (std::vector<WPARAM>{1, 0, 1, 0}));
    EXPECT_EQ(GetFocus(), item(kLeft));
}

TEST_F(Controls, ListBoxesSortFindAndTellOnlyAPersonsChoice) {
    for (const char* text : {"pear", "Apple", "fig"}) send(kRows, LB_ADDSTRING, 0, Text(text));
    std::string first;
    send(kRows, LB_GETTEXT, 0, Address(first));
    EXPECT_EQ(first, "Apple");
    EXPECT_EQ(send(kRows, LB_FINDSTRINGEXACT, static_cast<WPARAM>(-1), Text("PEAR")), 2);
    EXPECT_EQ(send(kRows, LB_FINDSTRINGEXACT, static_cast<WPARAM>(-1), Text("pea")), LB_ERR);
    EXPECT_EQ(send(kRows, LB_FINDSTRING, static_cast<WPARAM>(-1), Text("pea")), 2);
    EXPECT_EQ(send(kRows, LB_GETCURSEL), LB_ERR);
    send(kRows, LB_SETCURSEL, 1);
    EXPECT_TRUE(heard(kRows).empty());

    click(kRows);
    EXPECT_EQ(send(kRows, LB_GETCURSEL), 0);
    click(kRows);
    EXPECT_EQ(std::ranges::count(commands, Command{kRows, LBN_SELCHANGE}), 2) << "the same row counts again";

    for (const char* text : {"a", "b", "c"}) send(kMany, LB_ADDSTRING, 0, Text(text));
    send(kMany, LB_SETSEL, TRUE, 0);
    send(kMany, LB_SETSEL, TRUE, 2);
    EXPECT_EQ(send(kMany, LB_GETSELCOUNT), 2);
    EXPECT_EQ(send(kMany, LB_GETSEL, 1), 0);
    EXPECT_EQ(send(kMany, LB_GETSEL, 7), LB_ERR);
    SetFocus(item(kMany));
    TypeText("b");
    EXPECT_EQ(send(kMany, LB_GETCURSEL), 1);
    EXPECT_EQ(send(kMany, LB_GETSEL, 1), 0) << "letters go to a row, the space bar chooses it";
}

TEST_F(Controls, ComboBoxesChooseByMessageAndByKey) {
    for (const char* text : {"String", "Number", "Date"}) send(kKind, CB_ADDSTRING, 0, Text(text));
    EXPECT_EQ(send(kKind, CB_GETCURSEL), CB_ERR) << "nothing chooses itself";
    send(kKind, CB_SETITEMDATA, 1, 77);
    EXPECT_EQ(send(kKind, CB_SELECTSTRING, static_cast<WPARAM>(-1), Text("num")), 1);
    EXPECT_EQ(GetDlgItemText(dialog_, kKind), "Number");
    EXPECT_EQ(send(kKind, CB_GETITEMDATA, 1), 77);
    EXPECT_TRUE(heard(kKind).empty());
    SetFocus(item(kKind));
    KeyPress(VK_DOWN);
    EXPECT_EQ(send(kKind, CB_GETCURSEL), 2);
    EXPECT_EQ(std::ranges::count(commands, Command{kKind, CBN_SELCHANGE}), 1);

    SetDlgItemText(dialog_, kOther, "own");
    EXPECT_TRUE(heard(kOther).empty());
    SetFocus(item(kOther));
    TypeText("x");
    EXPECT_EQ(std::ranges::count(commands, Command{kOther, CBN_EDITCHANGE}), 1);

    SetFocus(item(kKind));
    send(kKind, CB_SHOWDROPDOWN, TRUE);
    KeyPress(VK_UP);
    KeyPress(VK_TAB);
    PumpMessages();
    EXPECT_FALSE(send(kKind, CB_GETDROPPEDSTATE));
    EXPECT_EQ(GetDlgItemText(dialog_, kKind), "Number") << "Tab takes what is marked";
    EXPECT_EQ(std::ranges::count(commands, Command{kKind, CBN_SELCHANGE}), 2);
    EXPECT_NE(GetFocus(), item(kKind)) << "and goes on";
}

TEST_F(Controls, ComboBoxesKeepATypedTextWhenNobodyMarksARowInTheirList) {
    for (const char* text : {"first", "second"}) send(kOther, CB_ADDSTRING, 0, Text(text));
    for (const int chosen : {-1, 0})
        for (const int key : {VK_TAB, VK_RETURN}) {
            send(kOther, CB_SETCURSEL, static_cast<WPARAM>(chosen));
            for (const char* typed : {"own", "second"}) {
                SetFocus(item(kOther));
                send(kOther, EM_SETSEL, 0, -1);
                TypeText(typed);
                send(kOther, CB_SHOWDROPDOWN, TRUE);
                KeyPress(key);
                PumpMessages();
                EXPECT_FALSE(send(kOther, CB_GETDROPPEDSTATE));
                EXPECT_EQ(GetDlgItemText(dialog_, kOther), typed) << chosen << ' ' << key;
            }
        }
    for (const int box : {kOther, kKind}) {
        send(box, CB_RESETCONTENT);
        for (const char* text : {"first", "second"}) send(box, CB_ADDSTRING, 0, Text(text));
        send(box, CB_SETCURSEL, static_cast<WPARAM>(-1));
        SetDlgItemText(dialog_, box, "");
        SetFocus(item(box));
        send(box, CB_SHOWDROPDOWN, TRUE);
        KeyPress(VK_DOWN);
        KeyPress(VK_TAB);
        EXPECT_EQ(GetDlgItemText(dialog_, box), "first");
        PumpMessages();
    }
}

TEST_F(Controls, OwnerDrawnItemsCarryAWord) {
    send(kColors, CB_ADDSTRING, 0, RGB(255, 0, 0));
    send(kColors, CB_SETCURSEL, 0);
    EXPECT_EQ(send(kColors, CB_GETITEMDATA, 0), static_cast<LRESULT>(RGB(255, 0, 0)));
}

TEST_F(Controls, TreesKeepTheirItemsAndEditLabels) {
    const HTREEITEM root = addTreeItem(TVI_ROOT, "root");
    const HTREEITEM child = addTreeItem(root, "child");
    const HTREEITEM last = addTreeItem(root, "last");
    const auto next = [this](WPARAM relation, HTREEITEM from) {
        return reinterpret_cast<HTREEITEM>(
            send(kTree, TVM_GETNEXTITEM, relation, reinterpret_cast<LPARAM>(from)));
    };
    EXPECT_EQ(next(TVGN_CHILD, root), child);
    EXPECT_EQ(next(TVGN_NEXT, child), last);
    EXPECT_EQ(next(TVGN_PARENT, last), root);
    EXPECT_EQ(next(TVGN_NEXT, last), nullptr);
    EXPECT_TRUE(send(kTree, TVM_EXPAND, TVE_EXPAND, reinterpret_cast<LPARAM>(root)));
    send(kTree, TVM_SELECTITEM, TVGN_CARET, reinterpret_cast<LPARAM>(child));
    EXPECT_EQ(next(TVGN_CARET, nullptr), child);
    EXPECT_TRUE(wasNoticed(TVN_SELCHANGED));

    EXPECT_FALSE(send(kTree, TVM_EDITLABEL, 0, reinterpret_cast<LPARAM>(child)))
        << "its style allows no edits";
    SetWindowLong(item(kTree), GWL_STYLE, GetWindowLong(item(kTree), GWL_STYLE) | TVS_EDITLABELS);
    EXPECT_TRUE(send(kTree, TVM_EDITLABEL, 0, reinterpret_cast<LPARAM>(child)));
    EXPECT_TRUE(wasNoticed(TVN_BEGINLABELEDIT));
    onNotice = [](const NMHDR& notice) { return notice.code == TVN_ENDLABELEDIT; };
    TypeText("renamed");
    KeyPress(VK_RETURN);
    PumpMessages();
    TVITEM renamed;
    renamed.mask = TVIF_TEXT;
    renamed.hItem = child;
    send(kTree, TVM_GETITEM, 0, Address(renamed));
    EXPECT_EQ(renamed.pszText, "renamed");
    EXPECT_TRUE(heard(IDOK).empty()) << "Enter belonged to the label";

    send(kTree, TVM_DELETEITEM, 0, reinterpret_cast<LPARAM>(root));
    EXPECT_EQ(send(kTree, TVM_GETCOUNT), 0);
    TVITEM stale;
    stale.hItem = child;
    EXPECT_FALSE(send(kTree, TVM_GETITEM, 0, Address(stale)));
}

TEST_F(Controls, ATreeShowsWhichItemIsMeant) {
    addTreeItem(TVI_ROOT, "first");
    const HTREEITEM second = addTreeItem(TVI_ROOT, "second");
    const auto isShown = [this] {
        TVITEM meant;
        meant.hItem = reinterpret_cast<HTREEITEM>(send(kTree, TVM_GETNEXTITEM, TVGN_CARET));
        return meant.hItem && send(kTree, TVM_GETITEM, 0, Address(meant)) && (meant.state & TVIS_SELECTED);
    };
    SetFocus(item(kTree));
    PumpMessages();
    EXPECT_TRUE(isShown()) << "the focus came";
    send(kTree, TVM_SELECTITEM, TVGN_CARET, reinterpret_cast<LPARAM>(second));
    KeyPress(VK_SPACE, MK_CONTROL);
    EXPECT_TRUE(isShown()) << "Ctrl lets go of nothing";
    KeyPress(VK_UP, MK_CONTROL);
    EXPECT_TRUE(isShown());
    send(kTree, TVM_DELETEITEM, 0, send(kTree, TVM_GETNEXTITEM, TVGN_CARET));
    EXPECT_TRUE(isShown()) << "another one took its place";
}

TEST_F(Controls, ListViewsSelectAndSort) {
    LVCOLUMN column;
    column.mask = LVCF_TEXT | LVCF_WIDTH;
    column.pszText = "Name";
    column.cx = 90;
    send(kView, LVM_INSERTCOLUMN, 0, Address(column));
    column.pszText = "Tag";
    send(kView, LVM_INSERTCOLUMN, 1, Address(column));
    for (const auto& [text, order] : {std::pair("three", 3), {"one", 1}, {"two", 2}}) addRow(text, order);
    LVITEM tag;
    tag.iSubItem = 1;
    tag.pszText = "t";
    send(kView, LVM_SETITEMTEXT, 1, Address(tag));

    LVITEM chosen;
    chosen.state = chosen.stateMask = LVIS_SELECTED | LVIS_FOCUSED;
    send(kView, LVM_SETITEMSTATE, 1, Address(chosen));
    EXPECT_TRUE(wasNoticed(LVN_ITEMCHANGED)) << "also when a program selects";
    const PFNLVCOMPARE compare = [](LPARAM a, LPARAM b, LPARAM sign) {
        return static_cast<int>((a - b) * sign);
    };
    send(kView, LVM_SORTITEMS, static_cast<WPARAM>(-1), reinterpret_cast<LPARAM>(compare));
    const auto textAt = [this](int row, int part) {
        LVITEM asked;
        asked.iSubItem = part;
        send(kView, LVM_GETITEMTEXT, static_cast<WPARAM>(row), Address(asked));
        return asked.pszText;
    };
    EXPECT_EQ(textAt(0, 0) + textAt(1, 0) + textAt(2, 0), "threetwoone");
    EXPECT_EQ(textAt(2, 1), "t");
    EXPECT_EQ(send(kView, LVM_GETNEXTITEM, static_cast<WPARAM>(-1), LVNI_SELECTED), 2)
        << "the row keeps its state";
    EXPECT_EQ(send(kView, LVM_GETSELECTEDCOUNT), 1);
}

TEST_F(Controls, NothingIsCopiedFromAListWithoutRows) {
    SetDlgItemText(dialog_, kName, "abc");
    send(kName, EM_SETSEL, 0, -1);
    send(kName, WM_COPY);
    for (const int id : {kView, kTree}) {
        SetFocus(item(id));
        KeyPress('C', MK_CONTROL);
    }
    ASSERT_TRUE(OpenClipboard(dialog_));
    EXPECT_EQ(GetClipboardData(CF_TEXT), "abc");
    CloseClipboard();
}

TEST_F(Controls, ListViewsBeginDragsOfARow) {
    addRow("dragged", 5);
    const HWND view = item(kView);
    MousePress(view, 20, 30);
    MouseMove(view, 22, 31);
    EXPECT_FALSE(wasNoticed(LVN_BEGINDRAG));
    MouseMove(view, 60, 40);
    EXPECT_TRUE(wasNoticed(LVN_BEGINDRAG));
    MouseRelease(view, 60, 40);
    EXPECT_FALSE(wasNoticed(NM_CLICK));
}

COLORREF PixelOf(HWND window, int x, int y) {
    const TemporaryFolder folder;  // other tests look at pixels at the same time
    const std::string path = folder / "pixel.png";
    EXPECT_TRUE(SaveWindowPicture(window, path));
    const HBITMAP picture = LoadPictureFile(path);
    const HDC dc = CreateCompatibleDC(nullptr);
    SelectObject(dc, picture);
    const COLORREF color = GetPixel(dc, x, y);
    DeleteDC(dc);
    DeleteObject(picture);
    return color;
}

TEST_F(Controls, KeepsWhatIsDrawnOnItUntilItIsInvalid) {
    const HWND title = item(kTitle);
    const COLORREF before = PixelOf(title, 3, 3);
    const COLORREF beside = PixelOf(title, 12, 3);
    const HDC dc = GetDC(title);
    EXPECT_EQ(GetPixel(dc, 3, 3), before);
    FillRect(dc, {0, 0, 8, 8}, GetStockObject(StockBrush::Black));
    ReleaseDC(title, dc);
    PumpMessages();
    EXPECT_EQ(PixelOf(title, 3, 3), 0u);
    EXPECT_EQ(PixelOf(title, 12, 3), beside);
    InvalidateRect(title, nullptr, true);
    EXPECT_EQ(PixelOf(title, 3, 3), before);
}

TEST_F(Controls, ALyingScrollBarGoesWhereItsKeyPoints) {
    SetFocus(item(kBar));
    scrolled.clear();
    KeyPress(VK_LEFT);
    KeyPress(VK_RIGHT);
    EXPECT_EQ(scrolled, (std::vector<int>{SB_LINEUP, SB_LINEDOWN}));
}

TEST_F(Controls, AClickGivesTheFocusAsAPersonsDoes) {
    SetFocus(item(kTree));
    MouseClick(item(kRows), 5, 5);
    EXPECT_EQ(GetFocus(), item(kRows));
}

TEST_F(Controls, TheParentColoursItemsAndItsStatics) {
    addTreeItem(TVI_ROOT, "coloured");
    onNotice = [](const NMHDR& notice) -> LRESULT {
        if (notice.code != NM_CUSTOMDRAW) return 0;
        auto& draw = reinterpret_cast<NMTVCUSTOMDRAW&>(const_cast<NMHDR&>(notice));
        if (draw.nmcd.dwDrawStage == CDDS_PREPAINT) return CDRF_NOTIFYITEMDRAW;
        draw.clrTextBk = RGB(255, 255, 0);
        return CDRF_NEWFONT;
    };
    EXPECT_EQ(PixelOf(item(kTree), 100, 6), RGB(255, 255, 0));
    EXPECT_EQ(PixelOf(item(kSample), 20, 10), RGB(0, 128, 0));
    EXPECT_EQ(PixelOf(item(kTitle), 1, 1), RGB(0, 0, 200));
}

TEST_F(Controls, ListsShowWhetherTheyHaveTheKeys) {
    WNDCLASS description;
    description.lpszClassName = "DRAWNLIST";
    description.lpfnWndProc = DefWindowProc;
    RegisterClass(description);
    const HWND drawn = CreateWindowEx(0, "DRAWNLIST", "", WS_CHILD | WS_VISIBLE | WS_TABSTOP | WS_BORDER, 0,
                                      0, 40, 40, dialog_, nullptr, nullptr, nullptr);
    for (const HWND list : {item(kRows), item(kTree), item(kView), drawn}) {
        SetFocus(item(kName));
        const COLORREF without = PixelOf(list, 0, 20);
        SetFocus(list);
        EXPECT_NE(PixelOf(list, 0, 20), without) << GetClassName(list);
    }
}

// Some lists move on within themselves before they let somebody out.
TEST_F(Controls, ButtonsShowTheFocusAlsoWhereAListTookTheTab) {
    const auto ofHelp = [&] { return PixelOf(item(kHelp), 20, 0); };
    SetFocus(item(kRows));
    const COLORREF without = ofHelp();
    WNDCLASS description;
    description.lpszClassName = "TABBEDLIST";
    description.lpfnWndProc = [](HWND list, UINT message, WPARAM wParam, LPARAM lParam) -> LRESULT {
        if (message == WM_GETDLGCODE) return DLGC_WANTALLKEYS;
        if (message != WM_KEYDOWN) return DefWindowProc(list, message, wParam, lParam);
        SetFocus(GetDlgItem(GetParent(list), kHelp));
        return 0;
    };
    RegisterClass(description);
    SetFocus(CreateWindowEx(0, "TABBEDLIST", "", WS_CHILD | WS_VISIBLE | WS_TABSTOP, 0, 0, 40, 40, dialog_,
                            nullptr, nullptr, nullptr));
    KeyPress(VK_TAB);
    ASSERT_EQ(GetFocus(), item(kHelp));
    EXPECT_NE(ofHelp(), without);
}

TEST_F(Controls, EmptyFieldsShowWhetherTheyCanBeTypedIn) {
    for (const int field : {kName, kNotes}) {
        const COLORREF before = PixelOf(item(field), 20, 10);
        EnableWindow(item(field), false);
        EXPECT_NE(PixelOf(item(field), 20, 10), before) << field;
    }
}

TEST_F(Controls, ArrowsCountInTheFieldBesideThem) {
    send(kCountArrows, UDM_SETRANGE32, 1, 12);
    send(kCountArrows, UDM_SETPOS32, 0, 11);
    EXPECT_EQ(GetDlgItemText(dialog_, kCount), "11");
    SetFocus(item(kCount));
    KeyPress(VK_UP);
    KeyPress(VK_UP);
    EXPECT_EQ(GetDlgItemText(dialog_, kCount), "12");
    SetDlgItemText(dialog_, kCount, "5");
    KeyPress(VK_DOWN);
    EXPECT_EQ(send(kCountArrows, UDM_GETPOS32), 4);
}

TEST_F(Controls, MakeAPicture) {
    for (const char* text : {"String", "Number"}) send(kKind, CB_ADDSTRING, 0, Text(text));
    send(kKind, CB_SETCURSEL, 0);
    send(kColors, CB_ADDSTRING, 0, RGB(0, 0, 160));
    send(kColors, CB_SETCURSEL, 0);
    SetDlgItemText(dialog_, kName, "customer_name");
    SetDlgItemText(dialog_, kNotes, "Shown above the first row.");
    SetDlgItemInt(dialog_, kCount, 12, false);
    CheckDlgButton(dialog_, kBold, BST_CHECKED);
    CheckDlgButton(dialog_, kThird, BST_INDETERMINATE);
    CheckDlgButton(dialog_, kLeft, BST_CHECKED);
    for (const char* text : {"pear", "apple", "fig", "quince", "plum", "cherry"}) {
        send(kRows, LB_ADDSTRING, 0, Text(text));
        send(kMany, LB_ADDSTRING, 0, Text(text));
    }
    send(kMany, LB_SETSEL, TRUE, 1);
    const HTREEITEM root = addTreeItem(TVI_ROOT, "order");
    addTreeItem(root, "customer");
    addTreeItem(root, "lines");
    send(kTree, TVM_EXPAND, TVE_EXPAND, reinterpret_cast<LPARAM>(root));
    LVCOLUMN column;
    column.mask = LVCF_TEXT | LVCF_WIDTH;
    column.pszText = "Control";
    column.cx = 110;
    send(kView, LVM_INSERTCOLUMN, 0, Address(column));
    for (const char* text : {"customer_t", "total_t"}) addRow(text, 0);
    PumpMessages();
    EXPECT_TRUE(SaveWindowPicture(dialog_, testing::TempDir() + "controls.png"));
}

}  // namespace
