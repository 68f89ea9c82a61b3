// The open object gets another data source, and new ones are built on a SELECT.
#include "painter/load/data_source.h"

#include "control/control.h"
#include "control/crosstab/dialog.h"
#include "database/database.h"
#include "dialogs/datasource/arguments.h"
#include "dialogs/datasource/calls.h"
#include "dialogs/datasource/described_columns.h"
#include "dialogs/datasource/modify_select.h"
#include "dialogs/datasource/select_tabs.h"
#include "dialogs/datasource/sql_select.h"
#include "dialogs/rows/governor_refusals.h"
#include "dialogs/rows/governor_settings.h"
#include "painter/editing/apply_select.h"
#include "painter/editing/edit.h"
#include "painter/load/crosstab.h"
#include "painter/load/new_object.h"
#include "painter/object/preferences.h"
#include "tests/objects.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/opened_object.h"
#include "tests/samples.h"
#include "win32/testing_dialogs.h"

namespace {

class DataSource : public testing::Test {
  protected:
    DataSource() {
        EXPECT_TRUE(kxvmDbConnect(transaction, {.database = SampleDatabase()}));
        opened.app.transaction = &transaction;
    }
    std::string value(zve::Section section, zve::PropertyId property) const {
        return std::string(opened.painter->object->source->object.first(section)->value(property));
    }

    KX_TRANSACTION transaction;
    OpenedObject opened;
    MessageBoxAnswers boxes;
};

// Nor does the layout change when the person only looks at it.
TEST_F(DataSource, StaysWhenNothingIsTouched) {
    int count = 0;
    for (const std::string& file : SampleFiles()) {
        SCOPED_TRACE(file);
        ASSERT_TRUE(pzvOpenFile(*opened.painter, file));
        if (opened.painter->object->table.dataSource != ZVE_DATASOURCE::SELECT) continue;
        EXPECT_FALSE(During([&] { return pzvEditDataSource(*opened.painter); },
                            [](HWND dialog) { Press(dialog, IDOK); }));
        EXPECT_FALSE(opened.painter->undoStack->CanUndo());
        ++count;
    }
    EXPECT_GT(count, 10);
    EXPECT_TRUE(boxes.shown().empty()) << boxes.shown()[0].text;
}

TEST_F(DataSource, GetsTheColumnsThatATableHasNowBehindAStar) {
    const auto run = [&](const char* sql) {
        ASSERT_TRUE(kxvmDbPrepare(transaction, sql) && kxvmDbExecute(transaction)) << transaction.errorText;
    };
    run("CREATE TABLE kx_person (id int PRIMARY KEY, tel int)");
    ASSERT_TRUE(pzvCreateNewObjectFromSQL(*opened.painter, "SELECT * FROM kx_person", PZV_NEWSTYLE::TABULAR));
    run("ALTER TABLE kx_person RENAME COLUMN tel TO phone");
    const auto confirm = [&] {
        return During([&] { return pzvEditDataSource(*opened.painter); },
                      [](HWND dialog) { Press(dialog, IDOK); });
    };
    EXPECT_TRUE(confirm());
    EXPECT_EQ(opened.painter->object->table.columns[1].dbName, "kx_person.phone");
    EXPECT_TRUE(opened.control("tel")) << "with all that a person made of it";
    EXPECT_FALSE(confirm());

    // Another column that came since is chosen in its place.
    run("ALTER TABLE kx_person ADD COLUMN mail text");
    ASSERT_TRUE(pzvApplySelect(*opened.painter, opened.window, "SELECT id, mail FROM kx_person", ""));
    EXPECT_FALSE(opened.control("tel")) << "it is still there, and was left out";
    run("DROP TABLE kx_person");
}

// It may come at the same end, but nobody renamed the former one.
TEST_F(DataSource, HeadsNoOtherColumnBehindAStarLikeOneThatIsGone) {
    const auto run = [&](const char* sql) {
        ASSERT_TRUE(kxvmDbPrepare(transaction, sql) && kxvmDbExecute(transaction)) << transaction.errorText;
    };
    run("CREATE TABLE kx_person (id int PRIMARY KEY, tel int)");
    ASSERT_TRUE(pzvCreateNewObjectFromSQL(*opened.painter, "SELECT * FROM kx_person", PZV_NEWSTYLE::TABULAR));
    run("ALTER TABLE kx_person DROP COLUMN tel");
    run("ALTER TABLE kx_person ADD COLUMN mail text");
    EXPECT_TRUE(
        During([&] { return pzvEditDataSource(*opened.painter); }, [](HWND dialog) { Press(dialog, IDOK); }));
    EXPECT_FALSE(opened.control("tel_t"));
    EXPECT_TRUE(opened.control("mail"));
    run("DROP TABLE kx_person");
}

class SelectText : public DataSource {
  protected:
    using enum modify_select::Id;

