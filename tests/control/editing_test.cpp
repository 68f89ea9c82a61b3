// People type into the running control: real keys, real clicks.
#include <chrono>
#include <cstdlib>
#include <fstream>
#include <map>
#include <thread>

#include "engine/format/display_format.h"
#include "running.h"
#include "runtime/drawing/drawing.h"
#include "tests/temporary_folder.h"
#include "win32/testing_dialogs.h"

namespace {

void SavePicture(const Running& running, const std::string& name) {
    const char* folder = std::getenv("CONTROL_PICTURES");
    if (!folder) return;
    PumpMessages();
    EXPECT_TRUE(SaveWindowPicture(running.parent(), std::string(folder) + "/edit_" + name + ".png"));
}

const std::string kSmall = R"source(release 9;
zevoform(units=1 color=16777215 processing=1 grid.lines=0)
header(height=20 color="536870912")
detail(height=20 color="536870912")
table(column=(type=char(10) name=code validation="len(code) = 3" validationmsg="'Three letters, not ' + getText()")
 column=(type=char(1) name=kind values="Red	R/Green	G/Dark green	D/")
 column=(type=date name=day))
text(band=header name=code_t text="Code" x="10" y="2" height="16" width="100")
text(band=header name=kind_t text="Kind:" x="114" y="2" height="16" width="100")
text(band=header name=day_t text="Day" x="218" y="2" height="16" width="100")
column(band=detail id=1 name=code tabsequence=10 x="10" y="2" height="16" width="100" resizeable=1 moveable=1 edit.case=upper)
column(band=detail id=2 name=kind tabsequence=20 x="114" y="2" height="16" width="100" resizeable=1 moveable=1 ddlb.required=yes)
column(band=detail id=3 name=day tabsequence=30 x="218" y="2" height="16" width="100" resizeable=1 moveable=1 editmask.mask="dd.mm.yyyy" editmask.spin=yes editmask.spinrange="2000-01-01~~~~2020-12-31")
)source";

int NumberOf(const Running& running, const char* path) {
    return std::stoi(zveDescribe(running.control, path));
}

void GoTo(const Running& running, long row, int column) {
    SetFocus(running.control);
    EXPECT_EQ(zveSetCurrentCell(running.control, row, column), 0);
}

TEST(Editing, TypedTextIsPendingUntilItIsAccepted) {
    const Running running("order_entry");
    running.retrieve();
    std::vector<int> codes;
    std::string oldValue, newText;
    Running::heard = [&](int code) {
        codes.push_back(code);
        if (code != ZVEN_ITEM_CHANGING) return;
        oldValue = running.text(1, 2);
        newText = zveGetEditText(running.control);
    };
    const std::string before = running.text(1, 2);
    GoTo(running, 1, 2);
    KeyPress('A', MK_CONTROL);
    TypeText("17");
    EXPECT_EQ(running.text(1, 2), before);
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 2), "17");
    EXPECT_EQ(oldValue, before);
    EXPECT_EQ(newText, "17");
    EXPECT_EQ(running.send(ZVEM_MODIFIED_COUNT), 1);
    codes.clear();
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_TRUE(codes.empty());
    SavePicture(running, "text");
}

TEST(Editing, WhoeverRefusesKeepsFieldAndCellAsTheyAre) {
    const Running running("order_entry");
    running.retrieve();
    const std::string before = running.text(1, 2);
    GoTo(running, 1, 2);
    KeyPress('A', MK_CONTROL);
    TypeText("17");
    Running::heard = [&](int code) {
        if (code == ZVEN_ITEM_CHANGING || code == ZVEN_OWN_DIALOG) zveSetActionCode(running.control, 1);
    };
    EXPECT_LT(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_NE(zveSetCurrentCell(running.control, 2, 2), 0);
    EXPECT_EQ(running.text(1, 2), before);
    EXPECT_EQ(zveGetEditText(running.control), "17");
    TypeText("x");  // no number at all
    Running::heard = [&](int code) {
        if (code == ZVEN_OWN_DIALOG) zveSetActionCode(running.control, 3);
    };
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 2), before);
    EXPECT_EQ(zveGetEditText(running.control), before);
}

// Whatever is clicked takes the focus, and its view takes it once more.
TEST(Editing, ARefusalIsToldOnceAndKeepsTheFocus) {
    const Running running("order_entry");
    running.retrieve();
    const HWND other = CreateWindowEx(0, "EDIT", "", WS_CHILD | WS_VISIBLE, 0, 0, 50, 20, running.parent(),
                                      ChildId(7), nullptr, nullptr);
    Running::heard = [&](int code) {
        if (code == ZVEN_FOCUS_LOST) running.send(ZVEM_ACCEPT_EDIT);
        if (code == ZVEN_FOCUS_WANTED) std::this_thread::sleep_for(std::chrono::milliseconds(250));
    };
    GoTo(running, 1, 2);
    TypeText("x");
    const MessageBoxAnswers boxes;
    SetFocus(other);
    SetFocus(other);
    EXPECT_EQ(boxes.shown().size(), 1u);
    EXPECT_EQ(GetFocus(), reinterpret_cast<HWND>(running.send(ZVEM_EDITOR)));
    TypeText("y");
    SetFocus(other);
    EXPECT_EQ(boxes.shown().size(), 2u) << "another text is wrong, however soon";
}

// Who types all day doesn't look where the last key has led.
TEST(Editing, WhatIsTypedReplacesTheCellHoweverItWasReached) {
    constexpr int kCustomer = 2;
    const struct {
        const char* name;
        std::function<void(const Running& running)> go;
    } ways[] = {
        {"the first cell of all", [](const Running&) {}},
        {"a page down", [](const Running&) { KeyPress(VK_NEXT); }},
        {"a page up", [](const Running&) { KeyPress(VK_NEXT), KeyPress(VK_PRIOR); }},
        {"the last row", [](const Running&) { KeyPress(VK_END, MK_CONTROL); }},
        {"the first row, again", [](const Running&) { KeyPress(VK_LEFT), KeyPress(VK_HOME, MK_CONTROL); }},
        {"Enter in the last row", [](const Running&) { KeyPress(VK_END, MK_CONTROL), KeyPress(VK_RETURN); }},
        {"a row that was found", [](const Running& running) { running.send(ZVEM_GO_TO_ROW, 3); }},
        {"the row that it shows already",
         [](const Running& running) { KeyPress(VK_LEFT), running.send(ZVEM_GO_TO_ROW, 1); }},
        {"a row that is refused",
         [](const Running& running) {
             zveSetItem(running.control, 1, 1, {});
             KeyPress(VK_LEFT);
             EXPECT_LT(running.send(ZVEM_UPDATE), 0);
         }},
        {"a click on it, back from elsewhere",
         [](const Running& running) {
             TypeText("9");
             SetFocus(CreateWindowEx(0, "EDIT", "", WS_CHILD | WS_VISIBLE, 0, 0, 50, 20, running.parent(),
                                     ChildId(7), nullptr, nullptr));
             MouseClick(reinterpret_cast<HWND>(running.send(ZVEM_EDITOR)), 3, 3);
         }},
        {"a key, back from elsewhere",
         [](const Running& running) {
             KeyPress(VK_LEFT);
             SetFocus(CreateWindowEx(0, "EDIT", "", WS_CHILD | WS_VISIBLE, 0, 0, 50, 20, running.parent(),
                                     ChildId(7), nullptr, nullptr));
             SetFocus(running.control);
         }},
        {"a retrieval", [](const Running& running) { running.retrieve(); }},
        {"another value", [](const Running& running) { zveSetItemLong(running.control, 1, kCustomer, 99); }},
    };
    for (const auto& [name, go] : ways) {
        SCOPED_TRACE(name);
        const Running running("order_entry");
        running.retrieve();
        zveSetCurrentCell(running.control, 1, kCustomer);
        SetFocus(running.control);
        go(running);
        TypeText("17");
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(running.send(ZVEM_CURRENT_ROW), kCustomer), "17");
    }
}

TEST(Editing, EnterLosesNothingWhereNoRowCanFollow) {
    const Running running(
        "release 9;\nzevoform(units=1) detail(height=20)\ntable(column=(type=char(9) name=a))\n"
        "column(band=detail id=1 name=a tabsequence=10 x=\"0\" y=\"0\" height=\"16\" width=\"100\" "
        "edit.autoselect=yes)\ndata(\"old\")");
    GoTo(running, 1, 1);
    TypeText("one");
    KeyPress(VK_RETURN);
    TypeText(" two");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 1), "one two");
}

TEST(Editing, WhatIsTypedReplacesADateThatWasClickedButKeysCountItsPart) {
    const Running running(kSmall);
    running.send(ZVEM_INSERT_ROW, 0);
    zveSetItemString(running.control, 1, 3, "2012-03-04");
    GoTo(running, 1, 1);
    constexpr int kMonth = 242;
    MouseClick(running.control, kMonth, 30);
    KeyPress(VK_UP);
    EXPECT_EQ(zveGetEditText(running.control), "04.04.2012");
    GoTo(running, 1, 1);
    MouseClick(running.control, kMonth, 30);
    TypeText("05.06.2007");
    EXPECT_EQ(zveGetEditText(running.control), "05.06.2007");
}

TEST(Editing, ATextGoesOnAfterADialogAndWhereASecondClickPutsTheCaret) {
    const Running running("employee_list");
    running.retrieve();
    GoTo(running, 1, 2);
    const auto field = reinterpret_cast<HWND>(running.send(ZVEM_EDITOR));
    TypeText("Ha");
    const HWND dialog = CreateWindowEx(0, "EDIT", "", WS_POPUP | WS_VISIBLE, 0, 0, 50, 20, running.parent(),
                                       nullptr, nullptr, nullptr);
    SetFocus(dialog);
    PumpMessages();
    DestroyWindow(dialog);
    SetFocus(running.control);
    TypeText("ns");
    EXPECT_EQ(zveGetEditText(running.control), "Hans");
    SetFocus(running.parent());
    for (int click = 0; click < 2; ++click) MouseClick(field, 1, 5);
    TypeText("J");
    EXPECT_EQ(zveGetEditText(running.control), "JHans");
    SetFocus(CreateWindowEx(0, "EDIT", "", WS_CHILD | WS_VISIBLE, 0, 0, 50, 20, running.parent(), ChildId(7),
                            nullptr, nullptr));
    SetFocus(running.control);
    KeyPress(VK_END);
    MouseClick(field, 1, 5);
    TypeText("P");
    EXPECT_EQ(zveGetEditText(running.control), "PJHans");
}

TEST(Editing, WhoTypesSeesItAlsoInAWindowThatBecameSmaller) {
    const Running running("employee_list");
    running.retrieve();
    GoTo(running, 1, 6);
    const auto width = [&] {
        RECT rect;
        GetWindowRect(reinterpret_cast<HWND>(running.send(ZVEM_EDITOR)), &rect);
        return rect.right - rect.left;
    };
    const int before = width();
    MoveWindow(running.control, 0, 0, 650, 300, true);
    PumpMessages();
    EXPECT_LT(width(), before);
    TypeText("1");
    PumpMessages();
    EXPECT_EQ(width(), before);
}

TEST(Editing, WhoTypesSeesItAlsoInAnEmptyTextThatMayGrow) {
    const Running running("employee_card");
    running.retrieve({std::int64_t{3}});
    ASSERT_EQ(zveModify(running.control, "zevoform.detail.height.autosize=yes notes.height.autosize=yes"),
              "");
    zveSetItemString(running.control, 1, 9, "");
    GoTo(running, 1, 9);
    TypeText("x");
    PumpMessages();
    RECT field, room, seen;
    GetWindowRect(reinterpret_cast<HWND>(running.send(ZVEM_EDITOR)), &field);
    GetWindowRect(running.control, &room);
    ASSERT_TRUE(IntersectRect(&seen, field, room));
    EXPECT_GT(seen.bottom - seen.top, 30);
}

TEST(Editing, AFieldHasTheLinesToWhichItsTextHasGrown) {
    const Running running(
        "release 9;\nzevoform(units=1) detail(height=20 height.autosize=yes)\n"
        "table(column=(type=char(200) name=remark))\ndata(null,)\n"
        "column(band=detail id=1 name=remark tabsequence=1 x=\"0\" y=\"0\" height=\"16\" width=\"90\" "
        "edit.autoselect=yes height.autosize=yes)\n");
    GoTo(running, 1, 1);
    TypeText("More words than one line has room for");
    PumpMessages();
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_GT(SendMessage(reinterpret_cast<HWND>(running.send(ZVEM_EDITOR)), EM_GETLINECOUNT, 0, 0), 1);
    TypeText(", and more");  // where he was
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 1), "More words than one line has room for, and more");
}

TEST(Editing, PeopleClickWhereAnEmptyTextWillStand) {
    const Running running(
        "release 9;\nzevoform(units=1) detail(height=60 height.autosize=yes)\n"
        "table(column=(type=long name=a) column=(type=char(200) name=remark))\ndata(1,null,2,null,3,null,)\n"
        "column(band=detail id=1 name=a tabsequence=1 x=\"0\" y=\"0\" height=\"16\" width=\"50\")\n"
        "column(band=detail id=2 name=remark tabsequence=2 x=\"60\" y=\"0\" height=\"50\" width=\"90\" "
        "height.autosize=yes)\n");
    for (const long row : {2, 3}) {
        GoTo(running, row, 1);
        RECT field, room;
        GetWindowRect(reinterpret_cast<HWND>(running.send(ZVEM_EDITOR)), &field);
        GetWindowRect(running.control, &room);
        GoTo(running, 1, 1);
        MouseClick(running.control, 80, field.top - room.top + 5);
        EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), row);
        EXPECT_EQ(running.send(ZVEM_CURRENT_COLUMN), 2);
    }
}

