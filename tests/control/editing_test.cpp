// What people type into a cell: pending until it is accepted, and then what they meant or refused.
#include <chrono>
#include <cstdlib>
#include <thread>

#include "editing.h"
#include "engine/format/display_format.h"
#include "win32/testing_dialogs.h"

namespace {

void SavePicture(const Running& running, const std::string& name) {
    const char* folder = std::getenv("CONTROL_PICTURES");
    if (!folder) return;
    PumpMessages();
    EXPECT_TRUE(SaveWindowPicture(running.parent(), std::string(folder) + "/edit_" + name + ".png"));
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
        {"the first row, again",
         [](const Running&) { KeyPress(VK_HOME, MK_CONTROL), KeyPress(VK_HOME, MK_CONTROL); }},
        {"a row that was found", [](const Running& running) { running.send(ZVEM_GO_TO_ROW, 3); }},
        {"the row that it shows already",
         [](const Running& running) { KeyPress(VK_LEFT), running.send(ZVEM_GO_TO_ROW, 1); }},
        {"a row that is refused",
         [](const Running& running) {
             zveSetItem(running.control, 1, 1, {});
             zveSetItemLong(running.control, 1, kCustomer, 99);  // or it would lead to the other one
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

TEST(Editing, ABirthdayIsOfNoYearToCome) {
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=date name=born))\r\n"
        "column(band=detail id=1 name=born tabsequence=10 x=\"0\" y=\"0\" height=\"16\" width=\"90\")");
    running.send(ZVEM_INSERT_ROW);
    GoTo(running, 1, 1);
    const MessageBoxAnswers told({IDOK});
    TypeText("3/12/49");
    EXPECT_LT(running.send(ZVEM_ACCEPT_EDIT), 0);
    ASSERT_EQ(told.shown().size(), 1u);
    EXPECT_EQ(told.shown()[0].text, "\"3/12/49\" can't be a value of born. Write the year with four digits.");
    TypeText("3/12/1949");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 1), "1949-03-12");
}

TEST(Editing, AMaskSaysThatADateLacksItsCentury) {
    const std::pair<std::string, const char*> cases[] = {
        {"dd.mm.yyyy hh:mm", "12.03.49"},      {"dd.mm.yyyy hh:mm", "130349"},
        {"dd.mm.yyyy hh:mm", "14.03.49 8:30"}, {"yyyy-mm-dd hh:mm", "261224"},
        {"yyyy-mm-dd hh:mm", "261224 0830"},   {"yyyy-mm-dd", "261224"}};
    for (const auto& [mask, typed] : cases) {
        const Running running(
            "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=datetime "
            "name=seen))\r\ncolumn(band=detail id=1 name=seen tabsequence=10 x=\"0\" y=\"0\" height=\"16\" "
            "width=\"90\" editmask.mask=\"" +
            mask + "\")");
        running.send(ZVEM_INSERT_ROW);
        GoTo(running, 1, 1);
        TypeText(typed);
        const MessageBoxAnswers told({IDOK});
        EXPECT_LT(running.send(ZVEM_ACCEPT_EDIT), 0);
        ASSERT_EQ(told.shown().size(), 1u);
        EXPECT_TRUE(told.shown()[0].text.ends_with(" Write the year with four digits.")) << typed;
    }
}

// Also where the limit was made for a format without it.
TEST(Editing, ADateHasRoomForItsCentury) {
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=date name=born))\r\n"
        "column(band=detail id=1 name=born tabsequence=10 x=\"0\" y=\"0\" height=\"16\" width=\"90\" "
        "format=\"mm/dd/yy\" edit.limit=8)");
    running.send(ZVEM_INSERT_ROW);
    GoTo(running, 1, 1);
    TypeText("03/12/1949");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 1), "1949-03-12");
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

