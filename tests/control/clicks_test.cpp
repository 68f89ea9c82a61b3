// What a click means, in a cell and beside it.
#include "editing.h"
#include "win32/testing_dialogs.h"

namespace {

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
         {Press{kGrid, 44, 2}, {kGrid, 60, 2}, {kGrid, 76, 2}, {kTabular, 50, 2}, {kTabular, 44, 2}}) {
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
        for (const int key : {VK_RETURN, VK_UP}) {
            KeyPress(key);
            TypeText("7");
        }
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(1, 1) + running.text(1, 3), "13") << "typed down the column, at " << x;
        EXPECT_EQ(running.text(2, 1) + running.text(2, 3), "89") << "typed down the column, at " << x;
        MouseClick(running.control, 20, 10);
        TypeText("5");
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(1, 1), "5");
    }
}

// Each row says by itself whether a value takes text.
TEST(Editing, WhoClicksAClosedValueTypesThereInTheNextRowThatTakesIt) {
    for (const int key : {VK_RETURN, VK_DOWN}) {
        const Running running(
            "release 9;\nzevoform(units=1) detail(height=20)\n"
            "table(column=(type=long name=a) column=(type=long name=b))\ndata(1,2,3,4,5,6,)\n"
            "column(band=detail id=1 name=a tabsequence=10 x=\"2\" y=\"2\" height=\"16\" width=\"50\")\n"
            "column(band=detail id=2 name=b tabsequence=20 x=\"60\" y=\"2\" height=\"16\" width=\"50\" "
            "protect=\"0~tif(a = 1, 1, 0)\")\n");
        GoTo(running, 1, 1);
        MouseClick(running.control, 80, 10);
        TypeText("7");
        KeyPress(key);
        TypeText("8");
        KeyPress(key);
        TypeText("9");
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        std::string all;
        for (long row = 1; row <= 3; ++row) all += running.text(row, 1) + running.text(row, 2) + ' ';
        EXPECT_EQ(all, "12 38 59 ");
    }
}

TEST(Editing, WhoClicksAClosedValueOfAFormStaysInItsRecord) {
    constexpr struct {
        int y;
        int key;
        const char* values;  // of both records
    } cases[] = {{30, VK_RETURN, "129 456 "},
                 {30, VK_DOWN, "129 456 "},
                 {30, VK_UP, "923 456 "},
                 {70, VK_RETURN, "123 456 "},
                 {70, VK_UP, "129 456 "}};
    for (const auto& [y, key, values] : cases) {
        const Running running(
            "release 9;\nzevoform(units=1) detail(height=80)\n"
            "table(column=(type=long name=a) column=(type=long name=b) column=(type=long name=c))\n"
            "data(1,2,3,4,5,6,)\n"
            "text(band=detail text=\"A\" x=\"2\" y=\"2\" height=\"16\" width=\"50\")\n"
            "text(band=detail text=\"B\" x=\"2\" y=\"22\" height=\"16\" width=\"50\")\n"
            "column(band=detail id=1 name=a tabsequence=10 x=\"60\" y=\"2\" height=\"16\" width=\"50\")\n"
            "column(band=detail id=2 name=b tabsequence=20 x=\"60\" y=\"22\" height=\"16\" width=\"50\" "
            "protect=\"0~tif(a = 4, 0, 1)\")\n"
            "column(band=detail id=3 name=c tabsequence=30 x=\"60\" y=\"42\" height=\"16\" width=\"50\")\n"
            "compute(band=detail name=d expression=\"a + b\" x=\"60\" y=\"62\" height=\"16\" "
            "width=\"50\")\n");
        GoTo(running, 1, 1);
        MouseClick(running.control, 80, y);
        KeyPress(key);
        TypeText("9");
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        std::string all;
        for (long row = 1; row <= 2; ++row)
            all += running.text(row, 1) + running.text(row, 2) + running.text(row, 3) + ' ';
        EXPECT_EQ(all, values) << "at " << y << " by " << key;
    }
}