TEST(Editing, PeopleClickIntoACellAlsoBesideItsText) {
    struct Press {
        const char* style;
        int y;
        int column;
    };
    constexpr const char *kGrid = "1", *kTabular = "0";
    for (const Press& press :
         {Press{kGrid, 44, 2}, {kGrid, 60, 2}, {kGrid, 76, 2}, {kTabular, 50, 2}, {kTabular, 44, 1}}) {
        const Running running(
            "release 9;\nzevoform(units=1 processing=" + std::string(press.style) +
            ") detail(height=40)\n"
            "table(column=(type=long name=a) column=(type=long name=b))\ndata(1,2,3,4,)\n"
            "column(band=detail id=1 name=a tabsequence=10 x=\"2\" y=\"12\" height=\"16\" width=\"50\")\n"
            "column(band=detail id=2 name=b tabsequence=20 x=\"56\" y=\"12\" height=\"16\" width=\"50\" "
            "checkbox.on=\"4\" checkbox.off=\"5\")\n");
        GoTo(running, 1, 1);
        MouseClick(running.control, 80, press.y);
        EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 2);
        EXPECT_EQ(running.send(ZVEM_CURRENT_COLUMN), press.column) << press.style << " at " << press.y;
        EXPECT_EQ(running.text(2, 2), "4") << "nobody clicked the box";
    }
}

TEST(Editing, WhoClicksAValueThatTakesNoTextChangesNoOther) {
    constexpr int kPlaces[] = {80, 140};  // of a protected column and a computed field
    for (const int x : kPlaces) {
        const Running running(
            "release 9;\nzevoform(units=1) detail(height=20)\n"
            "table(column=(type=long name=a) column=(type=long name=b) column=(type=long name=c))\n"
            "data(1,2,3,4,5,6,)\n"
            "column(band=detail id=1 name=a tabsequence=10 x=\"2\" y=\"2\" height=\"16\" width=\"50\")\n"
            "column(band=detail id=2 name=b tabsequence=0 x=\"60\" y=\"2\" height=\"16\" width=\"50\")\n"
            "compute(band=detail name=d expression=\"a + b\" x=\"120\" y=\"2\" height=\"16\" width=\"50\")\n"
            "column(band=detail id=1 name=hidden visible=0 x=\"120\" y=\"2\" height=\"16\" width=\"50\")\n"
            "column(band=detail id=2 name=closed x=\"130\" y=\"2\" height=\"16\" width=\"0\")\n"
            "column(band=detail id=3 name=c tabsequence=30 x=\"180\" y=\"2\" height=\"16\" width=\"50\")\n");
        GoTo(running, 2, 1);
        TypeText("8");
        MouseClick(running.control, x, 30);
        EXPECT_EQ(running.text(2, 1), "8");
        TypeText("7");
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(2, 1), "8") << "at " << x;
        KeyPress(VK_TAB);
        TypeText("9");
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(2, 3), "9") << "at " << x;
        MouseClick(running.control, x, 10);
        EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 1);
        MouseClick(running.control, 20, 10);
        TypeText("5");
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(1, 1), "5");
    }
}

// Two columns, with what else stands in the row before or behind them.
std::string RowWith(const std::string& behind, const std::string& before, const char* style = "0") {
    return "release 9;\nzevoform(units=1 processing=" + std::string(style) +
           ") detail(height=40)\ntable(column=(type=long name=a) column=(type=long name=b))\n"
           "data(1,2,3,4,5,6,)\n" +
           behind +
           "column(band=detail id=1 name=a tabsequence=10 x=\"2\" y=\"12\" height=\"16\" width=\"50\")\n"
           "column(band=detail id=2 name=b tabsequence=20 x=\"80\" y=\"12\" height=\"16\" width=\"50\")\n" +
           before;
}

TEST(Editing, PeopleClickWhatTheySeeWhateverStandsAroundIt) {
    const std::string place = " x=\"0\" y=\"0\" height=\"40\" width=\"300\"";
    const std::string strip = "compute(band=detail name=strip expression=\"getRow()\"" + place + ")\n";
    const std::string closed =
        "column(band=detail id=1 name=closed tabsequence=30 x=\"56\" y=\"12\" height=\"16\" width=\"0\")\n";
    struct Press {
        std::string object;
        int x;
        int column;
    };
    const Press presses[] = {
        {RowWith("", "rectangle(band=detail brush.hatch=\"7\"" + place + ")\n"), 100, 2},
        {RowWith("", "groupbox(band=detail text=\"Box\"" + place + ")\n"), 100, 2},
        {RowWith("", "rectangle(band=detail brush.hatch=\"6\"" + place + ")\n"), 100, 1},
        {RowWith(strip, ""), 100, 2},
        {RowWith(strip, ""), 200, 1},  // the white beside the cells
        {RowWith("", closed, "1"), 70, 2},
    };
    for (const Press& press : presses) {
        const Running running(press.object);
        GoTo(running, 1, 1);
        MouseClick(running.control, press.x, 60);
        TypeText("7");
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_NE(running.text(2, press.column).find('7'), std::string::npos) << press.object;
    }
}

TEST(Editing, TheWhiteOfAGridBelongsToItsCellsAlsoOnAStrip) {
    const Running running(
        RowWith("compute(band=detail name=strip expression=\"''\" x=\"0\" y=\"0\" "
                "height=\"40\" width=\"300\")\n",
                "", "1"));
    GoTo(running, 1, 2);
    MouseClick(running.control, 20, 45);  // above the first one of the second row
    TypeText("7");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_NE(running.text(2, 1).find('7'), std::string::npos);
}

TEST(Editing, WhoIsRefusedStaysInTheCellThoughHeClickedAValueBesideIt) {
    const Running running(RowWith("",
                                  "compute(band=detail name=sum expression=\"a + b\" x=\"160\" y=\"12\" "
                                  "height=\"16\" width=\"50\")\n"));
    const MessageBoxAnswers boxes;
    GoTo(running, 1, 1);
    TypeText("x");
    MouseClick(running.control, 180, 20);
    EXPECT_EQ(boxes.shown().size(), 1);
    KeyPress(VK_BACK);
    TypeText("8");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 1), "8");
}

// He may have to correct there what he only sees now.
TEST(Editing, RowsThatComeToWhoeverWaitsAreTypedInto) {
    const Running running("employee_list");  // its first column is only to be read
    SetFocus(running.control);
    running.retrieve();
    TypeText("Meier");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 2), "Meier");
}

TEST(Editing, BackFromARequiredFieldIsFreeAndSavingAsksForIt) {
    const Running running("order_entry");
    running.retrieve();
    constexpr int kNumber = 1, kCustomer = 2, kDate = 3;
    const long row = running.send(ZVEM_INSERT_ROW);
    const MessageBoxAnswers told;
    GoTo(running, row, kNumber);
    TypeText("900");
    KeyPress(VK_TAB);
    KeyPress(VK_TAB, MK_SHIFT);
    EXPECT_EQ(running.send(ZVEM_CURRENT_COLUMN), kNumber);
    KeyPress(VK_TAB);
    EXPECT_TRUE(told.shown().empty());
    KeyPress(VK_TAB);
    EXPECT_EQ(running.send(ZVEM_CURRENT_COLUMN), kCustomer) << "going on needs a value";
    EXPECT_EQ(told.shown().size(), 1u);
    TypeText("1");
    GoTo(running, 1, kNumber);

    EXPECT_LT(running.send(ZVEM_UPDATE), 0);
    EXPECT_EQ(zveLastMessage(running.control), "Row " + std::to_string(row) + ": Date must have a value.");
    EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), row);
    EXPECT_EQ(running.send(ZVEM_CURRENT_COLUMN), kDate);
}

TEST(Editing, PagesWaitForATextThatIsToBeMended) {
    const Running running("order_entry");
    running.retrieve();
    GoTo(running, 1, 2);
    TypeText("x");
    const MessageBoxAnswers told([&](const ShownMessageBox&) {
        EXPECT_EQ(zveDescribe(running.control, "zevoform.print.preview"), "no") << "behind the message";
        return IDOK;
    });
    zveModify(running.control, "zevoform.print.preview=yes");
    EXPECT_EQ(told.shown().size(), 1u);
    EXPECT_EQ(zveDescribe(running.control, "zevoform.print.preview"), "no");
    EXPECT_EQ(zveGetEditText(running.control), "x");
}

TEST(Editing, TabLeadsThroughTheCellsAndOut) {
    const Running running("employee_card");
    running.retrieve({std::int64_t{3}});
    std::vector<int> columns;
    bool isOut = false;
    Running::heard = [&](int code) { isOut |= code == ZVEN_TAB_OUT; };
    SetFocus(running.control);
    while (!isOut && columns.size() < 20) {
        columns.push_back(static_cast<int>(running.send(ZVEM_CURRENT_COLUMN)));
        KeyPress(VK_TAB);
    }
    EXPECT_EQ(columns, (std::vector<int>{2, 3, 4, 5, 6, 7, 9}));  // the number is protected
}

TEST(Editing, TabPassesOverColumnsThatAreNoStops) {
    const Running running(
        "release 9;\nzevoform(units=1) detail(height=20)\n"
        "table(column=(type=long name=id) column=(type=long name=a) column=(type=long name=b))\n"
        "data(1,2,3,4,5,6,)\n"
        "column(band=detail id=1 name=id tabsequence=32766 x=\"0\" y=\"2\" height=\"16\" width=\"50\")\n"
        "column(band=detail id=2 name=a tabsequence=10 x=\"60\" y=\"2\" height=\"16\" width=\"50\")\n"
        "column(band=detail id=3 name=c tabsequence=32766 x=\"180\" y=\"2\" height=\"16\" width=\"50\")\n"
        "column(band=detail id=3 name=b tabsequence=20 x=\"120\" y=\"2\" height=\"16\" width=\"50\")\n");
    using Cell = std::pair<long, long>;
    const auto current = [&] {
        return Cell(running.send(ZVEM_CURRENT_ROW), running.send(ZVEM_CURRENT_COLUMN));
    };
    bool isOut = false;
    Running::heard = [&](int code) { isOut |= code == ZVEN_TAB_OUT; };
    SetFocus(running.control);
    std::vector<Cell> cells;
    for (; !isOut && cells.size() < 9; KeyPress(VK_TAB)) cells.push_back(current());
    EXPECT_EQ(cells, (std::vector<Cell>{{1, 2}, {1, 3}, {2, 2}, {2, 3}}));
    GoTo(running, 2, 1);
    KeyPress(VK_TAB);
    EXPECT_EQ(current(), Cell(2, 2)) << "beside the one that was clicked";
    GoTo(running, 2, 1);
    KeyPress(VK_TAB, MK_SHIFT);
    EXPECT_EQ(current(), Cell(1, 3));
}

TEST(Editing, AColumnIsTypedIntoWhereItIsNoPicture) {
    const Running running(
        "release 9;\nzevoform(units=1) detail(height=20)\n"
        "table(column=(type=char(40) name=photo))\ndata(\"a.png\",\"b.png\",)\n"
        "column(band=detail id=1 name=photo bitmapname=yes tabsequence=10 x=\"0\" y=\"2\" height=\"16\" "
        "width=\"50\")\n"
        "column(band=detail id=1 name=path tabsequence=20 x=\"60\" y=\"2\" height=\"16\" width=\"90\")\n");
    MouseClick(running.control, 80, 10);
    KeyPress('A', MK_CONTROL);
    TypeText("c.png");
    KeyPress(VK_TAB);
    EXPECT_EQ(running.text(1, 1), "c.png");
    EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 2);
}

TEST(Editing, EachStyleHasItsEditor) {
    const Running running("employee_card");
    running.retrieve({std::int64_t{3}});
    for (int column : {2, 5, 6, 7, 9}) {
        GoTo(running, 1, column);
        SavePicture(running, "card_" + std::to_string(column));
    }
    GoTo(running, 1, 4);
    EXPECT_EQ(running.text(1, 4), "A");
    KeyPress(VK_SPACE);
    EXPECT_EQ(running.text(1, 4), "T");
    GoTo(running, 1, 3);
    SavePicture(running, "card_3");
    GoTo(running, 1, 5);
    KeyPress(VK_F4);
    SavePicture(running, "card_list");
    KeyPress(VK_DOWN);
    KeyPress(VK_RETURN);
    SavePicture(running, "card_picked");
    EXPECT_EQ(running.send(ZVEM_MODIFIED_COUNT), 1);
}

TEST(Editing, TheCurrentCellIsInSight) {
    const Running running(kSmall, {200, 150});
    running.send(ZVEM_INSERT_ROW);
    SetFocus(running.control);
    for (const int column : {2, 3, 1}) {
        if (column == 1)
            GoTo(running, 1, 1);
        else
            KeyPress(VK_TAB);
        ASSERT_EQ(running.send(ZVEM_CURRENT_COLUMN), column);
        PumpMessages();
        RECT field, room;
        GetWindowRect(reinterpret_cast<HWND>(running.send(ZVEM_EDITOR)), &field);
        GetWindowRect(running.control, &room);
        EXPECT_GE(field.left, room.left);
        EXPECT_LE(field.right, room.right);
        EXPECT_GT(field.right - field.left, 60) << "column " << column;
    }
}

