#include <algorithm>
#include <chrono>
#include <filesystem>

#include "control/all_rows.h"
#include "control/kept_reports.h"
#include "control/window/control_window.h"
#include "long_work.h"
#include "running.h"
#include "runtime/library/library.h"
#include "tests/content.h"
#include "tests/temporary_folder.h"
#include "win32/testing_dialogs.h"

namespace {

std::string InSql(KX_TRANSACTION& db, const std::string& sql) {
    KX_DBROW row;
    EXPECT_TRUE(kxvmDbPrepare(db, sql) && kxvmDbExecute(db) && kxvmDbFetch(db, row)) << db.errorText;
    kxvmDbRollback(db);
    if (const auto* number = std::get_if<double>(&row.at(0))) return zve::plainText(*number);
    if (const auto* number = std::get_if<std::int64_t>(&row.at(0))) return std::to_string(*number);
    return std::get<std::string>(row.at(0));
}

TEST(Retrieval, BringsEachRowWithOneNotificationInTheObjectsOrder) {
    const Running running("employee_list");
    std::vector<int> codes;
    Running::heard = [&](int code) { codes.push_back(code); };
    const long count = running.retrieve();
    EXPECT_EQ(std::to_string(count), InSql(*running.db, "SELECT count(*) FROM employee"));
    EXPECT_EQ(std::ranges::count(codes, ZVEN_RETRIEVE_ROW), count);
    EXPECT_EQ(codes.front(), ZVEN_RETRIEVE_START);
    EXPECT_EQ(codes.back(), ZVEN_RETRIEVE_END);
    EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 1);
}

TEST(Retrieval, TotalsOfAllAndOfGroupsAreThoseOfSql) {
    const Running running("salaries_by_department");
    ASSERT_GT(running.retrieve({3000.0}), 0);
    const auto evaluated = [&](const std::string& expression, long row) {
        return zveDescribe(running.control, "evaluate('" + expression + "'," + std::to_string(row) + ")");
    };
    const std::string where =
        " FROM employee, department WHERE employee.dept_id = department.dept_id AND salary >= 3000";
    const auto number = [](const std::string& text) { return std::stod(text); };
    EXPECT_DOUBLE_EQ(number(evaluated("sum(salary for all)", 1)),
                     number(InSql(*running.db, "SELECT sum(salary)" + where)));
    for (long row = 1; row <= running.send(ZVEM_ROW_COUNT); ++row)
        EXPECT_DOUBLE_EQ(number(evaluated("sum(salary for group 1)", row)),
                         number(InSql(*running.db, "SELECT sum(salary)" + where + " AND dept_name = '" +
                                                       running.text(row, 1) + "'")));
}

// A decimal that isn't compared with a column.
TEST(Retrieval, ComparesNumbersAsNumbers) {
    const Running running(
        "release 9;\r\nzevoform()\r\ndetail(height=20)\r\ntable(column=(type=long name=a) "
        "retrieve=\"SELECT 1 WHERE 2.5 * 2 > :least\" arguments=((\"least\", number)))\r\n");
    EXPECT_EQ(running.retrieve({zve::Decimal{45, 1}}), 1);
}

TEST(Retrieval, TellsWhetherAStatementUsesItsArguments) {
    const Running running("employee_list");
    PZV_ARGLIST arguments;
    arguments.entries = {{"least", 1}, {"names", 4}};
    struct {
        const char* text;
        int index;
        const char* sql;
    } const cases[] = {
        {"SELECT a FROM t WHERE b > :least AND c IN (:NAMES)", ZVE_ALL_ARGUMENTS_USED,
         "SELECT a FROM t WHERE b > ? AND c IN (?)"},
        {"SELECT ':least', b::text, c[1:2] -- :least\n FROM t WHERE d = :names", 0,
         "SELECT ':least', b::text, c[1:2] -- :least\n FROM t WHERE d = ?"},
        {"SELECT a FROM t WHERE b > :most", ZVE_UNDEFINED_ARGUMENT, ""},
        {"1 execute shop.raise_pay;1 a = :least, b = 'x, y', c = :names", ZVE_ALL_ARGUMENTS_USED,
         "CALL shop.raise_pay(?, ?, ?)"},
        {"execute raise_pay :most", ZVE_UNDEFINED_ARGUMENT, ""},
    };
    for (const auto& each : cases) {
        int index = 7;
        EXPECT_EQ(zveSelectToSQL(*running.db, each.text, arguments, index), each.sql);
        EXPECT_EQ(index, each.index) << each.text;
    }
}

