// Retrieving rows into the preview: arguments, errors, limits, and what ends it.
#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fstream>

#include "control/control.h"
#include "control/dialogs/arguments.h"
#include "control/dialogs/criteria.h"
#include "dialogs/presentation/grid_options.h"
#include "dialogs/rows/find.h"
#include "host/commands.h"
#include "host/database_session.h"
#include "host/frame/program.h"
#include "painter/editing/edit.h"
#include "runtime/library/library.h"
#include "tests/content.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/preview.h"
#include "tests/temporary_folder.h"
#include "views/preview/run_window.h"
#include "win32/system.h"
#include "win32/testing_choosers.h"

// Most of its rows wait in the database until somebody scrolls to them.
class WaitingRows : public PreviewTest {
  public:
    WaitingRows() {
        std::ofstream(file) << "release 9;zevoform(units=0 )detail(height=90 )"
                               "table(column=(type=long name=n dbname=\"n\" ) retrieve.asneeded=yes "
                               "retrieve=\"WITH RECURSIVE c(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM c "
                               "WHERE n < 5000) SELECT n FROM c\" )column(band=detail id=1 name=n x=\"0\" "
                               "y=\"0\" width=\"99\" height=\"90\" )";
        document = kxsysOpenObject(app, file);
        painter = pzvPainterIn(document);
        EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
        control = preview(*painter);
        EXPECT_GT(RowsOf(control), 0);
        EXPECT_LT(RowsOf(control), 5000);
    }
    ~WaitingRows() override { std::filesystem::remove(file); }

    const std::string file = GetTempPath() + "waiting.srz";
    PZV_PAINTER* painter = nullptr;
    HWND control = nullptr;
};

TEST_F(WaitingRows, ComeAlsoAfterTheDesignChanged) {
    pzvEditControls(*painter, PZVSTEP_CHANGE, {&Control(*painter, "n")},
                    [&](PZV_SAVEDCONTROL& changed) { changed.set("border", "2"); });
    ASSERT_EQ(zveDescribe(preview(*painter), "n.border"), "2");
    zveSendMessage(preview(*painter), ZVEM_GO_TO_ROW, 0, 99999);
    EXPECT_EQ(RowsOf(preview(*painter)), 5000);
}

TEST_F(WaitingRows, AreMissedInAReportWhenTheyEndInAnError) {
    retrieveFrom(*painter,
                 "WITH RECURSIVE c(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM c WHERE n < 5000) SELECT "
                 "CASE WHEN n = 4000 THEN abs(-9223372036854775807 - 1) ELSE n END AS n FROM c");
    ASSERT_TRUE(preview(*painter));
    const std::string report = GetTempPath() + "waiting.qrf";
    const ChooserAnswers answers({report});
    const MessageBoxAnswers boxes;
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_SAVE_AS_FILE));
    PumpMessages();
    EXPECT_FALSE(std::filesystem::remove(report));
    SendMessage(document, WM_COMMAND, IDM_HTML_PREVIEW, 0);
    ASSERT_EQ(boxes.shown().size(), 2u);
    for (const ShownMessageBox& box : boxes.shown())
        EXPECT_NE(box.text.find("integer overflow"), std::string::npos) << box.text;
}

// The object has rows of its own, which they replace.
TEST_F(PreviewTest, KnowsRowsThatCameBeforeAnError) {
    const std::string file = GetTempPath() + "error.srz";
    std::ofstream(file)
        << "release 9;zevoform(units=0 )detail(height=90 )table(column=(type=long name=n "
           "dbname=\"n\" ) retrieve=\"WITH RECURSIVE c(n) AS (SELECT 1 UNION ALL SELECT n + 1 "
           "FROM c WHERE n < 200) SELECT CASE WHEN n = 100 THEN abs(-9223372036854775807 - 1) "
           "ELSE n END AS n FROM c\" )column(band=detail id=1 name=n x=\"0\" y=\"0\" "
           "width=\"99\" height=\"90\" )data(\"7\")";
    document = kxsysOpenObject(app, file);
    PZV_PAINTER* painter = pzvPainterIn(document);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const auto keepsRows = [&] { return pzvAsk(pzvPublisherOf(*painter), PZVE_QUERYKEPTROWS) != 0; };
    EXPECT_EQ(RowsOf(preview(*painter)), 1);
    EXPECT_TRUE(keepsRows());
    const MessageBoxAnswers told;
    command(IDM_RETRIEVE);
    EXPECT_EQ(RowsOf(preview(*painter)), 99);
    EXPECT_FALSE(keepsRows());
    EXPECT_EQ(told.shown().size(), 1u);
    std::filesystem::remove(file);
}

