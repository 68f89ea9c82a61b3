// Keys that lead from cell to cell, and from page to page.
#include "editing.h"
#include "win32/testing_dialogs.h"

namespace {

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

// To the last row and the first one leads from a value as one finds it.
TEST(Editing, EndAndHomeWithCtrlStayInATextThatOneIsAtWorkOn) {
    const auto end = [] { KeyPress(VK_END, MK_CONTROL); };
    const auto home = [] { KeyPress(VK_HOME, MK_CONTROL); };
    const struct {
        const char* name;
        std::function<void(const Running& running)> steps;
        const char* texts;  // of all rows, once "+" was typed
        const char* selects = "yes";
    } cases[] = {
        {"found", [&](const Running&) { end(); }, "Ann,Bea,+"},
        {"found, back", [&](const Running&) { end(), home(); }, "+,Bea,Cleo"},
        {"typed", [&](const Running&) { TypeText("Eve"), KeyPress(VK_LEFT), end(); }, "Ann,Eve+,Cleo"},
        {"typed, to its beginning", [&](const Running&) { TypeText("Eve"), home(); }, "Ann,+Eve,Cleo"},
        {"typed as it was", [&](const Running&) { TypeText("Bea"), home(); }, "Ann,+Bea,Cleo"},
        {"emptied", [&](const Running&) { KeyPress(VK_DELETE), end(); }, "Ann,+,Cleo"},
        {"caret by key", [&](const Running&) { KeyPress(VK_HOME), end(); }, "Ann,Bea+,Cleo"},
        {"caret by key, and the design changes",
         [&](const Running& running) {
             KeyPress(VK_HOME), zveModify(running.control, "a.edit.case=upper"), end();
         },
         "Ann,Bea+,Cleo"},
        {"caret by mouse",
         [&](const Running& running) {
             MouseClick(reinterpret_cast<HWND>(running.send(ZVEM_EDITOR)), 1, 5), end();
         },
         "Ann,Bea+,Cleo"},
        {"confirmed", [&](const Running&) { end(), TypeText("Eve"), KeyPress(VK_RETURN), home(); },
         "+,Bea,Eve"},
        {"typed and dropped", [&](const Running&) { TypeText("Eve"), KeyPress(VK_ESCAPE), end(); },
         "Ann,Bea,+"},
        {"typed in a dialog's list",
         [&](const Running& running) {
             zveSendMessage(running.control, ZVEM_GRID_MODE, 2, 0), TypeText("Eve"), end();
         },
         "Ann,Eve,+"},
        {"found with the caret before it", [&](const Running&) { end(); }, "Ann,Bea,+Cleo", "no"},
    };
    for (const auto& [name, steps, texts, selects] : cases) {
        SCOPED_TRACE(name);
        const Running running(
            "release 9;\nzevoform(units=1) detail(height=20)\ntable(column=(type=char(9) name=a))\n"
            "column(band=detail id=1 name=a tabsequence=10 x=\"0\" y=\"0\" height=\"16\" width=\"100\" "
            "edit.autoselect=" +
            std::string(selects) + ")\ndata(\"Ann\",\"Bea\",\"Cleo\")");
        GoTo(running, 2, 1);
        steps(running);
        TypeText("+");
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(1, 1) + ',' + running.text(2, 1) + ',' + running.text(3, 1), texts);
    }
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

TEST(Editing, WhatIsRefusedComesBackIntoSight) {
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=150)\r\ntable(column=(type=long name=a))\r\n"
        "column(band=detail id=1 name=a tabsequence=10 x=\"10\" y=\"2\" width=\"100\" height=\"16\")\r\n"
        "data(1,2,3,4,)\r\n",
        {400, 160});
    const MessageBoxAnswers boxes;
    GoTo(running, 1, 1);
    TypeText("x");
    running.send(ZVEM_NEXT_PAGE);
    MouseClick(running.control, 20, 10);
    EXPECT_EQ(boxes.shown().size(), 1u);
    EXPECT_EQ(NumberOf(running, "zevoform.firstrowonpage"), 1);
}