    SelectText() { EXPECT_TRUE(pzvOpenFile(painter, "samples/employee_list.srz")); }

    bool show(const std::function<void(HWND dialog)>& act) const {
        PZV_SELECTCHANGE change = pzvSelectChangeOf(painter);
        return During(
            [&] {
                return DialogBoxIndirectParam(zvResources(), *zvResources()->dialog(PZV_MODIFYSELECTID),
                                              opened.window, PZV_ModifySelectDlgProc,
                                              reinterpret_cast<LPARAM>(&change));
            },
            act);
    }
    static void pick(HWND dialog, int list, const char* name) {
        const HWND texts = GetDlgItem(dialog, list);
        const LRESULT row =
            SendMessage(texts, LB_FINDSTRING, static_cast<WPARAM>(-1), reinterpret_cast<LPARAM>(name));
        ASSERT_GE(row, 0) << name;
        SendMessage(texts, LB_SETCURSEL, static_cast<WPARAM>(row), 0);
        SendMessage(dialog, WM_COMMAND, MAKELONG(list, LBN_SELCHANGE), reinterpret_cast<LPARAM>(texts));
        EXPECT_EQ(SendMessage(texts, LB_GETCURSEL, 0, 0), LB_ERR) << "it can be picked again";
    }
    static void nameArgument(HWND dialog, const char* name) {
        During([&] { Press(dialog, kArguments); },
               [&](HWND arguments) {
                   zveSetItemString(GetDlgItem(arguments, arguments::kRows), 1, 1, name);
                   Press(arguments, IDOK);
               });
        PumpMessages();  // the dialog around gets the keys back
    }

