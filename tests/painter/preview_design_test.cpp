// The preview while its design changes, and what people do in the preview to the design.
#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fstream>

#include "control/control.h"
#include "control/dialogs/arguments.h"
#include "generate/save.h"
#include "host/commands.h"
#include "host/database_session.h"
#include "host/frame/program.h"
#include "painter/editing/apply_select.h"
#include "painter/editing/edit.h"
#include "painter/editing/erase.h"
#include "painter/editing/groups.h"
#include "painter/editing/host_pages.h"
#include "painter/editing/rich_text_design.h"
#include "painter/parts/design.h"
#include "richtext/richtext.h"
#include "tests/content.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/preview.h"
#include "tests/temporary_folder.h"
#include "win32/system.h"
#include "win32/testing_choosers.h"

TEST_F(PreviewTest, TellsOfSplitGroupsOnceRowsShowThem) {
    PZV_PAINTER* painter = open("salaries_by_department");
    ASSERT_TRUE(painter);
    const MessageBoxAnswers told;
    PZV_SORTPAGE page = pzvSortPageOf(*painter, 0);
    page.keys = {{"salary", false}};
    EXPECT_TRUE(pzvInvokeGroupSortUpdate(*painter, page));
    EXPECT_TRUE(told.shown().empty());
    painter->registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_PREVIEW);
    ConfirmArguments({"50000"});
    command(IDM_RETRIEVE);
    ASSERT_TRUE(preview(*painter));
    ASSERT_EQ(told.shown().size(), 1u);
    EXPECT_EQ(told.shown()[0].text.find("Unless the rows come sorted by dept_name, status,"), 0u);
}

TEST_F(PreviewTest, FollowsTheDesignAndKeepsRowsAndUndo) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    const auto giveBorder = [&](const char* border) {
        pzvEditControls(*painter, PZVSTEP_CHANGE, {&Control(*painter, "emp_name")},
                        [&](PZV_SAVEDCONTROL& control) { control.set("border", border); });
    };
    giveBorder("2");
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND first = preview(*painter);
    ASSERT_TRUE(first);
    EXPECT_TRUE(GetFocus() == first || IsChild(first, GetFocus())) << "who opens it types into its rows";
    const long rows = RowsOf(first);
    EXPECT_GT(rows, 10);
    EXPECT_EQ(zveDescribe(first, "emp_name.border"), "2");

    SendMessage(document, WM_COMMAND, IDM_LAST_PAGE, 0);
    EXPECT_EQ(zveSendMessage(first, ZVEM_CURRENT_ROW, 0, 0), rows);
    SendMessage(document, WM_COMMAND, IDM_FIRST_PAGE, 0);
    EXPECT_EQ(zveSendMessage(first, ZVEM_CURRENT_ROW, 0, 0), 1);

    EXPECT_TRUE(Shows(first, "Research"));
    painter->undoStack->Undo();
    const HWND second = preview(*painter);
    EXPECT_NE(zveDescribe(second, "emp_name.border"), "2");
    EXPECT_EQ(RowsOf(second), rows);
    EXPECT_TRUE(painter->undoStack->CanRedo());
    EXPECT_TRUE(Shows(second, "Research")) << "departments are still named, not numbered";
    const MessageBoxAnswers none;
    EXPECT_TRUE(close());
    EXPECT_TRUE(none.shown().empty());
}

TEST_F(PreviewTest, AsksOnlyWhenNoDialogIsOpen) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    ASSERT_TRUE(control);
    zveSetItemString(control, 1, 2, "Ada Example");
    retrieveFrom(*painter, painter->object->table.retrieve + " WHERE emp_id < 5");
    During([&] { return MessageBox(app->frameWindow, "First things first.", "", MB_OK); },
           [&](HWND dialog) {
               PumpFor(600);
               EXPECT_EQ(GetActiveWindow(), dialog);
               EXPECT_TRUE(IsWindow(control));
           });
    const MessageBoxAnswers no({IDNO});
    EXPECT_EQ(RowsOf(preview(*painter)), 4);
    EXPECT_EQ(no.shown().size(), 1u);
    EXPECT_TRUE(close());
}

// Who keeps his rows works on with them.
TEST_F(PreviewTest, AsksOnceForADesignWhetherUnsavedRowsMayGo) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    const auto typeInto = [&](long row) {
        SetFocus(control);
        zveSetCurrentCell(control, row, 2);
        TypeText("A");
        KeyPress(VK_TAB);
        PumpFor(300);
    };
    const MessageBoxAnswers cancel({IDCANCEL, IDCANCEL});
    typeInto(1);
    retrieveFrom(*painter, std::string(painter->object->table.retrieve) + " WHERE emp_id < 5");
    typeInto(2);
    typeInto(3);
    EXPECT_EQ(cancel.shown().size(), 1u);
    command(IDM_UPDATE);
    EXPECT_LT(RowsOf(preview(*painter)), 5);
    EXPECT_EQ(cancel.shown().size(), 1u);
}

