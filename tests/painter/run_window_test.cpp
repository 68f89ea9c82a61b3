// Objects that run in windows of their own.
#include "views/preview/run_window.h"

#include "control/control.h"
#include "control/dialogs/sort_and_filter.h"
#include "host/commands.h"
#include "painter/parts/design.h"
#include "tests/content.h"
#include "tests/control/running.h"
#include "tests/painter/preview.h"
#include "win32/system.h"
#include "win32/testing_choosers.h"

TEST_F(PreviewTest, RunsAStoredReportInAWindowOfItsOwn) {
    const HWND window =
        PZVT_Create(nullptr, PZVT_RUNSENTRY, {.entry = {"employee_list", SampleLibrary(), 0, {}, 0}}, app);
    ASSERT_TRUE(window);
    document = window;
    PumpMessages();
    EXPECT_EQ(GetWindowText(GetParent(window)), "Zevoform - employee_list");
    const HWND control = pzvFindEngineControl(window);
    const long rows = RowsOf(control);
    EXPECT_GT(rows, 10);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_DELETE));
    PumpMessages();
    EXPECT_EQ(RowsOf(control), rows - 1);
    EXPECT_EQ(zveSendMessage(control, ZVEM_DELETED_COUNT, 0, 0), 1);
    TypeText("Anna Typed");
    const std::string file = GetTempPath() + "typed.qrf";
    {
        const ChooserAnswers chosen({file});
        command(IDM_RUN_SAVE_REPORT_AS);
    }
    EXPECT_NE(ContentOf(file).find("Anna Typed"), std::string::npos);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_RUN_PRINT_PREVIEW));
    PumpMessages();
    EXPECT_EQ(zveDescribe(control, "zevoform.print.preview"), "yes");
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
    EXPECT_EQ(no.shown().size(), 1u);

    const MessageBoxAnswers told;
    EXPECT_FALSE(
        PZVT_Create(nullptr, PZVT_RUNSENTRY, {.entry = {"nothing", SampleLibrary(), 0, {}, 0}}, app));
    ASSERT_EQ(told.shown().size(), 1u);
    EXPECT_EQ(told.shown()[0].text, "Unable to open report nothing.");
    EXPECT_EQ(documents(), 0);
}

TEST_F(PreviewTest, TellsOfGroupsThatSortedRowsSplit) {
    ConfirmArguments({"50000"});
    document = PZVT_Create(nullptr, PZVT_RUNSENTRY,
                           {.entry = {"salaries_by_department", SampleLibrary(), 0, {}, 0}}, app);
    PumpMessages();
    ASSERT_GT(RowsOf(pzvFindEngineControl(document)), 0);
    for (const auto& [by, isSplit] :
         {std::pair("dept_name", false), {"dept_name + string(salary * 0)", false}, {"salary", true}}) {
        Meanwhile([by] {
            const HWND dialog = GetActiveWindow();
            if (GetWindowText(dialog) != "Sort Rows") return false;
            SetDlgItemText(dialog, control::sort_question::kFirstKey, by);
            SendMessage(dialog, WM_COMMAND, IDOK, 0);
            return true;
        });
        const MessageBoxAnswers told;
        command(IDM_RUN_SORT);
        EXPECT_EQ(told.shown().size(), isSplit ? 1u : 0u) << by;
    }
}

TEST_F(PreviewTest, TellsOfGroupsThatAnOrderOfQueryModeSplits) {
    PZV_COMPILED object(zveCompile(
        "release 9;\nzevoform(units=1)\nheader(height=40)\ndetail(height=20)\n"
        "table(column=(type=long name=dept dbname=\"dept_id\") column=(type=char(40) name=name "
        "dbname=\"emp_name\") retrieve=\"SELECT dept_id, emp_name FROM employee ORDER BY dept_id\")\n"
        "group(level=1 header.height=0 trailer.height=0 by=(\"dept\"))\n"
        "button(band=header text=\"Order\" action=\"19\" enabled=yes x=\"1\" y=\"1\" height=\"30\" "
        "width=\"90\" name=order)\n"
        "column(band=detail id=2 name=name tabsequence=1 x=\"1\" y=\"1\" height=\"16\" width=\"90\" "
        "edit.limit=0)\n"));
    ASSERT_TRUE(object);
    document =
        PZVT_Create(nullptr, PZVT_RUNSOBJECT, {.object = std::move(object), .flags = PZVT_RETRIEVES}, app);
    PumpMessages();
    const HWND control = pzvFindEngineControl(document);
    ASSERT_GT(RowsOf(control), 0);
    MouseClick(control, 40, 15);
    PumpMessages();
    const HWND overlay = GetWindow(control, GW_CHILD);
    ASSERT_TRUE(overlay);
    EXPECT_EQ(zveSetItemString(overlay, 1, 2, "A"), 0);
    const MessageBoxAnswers told;
    command(IDM_RETRIEVE);
    EXPECT_EQ(told.shown().size(), 1u);
    command(IDM_RETRIEVE);
    EXPECT_EQ(told.shown().size(), 1u) << "he knows it by now";
}