    PZV_PAINTER& painter = *opened.painter;
};

TEST_F(SelectText, IsWrittenByAHostsPeople) {
    const std::string before = Written(painter);
    EXPECT_FALSE(show([](HWND dialog) {
        EXPECT_FALSE(IsWindowVisible(GetDlgItem(dialog, kArgumentList)));
        nameArgument(dialog, "least");
        Press(dialog, IDCANCEL);
    }));
    EXPECT_EQ(Written(painter), before);
    ASSERT_TRUE(boxes.shown().empty());

    EXPECT_TRUE(show([&](HWND dialog) {
        SetDlgItemText(dialog, kText, "");
        TypeText("SELECT emp_id, salary");
        Press(dialog, kPlus);
        pick(dialog, kFunctions, "abs");
        TypeText("emp_id");
        KeyPress(VK_END);
        TypeText(" AS more FROM employee WHERE salary > :least");
        Press(dialog, IDOK);
        ASSERT_EQ(boxes.shown().size(), 1u);
        EXPECT_EQ(boxes.shown()[0].text, LoadString(zvResources(), 3617));
        EXPECT_EQ(GetFocus(), GetDlgItem(dialog, kText));
        nameArgument(dialog, "least");
        EXPECT_TRUE(IsWindowVisible(GetDlgItem(dialog, kArgumentLabel)));
        KeyPress(VK_END);
        TypeText(" OR emp_id <");
        pick(dialog, kArgumentList, ":least");
        Picture(dialog, "modify_select");
        Press(dialog, kVerify);
        EXPECT_EQ(boxes.shown().back().text, "SELECT change OK");
        EXPECT_EQ(Written(painter), before) << "nothing changes before OK";
        Press(dialog, IDOK);
    }));
    EXPECT_EQ(
        painter.object->table.retrieve,
        "SELECT emp_id, salary + abs(emp_id) AS more FROM employee WHERE salary > :least OR emp_id <:least");
    ASSERT_EQ(painter.object->table.arguments.entries.size(), 1u);
    EXPECT_EQ(painter.object->table.columns.back().dbName, "more");
    EXPECT_FALSE(opened.control("emp_name"));
    painter.undoStack->Undo();
    EXPECT_EQ(Written(painter), before);
}

TEST_F(SelectText, StaysOpenWithWhatTheDatabaseRefuses) {
    const std::string before = Written(painter);
    EXPECT_FALSE(show([&](HWND dialog) {
        SetDlgItemText(dialog, kText, "SELECT nothing FROM employee");
        for (const int button : {int{kVerify}, IDOK}) {
            Press(dialog, button);
            EXPECT_NE(boxes.shown().back().text.find("Database error"), std::string::npos);
        }
        EXPECT_EQ(boxes.shown().size(), 2u);
        EXPECT_TRUE(IsWindowVisible(dialog));
    }));
    EXPECT_EQ(Written(painter), before);
}

TEST_F(SelectText, OfACrosstabLeadsToItsDefinition) {
    ASSERT_TRUE(pzvOpenFile(painter, "samples/sales_crosstab.srz"));
    const std::string before = Written(painter);
    EXPECT_TRUE(show([](HWND dialog) { Press(dialog, IDOK); }));
    EXPECT_EQ(Written(painter), before);
    std::string select = painter.object->table.retrieve;
    select.insert(select.find(" FROM"), ", 1 AS more");
    EXPECT_TRUE(show([&](HWND dialog) {
        SetDlgItemText(dialog, kText, select);
        for (const int answer : {IDCANCEL, IDOK}) {
            ASSERT_TRUE(IsWindowVisible(dialog));
            During([&] { Press(dialog, IDOK); },
                   [&](HWND definition) {
                       EXPECT_EQ(GetWindowText(definition), "Crosstab Definition");
                       Press(definition, answer);
                   });
        }
    }));
    EXPECT_EQ(value(zve::Section::TABLE, "retrieve"), select);
}

// All that refers to a kept column still does, and one step takes it back.
TEST_F(DataSource, TakesAllReferencesAlong) {
    PZV_PAINTER& painter = *opened.painter;
    const std::string place = " x=\"2\" y=\"0\" width=\"40\" height=\"15\"";
    const auto column = [](const std::string& type, const std::string& name, const std::string& more) {
        return "column=(type=" + type + " updatewhereclause=yes name=" + name + " dbname=\"employee." + name +
               "\" " + more + ")";
    };
    ASSERT_TRUE(pzvOpenSource(
        painter, "release 9;zevoform(units=1 )header(height=20 )detail(height=60 )table(" +
                     column("long", "emp_id", "") +
                     column("char(1)", "sex", "values=\"Female\tF/Male\tM/\" ") +
                     column("char(50)", "emp_name", "validation=\"len(#3) > 2\" ") +
                     column("decimal(2)", "salary", "initial=\"7\" ") +
                     "retrieve=\"SELECT employee.emp_id, employee.sex, employee.emp_name, employee.salary "
                     "FROM employee\" "
                     "filter=\"#4 > 1\" sort=\"emp_name D #4 A \" )"
                     "group(level=1 header.height=0 trailer.height=0 by=(\"#3\" ) )"
                     "column(band=detail name=salary id=4 edit.limit=0" +
                     place + " )compute(band=detail name=c expression=\"#4 + salary\"" + place +
                     " )report(band=detail name=r dataobject=\"department_staff\" nest_arguments=((\"#1\"))" +
                     place + " )data(1,\"F\",\"Ann\",5,) "))
        << zveLastError().text;
    const std::string before = Written(painter);
    const std::string select =
        "SELECT employee.salary, employee.emp_name, employee.hire_date, employee.emp_id FROM employee";
    ASSERT_TRUE(pzvApplySelect(painter, opened.window, select, {}));
    EXPECT_TRUE(boxes.shown().empty()) << boxes.shown()[0].text;
    const std::string after = Written(painter);
    for (const char* expected :
         {"validation=\"len(#2) > 2\"", "initial=\"7\"", "filter=\"#1 > 1\"", "emp_name D #1 A", "by=(\"#2\"",
          "expression=\"#1 + salary\"", "nest_arguments=((\"#4\"", "\"Ann\""})
        EXPECT_NE(after.find(expected), std::string::npos) << expected << '\n' << after;
    EXPECT_EQ(after.find("\"F\""), std::string::npos);
    painter.undoStack->Undo();
    EXPECT_EQ(Written(painter), before);
}

// Its definition loses only what the new SELECT can't give.
TEST_F(DataSource, OfACrosstabChangesWithItsDefinition) {
    PZV_PAINTER& painter = *opened.painter;
    ASSERT_TRUE(pzvOpenFile(painter, "samples/sales_crosstab.srz"));
    const std::string before = Written(painter);
    std::string select = value(zve::Section::TABLE, "retrieve");
    select.insert(select.find("SELECT") + 6, " count(*) AS n,");
    select.replace(select.find("AS amount"), 9, "AS money");
    select.insert(select.find(" FROM"), ", 1 AS more");
    const PZV_SQLSELECT other{select, {}, "How many?"};
    const auto edit = [&] { return pzvCrosstabDialog(painter, opened.window, other); };
    EXPECT_FALSE(During(edit, [](HWND dialog) { Press(dialog, IDCANCEL); }));
    EXPECT_EQ(Written(painter), before);
    const std::string columns = value(zve::Section::CROSSTAB, "columns");
    const std::string values = value(zve::Section::CROSSTAB, "values");
    EXPECT_TRUE(During(edit, [](HWND dialog) { Press(dialog, IDOK); }));
    EXPECT_EQ(value(zve::Section::TABLE, "retrieve"), select);
    EXPECT_EQ(value(zve::Section::TABLE, "language"), "How many?");
    EXPECT_EQ(value(zve::Section::CROSSTAB, "columns"), columns);
    EXPECT_EQ(value(zve::Section::CROSSTAB, "values"), values);
    EXPECT_NE(value(zve::Section::CROSSTAB, "sourcenames").find("more"), std::string::npos);
}

TEST_F(DataSource, OfACrosstabTellsWhyItCannotBeRead) {
    PZV_PAINTER& painter = *opened.painter;
    ASSERT_TRUE(pzvOpenFile(painter, "samples/sales_crosstab.srz"));
    pzvEditDesign(painter, PZVSTEP_CHANGE, [](zve::Object& object) {
        object.need(zve::Section::TABLE).set("retrieve", "KXSELECT( VERSION(400) TABLE(NAME=product) )");
    });
    EXPECT_FALSE(pzvCrosstabDialog(painter));
    EXPECT_FALSE(pzvCrosstabDialog(painter, opened.window, {"SELECT nothing FROM product", {}}));
    ASSERT_EQ(boxes.shown().size(), 2u);
    for (std::size_t i = 0; const char* reason : {"written as KXSELECT", "nothing"}) {
        const std::string& text = boxes.shown()[i++].text;
        EXPECT_TRUE(text.starts_with("Cannot recreate the base environment.")) << text;
        EXPECT_NE(text.find(reason), std::string::npos) << text;
    }
}

TEST_F(DataSource, OfACrosstabChangesOnlyWithWhatThePersonSays) {
    PZV_PAINTER& painter = *opened.painter;
    ASSERT_TRUE(pzvOpenFile(painter, "samples/sales_crosstab.srz"));
    const auto accept = [&](bool isDynamic) {
        EXPECT_TRUE(During([&] { return pzvCrosstabDialog(painter); },
                           [&](HWND dialog) {
                               CheckDlgButton(dialog, control::crosstab_dialog::kDynamic, isDynamic);
                               Press(dialog, IDOK);
                           }));
    };
    accept(true);
    EXPECT_FALSE(painter.undoStack->CanUndo());
    accept(false);
    EXPECT_TRUE(painter.undoStack->CanUndo());
    pzvEditControls(painter, PZVSTEP_CHANGE, {opened.control("country")},
                    [](PZV_SAVEDCONTROL& control) { control.set("color", "255"); });
    const std::string fixed = Written(painter);
    accept(false);
    EXPECT_EQ(Written(painter), fixed);
}

// Whoever has only half of the rows doesn't know all columns.
TEST_F(DataSource, OfACrosstabWithFixedColumnsHasToGiveAllRows) {
    PZV_PAINTER& painter = *opened.painter;
    ASSERT_TRUE(pzvOpenFile(painter, "samples/sales_crosstab.srz"));
    const std::string before = Written(painter);
    std::string select = value(zve::Section::TABLE, "retrieve");
    select.insert(select.find(" AS amount"),
                  " + abs(CASE WHEN sales_order.order_id = (SELECT max(order_id) FROM sales_order) "
                  "THEN -9223372036854775807 - 1 ELSE 0 END)");
    const MessageBoxAnswers boxes;
    EXPECT_FALSE(During(
        [&] {
            return pzvCrosstabDialog(painter, opened.window, PZV_SQLSELECT{select, {}, ""});
        },
        [](HWND dialog) {
            CheckDlgButton(dialog, control::crosstab_dialog::kDynamic, false);
            Press(dialog, IDOK);
        }));
    EXPECT_EQ(Written(painter), before);
    ASSERT_EQ(boxes.shown().size(), 1u);
    EXPECT_NE(boxes.shown()[0].text.find("integer overflow"), std::string::npos) << boxes.shown()[0].text;
}

TEST_F(DataSource, IsGovernedByWhatTheDialogSays) {
    using governor_settings::kGrid;
    opened.app.companionTool = true;
    kxsysProfileSetString(&opened.app, PZV_PREFERENCES, "report_governor_time_limit", "00:00:30");
    EXPECT_TRUE(During([&] { return pzvReportGovernorDlg(nullptr, &opened.app); },
                       [&](HWND dialog) {
                           Picture(dialog, "governor");
                           const HWND grid = GetDlgItem(dialog, kGrid);
                           for (const int limit : {3, 5}) {
                               zveSetCurrentCell(grid, 1, limit);
                               SetFocus(grid);
                               KeyPress(VK_SPACE);
                           }
                           zveSetCurrentCell(grid, 1, 2);
                           SendMessage(reinterpret_cast<HWND>(zveSendMessage(grid, ZVEM_EDITOR, 0, 0)),
                                       EM_SETSEL, 0, -1);
                           TypeText("7");
                           KeyPress(VK_RETURN);
                           PumpMessages();
                           EXPECT_FALSE(IsWindowVisible(dialog)) << "Enter confirms";
                       }));
    const PZV_GOVERNOR values = pzvReportGovernorValues(&opened.app);
    EXPECT_EQ(values.tables, 0);
    EXPECT_EQ(values.tablesCount, 7);
    EXPECT_EQ(values.rows, 1);
    EXPECT_EQ(values.rowsLimit, 1000) << "offered to whoever switches it on";
    EXPECT_EQ(values.time, 1);
    EXPECT_EQ(values.timeLimit, (zve::Time{.second = 30})) << "nobody's limit is replaced";
    for (const char* key : {"report_governor_rows", "report_governor_time"})
        kxsysProfileSetString(&opened.app, PZV_PREFERENCES, key, "0");
}

TEST_F(DataSource, AsksForArgumentsThatExpressionsCanName) {
    using enum arguments::Id;
    PZV_ARGLIST arguments{{{"ids", 2}, {"since", 7}}};
    EXPECT_TRUE(During([&] { return pzvArgListDialog(nullptr, arguments); },
                       [&](HWND dialog) {
                           const HWND rows = GetDlgItem(dialog, kRows);
                           Press(dialog, kAdd);
                           TypeText("IDS");
                           KeyPress(VK_TAB);
                           Press(dialog, IDOK);
                           ASSERT_EQ(boxes.shown().size(), 1u) << "that name is taken";
                           zveSetItemString(rows, 3, 1, "1st");
                           Press(dialog, IDOK);
                           ASSERT_EQ(boxes.shown().size(), 2u);
                           for (const auto& [key, count] : {std::pair(VK_INSERT, 4), {VK_DELETE, 3}}) {
                               KeyPress(key, MK_CONTROL);
                               PumpMessages();
                               EXPECT_EQ(zveSendMessage(rows, ZVEM_ROW_COUNT, 0, 0), count);
                           }
                           zveSetItemString(rows, 3, 1, "least");
                           zveSetItemString(rows, 2, 1, "");
                           Press(dialog, IDOK);
                       }));
    ASSERT_EQ(boxes.shown().size(), 2u);
    EXPECT_EQ(boxes.shown()[1].text, "Argument 3 has an invalid name.");
    EXPECT_EQ(arguments, (PZV_ARGLIST{{{"ids", 2}, {"least", 1}}}));
}

TEST(GovernedSelect, KnowsWhatAStatementAsksFor) {
    const struct {
        const char* sql;
        PZV_SELECTTRAITS traits;
    } cases[] = {
        {"SELECT 1", {}},
        {"SELECT extract(year FROM d), count(DISTINCT x) FROM a", {1}},
        {"select distinct x from a, b c, d where x is distinct from y", {3, false, false, true}},
        {"SELECT * FROM a LEFT OUTER JOIN b ON left(a.x, 1) = b.x CROSS JOIN c", {3, true, true}},
        {"SELECT * FROM (a JOIN b ON a.x = b.x), (SELECT * FROM c, d, e, f) g", {4}},
        {"SELECT * FROM a WHERE x IN (SELECT y FROM b, c) UNION SELECT * FROM d", {2}},
    };
    for (const auto& [sql, traits] : cases) {
        const PZV_SELECTTRAITS found = pzvTraitsOfSelect(sql);
        EXPECT_EQ(found, traits) << sql << ": " << found.tables;
    }
}

// A person who hears that all is fine keeps the text.
TEST_F(DataSource, IsRefusedBeforeTheDialogEnds) {
    using sql_select::kVerify;
    constexpr int kText = sql_select::kGrids + select_tabs::kSyntax;
    ASSERT_TRUE(pzvOpenFile(*opened.painter, "samples/employee_list.srz"));
    const std::string before = Written(*opened.painter);
    const auto refuse = [&](HWND dialog) {
        const auto write = [&](const std::string& select) {
            SetDlgItemText(dialog, kText, select);
            SendMessage(dialog, WM_COMMAND, MAKEWPARAM(kText, EN_CHANGE), 0);
        };
        write("SELECT emp_id, CAST(emp_name AS BLOB) AS photo FROM employee");
        for (const int button : {int{kVerify}, int{IDOK}}) {
            Press(dialog, button);
            ASSERT_TRUE(IsWindow(dialog));
            EXPECT_EQ(boxes.shown().back().text, "SELECT column has unsupported data type.\r\n\r\nphoto");
        }
        EXPECT_EQ(boxes.shown().size(), 2u);
        write(opened.painter->object->table.retrieve);
        Press(dialog, IDCANCEL);
    };
    EXPECT_FALSE(During([&] { return pzvEditDataSource(*opened.painter); }, refuse));
    EXPECT_EQ(Written(*opened.painter), before);
}

TEST_F(DataSource, IsWhatTheGovernorAllows) {
    opened.app.companionTool = true;
    const auto allows = [&](const char* key, const char* value, const std::string& sql) {
        kxsysProfileSetString(&opened.app, PZV_PREFERENCES, key, value);
        const bool isAllowed = pzvGovernorAllows(&opened.app, nullptr, transaction, sql);
        kxsysProfileSetString(&opened.app, PZV_PREFERENCES, key, "0");
        return isAllowed;
    };
    const std::string all = "SELECT * FROM employee, department";
    const std::string joined = all + " WHERE employee.dept_id = department.dept_id";
    EXPECT_TRUE(allows("report_governor_cross", "2", joined));
    EXPECT_FALSE(allows("report_governor_cross", "2", all));
    kxsysProfileSetString(&opened.app, PZV_PREFERENCES, "report_governor_tablescount", "1");
    EXPECT_FALSE(allows("report_governor_tables", "1", joined));
    EXPECT_EQ(boxes.shown().size(), 2u);
    const MessageBoxAnswers answers({IDYES, IDNO});
    EXPECT_TRUE(allows("report_governor_distinct", "1", "SELECT DISTINCT sex FROM employee"));
    EXPECT_FALSE(allows("report_governor_distinct", "1", "SELECT DISTINCT sex FROM employee"));
    opened.app.companionTool = false;
    EXPECT_TRUE(allows("report_governor_cross", "2", all)) << "only the reporting tool has limits";
}

// Where the database can't tell what a procedure gives, its columns are those that the person describes.
class ProcedureSource : public DataSource {
  protected:
    using enum described_columns::Id;