// Of the two columns only the person knows whether one took the other's place.
TEST_F(PreviewTest, NeverSavesWhatWasTypedIntoAnotherColumnOfTheTable) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter && ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    const long row = zveSendMessage(control, ZVEM_INSERT_ROW, 0, 0);
    for (const auto& [column, value] :
         std::initializer_list<std::pair<const char*, const char*>>{{"emp_id", "9999"},
                                                                    {"emp_name", "Ada Example"},
                                                                    {"status", "A"},
                                                                    {"dept_id", "100"},
                                                                    {"hire_date", "2026-01-02"},
                                                                    {"salary", "12345"}})
        zveSetItemString(control, row, zveFindColumnRef(control, column), value);
    changeElsewhere("ALTER TABLE employee ADD COLUMN bonus DECIMAL(10,2)");
    changeElsewhere("ALTER TABLE employee DROP COLUMN salary");
    const MessageBoxAnswers answers({IDYES, IDOK});
    std::string select = painter->object->table.retrieve;
    select.replace(select.find("salary"), 6, "bonus");
    ASSERT_TRUE(pzvApplySelect(*painter, painter->designWindow, select, {}));
    PumpFor(500);
    ASSERT_EQ(answers.shown().size(), 2u);
    EXPECT_TRUE(answers.shown()[1].text.find("salary") != std::string::npos) << answers.shown()[1].text;
    EXPECT_EQ(inDatabase("SELECT count(*) FROM employee WHERE bonus IS NOT NULL"), "0");
}

TEST_F(PreviewTest, TellsOnceThatNewColumnsNeedSheetsOfTheirOwn) {
    const MessageBoxAnswers told;  // what an order or a filter still names
    PZV_PAINTER* painter =
        openWithPreview(GetTempPath() + "wide.srz", ContentOf("samples/employee_list.srz"));
    ASSERT_TRUE(painter);
    const std::string paperIsFull = LoadString(zvResources(), texts::kPaperIsFull);
    struct Case {
        const char* columns;
        const char* count;
        bool tells;
    };
    constexpr Case kCases[] = {
        {"emp_id", "1", false},
        {"emp_id, sex", "2", false},
        {"emp_id, sex, emp_name, notes, photo_file, status, salary", "7", true},
        {"emp_id, sex, emp_name, notes, photo_file, status, salary, hire_date", "8", false},
        {"emp_id", "1", false},
        {"emp_id, sex, emp_name, notes, photo_file, status, salary", "7", true}};
    command(IDM_RETRIEVE);
    for (const auto& [columns, count, tells] : kCases) {
        SCOPED_TRACE(columns);
        const std::string select = std::string("SELECT ") + columns + " FROM employee";
        ASSERT_TRUE(pzvApplySelect(*painter, painter->designWindow, select, {}));
        PumpMessagesUntil([&] {
            return zveDescribe(preview(*painter), "zevoform.column.count") == count && !isRetrieving();
        });
        EXPECT_GT(zveSendMessage(preview(*painter), ZVEM_ROW_COUNT, 0, 0), 0);
        EXPECT_EQ(host::ActiveDocument()->message == paperIsFull, tells);
    }
    command(IDM_RETRIEVE);
    EXPECT_NE(host::ActiveDocument()->message, paperIsFull);
}

TEST_F(PreviewTest, SaysNothingOfThePaperWhereACrosstabPrintsNoNewColumns) {
    const MessageBoxAnswers told;
    PZV_PAINTER* painter =
        openWithPreview(GetTempPath() + "crosstab.srz", ContentOf("samples/sales_crosstab.srz"));
    ASSERT_TRUE(painter);
    std::string select = painter->object->table.retrieve, more = "SELECT ";
    for (const char* name : {"one", "two", "three", "four"})
        more += '\'' + std::string(60, 'a') + "' AS " + name + ", ";
    select.replace(select.find("SELECT "), 7, more);
    command(IDM_RETRIEVE);
    ASSERT_TRUE(pzvApplySelect(*painter, painter->designWindow, select, {}));
    EXPECT_NE(host::ActiveDocument()->message, LoadString(zvResources(), texts::kPaperIsFull));
    command(IDM_RETRIEVE);
    PumpMessagesUntil([&] {
        return zveDescribe(preview(*painter), "zevoform.table.select").find("three") != std::string::npos &&
               zveSendMessage(preview(*painter), ZVEM_ROW_COUNT, 0, 0) > 0;
    });
    EXPECT_EQ(zveDescribe(preview(*painter), "evaluate('pagecountacross()', 1)"), "1");
}

