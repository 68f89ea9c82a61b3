// Rows that a person asks for: before a retrieval, in query mode, and within a nested report.
#include "control/criteria/criteria.h"
#include "control/control.h"
#include "control/dialogs/criteria.h"
#include "engine/format/display_format.h"
#include "engine/format/written_value.h"
#include "running.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/temporary_folder.h"
#include "win32/testing_dialogs.h"

namespace {

using control::criteria_question::kGrid;
constexpr int kName = 2, kDepartment = 4, kHired = 5, kSalary = 6;

struct Entry {
    long line;
    int column;
    const char* text;
};

void Fill(HWND control, const std::vector<Entry>& entries) {
    for (const Entry& entry : entries)
        EXPECT_EQ(zveSetItemString(control, entry.line, entry.column, entry.text), 0);
}

long CountInSql(const Running& running, const std::string& condition) {
    KX_DBROW row;
    EXPECT_TRUE(kxvmDbPrepare(*running.db, "SELECT count(*) FROM employee WHERE " + condition) &&
                kxvmDbExecute(*running.db) && kxvmDbFetch(*running.db, row));
    return static_cast<long>(std::get<std::int64_t>(row.at(0)));
}

TEST(Criteria, RestrictTheSelectAsTheyAreTyped) {
    const Running running("find_employees");
    struct {
        std::vector<Entry> entries;
        const char* sql;
    } const cases[] = {
        {{}, "1 = 1"},
        {{{1, kName, "%an%"}, {1, kSalary, ">= 50,000.5 and < 60000"}},
         "emp_name LIKE '%an%' AND salary >= 50000.5 AND salary < 60000"},
        {{{1, kDepartment, "3"}, {2, kSalary, "<> 68050"}}, "dept_id = 3 OR salary <> 68050"},
        {{{1, kName, "x' OR '1' = '1"}}, "1 = 0"},
        {{{1, kName, "is not null"}, {1, kSalary, "79350"}}, "salary = 79350"},
    };
    for (const auto& one : cases) {
        const long found = During([&] { return running.retrieve(); },
                                  [&](HWND dialog) {
                                      const HWND grid = GetDlgItem(dialog, kGrid);
                                      zveSetItemString(grid, 1, kName, nullptr);
                                      for (long line = 1; line <= 2; ++line)
                                          for (const int column : {kName, kDepartment, kSalary})
                                              zveSetItemString(grid, line, column, nullptr);
                                      Fill(grid, one.entries);
                                      Press(dialog, IDOK);
                                  });
        EXPECT_EQ(found, CountInSql(running, one.sql)) << one.sql;
    }
}

TEST(Criteria, TakeFractionsFromTheKeypadWhateverItsDecimalKeySays) {
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
        "table(column=(type=decimal(3) name=price dbname=\"price\" criteria.dialog=yes) retrieve=\""
        "SELECT 1.659 AS price UNION ALL SELECT 1659\")\r\n"
        "column(band=detail id=1 name=price tabsequence=10 x=\"10\" y=\"2\" width=\"100\" "
        "height=\"16\")\r\n");
    zve::FormatSettings german;
    german.decimalPoint = ',';
    german.thousandsSeparator = '.';
    zve::setFormatSettings(german);
    const MessageBoxAnswers told;
    const auto type = [](HWND dialog) {
        TypeText("> ");
        TypeOnKeypad("1.658");
        Press(dialog, IDOK);
    };
    EXPECT_EQ(During([&] { return running.retrieve(); }, type), 2);
    zve::setFormatSettings({});
}

TEST(Criteria, MeanTheWholeDayWhereNoTimeIsGiven) {
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
        "table(column=(type=datetime name=at dbname=\"at\" criteria.dialog=yes) retrieve=\""
        "SELECT '2026-06-16 23:59:59' AS at UNION ALL SELECT '2026-06-17 00:00:00' UNION ALL "
        "SELECT '2026-06-17 23:59:59' UNION ALL SELECT '9999-12-31 00:00:00'\")\r\n"
        "column(band=detail id=1 name=at tabsequence=10 x=\"10\" y=\"2\" width=\"100\" height=\"16\")\r\n");
    constexpr std::pair<const char*, long> kCases[] = {
        {"2026-06-17", 2},       {"<> 2026-06-17", 2}, {"< 2026-06-17", 1},  {"<= 2026-06-17", 3},
        {"> 2026-06-17", 1},     {">= 2026-06-17", 3}, {"<= 9999-12-31", 4}, {"9999-12-31", 1},
        {"2026-06-17 00:00", 1}, {"> 9999-12-31", 0},
    };
    for (const auto& [typed, rows] : kCases) {
        const auto type = [&](HWND dialog) {
            Fill(GetDlgItem(dialog, kGrid), {{1, 1, typed}});
            Press(dialog, IDOK);
        };
        EXPECT_EQ(During([&] { return running.retrieve(); }, type), rows) << typed;
    }
}

