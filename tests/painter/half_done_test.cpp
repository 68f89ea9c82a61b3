// Commands on the preview's rows while something there is half done: a cell holds what it can't take, or
// query mode covers the rows.
#include <fstream>

#include "control/window/control_window.h"
#include "dialogs/columns/column_rows.h"
#include "host/commands.h"
#include "host/testing_propertyview.h"
#include "painter/commands/command.h"
#include "tests/control/long_work.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/program.h"
#include "tests/temporary_folder.h"

namespace {

// Views are found by what they show.
HWND FindWithin(HWND parent, const std::function<bool(HWND)>& isIt) {
    for (HWND window = GetWindow(parent, GW_CHILD); window; window = GetWindow(window, GW_HWNDNEXT)) {
        if (isIt(window)) return window;
        if (const HWND found = FindWithin(window, isIt)) return found;
    }
    return nullptr;
}
HWND FindGrid(HWND document, std::string_view column, HWND preview) {
    return FindWithin(document, [&](HWND window) {
        return GetClassName(window) == "kxzv90" && window != preview && zveFindColumnRef(window, column) != 0;
    });
}
HWND FindProperties(HWND document, std::string_view row) {
    return FindWithin(document, [&](HWND window) { return !IsRectEmpty(PropertyRowRect(window, row)); });
}

class HalfDone : public ProgramTest {
  public:
    HalfDone() {
        kxdtsSetStandardLogin({.database = SampleDatabase()});
        painter = open("employee_list");
        EXPECT_TRUE(painter && ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
        control = PreviewOf(*painter);
        SetFocus(control);
    }
    void command(unsigned id) const {
        SendMessage(document, WM_COMMAND, id, 0);
        PumpMessages();
    }
    long rows() const { return zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0); }
    HWND queryMode() const { return control::ControlWindow::of(control)->query.overlay(); }
    void askInTheList() const { control::ControlWindow::of(control)->query.toggle(control::Asked::Criteria); }
    void typeWrongSalary(long row) const {
        ASSERT_EQ(zveSetCurrentCell(control, row, zveFindColumnRef(control, "salary")), 0);
        TypeText("much");
    }

    PZV_PAINTER* painter = nullptr;
    HWND control = nullptr;
};

}  // namespace

TEST_F(HalfDone, TakesBackWhatQueryModeCovers) {
    const long before = rows();
    command(IDM_DELETE_ROW);
    ASSERT_EQ(rows(), before - 1);
    askInTheList();
    ASSERT_TRUE(queryMode());
    command(IDM_UNDO);
    EXPECT_EQ(rows(), before);
    EXPECT_FALSE(IsWindow(queryMode())) << "the person sees it";
    askInTheList();
    command(IDM_REDO);
    EXPECT_EQ(rows(), before - 1);

    // What is asked there has to be mended first.
    askInTheList();
    ASSERT_EQ(zveSetCurrentCell(queryMode(), 1, 1), 0);
    TypeText("many");
    const MessageBoxAnswers told;
    command(IDM_UNDO);
    EXPECT_EQ(told.shown().size(), 1u);
    EXPECT_TRUE(IsWindow(queryMode()));
    command(IDM_SELECT_ALL);
    TypeText("7");
    command(IDM_UNDO);
    EXPECT_EQ(rows(), before);
}

TEST_F(HalfDone, EditsCriteriaByMenuAsByKeys) {
    askInTheList();
    TypeText("7");
    command(IDM_SELECT_ALL);
    command(IDM_COPY);
    command(IDM_PASTE);
    command(IDM_PASTE);
    EXPECT_EQ(zveGetEditText(queryMode()), "77");
}

TEST_F(HalfDone, OpensNoDialogOverAnEntryToMend) {
    typeWrongSalary(2);
    const MessageBoxAnswers told;
    for (const unsigned id : {IDM_FIND, IDM_ZOOM_20012, IDM_IMPORT, IDM_PRINT_DEFINITION})
        During([&] { return command(id), 0; }, [&](HWND) { ADD_FAILURE() << id; });
    EXPECT_FALSE(told.shown().empty());
}

TEST_F(HalfDone, DeletesAnEntryWithAllRows) {
    const long before = rows();
    typeWrongSalary(3);
    const MessageBoxAnswers none;
    command(IDM_DELETE_ALL_ROWS);
    EXPECT_EQ(rows(), 0);
    command(IDM_UNDO);
    EXPECT_EQ(rows(), before);
    EXPECT_EQ(zveSendMessage(control, ZVEM_CURRENT_ROW, 0, 0), 3);
    EXPECT_TRUE(none.shown().empty());
}

