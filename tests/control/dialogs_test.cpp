// The dialogs that a control opens by itself, filled in and confirmed as a person does.
#include "control/dialogs/arguments.h"
#include "control/dialogs/sort_and_filter.h"
#include "engine/format/display_format.h"
#include "running.h"
#include "tests/painter/driven_dialogs.h"
#include "win32/testing_dialogs.h"

namespace {

// Does something to the dialog that the message opens.
long WithDialog(const Running& running, UINT message, void (*act)(HWND dialog)) {
    // Static because a timer callback is a plain function pointer and its lambda can capture
    // nothing. There is one for all calls, so a call must end before the next begins.
    static void (*wanted)(HWND);
    wanted = act;
    // The message below doesn't return while its dialog is open, so the work is done from a timer
    // that ticks in the dialog's own message loop.
    SetTimer(running.parent(), 77, 10, [](HWND window, UINT, std::uintptr_t id, DWORD) {
        const HWND dialog = GetActiveWindow();
        // The dialog isn't there yet: leave the timer running and look again at the next tick.
        if (dialog == window || !dialog) return;
        // Stopped before acting, since the action may itself handle messages, and another tick
        // would then run it a second time.
        KillTimer(window, id);
        wanted(dialog);
    });
    const long answer = running.send(message);
    // If no dialog came up, the timer is still running and would act on a dialog opened later by
    // something else.
    KillTimer(running.parent(), 77);
    return answer;
}

using enum control::sort_question::Id;
using enum control::filter_question::Id;

TEST(OwnDialogs, AskForTheOrder) {
    const Running running("price_list");
    // With an expression the message sets the order directly; without one, as below, it asks for
    // it in the dialog.
    running.send(ZVEM_SET_SORT, reinterpret_cast<LPARAM>("unit_price A"));
    EXPECT_EQ(WithDialog(running, ZVEM_SET_SORT,
                         [](HWND dialog) {
                             EXPECT_EQ(GetDlgItemText(dialog, kFirstKey), "unit_price");
                             // Typed without selecting anything first, so the check below holds
                             // only if the dialog opens with the former order focused and
                             // selected.
                             TypeText("price * -1 +");  // instead of the former order
                             EXPECT_EQ(GetDlgItemText(dialog, kFirstKey), "price * -1 +");
                             const MessageBoxAnswers told;
                             Press(dialog, IDOK);  // refused, with the reason
                             EXPECT_EQ(told.shown().size(), 1u);
                             // The refused dialog is still open, so the same one is corrected and
                             // confirmed, and the message returns 0.
                             SetDlgItemText(dialog, kFirstKey, "#1");
                             CheckDlgButton(dialog, kFirstDescending, 1);
                             Press(dialog, IDOK);
                         }),
              0);
    // A new order moves no rows by itself: the first row still shows 1, and only ZVEM_SORT brings
    // 5 to the top.
    EXPECT_EQ(running.text(1, 1), "1");
    running.send(ZVEM_SORT);
    EXPECT_EQ(running.text(1, 1), "5");
    // Cancelling is told apart from confirming by a negative answer.
    EXPECT_LT(WithDialog(running, ZVEM_SET_SORT, [](HWND dialog) { Press(dialog, IDCANCEL); }), 0);
}

// Each condition is given as a person would type it, and the rows left are counted against the
// same condition written in SQL.
TEST(OwnDialogs, AskForTheCondition) {
    const Running running("employee_list");
    const long all = running.retrieve();
    // The comparison is the position in the dialog's list, counted from 0. Values are typed as
    // they are displayed: "60,000.5" has its separator, and "terminated" and "Sales" must be
    // turned into the codes stored for them.
    struct {
        const char* name;
        int comparison;
        const char* value;
        const char* sql;
    } const parts[] = {
        {"emp_name", 6, "AN", "emp_name LIKE '%an%'"},
        {"salary", 4, "60,000.5", "salary > 60000.5"},
        {"hire_date", 2, "2015-01-01", "hire_date < '2015-01-01'"},
        {"status", 0, "terminated", "status = 'T'"},
        {"dept_id", 1, "Sales", "dept_id <> (SELECT dept_id FROM department WHERE dept_name = 'Sales')"},
    };
    for (const auto& part : parts) {
        // Static, so that the lambda below captures nothing and still converts to the function
        // pointer that WithDialog takes.
        static const char* name;
        static int comparison;
        static const char* value;
        name = part.name, comparison = part.comparison, value = part.value;
        EXPECT_EQ(WithDialog(running, ZVEM_SET_FILTER,
                             [](HWND dialog) {
                                 // Emptied so that a condition from the previous pass can't be
                                 // joined to the new one.
                                 SetDlgItemText(dialog, kCondition, "");
                                 // The -1 makes the search start at the top of the list.
                                 SendDlgItemMessage(dialog, kName, CB_SELECTSTRING, static_cast<WPARAM>(-1),
                                                    reinterpret_cast<LPARAM>(name));
                                 SendDlgItemMessage(dialog, kComparison, CB_SETCURSEL,
                                                    static_cast<WPARAM>(comparison), 0);
                                 SetDlgItemText(dialog, kValue, value);
                                 // Both ways are covered: comparisons 2, 4 and 6 are added with
                                 // the And button before OK, while for 0 and 1 OK has to take over
                                 // the fields itself.
                                 if (comparison > 1) Press(dialog, kAnd);  // otherwise OK does it
                                 Press(dialog, IDOK);
                             }),
                  0);
        // The dialog only sets the condition; the rows change when this message applies it.
        running.send(ZVEM_FILTER);
        const long shown = running.send(ZVEM_ROW_COUNT);
        // Some rows must stay and some must go, or a condition that was ignored or matched nothing
        // could pass.
        EXPECT_GT(shown, 0);
        EXPECT_LT(shown, all);
        KX_DBROW row;
        ASSERT_TRUE(
            kxvmDbPrepare(*running.db, std::string("SELECT count(*) FROM employee WHERE ") + part.sql) &&
            kxvmDbExecute(*running.db) && kxvmDbFetch(*running.db, row));
        EXPECT_EQ(std::get<std::int64_t>(row[0]), shown) << part.name;
    }
}

// The column displays a location, which several departments share. Lyon stands for 800, 100 and
// 500, so the condition must list all three codes instead of stopping at the first.
TEST(OwnDialogs, FilterByANameForAllThatHaveIt) {
    const Running running("employee_list");
    ASSERT_EQ(
        zveModify(running.control, "dept_id.ddzv.name=department_grid dept_id.ddzv.displaycolumn=location"),
        "");
    ASSERT_GT(running.retrieve(), 0);
    static int comparison;
    for (const char* const condition : {"dept_id in (800, 100, 500)", "dept_id not in (800, 100, 500)"}) {
        // False and true become positions 0 and 1 in the list of comparisons, which stand for
        // equal and not equal.
        comparison = std::string_view(condition).find("not") != std::string_view::npos;
        EXPECT_EQ(WithDialog(running, ZVEM_SET_FILTER,
                             [](HWND dialog) {
                                 SetDlgItemText(dialog, kCondition, "");
                                 SendDlgItemMessage(dialog, kName, CB_SELECTSTRING, static_cast<WPARAM>(-1),
                                                    reinterpret_cast<LPARAM>("dept_id"));
                                 SendDlgItemMessage(dialog, kComparison, CB_SETCURSEL,
                                                    static_cast<WPARAM>(comparison), 0);
                                 SetDlgItemText(dialog, kValue, "Lyon");
                                 Press(dialog, IDOK);
                             }),
                  0);
        // Compared as text, so the order of the codes counts too.
        EXPECT_EQ(zveDescribe(running.control, "zevoform.table.filter"), condition);
    }
}

TEST(OwnDialogs, FilterByACodeWithoutItsZeros) {
    // The value list pairs a displayed text with its code: "001369" stands for 37 and "000037" for
    // 12. Typing 37 must therefore find 000037, and not be taken for the code 37.
    const Running running(
        "release 9;\nzevoform(units=1)\ndetail(height=20)\n"
        "table(column=(type=long name=lot values=\"001369\t37/000037\t12/\"))\n"
        "column(band=detail id=1 name=lot tabsequence=10 x=\"0\" y=\"0\" height=\"16\" width=\"100\" "
        "ddlb.required=yes)\ndata(37,12)\n");
    const MessageBoxAnswers told;
    // The first entry is refused and leaves the dialog open, so the second goes into the same
    // dialog and closes it. No name is picked, as the table has only one column.
    const auto enter = [](HWND dialog) {
        for (const char* lot : {"12", "37"}) {
            SetDlgItemText(dialog, kValue, lot);
            Press(dialog, IDOK);
        }
    };
    EXPECT_EQ(WithDialog(running, ZVEM_SET_FILTER, enter), 0);
    // One message for two entries: 12 is refused although it is a stored code, because no
    // displayed text matches it, and 37 passes without a word.
    ASSERT_EQ(told.shown().size(), 1u);
    EXPECT_EQ(told.shown()[0].text, "\"12\" isn't among the values of lot.");
    EXPECT_EQ(zveDescribe(running.control, "zevoform.table.filter"), "lot = 12");
}

TEST(OwnDialogs, FilterByWholeDaysWhereNoTimeIsGiven) {
    // The three rows lie just before, within and just after December 30, so a day read as its
    // midnight alone would give other counts.
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
        "table(column=(type=datetime name=at dbname=\"at\") retrieve=\""
        "SELECT '2026-12-29 23:59:59' AS at UNION ALL SELECT '2026-12-30 17:45:00' UNION ALL "
        "SELECT '2026-12-31 00:00:00'\")\r\n"
        "column(band=detail id=1 name=at tabsequence=10 x=\"10\" y=\"2\" width=\"100\" height=\"16\")\r\n");
    ASSERT_EQ(running.retrieve(), 3);
    static int comparison;
    static const char* typed;
    // Equal to 12/30 finds the row at 17:45. At most 12/30 keeps that one and the 29th, but with
    // 12:00 added only the 29th. Later than 12/30 leaves just midnight of the 31st.
    const struct {
        int comparison;
        const char* typed;
        long rows;
    } cases[] = {
        {0, "12/30/2026", 1}, {3, "12/30/2026", 2}, {3, "12/30/2026 12:00", 1}, {4, "12/30/2026", 1}};
    for (const auto& each : cases) {
        comparison = each.comparison, typed = each.typed;
        EXPECT_EQ(WithDialog(running, ZVEM_SET_FILTER,
                             [](HWND dialog) {
                                 SetDlgItemText(dialog, kCondition, "");
                                 SendDlgItemMessage(dialog, kComparison, CB_SETCURSEL,
                                                    static_cast<WPARAM>(comparison), 0);
                                 SetDlgItemText(dialog, kValue, typed);
                                 Press(dialog, IDOK);
                             }),
                  0);
        // The second case expects more rows than the first left, so filtering has to start from
        // all retrieved rows and not from those still showing.
        running.send(ZVEM_FILTER);
        EXPECT_EQ(running.send(ZVEM_ROW_COUNT), each.rows) << each.comparison << typed;
    }
}