TEST(Editing, NothingMovesWhereWhatIsRefusedIsInSight) {
    const auto object = [](int height, int y, const std::string& rest) {
        return "release 9;\r\nzevoform(units=1)\r\ndetail(height=" + std::to_string(height) +
               ")\r\ntable(column=(type=long name=a))\r\ncolumn(band=detail id=1 name=a tabsequence=10 "
               "x=\"10\" y=\"" +
               std::to_string(y) + "\" width=\"100\" height=\"16\")\r\n" + rest +
               "data(1,2,3,4,5,6,7,8,9,)\r\n";
    };
    const struct {
        std::string object;
        int linesDown;
    } cases[] = {
        {object(400, 300, ""), 0},  // higher than the window
        {object(20, 2, "group(level=1 header.height=80 trailer.height=0 by=(\"a\"))\r\n"), 4},
    };
    for (const auto& [source, linesDown] : cases) {
        const Running running(source, {400, 160});
        const MessageBoxAnswers boxes;
        GoTo(running, 2, 1);
        for (int line = 0; line < linesDown; ++line) SendMessage(running.control, WM_VSCROLL, SB_LINEDOWN, 0);
        TypeText("x");
        const int before = GetScrollPos(running.control, SB_VERT);
        KeyPress(VK_TAB);
        EXPECT_EQ(boxes.shown().size(), 1u);
        EXPECT_EQ(GetScrollPos(running.control, SB_VERT), before);
    }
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

TEST(Editing, DownOpensAListInAFormAndLeadsThroughTheRowsOfATable) {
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
        EXPECT_EQ(running.text(1, 1) + ' ' + running.text(1, 2), isForm ? " May 4" : " ");
        EXPECT_EQ(running.text(2, 2), isForm ? "" : "May 4");
        if (!isForm) continue;
        for (const int downs : {2, 1}) {
            GoTo(running, 1, 1);
            for (int i = 0; i < downs; ++i) KeyPress(VK_DOWN);
            KeyPress(VK_TAB);
            EXPECT_EQ(running.text(1, 1), "R") << "the key that opens the list chooses nothing";
        }
    }
}

// The next record is somebody else's.
TEST(Editing, EnterAndTheArrowsLeadThroughTheFieldsOfAFormAndTheRowsOfATable) {
    const auto text = [](const char* words, const char* x, const char* y) {
        return "text(band=detail text=\"" + std::string(words) + "\" x=\"" + x + "\" y=\"" + y +
               "\" height=\"16\" width=\"60\")\n";
    };
    const struct {
        bool isForm;
        std::string name, town, texts;  // where they stand
    } layouts[] = {{true, "2", "22", text("Name", "0", "2") + text("Town", "0", "22")},
                   {false, "2", "2", ""},
                   {false, "22", "22", text("Name", "90", "2") + text("Town", "180", "2")},
                   {false, "2", "2", text("Both as in the passport", "90", "22")}};
    const struct {
        const char* typed;  // > is Enter, v and ^ are the arrows
        const char *inForm, *inTable;
    } cases[] = {
        {"Ada>Bonn>", "Ada,Bonn,Eve,Oslo", "Ada,Rome,Bonn,Oslo"},
        {"Ada>Bonn>!", "Ada,Bonn!,Eve,Oslo", "Ada,Rome,Bonn!,Oslo"},
        {"AdavBonnv", "Ada,Bonn,Eve,Oslo", "Ada,Rome,Bonn,Oslo"},
        {"AdavBonn^Ina^", "Ina,Bonn,Eve,Oslo", "Ina,Rome,Bonn,Oslo"},
    };
    for (const auto& [isForm, name, town, texts] : layouts)
        for (const auto& [typed, inForm, inTable] : cases) {
            SCOPED_TRACE(typed + std::string(isForm ? " in a form " : " in a table ") + texts);
            const Running running(
                "release 9;\nzevoform(units=1)\ndetail(height=50)\n"
                "table(column=(type=char(9) name=name) column=(type=char(9) name=town))\n"
                "column(band=detail id=1 name=name tabsequence=10 x=\"90\" height=\"16\" width=\"80\" "
                "edit.autoselect=yes y=\"" +
                name +
                "\")\n"
                "column(band=detail id=2 name=town tabsequence=20 x=\"180\" height=\"16\" width=\"80\" "
                "edit.autoselect=yes y=\"" +
                town + "\")\n" + texts + "data(\"Bob\",\"Rome\",\"Eve\",\"Oslo\",)\n");
            GoTo(running, 1, 1);
            for (const char* letter = typed; *letter; ++letter)
                if (const auto key = std::string_view(">v^").find(*letter); key != std::string_view::npos)
                    KeyPress(std::array{VK_RETURN, VK_DOWN, VK_UP}[key]);
                else
                    TypeText(std::string(1, *letter));
            EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
            EXPECT_EQ(running.text(1, 1) + ',' + running.text(1, 2) + ',' + running.text(2, 1) + ',' +
                          running.text(2, 2),
                      isForm ? inForm : inTable);
        }
}