TEST(Editing, TheFieldGoesWhereRowsHaveNoRoom) {
    const Running running("employee_list", {600, 300});
    running.retrieve();
    GoTo(running, 1, 2);
    PumpMessages();
    zveModify(running.control, "zevoform.zoom=400");
    SendMessage(running.control, WM_VSCROLL, SB_TOP, 0);  // the header fills the window
    PumpMessages();
    RECT field, room, shared;
    GetWindowRect(reinterpret_cast<HWND>(running.send(ZVEM_EDITOR)), &field);
    GetWindowRect(running.control, &room);
    EXPECT_FALSE(IntersectRect(&shared, field, room));
}

TEST(Editing, TheRuleOfAColumnSpeaksOfTheNewValue) {
    const Running running(kSmall);
    running.send(ZVEM_INSERT_ROW);
    GoTo(running, 1, 1);
    TypeText("ab");
    {
        const MessageBoxAnswers boxes;
        EXPECT_LT(running.send(ZVEM_ACCEPT_EDIT), 0);
        ASSERT_EQ(boxes.shown().size(), 1u);
        EXPECT_EQ(boxes.shown()[0].text, "Three letters, not AB");
    }
    KeyPress(VK_END);
    TypeText("c");
    KeyPress(VK_TAB);
    EXPECT_EQ(running.text(1, 1), "ABC");
    EXPECT_EQ(running.send(ZVEM_CURRENT_COLUMN), 2);
}

TEST(Editing, AListFiltersAsOneTypesAndTakesNothingElse) {
    const Running running(kSmall);
    running.send(ZVEM_INSERT_ROW);
    GoTo(running, 1, 2);
    TypeText("gre");
    KeyPress(VK_TAB);
    EXPECT_EQ(running.text(1, 2), "G") << "a beginning is nearer";
    GoTo(running, 1, 2);
    KeyPress('A', MK_CONTROL);
    TypeText("gre");
    KeyPress(VK_DOWN);
    KeyPress(VK_RETURN);
    EXPECT_EQ(running.text(1, 2), "D");
    Running::heard = [&](int code) {
        if (code == ZVEN_OWN_DIALOG) zveSetActionCode(running.control, 1);
    };
    KeyPress('A', MK_CONTROL);
    TypeText("blue");
    EXPECT_LT(running.send(ZVEM_ACCEPT_EDIT), 0);
    KeyPress(VK_ESCAPE);
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);

    zveClearValues(running.control, 2);
    zveSetValue(running.control, 2, 1, "Blue/Grey\tB");
    EXPECT_EQ(zveDescribe(running.control, "kind.values"), "Blue//Grey\tB/");
    KeyPress('A', MK_CONTROL);
    TypeText("blue");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 2), "B");
}

TEST(Editing, AListMarksTheValueAmongEqualTextsAndFindsAnyLetter) {
    std::string source = kSmall;
    const std::string_view list = "Red	R/Green	G/";
    source.replace(source.find(list), list.size(), "Aaa	R/Aaa	G/Österreich AG	O/");
    const Running running(source);
    const long row = running.send(ZVEM_INSERT_ROW);
    zveSetItemString(running.control, row, 2, "G");
    GoTo(running, row, 2);
    KeyPress(VK_F4);
    KeyPress(VK_RETURN);
    EXPECT_EQ(running.text(row, 2), "G");
    KeyPress('A', MK_CONTROL);
    TypeText("öst");
    KeyPress(VK_RETURN);
    EXPECT_EQ(running.text(row, 2), "O");
}

TEST(Editing, AWholeCodeIsMeantBeforeNamesThatHaveItWithin) {
    const std::string before =
        "release 9;\nzevoform(units=1) detail(height=20)\n"
        "table(column=(type=char(2) name=country values=\"United States\tUS/Sweden\tSE/"
        "Austria\tAT/Denmark\tDK/Germany\tDE/New Sealand\tNZ/minute\tm/Month\tM/\"))\n"
        "column(band=detail id=1 name=country tabsequence=10 x=\"0\" y=\"0\" "
        "height=\"16\" width=\"100\" ";
    for (const char* style : {"ddlb.required=yes", "ddlb.allowedit=yes"}) {
        const Running running(before + style + ")\ndata(\"\")");
        for (const auto& [typed, code] :
             {std::pair("AT", "AT"), {"DE", "DE"}, {"SE", "SE"}, {"M", "M"}, {"m", "m"}, {"AU", "AT"}}) {
            SCOPED_TRACE(std::string(style) + ": " + typed);
            GoTo(running, 1, 1);
            KeyPress('A', MK_CONTROL);
            TypeText(typed);
            if (std::string_view(typed) == "AU" && std::string_view(style).starts_with("ddlb.a"))
                KeyPress(VK_DOWN), KeyPress(VK_UP);
            EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
            EXPECT_EQ(running.text(1, 1), code);
        }
    }
}

// Who sees an entry marked goes on without another look.
TEST(Editing, AListMarksWhatTheCellTakes) {
    const auto object = [](const char* style, const char* value) {
        return std::string(
                   "release 9;\nzevoform(units=1) detail(height=20)\ntable(column=(type=char(20) name=code "
                   "values=\"Disco\t00024/Scone\t00136/Roll\t7/Roll\t8/\"))\n"
                   "column(band=detail id=1 name=code tabsequence=10 x=\"0\" y=\"0\" height=\"16\" "
                   "width=\"100\" ddlb.allowedit=") +
               style + ")\ndata(\"" + value + "\")";
    };
    const struct {
        const char *allowsOthers, *before, *typed, *marked, *value;
    } cases[] = {{"yes", "", "Sco", "", "Sco"},          {"yes", "Sco", "Sco", "", "Sco"},
                 {"yes", "", "scone", "Scone", "00136"}, {"yes", "", "00136", "Scone", "00136"},
                 {"no", "", "Sco", "Scone", "00136"},    {"no", "Sco", "Sco", "Scone", "00136"},
                 {"no", "8", "Roll", "Roll", "8"},       {"yes", "8", "Roll", "Roll", "8"}};
    for (const auto& [allowsOthers, before, typed, marked, value] : cases) {
        SCOPED_TRACE(std::string(typed) + " over " + before + ", others: " + allowsOthers);
        const Running running(object(allowsOthers, before));
        GoTo(running, 1, 1);
        TypeText(typed);
        EXPECT_EQ(MarkedInList(running.control), marked);
        KeyPress(VK_TAB);
        EXPECT_EQ(running.text(1, 1), value);
    }
    const Running running(object("yes", ""));
    GoTo(running, 1, 1);
    TypeText("sco");
    KeyPress(VK_DOWN);
    KeyPress(VK_TAB);
    EXPECT_EQ(running.text(1, 1), "00136") << "the one that begins so comes first";
}

TEST(Editing, HalfANameMeansTheFirstOneInTheList) {
    for (const auto& [style, seven] : {std::pair("required=yes", "9"), {"allowedit=yes", "7"}}) {
        SCOPED_TRACE(style);
        const Running running(
            "release 9;\nzevoform(units=1) detail(height=20)\ntable(column=(type=long name=customer "
            "values=\"Anna Berg\t3/Olga Petersen\t7/Olga Nowak\t8/7 Dwarfs\t9/\"))\n"
            "column(band=detail id=1 name=customer tabsequence=10 x=\"0\" y=\"0\" height=\"16\" "
            "width=\"100\" "
            "ddlb." +
            std::string(style) + ")\ndata(null )");
        const MessageBoxAnswers told;
        for (const auto& [typed, customer] : {std::pair("Olga", "7"), {"anna b", "3"}, {"7", seven}}) {
            GoTo(running, 1, 1);
            KeyPress('A', MK_CONTROL);
            TypeText(typed);
            EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
            EXPECT_EQ(running.text(1, 1), customer);
        }
    }
}

TEST(Editing, EnterBreaksTheLineOfALongFieldWithCtrlToo) {
    const Running running(
        "release 9;\nzevoform(units=1) detail(height=50)\ntable(column=(type=char(50) name=note))\n"
        "column(band=detail id=1 name=note tabsequence=10 x=\"0\" y=\"0\" height=\"48\" width=\"100\")\n"
        "data(\"one\",\"two\")");
    for (const long row : {1, 2}) {
        GoTo(running, row, 1);
        KeyPress(VK_END);
        KeyPress(VK_RETURN, MK_CONTROL);
        TypeText("more");
        running.send(ZVEM_ACCEPT_EDIT);
        EXPECT_EQ(running.text(row, 1), row == 1 ? "one\nmore" : "two\nmore");
    }
}

TEST(Editing, AListTakesNoEntryThatNobodyMeant) {
    const Running running(
        "release 9;\nzevoform(units=1) detail(height=20)\ntable(column=(type=long name=customer "
        "values=\"Anna Berg\t3/Olga Petersen\t7/\"))\n"
        "column(band=detail id=1 name=customer tabsequence=10 x=\"0\" y=\"0\" height=\"16\" width=\"100\" "
        "ddlb.required=yes ddlb.allowedit=yes)\ndata(7 )");
    const MessageBoxAnswers told;
    GoTo(running, 1, 1);
    for (const char* typed : {"", "e"}) {
        SCOPED_TRACE(typed);
        KeyPress('A', MK_CONTROL);
        KeyPress(VK_DELETE);
        TypeText(typed);
        KeyPress(VK_RETURN);
        EXPECT_EQ(running.text(1, 1), "7");
    }
    EXPECT_EQ(told.shown().size(), 2u);

    TypeText("Anna");
    SetFocus(running.parent());  // as for a dialog
    SetFocus(running.control);
    TypeText(" ");
    EXPECT_EQ(zveGetEditText(running.control), "Anna ");
}

TEST(Editing, HalfAWordMeansItsEntryHoweverOneGoesOn) {
    const auto openOrClose = [] { KeyPress(VK_F4); };
    const struct {
        const char* name;
        std::function<void(const Running& running)> act;
        const char* value;
    } cases[] = {
        {"a click elsewhere",
         [](const Running& running) { TypeText("re"), MouseClick(running.control, 20, 30); }, "R"},
        {"the list closed", [&](const Running&) { TypeText("re"), openOrClose(); }, "R"},
        {"the list closed and opened", [&](const Running&) { TypeText("re"), openOrClose(), openOrClose(); },
         "R"},
        {"after another entry",
         [&](const Running&) { openOrClose(), KeyPress(VK_DOWN), KeyPress(VK_DOWN), TypeText("re"); }, "R"},
        {"the first one below a word that means none",
         [&](const Running&) { TypeText("x"), openOrClose(), KeyPress(VK_DOWN); }, "R"},
        {"a word that means none", [&](const Running&) { TypeText("x"), openOrClose(); }, "G"},
        {"a look at another window, and on",
         [](const Running& running) {
             TypeText("dark"), SetFocus(running.parent()), SetFocus(running.control), TypeText(" green");
         },
         "D"},
    };
    for (const auto& [name, act, value] : cases) {
        SCOPED_TRACE(name);
        const Running running(kSmall);
        running.send(ZVEM_INSERT_ROW);
        zveSetItemString(running.control, 1, 2, "G");
        const MessageBoxAnswers told;
        GoTo(running, 1, 2);
        act(running);
        running.send(ZVEM_ACCEPT_EDIT);
        EXPECT_EQ(running.text(1, 2), value);
        EXPECT_EQ(told.shown().size(), *value == 'G' ? 1u : 0u);
    }
}

// Also blanks that don't break, and the ends of lines that are no paragraphs.
TEST(Editing, ALongTextChangesOnlyWhereOneTypes) {
    std::string source = kSmall;
    const std::string_view column = "height=\"16\" width=\"100\" resizeable=1 moveable=1 edit.case=upper";
    source.replace(source.find(column), column.size(), "height=\"60\" width=\"100\"");
    source.replace(source.find("detail(height=20"), 16, "detail(height=64");
    source.replace(source.find("validation=\"len(code) = 3\""), 26, "");
    const Running running(source);
    const long row = running.send(ZVEM_INSERT_ROW);
    const std::string text = "a\u00a0b\u2028c\r\nd";
    zveSetItemString(running.control, row, 1, text.c_str());
    GoTo(running, row, 1);
    KeyPress(VK_END, MK_CONTROL);
    TypeText("!");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(row, 1), text + '!');
}

TEST(Editing, BringsItsCellIntoSightForWhoeverComesToType) {
    const Running running("order_entry");
    running.retrieve();
    zveSetCurrentCell(running.control, 1, 2);
    SendMessage(running.control, WM_VSCROLL, SB_BOTTOM, 0);
    SetFocus(running.control);
    KeyPress('A', MK_CONTROL);
    TypeText("17");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 2), "17");
}

TEST(Editing, ShowsTheRowThatAKeyChangesOrDeletes) {
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=char(1) name=a))\r\n"
        "column(band=detail id=1 name=a tabsequence=10 x=\"10\" y=\"2\" width=\"100\" height=\"16\" "
        "checkbox.text=\"\" checkbox.on=\"Y\" checkbox.off=\"N\")\r\n",
        {400, 160});
    for (int row = 0; row < 40; ++row) running.send(ZVEM_INSERT_ROW);
    GoTo(running, 2, 1);
    const auto scrollAway = [&] {
        SendMessage(running.control, WM_VSCROLL, SB_BOTTOM, 0);
        EXPECT_GT(NumberOf(running, "zevoform.firstrowonpage"), 2);
    };
    scrollAway();
    KeyPress(VK_SPACE);
    EXPECT_EQ(running.text(2, 1), "Y");
    EXPECT_LE(NumberOf(running, "zevoform.firstrowonpage"), 2);
    scrollAway();
    EXPECT_EQ(running.send(ZVEM_DELETE_ROW), 1);
    EXPECT_EQ(running.text(2, 1), "");
    EXPECT_LE(NumberOf(running, "zevoform.firstrowonpage"), 2);
}

