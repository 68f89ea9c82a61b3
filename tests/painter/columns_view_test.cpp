// The views that show the table's columns and the rows that the object keeps.
#include <algorithm>
#include <fstream>

#include "control/control.h"
#include "database/database.h"
#include "dialogs/columns/column_rows.h"
#include "dialogs/datasource/calls.h"
#include "engine/format/display_format.h"
#include "engine/object/model.h"
#include "generate/data_source.h"
#include "host/commands.h"
#include "painter/commands/command.h"
#include "painter/editing/edit.h"
#include "painter/editing/table_columns.h"
#include "resources/texts.h"
#include "runtime/runtime.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/program.h"
#include "tests/temporary_folder.h"
#include "views/row_undo.h"

namespace {

// The view's window is found by what its grid shows.
HWND GridWith(HWND window, std::string_view column) {
    if (GetClassName(window) == "kxzv90" && zveFindColumnRef(window, column)) return window;
    for (HWND child = GetWindow(window, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT))
        if (const HWND grid = GridWith(child, column)) return grid;
    return nullptr;
}

std::string CellOf(HWND grid, long row, int column) {
    std::string text;
    zveGetItemString(grid, row, column, &text);
    return text;
}
long RowsOf(HWND grid) {
    return static_cast<long>(SendMessage(grid, ZVEM_ROW_COUNT, 0, 0));
}

void Command(HWND grid, unsigned command) {
    SendMessage(GetParent(grid), WM_COMMAND, command, 0);
    PumpMessages();
}

void Enter(HWND grid, long row, int column, const std::string& text) {
    SetFocus(grid);
    zveSetCurrentCell(grid, row, column);
    KeyPress('A', MK_CONTROL);
    TypeText(text);
    SendMessage(grid, ZVEM_ACCEPT_EDIT, 0, 0);
    PumpMessages();
}

const std::string& RowsIn(const PZV_PAINTER& painter) {
    return painter.object->source->object.savedRows;
}

}  // namespace

TEST_F(ProgramTest, LookingAtColumnsAndDataChangesNothing) {
    PZV_PAINTER* painter = open("price_list");
    ASSERT_TRUE(painter);
    const HWND columns = GridWith(document, "validation");
    const HWND data = GridWith(document, "unit_price");
    ASSERT_TRUE(columns && data);
    EXPECT_EQ(CellOf(columns, 2, 1), "product_name");
    EXPECT_EQ(CellOf(data, 1, 2), "Desk lamp \"Lux\"");
    for (const HWND grid : {columns, data}) {
        SetFocus(grid);
        SendMessage(grid, ZVEM_GO_TO_ROW, 0, 3);
        PumpMessages();
    }
    SetFocus(painter->surface);
    EXPECT_FALSE(painter->undoStack->CanUndo());
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, TypesShowAgainAfterThePaneWasWide) {
    ASSERT_TRUE(open("employee_list"));
    const HWND columns = GridWith(document, "validation");
    ASSERT_TRUE(columns);
    for (const int width : {300, 1600, 800, 400, 1600, 500}) {
        MoveWindow(GetParent(columns), 0, 0, width, 200, true);
        PumpMessages();
        EXPECT_EQ(zveDescribe(columns, "zevoform.horizontalscrollposition"), "0") << width;
        EXPECT_EQ(zveDescribe(columns, "zevoform.horizontalscrollposition2"),
                  zveDescribe(columns, "var_type.x"))
            << width;
    }
}

TEST_F(ProgramTest, ACellThatRefusesItsTextKeepsDialogsAwayAndTheDocumentOpen) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    const HWND columns = GridWith(document, "validation");
    ASSERT_TRUE(columns);
    SetFocus(columns);
    zveSetCurrentCell(columns, 2, PZVCELL_VALIDATION);
    KeyPress('A', MK_CONTROL);
    TypeText("emp_id (");
    const CancelledDialogs dialogs;
    const MessageBoxAnswers boxes;
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_FILTER));
    PumpMessages();
    EXPECT_EQ(boxes.shown().size(), 1u);
    EXPECT_EQ(zveGetEditText(columns), "emp_id (");
    EXPECT_FALSE(close());
    EXPECT_EQ(zveGetEditText(columns), "emp_id (");
    KeyPress(VK_ESCAPE);
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, EnterConfirmsAValueOfTheLastColumnAndAddsNoOther) {
    PZV_PAINTER* painter = open("price_list");
    ASSERT_TRUE(painter);
    const HWND columns = GridWith(document, "validation");
    SetFocus(columns);
    zveSetCurrentCell(columns, 4, PZVCELL_INITIAL);
    TypeText("5");
    KeyPress(VK_RETURN);
    PumpMessages();
    EXPECT_EQ(painter->object->table.columns.back().initial, "5");
    EXPECT_EQ(RowsOf(columns), 4);
    KeyPress(VK_RETURN);
    PumpMessages();
    EXPECT_EQ(RowsOf(columns), 4);
    zveSetCurrentCell(columns, 2, 1);
    Command(columns, IDM_ROW);
    TypeText("more");
    KeyPress(VK_RETURN);
    PumpMessages();
    EXPECT_EQ(RowsOf(columns), 5);
    painter->undoStack->MarkSaved();
}