TEST_F(PreviewTest, AsksAgainForRowsThatWereKeptFromANewDesignBeforeAReportIsSaved) {
    const TemporaryFolder folder;
    const std::string report = folder / "report.qrf";
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter && ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    zveSetItemString(control, 1, 2, "Typed here");
    const MessageBoxAnswers answers({IDCANCEL, IDCANCEL, IDYES});
    retrieveFrom(*painter, std::string(painter->object->table.retrieve) + " WHERE emp_id > 0");
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (answers.shown().empty() && std::chrono::steady_clock::now() < end) PumpMessages();
    for (const bool agrees : {false, true}) {
        const ChooserAnswers file({report});
        EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_SAVE_AS_FILE));
        PumpMessages();
        EXPECT_EQ(std::filesystem::exists(report), agrees);
    }
    EXPECT_EQ(answers.shown().size(), 3u);
    EXPECT_NE(ContentOf(report).find("Typed here"), std::string::npos);
}

TEST_F(PreviewTest, TakesWhatIsBeingTypedBeforeTheDesignChanges) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    ASSERT_TRUE(control);
    SetFocus(control);
    zveSetCurrentCell(control, 1, 2);
    KeyPress('A', MK_CONTROL);
    TypeText("Aaron");
    pzvEditControls(*painter, PZVSTEP_CHANGE, {&Control(*painter, "emp_name")},
                    [](PZV_SAVEDCONTROL& changed) { changed.set("border", "2"); });
    EXPECT_EQ(zveDescribe(preview(*painter), "emp_name.border"), "2");
    std::string name;
    zveGetItemString(control, 1, 2, &name);
    EXPECT_EQ(name, "Aaron");
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}

TEST_F(PreviewTest, KeepsUnsavedRowsWhenTheirOrderIsDesignedAnew) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    ASSERT_TRUE(preview(*painter));
    zveSetItemString(preview(*painter), 1, 2, "0 first");
    pzvEditDesign(*painter, PZVSTEP_CHANGE,
                  [](zve::Object& object) { object.need(zve::Section::TABLE).set("sort", "emp_name D "); });
    const HWND sorted = preview(*painter);
    std::string last;
    zveGetItemString(sorted, RowsOf(sorted), 2, &last);
    EXPECT_EQ(last, "0 first");
    EXPECT_EQ(zveSendMessage(sorted, ZVEM_MODIFIED_COUNT, 0, 0), 1);
    const MessageBoxAnswers no({IDNO, IDNO});
    EXPECT_TRUE(close());
}

TEST_F(PreviewTest, TellsWhenItCannotSort) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    ASSERT_TRUE(preview(*painter));
    EXPECT_EQ(zveStatusText(preview(*painter)), "");
    const auto invalid = "Sort or GroupSort is invalid. The rows are not sorted by it.";
    const auto sortBy = [&](const char* order) {
        pzvEditDesign(*painter, PZVSTEP_CHANGE,
                      [&](zve::Object& object) { object.need(zve::Section::TABLE).set("sort", order); });
        return zveStatusText(preview(*painter));
    };
    const auto statusBar = [] {
        const std::string picture = GetTempPath() + "status.png";
        EXPECT_TRUE(SaveWindowPicture(host::TheProgram()->statusBar, picture));
        return ContentOf(picture);
    };
    EXPECT_EQ(sortBy("emp_name A "), "");
    const std::string sorted = statusBar();
    EXPECT_EQ(sortBy("gone A "), invalid) << "of the rows that were there";
    EXPECT_NE(statusBar(), sorted);
    painter->undoStack->Undo();
    EXPECT_EQ(zveStatusText(preview(*painter)), "");
    EXPECT_EQ(statusBar(), sorted);
    EXPECT_EQ(sortBy("gone A "), invalid);
    command(IDM_RETRIEVE);
    EXPECT_EQ(zveStatusText(preview(*painter)), invalid) << "of those that came";
    painter->undoStack->Undo();
    EXPECT_EQ(zveStatusText(preview(*painter)), "");
    EXPECT_TRUE(close());
}