TEST(Retrieval, FillsNestedReportsRowByRow) {
    const Running running("department_staff");
    const long departments = running.retrieve();
    EXPECT_EQ(std::to_string(departments), InSql(*running.db, "SELECT count(*) FROM department"));
    EXPECT_EQ(std::to_string(running.send(ZVEM_NESTED_COUNT)),
              InSql(*running.db, "SELECT count(*) FROM employee"));
}

// Others may bear its name in the libraries of whoever shows it.
TEST(Retrieval, ShowsTheReportsThatStandBesideAReport) {
    const TemporaryFolder folder;
    const std::vector<std::string> libraries{folder / "own.kxl", folder / "theirs.kxl"};
    const auto showing = [](const std::string& sql, const std::string& name) {
        const std::string report = "report(band=detail name=inner x=\"0\" y=\"0\" width=\"90\" height=\"20\"";
        return "release 9; zevoform(units=1) detail(height=20) table(column=(type=long name=id) retrieve=\"" +
               sql + "\") " + (name.empty() ? name : report + " dataobject=" + name + ")");
    };
    const auto save = [&](std::size_t library, const char* name, const std::string& source) {
        ASSERT_TRUE(kxvmLibObjectSave(*kxvmLibCreate(libraries[library]), name, {source, {}, {}, {}}));
    };
    save(0, "list", showing("SELECT 1", ""));
    save(1, "staff", showing("SELECT 1", "list"));
    save(1, "list", showing("SELECT 1 UNION SELECT 2 UNION SELECT 3", ""));
    const Running around("price_list");
    ZVE_OBJECT* object = zveCompile(showing("SELECT 1", "staff"));
    zveSetLibraryList(object, libraries);
    const HWND control =
        zveCreateWindow("kxzv90", "", WS_CHILD, 0, 0, 9, 9, around.parent(), 1, nullptr, object);
    zveSetTransObject(control, around.db.get());
    EXPECT_EQ(zveSendMessage(control, ZVEM_RETRIEVE, 1, 0), 1) << zveLastMessage(control);
    EXPECT_EQ(zveSendMessage(control, ZVEM_NESTED_COUNT, 0, 0), 1 + 3);
}

TEST(Retrieval, NamesTheReportWhoseRowsDontCome) {
    const TemporaryFolder folder;
    const Running running("department_staff");
    ASSERT_TRUE(kxvmDbConnect(*running.db, {.database = folder / "a.db", .create = true}));
    for (const char* const sql : {"CREATE TABLE department (dept_id, dept_name, location)",
                                  "INSERT INTO department VALUES (1, 'Sales', 'Bonn')"})
        ASSERT_TRUE(kxvmDbPrepare(*running.db, sql) && kxvmDbExecute(*running.db));
    const std::string why = "Not all rows of the report staff_list came: no such table: employee";
    EXPECT_EQ(running.retrieve(), -1);
    EXPECT_EQ(zveLastMessage(running.control), why);
    EXPECT_FALSE(zveFetchAll(running.control));
    EXPECT_EQ(zveLastMessage(running.control), why);
}

TEST(Retrieval, NamesTheListWhoseRowsDontCome) {
    const TemporaryFolder folder;
    const Running running("employee_list");
    ASSERT_TRUE(kxvmDbConnect(*running.db, {.database = folder / "a.db", .create = true}));
    constexpr const char* kTable =
        "CREATE TABLE employee (emp_id, emp_name, status, dept_id, hire_date, salary)";
    ASSERT_TRUE(kxvmDbPrepare(*running.db, kTable) && kxvmDbExecute(*running.db));
    running.retrieve();
    EXPECT_EQ(zveLastMessage(running.control),
              "Not all rows of the list dd_departments came: no such table: department");
}