TEST_F(ProgramTest, AnInitialValueIsNoNameThatSeveralEntriesHave) {
    const TemporaryFolder folder;
    const std::string file = folder / "a.srz";
    std::ofstream(file)
        << "release 9;zevoform(units=1 )detail(height=20 )table(column=(type=long name=dept )unbound=\"yes\")"
           "column(band=detail id=1 name=dept x=\"0\" y=\"0\" width=\"90\" height=\"16\" "
           "ddzv.name=department_grid ddzv.displaycolumn=location ddzv.datacolumn=dept_id )";
    kxdtsSetStandardLogin({.database = SampleDatabase()});
    document = kxsysOpenObject(app, file);
    const PZV_PAINTER* painter = pzvPainterIn(document);
    ASSERT_TRUE(painter);
    EXPECT_EQ(pzvInitialValue(*painter, "Porto", 1), "400");
    EXPECT_EQ(pzvInitialValue(*painter, "500", 1), "500");
    EXPECT_FALSE(pzvInitialValue(*painter, "Lyon", 1));
}

TEST_F(ProgramTest, AnInitialValueMeansTheSameInEveryCountry) {
    PZV_PAINTER* painter = open("price_list");
    ASSERT_TRUE(painter);
    const HWND columns = GridWith(document, "validation");
    constexpr int kPrice = 4;
    const auto initial = [&] { return painter->object->table.columns[kPrice - 1].initial; };
    const zve::FormatSettings before = zve::formatSettings();
    kxvmUseLocaleFormats("de_DE");
    Enter(columns, kPrice, PZVCELL_INITIAL, "100.000");
    EXPECT_EQ(initial(), "100000");
    Enter(columns, kPrice, PZVCELL_INITIAL, "1.234,5");
    EXPECT_EQ(initial(), "1234.5");
    EXPECT_EQ(CellOf(columns, kPrice, PZVCELL_INITIAL), "1234,5");
    {
        const MessageBoxAnswers boxes;
        Enter(columns, kPrice, PZVCELL_INITIAL, "cheap");
        EXPECT_EQ(boxes.shown().size(), 1u);
        KeyPress(VK_ESCAPE);
    }
    EXPECT_EQ(initial(), "1234.5");
    Enter(columns, kPrice, PZVCELL_INITIAL, "null");
    EXPECT_EQ(initial(), "null");
    zve::setFormatSettings(before);
    for (int step = 0; step < 3; ++step) painter->undoStack->Undo();
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, AnInitialValueIsTheEntryOfTheListThatPeopleName) {
    kxdtsSetStandardLogin({.database = SampleDatabase()});
    PZV_PAINTER* painter = open("employee_card");
    ASSERT_TRUE(painter);
    const HWND columns = GridWith(document, "validation");
    const auto column = [&](std::string_view name) {
        return painter->object->source->object.columnNumber(name);
    };
    constexpr struct {
        const char *column, *typed, *kept;
    } kCases[] = {{"sex", "Female", "F"},      {"sex", "male", "M"},      {"sex", "F", "F"},
                  {"dept_id", "Sales", "500"}, {"dept_id", "500", "500"}, {"salary", "0.25", "0.25"}};
    for (const auto& [name, typed, kept] : kCases) {
        Enter(columns, column(name), PZVCELL_INITIAL, typed);
        EXPECT_EQ(painter->object->table.columns[static_cast<std::size_t>(column(name)) - 1].initial, kept)
            << typed;
        painter->undoStack->Undo();
    }
    const MessageBoxAnswers boxes;
    Enter(columns, column("salary"), PZVCELL_INITIAL, "0.255");  // more decimals than it has
    EXPECT_EQ(boxes.shown().size(), 1u);
    KeyPress(VK_ESCAPE);
    EXPECT_TRUE(close());
    kxdtsSetStandardLogin({});
}