// They come while he works with the first ones, and are put in order at the end.
TEST_F(HalfDone, GoesOnWhereSomebodyIsWhenAllRowsHaveCome) {
    const int name = zveFindColumnRef(control, "emp_name");
    for (const char* sort : {"", "emp_name D "}) {
        zveSendMessage(control, ZVEM_SET_SORT, 0, reinterpret_cast<LPARAM>(sort));
        std::string was;
        const AtFirstLook look([&] {
            if (rows() < 50) return false;
            zveSetCurrentCell(control, 40, name);
            zveGetItemString(control, 40, 1, &was);
            TypeText("Half");
            return true;
        });
        zveSendMessage(control, ZVEM_RETRIEVE, 1, 0);
        std::string is;
        const long row = zveSendMessage(control, ZVEM_CURRENT_ROW, 0, 0);
        zveGetItemString(control, row, 1, &is);
        EXPECT_EQ(is, was) << sort;
        EXPECT_EQ(zveGetEditText(control), "Half") << sort;
        EXPECT_GE(row, std::stol(zveDescribe(control, "zevoform.firstrowonpage"))) << sort;
        EXPECT_LE(row, std::stol(zveDescribe(control, "zevoform.lastrowonpage"))) << sort;
    }
}

TEST_F(HalfDone, TakesBackWhatSomebodyIsTyping) {
    const int name = zveFindColumnRef(control, "emp_name");
    std::string before, after;
    zveGetItemString(control, 1, name, &before);
    EXPECT_FALSE(ChooseMenuCommand(app->frameWindow, IDM_UNDO));
    ASSERT_EQ(zveSetCurrentCell(control, 1, name), 0);
    TypeText("Half");
    EXPECT_EQ(pzvSteps(*painter).UndoDescription(), "Preview Edit Change");
    EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_UNDO));
    PumpMessages();
    zveGetItemString(control, 1, name, &after);
    EXPECT_EQ(after, before);
    EXPECT_EQ(zveGetEditText(control), before);
    EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_REDO));
    PumpMessages();
    zveGetItemString(control, 1, name, &after);
    EXPECT_EQ(after, "Half");
}

TEST_F(HalfDone, UndoNamesAndTakesBackWhatIsTypedIntoTheDesign) {
    painter = open("price_list");
    ASSERT_TRUE(painter);
    const HMENU menu = kxsysGetFrameMenu(app, document);
    const auto undoText = [&] {
        SendMessage(document, WM_INITMENU, reinterpret_cast<WPARAM>(menu), 0);
        return GetMenuString(menu, IDM_UNDO, MF_BYCOMMAND);
    };
    const auto typeIntoGrid = [&](const char* view, std::string_view column, int cell) {
        painter->registry->QueryService<IVS_PaneManager>()->ShowView(view);
        const HWND grid = FindGrid(document, column, PreviewOf(*painter));
        SetFocus(grid);
        zveSetCurrentCell(grid, 2, cell);
        TypeText("7");
    };
    const auto typeProperty = [&](std::string_view name, const char* text = "7") {
        SetFocus(painter->surface);
        const HWND view = FindProperties(document, name);
        const RECT row = PropertyRowRect(view, name);
        MouseClick(view, row.right - 60, (row.top + row.bottom) / 2);
        TypeText(text);
    };
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[&] { typeIntoGrid(PZVIEW_COLUMNS, "validation", PZVCELL_INITIAL); },
         "&Undo Property Change\tCtrl+Z"},
        {[&] { typeIntoGrid(PZVIEW_DATA, "unit_price", 1); }, "&Undo Data Item Change\tCtrl+Z"},
        {[&] { typeProperty("Print.DocumentName"); }, "&Undo Document Name\tCtrl+Z"},
    };
    const std::string before = undoText();
    for (const auto& [type, name] : cases) {
        SCOPED_TRACE(name);
        type();
        EXPECT_EQ(undoText(), name);
        command(IDM_UNDO);
        EXPECT_TRUE(painter->undoStack->IsSaved());
        SetFocus(painter->surface);
        EXPECT_EQ(undoText(), before);
        EXPECT_TRUE(painter->undoStack->CanRedo()) << "it was a step";
    }
    typeProperty("Print.DocumentName");
    typeProperty("Print.Margin.Left", "x");
    command(IDM_UNDO);
    EXPECT_EQ(undoText(), "&Undo Document Name\tCtrl+Z") << "a refused text was none";
}

// Most rows wait in the database until somebody scrolls to them.
TEST_F(HalfDone, TakesAChangeBackAlsoAfterMoreRowsHaveCome) {
    const TemporaryFolder folder;
    const std::string file = folder / "waiting.srz";
    std::ofstream(file)
        << "release 9;zevoform(units=1)detail(height=20)table(column=(type=long name=n dbname=\"n\") "
           "retrieve.asneeded=yes retrieve=\"WITH RECURSIVE c(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM c "
           "WHERE n < 5000) SELECT n FROM c\")column(band=detail id=1 tabsequence=10 name=n x=\"0\" y=\"0\" "
           "width=\"99\" height=\"18\" edit.limit=0)";
    document = kxsysOpenObject(app, file);
    painter = pzvPainterIn(document);
    ChooseMenuCommand(app->frameWindow, IDM_PREVIEW);
    control = PreviewOf(*painter);
    ASSERT_LT(rows(), 1000);
    SetFocus(control);
    ASSERT_EQ(zveSetCurrentCell(control, 2, 1), 0);
    TypeText("7");
    KeyPress(VK_DOWN);
    command(IDM_LAST_PAGE);
    ASSERT_EQ(rows(), 5000);
    command(IDM_UNDO);
    std::string text;
    zveGetItemString(control, 2, 1, &text);
    EXPECT_EQ(text, "2");
}