TEST(Editing, WhoBeginsARowBelowAClosedValueTypesWhereThatTakesText) {
    constexpr struct {
        int x;
        int column;
    } cases[] = {{80, 2}, {140, 1}};  // a column that is open in new rows, and a computed field
    for (const auto& [x, column] : cases) {
        const Running running(
            "release 9;\nzevoform(units=1) detail(height=20)\n"
            "table(column=(type=long name=a) column=(type=long name=b) column=(type=long "
            "name=c))\ndata(1,2,3,)\n"
            "column(band=detail id=1 name=a tabsequence=10 x=\"2\" y=\"2\" height=\"16\" width=\"50\")\n"
            "column(band=detail id=2 name=b tabsequence=20 x=\"60\" y=\"2\" height=\"16\" width=\"50\" "
            "protect=\"0~tif(isnull(a), 0, 1)\")\n"
            "compute(band=detail name=d expression=\"a + b\" x=\"120\" y=\"2\" height=\"16\" width=\"50\")\n"
            "column(band=detail id=3 name=c tabsequence=30 x=\"180\" y=\"2\" height=\"16\" width=\"50\")\n");
        running.heard = [&](int code) {
            if (code != ZVEN_PAST_END) return;
            running.send(ZVEM_INSERT_ROW);
            zveSetCurrentCell(running.control, 2, 0);
        };
        GoTo(running, 1, 3);
        MouseClick(running.control, x, 10);
        KeyPress(VK_DOWN);
        TypeText("8");
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(2, column), "8");
        EXPECT_EQ(running.text(2, 3), "");
    }
}

// Two rows side by side, each with two columns and one computed field for both; only one column takes text.
std::string SideBySide(const std::string& open) {
    std::string controls;
    const auto add = [&](const std::string& column, int row, int x) {
        controls += "column(band=detail id=" + std::string(column == "a" ? "1" : "2") + " name=" + column +
                    std::to_string(row) + " tabsequence=" + std::to_string(column == open ? row * 10 : 0) +
                    " x=\"" + std::to_string(x) +
                    "\" y=\"2\" height=\"16\" width=\"50\" row_in_detail=" + std::to_string(row) + ")\n";
    };
    add("a", 1, 0);
    add("b", 1, 60);
    add("a", 2, 120);
    add("b", 2, 180);
    return "release 9;\nzevoform(units=1 rows_per_detail=2) detail(height=20)\n"
           "table(column=(type=long name=a) column=(type=long name=b))\ndata(1,2,3,4,5,6,7,8,9,10,)\n" +
           controls +
           "compute(band=detail name=d expression=\"a + b\" x=\"240\" y=\"2\" height=\"16\" width=\"50\")\n";
}

TEST(Editing, TabLeadsOnFromAClosedValueWhereTwoRowsStandSideBySide) {
    struct Press {
        const char* open;
        int x;
        int rowByTab;
    };
    for (const auto& [open, x, rowByTab] : {Press{"a", 200, 4}, {"b", 140, 3}}) {
        const Running running(SideBySide(open));
        MouseClick(running.control, x, 10);
        for (const auto& [key, row] : {std::pair(VK_RETURN, 3), {VK_TAB, rowByTab}}) {
            KeyPress(key);
            EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), row) << open;
        }
        TypeText("7");
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(rowByTab, *open == 'a' ? 1 : 2), "7");
    }
}

TEST(Editing, WhoClicksAClosedValueChangesNoOtherWhereTwoRowsStandSideBySide) {
    for (const int x : {80, 200, 260}) {
        const Running running(SideBySide("a"));
        MouseClick(running.control, x, 10);
        for (int row = 0; row < 3; ++row) {
            KeyPress(VK_RETURN);
            TypeText("0");
        }
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.send(ZVEM_MODIFIED_COUNT), 0) << "at " << x;
    }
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

TEST(Editing, ADoubleClickTakesTheWordOfAnotherCell) {
    const Running running(kShown);
    GoTo(running, 1, 1);
    MouseClick(running.control, 240, 8);
    MouseClick(reinterpret_cast<HWND>(running.send(ZVEM_EDITOR)), 8, 6);
    TypeText("9");
    EXPECT_EQ(zveGetEditText(running.control), "9/04/2024 08:15");
}

// Who sees that he has missed the place clicks again beside it.
TEST(Editing, QuickClicksAtTwoPlacesOfACellAreNoDoubleClick) {
    const Running running(
        "release 9;\nzevoform(units=1)\ndetail(height=20)\ntable(column=(type=char(99) name=note))\n"
        "column(band=detail id=1 name=note tabsequence=10 x=\"0\" y=\"0\" height=\"16\" width=\"190\")\n"
        "data(\"a\",\"one two three\",)");
    GoTo(running, 1, 1);
    MouseClick(running.control, 6, 28);
    MouseClick(reinterpret_cast<HWND>(running.send(ZVEM_EDITOR)), 180, 8);
    TypeText("4");
    EXPECT_EQ(zveGetEditText(running.control), "one two three4");
}