// A format for numbers would stand there itself in place of each text.
TEST_F(ProgramTest, AColumnOfAnotherTypeLosesItsFormatInTheSameStep) {
    PZV_PAINTER* painter = open("price_list");
    ASSERT_TRUE(painter);
    constexpr int kPrice = 4;
    const auto format = [&] {
        const auto& controls = painter->controls;
        const auto field = std::ranges::find_if(controls, [](const auto& each) {
            return each.second->kind == PZV_KIND::COLUMN && each.second->number("id") == kPrice;
        });
        return std::string(field->second->value("format"));
    };
    const std::string before = format();
    ASSERT_NE(before, "[general]");
    pzvRetypeTableColumn(*painter, kPrice, "long");
    EXPECT_EQ(format(), before);
    pzvRetypeTableColumn(*painter, kPrice, "char(20)");
    EXPECT_EQ(format(), "[general]");
    painter->undoStack->Undo();
    EXPECT_EQ(format(), before);
    EXPECT_EQ(painter->object->source->object.tableColumn(kPrice)->value("type"), "long");
    painter->undoStack->Undo();
    EXPECT_FALSE(painter->undoStack->CanUndo());
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, DataSourceLeadsToTheColumnsOfAnObjectWithoutSelect) {
    kxsysProfileSetString(app, "Zevoform", "Layout\\Default", "KXTR{0 KXTB{0 ZVLO{0 }0 }100 }");
    PZV_PAINTER* painter = open("price_list");
    ASSERT_TRUE(painter);
    const PZV_COMMAND& dataSource = *pzvFindCommand(IDM_DATA_SOURCE);
    ASSERT_FALSE(GridWith(document, "validation"));
    ASSERT_TRUE(pzvIsCommandEnabled(*painter, dataSource));
    dataSource.run(*painter, {IDM_DATA_SOURCE});
    PumpMessages();
    EXPECT_TRUE(GridWith(document, "validation"));
    EXPECT_FALSE(pzvIsCommandEnabled(*painter, dataSource));
    // A procedure's call isn't shown there.
    pzvEditDesign(*painter, PZVSTEP_CHANGE, [](zve::Object& object) {
        pzvSetSource(object.need(zve::Section::TABLE), "1 execute prices;1 ", {});
    });
    ASSERT_TRUE(pzvIsCommandEnabled(*painter, dataSource));
    KX_TRANSACTION transaction;
    ASSERT_TRUE(kxvmDbConnect(transaction, {.database = ":memory:", .create = true}));
    app->transaction = &transaction;
    During([&] { return dataSource.run(*painter, {IDM_DATA_SOURCE}), true; },
           [](HWND dialog) {
               EXPECT_TRUE(GetDlgItem(dialog, calls::kText));
               Press(dialog, IDCANCEL);
           });
    app->transaction = nullptr;
    painter->undoStack->Undo();
}

