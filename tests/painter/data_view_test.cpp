// The rows that a design keeps, in the view beside it.
#include "control/control.h"
#include "host/commands.h"
#include "painter/editing/edit.h"
#include "tests/painter/preview.h"

TEST_F(PreviewTest, FillsTheDataViewByAStarAsTheDesign) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    pzvEditDesign(*painter, PZVSTEP_CHANGE, [](zve::Object& object) {
        object.need(zve::Section::TABLE).children[2].set("dbname", "employee.status");
        object.need(zve::Section::TABLE).children[3].set("dbname", "employee.dept_id");
    });
    retrieveFrom(*painter,
                 "SELECT * FROM (SELECT emp_id, emp_name, status AS dept_id, dept_id AS asked, "
                 "hire_date, salary FROM employee)");
    painter->registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_DATA);
    PumpMessages();
    const MessageBoxAnswers told;
    command(IDM_RETRIEVE);
    EXPECT_TRUE(told.shown().empty()) << told.shown()[0].text;
    EXPECT_FALSE(painter->object->table.savedRows.empty());
    painter->undoStack->MarkSaved();
}

TEST_F(PreviewTest, KeepsTheDataViewWhileItRetrieves) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    retrieveFrom(*painter, kEndless);
    painter->registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_DATA);
    PumpMessages();
    command(IDM_APPEND_ROW);
    painter->undoStack->MarkSaved();
    const std::string rows = painter->object->table.savedRows;
    const MessageBoxAnswers told;
    Meanwhile([&] {
        if (!isRetrieving()) return false;  // the view may still be opening
        EXPECT_FALSE(close());
        SendMessage(document, WM_COMMAND, IDM_CANCEL_RETRIEVE, 0);
        return true;
    });
    command(IDM_RETRIEVE);
    EXPECT_EQ(painter->object->table.savedRows, rows) << "none came in their place";
    ASSERT_FALSE(told.shown().empty());
    EXPECT_EQ(told.shown()[0].text, "Please cancel or finish retrieve before closing.");
    painter->undoStack->MarkSaved();
    EXPECT_TRUE(close());
}

TEST_F(PreviewTest, KeepsRowsOfTheDataViewAfterARetrievalThatFailed) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    retrieveFrom(*painter, "SELECT iif(emp_id = 4, abs(-9223372036854775807 - 1), emp_id) FROM employee");
    painter->registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_DATA);
    PumpMessages();
    const MessageBoxAnswers told;
    command(IDM_RETRIEVE);
    EXPECT_EQ(told.shown().size(), 1u);
    command(IDM_APPEND_ROW);
    EXPECT_NE(painter->object->table.savedRows, "");
    command(IDM_DELETE_ALL_ROWS);
    EXPECT_EQ(painter->object->table.savedRows, "");
    painter->undoStack->MarkSaved();
    EXPECT_TRUE(close());
}

TEST_F(PreviewTest, SharesRowsWithTheDataView) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const long retrieved = RowsOf(preview(*painter));
    ASSERT_GT(retrieved, 1);
    IVS_PaneManager& panes = *painter->registry->QueryService<IVS_PaneManager>();
    panes.ShowView(PZVIEW_DATA);
    command(IDM_APPEND_ROW);
    EXPECT_EQ(RowsOf(preview(*painter)), retrieved);
    command(IDM_SHAREDATA);
    EXPECT_EQ(RowsOf(preview(*painter)), 1);

    panes.ShowView(PZVIEW_PREVIEW);
    EXPECT_FALSE(ChooseMenuCommand(app->frameWindow, IDM_RETRIEVE)) << "others would come";
    zveSetCurrentCell(preview(*painter), 1, 2);
    SetFocus(preview(*painter));
    TypeText("Shared");
    EXPECT_EQ(zveSendMessage(preview(*painter), ZVEM_ACCEPT_EDIT, 0, 0), 0);
    EXPECT_NE(painter->object->table.savedRows.find("Shared"), std::string::npos);

    panes.ShowView(PZVIEW_DATA);
    command(IDM_SHAREDATA);
    EXPECT_EQ(RowsOf(preview(*painter)), retrieved);
    painter->undoStack->MarkSaved();
    EXPECT_TRUE(close());
}

// The one behind the last cell waits for typing. Who makes an empty row by command wants it.
TEST_F(PreviewTest, KeepsNoRowThatOnlyBeganByItself) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    painter->registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_DATA);
    PumpMessages();
    command(IDM_APPEND_ROW);
    const HWND grid = GetParent(GetFocus());
    const auto beginRow = [&] {
        const long before = RowsOf(grid);
        while (RowsOf(grid) == before && zveSendMessage(grid, ZVEM_CURRENT_ROW, 0, 0) == before)
            KeyPress(VK_TAB);
        EXPECT_EQ(RowsOf(grid), before + 1);
    };
    TypeText("1");
    beginRow();
    const std::string one = "data(1,null,null,null,null,null, )";
    EXPECT_EQ(painter->object->table.savedRows, one);
    TypeText("2");
    beginRow();
    EXPECT_EQ(painter->object->table.savedRows,
              "data(1,null,null,null,null,null, 2,null,null,null,null,null, )");
    command(IDM_UNDO);
    EXPECT_EQ(painter->object->table.savedRows, one);
    EXPECT_EQ(RowsOf(grid), 1);
    command(IDM_APPEND_ROW);
    EXPECT_EQ(painter->object->table.savedRows,
              "data(1,null,null,null,null,null, null,null,null,null,null,null, )");
    painter->undoStack->MarkSaved();
    EXPECT_TRUE(close());
}

// The row that began by itself stands where the one made by command comes back.
TEST_F(PreviewTest, KeepsAnEmptyRowThatCameBack) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    painter->registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_DATA);
    PumpMessages();
    command(IDM_APPEND_ROW);
    const HWND grid = GetParent(GetFocus());
    TypeText("1");
    command(IDM_APPEND_ROW);
    command(IDM_UNDO);
    while (RowsOf(grid) == 1) KeyPress(VK_TAB);
    command(IDM_REDO);
    EXPECT_EQ(RowsOf(grid), 2);
    zveSetCurrentCell(grid, 1, 1);
    TypeText("2");
    KeyPress(VK_TAB);
    EXPECT_EQ(painter->object->table.savedRows,
              "data(2,null,null,null,null,null, null,null,null,null,null,null, )");
    painter->undoStack->MarkSaved();
    EXPECT_TRUE(close());
}