// Another program is writing to the database.
TEST_F(PreviewTest, HasNoRowsWhereNoneCameBeforeAnError) {
    const TemporaryFolder folder;
    const std::string report = folder / "report.qrf";
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter && ChooseMenuCommand(app->frameWindow, IDM_PREVIEW) && preview(*painter));
    ASSERT_TRUE(execute(*app->transaction, "PRAGMA busy_timeout = 10"));
    {
        KX_TRANSACTION other;
        ASSERT_TRUE(kxvmDbConnect(other, {.database = inUse()}) && kxvmDbPrepare(other, "BEGIN EXCLUSIVE") &&
                    kxvmDbExecute(other));
        const MessageBoxAnswers told;
        command(IDM_RETRIEVE);
        ASSERT_EQ(told.shown().size(), 1u);
    }
    const MessageBoxAnswers none;
    {
        const ChooserAnswers answers({report});
        EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_SAVE_AS_FILE));
        PumpMessages();
    }
    EXPECT_NE(ContentOf(report).find("Amelia Garnier"), std::string::npos) << "it fetches them itself";
    EXPECT_TRUE(none.shown().empty()) << none.shown()[0].text;
    pzvEditDesign(*painter, PZVSTEP_CHANGE,
                  [](zve::Object& object) { object.savedRows = "data(7,\"Kept\",\"A\",1,null,1)"; });
    ASSERT_TRUE(preview(*painter));
    EXPECT_EQ(RowsOf(preview(*painter)), 1);
}

TEST_F(WaitingRows, AreToldOfUntilAllAreThere) {
    const auto told = [] { return host::ActiveDocument()->message; };
    EXPECT_EQ(told(), "More rows follow as you scroll");
    command(IDM_PRINT_PREVIEW);
    EXPECT_EQ(RowsOf(control), 5000);
    EXPECT_EQ(told(), "Ready");
}

TEST_F(WaitingRows, AreLookedThroughWhenSomethingIsFoundAgain) {
    PZVT_FINDREQUEST request{.column = "n", .text = "4000", .expression = "n = 4000", .columnId = 1};
    EXPECT_TRUE(zvFindIt(document, control, request, PZVT_FIND::NEXT));
    EXPECT_EQ(zveSendMessage(control, ZVEM_CURRENT_ROW, 0, 0), 4000);
}

TEST_F(WaitingRows, AreMissedWhenTheTransactionHasEnded) {
    zveSendMessage(control, ZVEM_RETRIEVE, 0, 0);  // there was no time yet to take them aside
    kxvmDbRollback(*app->transaction);
    const std::string path = GetTempPath() + "waiting.csv";
    for (int times = 0; times < 2; ++times) {
        EXPECT_EQ(
            zveSendMessage(control, ZVEM_SAVE_ROWS, ZVE_SAVED_CSV, reinterpret_cast<LPARAM>(path.c_str())),
            -1);
        EXPECT_NE(zveLastMessage(control).find("Retrieve them again"), std::string::npos);
        EXPECT_FALSE(std::filesystem::remove(path));
    }
    EXPECT_EQ(zveSendMessage(control, ZVEM_PRINT, 0, 0), -1);
}

TEST_F(WaitingRows, StayWhenWhoConnectedCloses) {
    kxdtsDisconnect(app);
    const std::string path = GetTempPath() + "waiting.txt";
    EXPECT_EQ(zveSendMessage(control, ZVEM_SAVE_ROWS, ZVE_SAVED_TEXT, reinterpret_cast<LPARAM>(path.c_str())),
              0);
    EXPECT_EQ(std::ranges::count(ContentOf(path), '\n'), 5001);
    std::filesystem::remove(path);
    EXPECT_TRUE(close());
    EXPECT_FALSE(app->transaction) << "the last one that read ends the connection";
}