// Two fields below each other, with their labels.
std::string FormOf(const std::string& first, const std::string& second) {
    return "release 9;\nzevoform(units=1)\ndetail(height=50)\ntable(column=(type=char(9) name=state "
           "values=\"Open\tO/Sent\tS/Paid\tP/\") "
           "column=(type=long name=pieces))\n"
           "text(band=detail text=\"State\" x=\"0\" y=\"2\" height=\"16\" width=\"60\")\n"
           "text(band=detail text=\"Pieces\" x=\"0\" y=\"22\" height=\"16\" width=\"60\")\n"
           "column(band=detail id=1 name=state x=\"90\" y=\"2\" height=\"16\" width=\"200\" " +
           first + ")\ncolumn(band=detail id=2 name=pieces x=\"90\" y=\"22\" height=\"16\" width=\"80\" " +
           second + ")\ndata(\"O\",1,\"O\",2,\"O\",3,)\n";
}

TEST(Editing, DownLeadsThroughTheRecordsOfAFormThatOnlyShows) {
    const std::string fields[] = {"tabsequence=10 edit.limit=0", "tabsequence=20 edit.limit=0"};
    for (const char* only : {"zevoform.readonly=yes", "zevoform.print.preview=yes"}) {
        SCOPED_TRACE(only);
        const Running running(FormOf(fields[0], fields[1]));
        GoTo(running, 1, 1);
        EXPECT_EQ(zveModify(running.control, only), "");
        for (const int key : {VK_DOWN, VK_RETURN}) KeyPress(key);
        EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 3);
    }
}

TEST(Editing, EnterAndDownLeadToTheNextRecordWhereEachHasASingleField) {
    for (const int key : {VK_RETURN, VK_DOWN}) {
        const Running running(FormOf("tabsequence=0 edit.limit=0", "tabsequence=10 edit.autoselect=yes"));
        GoTo(running, 1, 2);
        for (const char* pieces : {"5", "7", "9"}) {
            TypeText(pieces);
            KeyPress(key);
        }
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(1, 2) + running.text(2, 2) + running.text(3, 2), "579");
    }
}

TEST(Editing, EnterAndDownStayInTheRecordFromARemarkBesideAllLabels) {
    for (const int key : {VK_RETURN, VK_DOWN}) {
        std::string form = FormOf("tabsequence=10", "tabsequence=20");
        form.insert(form.find("column=(type=long"), "column=(type=char(9) name=remark) ");
        form.replace(form.find("id=2"), 4, "id=3");
        form.replace(form.find("data("), std::string::npos,
                     "column(band=detail id=2 name=remark tabsequence=30 x=\"300\" y=\"2\" height=\"36\" "
                     "width=\"80\" edit.autohscroll=yes edit.autoselect=yes)\n"
                     "data(\"O\",\"old\",1,\"O\",\"other\",2,)\n");
        const Running running(form);
        GoTo(running, 1, 2);
        KeyPress(key);
        TypeText("!");
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(2, 2), "other") << key;
    }
}

TEST(Editing, DownStaysInARecordWhoseFieldHasProtectedItself) {
    const Running running(
        FormOf("tabsequence=10 radiobuttons.columns=3 "
               "protect=\"0~tif(state = ~\"S~\", 1, 0)\"",
               "tabsequence=20 edit.limit=0"));
    GoTo(running, 1, 1);
    for (int i = 0; i < 4; ++i) KeyPress(VK_DOWN);
    EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 1);
    EXPECT_EQ(running.text(1, 1) + running.text(2, 1), "SO");
}