TEST(Editing, ReportsStayWhereTheyWereScrolledWhenTheyGetTheFocus) {
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=long name=a))\r\n"
        "column(band=detail id=1 name=a tabsequence=0 x=\"10\" y=\"2\" width=\"100\" height=\"16\")\r\n",
        {400, 160});
    for (int row = 0; row < 40; ++row) running.send(ZVEM_INSERT_ROW);
    SetFocus(nullptr);
    SendMessage(running.control, WM_VSCROLL, SB_BOTTOM, 0);
    const int first = NumberOf(running, "zevoform.firstrowonpage");
    ASSERT_GT(first, 1);
    SetFocus(running.control);
    EXPECT_EQ(NumberOf(running, "zevoform.firstrowonpage"), first);
}

TEST(Editing, APageOfATallFormIsARecord) {
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=300)\r\ntable(column=(type=long name=a))\r\n"
        "column(band=detail id=1 name=a tabsequence=10 x=\"10\" y=\"2\" width=\"100\" height=\"16\")\r\n"
        "data(1,2,3,4,)\r\n",
        {400, 160});
    GoTo(running, 1, 1);
    for (const long row : {2, 3, 4, 4}) {
        KeyPress(VK_NEXT);
        EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), row);
        EXPECT_EQ(NumberOf(running, "zevoform.firstrowonpage"), row);
    }
    KeyPress(VK_PRIOR);
    EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 3);
}

// Rows with reports may be far higher than the window.
TEST(Editing, PagesOfReportsWithinAnotherAreReadOneAfterTheOther) {
    constexpr int kEnd = 10000, kArrow = 60;  // of the scroll bar: its place, and pixels
    constexpr const char* kComposite =
        "release 9;\r\nzevoform(units=1 processing=5)\r\ndetail(height=60 height.autosize=yes)\r\n"
        "table(unbound=yes)\r\nreport(band=detail dataobject=department_staff name=zv_1 x=\"0\" y=\"0\" "
        "width=\"600\" height=\"40\" height.autosize=yes)\r\n";
    for (const char* object : {"department_staff", kComposite})
        for (const int height : {200, 450}) {
            const Running running(object, {700, height});
            running.retrieve();
            SetFocus(running.control);
            const auto place = [&] { return GetScrollPos(running.control, SB_VERT); };
            int first = 0, last = 0;
            GetScrollRange(running.control, SB_VERT, &first, &last);
            EXPECT_LT(first, last) << "nobody would see that there is more";
            KeyPress(VK_END);
            EXPECT_EQ(place(), kEnd);
            KeyPress(VK_HOME);
            EXPECT_EQ(place(), 0);
            SendMessage(running.control, WM_VSCROLL, SB_LINEDOWN, 0);
            const int shown = place() * height / kArrow;
            KeyPress(VK_HOME);
            for (const auto& [key, last] : {std::pair(VK_NEXT, kEnd), {VK_PRIOR, 0}})
                for (int before = place(), pages = 0; before != last && pages < 100; ++pages) {
                    KeyPress(key);
                    EXPECT_LT(std::abs(place() - before), shown) << "what was between them was never seen";
                    ASSERT_NE(place(), before);
                    before = place();
                    const long row = running.send(ZVEM_CURRENT_ROW);
                    EXPECT_GE(row, NumberOf(running, "zevoform.firstrowonpage"));
                    EXPECT_LE(row, NumberOf(running, "zevoform.lastrowonpage"));
                }
        }
}

TEST(Editing, GoesOnWhereItWasAfterThePagesWereShown) {
    const Running running("order_entry");
    running.retrieve();
    GoTo(running, 1, 2);
    SendMessage(running.control, WM_VSCROLL, SB_PAGEDOWN, 0);
    const std::string first = zveDescribe(running.control, "zevoform.firstrowonpage");
    zveModify(running.control, "zevoform.print.preview=yes");
    SendMessage(running.control, WM_VSCROLL, SB_BOTTOM, 0);
    zveModify(running.control, "zevoform.print.preview=no");
    EXPECT_NE(first, "1");
    EXPECT_EQ(zveDescribe(running.control, "zevoform.firstrowonpage"), first);
    KeyPress('A', MK_CONTROL);
    TypeText("17");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(running.send(ZVEM_CURRENT_ROW), 2), "17");
}

TEST(Editing, ANewRowBeginsWithItsInitialValuesAndAListInItsOrder) {
    const Running running("employee_list");
    running.retrieve();
    const long added = running.send(ZVEM_INSERT_ROW, 0);
    EXPECT_EQ(running.text(added, 3), "A");
    EXPECT_EQ(zveDescribe(running.control, "evaluate('hire_date = today()', " + std::to_string(added) + ")"),
              "1");
    const auto list = reinterpret_cast<HWND>(zveSendMessage(running.control, ZVEM_CHILD, 4, 0));
    std::string first;
    zveGetItemString(list, 1, zveFindColumnRef(list, "dept_name"), &first);
    EXPECT_EQ(first, "Engineering");
}

TEST(Editing, WhoeverTakesAClickForADragKeepsTheCellAsItIs) {
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=char(1) name=a))\r\n"
        "column(band=detail id=1 name=a tabsequence=10 x=\"10\" y=\"2\" width=\"100\" height=\"16\" "
        "checkbox.on=\"A\" checkbox.off=\"D\")\r\ndata(\"D\",\"D\",)\r\n");
    MouseClick(running.control, 18, 10);
    EXPECT_EQ(running.text(1, 1), "A");
    Running::heard = [&](int code) {
        if (code == ZVEN_CLICK) zveSetActionCode(running.control, 1);
    };
    MouseClick(running.control, 18, 30);
    EXPECT_EQ(running.text(2, 1), "D");
    EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 2);
    EXPECT_EQ(running.send(ZVEM_CLICKED_ROW), 2);
    EXPECT_EQ(running.send(ZVEM_CLICKED_COLUMN), 1);
}

TEST(Editing, ABoxWhoseStatesHaveNoValuesKeepsTheCell) {
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=long name=a))\r\n"
        "column(band=detail id=1 name=a tabsequence=10 x=\"10\" y=\"2\" width=\"100\" height=\"16\" "
        "checkbox.text=\"\" checkbox.on=\"\" checkbox.off=\"\")\r\ndata(1,)\r\n");
    MouseClick(running.control, 18, 10);
    EXPECT_EQ(running.text(1, 1), "1");
}

// The list opens by a click on the text, which is then as good as chosen: a letter begins another one.
TEST(Editing, WhatIsTypedIntoAClickedListReplacesItsText) {
    const Running running(kSmall);
    running.send(ZVEM_INSERT_ROW, 0);
    zveSetItemString(running.control, 1, 2, "R");
    GoTo(running, 1, 2);
    const HWND field = reinterpret_cast<HWND>(running.send(ZVEM_EDITOR));
    MouseClick(field, 40, 5);
    TypeText("Gr");
    EXPECT_EQ(zveGetEditText(running.control), "Gr");
}

TEST(Editing, AnAmountHasTheDecimalsOfItsColumn) {
    const Running running("employee_card");
    running.retrieve({std::int64_t{3}});
    const int salary = zveFindColumnRef(running.control, "salary");
    GoTo(running, 1, salary);
    KeyPress('A', MK_CONTROL);
    TypeText("1234.5600");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, salary), "1234.56");
    const MessageBoxAnswers told({IDOK});
    KeyPress('A', MK_CONTROL);
    TypeText("1234.565");
    EXPECT_LT(running.send(ZVEM_ACCEPT_EDIT), 0);
    ASSERT_EQ(told.shown().size(), 1u);
    EXPECT_EQ(told.shown()[0].text, "\"1234.565\" can't be a value of Salary, which has at most 2 decimals.");
    EXPECT_EQ(running.text(1, salary), "1234.56");
}

TEST(Editing, ANumberIsKeptAsItWasTypedOrRefused) {
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
        "table(column=(type=long name=a)column=(type=decimal(10) name=b)column=(type=decimal(0) name=c))\r\n"
        "column(band=detail id=1 name=a tabsequence=10 x=\"10\" y=\"2\" height=\"16\" width=\"300\")"
        "column(band=detail id=2 name=b tabsequence=20 x=\"320\" y=\"2\" height=\"16\" width=\"300\")"
        "column(band=detail id=3 name=c tabsequence=30 x=\"630\" y=\"2\" height=\"16\" width=\"200\")\r\n");
    running.send(ZVEM_INSERT_ROW);
    struct {
        int column;
        const char* typed;
        const char* kept;  // null: refused
    } const cases[] = {
        {1, "9223372036854775807", "9223372036854775807"},
        {1, "99999999999999999999", nullptr},
        {1, "2.5", nullptr},
        {1, "2.0", "2"},
        {2, "1234567890123456789012345678.0123456789", "1234567890123456789012345678.0123456789"},
        {2, "0.12345678905", nullptr},
        {3, "18446744073709551615", "18446744073709551615"},
        {3, "2.5", nullptr},
        {2, "1234567890123456789012345678901234567890", nullptr},
    };
    for (const auto& [column, typed, kept] : cases) {
        SCOPED_TRACE(typed);
        const MessageBoxAnswers told({IDOK});
        GoTo(running, 1, column);
        KeyPress('A', MK_CONTROL);
        TypeText(typed);
        const std::string before = running.text(1, column);
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT) < 0, !kept);
        EXPECT_EQ(running.text(1, column), kept ? kept : before);
        if (!kept) KeyPress(VK_ESCAPE);
    }
}

TEST(Editing, AMaskSaysForWhichNumbersItHasRoom) {
    const Running running(
        "release 9;\r\nzevoform(units=1) detail(height=20) table(column=(type=decimal(2) name=price))\r\n"
        "column(band=detail id=1 name=price tabsequence=10 x=\"10\" y=\"2\" height=\"16\" width=\"100\" "
        "editmask.mask=\"##0.00\")data(\"1.50\")");
    const MessageBoxAnswers told;
    GoTo(running, 1, 1);
    TypeText("1234.5");
    EXPECT_LT(running.send(ZVEM_ACCEPT_EDIT), 0);
    ASSERT_EQ(told.shown().size(), 1u);
    EXPECT_EQ(told.shown()[0].text, "\"1234.5\" can't be a value of price, which has room for ##0.00.");
    EXPECT_EQ(running.text(1, 1), "1.50");
}

// Objects may come without the mask, or with one that nobody could type into.
TEST(Editing, WithoutAUsableMaskACellTakesEachValueAndNothingElse) {
    struct Case {
        const char *type, *mask, *typed, *kept;  // null: refused
    };
    const Case cases[] = {
        {"decimal(2)", "", "1,250", "1250"},          {"decimal(2)", "[general]", "1,250,000.5", "1250000.5"},
        {"decimal(2)", "[general]", "much", nullptr}, {"long", "", "12.5", nullptr},
        {"date", "", "12/31/2024", "2024-12-31"},     {"date", "dddd", "31.12.2024", "2024-12-31"},
        {"date", "", "31.02.2024", nullptr},          {"time", "", "8:15", "08:15:00"},
        {"char(9)", "None", "1,250", "1,250"}};
    for (const auto& [type, mask, typed, kept] : cases) {
        SCOPED_TRACE(std::string(type) + " " + typed);
        const Running running(
            "release 9;\r\nzevoform(units=1) detail(height=20) table(column=(type=" + std::string(type) +
            " name=it))\r\ncolumn(band=detail id=1 name=it tabsequence=10 x=\"10\" y=\"2\" "
            "height=\"16\" width=\"100\" editmask.focusrectangle=no editmask.mask=\"" +
            mask + "\")");
        const MessageBoxAnswers told;
        running.send(ZVEM_INSERT_ROW);
        GoTo(running, 1, 1);
        TypeText(typed);
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT) < 0, !kept);
        EXPECT_EQ(running.text(1, 1), kept ? kept : "");
        EXPECT_EQ(told.shown().size(), kept ? 0u : 1u);
    }
}

TEST(Editing, AMaskedFieldTakesBackStepByStep) {
    const Running running(kSmall);
    running.send(ZVEM_INSERT_ROW);
    GoTo(running, 1, 3);
    TypeText("05062012");
    KeyPress(VK_UP);
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 3), "2013-06-05");
    KeyPress('Z', MK_CONTROL);
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 3), "2012-06-05");
    KeyPress('Y', MK_CONTROL);
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 3), "2013-06-05");

    KeyPress('A', MK_CONTROL);
    TypeText("07");
    KeyPress(VK_DOWN);
    EXPECT_EQ(zveGetEditText(running.control), "07.05.2013") << "the month, where the caret is";
    KeyPress(VK_ESCAPE);
    KeyPress('Z', MK_CONTROL);
    EXPECT_EQ(zveGetEditText(running.control), "05.06.2013") << "what was given up stays away";

    const MessageBoxAnswers boxes;
    KeyPress('A', MK_CONTROL);
    TypeText("05061999");
    EXPECT_LT(running.send(ZVEM_ACCEPT_EDIT), 0);
    ASSERT_EQ(boxes.shown().size(), 1u);
    EXPECT_TRUE(boxes.shown()[0].text.starts_with("Day must be at least ")) << boxes.shown()[0].text;
}