TEST_F(WaitingRows, AreMissedInAFileWhenALimitEndsThem) {
    app->companionTool = true;
    kxsysProfileSetString(app, "zevo form", "report_governor_rows", "1");
    kxsysProfileSetString(app, "zevo form", "report_governor_rows_limit", "1000");
    command(IDM_RETRIEVE);
    SendMessage(GetParent(control), WM_TIMER, 1, 0);
    control = preview(*painter);
    const std::string path = GetTempPath() + "waiting.csv";
    const ChooserAnswers answers({path});
    const MessageBoxAnswers boxes;
    command(IDM_SAVE_ROWS_AS);
    kxsysProfileSetString(app, "zevo form", "report_governor_rows", "0");
    EXPECT_FALSE(std::filesystem::remove(path));
    ASSERT_EQ(boxes.shown().size(), 1u);
    EXPECT_NE(boxes.shown()[0].text.find("limit of 1000 rows reached"), std::string::npos);
}

TEST_F(WaitingRows, GoWithTheOthersWhenAllAreDeleted) {
    SetFocus(control);
    command(IDM_DELETE_ALL_ROWS);
    zveSendMessage(control, ZVEM_GO_TO_ROW, 0, 99999);
    EXPECT_EQ(RowsOf(control), 0);
    EXPECT_EQ(zveSendMessage(control, ZVEM_DELETED_COUNT, 0, 0), 5000);
}

TEST_F(PreviewTest, AsksForArgumentsUntilTheyFit) {
    PZV_PAINTER* painter = open("employee_card");
    ASSERT_TRUE(painter);
    const MessageBoxAnswers told;
    ConfirmArguments({"three", "3"});
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    EXPECT_EQ(RowsOf(preview(*painter)), 1);
    ASSERT_EQ(told.shown().size(), 1u);
    EXPECT_TRUE(told.shown()[0].text.starts_with("\"three\" can't be a value of "));

    // Who gives up a second retrieval keeps what the first one brought.
    Meanwhile([&] {
        const HWND dialog = GetActiveWindow();
        if (GetWindowText(dialog) != "Retrieval Arguments - employee_card") return false;
        EXPECT_EQ(GetDlgItemText(dialog, control::kFirstArgument), "3");
        SendMessage(dialog, WM_COMMAND, IDCANCEL, 0);
        return true;
    });
    command(IDM_RETRIEVE);
    EXPECT_EQ(RowsOf(preview(*painter)), 1);
}

TEST_F(PreviewTest, AsksForArgumentsOfReportsWithin) {
    PZV_PAINTER* painter = open("sales_overview");
    ASSERT_TRUE(painter);
    pzvEditControls(*painter, PZVSTEP_CHANGE, {&Control(*painter, "zv_salaries")},
                    [](PZV_SAVEDCONTROL& report) { report.unset("nest_arguments"); });
    const MessageBoxAnswers told;
    Meanwhile([] {
        const HWND dialog = GetActiveWindow();
        if (!GetWindowText(dialog).starts_with("Retrieval Arguments - ")) return false;
        SetDlgItemText(dialog, control::kFirstArgument, "3000");
        SendMessage(dialog, WM_COMMAND, IDOK, 0);
        return true;
    });
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    EXPECT_GT(zveSendMessage(preview(*painter), ZVEM_NESTED_COUNT, 0, 0), 0);
    EXPECT_EQ(zveStatusText(preview(*painter)), "") << "a composite consists of them";
    EXPECT_TRUE(told.shown().empty());
}

TEST_F(PreviewTest, TellsWhatTheDatabaseRefuses) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    retrieveFrom(*painter, "SELECT a FROM nowhere");
    const MessageBoxAnswers told;
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    PumpMessages();
    ASSERT_EQ(told.shown().size(), 1u);
    EXPECT_NE(told.shown()[0].text.find("nowhere"), std::string::npos);
    EXPECT_TRUE(told.shown()[0].text.starts_with("employee_list: ")) << "others may be open";
}

