// The dialog in which a SELECT is put together, used with mouse and keys.
#include "dialogs/datasource/sql_select.h"

#include <gtest/gtest.h>

#include "control/control.h"
#include "dialogs/datasource/quick_select.h"
#include "dialogs/datasource/select_editing.h"
#include "dialogs/datasource/select_tabs.h"
#include "dialogs/datasource/table_canvas.h"
#include "dialogs/form/fields.h"
#include "engine/format/display_format.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/samples.h"
#include "tests/temporary_folder.h"
#include "win32/testing_dialogs.h"
#include "win32/testing_menus.h"

namespace {

using enum sql_select::Id;

constexpr int GridOf(select_tabs::Tab tab) {
    return sql_select::kGrids + tab;
}
constexpr int kColumns = GridOf(select_tabs::kColumns), kWhere = GridOf(select_tabs::kWhere),
              kHaving = GridOf(select_tabs::kHaving), kArguments = GridOf(select_tabs::kArguments),
              kSyntax = GridOf(select_tabs::kSyntax);

class SqlSelect : public testing::Test {
  protected:
    SqlSelect() {
        const std::string file = SampleDatabase();
        EXPECT_TRUE(kxvmDbConnect(transaction, {.database = file})) << transaction.errorText;
    }
    PZV_SELECTED during(const std::function<void()>& act) {
        return During([this] { return pzvSqlSelectDialog(nullptr, transaction, select); },
                      [&](HWND opened) {
                          dialog = opened;
                          canvas = GetDlgItem(dialog, kCanvas);
                          tables = reinterpret_cast<PZV_TABLECANVAS*>(GetWindowLong(canvas, 0));
                          act();
                          Press(dialog, IDOK);
                      });
    }
    void add(const char* table) const {
        SendDlgItemMessage(dialog, kTables, LB_SELECTSTRING, 0, reinterpret_cast<LPARAM>(table));
        SendMessage(dialog, WM_COMMAND, MAKEWPARAM(kTables, LBN_DBLCLK), 0);
    }
    void check(int table, int column) const {
        const POINT at = tables->placeOf({table, column});
        MouseClick(canvas, at.x, at.y);
    }
    void turnTo(int page) const {
        SendDlgItemMessage(dialog, kTabs, TCM_SETCURSEL, static_cast<WPARAM>(page - kColumns), 0);
        const NMHDR notice{GetDlgItem(dialog, kTabs), kTabs, TCN_SELCHANGE};
        SendMessage(dialog, WM_NOTIFY, kTabs, reinterpret_cast<LPARAM>(&notice));
        // A person turns them by mouse: nothing may lie over them.
        POINT atTabs{200, 8};
        ClientToScreen(notice.hwndFrom, &atTabs);
        EXPECT_EQ(WindowFromPoint(atTabs), notice.hwndFrom);
    }

