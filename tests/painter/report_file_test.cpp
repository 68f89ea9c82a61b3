// Reports within the rows of a report file.
#include <filesystem>
#include <fstream>

#include "control/control.h"
#include "control/dialogs/arguments.h"
#include "dialogs/rows/print_rows.h"
#include "generate/save.h"
#include "host/commands.h"
#include "painter/editing/edit.h"
#include "painter/editing/erase.h"
#include "painter/selection/selection.h"
#include "propmodel/propmodel.h"
#include "propmodel/session.h"
#include "tests/content.h"
#include "tests/control/running.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/preview.h"
#include "tests/painter/program.h"
#include "tests/temporary_folder.h"
#include "win32/testing_choosers.h"

namespace {

// Departments with their staff, as they were before the database changed.
class ReportFile : public ProgramTest {
  public:
    explicit ReportFile(const std::string& object = "department_staff") {
        const Running running(object);
        running.retrieve();
        EXPECT_TRUE(zveReportDataStore(running.control, file));
        std::filesystem::copy_file(SampleDatabase(), database_);
        kxdtsSetStandardLogin({.database = database_});
        KX_TRANSACTION other;
        EXPECT_TRUE(kxvmDbConnect(other, {.database = database_}) &&
                    kxvmDbPrepare(other, "UPDATE employee SET emp_name = 'Later ' || emp_name") &&
                    kxvmDbExecute(other) && kxvmDbCommit(other));
    }
    PZV_PAINTER& reopen() {
        EXPECT_TRUE(!document || close());
        document = kxsysOpenObject(app, file);
        PumpMessages();
        return *pzvPainterIn(document);
    }
    // Up to the page's number and date.
    std::string shown(const PZV_PAINTER& painter) const {
        const std::string path = folder_ / "shown.html";
        const HWND control = PreviewOf(painter);
        EXPECT_EQ(
            zveSendMessage(control, ZVEM_SAVE_ROWS, ZVE_SAVED_HTML, reinterpret_cast<LPARAM>(path.c_str())),
            0)
            << zveLastMessage(control);
        const std::string text = ContentOf(path);
        return text.substr(0, text.rfind("Page"));
    }
    static void ask(PZV_PAINTER& painter, const std::string& criteria) {
        pzvEditControls(painter, PZVSTEP_CHANGE, {&Control(painter, "zv_staff")},
                        [&](PZV_SAVEDCONTROL& report) { report.set("criteria", criteria); });
    }

  private:
    const TemporaryFolder folder_;
    const std::string database_ = folder_ / "later.db";

  protected:
    const std::string file = folder_ / "staff.qrf";
};

// As somebody does in the data view.
void Replace(PZV_PAINTER& painter, const std::string& cell, const std::string& by) {
    std::string rows = painter.object->source->object.savedRows;
    rows.replace(rows.find(cell), cell.size(), by);
    pzvEditRows(painter, PZVSTEP_CHANGE, rows, {1, 2, 3, 4, 5, 6, 7, 8});
    PumpMessages();
}

bool Has(const std::string& text, const char* part) {
    return text.find(part) != std::string::npos;
}

}  // namespace

TEST_F(ReportFile, KeepsItsReportsWhenTheirControlIsRenamed) {
    PZV_PAINTER* painter = &reopen();
    const std::string before = shown(*painter);
    const auto name =
        PZV_PROPERTYSESSION::of(*painter).typeOf(Control(*painter, "zv_staff").id)->GetVariable("Name");
    ASSERT_EQ(dynamic_cast<IMT_VariableModify&>(*name).SetValue("people"), S_OK);
    ASSERT_TRUE(pzvSaveInPlace(*painter));
    EXPECT_EQ(shown(reopen()), before);
    EXPECT_TRUE(close());
}

TEST_F(ReportFile, RetrievesOnlyReportsThatAreAskedForSomethingElse) {
    PZV_PAINTER* painter = &reopen();
    const std::string before = shown(*painter);
    ASSERT_TRUE(Has(before, "Beatriz") && !Has(before, "Later"));
    pzvSelectGobs(*painter, {Control(*painter, "zv_staff").gob});
    pzvDeleteSelected(*painter);
    EXPECT_FALSE(Has(shown(*painter), "Beatriz"));
    painter->undoStack->Undo();
    EXPECT_EQ(shown(*painter), before);

    ask(*painter, "hire_date >= \"2000-01-01\"");
    const std::string asked = shown(*painter);
    EXPECT_TRUE(Has(asked, "Later"));
    ASSERT_TRUE(pzvSaveInPlace(*painter));
    painter->undoStack->Undo();
    EXPECT_EQ(shown(*painter), before) << "the design still has them";
    painter->undoStack->Redo();
    ASSERT_TRUE(pzvSaveInPlace(*painter));
    EXPECT_EQ(shown(reopen()), asked);
}