TEST(OwnDialogs, TakeAConditionWithoutAValueOnce) {
    const Running running("phone_list");
    static bool isAdded;
    // The fields keep their contents after the And button, so OK must not add the same condition
    // again. Either way it has to appear once.
    for (const bool byButton : {false, true}) {
        isAdded = byButton;
        const auto fill = [](HWND dialog) {
            SetDlgItemText(dialog, kCondition, "");
            SendDlgItemMessage(dialog, kName, CB_SELECTSTRING, static_cast<WPARAM>(-1),
                               reinterpret_cast<LPARAM>("phone"));
            SendDlgItemMessage(dialog, kComparison, CB_SELECTSTRING, static_cast<WPARAM>(-1),
                               reinterpret_cast<LPARAM>("is empty"));
            if (isAdded) Press(dialog, kAnd);
            Press(dialog, IDOK);
        };
        EXPECT_EQ(WithDialog(running, ZVEM_SET_FILTER, fill), 0);
        EXPECT_EQ(zveDescribe(running.control, "zevoform.table.filter"), "isNull(phone)") << byButton;
    }
}

TEST(OwnDialogs, OfferFormerArgumentsAsTheyWereMeant) {
    const Running running("price_list");
    constexpr std::uint8_t kNumber = 1, kTexts = 4;
    const auto list = [](std::vector<zve::Value> items) {
        return zve::Value(std::make_shared<const zve::ValueList>(zve::ValueList{std::move(items)}));
    };
    // The bar after each item keeps the division visible: one name gives "Smith, John|", whereas
    // two would give "Smith|John|".
    const auto textOf = [](const zve::Value& value) {
        std::string text;
        for (const zve::Value& item : std::get<zve::List>(value)->items) text += zve::plainText(item) + '|';
        return text;
    };
    // The last two lists have commas inside the names, so they come back unchanged only if the
    // dialog offers them in a form that it doesn't split at those commas.
    for (const auto& names :
         {std::vector<zve::Value>{"Ann", "Bob"}, {"Smith, John", "Doe, Jane"}, {"Smith, John"}}) {
        // The number is above 2 to the 53rd and odd, so a detour through a double would change its
        // last digit.
        PZVT_ARGVALUES values{{std::int64_t{12345678901234567}, list(names)}};
        const std::string before = textOf(values.values[1]);
        SetTimer(running.parent(), 78, 10, [](HWND window, UINT, std::uintptr_t id, DWORD) {
            // Checked by title, so that OK is pressed in no other window that happens to be
            // active.
            if (GetWindowText(GetActiveWindow()) != "Retrieval Arguments") return;
            KillTimer(window, id);
            Press(GetActiveWindow(), IDOK);
        });
        ASSERT_TRUE(zveArgumentsDialog(running.parent(), {{{"id", kNumber}, {"names", kTexts}}}, values));
        EXPECT_EQ(zve::plainText(values.values[0]), "12345678901234567");
        EXPECT_EQ(textOf(values.values[1]), before);
    }
}