// SQLite makes 392.54999999999995 of it.
TEST(Criteria, FindReckonedAmountsByWhatTheyShow) {
    const TemporaryFolder folder;
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
        "table(column=(type=decimal(2) name=total dbname=\"total\" criteria.dialog=yes) retrieve=\"SELECT "
        "total "
        "FROM bill\")\r\n"
        "column(band=detail id=1 name=total tabsequence=10 x=\"10\" y=\"2\" width=\"100\" "
        "height=\"16\")\r\n");
    ASSERT_TRUE(kxvmDbConnect(*running.db, {.database = folder / "bills.db", .create = true}));
    for (const char* sql : {"CREATE TABLE bill (total DECIMAL(16,2))",
                            "INSERT INTO bill VALUES (3 * 130.85), (9007199254740993), (9007199254740992)"})
        ASSERT_TRUE(kxvmDbPrepare(*running.db, sql) && kxvmDbExecute(*running.db));
    for (const auto& [typed, rows] :
         {std::pair("392.55", 1), {"<= 392.55", 1}, {"> 392.55", 2}, {"9007199254740993", 1}})
        EXPECT_EQ(During([&] { return running.retrieve(); },
                         [&](HWND dialog) {
                             Fill(GetDlgItem(dialog, kGrid), {{1, 1, typed}});
                             Press(dialog, IDOK);
                         }),
                  rows)
            << typed;
}

// SQLite takes any text for a day: other programs write midnights and forms of their own.
TEST(Criteria, FindWhateverADateColumnShows) {
    const TemporaryFolder folder;
    const struct {
        const char *type, *typed;
        long rows;
    } cases[] = {
        {"date", "2026-06-17", 3},           {"date", "<> 2026-06-17", 3},
        {"date", "> 2026-06-17", 2},         {"date", "<= 2026-06-17", 4},
        {"datetime", "<> 2026-06-17", 3},    {"datetime", "2026-06-17 10:30", 1},
        {"datetime", "2026-06-17 00:00", 2}, {"datetime", "<= 2026-06-17 10:00", 3},
    };
    for (const auto& [type, typed, rows] : cases) {
        const Running running(
            std::string("release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=") +
            type +
            " name=day dbname=\"day\" criteria.dialog=yes) retrieve=\"SELECT day FROM visit\")\r\n"
            "column(band=detail id=1 name=day tabsequence=10 x=\"10\" y=\"2\" width=\"100\" "
            "height=\"16\")\r\n");
        ASSERT_TRUE(kxvmDbConnect(*running.db, {.database = folder / "visits.db", .create = true}));
        for (const char* sql :
             {"DROP TABLE IF EXISTS visit", "CREATE TABLE visit (day DATE)",
              "INSERT INTO visit VALUES ('2026-06-16'), ('2026-06-17'), ('2026-06-17 00:00:00'), "
              "('2026-06-17 10:30:00'), ('2026/06/18'), ('soon'), (null)"})
            ASSERT_TRUE(kxvmDbPrepare(*running.db, sql) && kxvmDbExecute(*running.db));
        const auto ask = [typed = typed](HWND dialog) {
            Fill(GetDlgItem(dialog, kGrid), {{1, 1, typed}});
            Press(dialog, IDOK);
        };
        EXPECT_EQ(During([&] { return running.retrieve(); }, ask), rows) << type << ": " << typed;
    }
}