// New rows of departments, with their staff.
class NewDepartments : public Running {
  public:
    explicit NewDepartments(const std::string& follows)
        : Running(
              "release 9; zevoform(units=1) detail(height=40) table(column=(type=long name=dept_id "
              "dbname=\"dept_id\") column=(type=char(40) name=dept_name dbname=\"dept_name\") "
              "retrieve=\"SELECT dept_id, dept_name FROM department WHERE dept_id = 100\") "
              "report(band=detail name=staff x=\"0\" y=\"0\" width=\"600\" height=\"30\" " +
              follows + ")") {
        EXPECT_EQ(retrieve(), 1);
    }
    void settle() const {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(5);
        while (shown_->reportsWithin.areNeeded() && std::chrono::steady_clock::now() < end) PumpMessages();
    }
    long staff(long row) const {
        const control::Report* const staff = shown_->report.nestedIn(row, "staff");
        return staff ? staff->rows->count() : 0;
    }
    long staffStored(const std::string& department) const {
        return std::stol(InSql(*db, "SELECT count(*) FROM employee WHERE dept_id = " + department));
    }

  private:
    std::shared_ptr<control::ControlWindow> shown_ = control::ControlWindow::of(control);
};

TEST(Retrieval, BringsTheReportsOfANewRowWhenItsKeyIsTypedOrMended) {
    for (const char* follows : {"dataobject=staff_list nest_arguments=((\"dept_id\"))",
                                "dataobject=employee_list criteria=\"dept_id = :dept_id\""}) {
        SCOPED_TRACE(follows);
        const NewDepartments running(follows);
        const long row = running.send(ZVEM_INSERT_ROW);
        for (const char* key : {"", "200", "300", ""}) {
            SCOPED_TRACE(key);
            zveSetItem(running.control, row, 1,
                       *key ? zve::Value(std::int64_t{std::atoi(key)}) : zve::Value());
            running.settle();
            EXPECT_EQ(running.staff(row), *key ? running.staffStored(key) : 0);
            const long retrieved = running.send(ZVEM_NESTED_COUNT);
            zveSetItemString(running.control, row, 2, (std::string("Named ") + key).c_str());
            running.settle();
            EXPECT_EQ(running.send(ZVEM_NESTED_COUNT), retrieved) << "its name changes nothing";
        }
    }
}

TEST(Retrieval, BringsTheReportsOfRowsThatAreTypedWhileThoseOfOthersCome) {
    const Impatient impatient;
    const NewDepartments running("dataobject=staff_list nest_arguments=((\"dept_id\"))");
    const long first = running.send(ZVEM_INSERT_ROW), second = running.send(ZVEM_INSERT_ROW);
    zveSetItemLong(running.control, first, 1, 200);
    const auto shown = control::ControlWindow::of(running.control);
    bool isFetching = false;
    const AtFirstLook typing([&] {
        isFetching = shown->retrieval.isRunning();
        zveSetItemLong(running.control, second, 1, 300);
        return true;
    });
    shown->reportsWithin.fetchNeeded();
    ASSERT_TRUE(isFetching);
    running.settle();
    EXPECT_EQ(running.staff(first), running.staffStored("200"));
    EXPECT_EQ(running.staff(second), running.staffStored("300"));
}