TEST(Editing, UndoInAMaskBringsTheValueBackThatWasTypedOver) {
    const Running running(
        "release 9;\nzevoform(units=1) detail(height=20)\ntable(column=(type=decimal(2) name=price))\n"
        "data(\"488.86\")\ncolumn(band=detail id=1 name=price tabsequence=10 x=\"2\" y=\"2\" height=\"16\" "
        "width=\"90\" editmask.mask=\"###,##0.00\")\n");
    GoTo(running, 1, 1);
    KeyPress('A', MK_CONTROL);
    TypeText("696.90");
    KeyPress('Z', MK_CONTROL);
    EXPECT_EQ(zveGetEditText(running.control), "488.86");
}

const std::string kShown = R"source(release 9;
zevoform(units=1 color=16777215 processing=0)
header(height=0 color="536870912")
detail(height=100 color="536870912")
table(column=(type=char(10) name=phone) column=(type=char(10) name=kind values="Dark green	D/Red	R/")
 column=(type=datetime name=at) column=(type=char(1) name=size values="Small	S/Large	L/"))
column(band=detail id=1 name=phone tabsequence=10 x="10" y="2" height="16" width="100" editmask.mask="(###) ###")
column(band=detail id=2 name=kind tabsequence=20 x="120" y="2" height="16" width="100" ddlb.limit=4 ddlb.allowedit=yes)
column(band=detail id=3 name=at tabsequence=30 x="230" y="2" height="16" width="100" format="dd/mm/yyyy hh:mm" edit.limit=0)
column(band=detail id=4 name=size tabsequence=40 x="10" y="30" height="40" width="100" radiobuttons.columns=1)
data("123456","D","2024-04-03 08:15:00","S","7","R","2024-04-03 08:15:37","L"))source";

// Whoever goes into a cell finds there what he saw, and can type it like that.
TEST(Editing, ACellIsReadAsItIsShown) {
    const Running running(kShown);
    const auto typed = [&](int row, int column) {
        GoTo(running, row, column);
        return zveGetEditText(running.control);
    };
    EXPECT_EQ(typed(1, 1), "(123) 456");
    EXPECT_EQ(typed(1, 3), "03/04/2024 08:15");
    EXPECT_EQ(typed(2, 3), "2024-04-03 08:15:37");
    KeyPress('A', MK_CONTROL);
    TypeText("5/6/2024 7:00");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(2, 3), "2024-06-05 07:00:00");
}

TEST(Editing, ATextIsStoredWithTheSignsOfItsMaskWhereOthersAre) {
    const std::string object =
        "release 9;\nzevoform(units=1) detail(height=20)\ntable(column=(type=char(12) name=sample))\n"
        "column(band=detail id=1 name=sample tabsequence=1 x=\"0\" y=\"0\" height=\"16\" width=\"190\" "
        "editmask.mask=\"!!-####\")\n";
    const std::pair<const char*, const char*> cases[] = {{"data(null,\"XY-0099\")", "XY-0100"},
                                                         {"data(null,\"XY0099\")", "XY0100"},
                                                         {"data(null,null)", "XY0100"}};
    for (const auto& [rows, stored] : cases) {
        const Running running(object + rows);
        for (const bool pastes : {false, true}) {
            for (const char* text : {"xy0100", "XY-0100"}) {
                GoTo(running, running.send(ZVEM_INSERT_ROW), 1);
                if (pastes) {
                    OpenClipboard(running.control);
                    EmptyClipboard();
                    SetClipboardData(CF_TEXT, text);
                    CloseClipboard();
                    KeyPress('V', MK_CONTROL);
                } else {
                    TypeText(text);
                }
                EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
                EXPECT_EQ(running.text(running.send(ZVEM_CURRENT_ROW), 1), stored) << text << ", " << rows;
            }
        }
    }
}

TEST(Editing, AnEntryOfAListMayBeLongerThanWhatOneMayType) {
    const Running running(kShown);
    GoTo(running, 2, 2);
    KeyPress('A', MK_CONTROL);
    TypeText("dar");
    KeyPress(VK_DOWN);
    EXPECT_EQ(zveGetEditText(running.control), "Dark green");
    KeyPress(VK_TAB);
    EXPECT_EQ(running.text(2, 2), "D");
}

TEST(Editing, ACodeIsAsGoodAsItsText) {
    const Running running(R"source(release 9;
zevoform(units=1) detail(height=20)
table(column=(type=char(1) name=kind values="Dark green	D/Red	R/"))
column(band=detail id=1 name=kind tabsequence=10 x="0" y="0" height="16" width="100" edit.codetable=yes edit.validatecode=yes)
data("D"))source");
    GoTo(running, 1, 1);
    KeyPress('A', MK_CONTROL);
    TypeText("R");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(zveGetEditText(running.control), "Red");
}

// Capitals count in no language.
TEST(Editing, ATextMeansItsCodeHoweverItsLettersAreWritten) {
    for (const char* style : {"edit.codetable=yes edit.validatecode=yes", "ddlb.allowedit=yes"}) {
        const Running running(std::string(R"source(release 9;
zevoform(units=1) detail(height=20)
table(column=(type=char(20) name=land values="Österreich	AT/İstanbul	IS/Işık	IK/"))
column(band=detail id=1 name=land tabsequence=10 x="0" y="0" height="16" width="100" )source") +
                              style + ")\ndata(\"AT\")");
        for (const auto& [typed, code] : std::map<std::string, std::string>{
                 {"österreich", "AT"}, {"istanbul", "IS"}, {"ışık", "IK"}, {"IŞIK", "IK"}}) {
            GoTo(running, 1, 1);
            KeyPress('A', MK_CONTROL);
            TypeText(typed);
            EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
            EXPECT_EQ(running.text(1, 1), code) << typed << ' ' << style;
        }
    }
}

// Servers send a decimal with all its places.
TEST(Editing, CodesStandForNumbersHoweverExact) {
    const std::string before = R"source(release 9;
zevoform(units=1) detail(height=20)
table(column=(type=decimal(2) name=rate values="Full	19/Half	9.5/") column=(type=char(5) name=other))
column(band=detail id=1 name=rate tabsequence=10 x="0" y="0" height="16" width="100" )source",
                      behind =
                          ")\ncolumn(band=detail id=2 name=other tabsequence=20 x=\"110\" y=\"0\" "
                          "height=\"16\" width=\"50\")\ndata(19.00,\"\",9.50,\"\")";
    for (const char* style : {"ddlb.required=yes", "edit.codetable=yes edit.validatecode=yes",
                              "editmask.mask=\"##\" editmask.codetable=yes editmask.spin=yes"}) {
        SCOPED_TRACE(style);
        const Running running(before + style + behind);
        GoTo(running, 1, 1);
        EXPECT_EQ(zveGetEditText(running.control), "Full");
        KeyPress('A', MK_CONTROL);
        KeyPress('C', MK_CONTROL);
        GoTo(running, 2, 1);
        EXPECT_EQ(zveGetEditText(running.control), "Half");
        KeyPress('A', MK_CONTROL);
        KeyPress('V', MK_CONTROL);
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(zveGetEditText(running.control), "Full");
        EXPECT_EQ(std::stod(running.text(2, 1)), 19);
    }
    const Running buttons(before + "radiobuttons.columns=2" + behind);
    GoTo(buttons, 2, 1);
    KeyPress(VK_LEFT);
    EXPECT_EQ(std::stod(buttons.text(2, 1)), 19) << "from the second button to the first";
}

TEST(Editing, ACopiedCellIsTheSameValueElsewhere) {
    const struct {
        const char *type, *from, *to, *value, *pasted;  // a null style for the same one
    } cases[] = {
        {"datetime", "editmask.mask=\"mm/dd/yyyy hh:mm\"", nullptr, "2024-03-04 10:11:12",
         "2024-03-04 10:11:12"},
        {"date", "editmask.mask=\"mm/dd/yy\"", nullptr, "1949-03-04", "1949-03-04"},
        {"date", "edit.limit=0 format=\"mm/dd/yyyy\"", "editmask.mask=\"dd.mm.yyyy\"", "2024-03-04",
         "2024-03-04"},
        {"decimal(2)", "editmask.mask=\"##%\"", nullptr, "1", "1"},
        {"char(20)", "editmask.mask=\"XXXXXXXXXX\"", "edit.limit=0", "Miller", "Miller"},
        {"char(20)", "editmask.mask=\"(###) ###-####\"", nullptr, "5551234567", "5551234567"},
        {"char(20)", "editmask.mask=\"(###) ###-####\"", "edit.limit=0", "5551234567", "(555) 123-4567"},
        {"char(20)", "edit.limit=0", nullptr, "two\r\nlines", "two\r\nlines"},
        {"char(20)", "edit.limit=0", nullptr, "two\nlines", "two\nlines"},
        {"char(20)", "edit.limit=8", nullptr, "äöü\näöü", "äöü\näöü"},
        {"char(20)", "editmask.mask=\"X\" editmask.codetable=yes", nullptr, "P", "P"},
        {"char(20)", "editmask.mask=\"X\" editmask.codetable=yes", "edit.limit=0", "P", "Pending"},
    };
    zve::FormatSettings british;
    british.shortDate = "dd/mm/yyyy";
    zve::setFormatSettings(british);
    for (const auto& [type, from, to, value, pasted] : cases) {
        SCOPED_TRACE(std::string(type) + ' ' + from);
        const auto column = [&](int id, const char* style) {
            const std::string number = std::to_string(id);
            return "column(band=detail id=" + number + " name=c" + number + " tabsequence=" + number +
                   " x=\"" + std::to_string(id * 200 - 200) + "\" y=\"0\" height=\"16\" width=\"190\" " +
                   style + ")\n";
        };
        const std::string values = " values=\"Paid\tX/Pending\tP/\"",
                          of = std::string("column=(type=") + type;
        const Running running("release 9;\nzevoform(units=1) detail(height=20)\ntable(" + of + " name=c1" +
                              values + ")" + of + " name=c2" + values + "))\n" + column(1, from) +
                              column(2, to ? to : from));
        running.send(ZVEM_INSERT_ROW);
        zveSetItemString(running.control, 1, 1, value);
        GoTo(running, 1, 1);
        KeyPress('A', MK_CONTROL);
        KeyPress('C', MK_CONTROL);
        GoTo(running, 1, 2);
        KeyPress('A', MK_CONTROL);
        KeyPress('V', MK_CONTROL);
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(1, 2), pasted);
    }
    zve::setFormatSettings({});
}

TEST(Editing, ArrowsLeadThroughButtonsBelowEachOtherAndOn) {
    const Running running(kShown);
    GoTo(running, 1, 4);
    KeyPress(VK_DOWN);
    EXPECT_EQ(running.text(1, 4), "L");
    EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 1);
    KeyPress(VK_DOWN);
    EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 2);
}

TEST(Editing, AClickChoosesTheButtonUnderThePointerThoughItsRowScrolls) {
    const Running running(kShown, {400, 160});
    GoTo(running, 1, 1);
    MouseClick(running.control, 20, 61);
    EXPECT_EQ(running.text(1, 4), "L");
    MouseClick(running.control, 20, 141);
    EXPECT_EQ(running.text(2, 4), "S");
}

TEST(Editing, ADoubleClickTakesTheWordOfAnotherCell) {
    const Running running(kShown);
    GoTo(running, 1, 1);
    MouseClick(running.control, 240, 8);
    MouseClick(reinterpret_cast<HWND>(running.send(ZVEM_EDITOR)), 8, 6);
    TypeText("9");
    EXPECT_EQ(zveGetEditText(running.control), "9/04/2024 08:15");
}

TEST(Editing, CallersFillTheListOfADropDownReport) {
    const Running running("employee_card");
    running.retrieve({std::int64_t{3}});
    const auto list = reinterpret_cast<HWND>(zveSendMessage(running.control, ZVEM_CHILD, 5, 0));
    const long rows = zveSendMessage(list, ZVEM_ROW_COUNT, 0, 0);
    ASSERT_GT(rows, 1);
    EXPECT_EQ(zveSendMessage(list, ZVEM_INSERT_ROW, 0, 0), rows + 1);
    zveSetItemNumber(list, rows + 1, zveFindColumnRef(list, "dept_id"), 77);
    zveSetItemString(list, rows + 1, zveFindColumnRef(list, "dept_name"), "Zoo");
    GoTo(running, 1, 5);
    KeyPress('A', MK_CONTROL);
    TypeText("zoo");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 5), "77");
    EXPECT_EQ(zveSendMessage(list, ZVEM_ROW_COUNT, 0, 0), rows + 1) << "a filter is over with the list";
}

TEST(Editing, DownChoosesFromAListInAFormAndLeadsThroughTheRowsOfATable) {
    const std::string label = "text(band=detail text=\"Day\" x=\"0\" y=\"22\" height=\"16\" width=\"80\")\n";
    const std::pair<std::string, std::string> kRows[] = {{"2", ""}, {"22", ""}, {"22", label}};
    for (const auto& [place, texts] : kRows) {
        const bool isForm = !texts.empty();
        const Running running(
            "release 9;\nzevoform(units=1)\ndetail(height=50)\n"
            "table(column=(type=char(1) name=kind values=\"Red\tR/Green\tG/\") column=(type=char(9) "
            "name=day))\n"
            "column(band=detail id=1 name=kind tabsequence=10 x=\"0\" y=\"2\" height=\"16\" width=\"80\" "
            "ddlb.limit=0)\n"
            "column(band=detail id=2 name=day tabsequence=20 x=\"90\" height=\"16\" width=\"80\" y=\"" +
            place + "\")\n" + texts);
        for (int row = 0; row < 2; ++row) running.send(ZVEM_INSERT_ROW);
        GoTo(running, 1, 1);
        KeyPress(VK_DOWN);
        KeyPress(VK_TAB);
        TypeText("May 4");
        running.send(ZVEM_ACCEPT_EDIT);
        EXPECT_EQ(running.text(1, 1) + ' ' + running.text(1, 2), isForm ? "R May 4" : " ");
        EXPECT_EQ(running.text(2, 2), isForm ? "" : "May 4");
    }
}