TEST_F(PreviewTest, SavesRowsOfAReportFileToTheDatabase) {
    const std::string file = GetTempPath() + "kept.qrf";
    const auto run = [&](PZV_OPENREQUEST entry) {
        document = PZVT_Create(nullptr, PZVT_RUNSENTRY, {.entry = std::move(entry)}, app);
        PumpMessages();
        return pzvFindEngineControl(document);
    };
    const HWND retrieved = run({"department_grid", SampleLibrary(), 0, {}, 0});
    ASSERT_EQ(
        zveSendMessage(retrieved, ZVEM_SAVE_ROWS, ZVE_SAVED_REPORT, reinterpret_cast<LPARAM>(file.c_str())),
        0);
    EXPECT_TRUE(close());

    const HWND kept = run({"", file, 0, {}, 0});
    ASSERT_GT(RowsOf(kept), 0);
    zveSetItemString(kept, 1, zveFindColumnRef(kept, "dept_name"), "Money");
    const MessageBoxAnswers yes({IDYES});
    EXPECT_TRUE(close());
    EXPECT_EQ(yes.shown().size(), 1u);
    EXPECT_EQ(inDatabase("SELECT count(*) FROM department WHERE dept_name = 'Money'"), "1");
}

TEST_F(PreviewTest, RunsACompositeOfAReportFileWithTheRowsThatItBrought) {
    const std::string file = GetTempPath() + "composite.qrf";
    {
        const Running running(
            "release 9;\r\nzevoform(units=1 processing=5)\r\ndetail(height=200)\r\n"
            "table(column=(type=char(10) name=a))\r\n"
            "report(band=detail dataobject=\"price_list\" x=\"0\" y=\"0\" width=\"90\" height=\"90\" "
            "name=zv_1)\r\n");
        running.retrieve();
        ASSERT_EQ(zveSendMessage(running.control, ZVEM_SAVE_ROWS, ZVE_SAVED_REPORT,
                                 reinterpret_cast<LPARAM>(file.c_str())),
                  0);
    }
    document = PZVT_Create(nullptr, PZVT_RUNSENTRY, {.entry = {"", file, 0, {}, 0}}, app);
    PumpMessages();
    EXPECT_TRUE(document);
    EXPECT_FALSE(app->transaction) << "others were retrieved";
}

TEST_F(PreviewTest, ReturnsAnObjectToThePainterThatRunsIt) {
    PZV_PAINTER* painter = open("department_grid");
    ASSERT_TRUE(painter);
    const HWND painters = document;
    const std::string before = Written(*painter);
    document = pzvPreview(painters, app, {.object = pzvWrittenObject(*painter), .flags = PZVT_DESIGN});
    ASSERT_TRUE(document);
    PumpMessages();
    zveModify(pzvFindEngineControl(document), "location.width=900");
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_RETURN_TO_PAINTER));
    PumpMessages();
    EXPECT_EQ(documents(), 1);
    EXPECT_EQ(GetMenuState(kxsysGetFrameMenu(app, painters), IDM_RETURN_TO_PAINTER, MF_BYCOMMAND), -1);
    EXPECT_NE(Written(*painter), before);
    painter->undoStack->Undo();
    EXPECT_EQ(Written(*painter), before);
}

TEST_F(PreviewTest, ListsWhatAStoredObjectCanBeAskedFor) {
    const std::string library = SampleLibrary();
    const std::string text = pzvPreviewObjects({&library, 1}, "employee_list");
    EXPECT_TRUE(text.starts_with("zevoform\t"));
    EXPECT_NE(text.find("\nemp_name\t"), std::string::npos);
    EXPECT_EQ(pzvPreviewObjects({&library, 1}, "nothing"), "");
}