TEST_F(ReportFile, RetrievesReportsThatNoPreviewShows) {
    PZV_PAINTER& painter = reopen();
    painter.registry->QueryService<IVS_PaneManager>()->SetLayout("ZVLO{0 }");
    ask(painter, "emp_name like \"Later%\"");
    ASSERT_TRUE(pzvSaveInPlace(painter));
    EXPECT_TRUE(Has(shown(reopen()), "Later Beatriz"));
}

TEST_F(ReportFile, KeepsItsReportsWithTheirRows) {
    PZV_PAINTER* painter = &reopen();
    const std::string before = shown(*painter);
    painter->registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_DATA);
    SendMessage(document, WM_COMMAND, IDM_DELETE_ROW, 0);
    PumpMessages();
    ASSERT_TRUE(pzvSaveInPlace(*painter));
    const std::string after = shown(reopen());
    EXPECT_FALSE(Has(after, "Engineering"));
    const auto fromSecond = [](const std::string& text) { return text.substr(text.find("Finance")); };
    EXPECT_EQ(fromSecond(after), fromSecond(before));
}

TEST_F(ReportFile, RetrievesTheReportsOfNewRows) {
    const MessageBoxAnswers changes({IDNO, IDNO, IDNO});
    PZV_PAINTER* painter = &reopen();
    const HWND control = PreviewOf(*painter);
    const long row = zveSendMessage(control, ZVEM_INSERT_ROW, 0, 0);
    zveSetItemLong(control, row, 1, 100);
    EXPECT_TRUE(Has(shown(*painter), "Later"));

    // As the data view stores one, with a preview and without.
    for (const char* layout : {"", "ZVLO{0 }"}) {
        painter = &reopen();
        ASSERT_FALSE(Has(shown(*painter), "Later"));
        if (*layout) painter->registry->QueryService<IVS_PaneManager>()->SetLayout(layout);
        const std::string former = painter->object->source->object.savedRows;
        std::string rows = former;
        rows.insert(rows.rfind(')'), "100,\"Another one\",null,");
        pzvEditRows(*painter, PZVSTEP_CHANGE, rows, {1, 2, 3, 4, 5, 6, 7, 8});
        PumpMessages();
        const std::string before = ContentOf(file);
        ASSERT_TRUE(pzvSaveInPlace(*painter));
        painter->undoStack->Undo();
        EXPECT_EQ(painter->object->source->object.savedRows, former);
        EXPECT_TRUE(Has(shown(reopen()), "Later")) << layout;
        std::ofstream(file) << before;
    }
    EXPECT_TRUE(close());
}

TEST_F(ReportFile, TakesNoReportsOfFormerRowsForThoseThatAreRetrievedInTheDataView) {
    PZV_PAINTER* painter = &reopen();
    painter->registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_DATA);
    SendMessage(document, WM_COMMAND, IDM_DELETE_ROW, 0);
    EXPECT_FALSE(Has(shown(*painter), "Amelia Bakker"));
    SendMessage(document, WM_COMMAND, IDM_RETRIEVE, 0);
    EXPECT_TRUE(Has(shown(*painter), "Later Amelia Bakker"));
    ASSERT_TRUE(pzvSaveInPlace(*painter));
    EXPECT_TRUE(Has(shown(reopen()), "Later Amelia Bakker"));
    EXPECT_TRUE(close());
}

TEST_F(ReportFile, GoesOutWithNewRowsAlsoWithoutItsDatabase) {
    kxdtsSetStandardLogin({.database = "/nowhere/none.db"});
    const MessageBoxAnswers changes({IDNO});
    PZV_PAINTER& painter = reopen();
    const HWND control = PreviewOf(painter);
    zveSetItemLong(control, zveSendMessage(control, ZVEM_INSERT_ROW, 0, 0), 1, 100);
    PumpMessages();
    EXPECT_TRUE(Has(shown(painter), "Beatriz"));
    EXPECT_TRUE(pzvSaveInPlace(painter));
    EXPECT_TRUE(close());
}