TEST_F(PreviewTest, StaysWhileItRetrievesAndClosesAfterCancel) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    retrieveFrom(*painter, kEndless);
    const MessageBoxAnswers told;
    Meanwhile([&] {
        if (!isRetrieving()) return false;  // the view may still be opening
        EXPECT_FALSE(close());
        SendMessage(document, WM_COMMAND, IDM_CANCEL_RETRIEVE, 0);
        return true;
    });
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    EXPECT_TRUE(preview(*painter));
    ASSERT_EQ(told.shown().size(), 1u);
    EXPECT_EQ(told.shown()[0].text, "Please cancel or finish retrieve before closing.");
    EXPECT_TRUE(close());
}

TEST_F(PreviewTest, MayBeDestroyedWhileItRetrieves) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    retrieveFrom(*painter, kEndless);
    bool destroyed = false;
    Meanwhile([&] { return destroyed = DestroyWindow(GetParent(document)); });
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    while (!destroyed) PumpMessages();
    EXPECT_EQ(documents(), 0);
    EXPECT_TRUE(open("employee_list"));
}

TEST_F(PreviewTest, AsksForWhatReportsTakeOnlyWhenThePersonRetrieves) {
    PZV_PAINTER* painter = open("department_staff");
    ASSERT_TRUE(painter);
    const PZV_CONTROLID report = Control(*painter, "zv_staff").id;
    pzvEditControls(*painter, PZVSTEP_CHANGE, {&Control(*painter, "zv_staff")},
                    [](PZV_SAVEDCONTROL& control) { control.unset("nest_arguments"); });
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const auto nested = [&] { return zveSendMessage(preview(*painter), ZVEM_NESTED_COUNT, 0, 0); };
    EXPECT_EQ(nested(), 0) << "and nobody was asked";
    EXPECT_EQ(zveStatusText(preview(*painter)), "The report staff_list gets no value for its argument dept.");
    const LRESULT answered = During(
        [&] {
            command(IDM_RETRIEVE);
            const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
            while (nested() == 0 && std::chrono::steady_clock::now() < end) continue;
            return nested();
        },
        [&](HWND dialog) {
            SetDlgItemText(dialog, control::kFirstArgument, "100");
            Press(dialog, IDOK);
        });
    EXPECT_GT(answered, 0);
    EXPECT_EQ(zveStatusText(preview(*painter)), "");
    pzvEditControls(*painter, PZVSTEP_CHANGE, {pzvFindControl(*painter, report)},
                    [](PZV_SAVEDCONTROL& control) { control.set("border", "2"); });
    EXPECT_EQ(nested(), answered) << "the answer still holds";
}