// It may have been stored anew since, with other arguments.
TEST(Retrieval, TellsWhenAReportWithinGetsValuesThatWereMeantForOtherArguments) {
    const struct {
        const char *given, *remark;
        bool hasRows;
    } cases[] = {
        {"(\"dept_id\")", "", true},
        {"(\"string(dept_id)\")", "", true},
        {"(\"dept_id - 5000\")", "", false},
        {"(\"'Sales'\")", "The report staff_list found nothing: its argument dept got the value \"Sales\".",
         false},
        {"(\"dept_id\"),(\"5\")",
         "The report staff_list takes fewer arguments than get a value here, and may show wrong rows.", true},
    };
    for (const auto& [given, remark, hasRows] : cases) {
        SCOPED_TRACE(given);
        const Running running(
            "release 9; zevoform(units=1) detail(height=40) table(column=(type=long name=dept_id "
            "dbname=\"dept_id\") retrieve=\"SELECT dept_id FROM department WHERE dept_id = 100\") "
            "report(band=detail name=staff x=\"0\" y=\"0\" width=\"600\" height=\"30\" dataobject=staff_list "
            "nest_arguments=(" +
            std::string(given) + "))");
        std::string heard;
        bool isAskedAgain = false;
        Running::heard = [&](int code) {
            if (code == ZVEN_MESSAGE_READY) heard = zveLastMessage(running.control);
            isAskedAgain |= code == ZVEN_NEEDS_TRANSACTION;
        };
        EXPECT_EQ(running.retrieve(), 1);
        EXPECT_EQ(heard, remark);
        EXPECT_EQ(running.send(ZVEM_NESTED_COUNT) > 0, hasRows);
        zveSetTransObject(running.control, nullptr);
        isAskedAgain = false;
        EXPECT_TRUE(zveAskForReports(running.control));  // as before they are printed
        EXPECT_FALSE(isAskedAgain) << "what has come is there, whatever one thinks of it";
    }
}

TEST(Retrieval, BringsTheReportsOfRowsThatAFilterLeftOut) {
    const TemporaryFolder folder;
    const std::string path = folder / "rows.csv";
    const Running running("department_staff");
    const auto filter = [&](const char* text) {
        return running.send(ZVEM_SET_FILTER, reinterpret_cast<LPARAM>(text));
    };
    EXPECT_EQ(filter("dept_id < 3"), 0);
    running.retrieve();
    const long before = running.send(ZVEM_NESTED_COUNT);
    EXPECT_EQ(filter(""), 0);
    EXPECT_EQ(running.send(ZVEM_FILTER), 0);
    EXPECT_EQ(running.send(ZVEM_SAVE_ROWS, reinterpret_cast<LPARAM>(path.c_str())), 0);
    EXPECT_LT(before, running.send(ZVEM_NESTED_COUNT));
    EXPECT_EQ(std::to_string(running.send(ZVEM_NESTED_COUNT)),
              InSql(*running.db, "SELECT count(*) FROM employee"));
}

// Its argument is a column: of all rows the last one has the say.
TEST(Retrieval, BringsTheReportBelowAllRowsForTheOneThatIsLastOnceTheyAreSorted) {
    const TemporaryFolder folder;
    const std::string path = folder / "rows.html";
    const Running running(
        "release 9; zevoform(units=1) detail(height=20) summary(height=40) table(column=(type=long "
        "name=dept_id dbname=\"dept_id\") retrieve=\"SELECT dept_id FROM department\") "
        "report(band=summary dataobject=staff_list name=staff x=\"0\" y=\"0\" width=\"600\" height=\"30\" "
        "height.autosize=yes nest_arguments=((\"dept_id\")))");
    const auto saved = [&] {
        EXPECT_EQ(running.send(ZVEM_SAVE_ROWS, reinterpret_cast<LPARAM>(path.c_str())), 0);
        return ContentOf(path);
    };
    running.retrieve();
    std::string before = saved();
    for (const char* order : {"dept_id D", "dept_id A"}) {
        running.send(ZVEM_SET_SORT, reinterpret_cast<LPARAM>(order));
        running.send(ZVEM_SORT);
        const std::string sorted = saved();
        EXPECT_NE(sorted, std::exchange(before, sorted));
        running.retrieve();
        EXPECT_EQ(saved(), sorted);
    }
    // Who has the report without its database sees the one that it has.
    const std::string file = folder / "report.qrf";
    ASSERT_TRUE(zveReportDataStore(running.control, file));
    ZVE_OBJECT* const object = zveCreateFromEntryName(file);
    const Running kept(zveDescribe(object, "zevoform.syntax"));
    zveDestroyObject(object);
    zveSetTransObject(kept.control, nullptr);
    EXPECT_EQ(kept.send(ZVEM_SET_SORT, reinterpret_cast<LPARAM>("dept_id D")), 0);
    EXPECT_EQ(kept.send(ZVEM_SORT), 0);
    EXPECT_EQ(kept.send(ZVEM_SAVE_ROWS, reinterpret_cast<LPARAM>(path.c_str())), 0);
    const auto staff = [](const std::string& page) { return page.substr(page.rfind("<table")); };
    EXPECT_EQ(staff(ContentOf(path)), staff(before));
}