TEST_F(PreviewTest, SortsAsTheDesignSaysByTheEndOfASort) {
    const std::string file = GetTempPath() + "many.srz";
    std::ofstream(file)
        << "release 9;zevoform(units=0 )detail(height=90 )table(column=(type=long name=n "
           "dbname=\"n\" ) retrieve=\"WITH RECURSIVE c(n) AS (SELECT 1 UNION ALL SELECT n + 1 "
           "FROM c WHERE n < 100000) SELECT n FROM c\" )column(band=detail id=1 name=n "
           "x=\"0\" y=\"0\" width=\"99\" height=\"90\" )";
    document = kxsysOpenObject(app, file);
    PZV_PAINTER* painter = pzvPainterIn(document);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    const auto sort = [&](const char* order) {
        pzvEditDesign(*painter, PZVSTEP_CHANGE,
                      [&](zve::Object& object) { object.need(zve::Section::TABLE).set("sort", order); });
    };
    static std::function<void(std::uintptr_t)> whileItSorts;
    whileItSorts = [&](std::uintptr_t timer) {
        if (!zveDescribe(control, "zevoform.table.sort").starts_with("mod")) return;
        KillTimer(nullptr, timer);
        sort("n D ");
        pzvAsk(pzvPublisherOf(*painter), PZVE_QUERYKEPTROWS);  // as a save does
    };
    SetTimer(nullptr, 0, 1, [](HWND, UINT, std::uintptr_t timer, DWORD) { whileItSorts(timer); });
    sort("mod(n * 7, 100003) A ");
    std::string first;
    zveGetItemString(preview(*painter), 1, 1, &first);
    EXPECT_EQ(first, "100000");
    std::filesystem::remove(file);
}

// As a retrieval would bring them.
TEST_F(PreviewTest, PutsGroupsInOrderWhenTheyAreDesignedAnew) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const auto order = [&] {
        const HWND control = preview(*painter);
        std::string names, name;
        for (long row = 1; row <= 20; ++row) {
            zveGetItemString(control, row, 2, &name);
            names += name + '\n';
        }
        return names;
    };
    const std::string before = order();
    pzvCreateGroup(*painter, {"dept_id"});
    EXPECT_EQ(order(), before);
    pzvEditDesign(*painter, PZVSTEP_CHANGE, [](zve::Object& object) {
        object.need(zve::Section::GROUP).set("sort", "sum(salary for group 1) D");
    });
    const std::string sorted = order();
    EXPECT_NE(sorted, before);
    command(IDM_RETRIEVE);
    EXPECT_EQ(order(), sorted);
    painter->undoStack->Undo();
    EXPECT_EQ(order(), before);
}

TEST_F(PreviewTest, KeepsUnsavedRowsThatWereRetrievedWithArguments) {
    PZV_PAINTER* painter = open("employee_card");
    ASSERT_TRUE(painter);
    ConfirmArguments({"3"});
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    ASSERT_EQ(RowsOf(preview(*painter)), 1);
    zveSetItemString(preview(*painter), 1, 2, "Ada Example");
    pzvEditDesign(*painter, PZVSTEP_CHANGE,
                  [](zve::Object& object) { object.need(zve::Section::DETAIL).set("color", "255"); });
    painter->undoStack->MarkSaved();
    const HWND changed = preview(*painter);
    ASSERT_TRUE(changed);
    EXPECT_EQ(zveSendMessage(changed, ZVEM_MODIFIED_COUNT, 0, 0), 1);

    // Rows that can't be written aren't saved, whatever the person answers.
    zveModify(changed, "zevoform.readonly=yes");
    {
        const MessageBoxAnswers yes({IDYES});
        EXPECT_FALSE(close());
        ASSERT_EQ(yes.shown().size(), 2u);
        EXPECT_EQ(yes.shown()[1].text, "The object is read-only.\nNo rows were saved.");
    }
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}

TEST_F(PreviewTest, KeepsRowsAndTheReportsInThemWhenTheDesignChanges) {
    PZV_PAINTER* painter = open("department_staff");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    ASSERT_TRUE(preview(*painter));
    const LRESULT nested = zveSendMessage(preview(*painter), ZVEM_NESTED_COUNT, 0, 0);
    ASSERT_GT(nested, 0);
    zveSetCurrentCell(preview(*painter), 5, 2);
    changeElsewhere("UPDATE department SET dept_name = 'Later'");
    changeElsewhere("UPDATE employee SET emp_name = 'Newcomer'");

    const auto giveReport = [&](const std::function<void(PZV_SAVEDCONTROL&)>& change) {
        pzvEditControls(*painter, PZVSTEP_CHANGE, {&Control(*painter, "zv_staff")}, change);
    };
    const auto shows = [&](const char* text) { return Shows(preview(*painter), text); };
    pzvEditDesign(*painter, PZVSTEP_CHANGE,
                  [](zve::Object& object) { object.need(zve::Section::DETAIL).set("color", "255"); });
    EXPECT_EQ(zveSendMessage(preview(*painter), ZVEM_NESTED_COUNT, 0, 0), nested);
    EXPECT_EQ(zveSendMessage(preview(*painter), ZVEM_CURRENT_ROW, 0, 0), 5);
    EXPECT_FALSE(shows("Newcomer"));
    giveReport([](PZV_SAVEDCONTROL& report) { report.set("nest_arguments", "((\"dept_id + 0\"))"); });
    EXPECT_FALSE(shows("Newcomer")) << "the values are the same";
    EXPECT_TRUE(shows("Hired"));

    giveReport([](PZV_SAVEDCONTROL& report) { report.set("nest_arguments", "((\"200\"))"); });
    EXPECT_TRUE(shows("Newcomer"));
    giveReport([](PZV_SAVEDCONTROL& report) { report.set("dataobject", "department_grid"); });
    EXPECT_FALSE(shows("Hired"));
    EXPECT_TRUE(shows("Later")) << "the other report has its rows";
    painter->undoStack->Undo();
    EXPECT_TRUE(shows("Hired"));
    EXPECT_FALSE(shows("Later")) << "the rows are those that were retrieved";
    Click(*painter, "zv_staff");
    pzvDeleteSelected(*painter);
    EXPECT_FALSE(shows("Hired"));
    painter->undoStack->Undo();
    EXPECT_TRUE(shows("Hired"));
    EXPECT_EQ(zveSendMessage(preview(*painter), ZVEM_CURRENT_ROW, 0, 0), 5);
    kxdtsDisconnect(app);
    painter->undoStack->Undo();
    EXPECT_TRUE(shows("Hired"));
}