// Who scrolls through a form types into the record that he sees; in a table, the first letter leads back.
TEST(Editing, TheCellGoesAlongWhenAFormIsScrolled) {
    const auto makeRows = [](const std::string& texts) {
        return "release 9;\nzevoform(units=1)\ndetail(height=100)\ntable(column=(type=long name=number))\n"
               "column(band=detail id=1 name=number tabsequence=10 x=\"0\" y=\"2\" height=\"16\" "
               "width=\"80\" "
               "edit.limit=0 edit.autoselect=yes)\n" +
               texts + "data(1,2,3,4,5,6,7,8,9,)";
    };
    const auto turn = [](const Running& running, int notches) {
        for (; notches > 0; --notches)
            SendMessage(GetFocus(), WM_MOUSEWHEEL, MAKEWPARAM(0, static_cast<unsigned>(-120)), 0);
        PumpMessages();
        return running.send(ZVEM_CURRENT_ROW);
    };
    const Running form(
        makeRows("text(band=detail text=\"Rest\" x=\"0\" y=\"40\" height=\"16\" width=\"80\")\n"),
        {200, 150});
    GoTo(form, 1, 1);
    TypeText("17");
    const long row = turn(form, 5);
    const std::string first = zveDescribe(form.control, "zevoform.firstrowonpage");
    EXPECT_GT(row, 3);
    TypeText("20");
    EXPECT_EQ(zveDescribe(form.control, "zevoform.firstrowonpage"), first);
    form.send(ZVEM_ACCEPT_EDIT);
    EXPECT_EQ(form.text(1, 1) + ' ' + form.text(row, 1), "17 20");
    TypeText("x");
    const MessageBoxAnswers told;
    EXPECT_EQ(turn(form, 5), row) << "there is something to mend";
    EXPECT_NE(zveDescribe(form.control, "zevoform.firstrowonpage"), first) << "but others may be looked at";
    EXPECT_TRUE(told.shown().empty());
    EXPECT_EQ(zveGetEditText(form.control), "20x");

    const Running table(makeRows(""), {200, 150});
    GoTo(table, 1, 1);
    EXPECT_EQ(turn(table, 5), 1);
}

TEST(Editing, TheWheelScrollsALongTextBeforeTheForm) {
    const Running running(
        "release 9;\nzevoform(units=1)\ndetail(height=100)\ntable(column=(type=char(999) name=notes))\n"
        "text(band=detail text=\"Notes\" x=\"0\" y=\"0\" height=\"16\" width=\"80\")\n"
        "column(band=detail id=1 name=notes tabsequence=10 x=\"0\" y=\"20\" height=\"50\" width=\"200\" "
        "edit.limit=0 edit.vscrollbar=yes)\ndata(\"1\n2\n3\n4\n5\n6\n7\n8\n9\",\"short\",\"x\",\"y\",\"z\",)",
        {300, 150});
    GoTo(running, 1, 1);
    const HWND text = GetFocus();
    for (int turns = 0; turns < 9; ++turns) MouseWheel(text, 20, 20, -1);
    EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 1);
    GoTo(running, 2, 1);
    for (int turns = 0; turns < 9; ++turns) MouseWheel(running.control, 20, 60, -1);
    EXPECT_GT(running.send(ZVEM_CURRENT_ROW), 2);
}

TEST(Editing, EnterEmptiesNoTextOfSeveralLinesThatIsPassedThrough) {
    const Running running(
        "release 9;\nzevoform(units=1)\ndetail(height=60)\ntable(column=(type=char(99) name=address))\n"
        "column(band=detail id=1 name=address tabsequence=10 x=\"0\" y=\"2\" height=\"50\" width=\"200\" "
        "edit.limit=0 edit.autoselect=yes)\ndata(\"Oak Road 7\",\"Elm Road 8\",)");
    GoTo(running, 1, 1);
    KeyPress(VK_RETURN);
    EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 2);
    KeyPress(VK_END);
    KeyPress(VK_RETURN);
    TypeText("York");
    KeyPress('A', MK_CONTROL);
    KeyPress(VK_RETURN);
    running.send(ZVEM_ACCEPT_EDIT);
    EXPECT_EQ(running.text(1, 1), "Oak Road 7");
    EXPECT_EQ(running.text(2, 1).substr(0, 10), "Elm Road 8");
    EXPECT_TRUE(running.text(2, 1).ends_with("\nYork"));
}

TEST(Editing, TheSpaceBarDropsDownAListAndChoosesNothing) {
    const Running running("employee_card");
    running.retrieve({std::int64_t{3}});
    const std::string before = running.text(1, 5);
    const auto list = reinterpret_cast<HWND>(zveSendMessage(running.control, ZVEM_CHILD, 5, 0));
    const long rows = zveSendMessage(list, ZVEM_ROW_COUNT, 0, 0);
    GoTo(running, 1, 5);
    KeyPress(VK_SPACE);
    EXPECT_TRUE(IsWindowVisible(list));
    EXPECT_EQ(zveSendMessage(list, ZVEM_ROW_COUNT, 0, 0), rows);
    KeyPress(VK_TAB);
    EXPECT_EQ(running.text(1, 5), before);
    GoTo(running, 1, 5);
    KeyPress(VK_DELETE);
    KeyPress(VK_SPACE);
    EXPECT_EQ(zveGetEditText(running.control), "");
    KeyPress(VK_F4);
    KeyPress(VK_DOWN);
    TypeText("people a");
    EXPECT_EQ(zveSendMessage(list, ZVEM_ROW_COUNT, 0, 0), 1) << "the blank is part of the word";
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0) << "half a word, also after another entry was marked";
}

TEST(Editing, HalfAWordKeepsItsEntryWhileTheMouseCrossesTheList) {
    const Running running("employee_card");
    running.retrieve({std::int64_t{3}});
    const auto list = reinterpret_cast<HWND>(zveSendMessage(running.control, ZVEM_CHILD, 5, 0));
    GoTo(running, 1, 5);
    TypeText("s");
    ASSERT_EQ(zveSendMessage(list, ZVEM_CURRENT_ROW, 0, 0), 2) << "Sales, below Research";
    MouseMove(list, 10, 5);
    EXPECT_EQ(zveSendMessage(list, ZVEM_CURRENT_ROW, 0, 0), 1);
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(zveGetEditText(running.control), "Sales");
}

TEST(Editing, AColumnDropsDownAnotherReportAtOnce) {
    const Running running("employee_list");
    const long people = running.retrieve();
    const auto shown = [&](const std::string& report) {
        EXPECT_EQ(zveModify(running.control, "dept_id.ddzv.name=" + report), "");
        GoTo(running, 1, 4);
        return zveGetEditText(running.control);
    };
    const std::string department = shown("dd_departments");
    EXPECT_NE(department, running.text(1, 4));
    EXPECT_EQ(shown("employee_list dept_id.ddzv.displaycolumn=emp_name dept_id.ddzv.datacolumn=emp_id"),
              running.text(1, 4))
        << "nobody has that number";
    KeyPress(VK_F4);
    const auto list = reinterpret_cast<HWND>(zveSendMessage(running.control, ZVEM_CHILD, 4, 0));
    EXPECT_EQ(zveSendMessage(list, ZVEM_ROW_COUNT, 0, 0), people);
    for (const int key : {VK_NEXT, VK_NEXT, VK_NEXT, VK_ESCAPE, VK_F1 + 3}) KeyPress(key);
    EXPECT_EQ(zveDescribe(list, "zevoform.firstrowonpage"), "1") << "not where the last look ended";
    KeyPress(VK_ESCAPE);
    EXPECT_EQ(shown("dd_departments dept_id.ddzv.displaycolumn=dept_name dept_id.ddzv.datacolumn=dept_id"),
              department);
}

TEST(Editing, RowsFitTheTextsOfAnotherList) {
    const Running running("employee_list");
    running.retrieve();
    const auto rowsInSight = [&](const std::string& displayed) {
        EXPECT_EQ(zveModify(running.control, "dept_id.ddzv.displaycolumn=" + displayed), "");
        PumpMessages();
        return std::stoi(zveDescribe(running.control, "zevoform.lastrowonpage"));
    };
    ASSERT_EQ(zveModify(running.control,
                        "dept_id.width=40 dept_id.height.autosize=yes zevoform.detail.height.autosize=yes"),
              "");
    const int ofNumbers = rowsInSight("dept_id");
    EXPECT_LT(rowsInSight("dept_name"), ofNumbers) << "names take several lines";
    EXPECT_EQ(rowsInSight("dept_id"), ofNumbers);
}

TEST(Editing, TellsWhenAPastedTextIsTooLong) {
    std::string source = kSmall;
    source.replace(source.find("edit.case=upper"), 15, "edit.limit=5");
    const Running running(source);
    GoTo(running, running.send(ZVEM_INSERT_ROW), 1);
    ASSERT_TRUE(OpenClipboard(running.control));
    EmptyClipboard();
    SetClipboardData(CF_TEXT, "2026/003");
    CloseClipboard();
    const MessageBoxAnswers told({IDOK});
    KeyPress('V', MK_CONTROL);
    ASSERT_EQ(told.shown().size(), 1u);
    EXPECT_EQ(told.shown()[0].text, "Code takes only 5 characters. The rest was left out.");
    EXPECT_EQ(zveGetEditText(running.control), "2026/");
    TypeText("x");
    EXPECT_EQ(told.shown().size(), 1u) << "who types sees it";
}

// A blank separates thousands there, and would make one number of several cells.
TEST(Editing, SeveralPastedCellsAreNoValue) {
    zve::FormatSettings french;
    french.decimalPoint = ',';
    french.thousandsSeparator = ' ';
    const Running running(
        "release 9;\nzevoform(units=1)\ndetail(height=60)\ntable(column=(type=long name=n) "
        "column=(type=long name=masked) column=(type=date name=day) column=(type=char(20) name=text) "
        "column=(type=long name=dept values=\"People and Culture\t5/\"))\n"
        "column(band=detail id=1 name=n tabsequence=1 x=\"1\" y=\"1\" height=\"16\" width=\"90\" "
        "edit.limit=0)\n"
        "column(band=detail id=2 name=masked tabsequence=2 x=\"100\" y=\"1\" height=\"16\" width=\"90\" "
        "editmask.mask=\"#,##0\")\n"
        "column(band=detail id=3 name=day tabsequence=3 x=\"200\" y=\"1\" height=\"16\" width=\"90\" "
        "edit.limit=0)\n"
        "column(band=detail id=4 name=text tabsequence=4 x=\"300\" y=\"1\" height=\"16\" width=\"90\" "
        "edit.limit=0)\n"
        "column(band=detail id=5 name=dept tabsequence=5 x=\"400\" y=\"1\" height=\"16\" width=\"90\" "
        "ddlb.allowedit=no)\n");
    zve::setFormatSettings(french);
    struct {
        int column;
        const char* copied;
        const char* value;  // empty: refused
    } const cases[] = {{1, "12\n500\n", ""},
                       {1, "13\r\n500\r\n", ""},
                       {1, "12\t500", ""},
                       {1, "1 500\n", "1500"},
                       {2, "12\n500\n", ""},
                       {2, "12\t500", ""},
                       {2, "500\n", "500"},
                       {3, "12\n11\n2027", ""},
                       {3, "12 11 2027\n", "2027-12-11"},
                       {4, "12\n500\n", "12 500"},
                       {5, "People and\nCulture\n", "5"}};
    const auto byKey = [](HWND, const char*) { KeyPress('V', MK_CONTROL); };
    const auto byMenu = [](HWND field, const char*) { SendMessage(field, WM_PASTE, 0, 0); };
    const auto byDrop = [](HWND field, const char* text) { DropText(field, 5, 5, text); };
    for (const auto& way : std::initializer_list<void (*)(HWND, const char*)>{byKey, byMenu, byDrop})
        for (const auto& each : cases) {
            SCOPED_TRACE(std::to_string(each.column) + ' ' + each.copied);
            if (way == +byDrop && each.column == 2) continue;  // takes nothing so
            running.send(ZVEM_DELETE_ALL);
            GoTo(running, running.send(ZVEM_INSERT_ROW), each.column);
            ASSERT_TRUE(OpenClipboard(running.control));
            EmptyClipboard();
            SetClipboardData(CF_TEXT, each.copied);
            CloseClipboard();
            way(GetFocus(), each.copied);
            const MessageBoxAnswers told({IDOK});
            EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT) < 0, !*each.value);
            EXPECT_EQ(told.shown().size(), *each.value ? 0 : 1);
            EXPECT_EQ(running.text(1, each.column), each.value);
            KeyPress(VK_ESCAPE);
        }
    zve::setFormatSettings({});
}