TEST(Retrieval, LeavesADropDownListToItsOwnerWhereTheObjectSaysSo) {
    const Running running("employee_list");
    EXPECT_EQ(zveModify(running.control, "dept_id.ddzv.autoretrieve=no"), "");
    const auto list = reinterpret_cast<HWND>(zveSendMessage(running.control, ZVEM_CHILD, 4, 0));
    EXPECT_EQ(zveSendMessage(list, ZVEM_INSERT_ROW, 0, 0), 1);
    ASSERT_GT(running.retrieve(), 1);
    EXPECT_EQ(zveSendMessage(list, ZVEM_ROW_COUNT, 0, 0), 1);
}

TEST(Retrieval, FailsWithTheReasonWhenAnArgumentIsMissing) {
    const Running running("employee_card");
    EXPECT_LT(running.retrieve(), 0);
    EXPECT_EQ(zveLastMessage(running.control), "The retrieval argument \"emp\" has no value.");
    EXPECT_EQ(running.retrieve({std::int64_t{3}}), 1);
}

// An object over many rows, so that something can happen in their midst; and one over which the database
// thinks long.
constexpr const char* kManyRows =
    "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
    "table(column=(type=long name=n dbname=\"n\") retrieve=\"WITH RECURSIVE c(n) AS (SELECT 1 UNION ALL "
    "SELECT n + 1 "
    "FROM c WHERE n < 20000) SELECT n FROM c\")\r\ncolumn(band=detail id=1 x=\"0\" y=\"0\" width=\"90\" "
    "height=\"18\" name=n)\r\n";
constexpr const char* kSlowRow =
    "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
    "table(column=(type=long name=n dbname=\"n\") retrieve=\"WITH RECURSIVE c(n) AS (SELECT 1 UNION ALL "
    "SELECT n + 1 "
    "FROM c WHERE n < 1000000000) SELECT max(n) FROM c\")\r\n";

// Rows come in pieces of 64: here the last of them is full.
TEST(Retrieval, KnowsWhenAllRowsAreThere) {
    const TemporaryFolder folder;
    std::string source = kManyRows;
    const Running running(source.replace(source.find("20000"), 5, "128"));
    EXPECT_EQ(running.retrieve(), 128);
    kxvmDbRollback(*running.db);
    const std::string path = folder / "rows.csv";
    EXPECT_EQ(running.send(ZVEM_SAVE_ROWS, reinterpret_cast<LPARAM>(path.c_str())), 0)
        << zveLastMessage(running.control);
}

struct Happening {
    const char* name;
    void (*act)(Running& running);
    bool keepsWindow;
};
constexpr Happening kHappenings[] = {
    {"stop", [](Running& running) { zveEndRetrieve(running.control); }, true},
    {"action code",
     [](Running& running) { zveSetActionCode(running.control, 1), zveEndRetrieve(running.control); }, true},
    {"destroy the control", [](Running& running) { DestroyWindow(running.control); }, false},
    {"destroy the parent", [](Running& running) { DestroyWindow(running.parent()); }, false},
    {"roll back", [](Running& running) { kxvmDbRollback(*running.db), zveEndRetrieve(running.control); },
     true},
    {"disconnect", [](Running& running) { kxvmDbDisconnect(*running.db), zveEndRetrieve(running.control); },
     true},
    {"delete the transaction",
     [](Running& running) {
         running.send(ZVEM_TRANSACTION_GONE, reinterpret_cast<LPARAM>(running.db.get()));
         running.db.reset();
     },
     true},
    {"retrieve again",
     [](Running& running) {
         EXPECT_LT(running.retrieve(), 0);
         EXPECT_LT(running.send(ZVEM_DELETE_ALL), 0);
         EXPECT_LT(running.send(ZVEM_SORT), 0);
         zveEndRetrieve(running.control);
     },
     true},
};

