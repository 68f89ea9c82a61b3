// Cells that are copied, and what is pasted into them.
#include <functional>

#include "editing.h"
#include "engine/format/display_format.h"
#include "win32/testing_dialogs.h"

namespace {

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
        {"char(20)", "ddlb.allowedit=yes", nullptr, "Pen", "Pen"},
        {"char(20)", "edit.limit=0", "ddlb.allowedit=yes", "Paid", "X"},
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

// Ctrl+C takes the rows there, and a hole in one of them is easily overlooked.
TEST(Editing, SparesTheTextOfTheCellWhereRowsWereJustMarked) {
    const Running running(RowWith("", "", "1"));
    const auto clickRow = [&](long row, WPARAM keys) {
        MouseClick(running.control, 20, static_cast<int>(row) * 40 - 20, MouseButton::Left, keys);
    };
    const auto markRows = [&] {
        clickRow(1, 0);
        clickRow(3, MK_SHIFT);
    };
    const auto deleteByKey = [] { KeyPress(VK_DELETE); };
    const struct {
        const char* what;
        std::function<void()> act;
        const char* left;
    } cases[] = {
        {"Delete", deleteByKey, "5"},
        {"Backspace", [] { KeyPress(VK_BACK); }, "5"},
        {"cut by key", [] { KeyPress('X', MK_CONTROL); }, "5"},
        {"clear by menu", [] { SendMessage(GetFocus(), WM_CLEAR, 0, 0); }, "5"},
        {"a click into the cell", [&] { clickRow(3, 0), KeyPress('A', MK_CONTROL), deleteByKey(); }, ""},
        {"a key that moves the caret", [&] { KeyPress(VK_HOME), deleteByKey(); }, ""},
        {"typing", [&] { TypeText("78"), KeyPress(VK_BACK); }, "7"},
    };
    for (const auto& [what, act, left] : cases) {
        SCOPED_TRACE(what);
        zveSetItemString(running.control, 3, 1, "5");
        markRows();
        EXPECT_EQ(zveDescribe(running.control, "zevoform.selected"), "3");
        act();
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(3, 1), left);
    }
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
    EXPECT_EQ(told.shown().size(), 1u) << "only when he leaves the cell";
}

// Mails, pages and text editors copy it with the line.
TEST(Editing, AFieldOfOneLineTakesNoEndOfALine) {
    const Running running(
        "release 9;\nzevoform(units=1)\ndetail(height=20 height.autosize=yes)\n"
        "table(column=(type=char(99) name=code))\ncolumn(band=detail id=1 name=code tabsequence=10 "
        "x=\"0\" y=\"2\" height=\"16\" width=\"90\" height.autosize=yes edit.limit=0)\ndata(\"\")");
    GoTo(running, 1, 1);
    ASSERT_TRUE(OpenClipboard(running.control));
    EmptyClipboard();
    SetClipboardData(CF_TEXT, "0077777\n");
    CloseClipboard();
    KeyPress('V', MK_CONTROL);
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 1), "0077777");
}