TEST_F(PreviewTest, StaysWhereSomebodyHasScrolledWhenTheDesignChanges) {
    struct {
        const char* entry;
        int pages = 1;
    } const cases[] = {{"employee_list"},
                       {"department_staff"},
                       {"customer_labels"},     // they show on pages
                       {"sales_overview", 6}};  // its one row goes on over several
    for (const auto& [entry, pages] : cases) {
        PZV_PAINTER* painter = open(entry);
        ASSERT_TRUE(painter);
        painter->registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_PREVIEW);
        if (pages > 1) zveModify(preview(*painter), "zevoform.print.preview=yes");
        for (int page = 0; page < pages; ++page) SendMessage(preview(*painter), WM_VSCROLL, SB_PAGEDOWN, 0);
        SendMessage(preview(*painter), WM_VSCROLL, SB_LINEUP, 0);
        const int place = GetScrollPos(preview(*painter), SB_VERT);
        ASSERT_GT(place, 0);
        pzvEditDesign(*painter, PZVSTEP_CHANGE,
                      [](zve::Object& object) { object.need(zve::Section::DETAIL).set("color", "255"); });
        EXPECT_EQ(GetScrollPos(preview(*painter), SB_VERT), place) << entry;
    }
}

TEST_F(PreviewTest, LeavesWhatAPersonDidThereWhenTheDesignChanges) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter && ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    SetFocus(control);
    zveModify(control, "zevoform.zoom=200");
    zveSendMessage(control, ZVEM_SELECT_ROW, 1, 3);
    zveSetCurrentCell(control, 2, 2);
    SendMessage(control, WM_HSCROLL, MAKEWPARAM(SB_THUMBPOSITION, 3000), 0);
    KeyPress(VK_HOME);
    const auto done = [&] {
        int first = -1, last = -1;
        SendMessage(GetFocus(), EM_GETSEL, reinterpret_cast<WPARAM>(&first), reinterpret_cast<LPARAM>(&last));
        const std::string selected = zveDescribe(control, "zevoform.selected.data");
        return std::tuple(GetScrollPos(control, SB_HORZ), first, last, selected,
                          zveDescribe(control, "zevoform.zoom"));
    };
    const auto before = done();
    EXPECT_GT(std::get<0>(before), 0);
    pzvEditControls(*painter, PZVSTEP_CHANGE, {&Control(*painter, "salary")},
                    [](PZV_SAVEDCONTROL& changed) { changed.set("border", "2"); });
    ASSERT_EQ(zveDescribe(preview(*painter), "salary.border"), "2");
    EXPECT_EQ(done(), before);
}

TEST_F(PreviewTest, ShowsTheFieldInWhichAPersonIsAsItIsDesignedNow) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter && ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    SetFocus(control);
    zveSetCurrentCell(control, 2, 2);
    TypeText("Aaron");
    const auto fieldWith = [&](zve::PropertyId property, const char* value) {
        pzvEditControls(*painter, PZVSTEP_CHANGE, {&Control(*painter, "emp_name")},
                        [&](PZV_SAVEDCONTROL& changed) { changed.set(property, value); });
        return reinterpret_cast<HWND>(zveSendMessage(preview(*painter), ZVEM_EDITOR, 0, 0));
    };
    const HWND aligned = fieldWith("alignment", "1");
    EXPECT_TRUE(GetWindowLong(aligned, GWL_STYLE) & ES_RIGHT);
    EXPECT_EQ(GetFocus(), fieldWith("edit.case", "upper"));
    TypeText("x");
    EXPECT_EQ(GetWindowText(GetFocus()), "AaronX") << "the next letter replaces nothing";
    const struct {
        zve::PropertyId property;
        const char *no, *yes;
    } entries[] = {{"protect", "1", "0"}, {"tabsequence", "0", "10"}, {"visible", "0", "1"}};
    for (const auto& [property, no, yes] : entries) {
        EXPECT_FALSE(fieldWith(property, no)) << zve::nameOf(property);
        EXPECT_TRUE(fieldWith(property, yes)) << zve::nameOf(property);
    }
}