TEST(Criteria, FindTextsWithTheSignsOfTheirMaskAndWithout) {
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
        "table(column=(type=char(12) name=sample dbname=\"sample\" criteria.dialog=yes) retrieve=\""
        "SELECT 'XY-0099' AS sample UNION ALL SELECT 'XY0099' UNION ALL SELECT 'XY-0100'\")\r\n"
        "column(band=detail id=1 name=sample tabsequence=10 x=\"10\" y=\"2\" width=\"100\" height=\"16\" "
        "editmask.mask=\"!!-####\")\r\n");
    for (const char* typed : {"xy0099", "XY-0099"})
        EXPECT_EQ(During([&] { return running.retrieve(); },
                         [&](HWND dialog) {
                             KeyPress('A', MK_CONTROL);
                             TypeText(typed);
                             Press(dialog, IDOK);
                         }),
                  2)
            << typed;
}

// Three departments are in Lyon. Their list shows also the number and the name of each.
TEST(Criteria, MeanAllThatHaveTheNameTypedAndTheOneThatIsPicked) {
    for (const char* const takesOthers : {"no", "yes"}) {
        SCOPED_TRACE(takesOthers);
        const Running running("find_employees");
        ASSERT_EQ(zveModify(running.control,
                            "emp_name.criteria.dialog=no salary.criteria.dialog=no "
                            "dept_id.ddzv.name=department_grid dept_id.ddzv.displaycolumn=location "
                            "dept_id.ddzv.allowedit=" +
                                std::string(takesOthers)),
                  "");
        const auto found = [&](const std::function<void()>& type) {
            return During([&] { return running.retrieve(); },
                          [&](HWND dialog) {
                              type();
                              Press(dialog, IDOK);
                          });
        };
        const auto typed = [](const char* text) {
            KeyPress('A', MK_CONTROL);
            TypeText(text);
        };
        const long inLyon = CountInSql(running, "dept_id IN (100, 500, 800)");
        EXPECT_EQ(found([&] { typed("Lyon"); }), inLyon);
        const auto look = [&](HWND dialog) {
            EXPECT_EQ(GetWindowText(GetFocus()), "Lyon");
            Press(dialog, IDOK);
        };
        EXPECT_EQ(During([&] { return running.retrieve(); }, look), inLyon) << "offered again";
        EXPECT_EQ(found([&] {
                      typed("lyo");
                      KeyPress(VK_TAB);
                  }),
                  inLyon);
        EXPECT_EQ(found([&] {
                      typed("Lyon");
                      KeyPress(VK_DOWN);
                  }),
                  CountInSql(running, "dept_id = 100"));
        EXPECT_EQ(found([&] {
                      typed("Por");
                      KeyPress(VK_ESCAPE);  // the list
                      KeyPress(VK_ESCAPE);
                  }),
                  CountInSql(running, "dept_id = 100"))
            << "offered again";
        EXPECT_EQ(found([&] { typed("Lyon"); }), inLyon) << "the same name as before";
        EXPECT_EQ(found([&] {
                      KeyPress(VK_TAB);
                      typed("Porto");
                  }),
                  CountInSql(running, "dept_id IN (100, 400, 500, 800)"));
        EXPECT_EQ(found([&] {
                      typed("500");
                      KeyPress(VK_TAB);
                      typed("");
                      KeyPress(VK_DELETE);
                  }),
                  CountInSql(running, "dept_id = 500"))
            << "known by heart";
        EXPECT_EQ(found([&] { typed("Porto"); }), CountInSql(running, "dept_id = 400"));
    }
}

TEST(Criteria, MeanAllThatHaveTheNameInACodeTable) {
    for (const char* const style : {"ddlb.limit=0 ddlb.allowedit=no", "ddlb.limit=0 ddlb.allowedit=yes",
                                    "edit.limit=0 edit.codetable=yes"}) {
        const Running running(
            "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
            "table(column=(type=long name=person dbname=\"person\" criteria.dialog=yes "
            "values=\"Ann\t1/Ann\t2/Bo\t3/2\t4/\") retrieve=\"SELECT 2 AS person "
            "UNION ALL SELECT 3 UNION ALL SELECT 4\")\r\n"
            "column(band=detail id=1 name=person tabsequence=10 x=\"10\" y=\"2\" width=\"100\" "
            "height=\"16\" " +
            std::string(style) + ")\r\n");
        // A code that is also a name means the one who is called so.
        for (const auto& [typed, person] : {std::pair("Ann", "2"), {"Bo", "3"}, {"3", "3"}, {"2", "4"}}) {
            const auto type = [&](HWND dialog) {
                KeyPress('A', MK_CONTROL);
                TypeText(typed);
                Press(dialog, IDOK);
            };
            EXPECT_EQ(During([&] { return running.retrieve(); }, type), 1) << style << typed;
            EXPECT_EQ(running.text(1, 1), person) << style << typed;
        }
    }
}

