// Finding rows by what their cells show.
#include "control/control.h"
#include "dialogs/rows/find.h"
#include "engine/format/display_format.h"
#include "tests/control/running.h"
#include "tests/painter/driven_dialogs.h"
#include "win32/testing_dialogs.h"

TEST(FindingTest, MakesAConditionOfWhatWasTyped) {
    // Without matchCase both sides of a text comparison go through upper. A text already typed as
    // one quoted literal is taken as it is, and other text is quoted with a tilde before each
    // inner quote. The fifth row begins and ends with a quote but has more between them, so it
    // isn't one literal and is escaped whole: "1" becomes ~"1~". A column without texts gets the
    // typed value unquoted.
    const struct {
        bool holdsTexts;
        const char* text;
        bool matchCase;
        const char* condition;
    } rows[] = {
        {true, "O'Neil", false, R"(upper(c) = upper("O'Neil"))"},
        {true, "O'Neil", true, R"(c = "O'Neil")"},
        {true, "'as typed'", true, "c = 'as typed'"},
        {true, R"(5" or "1" = "1)", true, R"(c = "5~" or ~"1~" = ~"1")"},
        {true, R"("1" = "1")", true, R"(c = "~"1~" = ~"1~"")"},
        {false, "12.5", false, "c = 12.5"},
    };
    for (const auto& row : rows)
        EXPECT_EQ(pzvtFindCondition("c", row.holdsTexts, row.text, row.matchCase), row.condition);
}

TEST(FindingTest, TakesWhatStandsOnTheScreen) {
    // Gives back the result of zvFindIt, with the dialog driven from the second callback. A
    // message box after OK means the text wasn't accepted as found, and Cancel then ends the
    // dialog. Each call starts from row 1 with its own boxes, so an earlier miss can't trigger the
    // Cancel.
    const auto finds = [](const Running& running, int column, const std::string& text) {
        PZVT_FINDREQUEST request;  // the first search is for the column in which one stands
        SetFocus(running.control);
        EXPECT_EQ(zveSetCurrentCell(running.control, 1, column), 0);
        const MessageBoxAnswers boxes;
        return During([&] { return zvFindIt(running.control, running.control, request, PZVT_FIND::ASK); },
                      [&](HWND dialog) {
                          SetWindowText(GetDlgItem(dialog, finding::kText), text);
                          Press(dialog, IDOK);
                          if (!boxes.shown().empty()) Press(dialog, IDCANCEL);
                      });
    };
    const Running card("employee_card");  // with departments from another table
    ASSERT_EQ(card.retrieve({std::int64_t{3}}), 1);
    SetFocus(card.control);
    ASSERT_EQ(zveSetCurrentCell(card.control, 1, 5), 0);
    const std::string department = zveGetEditText(card.control);
    // The edit text has to differ from the stored item, or finding the department wouldn't show
    // that the search goes by what is displayed.
    ASSERT_NE(department, card.text(1, 5));
    EXPECT_TRUE(finds(card, 5, department));
    EXPECT_FALSE(finds(card, 5, "No such department"));
    // The search text stays the same while the stored status changes, so a match on the check
    // box's label alone would wrongly succeed for T.
    for (const char* status : {"A", "T"}) {
        zveSetItemString(card.control, 1, 4, status);
        EXPECT_EQ(finds(card, 4, "Active"), *status == 'A') << "its check box has that text in both cases";
    }

    const Running other(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
        "table(column=(type=char(20) name=phone)column=(type=decimal(3) name=rate))\r\n"
        "data(\"5551234567\",0.125)\r\n"
        "column(band=detail id=1 name=phone tabsequence=1 x=\"0\" y=\"0\" height=\"16\" width=\"99\" "
        "editmask.mask=\"(###) ###-####\")\r\n"
        "column(band=detail id=2 name=rate tabsequence=2 x=\"99\" y=\"0\" height=\"16\" width=\"99\" "
        "format=\"0.0%\" edit.limit=0)\r\n");
    // The cell holds 5551234567 and the edit mask shows it as (555) 123-4567.
    EXPECT_TRUE(finds(other, 1, "(555) 123-4567"));
    // Now the punctuation is part of the stored value too, and the text must be found both with
    // and without it.
    zveSetItemString(other.control, 1, 1, "(555) 123-4567");
    for (const char* text : {"(555) 123-4567", "5551234567"}) EXPECT_TRUE(finds(other, 1, text));
    // The stored 0.125 is shown as 12.5% by the format 0.0%, so the typed percentage has to lead
    // back to the fraction.
    EXPECT_TRUE(finds(other, 2, "12.5%"));
    EXPECT_FALSE(finds(other, 2, "12.6%"));

    // Each entry of values pairs a shown text with its stored key: 37 is shown as 001369 and 12 as
    // 000037. The 5 has no entry and stands for itself.
    const Running lots(
        "release 9;\nzevoform(units=1)\ndetail(height=20)\n"
        "table(column=(type=long name=lot values=\"001369\t37/000037\t12/\"))\ndata(37,12,5)\n"
        "column(band=detail id=1 name=lot tabsequence=10 x=\"0\" y=\"0\" height=\"16\" width=\"99\" "
        "ddlb.allowedit=yes)\n");
    // Leading zeros may be left out, so 1369 finds 001369.
    for (const char* text : {"000037", "37", "1369", "5"}) EXPECT_TRUE(finds(lots, 1, text)) << text;
    // 12 is stored in the second row, but that row shows 000037, so neither spelling of the key
    // may find it.
    for (const char* text : {"12", "000012"}) EXPECT_FALSE(finds(lots, 1, text)) << "the key of another";

    // The format settings outlive this search, so they are kept here and put back after it;
    // otherwise later tests would run under the Turkish locale.
    const zve::FormatSettings before = zve::formatSettings();
    zve::setFormatSettings({.locale = "tr_TR"});
    zveSetItemString(card.control, 1, 2, "İnci Işık");
    EXPECT_TRUE(finds(card, 2, "inci ışık"));
    zve::setFormatSettings(before);
}

TEST(FindingTest, LooksInTheColumnOfTheLastTime) {
    const Running batches(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
        "table(column=(type=char(9) name=batch)column=(type=char(9) name=counted))\r\n"
        "data(\"0018E19\",\"\",\"0065458\",\"\")\r\n"
        "column(band=detail id=1 name=batch tabsequence=1 x=\"0\" y=\"0\" height=\"16\" width=\"99\")\r\n"
        "column(band=detail id=2 name=counted tabsequence=2 x=\"99\" y=\"0\" height=\"16\" "
        "width=\"99\")\r\n");
    const MessageBoxAnswers boxes;
    // One request serves all the searches in this test, since it carries the column from one to
    // the next.
    PZVT_FINDREQUEST request;
    const auto finds = [&](const std::string& text, const std::string& column) {
        return During([&] { return zvFindIt(batches.control, batches.control, request, PZVT_FIND::ASK); },
                      [&](HWND dialog) {
                          // Checked before anything is typed, so it is the column the dialog
                          // itself proposes.
                          EXPECT_EQ(GetDlgItemText(dialog, finding::kColumn), column);
                          SetWindowText(GetDlgItem(dialog, finding::kText), text);
                          Press(dialog, IDOK);
                      });
    };
    SetFocus(batches.control);
    ASSERT_EQ(zveSetCurrentCell(batches.control, 1, 1), 0);
    EXPECT_TRUE(finds("0018E19", "batch"));
    // The current cell moves to counted, yet the next dialog still has to propose batch, the
    // column of the search before.
    ASSERT_EQ(zveSetCurrentCell(batches.control, 1, 2), 0);
    EXPECT_TRUE(finds("0065458", "batch"));
    EXPECT_EQ(batches.send(ZVEM_CURRENT_ROW), 2);
    EXPECT_FALSE(finds("56", "batch"));
    EXPECT_EQ(boxes.shown().back().text, "'56' was not found in batch.");

    // A remembered column that this object doesn't have is dropped, and the column of the current
    // cell, counted, is proposed instead.
    request.column = "of_another_object";
    ASSERT_EQ(zveSetCurrentCell(batches.control, 1, 2), 0);
    EXPECT_FALSE(finds("56", "counted"));
}

TEST(FindingTest, TakesADateOfEitherCentury) {
    const Running people(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=date name=born))\r\n"
        "data(2010-01-02,1949-06-12,2049-07-13)\r\n"
        "column(band=detail id=1 name=born tabsequence=1 x=\"0\" y=\"0\" height=\"16\" width=\"99\")\r\n");
    // With the year typed as 49, 6/12/49 must reach 1949-06-12 in row 2 and 7/13/49 must reach
    // 2049-07-13 in row 3, so fixing on either century would lose one of them. The first pair
    // names its type and the other two take it over.
    for (const auto& [text, row] : {std::pair("6/12/49", 2), {"7/13/49", 3}, {"7/13/2049", 3}}) {
        PZVT_FINDREQUEST request;
        SetFocus(people.control);
        // Row 1 holds a date of 2010 that matches none of the texts, so the row checked at the end
        // can only be reached by the search.
        EXPECT_EQ(zveSetCurrentCell(people.control, 1, 1), 0);
        const MessageBoxAnswers boxes;
        EXPECT_TRUE(During([&] { return zvFindIt(people.control, people.control, request, PZVT_FIND::ASK); },
                           [&, text = text](HWND dialog) {
                               SetWindowText(GetDlgItem(dialog, finding::kText), text);
                               Press(dialog, IDOK);
                               if (!boxes.shown().empty()) Press(dialog, IDCANCEL);
                           }))
            << text;
        EXPECT_EQ(people.send(ZVEM_CURRENT_ROW), row) << text;
    }
}