TEST_F(ProgramTest, ColumnsAreAddedRenamedAndDeletedWithAllThatNamesThem) {
    PZV_PAINTER* painter = open("price_list");
    ASSERT_TRUE(painter);
    const HWND grid = GridWith(document, "validation");
    const std::string rows = RowsIn(*painter);
    const long count = RowsOf(grid);

    SetFocus(grid);
    zveSetCurrentCell(grid, 2, 1);
    Command(grid, IDM_ROW);
    ASSERT_EQ(RowsOf(grid), count + 1);
    EXPECT_EQ(CellOf(grid, 2, 1), "name_1");
    EXPECT_EQ(CellOf(grid, 3, 1), "product_name");
    EXPECT_EQ(Control(*painter, "product_name").number("id"), 3) << "its control shows the same column";
    EXPECT_EQ(CellOf(GridWith(document, "unit_price"), 1, 3), "Desk lamp \"Lux\"") << "no kept row is lost";
    TypeText("colour");
    SendMessage(grid, ZVEM_ACCEPT_EDIT, 0, 0);
    EXPECT_EQ(CellOf(grid, 2, 1), "colour") << "its own name takes the place of the proposed one";

    Enter(grid, 3, 1, "product");
    EXPECT_EQ(Control(*painter, "product").number("id"), 3);
    {
        const MessageBoxAnswers boxes;
        Enter(grid, 3, 1, "Product");
        EXPECT_TRUE(boxes.shown().empty()) << "it is called so itself";
        EXPECT_EQ(CellOf(grid, 3, 1), "product");
        Enter(grid, 3, 1, "category");
        EXPECT_EQ(boxes.shown().size(), 1u) << "another column is called so";
        EXPECT_EQ(zveGetEditText(grid), "category") << "the person can go on with it";
        KeyPress(VK_ESCAPE);
    }
    Command(grid, IDM_DELETE_ROW);
    EXPECT_EQ(RowsOf(grid), count);
    EXPECT_THROW(Control(*painter, "product"), std::out_of_range);

    for (int step = 0; step < 4; ++step) painter->undoStack->Undo();
    EXPECT_FALSE(painter->undoStack->CanUndo());
    EXPECT_EQ(RowsIn(*painter), rows);
    EXPECT_EQ(Control(*painter, "product_name").number("id"), 2);
    EXPECT_EQ(CellOf(grid, 2, 1), "product_name");
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, RulesAreConditionsAndTheirMessagesTexts) {
    PZV_PAINTER* painter = open("price_list");
    ASSERT_TRUE(painter);
    const HWND grid = GridWith(document, "validation");
    const auto column = [&] { return painter->object->table.columns[1]; };
    const MessageBoxAnswers boxes;
    Enter(grid, 2, PZVCELL_VALIDATION, "1 = 1");
    EXPECT_EQ(column().validation, "1 = 1");
    Enter(grid, 2, PZVCELL_VALIDATION, "   ");
    EXPECT_EQ(column().validation, "");
    Enter(grid, 2, PZVCELL_MESSAGE, "'No ' + getText()");
    EXPECT_TRUE(boxes.shown().empty());
    Enter(grid, 2, PZVCELL_MESSAGE, "5");
    ASSERT_EQ(boxes.shown().size(), 1U);
    EXPECT_EQ(boxes.shown()[0].text, "Validation message must result in a string.");
    KeyPress(VK_ESCAPE);
    EXPECT_EQ(column().validationMessage, "'No ' + getText()");
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, KeptRowsAreEditedAndTakenBack) {
    PZV_PAINTER* painter = open("price_list");
    ASSERT_TRUE(painter);
    const std::string rows = RowsIn(*painter);
    painter->registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_DATA);
    const HWND grid = GridWith(document, "unit_price");
    Enter(grid, 2, 2, "Lamp");
    EXPECT_NE(RowsIn(*painter).find("2,\"Lamp\""), std::string::npos);
    EXPECT_EQ(painter->undoStack->UndoDescription(), "Data Item Change");
    EXPECT_EQ(GridWith(document, "unit_price"), grid) << "the person's place stays";
    Command(grid, IDM_ROW);
    EXPECT_EQ(RowsOf(grid), 6);
    EXPECT_EQ(painter->undoStack->UndoDescription(), "Data Insert Row");
    Command(grid, IDM_DELETE_ALL_ROWS);
    EXPECT_EQ(RowsIn(*painter), "");
    for (int step = 0; step < 3; ++step) painter->undoStack->Undo();
    EXPECT_EQ(RowsIn(*painter), rows);
    EXPECT_EQ(CellOf(grid, 2, 2), "Floor lamp");
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, KeptRowsThatAreAddedAboveOthersFollowEachOther) {
    PZV_PAINTER* painter = open("price_list");
    ASSERT_TRUE(painter);
    painter->registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_DATA);
    const HWND grid = GridWith(document, "unit_price");
    zveSetCurrentCell(grid, 2, 2);
    Command(grid, IDM_ROW);
    for (const char* name : {"Lamp", "Vase"}) {
        const LRESULT row = zveSendMessage(grid, ZVEM_CURRENT_ROW, 0, 0);
        zveSetCurrentCell(grid, row, 2);
        TypeText(name);
        while (zveSendMessage(grid, ZVEM_CURRENT_ROW, 0, 0) == row) KeyPress(VK_TAB);
    }
    EXPECT_EQ(CellOf(grid, 2, 2) + CellOf(grid, 3, 2) + CellOf(grid, 4, 2), "LampVase");
    EXPECT_EQ(CellOf(grid, 5, 2), "Floor lamp");
    painter->undoStack->MarkSaved();
    EXPECT_TRUE(close());
}