// The SELECT says so, and stored ones go on meaning what they did.
TEST(OwnDialogs, TellWhereADayIsOnlyItsMidnight) {
    constexpr const char* kHint = "A day given for last means 0:00, its beginning.";
    // The hint is due only where the datetime column itself is compared with the argument, since
    // 17:45 on the last day is then left out. With date(at), or with due, which is a date, the
    // whole day counts. The argument's own type makes no difference.
    const struct {
        const char *condition, *type, *hint;
    } cases[] = {{"at >= :first AND at <= :last", "date", kHint},
                 {"at >= :first AND at <= :last", "datetime", kHint},
                 {"date(at) BETWEEN :first AND :last", "date", ""},
                 {"date(at) BETWEEN :first AND :last", "datetime", ""},
                 {"due BETWEEN :first AND :last", "datetime", ""}};
    for (const auto& [condition, type, hint] : cases) {
        const Running running(
            "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
            "table(column=(type=datetime name=at dbname=\"visit.at\") column=(type=date name=due "
            "dbname=\"visit.due\") retrieve=\"SELECT at, due FROM (SELECT '2026-12-30 17:45:00' AS at, "
            "'2026-12-30' AS due) WHERE " +
            std::string(condition) + "\" arguments=((\"first\", " + type + "), (\"last\", " + type +
            ")))\r\ncolumn(band=detail id=1 name=at tabsequence=10 x=\"10\" y=\"2\" width=\"100\" "
            "height=\"16\")\r\n");
        // Stays empty if no text in the dialog begins with "A day", which is what the cases
        // without a hint expect.
        std::string told;
        During([&] { return running.send(ZVEM_RETRIEVE); },
               [&](HWND dialog) {
                   Picture(dialog, "hint_on_days");
                   // Goes through the dialog's direct children, as the hint is found by its text
                   // and not by an id.
                   for (HWND each = GetWindow(dialog, GW_CHILD); each; each = GetWindow(each, GW_HWNDNEXT))
                       if (GetWindowText(each).starts_with("A day")) told = GetWindowText(each);
                   // Only the dialog's text matters here, so the retrieval is given up.
                   Press(dialog, IDCANCEL);
               });
        EXPECT_EQ(told, hint) << condition << type;
    }
}