TEST(Criteria, TakeNoKeyForACodeThatTheListDoesNotShow) {
    for (const char* const style : {"ddlb.limit=0 ddlb.allowedit=no", "ddlb.limit=0 ddlb.allowedit=yes",
                                    "edit.limit=0 edit.codetable=yes"}) {
        const Running running(
            "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
            "table(column=(type=long name=lot dbname=\"lot\" criteria.dialog=yes "
            "values=\"001369\t37/000037\t12/\") retrieve=\"SELECT 37 AS lot UNION ALL SELECT 12\")\r\n"
            "column(band=detail id=1 name=lot tabsequence=10 x=\"10\" y=\"2\" width=\"100\" height=\"16\" " +
            std::string(style) + ")\r\n");
        const MessageBoxAnswers told;
        const auto type = [&](HWND dialog) {
            for (const char* lot : {"000012", "12", "37"}) {
                KeyPress('A', MK_CONTROL);
                TypeText(lot);
                Press(dialog, IDOK);
            }
        };
        EXPECT_EQ(During([&] { return running.retrieve(); }, type), 1) << style;
        EXPECT_EQ(running.text(1, 1), "12") << style;
        ASSERT_EQ(told.shown().size(), 2u) << style;
        EXPECT_TRUE(told.shown()[1].text.starts_with("\"12\" isn't among")) << told.shown()[1].text;
    }
}

// Whoever takes a value from a list can't put quotes around it, and doesn't see the code.
TEST(Criteria, TakeAnyWordsFromAList) {
    for (const char* const style : {"ddlb.limit=0 ddlb.allowedit=yes", "edit.limit=0 edit.codetable=yes"}) {
        const Running running(
            "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
            "table(column=(type=char(40) name=age dbname=\"age\" criteria.dialog=yes "
            "values=\"Young\tbetween 1 and 17/Between 18 and 65\tBetween 18 and 65/\") retrieve=\""
            "SELECT 'between 1 and 17' AS age UNION ALL SELECT 'Between 18 and 65'\")\r\n"
            "column(band=detail id=1 name=age tabsequence=10 x=\"10\" y=\"2\" width=\"100\" "
            "height=\"16\" " +
            std::string(style) + ")\r\n");
        for (const char* name : {"Young", "Between 18 and 65"}) {
            const MessageBoxAnswers told;
            EXPECT_EQ(During([&] { return running.retrieve(); },
                             [&](HWND dialog) {
                                 KeyPress('A', MK_CONTROL);
                                 TypeText(name);
                                 Press(dialog, IDOK);
                                 if (IsWindowVisible(dialog)) Press(dialog, IDCANCEL);
                             }),
                      1)
                << style << name;
            const auto look = [&](HWND dialog) {
                EXPECT_EQ(GetWindowText(GetFocus()), name) << "offered again";
                Press(dialog, IDOK);
            };
            EXPECT_EQ(During([&] { return running.retrieve(); }, look), 1) << style << name;
        }
    }
}

TEST(Criteria, StayOpenUntilTheyCanBeReadAndCancelTheRetrieval) {
    const Running running("find_employees");
    const MessageBoxAnswers told;
    EXPECT_LT(During([&] { return running.retrieve(); },
                     [&](HWND dialog) {
                         Fill(GetDlgItem(dialog, kGrid), {{1, kSalary, "> much"}});
                         Press(dialog, IDOK);
                         ASSERT_EQ(told.shown().size(), 1u);
                         EXPECT_EQ(told.shown()[0].text, "\"much\" can't be a value of salary.");
                         EXPECT_TRUE(IsWindowVisible(dialog));
                     }),
              0);
    EXPECT_EQ(running.send(ZVEM_ROW_COUNT), 0);
    EXPECT_EQ(zveLastMessage(running.control), "");
}