TEST(Editing, WithoutALimitATextComesWhole) {
    std::string source = kSmall;
    source.replace(source.find("edit.case=upper"), 15, "edit.limit=0");
    const Running running(source);
    GoTo(running, running.send(ZVEM_INSERT_ROW), 1);
    const std::string remarks(40'000, 'x');
    ASSERT_TRUE(OpenClipboard(running.control));
    EmptyClipboard();
    SetClipboardData(CF_TEXT, remarks);
    CloseClipboard();
    const MessageBoxAnswers told({IDOK});
    KeyPress('V', MK_CONTROL);
    EXPECT_TRUE(told.shown().empty());
    EXPECT_EQ(zveGetEditText(running.control).size(), remarks.size());
}

TEST(Editing, TellsWhoLeavesTheCellWhenHeTypedTooMuch) {
    const std::string told = "Code takes only 5 characters. The rest was left out.";
    const auto typing = [](const char* text) { return [text] { TypeText(text); }; };
    const auto back = [](int times) {
        return [times] {
            for (int i = 0; i < times; ++i) KeyPress(VK_BACK);
        };
    };
    const auto all = [] { KeyPress('A', MK_CONTROL); };
    const struct {
        const char* what;
        std::vector<std::function<void()>> steps;
        int limit;
        std::string code;
        bool isTold;
    } cases[] = {
        {"all that fits", {typing("2026/")}, 5, "2026/", false},
        {"too much", {typing("2026/003")}, 5, "2026/", true},
        {"begun anew", {typing("2026/003"), all, typing("26/03")}, 5, "26/03", false},
        {"mended further in front",
         {typing("2026/03"), [] { KeyPress(VK_HOME); }, [] { KeyPress(VK_DELETE); },
          [] { KeyPress(VK_DELETE); }, [] { KeyPress(VK_END); }, typing("03")},
         5,
         "26/03",
         false},
        {"taken back by Undo",
         {typing("ABCDE"), all, typing("2026/003"), [] { KeyPress('Z', MK_CONTROL); }},
         5,
         "ABCDE",
         false},
        {"taken back and written shorter", {typing("2026/003"), back(2), typing("7")}, 5, "2027", false},
        {"a slip at the end, by who doesn't look",
         {typing("2026/003"), back(1), typing("4")},
         5,
         "20264",
         true},
        {"only the letter too much taken back", {typing("2026/0"), back(1)}, 5, "2026", true},
        {"a command's key", {typing("2026/"), [] { KeyPress('1', MK_CONTROL); }}, 5, "2026/", false},
        {"a blank behind it", {typing("2026/ ")}, 5, "2026/", false},
        {"a key pressed twice", {typing("JJ")}, 1, "J", false},
        {"another letter instead", {typing("JK"), back(1), typing("K")}, 1, "K", false},
        {"two letters", {typing("JK")}, 1, "J", true},
    };
    const auto expect = [&](const auto& each, bool severalLines) {
        const auto& [what, steps, limit, code, isTold] = each;
        SCOPED_TRACE(std::string(what) + (severalLines ? ", in a field of several lines" : ""));
        std::string source = kSmall;
        if (severalLines)
            source.replace(source.find("height=\"16\" width=\"100\" resize"), 11, "height=\"40\"");
        source.replace(source.find("edit.case=upper"), 15, "edit.limit=" + std::to_string(limit));
        source.erase(source.find("validation="), source.find(")\n column") - source.find("validation="));
        const Running running(source);
        GoTo(running, running.send(ZVEM_INSERT_ROW), 1);
        const MessageBoxAnswers answers({IDOK});
        for (const auto& step : steps) step();
        EXPECT_TRUE(answers.shown().empty()) << "not while he types";
        KeyPress(VK_TAB);
        ASSERT_EQ(answers.shown().size(), isTold);
        if (isTold && limit == 5) {
            EXPECT_EQ(answers.shown()[0].text, told);
        }
        EXPECT_EQ(running.send(ZVEM_CURRENT_COLUMN), isTold ? 1 : 2) << "there he can mend it";
        if (isTold) KeyPress(VK_TAB);
        EXPECT_EQ(answers.shown().size(), isTold) << "once";
        EXPECT_EQ(running.send(ZVEM_CURRENT_COLUMN), 2);
        EXPECT_EQ(running.text(running.send(ZVEM_ROW_COUNT), 1), code);
    };
    for (const auto& each : cases)
        for (const bool severalLines : {false, true}) expect(each, severalLines);
}

TEST(Editing, WhatHasRoomIsKeptWhenTheFieldGoes) {
    const Running running(
        "release 9;\nzevoform(units=1)\nheader(height=30)\ndetail(height=20)\n"
        "table(column=(type=char(20) name=code dbname=\"code\") retrieve=\"SELECT 'A' AS code\")\n"
        "button(band=header name=b_search text=\"Search\" enabled=yes action=\"18\" x=\"200\" y=\"4\" "
        "height=\"20\" width=\"80\")\n"
        "column(band=detail id=1 name=code tabsequence=1 x=\"1\" y=\"1\" height=\"16\" width=\"90\" "
        "edit.limit=5)\n");
    running.retrieve();
    GoTo(running, 1, 1);
    KeyPress('A', MK_CONTROL);
    TypeText("2026/003");
    const MessageBoxAnswers told({IDOK});
    MouseClick(running.control, 220, 10);  // query mode lies over the rows
    EXPECT_EQ(running.text(1, 1), "2026/");
    ASSERT_EQ(told.shown().size(), 1u);
    EXPECT_EQ(told.shown()[0].text, "code takes only 5 characters. The rest was left out.");
}

TEST(Editing, ACopiedDateKeepsItsCentury) {
    const Running running(
        "release 9;\nzevoform(units=1)\ndetail(height=20)\ntable(column=(type=date name=day))\n"
        "data(1946-11-04,2046-12-05,2046-12-06,)\ncolumn(band=detail id=1 name=day tabsequence=1 x=\"1\" "
        "y=\"1\" height=\"16\" width=\"90\" format=\"mm/dd/yy\")\n");
    const auto copy = [&](long from, long to) {
        GoTo(running, from, 1);
        KeyPress('A', MK_CONTROL);
        KeyPress('C', MK_CONTROL);
        GoTo(running, to, 1);
        KeyPress('A', MK_CONTROL);
        KeyPress('V', MK_CONTROL);
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(to, 1), running.text(from, 1));
    };
    copy(1, 2);
    copy(3, 1);
}