TEST(Retrieval, EndsCleanlyWhateverHappensAtARow) {
    for (const Happening& happening : kHappenings) {
        SCOPED_TRACE(happening.name);
        Running running(kManyRows);
        int seen = 0;
        Running::heard = [&](int code) {
            if (code == ZVEN_RETRIEVE_ROW && ++seen == 3000) happening.act(running);
        };
        running.retrieve();
        EXPECT_EQ(seen, 3000);
        EXPECT_EQ(IsWindow(running.control), happening.keepsWindow);
        EXPECT_EQ(running.send(ZVEM_ROW_COUNT), happening.keepsWindow ? 3000 : 0);
    }
}

TEST(Retrieval, EndsCleanlyWhateverHappensWhileTheDatabaseThinks) {
    for (const Happening& happening : kHappenings) {
        SCOPED_TRACE(happening.name);
        static Running* current;
        static const Happening* what;
        Running running(kSlowRow);
        current = &running;
        what = &happening;
        const HWND clock =
            CreateWindowEx(0, "RunningParent", "", WS_POPUP, 0, 0, 4, 4, nullptr, nullptr, nullptr, nullptr);
        SetTimer(clock, 1, 100, [](HWND window, UINT, std::uintptr_t id, DWORD) {
            KillTimer(window, id);
            what->act(*current);
        });
        running.retrieve();
        EXPECT_EQ(IsWindow(running.control), happening.keepsWindow);
        DestroyWindow(clock);
    }
}

TEST(Retrieval, InlineRowsAreThereFromTheStartAndComeBackAsText) {
    const Running running("price_list");
    EXPECT_EQ(running.send(ZVEM_ROW_COUNT), 5);
    EXPECT_EQ(running.text(1, 2), "Desk lamp \"Lux\"");
    EXPECT_EQ(running.text(5, 2), "Notebook A5, 2~3 mm grid");
    const std::string data = zveDescribe(running.control, "zevoform.syntax.data");
    const Running again(
        "release 9;\r\nzevoform(units=1)\r\ntable(column=(type=long name=a)column=(type=char(40) name=b)"
        "column=(type=char(40) name=c)column=(type=number name=d))\r\n" +
        data);
    EXPECT_EQ(zveDescribe(again.control, "zevoform.syntax.data"), data);
}

// What is retrieved as needed.
std::string Waiting(std::string_view with) {
    std::string object = kManyRows;
    return object.replace(object.find(" retrieve="), 0, " retrieve.asneeded=yes").append(with);
}

TEST(Retrieval, LeavesRowsInTheDatabaseUntilTheyAreNeeded) {
    const Running running(Waiting(""));
    std::vector<int> codes;
    Running::heard = [&](int code) { codes.push_back(code); };
    const auto heard = [&](int code) { return std::ranges::count(codes, code); };
    const long first = running.retrieve();
    EXPECT_GT(first, 30);
    EXPECT_LT(first, 1000);
    EXPECT_EQ(heard(ZVEN_RETRIEVE_END), 0);
    for (int page = 0; page < 20; ++page) running.send(ZVEM_NEXT_PAGE);
    const long more = running.send(ZVEM_ROW_COUNT);
    EXPECT_GT(more, first);
    EXPECT_LT(more, 2000);
    const std::string last = zveDescribe(running.control, "zevoform.lastrowonpage");
    EXPECT_GT(std::stol(last), 300);
    SetFocus(running.control);
    KeyPress(VK_END, MK_CONTROL);
    EXPECT_EQ(running.send(ZVEM_CURRENT_ROW), 20000);
    EXPECT_EQ(heard(ZVEN_RETRIEVE_ROW), 20000);
    EXPECT_EQ(heard(ZVEN_RETRIEVE_END), 1);
}