TEST(Criteria, AreOfferedAgainAsTheyWereMeant) {
    const control::AskedColumn text{.place = 1, .name = "name"};
    const control::AskedColumn moment{.place = 1, .name = "at", .type = zve::Type::DateTime};
    const control::AskedColumn day{
        .place = 1, .name = "day", .type = zve::Type::Date, .picture = "dd/mm/yyyy"};
    const control::AskedColumn amount{.place = 1, .name = "amount", .type = zve::Type::Decimal};
    struct {
        const control::AskedColumn& column;
        const char* typed;
        std::string offered;
    } const cases[] = {
        {text, "Ann", "Ann"},
        {text, "= A%", "= A%"},
        {text, "\" Ann \"", "= \" Ann \""},
        {text, "= \"'Ann'\"", "= \"'Ann'\""},
        {text, "\"this and > that\"", "= \"this and > that\""},
        {text, "is null", "is null"},
        {text, "= \"\"", "= \"\""},
        {text, ">= B and < C", ">= B and < C"},
        {amount, "> 1,000.5", "> 1000.5"},
        {amount, "＞＝１，０００．５ and ＜２０００", ">= 1000.5 and < 2000"},
        {text, "＜秘＞", "＜秘＞"},
        {day, "05/12/2026", "2026-12-05"},
        {moment, "<= 2026-06-17", "<= " + zve::localText("2026-06-17", zve::Type::Date)},
    };
    for (const auto& each : cases) {
        const control::TypedConditions read = ReadConditions(each.column, each.typed, false);
        EXPECT_EQ(read.problem, "");
        EXPECT_EQ(TextOfConditions(each.column, read.conditions), each.offered);
    }
    EXPECT_EQ(ReadConditions(text, "> A and <", false).problem,
              "Behind \"<\" the value for name is missing.");
}

// As a text "= Ann or = Bob" would find nobody, and people would take that for the answer.
TEST(Criteria, AreRefusedWithWordsThatJoinNothingInOneLine) {
    const control::AskedColumn text{.place = 1, .name = "name"};
    const control::AskedColumn amount{.place = 1, .name = "amount", .type = zve::Type::Decimal};
    const std::string lines = " Write each value into a line of its own.",
                      range = " Write a range as in >= 10 and <= 20.",
                      quotes = " A text with such words stands in quotes: \"…\"";
    const struct {
        const control::AskedColumn& column;
        const char* typed;
        std::string advice;
    } refused[] = {
        {text, "= Ann or = Bob", lines + quotes}, {text, "Ann OR like B%", lines + quotes},
        {text, "is null or Ann", lines + quotes}, {text, "in (Ann, Bob)", lines + quotes},
        {text, "not in('Ann')", lines + quotes},  {text, "between A and C", range + quotes},
        {amount, "< 5 or > 10", lines},           {amount, "between 5 and 10", range},
    };
    for (const auto& [column, typed, advice] : refused)
        EXPECT_EQ(ReadConditions(column, typed, false).problem,
                  '"' + std::string(typed) + "\" can't be a value of " + column.name + '.' + advice);
    for (const std::string name : {"Truth or Dare", "Trinidad and Tobago", "Between Jobs", "In Bloom (live)",
                                   "in (Ann)", "this or > that", "between A and C"}) {
        const auto read = ReadConditions(text, '"' + name + '"', false);
        EXPECT_EQ(read.problem, "");
        const std::string offered = TextOfConditions(text, read.conditions);
        const auto again = ReadConditions(text, offered, false);
        ASSERT_EQ(again.conditions.size(), 1u) << offered;
        EXPECT_EQ(zve::plainText(again.conditions[0].value), name) << offered;
    }
    for (const char* plain : {"Truth or Dare", "Trinidad and Tobago", "Between Jobs", "In Bloom (live)"})
        EXPECT_EQ(ReadConditions(text, plain, false).problem, "");
    const control::AskedColumn exact{
        .place = 1, .name = "amount", .type = zve::Type::Decimal, .onlyEqual = true};
    EXPECT_EQ(ReadConditions(exact, "between 5 and 10", false).problem,
              "\"between 5 and 10\" can't be a value of amount.")
        << "it takes no range";
}