    const MessageBoxAnswers boxes;
    KX_TRANSACTION transaction;
    PZV_SQLSELECT select;
    HWND dialog = nullptr, canvas = nullptr;
    PZV_TABLECANVAS* tables = nullptr;
};

TEST_F(SqlSelect, IsBuiltOutOfTables) {
    const PZV_SELECTED changed = during([&] {
        add("department");
        add("employee");
        check(1, 1);
        check(0, 1);
        const POINT line = tables->middleOf(0);
        During(
            [&] {
                MouseDoubleClick(canvas, line.x, line.y);
                return 0;
            },
            [](HWND join) {
                Press(join, 112);  // all rows of the first table
                Press(join, IDOK);
            });
        turnTo(kWhere);
        SetFocus(GetDlgItem(dialog, kWhere));
        TypeText("department.location");  // before the first condition there is nothing to join it to
        KeyPress(VK_TAB);
        KeyPress(VK_TAB);
        TypeText("O'Hare");
        KeyPress(VK_TAB);
        TypeText("or");
        KeyPress(VK_TAB);
        TypeText("employee.salary");
        KeyPress(VK_TAB);
        TypeText(">");
        KeyPress(VK_TAB);
        TypeText(":least");
        KeyPress(VK_TAB);
        Picture(dialog, "sql_select");
    });
    EXPECT_TRUE(boxes.shown().empty()) << boxes.shown()[0].text;
    EXPECT_EQ(changed, PZV_SELECTED::COLUMNS);
    EXPECT_EQ(select.sql,
              "SELECT employee.emp_name, department.dept_name\nFROM department\n"
              "  LEFT JOIN employee ON department.dept_id = employee.dept_id\n"
              "WHERE department.location = 'O''Hare'\n  OR employee.salary > :least");
    EXPECT_EQ(select.arguments, (PZV_ARGLIST{{{"least", 1}}}));
}

// Only a value that was just typed is one: what else stands there is SQL.
TEST_F(SqlSelect, HasItsButtonsOnASmallScreen) {
    during([&] {
        RECT place;
        GetWindowRect(GetDlgItem(dialog, IDCANCEL), &place);
        EXPECT_LT(place.right, GetSystemMetrics(SM_CXSCREEN));
        EXPECT_LT(place.bottom, GetSystemMetrics(SM_CYSCREEN));
    });
}

TEST_F(SqlSelect, TakesTypedValuesInTheDatabasesForm) {
    const struct {
        const char *left, *comparison, *typed, *condition;
    } cases[] = {
        {"hire_date", "<", "12/31/2010", "hire_date < '2010-12-31'"},
        {"hire_date", "<", "31.12.2010", "hire_date < '2010-12-31'"},
        {"hire_date", "BETWEEN", "1/1/2010 and 12/31/2010",
         "hire_date >= '2010-01-01'\n  AND substr(hire_date, 1, 10) <= '2010-12-31'"},
        {"salary", ">", "1,000.5", "salary > 1000.5"},
        {"salary", ">", "salary * 2", "salary > salary * 2"},
        {"emp_name", "<>", "upper(sex)", "emp_name <> upper(sex)"},
        {"emp_name", "=", "Smith and Sons", "emp_name = 'Smith and Sons'"},
        {"emp_name", "=", "true", "emp_name = 'true'"},
        {"emp_id", "=", "true", "emp_id = true"},  // where truths are numbers
        {"emp_name", "IN", "Ann, Bob", "emp_name IN ('Ann', 'Bob')"},
        {"emp_name", "IN", "('Ann, Bob')", "emp_name IN ('Ann, Bob')"},
    };
    for (const auto& [left, comparison, typed, condition] : cases) {
        const std::string begin =
            "SELECT emp_id FROM employee WHERE hire_date < current_date AND emp_name <> sex";
        select = {begin, {}};
        during([&] {
            turnTo(kWhere);
            const HWND grid = GetDlgItem(dialog, kWhere);
            SetFocus(grid);
            zveSetCurrentCell(grid, 3, 2);
            for (const char* cell : {left, comparison, typed}) {
                TypeText(cell);
                KeyPress(VK_TAB);
            }
        });
        EXPECT_EQ(
            select.sql,
            "SELECT emp_id\nFROM employee\nWHERE hire_date < current_date\n  AND emp_name <> sex\n  AND " +
                std::string(condition));
    }
    EXPECT_TRUE(boxes.shown().empty()) << boxes.shown()[0].text;
}

// "or" stands between two rows, and goes on doing so when what is before or behind it moves or goes.
TEST_F(SqlSelect, KeepsTheLinksBetweenConditions) {
    const struct {
        const char* where;
        int row, button;
        const char* then;
    } cases[] = {
        {"sex = 'F' OR salary > 90", 1, kDown, "salary > 90\n  OR sex = 'F'"},
        {"sex = 'F' OR salary > 90", 2, kUp, "salary > 90\n  OR sex = 'F'"},
        {"sex = 'F' OR salary > 90 AND emp_id < 5", 1, kDelete, "salary > 90\n  AND emp_id < 5"},
        {"sex = 'F' OR salary > 90 AND emp_id < 5", 2, kDelete, "sex = 'F'\n  OR emp_id < 5"},
    };
    for (const auto& [where, row, button, then] : cases) {
        select = {std::string("SELECT emp_id FROM employee WHERE ") + where, {}};
        during([&, row = row, button = button] {
            turnTo(kWhere);
            SetFocus(GetDlgItem(dialog, kWhere));
            zveSetCurrentCell(GetDlgItem(dialog, kWhere), row, 2);
            Press(dialog, button);
        });
        EXPECT_EQ(select.sql, std::string("SELECT emp_id\nFROM employee\nWHERE ") + then);
    }
}

// SQLite finds no number that is larger than a text.
TEST_F(SqlSelect, ComparesResultsByTheirNamesWithWhatTheyAre) {
    select = {"SELECT sex, count(*) AS n FROM employee GROUP BY sex", {}};
    during([&] {
        turnTo(kHaving);
        SetFocus(GetDlgItem(dialog, kHaving));
        zveSetCurrentCell(GetDlgItem(dialog, kHaving), 1, 2);
        for (const char* cell : {"n", ">", "1"}) {
            TypeText(cell);
            KeyPress(VK_TAB);
        }
    });
    EXPECT_TRUE(select.sql.ends_with("HAVING n > 1")) << select.sql;
}

// What was an expression stays one: the database tells whether it is good.
TEST_F(SqlSelect, LeavesEditedExpressionsAsTheyAre) {
    const struct {
        const char *before, *typed, *then;
    } cases[] = {
        {"emp_name = CASE WHEN emp_id = 1 THEN 'A' END", "CASE WHEN emp_id = 1 THEN 'B' END",
         "emp_name = CASE WHEN emp_id = 1 THEN 'B' END"},
        {"emp_name = 'ann' COLLATE nocase", "'bob' COLLATE nocase", "emp_name = 'bob' COLLATE nocase"},
        {"salary > 60 + 5", "60 + 6", "salary > 60 + 6"},
        {"hire_date > cast('2010-01-01' AS date)", "cast('2011-01-01' AS date)",
         "hire_date > cast('2011-01-01' AS date)"},
        {"hire_date > cast('2010-01-01' AS date)", "12/31/2010", "substr(hire_date, 1, 10) > '2010-12-31'"},
        {"substr(hire_date, 1, 10) > '2010-12-31'", "1/5/2011", "substr(hire_date, 1, 10) > '2011-01-05'"},
        {"date(hire_date) > '2010-12-31'", "1/5/2011", "date(hire_date) > '2011-01-05'"},
        {"emp_name = 'Ann'", "60 + 5", "emp_name = '60 + 5'"},
        {"emp_id IN (1, 2)", ":some", "emp_id IN (:some)"},
    };
    for (const auto& [before, typed, then] : cases) {
        select = {std::string("SELECT emp_id FROM employee WHERE ") + before, {}};
        during([&, typed = typed] {
            turnTo(kWhere);
            const HWND grid = GetDlgItem(dialog, kWhere);
            SetFocus(grid);
            zveSetCurrentCell(grid, 1, 4);
            KeyPress('A', MK_CONTROL);
            TypeText(typed);
            KeyPress(VK_TAB);
        });
        EXPECT_EQ(select.sql, std::string("SELECT emp_id\nFROM employee\nWHERE ") + then);
    }
    EXPECT_TRUE(boxes.shown().empty()) << boxes.shown()[0].text;
}

// SQL would reckon with 12/31/49, or compare it as a text.
TEST_F(SqlSelect, AsksForTheCenturyOfADate) {
    for (const char* typed : {"12/31/49", "'12/31/49'"}) {
        select = {"SELECT emp_id FROM employee WHERE hire_date > cast('2010-01-01' AS date)", {}};
        during([&] {
            turnTo(kWhere);
            SetFocus(GetDlgItem(dialog, kWhere));
            zveSetCurrentCell(GetDlgItem(dialog, kWhere), 1, 4);
            KeyPress('A', MK_CONTROL);
            TypeText(typed);
            KeyPress(VK_TAB);
            ASSERT_FALSE(boxes.shown().empty());
            EXPECT_EQ(boxes.shown().back().text, "'" + std::string(typed) +
                                                     "' can't be a value of hire_date. Write the year with "
                                                     "four digits.");
            KeyPress('A', MK_CONTROL);
            TypeText("12/31/1949");
            KeyPress(VK_TAB);
        });
        EXPECT_TRUE(select.sql.ends_with("substr(hire_date, 1, 10) > '1949-12-31'")) << select.sql;
    }
}

TEST_F(SqlSelect, AsksWhetherACommaPartsNumbersOrBeginsAFraction) {
    const zve::FormatSettings before = zve::formatSettings();
    zve::setFormatSettings({.decimalPoint = ',', .thousandsSeparator = '.'});
    select = {"SELECT emp_id FROM employee WHERE salary IN (1)", {}};
    during([&] {
        turnTo(kWhere);
        SetFocus(GetDlgItem(dialog, kWhere));
        zveSetCurrentCell(GetDlgItem(dialog, kWhere), 1, 4);
        for (const char* typed : {"(0,10)", "0; 10"}) {
            KeyPress('A', MK_CONTROL);
            TypeText(typed);
            KeyPress(VK_TAB);
            ASSERT_EQ(boxes.shown().size(), 1u);
        }
        EXPECT_EQ(
            boxes.shown()[0].text,
            "'(0,10)' can't be a value of salary. Write \"0; 10\" for two values, and \"0,10;\" for one.");
    });
    EXPECT_TRUE(select.sql.ends_with("salary IN (0, 10)")) << select.sql;
    select = {"SELECT emp_id FROM employee WHERE salary BETWEEN 1 AND 2", {}};
    during([&] {
        turnTo(kWhere);
        SetFocus(GetDlgItem(dialog, kWhere));
        zveSetCurrentCell(GetDlgItem(dialog, kWhere), 1, 4);
        KeyPress('A', MK_CONTROL);
        TypeText("2,5");
        KeyPress(VK_TAB);
        EXPECT_EQ(boxes.shown().back().text, "'2,5' can't be a value of salary.") << "BETWEEN takes no list";
        KeyPress(VK_ESCAPE);
    });
    zve::setFormatSettings(before);
}

// Each step leaves what the rest of the statement says.
TEST_F(SqlSelect, ChangesOnlyWhatIsMeant) {
    using Editing = PZV_SELECTEDITING;
    const struct {
        const char* sql;
        void (*change)(Editing&);
        const char* then;
    } cases[] = {
        {"SELECT sum(salary) AS salary FROM employee ORDER BY salary DESC",
         [](Editing& editing) {
             editing.addTable({"department", {}});
         },
         "SELECT sum(employee.salary) AS salary\nFROM employee\n  JOIN department ON employee.dept_id = "
         "department.dept_id\nORDER BY salary DESC"},
        {"SELECT (SELECT max(dept_id) FROM department d WHERE d.manager_id = emp_id) FROM employee",
         [](Editing& editing) {
             editing.addTable({"department", {}});
         },
         "SELECT (SELECT max(dept_id) FROM department d WHERE d.manager_id = employee.emp_id)\nFROM "
         "employee\n"
         "  JOIN department ON employee.dept_id = department.dept_id"},
        // The new table has a column that is called like the result's.
        {"SELECT upper(emp_name) AS dept_name FROM employee GROUP BY dept_name",
         [](Editing& editing) {
             editing.addTable({"department", {}});
         },
         "SELECT upper(employee.emp_name) AS dept_name\nFROM employee\n  JOIN department ON employee.dept_id "
         "= "
         "department.dept_id\nGROUP BY upper(employee.emp_name)"},
        {"SELECT emp_id FROM employee e CROSS JOIN department d WHERE d.dept_id = e.dept_id",
         [](Editing& editing) { editing.changeLine(0, "=", false, true); },
         "SELECT e.emp_id\nFROM employee e\n  LEFT JOIN department d ON d.dept_id = e.dept_id"},
        {"SELECT e.emp_id FROM employee e JOIN department d ON d.dept_id = 100 OR d.dept_id = 200 "
         "JOIN sales_order o ON e.emp_id = o.emp_id WHERE d.dept_id = e.dept_id",
         [](Editing& editing) { editing.changeLine(0, "=", false, true); },
         "SELECT e.emp_id\nFROM employee e\n  JOIN department d ON (d.dept_id = 100 OR d.dept_id = 200) AND "
         "d.dept_id = e.dept_id\n  RIGHT JOIN sales_order o ON e.emp_id = o.emp_id"},
        {"SELECT emp_id, sex, salary FROM employee ORDER BY 3",
         [](Editing& editing) {
             editing.check({0, 0});
         },
         "SELECT sex, salary\nFROM employee\nORDER BY employee.salary"},
        // Both tables have such a column: the result's isn't what its name alone means there.
        {"SELECT sex, emp_id % 2 AS dept_id FROM employee e JOIN department d ON e.dept_id = d.dept_id GROUP "
         "BY 1, 2",
         [](Editing& editing) { editing.nameNumbers(); },
         "SELECT sex, emp_id % 2 AS dept_id\nFROM employee e\n  JOIN department d ON e.dept_id = d.dept_id\n"
         "GROUP BY e.sex, e.emp_id % 2"},
        {"SELECT [order].emp_id FROM employee AS [order]",
         [](Editing& editing) {
             editing.addTable({"department", {}});
         },
         "SELECT [order].emp_id\nFROM employee [order]\n  JOIN department ON [order].dept_id = "
         "department.dept_id"},
    };
    for (const auto& [sql, change, then] : cases) {
        Editing editing(transaction);
        editing.select = kxdbReadSelect(sql, kxvmDbDialect(transaction)).value_or(KX_SELECT{});
        ASSERT_FALSE(editing.select.tables.empty()) << sql;
        change(editing);
        EXPECT_EQ(kxdbWriteSelect(editing.select), then);
    }
}

// Its row becomes two, and the person goes on behind both. A number stays as it was typed,
// but for what is reckoned, which may be a bit more or less than it shows.
TEST_F(SqlSelect, TakesADayForAllOfItAmongMoments) {
    const TemporaryFolder folder;
    ASSERT_TRUE(kxvmDbConnect(transaction, {.database = folder / "visits.db", .create = true}));
    ASSERT_TRUE(kxvmDbPrepare(transaction, "CREATE TABLE visit (id int, seen datetime, fee double)") &&
                kxvmDbExecute(transaction));
    select.sql = "SELECT id FROM visit WHERE id > 1";
    during([&] {
        turnTo(kWhere);
        const HWND grid = GetDlgItem(dialog, kWhere);
        SetFocus(grid);
        zveSetCurrentCell(grid, 2, 1);
        for (const char* cell : {"or", "seen", "=", "2/29/2024", "and", "fee", ">", "12.5", "and", "fee * 3",
                                 "=", "0.3", "and", "seen", "<", "3/1/2024 10:00"}) {
            TypeText(cell);
            KeyPress(VK_TAB);
        }
    });
    EXPECT_TRUE(boxes.shown().empty()) << boxes.shown()[0].text;
    EXPECT_EQ(select.sql,
              "SELECT id\nFROM visit\nWHERE id > 1\n  OR datetime(seen) >= '2024-02-29'\n"
              "  AND datetime(seen) < '2024-03-01'\n  AND fee > 12.5\n"
              "  AND fee * 3 >= 0.29999999999999954\n  AND fee * 3 < 0.30000000000000054\n"
              "  AND datetime(seen) < '2024-03-01 10:00:00'");
}

// An argument that is a day is all of it, too, whether it was one before or becomes one later.
TEST_F(SqlSelect, TakesADayThatIsAskedForAsAWhole) {
    const TemporaryFolder folder;
    ASSERT_TRUE(kxvmDbConnect(transaction, {.database = folder / "visits.db", .create = true}));
    ASSERT_TRUE(kxvmDbPrepare(transaction, "CREATE TABLE visit (id int, seen datetime, paid date)") &&
                kxvmDbExecute(transaction));
    constexpr std::uint8_t kDate = 7, kDateTime = 5;
    select = {"SELECT id FROM visit WHERE seen <> :first", {{{"first", kDate}, {"last", kDate}}}};
    const auto type = [&](int page, long row, int column, std::initializer_list<const char*> cells) {
        turnTo(page);
        const HWND grid = GetDlgItem(dialog, page);
        SetFocus(grid);
        zveSetCurrentCell(grid, row, column);
        for (const char* cell : cells) {
            KeyPress('A', MK_CONTROL);
            TypeText(cell);
            KeyPress(VK_TAB);
        }
    };
    during([&] {
        type(kWhere, 2, 1, {"and", "seen", ">=",      ":first",           "and", "seen", "<=", ":last",
                            "and", "seen", "BETWEEN", ":first AND :last", "and", "paid", "<=", ":last",
                            "and", "seen", "<=",      ":until",           "and", "paid", "<=", ":due"});
    });
    const std::string begin =
        "SELECT id\nFROM visit\nWHERE seen <> :first\n  AND seen >= :first\n  AND date(seen) <= :last\n"
        "  AND date(seen) BETWEEN :first AND :last\n  AND substr(paid, 1, 10) <= :last\n  AND ";
    const std::string end = "\n  AND substr(paid, 1, 10) <= :due";
    EXPECT_EQ(select.sql, begin + "seen <= :until" + end);
    ASSERT_EQ(select.arguments.entries.size(), 4u);
    EXPECT_EQ(select.arguments.entries[2].type, kDateTime);
    EXPECT_EQ(select.arguments.entries[3].type, kDate);
    during([&] { type(kArguments, 3, 2, {"Date"}); });
    EXPECT_EQ(select.sql, begin + "date(seen) <= :until" + end);
    EXPECT_EQ(select.arguments.entries[2].type, kDate);
    during([&] { type(kArguments, 3, 2, {"Datetime"}); });
    EXPECT_EQ(select.sql, begin + "seen <= :until" + end);
    EXPECT_TRUE(boxes.shown().empty()) << boxes.shown()[0].text;
}

// What the page wrote for an argument doesn't hold for others, nor for what people wrote themselves.
TEST_F(SqlSelect, ComparesDaysOnlyWithArgumentsThatAreDays) {
    const TemporaryFolder folder;
    ASSERT_TRUE(kxvmDbConnect(transaction, {.database = folder / "visits.db", .create = true}));
    ASSERT_TRUE(kxvmDbPrepare(transaction, "CREATE TABLE visit (id int, seen datetime, paid date)") &&
                kxvmDbExecute(transaction));
    constexpr std::uint8_t kDate = 7;
    const struct {
        int page, column;
        const char *typed, *before, *after;
    } cases[] = {
        {kWhere, 4, "12/30/2026 10:00", "date(seen) <= :last", "datetime(seen) < '2026-12-30 10:00:01'"},
        {kWhere, 4, "12/30/2026", "date(seen) <= :last", "datetime(seen) < '2026-12-31'"},
        {kWhere, 4, ":until", "date(seen) <= :last", "date(seen) <= :until"},
        {kWhere, 4, "paid", "date(seen) <= :last", "date(seen) <= paid"},
        {kWhere, 4, "date('now')", "date(seen) = :last", "date(seen) = date('now')"},
        {kWhere, 4, "12/30/2026", "date(seen) = '2026-12-29'", "date(seen) = '2026-12-30'"},
        {kArguments, 2, "Datetime", "date(seen) = date(:last)", "date(seen) = date(:last)"},
        // SQLite compares days as texts: moments behind them would leave out the first one.
        {kArguments, 2, "Datetime", "substr(paid, 1, 10) = :last", "datetime(paid) = :last"},
        {kArguments, 2, "Datetime", "paid >= :last", "datetime(paid) >= :last"},
        {kArguments, 2, "Datetime", "date(seen) IN (:last)", "seen IN (:last)"},
    };
    for (const auto& each : cases) {
        select = {"SELECT id\nFROM visit\nWHERE " + std::string(each.before), {{{"last", kDate}}}};
        during([&] {
            turnTo(each.page);
            SetFocus(GetDlgItem(dialog, each.page));
            zveSetCurrentCell(GetDlgItem(dialog, each.page), 1, each.column);
            KeyPress('A', MK_CONTROL);
            TypeText(each.typed);
            KeyPress(VK_TAB);
        });
        EXPECT_EQ(select.sql, "SELECT id\nFROM visit\nWHERE " + std::string(each.after)) << each.typed;
    }
    EXPECT_TRUE(boxes.shown().empty()) << boxes.shown()[0].text;
}

TEST_F(SqlSelect, RefusesConditionsThatSayNothing) {
    select.sql = "SELECT emp_id FROM employee";
    EXPECT_EQ(during([&] {
                  turnTo(kWhere);
                  const HWND grid = GetDlgItem(dialog, kWhere);
                  SetFocus(grid);
                  zveSetCurrentCell(grid, 1, 2);
                  for (const char* cell : {"hire_date", ">", "yesterday"}) {
                      TypeText(cell);
                      KeyPress(VK_TAB);
                  }
                  EXPECT_EQ(zveGetEditText(grid), "yesterday");
                  KeyPress(VK_ESCAPE);
              }),
              PZV_SELECTED::CANCELLED);
    ASSERT_GE(boxes.shown().size(), 2u);
    EXPECT_EQ(boxes.shown()[0].text, "'yesterday' can't be a value of hire_date.");
    EXPECT_EQ(boxes.shown()[1].text, "This condition has no value yet.");
}

TEST_F(SqlSelect, KeepsWhatIsBeingTypedWhateverIsDoneElsewhere) {
    during([&] {
        add("employee");
        check(0, 1);
        turnTo(kWhere);
        const HWND grid = GetDlgItem(dialog, kWhere);
        SetFocus(grid);
        TypeText("emp_name");
        KeyPress(VK_TAB);
        KeyPress(VK_TAB);
        TypeText("Haas");
        SetFocus(GetDlgItem(dialog, kTables));
        check(0, 0);
        SetFocus(grid);
        zveSetCurrentCell(grid, 2, 2);
        TypeText("salary");
        KeyPress(VK_TAB);
        TypeText(">");
        turnTo(kColumns);
        TypeText("1000");  // what was missing
        turnTo(kColumns);
    });
    EXPECT_EQ(boxes.shown().size(), 1u);
    EXPECT_EQ(select.sql,
              "SELECT employee.emp_name, employee.emp_id\nFROM employee\nWHERE emp_name = 'Haas'\n  AND "
              "salary > 1000");
}

// A department's manager is an employee, too; but people belong to it by its own key.
TEST_F(SqlSelect, IsBuiltByKeys) {
    during([&] {
        SendDlgItemMessage(dialog, kTables, LB_SELECTSTRING, 0, reinterpret_cast<LPARAM>("department"));
        Press(dialog, kAddTable);
        SendDlgItemMessage(dialog, kTables, LB_SELECTSTRING, 0, reinterpret_cast<LPARAM>("employee"));
        Press(dialog, kAddTable);
        SetFocus(canvas);
        for (const int key : {VK_DOWN, VK_DOWN, VK_SPACE, VK_DOWN}) KeyPress(key);
        const PopupMenuAnswers join([](HMENU menu) { return GetMenuItemID(menu, 1); });
        SendMessage(canvas, WM_CONTEXTMENU, 0, -1);
        for (const int key : {VK_RIGHT, VK_HOME, VK_DOWN, VK_SPACE, VK_DOWN, VK_SPACE}) KeyPress(key);
    });
    EXPECT_EQ(select.sql,
              "SELECT department.dept_name, employee.emp_name\nFROM department\n"
              "  JOIN employee ON department.dept_id = employee.dept_id AND department.manager_id = "
              "employee.emp_id");
}

// With each letter the text names other tables, which have other columns or none.
TEST_F(SqlSelect, FollowsATextThatIsWrittenAnewWhileAColumnIsCurrentOnTheCanvas) {
    during([&] {
        add("employee");
        SetFocus(canvas);
        KeyPress(VK_END);
        turnTo(kSyntax);
        SetFocus(GetDlgItem(dialog, kSyntax));
        KeyPress('A', MK_CONTROL);
        TypeText("SELECT dept_name FROM department");
        KeyPress('A', MK_CONTROL);
        TypeText("SELECT dept_id FROM department");
    });
    EXPECT_EQ(select.sql, "SELECT dept_id FROM department");
}

TEST_F(SqlSelect, EndsAJoinByReturnAndLeavesTheSheetsByTab) {
    during([&] {
        add("department");
        add("employee");
        check(1, 1);
        SetFocus(canvas);
        const PopupMenuAnswers join([](HMENU menu) { return GetMenuItemID(menu, 1); });
        SendMessage(canvas, WM_CONTEXTMENU, 0, -1);
        KeyPress(VK_LEFT);
        // As a dialog asks before it takes the key for OK.
        EXPECT_NE(SendMessage(canvas, WM_GETDLGCODE, VK_RETURN, 0) & DLGC_WANTALLKEYS, 0);
        KeyPress(VK_RETURN);
        for (const int sheet : {kColumns, kWhere}) {
            turnTo(sheet);
            const HWND grid = GetDlgItem(dialog, sheet);
            SetFocus(grid);
            zveSetCurrentCell(grid, 1, 1);
            KeyPress(VK_TAB, MK_SHIFT);
            EXPECT_EQ(GetFocus(), GetDlgItem(dialog, kTabs));
            SetFocus(grid);
            for (int cell = 0; cell < 4 && (GetFocus() == grid || IsChild(grid, GetFocus())); ++cell)
                KeyPress(VK_TAB);
            EXPECT_EQ(GetFocus(), GetDlgItem(dialog, kUp));
        }
    });
    EXPECT_NE(select.sql.find("department.dept_name = employee.emp_name"), std::string::npos) << select.sql;
}

TEST_F(SqlSelect, TakesAClickForTheRowUnderThePointerThoughItWasScrolled) {
    during([&] {
        add("employee");
        for (int column = 0; column < 6; ++column) check(0, column);
        const HWND grid = GetDlgItem(dialog, kColumns);
        SendMessage(grid, WM_VSCROLL, SB_BOTTOM, 0);
        RECT area;
        GetClientRect(grid, &area);
        MouseClick(grid, 30, area.bottom - 10);
        TypeText("salary * 12");
    });
    EXPECT_TRUE(select.sql.ends_with(", salary * 12\nFROM employee")) << select.sql;
}

TEST_F(SqlSelect, TellsWhichColumnHasManyValuesBesideATotal) {
    const std::pair<const char*, const char*> cases[] = {
        {"SELECT dept_id, sum(salary) FROM employee", "dept_id"},
        {"SELECT dept_id, sum(salary) FROM employee GROUP BY employee.dept_id", ""},
        {"SELECT dept_id, emp_name FROM employee GROUP BY dept_id", "emp_name"},
        {"SELECT emp_name, max(salary) FROM employee GROUP BY emp_id", ""},
        {"SELECT emp_name, max(salary, 5) FROM employee", ""},
        {"SELECT emp_name, sum(salary) OVER (ORDER BY emp_id) FROM employee", ""},
        {"SELECT dept_id, count(*) FROM employee GROUP BY 1", ""},
        {"SELECT emp_name, dept_id FROM employee", ""},
        {"SELECT emp_name, (SELECT count(*) FROM department) FROM employee", ""},
    };
    PZV_SELECTEDITING editing(transaction);
    for (const auto& [sql, column] : cases) {
        editing.select = kxdbReadSelect(sql).value_or(KX_SELECT{});
        ASSERT_FALSE(editing.select.tables.empty()) << sql;
        EXPECT_EQ(editing.looseColumn(), column) << sql;
    }
}

// Keys that are only called alike relate nothing, and each of several relations counts.
TEST_F(SqlSelect, JoinsTablesByTheDatabasesRelations) {
    const TemporaryFolder folder;
    transaction = KX_TRANSACTION();
    ASSERT_TRUE(kxvmDbConnect(transaction, {.database = (folder / "a.db").string(), .create = true}));
    for (const char* sql :
         {"CREATE TABLE customer (id INTEGER PRIMARY KEY)", "CREATE TABLE product (id INTEGER PRIMARY KEY)",
          "CREATE TABLE pair (one REFERENCES product (id), two REFERENCES product (id))",
          "CREATE TABLE \"order\" (id INTEGER PRIMARY KEY, customer_id REFERENCES customer)",
          "CREATE TABLE line (id INTEGER PRIMARY KEY, order_id REFERENCES \"order\" (id), "
          "product_id REFERENCES product (id))"})
        ASSERT_TRUE(kxvmDbPrepare(transaction, sql) && kxvmDbExecute(transaction)) << transaction.errorText;
    const std::string columns = "SELECT customer.id\nFROM customer";
    during([&] {
        for (const char* table : {"customer", "order", "product", "line"}) add(table);
        EXPECT_NE(tables->placeOf({0, 0}).x, tables->placeOf({1, 0}).x) << "one lies over the other";
        check(2, 0);
    });
    // In whatever order they came, it begins with the rows that refer to others, and loses none of them.
    EXPECT_EQ(select.sql,
              "SELECT customer.id\nFROM line\n  LEFT JOIN \"order\" ON line.order_id = \"order\".id\n"
              "  LEFT JOIN customer ON \"order\".customer_id = customer.id\n"
              "  LEFT JOIN product ON line.product_id = product.id");

    // Two keys to the same table find two of its rows.
    select = {};
    during([&] {
        for (const char* table : {"pair", "product", "product"}) add(table);
        check(0, 0);
    });
    EXPECT_EQ(select.sql,
              "SELECT pair.one\nFROM pair\n  LEFT JOIN product ON pair.one = product.id\n"
              "  LEFT JOIN product product_2 ON pair.two = product_2.id");

    // A finished list neither loses rows that refer to nothing nor gets any that nothing refers to.
    const std::tuple<const char*, const char*, std::string> finished[] = {
        {"SELECT id FROM \"order\"", "customer",
         "SELECT \"order\".id\nFROM \"order\"\n  LEFT JOIN customer ON \"order\".customer_id = customer.id"},
        {"SELECT line.id FROM line LEFT JOIN \"order\" ON order_id = \"order\".id", "customer",
         "SELECT line.id\nFROM line\n  LEFT JOIN \"order\" ON line.order_id = \"order\".id\n"
         "  LEFT JOIN customer ON \"order\".customer_id = customer.id"},
        {"SELECT id FROM customer", "order",
         columns + "\n  JOIN \"order\" ON customer.id = \"order\".customer_id"},
    };
    for (const auto& [sql, table, then] : finished) {
        select = {sql, {}};
        during([&] { add(table); });
        EXPECT_EQ(select.sql, then);
    }

    select = {"SELECT id FROM \"order\"", {}};
    select.keepsRows = false;
    during([&] { add("customer"); });
    EXPECT_NE(select.sql.find("\n  JOIN customer"), std::string::npos) << select.sql;

    const auto quickly = [&](std::initializer_list<const char*> tables, bool keepsRows = true) {
        PZV_QUICKSELECT quick;
        quick.keepsRows = keepsRows;
        quick.columns = {0};
        for (const char* table : tables) quick.tables.push_back(pzvReadTable(transaction, {table, {}}));
        std::string reason;
        const std::string sql = pzvQuickSelectSql(transaction, quick, reason);
        return sql.empty() ? reason : sql;
    };
    EXPECT_EQ(quickly({"customer", "line", "order"}),
              "SELECT customer.id\nFROM line\n  LEFT JOIN \"order\" ON line.order_id = \"order\".id\n"
              "  LEFT JOIN customer ON \"order\".customer_id = customer.id");
    EXPECT_EQ(quickly({"customer", "order"}, false),
              "SELECT customer.id\nFROM \"order\"\n  JOIN customer ON \"order\".customer_id = customer.id");
    // It is the one that stands alone, whichever came first.
    EXPECT_EQ(quickly({"customer", "line", "product"}), "No relation joins customer to the other tables.");
}

// Whatever was added, taken away or said before the first column.
TEST_F(SqlSelect, JoinsTheTablesOfANewListAnew) {
    const TemporaryFolder folder;
    transaction = KX_TRANSACTION();
    ASSERT_TRUE(kxvmDbConnect(transaction, {.database = folder / "a.db", .create = true}));
    for (const char* sql :
         {"CREATE TABLE buyer (buyer_id INTEGER PRIMARY KEY)", "CREATE TABLE note (id, buyer_id)",
          "CREATE TABLE sale (id INTEGER PRIMARY KEY, buyer_id REFERENCES buyer)",
          "CREATE TABLE part (id INTEGER PRIMARY KEY, sale_id REFERENCES sale)",
          "CREATE TABLE shop (id INTEGER PRIMARY KEY)", "CREATE TABLE tip (clerk_id REFERENCES clerk)",
          "CREATE TABLE clerk (id INTEGER PRIMARY KEY, shop_id NOT NULL REFERENCES shop, "
          "boss_id REFERENCES clerk)",
          "CREATE TABLE bill (id INTEGER PRIMARY KEY, buyer_id REFERENCES buyer, sale_id REFERENCES sale)"})
        ASSERT_TRUE(kxvmDbPrepare(transaction, sql) && kxvmDbExecute(transaction)) << transaction.errorText;
    const auto nothing = [] {};
    const auto removeFirst = [&] { tables->events.removeTable(0); };
    const auto askForEachOnce = [&] { Press(dialog, sql_select::kDistinct); };
    const auto choose = [&] {
        const POINT line = tables->middleOf(0);
        MouseClick(canvas, line.x, line.y);
    };
    const auto removeChosen = [&] {
        SetFocus(canvas);
        KeyPress(VK_DELETE);
    };
    const std::string sales = "FROM sale\n  LEFT JOIN buyer ON sale.buyer_id = buyer.buyer_id";
    const struct {
        std::vector<const char*> first;
        std::function<void()> between;
        const char* last;
        std::function<void()> then;
        std::string joined;
    } cases[] = {
        {{"buyer", "sale"}, nothing, "bill", removeFirst, sales},
        {{"buyer"}, askForEachOnce, "sale", nothing, sales},
        {{"note", "buyer", "sale"},
         nothing,
         "bill",
         nothing,
         "FROM note\n  LEFT JOIN buyer ON note.buyer_id = buyer.buyer_id\n"
         "  JOIN sale ON buyer.buyer_id = sale.buyer_id\n  JOIN bill ON buyer.buyer_id = bill.buyer_id"},
        {{"shop", "clerk", "clerk"},
         nothing,
         "tip",
         nothing,
         "FROM tip\n  LEFT JOIN clerk ON tip.clerk_id = clerk.id\n"
         "  LEFT JOIN shop ON clerk.shop_id = shop.id\n"
         "  LEFT JOIN clerk clerk_2 ON clerk.boss_id = clerk_2.id"},
        {{"buyer", "sale"},
         choose,
         "part",
         removeChosen,
         "FROM part\n  LEFT JOIN sale ON part.sale_id = sale.id\n  CROSS JOIN buyer"},
    };
    for (const auto& [first, between, last, then, joined] : cases) {
        select = {};
        during([&] {
            for (const char* table : first) add(table);
            between();
            add(last);
            then();
            check(0, 0);
        });
        EXPECT_EQ(select.sql.substr(std::min(select.sql.find("FROM"), select.sql.size())), joined);
    }

    // Keys go through the boxes as they stand there, not as the SELECT has them.
    select = {};
    during([&] {
        for (const char* table : {"buyer", "sale"}) add(table);
        SetFocus(canvas);
        for (const int key : {VK_DOWN, VK_SPACE, VK_RIGHT, VK_SPACE}) KeyPress(key);
    });
    EXPECT_EQ(select.sql, "SELECT buyer.buyer_id, sale.id\n" + sales);
}

// Its arguments aren't: they are typed by what they are compared with, and go with the text that brought
// them.
TEST_F(SqlSelect, IsOnlyATextWithUnionsAndReads) {
    select.arguments = {{{"mine", 7}}};
    const char* const sql =
        "SELECT emp_id FROM employee WHERE salary > :least UNION\n"
        "SELECT n FROM (SELECT count(*) AS n FROM employee WHERE hire_date > :since) x -- :none";
    during([&] {
        turnTo(kSyntax);
        forms::Lines{{kSyntax}}.show({dialog}, "SELECT emp_id FROM employee WHERE sex = :brief");
        SendMessage(dialog, WM_COMMAND, MAKEWPARAM(kSyntax, EN_CHANGE), 0);
        turnTo(kArguments);
        turnTo(kSyntax);
        forms::Lines{{kSyntax}}.show({dialog}, sql);
        SendMessage(dialog, WM_COMMAND, MAKEWPARAM(kSyntax, EN_CHANGE), 0);
        turnTo(kArguments);
        EXPECT_TRUE(IsWindowVisible(GetDlgItem(dialog, kArguments)));
        Picture(dialog, "sql_select_arguments");
    });
    EXPECT_EQ(select.sql, sql);
    EXPECT_EQ(select.arguments, (PZV_ARGLIST{{{"mine", 7}, {"least", 1}, {"since", 7}}}));
}

TEST_F(SqlSelect, FollowsTheNamesOfItsArguments) {
    select = {"SELECT emp_id FROM employee WHERE salary > :least OR emp_id > :least AND dept_id = :dept",
              {{{"least", 1}, {"dept", 1}}}};
    during([&] {
        turnTo(kArguments);
        const HWND grid = GetDlgItem(dialog, kArguments);
        SetFocus(grid);
        zveSetCurrentCell(grid, 1, 1);
        for (const char* name : {"dept", "lowest"}) {  // another one has the first
            SendMessage(reinterpret_cast<HWND>(zveSendMessage(grid, ZVEM_EDITOR, 0, 0)), EM_SETSEL, 0, -1);
            TypeText(name);
            KeyPress(VK_TAB);
        }
        turnTo(kWhere);
        turnTo(kArguments);
        EXPECT_EQ(zveSendMessage(grid, ZVEM_ROW_COUNT, 0, 0), 3) << "with the one that is still empty";
    });
    for (const ShownMessageBox& box : boxes.shown())
        EXPECT_NE(box.text.find("'dept'"), std::string::npos) << box.text;
    EXPECT_EQ(boxes.shown().size(), 1u);
    EXPECT_EQ(select.arguments, (PZV_ARGLIST{{{"lowest", 1}, {"dept", 1}}}));
    EXPECT_NE(select.sql.find("salary > :lowest"), std::string::npos) << select.sql;
    EXPECT_EQ(select.sql.find(":least"), std::string::npos) << select.sql;
}

TEST_F(SqlSelect, AsksBeforeItDropsWhatWasChanged) {
    const MessageBoxAnswers answers({IDNO, IDYES});
    EXPECT_EQ(During([this] { return pzvSqlSelectDialog(nullptr, transaction, select); },
                     [&](HWND opened) {
                         dialog = opened;
                         add("department");
                         Press(dialog, IDCANCEL);
                         EXPECT_TRUE(IsWindowVisible(dialog));
                         Press(dialog, IDCANCEL);
                     }),
              PZV_SELECTED::CANCELLED);
    EXPECT_EQ(answers.shown().size(), 2u);
}

TEST_F(SqlSelect, LosesATableWithAllThatNamesIt) {
    select.sql =
        "SELECT emp_name, d.dept_name, o.order_id FROM department d, employee e, sales_order o "
        "WHERE d.dept_id = e.dept_id AND e.emp_id = o.emp_id AND salary > 1 ORDER BY d.dept_name, order_date";
    EXPECT_EQ(during([&] {
                  check(0, -1);  // its title
                  KeyPress(VK_DELETE);
                  Picture(dialog, "sql_select_two");
              }),
              PZV_SELECTED::COLUMNS);
    EXPECT_EQ(select.sql,
              "SELECT e.emp_name, o.order_id\nFROM employee e\n  JOIN sales_order o ON e.emp_id = o.emp_id\n"
              "WHERE e.salary > 1\nORDER BY o.order_date");
}

// What can't be shown, and what nobody touched, stays as it was written.
TEST_F(SqlSelect, TellsWhatChanged) {
    const struct {
        const char* sql;
        const char* typed;
        PZV_SELECTED changed;
    } cases[] = {
        {"select  e.*  from employee e", nullptr, PZV_SELECTED::SAME},
        {"SELECT emp_id FROM employee -- all\nUNION SELECT 1", nullptr, PZV_SELECTED::SAME},
        {"SELECT emp_id FROM employee", "SELECT emp_id FROM employee WHERE emp_id > 3", PZV_SELECTED::TEXT},
        {"SELECT emp_id FROM employee", "SELECT emp_id, sex\nFROM employee", PZV_SELECTED::COLUMNS},
    };
    for (const auto& [sql, typed, changed] : cases) {
        select = {sql, {}};
        EXPECT_EQ(during([&, text = typed] {
                      if (!text) return;
                      turnTo(kSyntax);
                      SetFocus(GetDlgItem(dialog, kSyntax));
                      SendDlgItemMessage(dialog, kSyntax, EM_SETSEL, 0, -1);
                      for (const char& c : std::string_view(text))
                          c == '\n' ? KeyPress(VK_RETURN) : TypeText({&c, 1});
                  }),
                  changed)
            << sql;
        EXPECT_EQ(select.sql, typed ? typed : sql);
    }
}

TEST_F(SqlSelect, RefusesWhatTheDatabaseDoes) {
    select.sql = "SELECT nothing FROM employee";
    EXPECT_EQ(during([] {}), PZV_SELECTED::CANCELLED);
    ASSERT_EQ(boxes.shown().size(), 1u);
    EXPECT_NE(boxes.shown()[0].text.find("nothing"), std::string::npos);
}

}  // namespace