TEST(OwnDialogs, TakeFractionsFromTheKeypadWhateverItsDecimalKeySays) {
    const Running running("price_list");
    zve::FormatSettings german;
    // With these settings the point parts thousands, so 1.659 read literally would be 1659. Typed
    // on the keypad, it must still come out as a fraction.
    german.decimalPoint = ',';
    german.thousandsSeparator = '.';
    zve::setFormatSettings(german);
    const MessageBoxAnswers told;
    PZVT_ARGVALUES values;
    const bool isAnswered = During(
        [&] {
            return zveArgumentsDialog(running.parent(), {{{"least", 1}}}, values);
        },
        [](HWND dialog) {
            TypeOnKeypad("1.659");
            Press(dialog, IDOK);
        });
    ASSERT_TRUE(isAnswered);
    EXPECT_EQ(zve::plainText(values.values.at(0)), "1.659");
    const auto fill = [](HWND dialog) {
        SendDlgItemMessage(dialog, kName, CB_SELECTSTRING, static_cast<WPARAM>(-1),
                           reinterpret_cast<LPARAM>("unit_price"));
        // Selecting by message doesn't notify the dialog as a person's choice would, so the
        // notification is sent by hand.
        SendMessage(dialog, WM_COMMAND, MAKEWPARAM(kName, CBN_SELCHANGE), 0);
        // Typed keys go to the window with the focus, so it must be the value's field.
        SetFocus(GetDlgItem(dialog, kValue));
        TypeOnKeypad("1.659");
        Press(dialog, IDOK);
    };
    EXPECT_EQ(WithDialog(running, ZVEM_SET_FILTER, fill), 0);
    EXPECT_EQ(zveDescribe(running.control, "zevoform.table.filter"), "unit_price = 1.659");
    // The settings are shared by the whole program, so the defaults are put back for the tests
    // that follow.
    zve::setFormatSettings({});
}