TEST_F(PreviewTest, EndsLinesOfALetterWhereThePaperEndsNow) {
    PZV_PAINTER* painter = open("welcome_letter");
    ASSERT_TRUE(painter);
    const auto heightWith = [&](zve::PropertyId property, const char* value) {
        pzvEditDesign(*painter, PZVSTEP_CHANGE,
                      [&](zve::Object& object) { object.need(zve::Section::OBJECT).set(property, value); });
        HWND text = GetWindow(preview(*painter), GW_CHILD);
        while (text && GetClassName(text) != "KXRTC80") text = GetWindow(text, GW_HWNDNEXT);
        return richtext::GetTextHeight(text);
    };
    painter->registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_PREVIEW);
    const int before = heightWith("richtext.wordwrap", "no");  // at the window's edge
    EXPECT_GT(heightWith("print.margin.right", "5500"), before);
}

// Who designs has the status line in sight, and perhaps not that letter.
TEST_F(PreviewTest, TellsWhichLetterKeepsItsWordsWhenTheDesignHasOthersThere) {
    PZV_PAINTER* painter = open("welcome_letter");
    ASSERT_TRUE(painter && ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const auto type = [](HWND window, const char* words) {
        SetFocus(window);
        KeyPress(VK_HOME, MK_CONTROL);
        TypeText(words);
    };
    type(preview(*painter), "My ");
    type(painter->object->richText->active(), "Hello ");
    const auto told = [] { return host::ActiveDocument()->message; };
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!told().starts_with("Row") && std::chrono::steady_clock::now() < end) PumpMessages();
    EXPECT_EQ(told(), "Row 1 keeps its own wording where the design was changed");
}

TEST_F(PreviewTest, ShowsReportsInTheRowsAsTheyWereSavedLast) {
    const TemporaryFolder folder;
    const std::string own = (folder / "own.kxl").string();
    std::filesystem::copy_file(SampleLibrary(), own);
    kxvmLibListSet({own});
    const auto openOwn = [&](const char* entry) {
        document = kxsysOpenObject(app, kxvmLibJoinName(own, entry));
        PumpMessages();
        return pzvPainterIn(document);
    };
    ASSERT_TRUE(kxvmLibObjectSave(
        *kxvmLibOpen(own), "around",
        {"release 9;\r\nzevoform(processing=5)\r\ndetail(height=900 height.autosize=yes)\r\n"
         "table(unbound=yes)\r\nreport(band=detail dataobject=\"department_staff\" name=zv_1 "
         "height.autosize=yes height=800 width=2800)\r\n",
         {},
         {},
         {}}));
    PZV_PAINTER* shown = openOwn("staff_list");
    PZV_PAINTER* outer = openOwn("department_staff");
    ASSERT_TRUE(shown && outer);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    ASSERT_TRUE(preview(*outer));
    ASSERT_TRUE(pzvSaveInPlace(*shown));  // the report's width follows
    ASSERT_FALSE(Shows(preview(*outer), "Colleague"));
    outer->undoStack->MarkSaved();
    PZV_PAINTER* around = openOwn("around");
    ASSERT_TRUE(around && Shows(preview(*around), "Name"));

    pzvEditControls(*shown, PZVSTEP_CHANGE, {&Control(*shown, "emp_name_t")},
                    [](PZV_SAVEDCONTROL& title) { title.set("text", "Colleague"); });
    ASSERT_TRUE(pzvSaveInPlace(*shown));
    EXPECT_TRUE(Shows(preview(*outer), "Colleague"));
    EXPECT_TRUE(Shows(preview(*around), "Colleague")) << "a report within a report";
    EXPECT_FALSE(pzvHasChanges(*outer)) << "its own design is the same";
}