    ProcedureSource() { create({.columns = {{"name", 1, 40, 0}, {"pay", 10, 0, 2}}}); }
    void create(PZV_WIZARDREQUEST request) {
        request.dataSource = "1 execute dbo.staff;1 @dept = :dept";
        request.arguments = {{{"dept", 1}}};
        ASSERT_TRUE(pzvGenerateNewObject(&opened.app, opened.window, request));
        ASSERT_TRUE(pzvInstallNewObject(painter, request));
    }
    std::string columnNames() const {
        std::string names;
        for (const PZV_TABLECOLUMN& column : painter.object->table.columns) names += column.name + ' ';
        return names;
    }
    static void type(HWND rows, long row, const std::vector<std::string>& cells) {
        for (int column = 1; const std::string& cell : cells)
            zveSetItemString(rows, row, column++, cell.c_str());
    }

    PZV_PAINTER& painter = *opened.painter;
};

TEST_F(ProcedureSource, ChangesItsCallAndTheColumnsThatAnotherOneBrings) {
    const PZV_TABLEDEF& table = painter.object->table;
    EXPECT_EQ(table.dataSource, ZVE_DATASOURCE::PROCEDURE);
    EXPECT_EQ(Written(painter).find("unbound"), std::string::npos);
    const auto edit = [&] { return pzvEditDataSource(painter); };
    EXPECT_FALSE(During(edit, [](HWND dialog) { Press(dialog, IDOK); }));
    const std::string before = Written(painter);
    const auto call = [&](HWND dialog, const char* text, const std::function<void(HWND)>& describe) {
        SetDlgItemText(dialog, calls::kText, text);
        SetDlgItemText(dialog, calls::kResult, "");
        Then(dialog, IDOK, kRows, describe);
    };
    EXPECT_FALSE(During(edit, [&](HWND dialog) {
        SetDlgItemText(dialog, calls::kText, "execute dbo.staff;1 @dept = :other");
        Press(dialog, IDOK);
        EXPECT_EQ(boxes.shown().size(), 1u) << "nobody defined that argument";
        call(dialog, "execute dbo.all staff;1 ", [](HWND described) { Press(described, IDCANCEL); });
    }));
    EXPECT_EQ(Written(painter), before);
    EXPECT_TRUE(During(edit, [&](HWND dialog) {
        call(dialog, "execute dbo.all staff;1 ", [](HWND described) {
            Press(described, kAdd);
            type(GetDlgItem(described, kRows), 3, {"since", "date"});
            Press(described, kAdd);  // nothing is typed there
            Press(described, IDOK);
        });
    }));
    EXPECT_EQ(table.retrieve, "1 execute dbo.all staff;1 ");
    EXPECT_EQ(columnNames(), "name pay since ");
    painter.undoStack->Undo();
    EXPECT_EQ(Written(painter), before);
}

TEST_F(ProcedureSource, KeepsWhatAPersonMadeOfTheColumnsThatStay) {
    pzvEditDesign(painter, PZVSTEP_CHANGE, [](zve::Object& object) {
        zve::Element& table = object.need(zve::Section::TABLE);
        table.set("update", "staff");
        table.children[0].set("key", "yes");
        table.children[1].set("initial", "7");
    });
    const std::string before = Written(painter);
    const auto describe = [&] { return pzvResultSetDialog(painter); };
    EXPECT_FALSE(During(describe, [&](HWND dialog) {
        EXPECT_FALSE(IsWindowVisible(GetDlgItem(dialog, calls::kText)));
        Press(dialog, kMore);
        Picture(dialog, "result_set");
        EXPECT_TRUE(IsWindowVisible(GetDlgItem(dialog, calls::kText)));
        type(GetDlgItem(dialog, kRows), 1, {"pay"});
        Press(dialog, IDOK);
        EXPECT_EQ(boxes.shown().size(), 1u) << "two columns of one name";
        Press(dialog, IDCANCEL);
    }));
    EXPECT_EQ(Written(painter), before);
    EXPECT_TRUE(During(describe, [&](HWND dialog) {
        Press(dialog, kDelete);
        Press(dialog, kInsert);
        type(GetDlgItem(dialog, kRows), 1, {"title", "string"});
        type(GetDlgItem(dialog, kRows), 2, {"salary", "real"});
        Press(dialog, IDOK);
    }));
    ASSERT_EQ(boxes.shown().size(), 2u);
    EXPECT_EQ(boxes.shown()[1].text, "Result set change has forced update specification change. ");
    const PZV_TABLEDEF& table = painter.object->table;
    EXPECT_EQ(columnNames(), "title pay ");
    EXPECT_EQ(table.columns[1].dbName, "salary");
    EXPECT_EQ(table.columns[1].initial, "7");
    EXPECT_EQ(table.updateTable, "");
    EXPECT_TRUE(opened.control("title") && opened.control("pay") && !opened.control("name"));
    painter.undoStack->Undo();
    EXPECT_EQ(Written(painter), before);
}

TEST_F(ProcedureSource, LetsNobodyTypeWhatCannotBeSaved) {
    pzvEditDesign(painter, PZVSTEP_CHANGE, [](zve::Object& object) {
        zve::Element& table = object.need(zve::Section::TABLE);
        table.set("update", "staff");
        table.children[0].set("key", "yes");
        table.children[1].set("update", "yes");
    });
    EXPECT_TRUE(During([&] { return pzvResultSetDialog(painter); },
                       [](HWND dialog) {
                           Press(dialog, kAdd);
                           type(GetDlgItem(dialog, kRows), 3, {"since", "date"});
                           Press(dialog, IDOK);
                       }));
    ASSERT_TRUE(opened.control("since"));
    EXPECT_EQ(opened.control("since")->number("tabsequence"), 0);
    EXPECT_GT(opened.control("pay")->number("tabsequence"), 0);
}

TEST_F(ProcedureSource, AddsNoColumnToAnObjectWithoutAny) {
    ASSERT_TRUE(pzvOpenSource(painter, "release 9;zevoform()detail(height=90 )table(unbound=\"yes\")"));
    EXPECT_TRUE(
        During([&] { return pzvResultSetDialog(painter); }, [](HWND dialog) { Press(dialog, IDOK); }));
    EXPECT_EQ(columnNames(), "");
    EXPECT_TRUE(During([&] { return pzvResultSetDialog(painter); },
                       [](HWND dialog) {
                           Press(dialog, kAdd);
                           type(GetDlgItem(dialog, kRows), 1, {"pieces"});
                           Press(dialog, IDOK);
                       }));
    EXPECT_EQ(columnNames(), "pieces ");
}

TEST_F(ProcedureSource, OfAHostIsDescribedByTheTypesOfItsDatabase) {
    enum Column { kType = 2, kLength = 4, kHasLength = 6 };
    const PZV_RESULTSETDESC before{{{.name = "Full name", .typeName = "VarChar", .length = 40},
                                    {.name = "pay", .type = KXDB_DECIMAL, .length = 9, .decimals = 2},
                                    {.name = "place", .typeName = "geometry", .length = 3}},
                                   "1 execute staff @dept = :dept",
                                   {{{"dept", 1}}}};
    PZV_RESULTSETDESC description = before;
    const auto edit = [&](const std::function<void(HWND)>& act) {
        return During(
            [&] { return pzvModifyResultSet(opened.window, *opened.app.transaction, "Staff", description); },
            act);
    };
    const auto choose = [](HWND grid, long row, const char* type) {
        SetFocus(grid);
        zveSetCurrentCell(grid, row, kType);
        zveSetEditText(grid, type);
        zveSendMessage(grid, ZVEM_ACCEPT_EDIT, 0, 0);
    };
    EXPECT_TRUE(edit([](HWND dialog) { Press(dialog, IDOK); }));
    EXPECT_EQ(description.call, before.call);
    EXPECT_EQ(description.columns, (std::vector<PZV_RESULTSETDESC::Column>{
                                       {.name = "Full name", .typeName = "varchar", .length = 40},
                                       {.name = "pay", .typeName = "decimal", .length = 9, .decimals = 2},
                                       before.columns[2]}));
    EXPECT_TRUE(edit([&](HWND dialog) {
        const HWND grid = GetDlgItem(dialog, kRows);
        choose(grid, 1, "date");
        std::string hasLength;
        zveGetItemString(grid, 1, kHasLength, &hasLength);
        EXPECT_EQ(hasLength, "-1") << "the cell goes at once";
        Press(dialog, kAdd);
        type(grid, 4, {"pay"});
        Press(dialog, kMore);
        PumpMessages();
        Picture(dialog, "host_result_set");
        Press(dialog, IDOK);
        type(grid, 4, {"since"});
        Press(dialog, IDOK);
    }));
    ASSERT_EQ(boxes.shown().size(), 1u);
    EXPECT_EQ(boxes.shown()[0].caption, "Staff");
    ASSERT_EQ(description.columns.size(), 4u);
    EXPECT_EQ(description.columns[0], (PZV_RESULTSETDESC::Column{.name = "Full name", .typeName = "date"}));
    EXPECT_EQ(description.columns[3],
              (PZV_RESULTSETDESC::Column{.name = "since", .typeName = "varchar", .length = 10}));
    description = {};
    EXPECT_FALSE(edit([](HWND dialog) {
        EXPECT_EQ(GetWindowText(dialog), "Result Set Description");
        Press(dialog, IDOK);
    }));
    EXPECT_EQ(boxes.shown().size(), 2u) << "the column has no name yet";
    EXPECT_TRUE(description.columns.empty());
}

TEST_F(ProcedureSource, CanBeThatOfAGraph) {
    create({.kind = PZV_NEWSTYLE::GRAPH, .columns = {{"country", 1, 40, 0}, {"quantity", 12, 0, 0}}});
    EXPECT_TRUE(painter.object->graphOnly);
    EXPECT_EQ(painter.object->table.dataSource, ZVE_DATASOURCE::PROCEDURE);
    EXPECT_TRUE(During([&] { return pzvResultSetDialog(painter); },
                       [](HWND dialog) {
                           type(GetDlgItem(dialog, kRows), 2, {"pieces"});
                           Press(dialog, kAdd);
                           type(GetDlgItem(dialog, kRows), 3, {"status"});
                           Press(dialog, IDOK);
                       }));
    EXPECT_EQ(columnNames(), "country quantity status ");
    EXPECT_EQ(painter.controls.size(), 1u) << "a graph shows no columns by themselves";
}

TEST_F(ProcedureSource, CanBeThatOfACrosstab) {
    const auto define = [](HWND dialog) {
        const std::pair<int, int> drags[] = {{1, control::crosstab_dialog::kColumns},
                                             {2, control::crosstab_dialog::kRows},
                                             {3, control::crosstab_dialog::kValues}};
        for (const auto& [row, list] : drags) DragRow(dialog, control::crosstab_dialog::kSource, row, list);
        Press(dialog, IDOK);
    };
    During(
        [&] {
            create({.kind = PZV_NEWSTYLE::CROSSTAB,
                    .columns = {{"country", 1, 40, 0}, {"status", 1, 1, 0}, {"quantity", 12, 0, 0}}});
            return true;
        },
        define);
    ASSERT_EQ(painter.style(), PZV_STYLE::CROSSTAB);
    const std::size_t controls = painter.controls.size();
    EXPECT_TRUE(During([&] { return pzvCrosstabDialog(painter); }, [](HWND dialog) { Press(dialog, IDOK); }));
    EXPECT_TRUE(boxes.shown().empty()) << boxes.shown()[0].text;
    EXPECT_EQ(painter.controls.size(), controls);
    // Another procedure brings one column more.
    EXPECT_TRUE(During([&] { return pzvEditDataSource(painter); },
                       [&](HWND dialog) {
                           SetDlgItemText(dialog, calls::kText, "execute sales;1 ");
                           const auto describe = [&](HWND described) {
                               Press(described, kInsert);
                               type(GetDlgItem(described, kRows), 1, {"city", "string"});
                               Then(described, IDOK, control::crosstab_dialog::kSource,
                                    [](HWND defined) { Press(defined, IDOK); });
                           };
                           Then(dialog, IDOK, kRows, describe);
                       }));
    EXPECT_EQ(painter.object->table.retrieve, "1 execute sales;1 ");
    EXPECT_EQ(value(zve::Section::CROSSTAB, "columns"), "country");
    EXPECT_NE(value(zve::Section::CROSSTAB, "sourcenames").find("city"), std::string::npos);
}

}  // namespace