TEST(Criteria, FindTitlesThatBeginLikeComparisons) {
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
        "table(column=(type=char(40) name=title dbname=\"title\" criteria.dialog=yes) retrieve=\""
        "SELECT 'Like Water' AS title UNION ALL SELECT 'Water' UNION ALL SELECT 'Is Null and Void' UNION ALL "
        "SELECT 'Not without my cat' UNION ALL SELECT 'In Bruges' UNION ALL SELECT 'Null' UNION ALL "
        "SELECT 'Or' UNION ALL SELECT 'Like Mother''s Milk' UNION ALL SELECT null\")\r\n"
        "column(band=detail id=1 name=title tabsequence=10 x=\"10\" y=\"2\" width=\"100\" "
        "height=\"16\")\r\n");
    constexpr std::pair<const char*, long> kCases[] = {
        {"Like Water", 2},
        {"like \"Water\"", 1},
        {"like %water", 2},
        {"Is Null and Void", 1},
        {"is null", 1},
        {"Null", 1},
        {"Or", 1},
        {"Not without my cat", 1},
        {"In Bruges", 1},
        {"not like water", 7},
        {"Like Mother's Milk", 1},
        {"like 'Water'", 1},
    };
    for (const auto& [typed, rows] : kCases) {
        const auto type = [&](HWND dialog) {
            Fill(GetDlgItem(dialog, kGrid), {{1, 1, typed}});
            Press(dialog, IDOK);
        };
        EXPECT_EQ(During([&] { return running.retrieve(); }, type), rows) << typed;
    }
}

TEST(Criteria, TakeOnlyValuesWhereEqualityIsRequired) {
    const Running running("find_employees");
    EXPECT_EQ(zveModify(running.control, "salary.criteria.required=yes emp_name.criteria.dialog=no"), "");
    const MessageBoxAnswers told;
    EXPECT_EQ(During([&] { return running.retrieve(); },
                     [&](HWND dialog) {
                         Fill(GetDlgItem(dialog, kGrid), {{1, kSalary, "> 5"}});
                         Press(dialog, IDOK);
                         EXPECT_EQ(told.shown().size(), 1u);
                         Fill(GetDlgItem(dialog, kGrid), {{1, kSalary, "79350"}});
                         Press(dialog, IDOK);
                     }),
              CountInSql(running, "salary = 79350"));
}

// The overlay of query mode lies over the rows, and has the same buttons in the same places.
HWND OverlayOf(const Running& running) {
    for (HWND child = GetWindow(running.control, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT))
        if (zveGetControlObject(child)) return child;
    return nullptr;
}

void Click(const Running& running, const char* button) {
    const HWND seen = OverlayOf(running) ? OverlayOf(running) : running.control;
    const int x = std::atoi(zveDescribe(running.control, std::string(button) + ".x").c_str()) * 7 / 32 + 20;
    MousePress(seen, x, 20);
    MouseRelease(seen, x, 20);
}