TEST_F(PreviewTest, KeepsUnsavedRowsWhenAReportInThemWasSavedAndAsksForThemOnlyInFront) {
    const TemporaryFolder folder;
    const std::string own = (folder / "own.kxl").string();
    std::filesystem::copy_file(SampleLibrary(), own);
    {
        const KX_LIBRARYPTR library = kxvmLibOpen(own);
        KX_LIBOBJECT object = *kxvmLibObjectRead(*library, "department_staff");
        const std::string_view asNeeded = "retrieve.asneeded=yes";
        object.source.replace(object.source.find(asNeeded), asNeeded.size(), "update=\"department\"");
        ASSERT_TRUE(kxvmLibObjectSave(*library, "department_staff", {object.source, {}, {}, {}, 0}));
    }
    kxvmLibListSet({own});
    const auto openOwn = [&](const char* entry) {
        document = kxsysOpenObject(app, kxvmLibJoinName(own, entry));
        PumpMessages();
        return pzvPainterIn(document);
    };
    PZV_PAINTER* inner = openOwn("staff_list");
    PZV_PAINTER* outer = openOwn("department_staff");
    ASSERT_TRUE(inner && outer && ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    ASSERT_TRUE(preview(*outer));
    zveSetItemString(preview(*outer), 1, 2, "Research");
    const LRESULT before = bringForward(inner);

    const MessageBoxAnswers no({IDNO});
    pzvEditControls(*inner, PZVSTEP_CHANGE, {&Control(*inner, "emp_name_t")},
                    [](PZV_SAVEDCONTROL& title) { title.set("text", "Colleague"); });
    ASSERT_TRUE(pzvSaveInPlace(*inner));
    bringForward(outer);
    EXPECT_TRUE(Shows(preview(*outer), "Colleague"));
    EXPECT_EQ(zveSendMessage(preview(*outer), ZVEM_MODIFIED_COUNT, 0, 0), 1);
    bringForward(inner);
    retrieveFrom(*outer, "SELECT dept_id, dept_name, 'Nowhere' FROM department");
    PumpFor(500);
    EXPECT_EQ(front(), before);
    EXPECT_TRUE(no.shown().empty());
    bringForward(outer);
    EXPECT_TRUE(Shows(preview(*outer), "Nowhere"));
    EXPECT_EQ(no.shown().size(), 1u);
}

TEST_F(PreviewTest, TellsOnceWhatACellRefusesAndNotFromBehind) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter && ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    constexpr int kSalary = 6;
    SetFocus(preview(*painter));
    zveSetCurrentCell(preview(*painter), 1, kSalary);
    TypeText("x");
    const MessageBoxAnswers told;
    pzvEditControls(*painter, PZVSTEP_CHANGE, {&Control(*painter, "emp_name_t")},
                    [](PZV_SAVEDCONTROL& title) { title.set("text", "Colleague"); });
    const PZV_PAINTER* other = open("phone_list");  // as a host does
    ASSERT_TRUE(other);
    const LRESULT before = front();
    const std::size_t count = told.shown().size();
    PumpFor(500);
    EXPECT_EQ(before, reinterpret_cast<LRESULT>(GetParent(other->documentWindow)));
    EXPECT_EQ(front(), before);
    EXPECT_EQ(told.shown().size(), count);
}