TEST(Retrieval, RowsThatWaitKeepNobodyFromSaving) {
    const TemporaryFolder folder;
    const KX_DBLOGIN login{.database = (folder / "rows.db").string(), .create = true};
    KX_TRANSACTION ours, others;
    const auto run = [](KX_TRANSACTION& db, const std::string& sql) {
        return kxvmDbPrepare(db, sql) && kxvmDbExecute(db);
    };
    ASSERT_TRUE(kxvmDbConnect(ours, login) && kxvmDbConnect(others, login));
    ASSERT_TRUE(run(ours,
                    "CREATE TABLE reading AS WITH RECURSIVE c(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM "
                    "c WHERE n < 20000) SELECT n FROM c"));
    std::string object = Waiting("");
    const std::size_t select = object.find("WITH"), end = object.find('"', select);
    const Running running(object.replace(select, end - select, "SELECT n FROM reading"));
    zveSetTransObject(running.control, &ours);
    ASSERT_EQ(zveModify(running.control, "n.tabsequence=10"), "");
    const long first = running.retrieve();
    EXPECT_LT(first, 1000);
    const MessageBoxAnswers told({IDOK});
    SetFocus(running.control);
    TypeText("x");
    EXPECT_LT(running.send(ZVEM_ACCEPT_EDIT), 0);
    KeyPress(VK_ESCAPE);
    bool isSaved = false;
    for (int tries = 0; !isSaved && tries < 1000; ++tries) {
        PumpMessages();
        isSaved = run(others, "UPDATE reading SET n = -n");
    }
    EXPECT_TRUE(isSaved) << others.errorText;
    EXPECT_EQ(running.send(ZVEM_ROW_COUNT), first) << "the others still come as people scroll";
    running.send(ZVEM_GO_TO_ROW, 20000);
    for (const long row : {1L, first, first + 1, 20000L})
        EXPECT_EQ(running.text(row, 1), std::to_string(row));
    EXPECT_EQ(running.send(ZVEM_ROW_COUNT), 20000);
}

// As a limit does that is as high as the number of rows.
TEST(Retrieval, IsCompleteAlsoWhenItIsStoppedWithTheLastRowThatWaited) {
    const TemporaryFolder folder;
    const Running running(Waiting(""));
    int seen = 0;
    Running::heard = [&](int code) {
        if (code == ZVEN_RETRIEVE_ROW && ++seen == 20000) zveEndRetrieve(running.control, "Stopped.");
    };
    EXPECT_LT(running.retrieve(), 1000);
    const auto begun = std::chrono::steady_clock::now();  // until they are taken aside
    while (std::chrono::steady_clock::now() - begun < std::chrono::milliseconds(100)) PumpMessages();
    const std::string path = folder / "rows.csv";
    EXPECT_EQ(running.send(ZVEM_SAVE_ROWS, reinterpret_cast<LPARAM>(path.c_str())), 0)
        << zveLastMessage(running.control);
    EXPECT_EQ(seen, 20000);
}

TEST(Retrieval, WritesNothingWhenTheWaitingRowsEndInAnError) {
    const TemporaryFolder folder;
    for (const ZVE_SAVED form : {ZVE_SAVED_CSV, ZVE_SAVED_REPORT, ZVE_SAVED_PDF}) {
        std::string object = Waiting("");
        const std::size_t number = object.find("SELECT n FROM");
        object.replace(number, 8,
                       "SELECT CASE WHEN n = 9000 THEN abs(-9223372036854775807 - 1) ELSE n END AS n");
        const Running running(object);
        ASSERT_GT(running.retrieve(), 0);
        const std::string path = folder / "rows";
        EXPECT_EQ(
            zveSendMessage(running.control, ZVEM_SAVE_ROWS, form, reinterpret_cast<LPARAM>(path.c_str())),
            -1);
        EXPECT_NE(zveLastMessage(running.control).find("overflow"), std::string::npos)
            << zveLastMessage(running.control);
        EXPECT_FALSE(std::filesystem::exists(path));
    }
}