TEST(Criteria, AreWrittenIntoTheRowsOfQueryMode) {
    const Running running("find_employees");
    EXPECT_EQ(zveModify(running.control,
                        "emp_name.criteria.dialog=no dept_id.criteria.dialog=no salary.criteria.dialog=no "
                        "hire_date.criteria.override_edit=no"),  // its mask takes no comparison
              "");
    zveModify(running.control, "emp_id.tabsequence=5 salary.tabsequence=0");
    const long all = running.retrieve();
    Click(running, "b_search");
    ASSERT_TRUE(OverlayOf(running));
    EXPECT_EQ(zveSendMessage(OverlayOf(running), ZVEM_CURRENT_COLUMN, 0, 0), 1);
    EXPECT_LE(running.send(ZVEM_INSERT_ROW), 0) << "a row that nobody sees";
    EXPECT_EQ(zveDescribe(OverlayOf(running), "status.values"),
              zveDescribe(running.control, "status.values"));
    Fill(OverlayOf(running), {{1, kHired, "< 2012-01-01"}, {2, kName, "A%"}});
    EXPECT_EQ(running.send(ZVEM_ROW_COUNT), all) << "the rows lie below";
    zveChangeDesign(running.control, zveCompile(zveDescribe(running.control, "zevoform.syntax")),
                    ZVE_KEPT::REPORTS);
    Click(running, "b_retrieve");
    EXPECT_FALSE(OverlayOf(running));
    EXPECT_EQ(running.send(ZVEM_ROW_COUNT),
              CountInSql(running, "hire_date < '2012-01-01' OR emp_name LIKE 'A%'"));

    Click(running, "b_search");
    std::string kept;
    zveGetItemString(OverlayOf(running), 2, kName, &kept);
    EXPECT_EQ(kept, "A%");
    Click(running, "b_order");
    Fill(OverlayOf(running), {{1, kSalary, "D"}});
    Click(running, "b_retrieve");
    running.send(ZVEM_SET_FILTER, reinterpret_cast<LPARAM>("status = 'A'"));
    EXPECT_EQ(running.send(ZVEM_FILTER), 0);
    for (long row = 2; row <= running.send(ZVEM_ROW_COUNT); ++row)
        EXPECT_GE(std::stod(running.text(row - 1, kSalary)), std::stod(running.text(row, kSalary)));
    running.send(ZVEM_SET_FILTER, reinterpret_cast<LPARAM>(""));
    Click(running, "b_clear");
    Click(running, "b_retrieve");
    EXPECT_EQ(running.send(ZVEM_ROW_COUNT), all);
    EXPECT_LT(running.text(1, kName), running.text(all, kName));

    Click(running, "b_search");
    const MessageBoxAnswers told;
    Fill(OverlayOf(running), {{1, kSalary, "> much"}});
    zveModify(running.control, "zevoform.print.preview=yes");
    EXPECT_EQ(told.shown().size(), 1u);
    EXPECT_NE(zveDescribe(running.control, "zevoform.print.preview"), "yes");
    Fill(OverlayOf(running), {{1, kSalary, "> 5"}});
    zveModify(running.control, "zevoform.print.preview=yes");
    EXPECT_FALSE(OverlayOf(running)) << "it would hide the pages";
    zveModify(running.control, "zevoform.print.preview=no");
    Click(running, "b_search");
    ASSERT_TRUE(OverlayOf(running)) << "and goes with the control";
    zveGetItemString(OverlayOf(running), 1, kSalary, &kept);
    EXPECT_EQ(kept, "> 5");
}

TEST(Criteria, OfQueryModeLieOverRowsThatCanStillBeSavedAndFound) {
    const Running running("find_employees");
    zveModify(running.control,
              "emp_name.criteria.dialog=no dept_id.criteria.dialog=no salary.criteria.dialog=no");
    running.retrieve();
    zveSetItemString(running.control, 1, kName, "Ada Example");
    Click(running, "b_search");
    ASSERT_TRUE(OverlayOf(running));
    Fill(OverlayOf(running), {{1, kName, "A%"}});
    EXPECT_EQ(running.send(ZVEM_UPDATE), 1) << zveLastMessage(running.control);
    kxvmDbRollback(*running.db);
    EXPECT_TRUE(OverlayOf(running));
    EXPECT_EQ(zveSetCurrentCell(running.control, 5, kName), 0);
    EXPECT_FALSE(OverlayOf(running)) << "it would hide the row";
    Click(running, "b_search");
    std::string kept;
    zveGetItemString(OverlayOf(running), 1, kName, &kept);
    EXPECT_EQ(kept, "A%");
}

TEST(Criteria, AreTakenBackAlsoWhereRowsHaveCheckBoxesAndRadioButtons) {
    constexpr int kSex = 3, kStatus = 4;
    const Running running("employee_card");
    zveModify(running.control, "sex.criteria.dialog=yes status.criteria.dialog=yes");
    During([&] { return running.retrieve({std::int64_t{3}}); },
           [](HWND dialog) {
               const HWND grid = GetDlgItem(dialog, kGrid);
               SetFocus(grid);
               const auto entered = [&](int column) {
                   zveSendMessage(grid, ZVEM_ACCEPT_EDIT, 0, 0);
                   std::string value;
                   zveGetItemString(grid, 1, column, &value);
                   return value;
               };
               zveSetCurrentCell(grid, 1, kStatus);
               for (const char* state : {"A", "T", "", "A", "T", ""}) {
                   KeyPress(VK_SPACE);
                   EXPECT_EQ(entered(kStatus), state);
               }
               zveSetCurrentCell(grid, 1, kSex);
               TypeText("M");
               EXPECT_EQ(entered(kSex), "M");
               zveSetCurrentCell(grid, 1, kStatus);
               zveSetCurrentCell(grid, 1, kSex);
               KeyPress(VK_DELETE);
               EXPECT_EQ(entered(kSex), "");
               Press(dialog, IDCANCEL);
           });
}

