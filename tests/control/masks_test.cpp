// Cells with a mask.
#include "editing.h"
#include "win32/testing_dialogs.h"

namespace {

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

// An arrow counts in a field with spin buttons only where nobody types, or passes.
TEST(Editing, ArrowsLeadDownAColumnOfNumbersThatAreTypedAlsoWithSpinButtons) {
    for (const char* spin : {"", " editmask.spin=yes"}) {
        SCOPED_TRACE(spin);
        const Running running(
            "release 9;\r\nzevoform(units=1) detail(height=20) table(column=(type=long name=pieces))\r\n"
            "column(band=detail id=1 name=pieces tabsequence=10 x=\"10\" y=\"2\" height=\"16\" "
            "width=\"100\" editmask.autoskip=no editmask.mask=\"#####\"" +
            std::string(spin) + ")data(5,6,7,8,9,)");
        GoTo(running, 1, 1);
        for (const char* typed : {"20", "6", "", "40"}) {  // the second has it already, the third is passed
            if (*typed) TypeText(typed);
            KeyPress(VK_DOWN);
        }
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        std::string all;
        for (long row = 1; row <= 5; ++row) all += running.text(row, 1) + ' ';
        EXPECT_EQ(all, "20 6 7 40 9 ");
    }
}

// MariaDB has them in its columns of times. No mask has room for them.
TEST(Editing, WhoPassesALengthOfTimeLeavesItAsItIs) {
    for (const char* mask : {"", " editmask.mask=\"hh:mm\"", " editmask.mask=\"hh:mm:ss\" editmask.spin=yes",
                             " editmask.mask=\"h:mm am/pm\"", " format=\"h:mm am/pm\""}) {
        SCOPED_TRACE(mask);
        const Running running(
            "release 9;\r\nzevoform(units=1) detail(height=20) table(column=(type=time name=worked))\r\n"
            "column(band=detail id=1 name=worked tabsequence=10 x=\"10\" y=\"2\" height=\"16\" "
            "width=\"100\"" +
            std::string(mask) + ")data(\"123:59:59\",\"-02:30:00\",\"08:00:00\",)");
        GoTo(running, 1, 1);
        for (const long row : {2, 3}) GoTo(running, row, 1);
        EXPECT_EQ(running.text(1, 1) + ' ' + running.text(2, 1), "123:59:59 -02:30:00");
        EXPECT_EQ(running.send(ZVEM_MODIFIED_COUNT), 0);
    }
}

TEST(Editing, ATimeThatIsHalfTypedIsRefused) {
    for (const char* mask : {"hh:mm", "hh:mm:ss", "[time]"}) {
        const Running running(
            "release 9;\r\nzevoform(units=1) detail(height=20) table(column=(type=time name=starts))\r\n"
            "column(band=detail id=1 name=starts tabsequence=10 x=\"10\" y=\"2\" height=\"16\" "
            "width=\"100\" editmask.mask=\"" +
            std::string(mask) + "\")data(\"10:30:00\",)");
        GoTo(running, 1, 1);
        for (const char* typed : {"115", "229"}) {
            const MessageBoxAnswers told({IDOK});
            TypeText(typed);
            EXPECT_LT(running.send(ZVEM_ACCEPT_EDIT), 0) << typed << " in " << mask;
            EXPECT_EQ(told.shown().size(), 1u);
        }
        TypeText("0115");
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(1, 1), "01:15:00") << mask;
    }
}

// Whoever takes a slip back is still typing.
TEST(Editing, AnArrowLeadsOnAlsoBehindANumberThatUndoBroughtBack) {
    const Running running(
        "release 9;\r\nzevoform(units=1) detail(height=20) table(column=(type=long name=pieces))\r\n"
        "column(band=detail id=1 name=pieces tabsequence=10 x=\"10\" y=\"2\" height=\"16\" "
        "width=\"100\" editmask.mask=\"#####\" editmask.spin=yes)data(5,6,)");
    GoTo(running, 1, 1);
    TypeText("20");
    KeyPress(VK_BACK);
    KeyPress('Z', MK_CONTROL);
    KeyPress(VK_DOWN);
    EXPECT_EQ(running.text(1, 1) + ' ' + std::to_string(running.send(ZVEM_CURRENT_ROW)), "20 2");
}

// Until a date is whole, or where other parts of it follow, an arrow counts the part at the caret.
TEST(Editing, ArrowsLeadDownAColumnOfDatesThatAreTypedWhole) {
    const Running running(
        "release 9;\r\nzevoform(units=1) detail(height=20) table(column=(type=date name=day))\r\n"
        "column(band=detail id=1 name=day tabsequence=10 x=\"10\" y=\"2\" height=\"16\" "
        "width=\"100\" editmask.mask=\"dd.mm.yyyy\" editmask.spin=yes)data(null,null,null,null,)");
    GoTo(running, 1, 1);
    for (const char* typed : {"20.01.2007", "3.2.2007", "05062007"}) {
        TypeText(typed);
        KeyPress(VK_DOWN);
    }
    TypeText("07.08.2007");
    KeyPress(VK_LEFT);
    KeyPress(VK_DOWN);
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    std::string all;
    for (long row = 1; row <= 4; ++row) all += running.text(row, 1) + ' ';
    EXPECT_EQ(all, "2007-01-20 2007-02-03 2007-06-05 2006-08-07 ");
}

TEST(Editing, WhatIsTypedReplacesANumberThatWasCounted) {
    const Running running(
        "release 9;\r\nzevoform(units=1) detail(height=20) table(column=(type=long name=pieces))\r\n"
        "column(band=detail id=1 name=pieces tabsequence=10 x=\"10\" y=\"2\" height=\"16\" "
        "width=\"100\" editmask.mask=\"#####\" editmask.spin=yes)data(5,6,)");
    GoTo(running, 1, 1);
    KeyPress(VK_UP);
    KeyPress(VK_UP);
    EXPECT_EQ(zveGetEditText(running.control), "7");
    TypeText("30");
    EXPECT_EQ(zveGetEditText(running.control), "30");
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
    KeyPress(VK_LEFT);  // behind a whole date it would lead to another row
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