TEST(Retrieval, BringsAllRowsAtOnceWhereSomethingDependsOnThem) {
    for (const char* with : {"compute(band=summary expression=\"sum(n for all)\" x=\"0\" y=\"0\" width=\"9\" "
                             "height=\"9\" name=s)\r\n",
                             "text(band=header text=\"a~tstring(count(n for all))\" x=\"0\" y=\"0\" "
                             "width=\"9\" height=\"9\")\r\n",
                             "text(band=header text=\"a\" color=\"0~tif(rowCount() > 1000, 255, 0)\" x=\"0\" "
                             "y=\"0\" width=\"9\" height=\"9\")\r\n"}) {
        const Running running(Waiting(with));
        EXPECT_EQ(running.retrieve(), 20000);
    }
    for (const char* const change :
         {"t.text=\"a~tstring(count(n for all))\"", "n.validation=\"sum(n for all) < 9\""}) {
        const Running running(
            Waiting("text(band=header text=\"a\" x=\"0\" y=\"0\" width=\"9\" height=\"9\" name=t)\r\n"));
        ASSERT_LT(running.retrieve(), 20000);
        EXPECT_EQ(zveModify(running.control, change), "");
        EXPECT_EQ(running.send(ZVEM_ROW_COUNT), 20000);
    }
}

TEST(Retrieval, BringsAllRowsForTheNumberOfPagesWhereTheseShow) {
    const Running running(
        Waiting("compute(band=detail expression=\"pageCount()\" x=\"0\" y=\"0\" width=\"9\" height=\"9\" "
                "name=s)\r\n"));
    ASSERT_LT(running.retrieve(), 20000);
    EXPECT_EQ(zveModify(running.control, "zevoform.print.preview=yes"), "");
    EXPECT_EQ(running.send(ZVEM_ROW_COUNT), 20000);
}

TEST(Retrieval, CountsAlsoRowsThatWaitForWhoeverAsks) {
    const Running running(Waiting(""));
    const long first = running.retrieve();
    EXPECT_EQ(zveDescribe(running.control, "evaluate('n', 2)"), "2");
    EXPECT_EQ(running.send(ZVEM_ROW_COUNT), first);
    EXPECT_EQ(zveDescribe(running.control, "evaluate('count(n for all)', 1)"), "20000");
}

TEST(Retrieval, IsCompleteAlsoWhenSomebodyWasToldThatItIsNot) {
    const Running running(kManyRows);
    bool hadAll = true;
    Running::heard = [&](int code) {
        if (code == ZVEN_RETRIEVE_ROW && hadAll) hadAll = zveFetchRows(running.control);
    };
    EXPECT_EQ(running.retrieve(), 20000) << zveLastMessage(running.control);
    EXPECT_FALSE(hadAll);
    EXPECT_EQ(zveLastMessage(running.control), "");
}

TEST(Retrieval, EndsCleanlyWhateverHappensWhileRowsWait) {
    for (const Happening& happening : kHappenings) {
        SCOPED_TRACE(happening.name);
        Running running(Waiting(""));
        int ends = 0;
        Running::heard = [&](int code) { ends += code == ZVEN_RETRIEVE_END; };
        const long first = running.retrieve();
        if (std::string_view(happening.name) == "retrieve again") {
            EXPECT_EQ(running.retrieve(), first);
        } else {
            happening.act(running);
            EXPECT_EQ(running.send(ZVEM_ROW_COUNT), happening.keepsWindow ? first : 0);
        }
        EXPECT_EQ(ends, happening.keepsWindow ? 1 : 0);
    }
}

// A page has room for other rows too.
TEST(Retrieval, TellsOfRowsThatNoPageHeaderCanHold) {
    for (const auto& [band, rows] : {std::pair("header", 1), {"header", 0}, {"summary", 1}, {"summary", 0}}) {
        const Running running(
            "release 9;\r\nzevoform(units=1)\r\nheader(height=30)\r\ndetail(height=20)\r\n"
            "summary(height=30)\r\ntable(column=(type=long name=n dbname=\"n\") "
            "retrieve=\"SELECT 1 WHERE 1 = " +
            std::to_string(rows) + "\")\r\nreport(band=" + band +
            " name=staff dataobject=employee_list height.autosize=yes x=\"0\" y=\"0\" "
            "width=\"600\" height=\"30\")\r\n");
        EXPECT_EQ(running.retrieve(), rows);
        EXPECT_GT(running.send(ZVEM_NESTED_COUNT), 0);
        EXPECT_EQ(zveLastMessage(running.control).find("\"staff\"") != std::string::npos,
                  band == std::string("header"))
            << zveLastMessage(running.control);
    }
}

}  // namespace