// The design has them: a filter of the preview takes none of them away.
TEST_F(ProgramTest, ThePreviewChangesKeptRows) {
    PZV_PAINTER* painter = open("price_list");
    ASSERT_TRUE(painter);
    const HWND grid = GridWith(document, "unit_price");
    pzvEditDesign(*painter, PZVSTEP_CHANGE, [](zve::Object& object) {
        object.need(zve::Section::TABLE).set("filter", "category = 'Lighting'");
    });
    pzvEditControls(*painter, PZVSTEP_CHANGE, {&Control(*painter, "product_name")},
                    [](PZV_SAVEDCONTROL& control) {
                        control.set("tabsequence", "10");
                        control.set("edit.displayonly", "no");
                    });
    IVS_PaneManager& panes = *painter->registry->QueryService<IVS_PaneManager>();
    panes.ShowView(PZVIEW_PREVIEW);
    const auto preview = [&] {
        PumpMessagesUntil([&] { return pzvAsk(pzvPublisherOf(*painter), PZVE_PREVIEW) != 0; });
        return reinterpret_cast<HWND>(pzvAsk(pzvPublisherOf(*painter), PZVE_PREVIEW));
    };
    ASSERT_TRUE(preview() && grid);
    EXPECT_EQ(RowsOf(preview()), 2);
    Enter(preview(), 2, 2, "Lamp");
    EXPECT_EQ(CellOf(grid, 2, 2), "Lamp");
    EXPECT_EQ(RowsOf(grid), 5);
    EXPECT_NE(RowsIn(*painter).find("Notebook"), std::string::npos);
    painter->undoStack->Undo();
    EXPECT_EQ(CellOf(preview(), 2, 2), "Floor lamp");
    EXPECT_EQ(CellOf(grid, 2, 2), "Floor lamp");

    // A new row keeps its place among the others, however they are sorted here.
    panes.ShowView(PZVIEW_PREVIEW);
    zveSetCurrentCell(preview(), 2, 2);
    SendMessage(document, WM_COMMAND, IDM_ROW, 0);
    const std::string rows = RowsIn(*painter);
    pzvEditDesign(*painter, PZVSTEP_CHANGE, [](zve::Object& object) {
        object.need(zve::Section::TABLE).set("filter", "");
        object.need(zve::Section::TABLE).set("sort", "unit_price D");
    });
    EXPECT_EQ(zveAllSavedRows(preview()), rows);
    for (int step = 0; step < 2; ++step) painter->undoStack->Undo();

    panes.ShowView(PZVIEW_DATA);
    Enter(grid, 1, 2, "Torch");
    EXPECT_EQ(CellOf(preview(), 1, 2), "Torch");
    panes.ShowView(PZVIEW_PREVIEW);
    SendMessage(document, WM_COMMAND, IDM_DELETE_ALL_ROWS, 0);
    EXPECT_EQ(RowsOf(grid), 3) << "those that the preview doesn't show stay";
    painter->undoStack->Undo();
    EXPECT_EQ(CellOf(preview(), 1, 2), "Torch") << "one step brings all of them back";
}

// Rows that no design keeps, such as those of a preview.
namespace {

struct Panes final : IVS_PaneManager {
    void SetViewFactory(std::shared_ptr<IVS_ViewFactory>) override {}
    void ShowView(std::string_view) override {}
    bool SetLayout(std::string_view) override { return false; }
    std::string GetLayout() const override { return {}; }
    bool FilterMessage(UINT, WPARAM, LPARAM, LRESULT*) override { return false; }
    bool FindView(const IVS_ViewWindow*) const override { return isOpen; }
    void SetLayoutKey(std::string_view, std::string_view) override {}
    void SetLayoutObserver(std::function<void()>) override {}
    bool isOpen = true;
};

}  // namespace

TEST_F(ProgramTest, RowsOfAViewHaveUndoStepsOfTheirOwn) {
    PZV_PAINTER* painter = open("price_list");
    ASSERT_TRUE(painter);
    const HWND grid = GridWith(document, "unit_price");
    KXServiceRegistry registry(painter->registry);
    const auto panes = std::make_shared<Panes>();
    registry.RegisterService<IVS_PaneManager>(panes);
    const PZV_ROWVIEW view{registry, nullptr, GetParent(grid)};
    const auto all = [&] { return zveDescribe(grid, "zevoform.syntax.data"); };
    const std::string before = all();

    const auto one = CKXWS_ZevoformUndoDeleteRow::Create(view, 3, texts::kPreviewDeleteRowStep);
    EXPECT_EQ(one->Describe(), "Preview Delete Row");
    EXPECT_EQ(one->Redo(), S_OK);
    EXPECT_EQ(RowsOf(grid), 4);
    EXPECT_EQ(one->Undo(), S_OK);
    EXPECT_EQ(all(), before);

    const auto changed = CKXWS_ZevoformUndoItemChange::Create(view, {1, 2, zve::Value(), std::string("Lamp")},
                                                              texts::kPreviewEditStep);
    EXPECT_EQ(changed->Redo(), S_OK);
    EXPECT_EQ(CellOf(grid, 1, 2), "Lamp");
    EXPECT_EQ(changed->Undo(), S_OK);
    EXPECT_EQ(zveGetItemStringLength(grid, 1, 2), ZVE_NO_VALUE);

    panes->isOpen = false;
    EXPECT_EQ(changed->Redo(), E_FAIL);
    EXPECT_EQ(CellOf(grid, 1, 2), "");
}