TEST(Editing, ArrowsChangeNothingInTheFieldsOfAFormThatTheyLeadThrough) {
    const std::string first = "tabsequence=10 edit.limit=0", second = "tabsequence=20 ";
    const struct {
        std::string state, pieces;
        int from;
    } cases[] = {{second + "radiobuttons.columns=3", first, 2},
                 {second + "ddlb.limit=0", first, 2},
                 {first, second + "editmask.mask=\"##\" editmask.spin=yes", 1}};
    for (const auto& [state, pieces, from] : cases) {
        SCOPED_TRACE(state + ' ' + pieces);
        const Running running(FormOf(state, pieces));
        GoTo(running, 1, from);
        for (const int key : {VK_DOWN, VK_DOWN, VK_DOWN, VK_UP}) KeyPress(key);
        EXPECT_EQ(running.send(ZVEM_CURRENT_COLUMN), from);
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(1, 1) + running.text(1, 2), "O1");
    }
}

TEST(Editing, ArrowsChooseAgainForWhoeverIsLedToButtonsOtherwise) {
    const Running running(FormOf("tabsequence=20 radiobuttons.columns=3", "tabsequence=10 edit.limit=0"));
    GoTo(running, 1, 2);
    KeyPress(VK_UP);
    GoTo(running, 1, 1);
    KeyPress(VK_DOWN);
    EXPECT_NE(running.text(1, 1), "O");
}

// A cell that grows with its text has several lines only as long as that is long.
TEST(Editing, DownLeadsOnFromACellWhoseTextHasBecomeShort) {
    const Running running(
        "release 9;\nzevoform(units=1)\ndetail(height=20 height.autosize=yes)\n"
        "table(column=(type=char(200) name=note))\n"
        "column(band=detail id=1 name=note tabsequence=10 x=\"0\" y=\"2\" height=\"16\" width=\"80\" "
        "height.autosize=yes edit.autoselect=yes edit.autohscroll=no)\n"
        "data(\"a remark that needs some lines of the cell\",\"b\",\"c\",)\n");
    GoTo(running, 1, 1);
    KeyPress(VK_DOWN);
    EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 1) << "through the lines of a long one";
    KeyPress('A', MK_CONTROL);
    for (const char* typed : {"paid", "open", "paid"}) {
        TypeText(typed);
        KeyPress(VK_DOWN);
    }
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 1) + ' ' + running.text(2, 1) + ' ' + running.text(3, 1), "paid open paid");
}

TEST(Editing, DownLeadsToTheRowBelowWhereTwoStandSideBySide) {
    const Running running(
        "release 9;\nzevoform(units=1 rows_per_detail=2)\ndetail(height=20)\ntable(column=(type=char(9) "
        "name=town))\n"
        "column(band=detail id=1 name=town tabsequence=10 x=\"0\" y=\"2\" height=\"16\" width=\"80\")\n"
        "column(band=detail id=1 name=town_2 tabsequence=20 x=\"90\" y=\"2\" height=\"16\" width=\"80\" "
        "row_in_detail=2)\ndata(\"a\",\"b\",\"c\",\"d\",\"e\",)\n");
    const struct {
        long from;
        int key;
        std::vector<long> rows;
    } cases[] = {{1, VK_DOWN, {3, 5}},
                 {2, VK_DOWN, {4, 5}},  // nothing stands below 4
                 {5, VK_UP, {3, 1, 1}},
                 {4, VK_UP, {2, 2}},
                 {1, VK_RETURN, {2, 3}}};
    for (const auto& [from, key, rows] : cases) {
        GoTo(running, from, 1);
        for (const long row : rows) {
            KeyPress(key);
            EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), row) << "from " << from;
        }
    }
    GoTo(running, 1, 1);
    TypeText("P1");
    KeyPress(VK_DOWN);
    TypeText("P2");
    running.send(ZVEM_ACCEPT_EDIT);
    EXPECT_EQ(running.text(1, 1) + running.text(2, 1) + running.text(3, 1), "P1bP2");
}

}  // namespace