TEST(Editing, AValueOfAnotherKindFromAListEmptiesNoCell) {
    const Running running("employee_card");
    ASSERT_EQ(zveModify(running.control, "dept_id.ddzv.datacolumn=dept_name"), "");
    running.retrieve({std::int64_t{3}});
    const std::string before = running.text(1, 5);
    GoTo(running, 1, 5);
    KeyPress(VK_F4);
    KeyPress(VK_DOWN);
    const MessageBoxAnswers told({IDOK});
    EXPECT_LT(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 5), before);
}

TEST(Editing, AListHasRoomForRowsThatGrowWithTheirTexts) {
    const Running running("employee_card");
    running.retrieve({std::int64_t{3}});
    const auto list = reinterpret_cast<HWND>(zveSendMessage(running.control, ZVEM_CHILD, 5, 0));
    ASSERT_EQ(zveModify(list, "zevoform.detail.height.autosize=yes dept_name.height.autosize=yes"), "");
    const auto heightOfList = [&] {
        GoTo(running, 1, 5);
        KeyPress(VK_F4);
        RECT shown;
        GetClientRect(list, &shown);
        KeyPress(VK_ESCAPE);
        return shown.bottom;
    };
    const int usual = heightOfList();
    zveSetItemString(list, 1, zveFindColumnRef(list, "dept_name"), "One\r\nTwo\r\nThree");
    EXPECT_GT(heightOfList(), usual + 20);
}

TEST(Editing, AListIsAsWideAsItsEditStyleSaysInPercentOfTheCell) {
    const Running running("employee_card");
    running.retrieve({std::int64_t{3}});
    ASSERT_EQ(zveModify(running.control, "dept_id.width=400"), "");  // less than its names need
    const auto widthAt = [&](int percent) {
        EXPECT_EQ(zveModify(running.control, "dept_id.ddzv.percentwidth=" + std::to_string(percent)), "");
        GoTo(running, 1, 5);
        KeyPress(VK_F4);
        RECT shown;
        GetWindowRect(reinterpret_cast<HWND>(zveSendMessage(running.control, ZVEM_CHILD, 5, 0)), &shown);
        KeyPress(VK_ESCAPE);
        return shown.right - shown.left;
    };
    const int cell = widthAt(100);
    EXPECT_EQ(widthAt(300), 3 * cell);
    EXPECT_EQ(widthAt(0), cell) << "nobody chose one";
}

using Pixels = std::vector<int>;

Pixels PixelsOf(const Running& running, const TemporaryFolder& folder) {
    PumpMessages();
    const std::string path = folder / "picture.png";
    EXPECT_TRUE(SaveWindowPicture(running.parent(), path));
    const PictureOwner picture = kxvmPictureLoad({path});
    const HDC dc = CreateCompatibleDC(nullptr);
    SelectObject(dc, picture->bitmap);
    Pixels pixels;
    for (int y = 0; y < picture->height; ++y)
        for (int x = 0; x < picture->width; ++x) pixels.push_back(GetGValue(GetPixel(dc, x, y)));
    DeleteDC(dc);
    return pixels;
}

TEST(Editing, TheFieldStandsWhereTheTextIsDrawn) {
    const TemporaryFolder folder;
    const Running running("employee_card", {600, 440});
    running.retrieve({std::int64_t{3}});
    zveSetItemString(running.control, 1, 9,
                     "Speaks Danish, Dutch and French, and some Polish.\nLikes the sea");
    zveSendMessage(running.control, ZVEM_GRID_MODE, 2, 0);
    for (const int zoom : {100, 75, 110}) {
        zveModify(running.control, "zevoform.zoom=" + std::to_string(zoom));
        zveSetCurrentCell(running.control, 1, 4);
        const Pixels drawn = PixelsOf(running, folder);
        for (const int column : {2, 5, 6, 7, 9}) {
            zveSetCurrentCell(running.control, 1, column);
            ASSERT_TRUE(running.send(ZVEM_EDITOR));
            const Pixels typed = PixelsOf(running, folder);
            long difference = 0;
            for (std::size_t i = 0; i < drawn.size(); ++i) difference += std::abs(drawn[i] - typed[i]);
            // Letters are blended a little otherwise; a pixel aside it would be ten times as much.
            EXPECT_LT(difference, 2000) << "column " << column << " at " << zoom << " %";
        }
    }
}

TEST(Editing, ATextThatHasGrownStandsStillWhereverTheCaretIs) {
    const TemporaryFolder folder;
    const std::string text = "short and a very long remark that needs more lines than one";
    const Running running(
        "release 9;\nzevoform(units=1) detail(height=50 height.autosize=yes)\n"
        "table(column=(type=char(200) name=remark)) data(\"" +
            text +
            "\",)\ncolumn(band=detail id=1 name=remark tabsequence=1 x=\"0\" y=\"0\" height=\"18\" "
            "width=\"150\" height.autosize=yes font.face=\"Arial\" font.height=\"-12\")\n",
        {300, 100});
    GoTo(running, 1, 1);
    const auto withCaretAt = [&](std::size_t letter) {
        SendMessage(reinterpret_cast<HWND>(running.send(ZVEM_EDITOR)), EM_SETSEL, letter,
                    static_cast<LPARAM>(letter));
        return PixelsOf(running, folder);
    };
    const Pixels before = withCaretAt(0);
    for (const std::size_t letter : {text.find("remark"), text.size()}) {
        const Pixels now = withCaretAt(letter);
        long moved = 0;
        for (std::size_t i = 0; i < now.size(); ++i) moved += now[i] != before[i];
        EXPECT_LT(moved, 50) << "more than the caret before letter " << letter;
    }
}

TEST(Editing, ALongTextKeepsShowingItsBeginningWhenItIsEntered) {
    const TemporaryFolder folder;
    const Running running("employee_card", {600, 440});
    running.retrieve({std::int64_t{3}});
    zveSetItemString(running.control, 1, 2, "Anna-Theresia Wilhelmina van den Oudenhoven-Silvermountain");
    const auto pixelsAfter = [&](int column) {
        GoTo(running, 1, column);
        KeyPress(VK_TAB, MK_SHIFT);
        SetFocus(GetParent(running.control));
        return PixelsOf(running, folder);
    };
    const Pixels drawn = pixelsAfter(5), typed = pixelsAfter(3);
    long difference = 0;
    for (std::size_t i = 0; i < drawn.size(); ++i) difference += std::abs(drawn[i] - typed[i]);
    EXPECT_EQ(running.send(ZVEM_CURRENT_COLUMN), 2);
    EXPECT_LT(difference, 10'000);
}

TEST(Editing, TextsKeepToOneLineWithFramedFields) {
    const TemporaryFolder folder;
    const auto column = [](int id, const std::string& more) {
        return "column(band=detail id=" + std::to_string(id) + " name=c" + std::to_string(id) +
               " y=\"10\" height=\"20\" width=\"60\" x=\"" + std::to_string(100 * id - 90) + "\" " + more +
               ")\n";
    };
    const Running running(
        "release 9;\nzevoform(units=1 color=16777215)\ndetail(height=40)\n"
        "table(column=(type=char(9) name=c1) column=(type=char(9) name=c2))\n" +
            column(1, "border=\"0\"") + column(2, "border=\"5\""),
        {200, 60});
    running.send(ZVEM_INSERT_ROW);
    for (const int id : {1, 2}) zveSetItemString(running.control, 1, id, "Hill");
    const Pixels pixels = PixelsOf(running, folder);
    const auto width = pixels.size() / 60;
    const auto rowsWithInk = [&](std::size_t from) {
        std::vector<std::size_t> rows;
        for (std::size_t y = 10; y < 30; ++y)
            for (std::size_t x = from; x < from + 50; ++x)
                if (pixels[y * width + x] < 90 && (rows.empty() || rows.back() != y)) rows.push_back(y);
        return rows;
    };
    const auto inFrame = rowsWithInk(112);
    ASSERT_FALSE(inFrame.empty());
    EXPECT_EQ(rowsWithInk(10), inFrame);
    EXPECT_LE(std::abs(static_cast<long>(inFrame.front() - 10) - static_cast<long>(29 - inFrame.back())), 2)
        << "in the middle";
}

// All that a person does, with somebody listening who ends the control or its parent at the first chance.
TEST(Editing, EndsCleanlyWhoeverGoesAwayMeanwhile) {
    constexpr int kCodes[] = {ZVEN_FOCUS_GAINED, ZVEN_ITEM_CHANGING, ZVEN_OWN_DIALOG,  ZVEN_ITEM_CHANGED,
                              ZVEN_TAB_OUT,      ZVEN_TAB_BACK,      ZVEN_PAST_END,    ZVEN_ENTER,
                              ZVEN_FOCUS_LOST,   ZVEN_ROW_CHANGING,  ZVEN_ROW_CHANGED, ZVEN_EDIT_TYPED,
                              ZVEN_CLICK,        ZVEN_BUTTON_UP,     ZVEN_MOUSE_MOVE};
    const MessageBoxAnswers boxes;
    for (const int code : kCodes)
        for (const bool parentGoes : {false, true}) {
            SCOPED_TRACE(code);
            const Running running(kSmall);
            for (int row = 0; row < 3; ++row) running.send(ZVEM_INSERT_ROW);
            bool isHeard = false;
            Running::heard = [&](int heard) {
                if (heard != code || std::exchange(isHeard, true)) return;
                DestroyWindow(parentGoes ? running.parent() : running.control);
            };
            const auto act = [&](const auto& gesture) {
                if (IsWindow(running.control)) gesture();
            };
            act([&] { SetFocus(running.control); });
            act([&] { KeyPress(VK_TAB, MK_SHIFT); });
            act([&] { MouseMove(running.control, 20, 30); });
            act([&] { MouseClick(running.control, 20, 30); });
            act([&] { TypeText("ab"); });
            act([&] { KeyPress(VK_TAB); });
            act([&] { KeyPress(VK_BACK); });
            act([&] { KeyPress(VK_BACK); });
            act([&] { TypeText("abc"); });
            act([&] { KeyPress(VK_TAB); });
            act([&] { TypeText("gre"); });
            act([&] { KeyPress(VK_RETURN); });
            act([&] { KeyPress(VK_RETURN); });
            act([&] { MouseClick(running.control, 120, 50); });
            act([&] { KeyPress(VK_RETURN); });
            act([&] { zveSetCurrentCell(running.control, 3, 3); });
            act([&] { KeyPress(VK_TAB); });
            act([&] { KeyPress(VK_NEXT); });
            act([&] { KeyPress(VK_NEXT); });
            act([&] { zveSetCurrentCell(running.control, 3, 1); });
            act([&] { KeyPress(VK_DOWN); });
            act([&] { SetFocus(nullptr); });
            PumpMessages();
            EXPECT_TRUE(isHeard);
            EXPECT_FALSE(IsWindow(running.control));
        }
}

TEST(Buttons, DoWhatTheyAreForWhenTheyAreReleased) {
    const Running running(R"(release 9;
zevoform(units=1 color=16777215 processing=0)
header(height=30 color="536870912")
detail(height=20 color="536870912")
table(column=(type=char(10) name=code))
column(band=detail id=1 name=code tabsequence=10 x="10" y="2" height="16" width="100")
button(band=header name=b_add text="Add" enabled=yes action="11" x="10" y="4" height="20" width="60")
button(band=header name=b_delete text="Delete" enabled=yes action="10" x="80" y="4" height="20" width="60")
)");
    MouseClick(running.control, 30, 12);
    MouseClick(running.control, 30, 12);
    EXPECT_EQ(running.send(ZVEM_ROW_COUNT), 2);
    MousePress(running.control, 30, 12);
    MouseMove(running.control, 300, 12);
    MouseRelease(running.control, 300, 12);
    EXPECT_EQ(running.send(ZVEM_ROW_COUNT), 2);
    Running::heard = [&](int code) {
        if (code == ZVEN_BUTTON_CLICKED) zveSetActionCode(running.control, 1);
    };
    MouseClick(running.control, 100, 12);
    EXPECT_EQ(running.send(ZVEM_ROW_COUNT), 2);
    EXPECT_EQ(zveGetClickedObject(running.control), "b_delete\t1");
    Running::heard = nullptr;
    MouseClick(running.control, 100, 12);
    EXPECT_EQ(running.send(ZVEM_ROW_COUNT), 1);
}

TEST(Buttons, OfARowAreForThatRowThoughItScrollsOrGoes) {
    const std::string source = RowWith(
        "",
        "button(band=detail name=b_delete text=\"Delete\" action=\"10\" x=\"200\" y=\"2\" height=\"16\" "
        "width=\"60\")\n");
    const Running twice(source);
    MouseDoubleClick(twice.control, 220, 10);
    EXPECT_EQ(twice.send(ZVEM_ROW_COUNT), 2);
    const Running low(source, {300, 60});  // half of the second row shows
    MouseClick(low.control, 220, 50);
    EXPECT_EQ(low.send(ZVEM_ROW_COUNT), 2);
    EXPECT_EQ(low.text(2, 1), "5");
    // Its lowest pixel, too, which it loses to rounding where it scrolls to
    const Running larger(source, {400, 84});
    zveModify(larger.control, "zevoform.zoom=130");
    MouseClick(larger.control, 290, 74);
    EXPECT_EQ(larger.send(ZVEM_ROW_COUNT), 2);
}

TEST(Buttons, WorkOnPagesThatShowThem) {
    for (const bool areShown : {true, false}) {
        const Running running(
            "release 9;\r\nzevoform(units=1 print.preview.buttons=" + std::string(areShown ? "yes" : "no") +
            ")\r\nheader(height=30)\r\ndetail(height=20)\r\ntable(column=(type=long name=a))"
            "\r\nbutton(band=header name=b_leave text=\"Leave\" enabled=yes action=\"16\" "
            "x=\"200\" y=\"4\" width=\"80\" height=\"20\")\r\n");
        zveModify(running.control, "zevoform.print.preview=yes zevoform.print.preview.zoom=50");
        PumpMessages();
        MouseClick(running.control, 12 + 120, 12 + 7);
        EXPECT_EQ(zveDescribe(running.control, "zevoform.print.preview"), areShown ? "no" : "yes");
    }
}

TEST(Buttons, BehindTheRowsWorkWhereNothingCoversThem) {
    std::string source = kSmall;
    source +=
        "button(band=background name=b_first text=\"First\" x=\"400\" y=\"20\" width=\"80\" "
        "height=\"20\" action=\"6\")\r\n"
        "text(band=background name=mark text=\"Draft\" x=\"500\" y=\"0\" width=\"80\" height=\"300\")\r\n";
    const Running running(source);
    for (int i = 0; i < 3; ++i) running.send(ZVEM_INSERT_ROW);
    running.send(ZVEM_GO_TO_ROW, 3);
    MouseClick(running.control, 440, 30);
    EXPECT_EQ(zveGetClickedObject(running.control), "b_first\t1");
    EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 1);
    // A picture behind the rows doesn't keep anybody from choosing a row.
    MouseClick(running.control, 540, 45);
    EXPECT_EQ(zveGetClickedObject(running.control), "mark\t2");
    EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 2);
}