TEST(OwnDialogs, AskWhetherACommaPartsNumbersOrBeginsAFraction) {
    const Running running("price_list");
    zve::FormatSettings italian;
    italian.decimalPoint = ',';
    italian.thousandsSeparator = '.';
    zve::setFormatSettings(italian);
    // A semicolon parts values wherever it stands, even at the end, where it makes "0,10;" the
    // single value 0.1. A comma followed by a space parts them as well, so "1,5, 2,5" is 1.5 and
    // 2.5.
    const std::pair<const char*, std::vector<std::string>> cases[] = {{"0; 10", {"0", "10"}},
                                                                      {"0,10;", {"0.1"}},
                                                                      {"0, 10", {"0", "10"}},
                                                                      {"1,5, 2,5", {"1.5", "2.5"}},
                                                                      {"7", {"7"}}};
    for (const auto& [clear, numbers] : cases) {
        const MessageBoxAnswers told;
        PZVT_ARGVALUES values;
        ASSERT_TRUE(During(
            [&] {
                return zveArgumentsDialog(running.parent(), {{{"nums", 2}}}, values);
            },
            [&, clear = clear](HWND dialog) {
                // This could be 0.1 or 0 and 10, so it is refused with a question, and the clear
                // form then replaces it in the same dialog.
                SetDlgItemText(dialog, control::kFirstArgument, "0,10");
                Press(dialog, IDOK);
                SetDlgItemText(dialog, control::kFirstArgument, clear);
                Press(dialog, IDOK);
            }));
        // Exactly one, so the second entry was accepted without being questioned.
        ASSERT_EQ(told.shown().size(), 1u) << clear;
        EXPECT_EQ(told.shown()[0].text,
                  "\"0,10\" may be one value of nums or two. Write \"0; 10\" for two values, and \"0,10;\" "
                  "for one.");
        std::vector<std::string> read;
        for (const zve::Value& item : std::get<zve::List>(values.values.at(0))->items)
            read.push_back(zve::plainText(item));
        EXPECT_EQ(read, numbers) << clear;
    }
    zve::setFormatSettings({});
}

TEST(OwnDialogs, TakeATextInQuotesForOneOfAList) {
    const Running running("price_list");
    constexpr std::uint8_t kTexts = 4;
    // Kept across both calls of ask, so the second dialog starts from the answers to the first.
    PZVT_ARGVALUES values;
    const auto ask = [&](const char* typed) {
        EXPECT_TRUE(During(
            [&] {
                return zveArgumentsDialog(running.parent(), {{{"names", kTexts}}}, values);
            },
            [&](HWND dialog) {
                // Null leaves the field as the dialog filled it.
                if (typed) SetDlgItemText(dialog, control::kFirstArgument, typed);
                Press(dialog, IDOK);
            }));
        std::vector<std::string> read;
        for (const zve::Value& item : std::get<zve::List>(values.values.at(0))->items)
            read.push_back(zve::plainText(item));
        return read;
    };
    const std::vector<std::string> meant{"Washer, 10% zinc", "Nut", "O'Neil", "M8; long"};
    // Either kind of quote keeps commas and semicolons inside one text. The apostrophe in O'Neil
    // is within a word, so it opens no quotation.
    EXPECT_EQ(ask("\"Washer, 10% zinc\", 'Nut', O'Neil, 'M8; long'"), meant);
    // Confirming the offered text unchanged must give the same four items, so it has to be written
    // with whatever quotes they need.
    EXPECT_EQ(ask(nullptr), meant) << "as they are offered again";
}

TEST(OwnDialogs, StayOpenWhileAValueIsRefused) {
    const Running running("price_list");
    EXPECT_LT(WithDialog(running, ZVEM_SET_FILTER,
                         [](HWND dialog) {
                             SendDlgItemMessage(dialog, kName, CB_SELECTSTRING, static_cast<WPARAM>(-1),
                                                reinterpret_cast<LPARAM>("price"));
                             // The column holds numbers, so this text can't be made into a value
                             // for it.
                             SetDlgItemText(dialog, kValue, "12 apples");
                             const MessageBoxAnswers told;
                             Press(dialog, IDOK);
                             EXPECT_EQ(told.shown().size(), 1u);
                             EXPECT_TRUE(IsWindowVisible(dialog));
                             // The dialog has to be closed here, or the message that opened it
                             // would never return. Cancelling makes its answer negative.
                             Press(dialog, IDCANCEL);
                         }),
              0);
}

}  // namespace