// People by their departments, whose reports stand above them.
class GroupedReportFile : public ReportFile {
  public:
    GroupedReportFile()
        : ReportFile(
              "release 9;\r\nzevoform(units=1 processing=0)\r\nsummary(height=60)\r\ndetail(height=40)\r\n"
              "table(column=(type=long name=emp_id dbname=\"employee.emp_id\")"
              "column=(type=long name=dept_id dbname=\"employee.dept_id\")"
              " retrieve=\"SELECT emp_id, dept_id FROM employee WHERE emp_id IN (1, 2, 9, 10, 11, 12, 13, 14)"
              " ORDER BY dept_id, emp_id\")\r\n"
              "group(level=1 header.height=60 trailer.height=0 by=(\"dept_id\"))\r\n"
              "column(band=detail id=1 name=emp_id x=\"0\" y=\"0\" width=\"90\" height=\"16\")\r\n"
              "report(band=header.1 dataobject=\"staff_list\" name=zv_staff x=\"0\" y=\"0\" width=\"400\" "
              "height=\"40\" height.autosize=yes nest_arguments=((\"dept_id\")))\r\n"
              "report(band=detail dataobject=\"staff_list\" name=zv_mates x=\"100\" y=\"0\" width=\"400\" "
              "height=\"20\" height.autosize=yes nest_arguments=((\"dept_id\")))\r\n"
              "report(band=summary dataobject=\"staff_list\" name=zv_all x=\"0\" y=\"0\" width=\"400\" "
              "height=\"20\" height.autosize=yes nest_arguments=((\"500\")))\r\n") {}
};

TEST_F(GroupedReportFile, KeepsTheReportsOfGroupsAndOfAllWhileRowsGo) {
    PZV_PAINTER* painter = &reopen();
    ASSERT_FALSE(Has(shown(*painter), "Later"));
    painter->registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_DATA);
    SendMessage(document, WM_COMMAND, IDM_DELETE_ROW, 0);
    PumpMessages();
    const std::string without = shown(*painter);
    EXPECT_FALSE(Has(without, "Later"));
    ASSERT_TRUE(pzvSaveInPlace(*painter));
    EXPECT_EQ(shown(reopen()), without);
    EXPECT_TRUE(close());
}

TEST_F(GroupedReportFile, SavesTheReportsThatOtherGroupsShow) {
    PZV_PAINTER* painter = &reopen();
    pzvEditDesign(*painter, PZVSTEP_CHANGE,
                  [](zve::Object& object) { object.need(zve::Section::GROUP).set("by", "emp_id"); });
    const std::string now = shown(*painter);
    EXPECT_TRUE(Has(now, "Later"));
    ASSERT_TRUE(pzvSaveInPlace(*painter));
    EXPECT_EQ(shown(reopen()), now);
    EXPECT_TRUE(close());
}

// Departments by their names, whose staff stands in their headings.
class NamedGroupsFile : public ReportFile {
  public:
    NamedGroupsFile()
        : ReportFile(
              "release 9;\r\nzevoform(units=1 processing=0)\r\ndetail(height=20)\r\n"
              "table(column=(type=long name=dept_id dbname=\"department.dept_id\")"
              "column=(type=char(40) name=dept_name dbname=\"department.dept_name\")"
              " retrieve=\"SELECT dept_id, dept_name FROM department ORDER BY dept_name\")\r\n"
              "group(level=1 header.height=60 trailer.height=0 by=(\"dept_name\"))\r\n"
              "column(band=detail id=2 name=dept_name x=\"0\" y=\"0\" width=\"90\" height=\"16\")\r\n"
              "report(band=header.1 dataobject=\"staff_list\" name=zv_staff x=\"0\" y=\"0\" width=\"400\" "
              "height=\"40\" height.autosize=yes nest_arguments=((\"dept_id\")))\r\n") {}
};

TEST_F(NamedGroupsFile, KeepsTheReportOfAGroupThatIsRenamed) {
    PZV_PAINTER* painter = &reopen();
    std::string expected = shown(*painter);
    expected.replace(expected.find("Finance"), 7, "Money");
    Replace(*painter, "Finance", "Money");
    EXPECT_EQ(shown(*painter), expected);
    ASSERT_TRUE(pzvSaveInPlace(*painter));
    EXPECT_EQ(shown(reopen()), expected);
    EXPECT_TRUE(close());
}

TEST_F(GroupedReportFile, KeepsTheReportOfAGroupThatIsRenamedRowByRow) {
    PZV_PAINTER* painter = &reopen();
    const std::string before = shown(*painter);
    for (int row = 0; row < 3; ++row) Replace(*painter, ",100,", ",150,");
    EXPECT_EQ(shown(*painter), before);
    EXPECT_TRUE(painter->object->source->object.savedRows.find(",100,") == std::string::npos);
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}