TEST(Criteria, AndRowsMeanColumnsByTheirNamesWhenTheyMoveBehindAStar) {
    constexpr const char* kOwn = "column=(type=long name=mark dbname=mark)";
    constexpr struct {
        const char *given, *shown, *own = "";
    } kCases[] = {
        {"1 AS id, 2 AS buy, 3 AS sell", "123", kOwn},
        {"1 AS id, 3 AS sell, 2 AS buy", "123", kOwn},
        {"1 AS id, 2 AS buy, 3 AS sell, 4 AS new", "123"},
        {"1 AS id, 3 AS sell, 2 AS buy", "123"},
        {"4 AS new, 3 AS sell, 1 AS id, 2 AS buy", "123"},
        {"1 AS id, 2 AS cost, 3 AS price", "123"},  // somebody wanted other names
        {"1 AS id, 3 AS sell", nullptr},
        {"4 AS new, 1 AS id, 2 AS cost, 3 AS sell", nullptr},
        {"1 AS id, 4 AS b, 2 AS buy, 3 AS sell", nullptr},
    };
    for (const auto& [given, shown, own] : kCases)
        for (const char* const typed : {"", "2"}) {
            SCOPED_TRACE(given);
            const Running running(
                "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=long name=id "
                "dbname=\"t.id\")column=(type=long name=b dbname=\"t.buy\" "
                "criteria.dialog=yes)column=(type=long "
                "name=sell dbname=\"t.sell\")" +
                std::string(own) + " retrieve=\"SELECT * FROM (SELECT " + given +
                ") t\")\r\ncolumn(band=detail id=2 name=b tabsequence=10 x=\"10\" y=\"2\" width=\"100\" "
                "height=\"16\")\r\n");
            const auto type = [&](HWND dialog) {
                Fill(GetDlgItem(dialog, kGrid), {{1, 2, typed}});
                Press(dialog, IDOK);
            };
            EXPECT_EQ(During([&] { return running.retrieve(); }, type), shown ? 1 : -1);
            if (shown)
                EXPECT_EQ(running.text(1, 1) + running.text(1, 2) + running.text(1, 3), shown);
            else
                EXPECT_NE(zveLastMessage(running.control).find("\"b\""), std::string::npos);
        }
}

TEST(Criteria, OfANestedReportHoldInEachRow) {
    const Running outer("department_staff"), inner("staff_list");
    EXPECT_TRUE(zveCriteriaCheck(inner.control));
    EXPECT_FALSE(zveCriteriaCheck(Running("price_list").control)) << "its rows come from no SELECT";
    PZV_EXPRREQUEST request;
    request.columns = {{1, "dept_name", 0}};
    const MessageBoxAnswers told;
    const auto criteria = During([&] { return zveCriteriaDialog(inner.control, request, ""); },
                                 [&](HWND dialog) {
                                     const HWND grid = GetDlgItem(dialog, kGrid);
                                     Fill(grid, {{1, 2, ">= 2015-01-01"}, {1, 1, "<> :nobody"}});
                                     Press(dialog, IDOK);
                                     EXPECT_EQ(told.shown().size(), 1u);
                                     Fill(grid, {{1, 1, "<> :dept_name"}, {2, 1, "A \"b%"}});
                                     Press(dialog, IDOK);
                                 });
    ASSERT_EQ(criteria,
              "emp_name <> :dept_name and hire_date >= \"2015-01-01\" or emp_name like \"A ~\"b%\"");
    EXPECT_EQ(During([&] { return zveCriteriaDialog(inner.control, request, *criteria); },
                     [](HWND dialog) { Press(dialog, IDOK); }),
              std::nullopt)
        << "nothing was changed";
    const auto retrieve = [&](const std::string& text) {
        zveModify(outer.control, "zv_staff.criteria=\"" + zveEscapeText(text) + '"');
        const long rows = outer.retrieve();
        return rows < 0 ? rows : outer.send(ZVEM_NESTED_COUNT);
    };
    EXPECT_EQ(retrieve(*criteria), CountInSql(outer, "hire_date >= '2015-01-01'"));
    EXPECT_EQ(retrieve("emp_name = :dept_name"), 0);
    EXPECT_LT(retrieve("1 = 1; DROP TABLE employee"), 0);
    EXPECT_EQ(retrieve(""), CountInSql(outer, "1 = 1"));
}

}  // namespace