TEST_F(PreviewTest, GivesColumnsTheWidthAndPlaceThatTheyGotByMouse) {
    PZV_PAINTER* painter = open("department_grid");
    ASSERT_TRUE(painter);
    pzvEditDesign(*painter, PZVSTEP_CHANGE, [](zve::Object& object) {
        object.need(zve::Section::OBJECT).set("grid.columnmove", "yes");
        object.need(zve::Section::OBJECT).set("row.resize", "1");
    });
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    ASSERT_TRUE(control);
    kxDrawZoom(painter->surface, 50);  // also while the design is only looked at
    const std::string before = Written(*painter);
    // A person sees pixels; the object counts in units of its own.
    const auto edge = [&](const char* name, bool right) {
        const KXDRAW_PLACE place = kxDrawGetGobPlace(painter->surface, Control(*painter, name).gob);
        return right ? place.rect.right : place.rect.left;
    };
    const auto dragTo = [&](POINT from, POINT to) {
        MousePress(control, from.x, from.y);
        for (int step = 1; step <= 4; ++step)
            MouseMove(control, from.x + (to.x - from.x) * step / 4, from.y + (to.y - from.y) * step / 4);
        MouseRelease(control, to.x, to.y);
        PumpMessages();
    };
    const auto drag = [&](int from, int to) { dragTo({from, 5}, {to, 5}); };
    // What is chosen for the rows stays with them.
    DEVMODE printer = zvePrinterOf(control);
    printer.dmOrientation = DMORIENT_LANDSCAPE;
    zveUsePrinter(control, printer);
    ASSERT_EQ(zveSendMessage(control, ZVEM_SET_FILTER, 0, reinterpret_cast<LPARAM>("dept_id > 0")), 0);
    const int width = edge("location", true) - edge("location", false);
    drag(edge("location", true), edge("location", true) + 40);
    EXPECT_EQ(edge("location", true) - edge("location", false), width + 40);
    EXPECT_EQ(edge("location_t", true) - edge("location_t", false), width + 40);
    const int first = edge("location", false);
    drag(edge("dept_name", false) + 20, first + 2);
    EXPECT_EQ(edge("dept_name", false), first);
    EXPECT_EQ(edge("dept_name_t", false), first);
    const std::vector<KXDRAW_BANDPLACE> bands = kxDrawGetSectionPlaces(painter->surface);
    const auto detail = std::ranges::find(bands, painter->object->detail, &KXDRAW_BANDPLACE::section);
    const int height = detail->end - detail->top;
    const int rowEnd = height + (detail == bands.begin() ? 0 : bands[0].end - bands[0].top);
    dragTo({60, rowEnd}, {60, rowEnd + 10});
    EXPECT_EQ(pzvSaveDesign(*painter).bandHeights[static_cast<std::size_t>(detail - bands.begin())],
              height + 10);
    const std::string moved = Written(*painter);
    EXPECT_EQ(preview(*painter), control) << "it shows this already";

    EXPECT_EQ(painter->undoStack->UndoDescription(), "Preview Layout Change");
    // The one before them was done in the design.
    for (int step = 0; step < 4; ++step) command(IDM_UNDO);
    EXPECT_EQ(Written(*painter), before);
    for (int step = 0; step < 3; ++step) command(IDM_REDO);
    EXPECT_EQ(Written(*painter), moved);

    // What is typed after a step was taken back is what Redo brings again.
    command(IDM_UNDO);
    const std::string narrower = Written(*painter);
    constexpr int kName = 3;
    const auto name = [&] {
        std::string text;
        zveGetItemString(control, 1, kName, &text);
        return text;
    };
    zveSetCurrentCell(control, 1, kName);
    SetFocus(control);
    TypeText("Anna");
    zveSendMessage(control, ZVEM_ACCEPT_EDIT, 0, 0);
    EXPECT_FALSE(SendMessage(GetFocus(), EM_CANUNDO, 0, 0)) << "the view takes it back";
    command(IDM_UNDO);
    EXPECT_NE(name(), "Anna");
    command(IDM_REDO);
    EXPECT_EQ(name(), "Anna");
    EXPECT_EQ(Written(*painter), narrower);
}

TEST_F(PreviewTest, ShowsThePicturesOfItsRowsWhereTheObjectWasSaved) {
    const TemporaryFolder former, folder;
    std::ofstream(folder / "a.svg") << "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"9\" height=\"9\"/>";
    PZV_PAINTER* painter = openWithPreview(
        former / "list.srz",
        "release 9;zevoform(units=1 )detail(height=20 )table(column=(type=char(9) name=a )unbound=\"yes\")"
        "data(\"a.svg\",)column(band=detail id=1 name=a bitmapname=yes x=\"0\" y=\"0\" width=\"9\" "
        "height=\"9\" )");
    ASSERT_TRUE(painter);
    EXPECT_FALSE(Shows(preview(*painter), "data:image"));
    painter->fileName = folder / "list.srz";
    ASSERT_TRUE(pzvSaveInPlace(*painter));
    EXPECT_TRUE(Shows(preview(*painter), "data:image"));
}

TEST_F(PreviewTest, BeginsAnewWithAnotherObject) {
    PZV_PAINTER* painter = open("employee_card");
    ASSERT_TRUE(painter);
    ConfirmArguments({"3"});
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND former = preview(*painter);
    ASSERT_EQ(RowsOf(former), 1);
    zveModify(former, "zevoform.zoom=50");
    painter->saveTarget = "planned.kxl(planned)";
    std::string asked;
    Meanwhile([&] {
        const HWND dialog = GetActiveWindow();
        if (!GetWindowText(dialog).starts_with("Retrieval Arguments")) return false;
        asked = GetDlgItemText(dialog, control::kFirstArgument);
        SetDlgItemText(dialog, control::kFirstArgument, "4");
        SendMessage(dialog, WM_COMMAND, IDOK, 0);
        return true;
    });
    const ChooserAnswers file({std::filesystem::absolute("samples/employee_card.srz").string()});
    command(IDM_OPEN_FILE);
    const HWND control = preview(*painter);
    ASSERT_TRUE(control);
    std::string number;
    zveGetItemString(control, 1, 1, &number);
    EXPECT_EQ(std::pair(asked, number), std::pair(std::string(), std::string("4")));
    EXPECT_EQ(zveDescribe(control, "zevoform.zoom"), "100");
    EXPECT_EQ(painter->saveTarget, "");
}