// Whoever saves a report may have enough of waiting for its rows.
TEST_F(ProgramTest, SavesNoReportWhoseRowsSomebodyStopsWaitingFor) {
    kxdtsSetStandardLogin({.database = SampleDatabase()});
    const TemporaryFolder folder;
    const std::string file = folder / "report.qrf";
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    for (const char* wanted : {"max(n)", "n"}) {
        pzvEditDesign(*painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
            object.need(zve::Section::TABLE)
                .set("retrieve",
                     std::string("WITH RECURSIVE c(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM c) "
                                 "SELECT ") +
                         wanted + ", 1, 1, 1, 1, 1, 1 FROM c");
        });
        const ChooserAnswers name({file});
        const MessageBoxAnswers none;
        During([&] { SendMessage(document, WM_COMMAND, IDM_SAVE_AS_FILE, 0); },
               [](HWND dialog) { Press(dialog, IDCANCEL); });
        EXPECT_TRUE(none.shown().empty()) << none.shown()[0].text;
        PumpMessages();
        EXPECT_FALSE(std::filesystem::exists(file));
        EXPECT_TRUE(IsWindowEnabled(app->frameWindow)) << wanted;
    }
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}

struct WayOut {
    unsigned command;
    const char* file;
};
constexpr WayOut kWaysOut[] = {
    {IDM_SAVE_AS_FILE, "object.qrf"}, {IDM_SAVE_ROWS_AS, "rows.qrf"},      {IDM_SAVE_ROWS_AS, "rows.html"},
    {IDM_SAVE_ROWS_AS, "rows.xml"},   {IDM_PRINT_DEFINITION, "print.pdf"},
};

// Who opens a composite or retrieves it may leave that open.
TEST_F(ProgramTest, LetsRowsGoOutOnlyWithTheReportsWithinThatNeedAnAnswer) {
    kxdtsSetStandardLogin({.database = SampleDatabase()});
    const TemporaryFolder folder;
    const auto answer = [](int button) {
        Meanwhile([button] {
            const HWND dialog = GetActiveWindow();
            const std::string title = GetWindowText(dialog);
            if (title.starts_with("Print")) {
                Press(dialog, print_rows::kPrinter);
                Press(dialog, IDOK);
            }
            if (!title.starts_with("Retrieval Arguments")) return false;
            SetDlgItemText(dialog, control::kFirstArgument, "3000");
            Press(dialog, button);
            return true;
        });
    };
    for (const WayOut& way : kWaysOut) {
        SCOPED_TRACE(way.file);
        const std::string file = folder / way.file;
        PZV_PAINTER* painter = open("sales_overview");
        ASSERT_TRUE(painter);
        pzvEditControls(*painter, PZVSTEP_CHANGE, {&Control(*painter, "zv_salaries")},
                        [](PZV_SAVEDCONTROL& report) { report.unset("nest_arguments"); });
        const MessageBoxAnswers told({IDNO});
        answer(IDCANCEL);
        painter->registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_PREVIEW);
        PumpMessages();
        {
            const CancelledDialogs nobody;  // a host names the file itself
            EXPECT_EQ(zveSendMessage(PreviewOf(*painter), ZVEM_SAVE_ROWS, ZVE_SAVED_REPORT,
                                     reinterpret_cast<LPARAM>((folder / "hosts.qrf").c_str())),
                      0);
        }
        for (const int button : {IDCANCEL, IDOK}) {
            const ChooserAnswers name({file});
            answer(button);
            SendMessage(document, WM_COMMAND, way.command, 0);
            EXPECT_EQ(std::filesystem::exists(file), button == IDOK);
        }
        EXPECT_TRUE(told.shown().empty()) << told.shown()[0].text;
        EXPECT_TRUE(Has(file, ".pdf") || Has(ContentOf(file), "Amelia Garnier"));
        EXPECT_TRUE(close());
    }
}

TEST_F(ReportFile, ShowsItsRowsAgainWhenDeletingThemAllIsTakenBack) {
    PZV_PAINTER* painter = &reopen();
    const std::string before = shown(*painter);
    painter->registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_DATA);
    const MessageBoxAnswers yes({IDYES});
    SendMessage(document, WM_COMMAND, IDM_DELETE_ALL_ROWS, 0);
    PumpMessages();
    EXPECT_TRUE(Has(shown(*painter), "Later"));
    painter->undoStack->Undo();
    PumpMessages();
    EXPECT_EQ(shown(*painter), before);
    painter->modified = true;
    ASSERT_TRUE(pzvSaveInPlace(*painter));
    EXPECT_EQ(shown(reopen()), before);
    EXPECT_TRUE(close());
}