TEST(Editing, TheDecimalKeyOfTheKeypadBeginsTheFractionOfANumberInEachCountry) {
    const Running running(
        "release 9;\nzevoform(units=1) detail(height=60)\n"
        "table(column=(type=decimal(3) name=n) column=(type=decimal(3) name=masked) "
        "column=(type=decimal(3) name=list values=\"Usual\t5/\") column=(type=char(20) name=text) "
        "column=(type=date name=day) column=(type=number name=high))\n"
        "column(band=detail id=1 name=n tabsequence=1 x=\"1\" y=\"1\" height=\"16\" width=\"90\")\n"
        "column(band=detail id=2 name=masked tabsequence=2 x=\"100\" y=\"1\" height=\"16\" width=\"90\" "
        "editmask.mask=\"#,##0.000\")\n"
        "column(band=detail id=3 name=list tabsequence=3 x=\"200\" y=\"1\" height=\"16\" width=\"90\" "
        "ddlb.allowedit=yes)\n"
        "column(band=detail id=4 name=text tabsequence=4 x=\"300\" y=\"1\" height=\"16\" width=\"90\")\n"
        "column(band=detail id=5 name=day tabsequence=5 x=\"400\" y=\"1\" height=\"16\" width=\"90\" "
        "edit.limit=0)\n"
        "column(band=detail id=6 name=high tabsequence=6 x=\"500\" y=\"1\" height=\"50\" width=\"90\")\n");
    zve::FormatSettings german;
    german.decimalPoint = ',';
    german.thousandsSeparator = '.';
    german.shortDate = "dd.mm.yyyy";
    const struct {
        zve::FormatSettings country;
        int column;
        const char *typed, *value;
    } cases[] = {
        {german, 1, "45.50", "45.50"}, {german, 1, "1.659", "1.659"}, {german, 1, "1,659", "1.659"},
        {german, 2, "1.659", "1.659"}, {german, 3, "1.659", "1.659"}, {german, 4, "1.659", "1.659"},
        {german, 4, "1,659", "1,659"}, {german, 6, "1.659", "1.659"}, {german, 5, "5.12.2026", "2026-12-05"},
        {{}, 1, "1,659", "1.659"},     {{}, 1, "1.659", "1.659"},
    };
    for (const auto& [country, column, typed, value] : cases) {
        SCOPED_TRACE(std::to_string(column) + ' ' + typed + ' ' + country.decimalPoint);
        zve::setFormatSettings(country);
        running.send(ZVEM_DELETE_ALL);
        GoTo(running, running.send(ZVEM_INSERT_ROW), column);
        TypeOnKeypad(typed);
        const MessageBoxAnswers told({IDOK});
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(1, column), value);
        KeyPress(VK_ESCAPE);
    }
    zve::setFormatSettings({});
}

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

TEST(Editing, ADateKeepsTheCenturyThatNobodySees) {
    const struct {
        const char *style, *typed, *value;
    } cases[] = {
        {"format=\"mm/dd/yy\"", "11/05/46", "1946-11-05"},
        {"edit.format=\"mm/dd/yy\"", "11/5/46", "1946-11-05"},
        {"format=\"mm/dd/yy\"", "11/04/27", "2027-11-04"},
        {"format=\"mm/dd/yy\"", "11/04/49", ""},
        {"format=\"mm/dd/yy\"", "11/05/2046", "2046-11-05"},
        {"editmask.mask=\"mm/dd/yy\"", "110546", "1946-11-05"},
        {"format=\"mm/dd/yyyy\"", "11/04/46", ""},  // there he sees it
    };
    for (const auto& [style, typed, value] : cases) {
        SCOPED_TRACE(std::string(style) + ' ' + typed);
        const Running running(
            "release 9;\nzevoform(units=1)\ndetail(height=20)\ntable(column=(type=date name=day))\n"
            "data(1946-11-04,)\ncolumn(band=detail id=1 name=day tabsequence=1 x=\"1\" y=\"1\" height=\"16\" "
            "width=\"90\" " +
            std::string(style) + ")\n");
        GoTo(running, 1, 1);
        KeyPress('A', MK_CONTROL);
        TypeText(typed);
        const MessageBoxAnswers told({IDOK});
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT) < 0, !*value);
        EXPECT_EQ(running.text(1, 1), *value ? value : "1946-11-04");
    }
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

}  // namespace