TEST(Editing, RowsOfASpreadsheetAreNoTextOfOneLine) {
    const std::string refused = "Several rows can't be a value of code.";
    const struct {
        const char *place, *copied, *value;
        std::string told;
    } cases[] = {{"height=\"16\"", "A1\t5\nA2\t7\n", "old", refused},
                 {"height=\"16\"", "A1\t5\r\nA2\t7\r\n", "old", refused},
                 {"height=\"16\" ddlb.allowedit=yes", "A1\t5\nA2\t7\n", "old", refused},
                 {"height=\"16\"", "A1\t5\n", "A1 5", ""},
                 {"height=\"16\"", "a name of\ntwo lines\n", "a name of two lines", ""},
                 {"height=\"16\" height.autosize=yes", "1.\tBread\n2.\tMilk", "1. Bread 2. Milk", ""},
                 {"height=\"50\"", "1.\tBread\n2.\tMilk", "1.\tBread\n2.\tMilk", ""}};
    const auto byKey = [](const char*) { KeyPress('V', MK_CONTROL); };
    const auto byDrop = [](const char* text) { DropText(GetFocus(), 5, 5, text); };
    for (const auto& way : std::initializer_list<void (*)(const char*)>{byKey, byDrop})
        for (const auto& [place, copied, value, told] : cases) {
            SCOPED_TRACE(std::string(copied) + " into " + place + (way == +byDrop ? ", dropped" : ""));
            const Running running(
                "release 9;\nzevoform(units=1)\ndetail(height=60)\ntable(column=(type=char(99) name=code "
                "values=\"x/\"))\ndata(\"old\")\ncolumn(band=detail id=1 name=code tabsequence=1 x=\"1\" "
                "y=\"1\" width=\"90\" edit.limit=0 " +
                std::string(place) + ")\n");
            GoTo(running, 1, 1);
            ASSERT_TRUE(OpenClipboard(running.control));
            EmptyClipboard();
            SetClipboardData(CF_TEXT, copied);
            CloseClipboard();
            const MessageBoxAnswers answers;
            KeyPress('A', MK_CONTROL);
            if (way == +byDrop && told.empty()) KeyPress(VK_DELETE);
            way(copied);
            EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
            EXPECT_EQ(running.text(1, 1), value);
            ASSERT_EQ(answers.shown().size(), !told.empty());
            if (!told.empty()) {
                EXPECT_EQ(answers.shown()[0].text, told);
            }
        }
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

}  // namespace