TEST(Controls, ThatAreSeenThroughGiveWayToValuesAlone) {
    const Running running(
        "release 9;\nzevoform(units=1)\ndetail(height=20)\ntable(column=(type=char(9) name=code))\n"
        "text(band=detail name=label text=\"Code\" x=\"2\" y=\"2\" height=\"16\" width=\"50\")\n"
        "column(band=detail id=1 tabsequence=10 x=\"60\" y=\"2\" height=\"16\" width=\"50\")\n"
        "text(band=detail name=spot text=\"\" background.mode=\"1\" x=\"0\" y=\"0\" height=\"20\" "
        "width=\"200\")\n");
    running.send(ZVEM_INSERT_ROW);
    MouseClick(running.control, 20, 10);
    EXPECT_EQ(zveGetClickedObject(running.control), "spot\t1");
    MouseClick(running.control, 80, 10);
    EXPECT_EQ(zveGetClickedObject(running.control), "code\t1");
}

TEST(Grid, ColumnsAreSizedAndMovedByTheirHeaders) {
    const Running running(kSmall);
    running.send(ZVEM_INSERT_ROW);
    MousePress(running.control, 115, 8);  // behind the line between the columns
    MouseMove(running.control, 135, 8);
    MouseRelease(running.control, 135, 8);
    EXPECT_EQ(NumberOf(running, "code.width"), 120);
    EXPECT_EQ(NumberOf(running, "code_t.width"), 120);
    EXPECT_EQ(NumberOf(running, "kind.x"), 134);
    EXPECT_EQ(NumberOf(running, "day_t.x"), 238);
    EXPECT_EQ(zveModify(running.control, "kind_t.width=50"), "");
    EXPECT_EQ(NumberOf(running, "kind.width"), 50);
    EXPECT_EQ(NumberOf(running, "day.x"), 188);

    MousePress(running.control, 200, 8);
    MouseMove(running.control, 100, 8);
    MouseMove(running.control, 20, 8);
    MouseRelease(running.control, 20, 8);
    EXPECT_EQ(NumberOf(running, "day.x"), 10);
    EXPECT_EQ(NumberOf(running, "code_t.x"), 114);
    EXPECT_EQ(NumberOf(running, "kind.x"), 238);
    SetFocus(running.control);
    EXPECT_EQ(running.send(ZVEM_CURRENT_COLUMN), 1);
    KeyPress(VK_TAB, MK_SHIFT);
    EXPECT_EQ(running.send(ZVEM_CURRENT_COLUMN), 3);

    zveSetItemString(running.control, 1, 1, "Some rather long code");
    zveFitColumns(running.control, 1, 64000);
    EXPECT_GT(NumberOf(running, "code.width"), 110);
    EXPECT_LT(NumberOf(running, "day.width"), 60);
}

TEST(Grid, RowsAreSizedByTheirEdgesUnlessSomethingInterrupts) {
    const Running running(kSmall);
    for (int i = 0; i < 5; ++i) running.send(ZVEM_INSERT_ROW);
    const auto drag = [&](int from, int to, const std::function<void()>& meanwhile) {
        MousePress(running.control, 300, from);
        MouseMove(running.control, 300, to);
        if (meanwhile) meanwhile();
        MouseRelease(running.control, 300, to);
    };
    drag(60, 70, nullptr);
    EXPECT_EQ(NumberOf(running, "zevoform.detail.height"), 20);  // the object doesn't allow it
    EXPECT_EQ(zveModify(running.control, "zevoform.row.resize=1"), "");
    int told = 0;
    Running::heard = [&](int code) { told += code == ZVEN_OBJECT_CHANGED; };
    drag(60, 70, nullptr);
    EXPECT_EQ(NumberOf(running, "zevoform.detail.height"), 30);
    EXPECT_EQ(NumberOf(running, "code.height"), 26);
    EXPECT_EQ(NumberOf(running, "code_t.height"), 16);
    EXPECT_EQ(told, 1);

    drag(80, 100, [] { ReleaseCapture(); });
    drag(80, 100, [&] { EnableWindow(running.control, false), EnableWindow(running.control, true); });
    SetFocus(running.control);
    drag(80, 100, [] { KeyPress(VK_ESCAPE); });
    drag(80, 100, [&] { running.send(ZVEM_DELETE_ALL); });
    EXPECT_EQ(NumberOf(running, "zevoform.detail.height"), 30);
    EXPECT_EQ(told, 1);

    // Twice as large, and scrolled while it is dragged.
    for (int i = 0; i < 40; ++i) running.send(ZVEM_INSERT_ROW);
    running.send(ZVEM_GO_TO_ROW, 1);
    EXPECT_EQ(zveModify(running.control, "zevoform.zoom=200"), "");
    drag(100, 120, [&] { zveSendMessage(running.control, WM_VSCROLL, SB_LINEDOWN, 0); });
    EXPECT_EQ(NumberOf(running, "zevoform.detail.height"), 30);  // its row isn't in sight any more
    drag(160, 120, nullptr);
    EXPECT_EQ(NumberOf(running, "zevoform.detail.height"), 10);
    drag(80, 0, nullptr);
    EXPECT_GT(NumberOf(running, "code.height"), 0);
    drag(82, 90, [&] { DestroyWindow(running.control); });
}

TEST(Grid, HalvesScrollApart) {
    const Running running(kSmall, {200, 200});
    running.send(ZVEM_INSERT_ROW);
    const auto places = [&] {
        return std::pair(NumberOf(running, "zevoform.horizontalscrollposition"),
                         NumberOf(running, "zevoform.horizontalscrollposition2"));
    };
    const auto clicked = [&](int x) {
        MouseClick(running.control, x, 8);
        return zveGetClickedObject(running.control).substr(0, 4);
    };
    // The width is 318.
    EXPECT_EQ(zveModify(running.control, "zevoform.HORIZONTALSCROLLSPLIT=110"), "");
    EXPECT_EQ(places(), std::pair(0, 110));
    EXPECT_EQ(clicked(150), "kind");
    EXPECT_EQ(zveModify(running.control, "zevoform.HORIZONTALSCROLLPOSITION2=220"), "");
    EXPECT_EQ(clicked(50), "code");
    EXPECT_EQ(clicked(150), "day_");
    zveSendMessage(running.control, WM_MOUSEWHEEL, MAKEWPARAM(MK_SHIFT, 120), MAKELPARAM(150, 50));
    EXPECT_EQ(places(), std::pair(0, 160));
    // The cell that becomes current comes into sight, and takes the other half along where it must.
    SetFocus(running.control);
    EXPECT_EQ(zveSetCurrentCell(running.control, 1, 2), 0);
    EXPECT_LE(places().second, 114);
    EXPECT_EQ(zveModify(running.control, "zevoform.HORIZONTALSCROLLPOSITION=1000"), "");
    EXPECT_EQ(places().second, places().first + 110);
    EXPECT_GT(places().first, 100);

    // People drag the box between the bars; Escape and a double click take it back.
    EXPECT_EQ(zveModify(running.control, "zevoform.HORIZONTALSCROLLPOSITION2=110 zevoform.zoom=200"), "");
    RECT client;
    GetClientRect(running.control, &client);
    MousePress(running.control, 2, client.bottom - 5);
    MouseMove(running.control, 100, client.bottom - 5);
    MouseRelease(running.control, 100, client.bottom - 5);
    EXPECT_EQ(NumberOf(running, "zevoform.horizontalscrollsplit"), 50);
    MouseDoubleClick(running.control, 102, client.bottom - 5);
    EXPECT_EQ(NumberOf(running, "zevoform.horizontalscrollsplit"), 0);
}

const std::string kMovable = R"source(release 9;
zevoform(units=1)
header(height=40)
detail(height=30)
table(column=(type=char(10) name=a))
text(band=header name=title text="Title" x="10" y="5" width="80" height="20" moveable=1 resizeable=1)
text(band=header name=fixed text="Fixed" x="200" y="5" width="80" height="20")
text(band=detail name=star text="*" x="200" y="5" width="40" height="18" moveable=1 resizeable=1)
column(band=detail id=1 name=a tabsequence=10 x="10" y="5" width="100" height="18" moveable=1)
)source";

TEST(Controls, AreMovedAndSizedWhereTheObjectAllowsIt) {
    const Running running(kMovable, {600, 400});
    for (int i = 0; i < 40; ++i) running.send(ZVEM_INSERT_ROW);
    int told = 0;
    Running::heard = [&](int code) { told += code == ZVEN_OBJECT_CHANGED; };
    const auto drag = [&](POINT from, POINT to, const std::function<void()>& meanwhile = nullptr) {
        MousePress(running.control, from.x, from.y);
        MouseMove(running.control, to.x, to.y);
        if (meanwhile) meanwhile();
        MouseRelease(running.control, to.x, to.y);
    };
    const auto places = [&](const std::string& name) {
        std::vector<int> all;
        for (const char* each : {".x", ".y", ".width", ".height"})
            all.push_back(NumberOf(running, (name + each).c_str()));
        return all;
    };
    using Places = std::vector<int>;
    drag({40, 15}, {60, 19});
    EXPECT_EQ(places("title"), (Places{30, 9, 80, 20}));
    drag({110, 20}, {140, 20});
    EXPECT_EQ(places("title"), (Places{30, 9, 110, 20}));
    drag({60, 20}, {0, 200});  // not out of its band
    EXPECT_EQ(places("title"), (Places{0, 20, 110, 20}));
    EXPECT_EQ(told, 3);
    drag({220, 15}, {240, 15});
    EXPECT_EQ(places("fixed"), (Places{200, 5, 80, 20}));
    drag({60, 84}, {90, 84});  // marks text in the cell
    EXPECT_EQ(places("a"), (Places{10, 5, 100, 18}));
    drag({10, 84}, {30, 84});
    EXPECT_EQ(places("a"), (Places{30, 5, 100, 18}));

    told = 0;
    drag({220, 84}, {250, 84}, [] { ReleaseCapture(); });
    SetFocus(running.control);
    drag({220, 84}, {250, 84}, [] { KeyPress(VK_ESCAPE); });
    drag({220, 84}, {250, 84}, [&] { EXPECT_EQ(zveModify(running.control, "star.text='+'"), ""); });
    drag({220, 84}, {250, 84}, [&] { running.send(ZVEM_GO_TO_ROW, 40); });
    EXPECT_EQ(places("star"), (Places{200, 5, 40, 18}));
    EXPECT_EQ(told, 0);

    // Twice as large, and scrolled by a row while it is dragged: it goes to where the pointer is.
    running.send(ZVEM_GO_TO_ROW, 1);
    EXPECT_EQ(zveModify(running.control, "zevoform.zoom=200 zevoform.detail.height=60"), "");
    drag({430, 220}, {450, 120}, [&] { SendMessage(running.control, WM_VSCROLL, SB_LINEDOWN, 0); });
    EXPECT_EQ(places("star"), (Places{210, 15, 40, 18}));
    EXPECT_EQ(told, 1);
    drag({450, 120}, {470, 120}, [&] { DestroyWindow(running.control); });
}

TEST(Editing, KeepsWhatAMaskDoesNotShow) {
    const MessageBoxAnswers boxes;
    const Running running(R"(release 9;
zevoform(units=1)
detail(height=20)
table(column=(type=datetime name=at) column=(type=time name=daily))
column(band=detail id=1 name=at tabsequence=10 x="10" y="2" height="16" width="160" format="yyyy-mm-dd hh:mm:ss" editmask.mask="yyyy-mm-dd hh:mm:ss")
column(band=detail id=2 name=daily tabsequence=20 x="210" y="2" height="16" width="100" format="hh:mm:ss" editmask.mask="hh:mm:ss")
data("2024-05-31 13:05:07.123656","13:05:07.123656",))");
    GoTo(running, 1, 1);
    TypeText("2024-06-30 13:05:07");
    KeyPress(VK_TAB);
    TypeText("14:05:07");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 1), "2024-06-30 13:05:07.123656");
    EXPECT_EQ(running.text(1, 2), "14:05:07") << "the fraction was another time's";
}

}  // namespace