TEST(Editing, ADoubleClickTakesTheWordThatLayThereBeforeItsRowCameIntoSight) {
    const Running running(
        "release 9;\nzevoform(units=1)\ndetail(height=100)\ntable(column=(type=char(99) name=note))\n"
        "column(band=detail id=1 name=note tabsequence=10 x=\"0\" y=\"0\" height=\"90\" width=\"100\" "
        "edit.autoselect=no)\ndata(\"one\ntwo\nthree\nfour\nfive\",\"b\",)",
        {200, 160});
    const auto place = [&] {
        RECT field, room;
        GetWindowRect(reinterpret_cast<HWND>(running.send(ZVEM_EDITOR)), &field);
        GetWindowRect(running.control, &room);
        return POINT{field.left - room.left, field.top - room.top};
    };
    GoTo(running, 2, 1);
    const int hidden = 100 - place().y;
    ASSERT_GT(hidden, 20);
    const HWND former = reinterpret_cast<HWND>(running.send(ZVEM_EDITOR));
    const int line = 14, y = 3 * line + line / 2 - hidden;  // on "four"
    MouseClick(running.control, 10, y);
    const HWND field = reinterpret_cast<HWND>(running.send(ZVEM_EDITOR));
    ASSERT_NE(field, former);
    MousePress(field, 10 - place().x, y - place().y);
    MouseMove(field, 11 - place().x, y - place().y);
    MouseRelease(field, 11 - place().x, y - place().y);
    TypeText("4");
    EXPECT_EQ(zveGetEditText(running.control), "one\ntwo\nthree\n4\nfive");
}

TEST(Editing, ADoubleClickTakesTheWordThatLayThereBeforeItsColumnCameIntoSight) {
    const Running running(
        "release 9;\nzevoform(units=1)\ndetail(height=20)\ntable(column=(type=char(9) name=first) "
        "column=(type=char(99) name=note))\n"
        "column(band=detail id=1 name=first tabsequence=10 x=\"0\" y=\"0\" height=\"16\" width=\"100\")\n"
        "column(band=detail id=2 name=note tabsequence=20 x=\"120\" y=\"0\" height=\"16\" width=\"190\")\n"
        "data(\"a\",\"one two three four five\",)",
        {200, 90});
    GoTo(running, 1, 1);
    constexpr int kOnOne = 126;
    MouseClick(running.control, kOnOne, 8);
    const HWND field = reinterpret_cast<HWND>(running.send(ZVEM_EDITOR));
    RECT place, room;
    GetWindowRect(field, &place);
    GetWindowRect(running.control, &room);
    ASSERT_LT(place.left - room.left, 100);
    MouseSecondClick(field, kOnOne - (place.left - room.left), 8);
    TypeText("1");
    EXPECT_EQ(zveGetEditText(running.control), "1 two three four five");
}

// The first press takes what was typed, and its row grows.
TEST(Editing, ADoubleClickIsForTheRowThatLayUnderThePointer) {
    const Running running(
        "release 9;\nzevoform(units=1)\ndetail(height=20 height.autosize=yes)\n"
        "table(column=(type=char(99) name=note))\ndata(\"a\",\"b\",\"c\",\"d\",)\n"
        "column(band=detail id=1 name=note tabsequence=10 x=\"0\" y=\"2\" height=\"16\" width=\"60\" "
        "height.autosize=yes)\n"
        "text(band=background name=mark text=\"Draft\" x=\"70\" y=\"0\" height=\"200\" width=\"100\")\n");
    for (const auto& [x, clicked] : {std::pair(100, "mark\t3"), {300, ""}}) {
        zveSetItemString(running.control, 1, 1, "a");
        GoTo(running, 1, 1);
        TypeText("Paid by his sister in May");
        MouseDoubleClick(running.control, x, 50);
        EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 3);
        EXPECT_EQ(zveGetClickedObject(running.control), clicked);
    }
}

// The first press brings it into sight, and its check box under the pointer.
TEST(Editing, ADoubleClickOnARecordThatIsHalfHiddenChangesNothingElseThere) {
    const Running running(
        "release 9;\nzevoform(units=1)\ndetail(height=100)\ntable(column=(type=char(99) name=note) "
        "column=(type=char(1) name=photos values=\"On\tT/Off\tN\"))\n"
        "column(band=detail id=1 name=note tabsequence=10 x=\"0\" y=\"0\" height=\"60\" width=\"100\" "
        "edit.autoselect=no)\n"
        "column(band=detail id=2 name=photos tabsequence=20 x=\"0\" y=\"70\" height=\"16\" width=\"100\" "
        "checkbox.on=\"T\" checkbox.off=\"N\" checkbox.text=\"Photos\")\n"
        "data(\"one\",\"T\",\"one two\nthree four\nfive\",\"T\",)",
        {200, 150});
    for (int y = 102; y < 140; y += 6) {
        GoTo(running, 1, 1);
        MousePressTwice(running.control, 8, y);
        EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 2) << y;
        EXPECT_EQ(running.text(2, 2), "T") << y;
    }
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

}  // namespace