// It had one argument when the report around was saved.
TEST_F(PreviewTest, AsksForANewArgumentOfAReportAloneAndKeepsTheOthersTied) {
    const TemporaryFolder folder;
    const std::string own = (folder / "own.kxl").string();
    std::filesystem::copy_file(SampleLibrary(), own);
    {
        const KX_LIBRARYPTR library = kxvmLibOpen(own);
        KX_LIBOBJECT list = *kxvmLibObjectRead(*library, "staff_list");
        const auto replace = [&](std::string_view former, std::string_view text) {
            list.source.replace(list.source.find(former), former.size(), text);
        };
        replace("= :dept", "= :dept AND employee.salary >= :least");
        replace("((\"dept\", number))", "((\"dept\", number),(\"least\", number))");
        ASSERT_TRUE(kxvmLibObjectSave(*library, "staff_list", {list.source, {}, {}, {}}));
    }
    kxvmLibListSet({own});
    document = kxsysOpenObject(app, kxvmLibJoinName(own, "department_staff"));
    PumpMessages();
    PZV_PAINTER* painter = pzvPainterIn(document);
    ASSERT_TRUE(painter && ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    EXPECT_EQ(zveStatusText(preview(*painter)),
              "The report staff_list gets no value for its argument least.");
    const std::string expected =
        inDatabase("SELECT count(*) FROM employee WHERE salary >= 3000 AND dept_id IS NOT NULL");
    const std::string found = During(
        [&] {
            command(IDM_RETRIEVE);
            const auto count = [&] {
                return std::to_string(zveSendMessage(preview(*painter), ZVEM_NESTED_COUNT, 0, 0));
            };
            const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
            while (count() != expected && std::chrono::steady_clock::now() < end) PumpMessages();
            return count();
        },
        [&](HWND dialog) {
            EXPECT_FALSE(GetDlgItem(dialog, control::kFirstArgument + 1)) << "the other one has its column";
            SetDlgItemText(dialog, control::kFirstArgument, "3000");
            Press(dialog, IDOK);
        });
    EXPECT_EQ(found, expected);
}

TEST_F(PreviewTest, AsksForCriteriaOnlyWhenThePersonRetrieves) {
    PZV_PAINTER* painter = open("find_employees");
    ASSERT_TRUE(painter);
    Meanwhile([] {
        const HWND dialog = GetActiveWindow();
        if (!GetWindowText(dialog).starts_with("Specify Retrieval Criteria")) return false;
        constexpr int kName = 2;
        zveSetItemString(GetDlgItem(dialog, control::criteria_question::kGrid), 1, kName, "%an%");
        Press(dialog, IDOK);
        return true;
    });
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const long found = RowsOf(preview(*painter));
    EXPECT_EQ(std::to_string(found), inDatabase("SELECT count(*) FROM employee WHERE emp_name LIKE '%an%'"));
    retrieveFrom(*painter, std::string(painter->object->table.retrieve) + " WHERE 1 = 1");
    EXPECT_EQ(RowsOf(preview(*painter)), found);
}

TEST_F(PreviewTest, RetrievesOnceConnectedOnlyWhatAPersonAskedFor) {
    PZV_GRIDOPTIONS options = pzvReadGridOptions(app);
    options.retrievesOnPreview = false;
    pzvWriteGridOptions(app, options);
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const auto connect = [&] { pzvPublisherOf(*painter).Publish(nullptr, PZVE_CONNECTED, 0, 0); };
    const auto begin = std::chrono::steady_clock::now();
    for (connect(); std::chrono::steady_clock::now() < begin + std::chrono::milliseconds(300);)
        PumpMessages();
    EXPECT_FALSE(pzvAsk(pzvPublisherOf(*painter), PZVE_PREVIEW)) << "there are rows";
    command(IDM_RETRIEVE);
    const long rows = RowsOf(preview(*painter));
    EXPECT_GT(rows, 0);
    connect();
    EXPECT_EQ(RowsOf(preview(*painter)), rows);
    options.retrievesOnPreview = true;
    pzvWriteGridOptions(app, options);
}

// Those that people add by then are the other's.
TEST_F(PreviewTest, ShowsNoRowsOfOneDatabaseAsThoseOfAnother) {
    PZV_PAINTER* painter = open("department_grid");
    ASSERT_TRUE(painter);
    retrieveFrom(*painter,
                 std::string(painter->object->table.retrieve) + " WHERE 0 < (SELECT count(*) FROM employee)");
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND view = GetParent(preview(*painter));
    ASSERT_GT(RowsOf(preview(*painter)), 0);
    const std::string other = GetTempPath() + "without_employees.db";
    std::ofstream(other).close();
    kxvmDbDisconnect(*app->transaction);
    ASSERT_TRUE(kxvmDbConnect(*app->transaction, {.database = other}));
    ASSERT_TRUE(
        execute(*app->transaction, "CREATE TABLE department (location, dept_id, dept_name, manager_id)"));
    const MessageBoxAnswers told;
    pzvPublisherOf(*painter).Publish(nullptr, PZVE_CONNECTED, 0, 0);
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    const auto hasRows = [&] { return pzvAsk(pzvPublisherOf(*painter), PZVE_PREVIEW) != 0; };
    while (hasRows() && std::chrono::steady_clock::now() < end) PumpMessages();
    EXPECT_FALSE(hasRows());
    EXPECT_TRUE(told.shown().empty()) << "nobody asked for rows of this one";

    SetFocus(view);
    command(IDM_ROW);
    const HWND control = pzvFindEngineControl(view);
    EXPECT_EQ(RowsOf(control), 1);
    zveSetItemString(control, 1, zveFindColumnRef(control, "dept_name"), "New");
    command(IDM_UPDATE);
    EXPECT_TRUE(told.shown().empty()) << told.shown().back().text;
    EXPECT_TRUE(close());
    std::filesystem::remove(other);
}

TEST_F(PreviewTest, SavesNoReportWhoseRowsAreStillComing) {
    const TemporaryFolder folder;
    const std::string file = folder / "report.qrf";
    const std::string before =
        "release 9;zevoform(units=0 )detail(height=90 )table(column=(type=long "
        "name=n dbname=\"n\" ) retrieve=\"WITH RECURSIVE c(n) AS (SELECT 1 UNION ALL "
        "SELECT n + 1 FROM c) SELECT n FROM c\" )column(band=detail id=1 name=n "
        "x=\"9\" y=\"0\" width=\"99\" height=\"90\" )data(7)";
    PZV_PAINTER* painter = openWithPreview(file, before);
    ASSERT_TRUE(painter);
    painter->modified = true;
    const MessageBoxAnswers told({IDOK, IDOK, IDNO});
    Meanwhile([&] {
        if (!pzvAsk(pzvPublisherOf(*painter), PZVE_RETRIEVING)) return false;
        command(IDM_SAVE);
        EXPECT_EQ(ContentOf(file), before);
        EXPECT_FALSE(close());
        command(IDM_CANCEL_RETRIEVE);
        return true;
    });
    command(IDM_RETRIEVE);
    ASSERT_EQ(told.shown().size(), 2u);
    EXPECT_NE(told.shown()[0].text.find("still being retrieved"), std::string::npos);
    EXPECT_EQ(told.shown()[1].text, "Please cancel or finish retrieve before closing.");
    EXPECT_TRUE(close());
}

TEST_F(PreviewTest, ShowsTheRowsOfAReportAgainWhenNoneCameInTheirPlace) {
    const TemporaryFolder folder;
    const std::string file = folder / "report.qrf";
    const std::string before =
        "release 9;zevoform(units=0 )detail(height=90 )table(column=(type=long name=n dbname=\"n\" ) "
        "retrieve=\"WITH RECURSIVE c(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM c) SELECT max(n) FROM c\" )"
        "column(band=detail id=1 name=n x=\"9\" y=\"0\" width=\"99\" height=\"90\" )data(7)";
    PZV_PAINTER* painter = openWithPreview(file, before);
    ASSERT_TRUE(painter);
    Meanwhile([&] {
        if (!isRetrieving()) return false;
        command(IDM_CANCEL_RETRIEVE);
        return true;
    });
    command(IDM_RETRIEVE);
    EXPECT_EQ(RowsOf(preview(*painter)), 1);
    command(IDM_SAVE);
    EXPECT_EQ(ContentOf(file), before);
    const MessageBoxAnswers none;
    EXPECT_TRUE(close());
    EXPECT_TRUE(none.shown().empty());
}

// Most of them wait in the database, and the report keeps what its preview shows.
TEST_F(PreviewTest, StaysOpenWhenNobodyWaitsForTheRowsOfItsReport) {
    const TemporaryFolder folder;
    const std::string file = folder / "report.qrf";
    PZV_PAINTER* painter = openWithPreview(
        file,
        "release 9;zevoform(units=0 )detail(height=90 )table(column=(type=long name=n dbname=\"n\" ) "
        "retrieve.asneeded=yes retrieve=\"WITH RECURSIVE c(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM c "
        "WHERE n < 2000000) SELECT n FROM c\" )column(band=detail id=1 name=n x=\"9\" y=\"0\" width=\"99\" "
        "height=\"90\" )data(7)");
    ASSERT_TRUE(painter);
    IVS_PaneManager& panes = *painter->registry->QueryService<IVS_PaneManager>();
    command(IDM_RETRIEVE);
    const long before = RowsOf(preview(*painter));
    ASSERT_GT(before, 1);
    Meanwhile([&] {
        if (!pzvAsk(pzvPublisherOf(*painter), PZVE_RETRIEVING)) return false;
        command(IDM_CANCEL_RETRIEVE);
        return true;
    });
    panes.SetLayout("ZVLO{0 }");
    Meanwhile([] { return true; });
    ASSERT_TRUE(pzvIsViewOpen(pzvPublisherOf(*painter), PZVIEW_PREVIEW));
    EXPECT_LT(RowsOf(preview(*painter)), 2000000);
    zveSendMessage(preview(*painter), ZVEM_GO_TO_ROW, 0, 2000000);
    EXPECT_EQ(RowsOf(preview(*painter)), 2000000) << "they waited on";
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}

TEST_F(PreviewTest, StopsAtTheLimitsOfTheReportingTool) {
    app->companionTool = true;
    const auto set = [this](const char* key, const char* value) {
        kxsysProfileSetString(app, "zevo form", key, value);
    };
    set("report_governor_rows", "1");
    set("report_governor_rows_limit", "10");
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    {
        const MessageBoxAnswers told;
        ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
        EXPECT_EQ(RowsOf(preview(*painter)), 10);
        ASSERT_EQ(told.shown().size(), 1u);
        EXPECT_EQ(told.shown()[0].text, "Retrieval stopped when limit of 10 rows reached.");
    }
    set("report_governor_rows", "0");
    set("report_governor_time", "1");
    set("report_governor_time_limit", "00:00:01");
    const MessageBoxAnswers told;
    retrieveFrom(*painter, kEndless);
    EXPECT_TRUE(preview(*painter));
    ASSERT_EQ(told.shown().size(), 1u);
    EXPECT_EQ(told.shown()[0].text, "Retrieval stopped when time limit of 00:00:01 reached.");
    set("report_governor_time", "0");
}

// Whatever ends a retrieval may do so at any moment.
TEST_F(PreviewTest, EndsARetrievalAtAnyMoment) {
    constexpr const char* kMany =
        "WITH RECURSIVE c(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM c WHERE n < 60000) "
        "SELECT n, 'Name ' || n, 'A', 100, '2020-01-01', n FROM c";
    static KX_TRANSACTION* taken;  // without a word to anybody
    using Interruption = void (*)(PreviewTest&);
    constexpr Interruption kInterruptions[] = {
        [](PreviewTest& test) { SendMessage(test.document, WM_COMMAND, IDM_CANCEL_RETRIEVE, 0); },
        [](PreviewTest& test) { kxdtsDisconnect(test.app); },
        [](PreviewTest& test) { taken = std::exchange(test.app->transaction, nullptr); },
        [](PreviewTest& test) { SendMessage(GetParent(test.document), WM_CLOSE, 0, 0); },
        [](PreviewTest& test) { DestroyWindow(GetParent(test.document)); },
    };
    for (const Interruption interrupt : kInterruptions)
        for (const UINT moment : {0u, 1u, 5u, 20u, 60u, 150u}) {
            const MessageBoxAnswers whatever;
            taken = nullptr;
            PZV_PAINTER* painter = open("employee_list");
            ASSERT_TRUE(painter);
            retrieveFrom(*painter, kMany);
            static std::function<void()> act;
            act = [this, interrupt] { interrupt(*this); };
            SendMessage(document, WM_COMMAND, IDM_PREVIEW, 0);
            SetTimer(nullptr, 0, moment, [](HWND, UINT, std::uintptr_t id, DWORD) {
                KillTimer(nullptr, id);
                std::exchange(act, nullptr)();
            });
            const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(moment + 30);
            while (act || std::chrono::steady_clock::now() < end) PumpMessages();
            if (!app->transaction) app->transaction = taken;
            if (!IsWindow(document)) continue;
            SendMessage(document, WM_COMMAND, IDM_CANCEL_RETRIEVE, 0);
            PumpMessages();
            EXPECT_TRUE(close());
        }
    EXPECT_EQ(documents(), 0);
}
