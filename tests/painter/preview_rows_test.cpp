// People change rows in the preview, take that back and save it.
#include <filesystem>
#include <fstream>
#include <sstream>

#include "control/all_rows.h"
#include "control/control.h"
#include "generate/save.h"
#include "host/commands.h"
#include "host/frame/program.h"
#include "painter/editing/edit.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/preview.h"
#include "views/preview/run_window.h"
#include "win32/system.h"
#include "win32/testing_choosers.h"

TEST_F(PreviewTest, KeysAddRowsOnlyWhereAPersonCanType) {
    const std::pair<const char*, bool> cases[] = {{"phone_list", false}, {"order_entry", true}};
    for (const auto& [name, types] : cases) {
        PZV_PAINTER* painter = open(name);
        ASSERT_TRUE(painter);
        ChooseMenuCommand(app->frameWindow, IDM_PREVIEW);  // the second object opens with it
        const HWND control = preview(*painter);
        ASSERT_TRUE(control);
        const long rows = RowsOf(control);
        zveSendMessage(control, ZVEM_GO_TO_ROW, 0, rows);
        MouseClick(control, 2, 2);
        SetFocus(control);
        for (int i = 0; i < 8 && RowsOf(control) == rows; ++i) KeyPress(VK_TAB);
        EXPECT_EQ(RowsOf(control) > rows, types) << name;
        const MessageBoxAnswers no({IDNO});
        EXPECT_TRUE(close());
    }
}

TEST_F(PreviewTest, AsksBeforeOtherRowsTakeThePlaceOfUnsavedOnes) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    ASSERT_TRUE(control);
    std::string before, now;
    zveGetItemString(control, 1, 2, &before);
    const auto name = [&] { return zveGetItemString(preview(*painter), 1, 2, &now), now; };
    const auto type = [&] {
        SetFocus(preview(*painter));
        zveSetCurrentCell(preview(*painter), 1, 2);
        KeyPress('A', MK_CONTROL);
        TypeText("Aaron");
    };
    type();
    {
        const MessageBoxAnswers cancel({IDCANCEL, IDCANCEL});
        command(IDM_RETRIEVE);
        EXPECT_FALSE(pzvMayRowsGo(pzvPublisherOf(*painter)));
        EXPECT_EQ(cancel.shown().size(), 2u);
        // Their own database can come again without a question: there they can be saved.
        const KX_DBLOGIN own = app->transaction->login;
        EXPECT_EQ(pzvAsk(pzvPublisherOf(*painter), PZVE_QUERYROWSGO, reinterpret_cast<WPARAM>(&own)), 0);
        EXPECT_EQ(cancel.shown().size(), 2u);
        EXPECT_EQ(name(), "Aaron");
    }
    const MessageBoxAnswers no({IDNO, IDNO});
    command(IDM_RETRIEVE);
    EXPECT_EQ(name(), before);
    EXPECT_EQ(no.shown().size(), 1u);

    // As when another object is opened here, or another database: that is asked once.
    type();
    EXPECT_TRUE(pzvMayRowsGo(pzvPublisherOf(*painter)));
    pzvPublisherOf(*painter).Publish(nullptr, PZVE_STYLECHANGE, 0, 0);
    EXPECT_EQ(name(), before);
    EXPECT_EQ(no.shown().size(), 2u);
}

// A row grows with what was written there, but only when a press elsewhere takes it.
TEST_F(PreviewTest, APressMeansWhatLayUnderThePointer) {
    const PZV_PAINTER* painter = openWithPreview(GetTempPath() + "growing.srz", R"(release 9;
zevoform(units=1)
detail(height=20 height.autosize=yes)
summary(height=20)
table(column=(type=char(99) name=note) column=(type=char(1) name=paid values="Paid	Y/	N/") unbound=yes)
data("a","N","b","N","c","N",)
column(band=detail id=1 name=note tabsequence=10 x="0" y="2" height="16" width="60" height.autosize=yes)
column(band=detail id=2 name=paid tabsequence=20 x="70" y="2" height="16" width="60" checkbox.text="Paid" checkbox.on="Y" checkbox.off="N")
button(band=summary name=b_add text="Add" enabled=yes action="11" x="70" y="2" height="16" width="60")
)");
    ASSERT_TRUE(painter);
    const HWND control = preview(*painter);
    const auto text = [&](long row, int column) {
        std::string cell;
        zveGetItemString(control, row, column, &cell);
        return cell;
    };
    const auto writeMuch = [&](long row) {
        SetFocus(control);
        zveSetCurrentCell(control, row, 1);
        TypeText("Paid by his sister in May");
    };
    writeMuch(1);
    MouseClick(control, 78, 50);
    EXPECT_EQ(text(2, 2) + text(3, 2), "NY");
    zveSetItemString(control, 1, 1, "a");
    writeMuch(3);
    MouseClick(control, 100, 70);
    PumpMessages();
    EXPECT_EQ(RowsOf(control), 4);
    writeMuch(1);
    MouseClick(control, 200, 10);  // on the white beside it, to see what comes of it
    EXPECT_EQ(text(1, 1), "Paid by his sister in May");
    writeMuch(2);
    const HWND panes = GetParent(GetParent(control));
    RECT room;
    GetClientRect(control, &room);
    POINT besideTabs{room.right - 5, -10};
    ClientToScreen(control, &besideTabs);
    ScreenToClient(panes, &besideTabs);
    MouseClick(panes, besideTabs.x, besideTabs.y);
    EXPECT_EQ(text(2, 1), "Paid by his sister in May");
}

TEST_F(PreviewTest, TakesChangesOfRowsBackApartFromTheDesign) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    ASSERT_TRUE(control);
    const long rows = RowsOf(control);
    const auto third = [&] {
        std::string name;
        zveGetItemString(control, 3, 2, &name);
        return name;
    };
    const std::string name = third();
    zveSendMessage(control, ZVEM_GO_TO_ROW, 0, 3);
    command(IDM_DELETE_ROW);
    EXPECT_EQ(RowsOf(control), rows - 1);
    command(IDM_ROW);
    EXPECT_EQ(RowsOf(control), rows);
    command(IDM_DELETE_ALL_ROWS);
    EXPECT_EQ(RowsOf(control), 0);
    for (int step = 0; step < 3; ++step) command(IDM_UNDO);
    EXPECT_EQ(RowsOf(control), rows);
    EXPECT_EQ(third(), name);
    // As if nothing had happened: neither rows nor design have anything to save.
    EXPECT_FALSE(pzvHasChanges(*painter));
    command(IDM_REDO);
    EXPECT_EQ(RowsOf(control), rows - 1);
    {
        // What can't be a value has to be mended first.
        SetFocus(control);
        zveSetCurrentCell(control, 1, 6);
        TypeText("x");
        const MessageBoxAnswers told;
        command(IDM_UNDO);
        EXPECT_EQ(RowsOf(control), rows - 1);
        KeyPress(VK_ESCAPE);
    }
    command(IDM_UNDO);
    const MessageBoxAnswers none;
    EXPECT_TRUE(close());
    EXPECT_TRUE(none.shown().empty());
}

TEST_F(PreviewTest, BringsDeletedRowsBackWithWhatWasBeingTyped) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter && ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    const int name = zveFindColumnRef(control, "emp_name"), salary = zveFindColumnRef(control, "salary");
    const auto cell = [&](int column) {
        std::string value;
        zveGetItemString(control, 3, column, &value);
        return value;
    };
    const std::string paid = cell(salary);
    const struct {
        int column;
        const char* text;
        const char* later;
    } typed[] = {{name, "Anna", "Anna"}, {salary, "4711", "4711"}, {salary, "much", "4711"}};
    const MessageBoxAnswers told;
    SetFocus(control);
    for (const unsigned id : {IDM_DELETE_ROW, IDM_DELETE_ALL_ROWS})
        for (const auto& [column, text, later] : typed) {
            SCOPED_TRACE(text);
            const long rows = RowsOf(control);
            zveSetCurrentCell(control, 3, column);
            TypeText(text);
            command(id);
            EXPECT_LT(RowsOf(control), rows);
            command(IDM_UNDO);
            EXPECT_EQ(RowsOf(control), rows);
            EXPECT_EQ(cell(column), later);
        }
    EXPECT_TRUE(told.shown().empty());
    command(IDM_UNDO);
    EXPECT_EQ(cell(salary), paid) << "what was typed is a step of its own";
    while (painter->undoStack->CanUndo()) painter->undoStack->Undo();
    ASSERT_TRUE(close());

    painter = open("price_list");
    painter->registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_DATA);
    PumpMessages();
    const std::string before = Written(*painter);
    for (const unsigned id : {IDM_DELETE_ROW, IDM_DELETE_ALL_ROWS}) {
        TypeText("4712");
        command(id);
        EXPECT_EQ(Written(*painter).find("4712"), std::string::npos);
        command(IDM_UNDO);
        EXPECT_NE(Written(*painter).find("4712"), std::string::npos);
        command(IDM_UNDO);
        EXPECT_EQ(Written(*painter), before);
    }
}

// Wherever the rows are kept: what he types next must not replace somebody else's value.
TEST_F(PreviewTest, UndoLeadsAPersonBackToWhereHeWas) {
    HWND grid = nullptr;
    const auto goTo = [&](long row, int column) { zveSetCurrentCell(grid, row, column); };
    const auto type = [](const char* text) { TypeText(text), KeyPress(VK_TAB); };
    const struct {
        const char* name;
        long row;
        std::function<void()> change;
        const char *undone, *redone;  // the cells in which he is then
    } cases[] = {
        {"inserts a row, goes elsewhere", 2, [&] { command(IDM_ROW), goTo(4, 2); }, "2,2", "2,1"},
        {"deletes the last row", 4, [&] { command(IDM_DELETE_ROW); }, "4,2", "3,2"},
        {"deletes a row, goes elsewhere", 2, [&] { command(IDM_DELETE_ROW), goTo(3, 1); }, "2,2", "2,2"},
        {"fills a row behind the last one", 4, [&] { KeyPress(VK_TAB), type("z"); }, "4,2", nullptr},
        {"fills new rows", 2, [&] { command(IDM_ROW), type("m"), type("n"), type("o"); }, "2,2", nullptr},
    };
    const std::string select =
        " retrieve=\"SELECT 'a', '1' UNION SELECT 'b', '2' UNION SELECT 'c', '3' UNION "
        "SELECT 'd', '4'\")\r\n";
    for (const std::string view : {"", PZVIEW_PREVIEW, PZVIEW_DATA}) {
        PZV_PAINTER* painter = openWithPreview(
            GetTempPath() + "places.srz",
            "release 9;\r\nzevoform(units=1 processing=1)\r\ndetail(height=20)\r\n"
            "table(column=(type=char(9) name=a dbname=\"a\") column=(type=char(9) name=b dbname=\"b\")" +
                (view.empty() ? select
                              : ")\r\ndata(\"a\",\"1\", \"b\",\"2\", \"c\",\"3\", \"d\",\"4\", )\r\n") +
                "column(band=detail id=1 name=a tabsequence=1 x=\"0\" y=\"0\" height=\"16\" width=\"60\")\r\n"
                "column(band=detail id=2 name=b tabsequence=2 x=\"70\" y=\"0\" height=\"16\" width=\"60\")");
        ASSERT_TRUE(painter);
        grid = preview(*painter);
        SetFocus(grid);
        if (view.empty()) command(IDM_RETRIEVE);
        if (view == PZVIEW_DATA) {
            painter->registry->QueryService<IVS_PaneManager>()->ShowView(view);
            PumpMessages();
            grid = GetParent(GetFocus());
        }
        const auto after = [&](unsigned id) {
            command(id);
            if (view == PZVIEW_PREVIEW) preview(*painter);  // as the design says by now
            return std::to_string(zveSendMessage(grid, ZVEM_CURRENT_ROW, 0, 0)) + ',' +
                   std::to_string(zveSendMessage(grid, ZVEM_CURRENT_COLUMN, 0, 0));
        };
        const std::string rows = zveDescribe(grid, "zevoform.data");
        const auto isBack = [&] { return RowsOf(grid) == 4 && zveDescribe(grid, "zevoform.data") == rows; };
        for (const auto& [name, row, change, undone, redone] : cases) {
            SCOPED_TRACE(view + ": " + name);
            goTo(row, 2);
            change();
            std::string place;
            for (int step = 0; step < 5 && !isBack(); ++step) place = after(IDM_UNDO);
            EXPECT_EQ(place, undone);
            if (!redone) continue;
            EXPECT_EQ(after(IDM_REDO), redone);
            EXPECT_EQ(after(IDM_UNDO), undone);
        }
        const MessageBoxAnswers no({IDNO, IDNO});
        EXPECT_TRUE(close());
    }
}

TEST_F(PreviewTest, TakesBackAnImport) {
    PZV_PAINTER* painter = openWithPreview(
        GetTempPath() + "jars.srz",
        "release 9;\r\nzevoform(units=1 processing=1)\r\ndetail(height=20)\r\n"
        "table(column=(type=char(9) name=a dbname=\"a\") column=(type=char(9) name=b dbname=\"b\") "
        "retrieve=\"SELECT 'b', '2' UNION SELECT 'd', '4'\" sort=\"a A\")\r\n"
        "column(band=detail id=1 name=a tabsequence=1 x=\"0\" y=\"0\" height=\"16\" width=\"60\")\r\n");
    ASSERT_TRUE(painter);
    const HWND grid = preview(*painter);
    SetFocus(grid);
    command(IDM_RETRIEVE);
    const std::string path = GetTempPath() + "jars.csv";
    std::ofstream(path) << "e;5\na;1\nc;\n";
    const ChooserAnswers chosen({path});
    command(IDM_IMPORT);
    const auto rows = [&] { return zveDescribe(grid, "zevoform.data"); };
    const std::string all = rows();
    ASSERT_EQ(RowsOf(grid), 5);
    TypeText("x");
    KeyPress(VK_TAB);
    const std::string changed = rows();
    EXPECT_NE(changed, all);
    for (int round = 0; round < 2; ++round) {
        command(IDM_UNDO);
        EXPECT_EQ(rows(), all);
        command(IDM_UNDO);
        EXPECT_EQ(RowsOf(grid), 2);
        EXPECT_EQ(zveSendMessage(grid, ZVEM_MODIFIED_COUNT, 0, 0), 0);
        command(IDM_REDO);
        EXPECT_EQ(rows(), all);
        EXPECT_EQ(zveSendMessage(grid, ZVEM_MODIFIED_COUNT, 0, 0), 3);
        command(IDM_REDO);
        EXPECT_EQ(rows(), changed);
    }
    command(IDM_UNDO);
    zveSetCurrentCell(grid, 4, 1);
    const auto current = [&] { return zveSendMessage(grid, ZVEM_CURRENT_ROW, 0, 0); };
    command(IDM_UNDO);
    EXPECT_EQ(current(), 2) << "the same one";
    command(IDM_REDO);
    EXPECT_EQ(current(), 4);
    const MessageBoxAnswers no({IDNO, IDNO});
    EXPECT_TRUE(close());
}

TEST_F(PreviewTest, TakesBackWhatWasDoneBeforeAnImport) {
    for (const bool areDesigns : {false, true}) {
        SCOPED_TRACE(areDesigns);
        PZV_PAINTER* painter = openWithPreview(
            GetTempPath() + "jars.srz",
            "release 9;\r\nzevoform(units=1 processing=1)\r\ndetail(height=20)\r\n"
            "table(column=(type=char(9) name=a dbname=\"a\") " +
                std::string(areDesigns ? "sort=\"a A\")\r\ndata(\"b\",\"d\",)\r\n"
                                       : "retrieve=\"SELECT 'b' UNION SELECT 'd'\" sort=\"a A\")\r\n") +
                "column(band=detail id=1 name=a tabsequence=1 x=\"0\" y=\"0\" height=\"16\" "
                "width=\"60\")\r\n");
        ASSERT_TRUE(painter);
        const HWND grid = preview(*painter);
        SetFocus(grid);
        if (!areDesigns) command(IDM_RETRIEVE);
        std::vector<std::string> shown;
        const auto rows = [&] {
            preview(*painter);  // as the design says by now
            return zveDescribe(grid, "zevoform.data");
        };
        const auto import = [&](const char* content) {
            shown.push_back(rows());
            const std::string path = GetTempPath() + "jars.csv";
            std::ofstream(path) << content;
            const ChooserAnswers chosen({path, GetTempPath() + "nowhere.csv"});
            const MessageBoxAnswers failed({IDOK});
            command(IDM_IMPORT);
            command(IDM_IMPORT);
            EXPECT_EQ(failed.shown().size(), 1u);
        };
        // One that stands elsewhere than its order says. Those of the design always come back in order.
        shown.push_back(rows());
        zveSetCurrentCell(grid, 1, 1);
        KeyPress('A', MK_CONTROL);
        TypeText(areDesigns ? "b2" : "z");
        KeyPress(VK_TAB);
        import("e\na\n");
        import("c\nf\ng\n");
        const std::string last = rows();
        EXPECT_EQ(RowsOf(grid), 7);
        for (int round = 0; round < 2; ++round) {
            for (std::size_t step = shown.size(); step-- > 0;) {
                command(IDM_UNDO);
                EXPECT_EQ(rows(), shown[step]) << step;
            }
            for (std::size_t step = 1; step <= shown.size(); ++step) {
                command(IDM_REDO);
                EXPECT_EQ(rows(), step < shown.size() ? shown[step] : last) << step;
            }
        }
        const MessageBoxAnswers no({IDNO, IDNO});
        EXPECT_TRUE(close());
    }
}

// Menus ask what can be undone while its rows are put in order.
TEST_F(PreviewTest, TakesBackWhatWasDoneBeforeALongImport) {
    PZV_PAINTER* painter = openWithPreview(
        GetTempPath() + "jars.srz",
        "release 9;\r\nzevoform(units=1 processing=1)\r\ndetail(height=20)\r\n"
        "table(column=(type=char(9) name=a dbname=\"a\") retrieve=\"SELECT 'b' UNION SELECT 'd'\" sort=\"a "
        "A\")\r\n"
        "column(band=detail id=1 name=a tabsequence=1 x=\"0\" y=\"0\" height=\"16\" width=\"60\")\r\n");
    ASSERT_TRUE(painter);
    const HWND grid = preview(*painter);
    SetFocus(grid);
    command(IDM_RETRIEVE);
    constexpr long kMany = 50'000, kPrime = 1'000'003;
    std::string content;
    for (long row = 0; row < kMany; ++row) content += std::to_string(row * 7919 % kPrime) + '\n';
    const std::string path = GetTempPath() + "jars.csv";
    std::ofstream(path) << content;
    const ChooserAnswers chosen({path, path});
    for (const auto& [id, rows] : {std::pair(IDM_IMPORT, kMany + 2),
                                   {IDM_IMPORT, 2 * kMany + 2},
                                   {IDM_UNDO, kMany + 2},
                                   {IDM_UNDO, 2L}}) {
        command(id);
        EXPECT_EQ(RowsOf(grid), rows);
    }
    EXPECT_TRUE(close());
}

TEST_F(PreviewTest, LeavesEmptyWhatAFileLeftEmptyAlsoOnceItsRowsCameBack) {
    changeElsewhere("CREATE TABLE jar (id INTEGER PRIMARY KEY, name VARCHAR(9), pieces INT DEFAULT 5)");
    PZV_PAINTER* painter = openWithPreview(
        GetTempPath() + "jars.srz",
        "release 9;\r\nzevoform(units=1 processing=1)\r\ndetail(height=20)\r\n"
        "table(column=(type=long key=yes update=yes name=id dbname=\"jar.id\")"
        "column=(type=char(9) update=yes name=name dbname=\"jar.name\")"
        "column=(type=long update=yes name=pieces dbname=\"jar.pieces\") "
        "retrieve=\"SELECT id, name, pieces FROM jar\" update=\"jar\" updatewhere=0)\r\n"
        "column(band=detail id=2 name=name tabsequence=1 x=\"0\" y=\"0\" height=\"16\" width=\"60\")\r\n");
    ASSERT_TRUE(painter);
    const HWND grid = preview(*painter);
    SetFocus(grid);
    command(IDM_RETRIEVE);
    const std::string path = GetTempPath() + "jars.csv";
    for (const auto& [columns, stored] :
         {std::pair("id;name;pieces\n7;a;\n8;b;\n", "0"), {"id;name\n7;a\n8;b\n", "10"}})
        for (const auto& steps : std::vector<std::vector<unsigned>>{
                 {IDM_UNDO, IDM_REDO}, {IDM_DELETE_ROW, IDM_UNDO}, {IDM_DELETE_ALL_ROWS, IDM_UNDO}}) {
            SCOPED_TRACE(columns + std::to_string(steps[0]));
            std::ofstream(path) << columns;
            const ChooserAnswers chosen({path});
            command(IDM_IMPORT);
            for (const unsigned step : steps) command(step);
            command(IDM_UPDATE);
            EXPECT_EQ(inDatabase("SELECT count(*) FROM jar"), "2");
            EXPECT_EQ(inDatabase("SELECT coalesce(sum(pieces), 0) FROM jar"), stored);
            changeElsewhere("DELETE FROM jar");
            command(IDM_RETRIEVE);
        }
    EXPECT_TRUE(close());
}

// Steps know their rows by the numbers that these had then.
TEST_F(PreviewTest, TakesBackWhatWasDoneToRowsBeforeTheyWereOrdered) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    ASSERT_TRUE(control);
    const auto design = [&](zve::PropertyId property, const char* value) {
        pzvEditDesign(*painter, PZVSTEP_CHANGE,
                      [&](zve::Object& object) { object.need(zve::Section::TABLE).set(property, value); });
        PumpMessages();
        EXPECT_EQ(preview(*painter), control);
    };
    const auto names = [&] {
        std::string all, name;
        preview(*painter);  // as the design says by now
        for (long row = 1; row <= RowsOf(control); ++row)
            zveGetItemString(control, row, 2, &name), all += name + '\n';
        return all;
    };
    std::vector<std::string> shown;
    const auto go = [&](unsigned id) {
        command(id);
        return names();
    };
    const auto here = [&](const auto& change) {
        SetFocus(control);
        shown.push_back(names());
        change();
    };
    here([&] { design("sort", "#1 D "); });
    here([&] {
        zveSetCurrentCell(control, 1, 2);
        KeyPress('A', MK_CONTROL);
        TypeText("Aaron");
        zveSendMessage(control, ZVEM_ACCEPT_EDIT, 0, 0);
    });
    here([&] {
        zveSendMessage(control, ZVEM_GO_TO_ROW, 0, 3);
        command(IDM_ROW);
    });
    here([&] {
        zveSendMessage(control, ZVEM_GO_TO_ROW, 0, 5);
        command(IDM_DELETE_ROW);
    });
    here([&] { design("sort", "#2 A "); });
    here([&] { design("filter", "#1 > 3"); });
    const std::string last = names();
    for (std::size_t step = shown.size(); step-- > 1;) EXPECT_EQ(go(IDM_UNDO), shown[step]) << step;
    for (std::size_t step = 2; step < shown.size(); ++step) EXPECT_EQ(go(IDM_REDO), shown[step]) << step;
    EXPECT_EQ(go(IDM_REDO), last);
    // Also both at once, before the preview follows.
    for (int step = 0; step < 2; ++step) painter->undoStack->Undo();
    EXPECT_EQ(names(), shown[4]);
    EXPECT_EQ(go(IDM_UNDO), shown[3]);
    for (int step = 0; step < 3; ++step) go(IDM_REDO);
    EXPECT_EQ(names(), last);

    // What was done in the design since isn't taken back here, and covers the order.
    SetFocus(painter->surface);
    pzvAsk(pzvPublisherOf(*painter), PZVOC_FOLLOWFOCUS, reinterpret_cast<WPARAM>(painter->designWindow));
    design("sort", "#1 A ");
    const std::string ordered = names();
    SetFocus(control);
    EXPECT_EQ(go(IDM_UNDO), ordered);
    // Nor does the design take back what was done to the rows since.
    zveSendMessage(control, ZVEM_GO_TO_ROW, 0, 2);
    command(IDM_DELETE_ROW);
    painter->undoStack->Undo();
    const std::string shorter = names();
    EXPECT_LT(shorter.size(), last.size());
    EXPECT_EQ(go(IDM_UNDO), shorter);
    const MessageBoxAnswers no({IDNO, IDNO});
    EXPECT_TRUE(close());
}

// As when somebody takes steps of the design back faster than the preview follows.
TEST_F(PreviewTest, TakesNothingBackInOtherRowsOnceTwoOrdersAreGoneAtOnce) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    ASSERT_TRUE(control);
    const auto sortBy = [&](const char* order) {
        pzvEditDesign(*painter, PZVSTEP_CHANGE,
                      [&](zve::Object& object) { object.need(zve::Section::TABLE).set("sort", order); });
        PumpMessages();
        EXPECT_EQ(preview(*painter), control);
    };
    const auto names = [&] {
        std::string all, name;
        preview(*painter);
        for (long row = 1; row <= RowsOf(control); ++row)
            zveGetItemString(control, row, 2, &name), all += name + '\n';
        return all;
    };
    SetFocus(control);
    sortBy("#1 D ");
    sortBy("#1 A ");
    zveSetCurrentCell(control, 1, 2);
    KeyPress('A', MK_CONTROL);
    TypeText("Aaron");
    zveSendMessage(control, ZVEM_ACCEPT_EDIT, 0, 0);
    sortBy("#2 A ");
    for (int step = 0; step < 2; ++step) painter->undoStack->Undo();
    const std::string shown = names();
    SetFocus(control);
    command(IDM_UNDO);
    EXPECT_EQ(names(), shown);
    const MessageBoxAnswers no({IDNO, IDNO});
    EXPECT_TRUE(close());
}

TEST_F(PreviewTest, TakesChangesBackAlsoAfterAButtonThatMovesNoRows) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    pzvEditDesign(*painter, PZVSTEP_CHANGE, [](zve::Object& object) {
        zve::Element& next = object.elements.emplace_back(zve::Section::BUTTON);
        next.set("name", "b_next");
        next.set("band", "header");
        next.set("action", "4");
        next.set("width", "400");
        next.set("height", "100");
    });
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    const auto name = [&] {
        std::string text;
        zveGetItemString(control, 1, 2, &text);
        return text;
    };
    const std::string before = name();
    const CancelledDialogs dialogs;  // for the order and the filter
    for (const char* action : {"4", "8", "9"}) {
        zveModify(control, std::string("b_next.action=") + action);
        SetFocus(control);  // no desktop gives it back here when a dialog ends
        zveSetCurrentCell(control, 1, 2);
        TypeText("Anna");
        MouseClick(control, 20, 10);
        PumpMessages();
        EXPECT_EQ(zveGetClickedObject(control).substr(0, 6), "b_next");
        EXPECT_EQ(name(), "Anna") << action;
        command(IDM_UNDO);
        EXPECT_EQ(name(), before) << action;
    }
}

TEST_F(PreviewTest, PeopleGoOnFromALongTextWhoseFieldGrows) {
    PZV_PAINTER* painter = openWithPreview(
        GetTempPath() + "form.srz",
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=60 height.autosize=yes)\r\n"
        "table(column=(type=char(80) name=a) column=(type=char(9) name=b))\r\ndata(\"\",\"\",\"\",\"\",)\r\n"
        "column(band=detail id=1 name=a tabsequence=1 x=\"0\" y=\"0\" height=\"16\" width=\"60\" "
        "edit.limit=0 "
        "border=\"2\" height.autosize=yes)\r\n"
        "column(band=detail id=2 name=b tabsequence=2 x=\"0\" y=\"24\" height=\"16\" width=\"60\" "
        "edit.limit=0 "
        "border=\"2\" slideup=allabove)\r\n");
    ASSERT_TRUE(painter);
    const HWND control = preview(*painter);
    const std::string typed = "More words than one line has room for";
    std::string text;
    SetFocus(control);
    zveSetCurrentCell(control, 1, 1);
    TypeText(typed);
    MouseClick(control, 20, 32);
    EXPECT_EQ(zveSendMessage(control, ZVEM_CURRENT_COLUMN, 0, 0), 2);
    zveSetCurrentCell(control, 1, 1);
    KeyPress('A', MK_CONTROL);
    KeyPress(VK_RETURN);
    EXPECT_EQ(zveSendMessage(control, ZVEM_CURRENT_ROW, 0, 0), 2);
    zveGetItemString(control, 1, 1, &text);
    EXPECT_EQ(text, typed);
}

TEST_F(PreviewTest, EnterKeepsWhatIsTypedDownAColumnAlsoBehindTheLastRow) {
    PZV_PAINTER* painter = openWithPreview(
        GetTempPath() + "column.srz",
        "release 9;\r\nzevoform(units=1 processing=1)\r\ndetail(height=20)\r\n"
        "table(column=(type=char(9) name=a) column=(type=decimal(2) name=b))\r\ndata(\"x\",1,\"y\",2,)\r\n"
        "column(band=detail id=1 name=a tabsequence=1 x=\"0\" y=\"0\" height=\"16\" width=\"60\")\r\n"
        "column(band=detail id=2 name=b tabsequence=2 x=\"70\" y=\"0\" height=\"16\" width=\"60\" "
        "edit.autoselect=yes format=\"0.00\")\r\n");
    ASSERT_TRUE(painter);
    const HWND control = preview(*painter);
    SetFocus(control);
    zveSetCurrentCell(control, 1, 2);
    for (const char* typed : {"44", "55", "66", "77"}) {
        TypeText(typed);
        KeyPress(VK_RETURN);
    }
    KeyPress(VK_RETURN);
    KeyPress(VK_RETURN);
    EXPECT_EQ(RowsOf(control), 5) << "an empty row leads to no other";
    std::string values, value;
    for (long row = 1; row <= RowsOf(control); ++row) {
        zveGetItemString(control, row, 2, &value);
        values += value + '|';
    }
    EXPECT_EQ(values, "44|55|66|77||");
}

TEST_F(PreviewTest, RowsThatAreAddedAboveOthersReplaceNone) {
    PZV_PAINTER* painter = openWithPreview(
        GetTempPath() + "above.srz",
        "release 9;\r\nzevoform(units=1 processing=1)\r\ndetail(height=20)\r\n"
        "table(column=(type=char(9) name=a) column=(type=char(9) "
        "name=b))\r\ndata(\"x\",\"1\",\"y\",\"2\",)\r\n"
        "column(band=detail id=1 name=a tabsequence=1 x=\"0\" y=\"0\" height=\"16\" width=\"60\" "
        "edit.autoselect=yes)\r\n"
        "column(band=detail id=2 name=b tabsequence=2 x=\"70\" y=\"0\" height=\"16\" width=\"60\" "
        "edit.autoselect=yes)\r\n");
    ASSERT_TRUE(painter);
    const HWND control = preview(*painter);
    const auto rows = [&] {
        std::string all, value;
        for (long row = 1; row <= RowsOf(control); ++row) {
            for (const int column : {1, 2}) {
                zveGetItemString(control, row, column, &value);
                all += value;
            }
            all += '|';
        }
        return all;
    };
    SetFocus(control);
    zveSetCurrentCell(control, 2, 1);
    command(IDM_ROW);
    for (const char* typed : {"m", "3", "n", "4", "o"}) {
        TypeText(typed);
        KeyPress(VK_TAB);
    }
    EXPECT_EQ(rows(), "x1|m3|n4|o|y2|");
    zveSetCurrentCell(control, 3, 2);
    KeyPress(VK_RETURN);
    KeyPress(VK_RETURN);
    TypeText("5");
    EXPECT_EQ(zveSendMessage(control, ZVEM_ACCEPT_EDIT, 0, 0), 0);
    EXPECT_EQ(rows(), "x1|m3|n4|o|y5|") << "who types down a column goes on with the next row";
    zveSetCurrentCell(control, 1, 2);
    KeyPress(VK_TAB);
    EXPECT_EQ(RowsOf(control), 5) << "an old row leads to the next one";
    zveSetCurrentCell(control, 4, 2);
    TypeText("6");
    KeyPress(VK_TAB);
    EXPECT_EQ(rows(), "x1|m3|n4|o6||y5|") << "the last new one goes on also when he comes back to it";
    command(IDM_DELETE_ROW);
    zveSetCurrentCell(control, 4, 2);
    KeyPress(VK_TAB);
    EXPECT_EQ(rows(), "x1|m3|n4|o6||y5|") << "or has deleted a blank one behind it";
    command(IDM_ROW);
    zveSetCurrentCell(control, 5, 1);
    TypeText("p");
    zveSetCurrentCell(control, 6, 1);
    command(IDM_DELETE_ROW);
    zveSetCurrentCell(control, 5, 2);
    KeyPress(VK_TAB);
    EXPECT_EQ(rows(), "x1|m3|n4|o6|p||y5|") << "also one that was there first";
}

// The first one is inserted above "y", or begun in an empty table. ^ goes back to it, and + inserts another
// one above it; * is a look at another window, and ! takes back what is typed.
TEST_F(PreviewTest, WhoTypesNewRowsWithTabAndEnterBeginsEachInTheSameColumn) {
    const struct {
        const char *values, *typed, *rows;
    } cases[] = {{"\"x\",\"1\",\"y\",\"2\",", "m3n4o5", "x1|m3|n4|o5|-|y2|"},
                 {"\"x\",\"1\",\"y\",null,", "m3n4o5", "x1|m3|n4|o5|-|y|"},
                 {"\"x\",\"1\",\"y\",null,", "m3+n4o5", "x1|n4|o5|-|m3|-|y|"},
                 {"\"x\",\"1\",\"y\",null,", "++m3n4^o5", "x1|o5|n4|-|y|"},
                 {"\"x\",\"1\",\"y\",null,", "m*3n!4o5", "x1|m3|n4|o5|-|y|"},
                 {"", "m3n4o5", "m3|n4|o5|-|"}};
    int number = 0;
    for (const auto& [values, typed, rows] : cases) {
        SCOPED_TRACE(rows);
        PZV_PAINTER* painter = openWithPreview(
            GetTempPath() + "entered" + std::to_string(number++) + ".srz",
            "release 9;\r\nzevoform(units=1 processing=1)\r\ndetail(height=20)\r\n"
            "table(column=(type=char(9) name=a) column=(type=char(9) name=b))\r\ndata(" +
                std::string(values) +
                ")\r\ncolumn(band=detail id=1 name=a tabsequence=1 x=\"0\" y=\"0\" height=\"16\" "
                "width=\"60\" edit.autoselect=yes)\r\ncolumn(band=detail id=2 name=b tabsequence=2 x=\"60\" "
                "y=\"0\" height=\"16\" width=\"60\" edit.autoselect=yes)\r\n");
        ASSERT_TRUE(painter);
        const HWND control = preview(*painter);
        SetFocus(control);
        if (RowsOf(control)) zveSetCurrentCell(control, 2, 1);
        command(IDM_ROW);
        for (const char letter : std::string(typed)) {
            if (letter == '^' || letter == '+') {
                zveSetCurrentCell(control, 2, 1);
                if (letter == '+') command(IDM_ROW);
            } else if (letter == '*') {
                SetFocus(painter->surface);
                SetFocus(control);
            } else if (letter == '!') {
                TypeText("7");
                KeyPress(VK_ESCAPE);
            } else {
                TypeText(std::string(1, letter));
                KeyPress(letter < 'a' ? VK_RETURN : VK_TAB);
            }
        }
        std::string all, name, number;
        for (long row = 1; row <= RowsOf(control); ++row) {
            zveGetItemString(control, row, 1, &name);
            zveGetItemString(control, row, 2, &number);
            all += (name.empty() ? "-" : name) + number + '|';
        }
        EXPECT_EQ(all, rows);
    }
}

// Down the names first, and then down the numbers; or back to mend a name.
TEST_F(PreviewTest, EnterBehindATabReplacesNothingInNewRows) {
    const struct {
        const char *typed, *rows;
    } cases[] = {{"m/n/o^>3/4/5", "m-3-|n-4-|o-5-|"},
                 {"m>r>3<>/n", "m-r-3|n--|"},
                 {"m>r>3<s/n", "m-s-3|n--|"},
                 {"m>r>3<<o/n", "o-r-3|n--|"}};
    int number = 0;
    for (const auto& [typed, rows] : cases) {
        SCOPED_TRACE(typed);
        const auto column = [](const char* name, const std::string& number, const char* x) {
            return "column(band=detail id=" + number + " name=" + name + " tabsequence=" + number + " x=\"" +
                   x + "\" y=\"0\" height=\"16\" width=\"60\" edit.autoselect=yes)\r\n";
        };
        PZV_PAINTER* painter =
            openWithPreview(GetTempPath() + "tabbed" + std::to_string(number++) + ".srz",
                            "release 9;\r\nzevoform(units=1 processing=1)\r\ndetail(height=20)\r\n"
                            "table(column=(type=char(9) name=a) column=(type=char(9) name=b) "
                            "column=(type=char(9) name=c))\r\n" +
                                column("a", "1", "0") + column("b", "2", "60") + column("c", "3", "120"));
        ASSERT_TRUE(painter);
        const HWND control = preview(*painter);
        SetFocus(control);
        command(IDM_ROW);
        for (const char letter : std::string(typed)) {
            if (letter == '^')
                zveSetCurrentCell(control, 1, 1);
            else if (letter == '/')
                KeyPress(VK_RETURN);
            else if (letter == '<' || letter == '>')
                KeyPress(VK_TAB, letter == '<' ? MK_SHIFT : 0);
            else
                TypeText(std::string(1, letter));
        }
        EXPECT_EQ(zveSendMessage(control, ZVEM_ACCEPT_EDIT, 0, 0), 0);
        std::string all;
        for (long row = 1; row <= RowsOf(control); ++row)
            for (const int column : {1, 2, 3}) {
                std::string text;
                zveGetItemString(control, row, column, &text);
                all += text + (column < 3 ? '-' : '|');
            }
        EXPECT_EQ(all, rows);
    }
}

TEST_F(PreviewTest, WhoGoesThroughSortedRowsFindsNoOthersBetweenThem) {
    PZV_PAINTER* painter = openWithPreview(
        GetTempPath() + "sorted.srz",
        "release 9;\r\nzevoform(units=1 processing=1)\r\ndetail(height=20)\r\n"
        "table(column=(type=char(9) name=a))\r\ndata(\"x\",\"y\",)\r\n"
        "column(band=detail id=1 name=a tabsequence=1 x=\"0\" y=\"0\" height=\"16\" width=\"60\")\r\n");
    ASSERT_TRUE(painter);
    const HWND control = preview(*painter);
    SetFocus(control);
    zveSetCurrentCell(control, 2, 1);
    KeyPress(VK_TAB);
    TypeText("a");
    EXPECT_EQ(zveModify(control, "zevoform.table.sort=\"a A\""), "");
    EXPECT_EQ(zveSendMessage(control, ZVEM_ACCEPT_EDIT, 0, 0), 0);
    EXPECT_EQ(zveSendMessage(control, ZVEM_SORT, 0, 0), 0);
    for (const long row : {3, 1, 2}) zveSetCurrentCell(control, row, 1);
    zveSetCurrentCell(control, 1, 1);
    KeyPress(VK_TAB);
    EXPECT_EQ(zveSendMessage(control, ZVEM_CURRENT_ROW, 0, 0), 2);
    EXPECT_EQ(RowsOf(control), 3);
}

// People confirm a value so, and go on within the record.
TEST_F(PreviewTest, EnterKeepsTheLastRecordOfAFormInSight) {
    PZV_PAINTER* painter = openWithPreview(
        GetTempPath() + "form.srz",
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=60)\r\n"
        "table(column=(type=char(9) name=a))\r\ndata(\"x\",)\r\n"
        "text(band=detail text=\"Name\" x=\"0\" y=\"0\" height=\"16\" width=\"60\")\r\n"
        "column(band=detail id=1 name=a tabsequence=1 x=\"0\" y=\"20\" height=\"16\" width=\"60\")\r\n");
    ASSERT_TRUE(painter);
    const HWND control = preview(*painter);
    SetFocus(control);
    zveSetCurrentCell(control, 1, 1);
    TypeText("Ada");
    KeyPress(VK_RETURN);
    KeyPress(VK_RETURN);
    KeyPress(VK_DOWN);
    EXPECT_EQ(RowsOf(control), 1);
    KeyPress(VK_TAB);
    EXPECT_EQ(RowsOf(control), 2);
}

TEST_F(PreviewTest, EnterBehindANewRecordOfAFormBeginsAnother) {
    const auto field = [](const char* name, const char* number, const char* y) {
        return "text(band=detail text=\"" + std::string(name) + "\" x=\"0\" y=\"" + y +
               "\" height=\"16\" width=\"60\")\r\ncolumn(band=detail id=" + number + " name=" + name +
               " tabsequence=" + number + " x=\"70\" y=\"" + y +
               "\" height=\"16\" width=\"60\" edit.autoselect=yes)\r\n";
    };
    PZV_PAINTER* painter =
        openWithPreview(GetTempPath() + "records.srz",
                        "release 9;\r\nzevoform(units=1)\r\ndetail(height=60)\r\n"
                        "table(column=(type=char(9) name=name) column=(type=char(9) name=town))\r\n"
                        "data(\"Old\",\"Rome\",)\r\n" +
                            field("name", "1", "0") + field("town", "2", "20"));
    ASSERT_TRUE(painter);
    const HWND control = preview(*painter);
    const auto rows = [&] {
        std::string all, name, town;
        for (long row = 1; row <= RowsOf(control); ++row) {
            zveGetItemString(control, row, 1, &name);
            zveGetItemString(control, row, 2, &town);
            all += name + ' ' + town + '|';
        }
        return all;
    };
    const auto type = [](std::initializer_list<const char*> values) {
        for (const char* value : values) {
            TypeText(value);
            KeyPress(VK_RETURN);
        }
    };
    SetFocus(control);
    zveSetCurrentCell(control, 1, 1);
    command(IDM_ROW);
    type({"Ada", "Bonn", "Eve", "Oslo"});
    EXPECT_EQ(rows(), "Ada Bonn|Eve Oslo| |Old Rome|") << "above others";
    command(IDM_DELETE_ROW);
    zveSetCurrentCell(control, 3, 2);
    KeyPress(VK_TAB);
    type({"Bob", "Kiel", "Ina", "Ulm"});
    EXPECT_EQ(rows(), "Ada Bonn|Eve Oslo|Old Rome|Bob Kiel|Ina Ulm| |") << "behind them";
    zveSetCurrentCell(control, 5, 2);
    type({"Linz", "Max"});
    EXPECT_EQ(rows(), "Ada Bonn|Eve Oslo|Old Rome|Bob Kiel|Ina Linz|Max |") << "mended first";
    zveSetCurrentCell(control, 4, 2);
    type({"Jena", "!"});
    EXPECT_EQ(rows(), "Ada Bonn|Eve Oslo|Old Rome|Bob Jena!|Ina Linz|Max |") << "the next one has values";
    zveSetCurrentCell(control, 1, 1);
    command(IDM_ROW);
    type({"Tom", "Graz", "Zoe"});
    EXPECT_EQ(rows(), "Tom Graz|Zoe |Ada Bonn|Eve Oslo|Old Rome|Bob Jena!|Ina Linz|Max |")
        << "above others that aren't saved";
}

TEST_F(PreviewTest, TheSameFilterAndOrderHoldForWhatWasTypedSince) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    pzvEditDesign(*painter, PZVSTEP_CHANGE, [](zve::Object& object) {
        object.need(zve::Section::TABLE).set("filter", "emp_id > 2");
        object.need(zve::Section::TABLE).set("sort", "emp_id A ");
    });
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    const long rows = RowsOf(control);
    ASSERT_GT(rows, 3);
    zveSetItemLong(control, 1, 1, 1);
    zveSetItemLong(control, 2, 1, 99999);
    const auto confirm = [&](unsigned asked) {
        During([&] { return SendMessage(document, WM_COMMAND, asked, 0); },
               [](HWND dialog) { Press(dialog, IDOK); });
        PumpMessages();
    };
    confirm(IDM_FILTER);
    EXPECT_EQ(RowsOf(control), rows - 1);
    std::string last;
    zveGetItemString(control, rows - 1, 1, &last);
    EXPECT_EQ(last, "99999");
    zveSetItemLong(control, rows - 1, 1, 3);
    confirm(IDM_SORT);
    zveGetItemString(control, 1, 1, &last);
    EXPECT_EQ(last, "3");
}

TEST_F(PreviewTest, GoesWhereSomethingIsTakenBack) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    SetFocus(control);
    const auto current = [&] { return zveSendMessage(control, ZVEM_CURRENT_ROW, 0, 0); };
    zveSendMessage(control, ZVEM_GO_TO_ROW, 0, 3);
    command(IDM_DELETE_ROW);
    command(IDM_UNDO);
    EXPECT_EQ(current(), 3);
    TypeText("Anna");
    zveSendMessage(control, ZVEM_GO_TO_ROW, 0, RowsOf(control));
    command(IDM_UNDO);
    EXPECT_EQ(current(), 3);
}

TEST_F(PreviewTest, TakesNothingBackThatPeopleDidInTheDesign) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    pzvEditControls(*painter, PZVSTEP_CHANGE, {&Control(*painter, "emp_name")},
                    [](PZV_SAVEDCONTROL& control) { control.set("border", "2"); });
    const std::string design = Written(*painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    SetFocus(preview(*painter));
    TypeText("Anna");
    command(IDM_UPDATE);
    ASSERT_EQ(inDatabase("SELECT count(*) FROM employee WHERE emp_name = 'Anna'"), "1");
    command(IDM_UNDO);
    EXPECT_EQ(Written(*painter), design);
}

TEST_F(PreviewTest, TellsThatRowsAreSavedUntilTheyDifferAgain) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    SetFocus(preview(*painter));
    const auto type = [] {
        TypeText("Bea");
        KeyPress(VK_RETURN);
    };
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"type", type}, {"insert", [&] { command(IDM_ROW); }}, {"delete", [&] { command(IDM_DELETE_ROW); }}};
    type();
    for (const auto& [name, change] : changes) {
        SCOPED_TRACE(name);
        command(IDM_UPDATE);
        EXPECT_TRUE(host::ActiveDocument()->message.starts_with("Rows saved"));
        change();
        EXPECT_FALSE(host::ActiveDocument()->message.starts_with("Rows saved"));
    }
}

// Its table's key isn't in the list, so that no cell takes a letter.
TEST_F(PreviewTest, SaysWhyRowsTakeNoTyping) {
    PZV_PAINTER* painter = openWithPreview(
        GetTempPath() + "names.srz",
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=char(40) name=emp_name "
        "dbname=\"employee.emp_name\") retrieve=\"SELECT emp_name FROM employee\")\r\n"
        "column(band=detail id=1 name=emp_name tabsequence=0 x=\"0\" y=\"0\" width=\"99\" "
        "height=\"16\")\r\n");
    ASSERT_TRUE(painter);
    const auto isTold = [] {
        return host::ActiveDocument()->message.starts_with("These rows can't be saved.");
    };
    EXPECT_FALSE(isTold());
    SetFocus(preview(*painter));
    KeyPress(VK_DOWN);
    EXPECT_FALSE(isTold());
    TypeText("A");
    EXPECT_TRUE(isTold());
}

// Else whoever types on behind the last one writes over what that has.
TEST_F(PreviewTest, RowsFollowAlsoWhereReportsStandWithin) {
    const std::string card =
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=40)\r\ntable(column=(type=char(40) name=name))\r\n"
        "column(band=detail id=1 name=name tabsequence=10 x=\"0\" y=\"0\" width=\"99\" height=\"16\" "
        "edit.autoselect=yes)\r\n"
        "report(band=detail dataobject=\"sales_graph\" name=zv_1 x=\"0\" y=\"20\" width=\"99\" height=\"16\")"
        "\r\ndata(\"Ann\")";
    const auto typeOn = [](HWND control) {
        KeyPress(VK_TAB);
        TypeText("Bea");
        zveSendMessage(control, ZVEM_ACCEPT_EDIT, 0, 0);
        return zveDescribe(control, "zevoform.data");
    };
    PZV_PAINTER* painter = openWithPreview(GetTempPath() + "card.srz", card);
    ASSERT_TRUE(painter);
    SetFocus(preview(*painter));
    EXPECT_EQ(typeOn(preview(*painter)), "Ann\r\nBea\r\n");
    command(IDM_ROW);
    EXPECT_EQ(RowsOf(preview(*painter)), 3);
    const MessageBoxAnswers no({IDNO, IDNO});
    EXPECT_TRUE(close());

    document = PZVT_Create(nullptr, PZVT_RUNSOBJECT, {.object = PZV_COMPILED(zveCompile(card))}, app);
    PumpMessages();
    const HWND control = pzvFindEngineControl(document);
    SetFocus(control);
    EXPECT_EQ(typeOn(control), "Ann\r\nBea\r\n");
}

TEST_F(PreviewTest, EachViewTakesBackWhatWasDoneThereToRowsThatTheDesignKeeps) {
    const std::string file = GetTempPath() + "kept_rows.srz";
    std::ofstream(file) << "release 9;zevoform(units=1)detail(height=30 )table(column=(type=long name=n ))"
                           "column(band=detail id=1 name=n tabsequence=10 x=\"0\" y=\"0\" width=\"99\" "
                           "height=\"20\" )data(7 )";
    document = kxsysOpenObject(app, file);
    PZV_PAINTER* painter = pzvPainterIn(document);
    ASSERT_TRUE(painter);
    const auto giveBorder = [&](const char* border) {
        pzvEditControls(*painter, PZVSTEP_CHANGE, {&Control(*painter, "n")},
                        [&](PZV_SAVEDCONTROL& control) { control.set("border", border); });
    };
    giveBorder("2");
    const std::string first = Written(*painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const auto typeInto = [&](HWND control, const char* text) {
        SetFocus(control);
        TypeText(text);
        zveSendMessage(GetParent(GetFocus()), ZVEM_ACCEPT_EDIT, 0, 0);
        PumpMessages();
        return Written(*painter);
    };
    const std::string second = typeInto(preview(*painter), "8");
    ASSERT_NE(second, first);
    const auto expect = [&](unsigned step, const std::string& design) {
        command(step);
        EXPECT_EQ(Written(*painter), design);
    };
    expect(IDM_UNDO, first);
    expect(IDM_UNDO, first);
    expect(IDM_REDO, second);

    painter->registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_DATA);
    PumpMessages();
    expect(IDM_UNDO, second);
    const std::string third = typeInto(GetFocus(), "9");
    ASSERT_NE(third, second);
    expect(IDM_UNDO, second);
    expect(IDM_UNDO, second);
    expect(IDM_REDO, third);

    SetFocus(painter->designWindow);
    EXPECT_EQ(painter->undoStack->UndoDescription(), "Data Item Change");
    expect(IDM_UNDO, second);
    expect(IDM_UNDO, first);
    painter->undoStack->MarkSaved();
}

// The text forgets its own steps with the row that it showed.
TEST_F(PreviewTest, TheKeyForUndoAlsoTakesBackWhatWasDoneInAnotherLetter) {
    PZV_PAINTER* painter = open("welcome_letter");
    ASSERT_TRUE(painter && ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    const long rows = zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0);
    SetFocus(control);
    command(IDM_DELETE_ROW);
    ASSERT_EQ(zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0), rows - 1);
    TypeText("Half");
    KeyPress('Z', MK_CONTROL);
    PumpMessages();
    EXPECT_EQ(zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0), rows - 1) << "the text's own step comes first";
    KeyPress('Z', MK_CONTROL);
    PumpMessages();
    EXPECT_EQ(zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0), rows);
    KeyPress('Y', MK_CONTROL);
    PumpMessages();
    EXPECT_EQ(zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0), rows - 1);
}

TEST_F(PreviewTest, InsertsFilesIntoLettersAndSaysWhenItCannot) {
    PZV_PAINTER* painter = open("welcome_letter");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    ASSERT_TRUE(control);
    const std::string file = testing::TempDir() + "README";
    std::ofstream(file) << "Plain words";
    const MessageBoxAnswers told;
    SetFocus(control);
    HWND text = GetWindow(control, GW_CHILD);
    while (GetClassName(text) != "KXRTC80") text = GetWindow(text, GW_HWNDNEXT);
    {
        const ChooserAnswers chosen({file});
        command(IDM_FILE);
    }
    EXPECT_TRUE(GetWindowText(text).starts_with("Plain words"));
    EXPECT_TRUE(told.shown().empty());
    {
        const ChooserAnswers missing({file + ".missing"});
        command(IDM_FILE);
        ASSERT_EQ(told.shown().size(), 1u);
    }
    // No database has what was written: it goes with the rows.
    const MessageBoxAnswers asked({IDCANCEL, IDNO});
    command(IDM_RETRIEVE);
    EXPECT_TRUE(GetWindowText(text).starts_with("Plain words"));
    EXPECT_EQ(asked.shown().size(), 1u);
    EXPECT_TRUE(close());
    EXPECT_EQ(asked.shown().size(), 2u);
}

TEST_F(PreviewTest, ForgetsStepsWhenOthersMoveTheRows) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    ASSERT_TRUE(control);
    const long rows = RowsOf(control);
    zveSendMessage(control, ZVEM_GO_TO_ROW, 0, 5);
    command(IDM_ROW);
    // As a button of the object may do.
    zveSendMessage(control, ZVEM_DELETE_ROW, 0, 1);
    command(IDM_UNDO);
    EXPECT_EQ(RowsOf(control), rows);
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}

TEST_F(PreviewTest, AsksForRowsThatOnlyProceduresSave) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    pzvEditDesign(*painter, PZVSTEP_CHANGE, [](zve::Object& object) {
        zve::Element& table = object.need(zve::Section::TABLE);
        table.unset("update");
        table.set("update.method", "save;1");
    });
    painter->undoStack->MarkSaved();
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    ASSERT_TRUE(control);
    zveSetItemString(control, 1, 2, "Ada Example");
    const MessageBoxAnswers cancel({IDCANCEL});
    EXPECT_FALSE(close());
    ASSERT_EQ(cancel.shown().size(), 1u);
    EXPECT_EQ(cancel.shown()[0].text, "Save changes back to database?");
}

TEST_F(PreviewTest, TellsThatTypedRowsHaveNoTable) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    pzvEditDesign(*painter, PZVSTEP_CHANGE,
                  [](zve::Object& object) { object.need(zve::Section::TABLE).unset("update"); });
    painter->undoStack->MarkSaved();
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    ASSERT_TRUE(control);
    SetFocus(control);
    TypeText("Ada");
    KeyPress(VK_RETURN);
    EXPECT_TRUE(host::ActiveDocument()->message.starts_with("These rows can't be saved."))
        << host::ActiveDocument()->message;
    const MessageBoxAnswers yes({IDYES, IDOK});
    EXPECT_FALSE(close());
    ASSERT_EQ(yes.shown().size(), 2u);
    EXPECT_EQ(yes.shown()[0].text, "Save changes back to database?");
    EXPECT_NE(yes.shown()[1].text.find("no table to update"), std::string::npos);
}

TEST_F(PreviewTest, LeavesLettersOutWithoutAQuestion) {
    PZV_PAINTER* painter = open("welcome_letter");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    ASSERT_TRUE(preview(*painter));
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_DELETE_ROW));
    const MessageBoxAnswers cancel({IDCANCEL});
    EXPECT_TRUE(close());
    EXPECT_TRUE(cancel.shown().empty());
}

TEST_F(PreviewTest, SavesRowsAndAsksOnlyWhileSomeAreUnsaved) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    ASSERT_TRUE(control);
    std::string id;
    zveGetItemString(control, 1, 1, &id);
    const std::string name = "SELECT emp_name FROM employee WHERE emp_id = " + id;
    zveSetItemString(control, 1, 2, "Ada Example");
    {
        const MessageBoxAnswers cancel({IDCANCEL});
        EXPECT_FALSE(close());
        ASSERT_EQ(cancel.shown().size(), 1u);
        EXPECT_EQ(cancel.shown()[0].text, "Save changes back to database?");
    }
    command(IDM_UPDATE);
    EXPECT_EQ(inDatabase(name), "Ada Example");
    {
        // A refused value is told once, and ends what was to follow.
        SetFocus(control);
        ASSERT_EQ(zveSetCurrentCell(control, 1, zveFindColumnRef(control, "salary")), 0);
        TypeText("much");
        const MessageBoxAnswers told({IDOK});
        EXPECT_FALSE(close());
        EXPECT_EQ(told.shown().size(), 1u);
        const std::string page = GetTempPath() + "zvhtml.htm";
        std::filesystem::remove(page);
        command(IDM_HTML_PREVIEW);
        EXPECT_FALSE(std::filesystem::exists(page));
        KeyPress(VK_ESCAPE);
    }

    // What the database refuses stays unsaved, whatever the person answers.
    zveSetItemString(control, 1, 2, "Bea Example");
    const auto execute = [&](const char* sql) {
        ASSERT_TRUE(kxvmDbPrepare(*app->transaction, sql) && kxvmDbExecute(*app->transaction));
    };
    execute("CREATE TRIGGER refuse BEFORE UPDATE ON employee BEGIN SELECT RAISE(ABORT, 'Not today'); END");
    {
        const MessageBoxAnswers yes({IDYES});
        EXPECT_FALSE(close());
        ASSERT_EQ(yes.shown().size(), 2u);
        EXPECT_NE(yes.shown()[1].text.find("Not today"), std::string::npos);
    }
    execute("DROP TRIGGER refuse");
    const MessageBoxAnswers yes({IDYES});
    EXPECT_TRUE(close());
    EXPECT_EQ(yes.shown().size(), 1u);
    EXPECT_EQ(inDatabase(name), "Bea Example");
}

TEST_F(PreviewTest, TakesBackWhatWasTypedBeforeARefusedDeletion) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter && ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    const auto cell = [&](long row, int column) {
        std::string text;
        zveGetItemString(control, row, column, &text);
        return text;
    };
    const long rows = RowsOf(control);
    const std::string name = cell(5, 2), id = cell(3, 1);
    SetFocus(control);
    ASSERT_EQ(zveSetCurrentCell(control, 5, 2), 0);
    TypeText("Ada Example");
    ASSERT_EQ(zveSetCurrentCell(control, 3, 2), 0);
    command(IDM_DELETE_ROW);
    ASSERT_EQ(RowsOf(control), rows - 1);
    changeElsewhere("UPDATE employee SET emp_name = 'Somebody' WHERE emp_id = " + id);
    {
        const MessageBoxAnswers told({IDOK});
        command(IDM_UPDATE);
        ASSERT_EQ(told.shown().size(), 1u);
    }
    ASSERT_EQ(RowsOf(control), rows);
    EXPECT_EQ(cell(5, 2), "Ada Example");
    command(IDM_UNDO);
    EXPECT_EQ(RowsOf(control), rows);
    EXPECT_EQ(cell(3, 1), id);
    EXPECT_EQ(cell(5, 2), name);
    // What was refused may be tried again.
    command(IDM_REDO);
    EXPECT_EQ(cell(5, 2), "Ada Example");
    command(IDM_REDO);
    EXPECT_EQ(RowsOf(control), rows - 1);
    EXPECT_NE(cell(3, 1), id);
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}

// The hidden row that the database refuses comes back above those that were changed.
TEST_F(PreviewTest, TakesNothingBackInOtherRowsOnceARefusedOneStandsBetweenThem) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter && ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    std::string id;
    zveGetItemString(control, 1, 1, &id);
    const auto type = [&](long row, const char* name) {
        SetFocus(control);
        ASSERT_EQ(zveSetCurrentCell(control, row, 2), 0);
        KeyPress('A', MK_CONTROL);
        TypeText(name);
        zveSendMessage(control, ZVEM_ACCEPT_EDIT, 0, 0);
    };
    const auto names = [&] {
        std::string all, name;
        for (long row = 1; row <= RowsOf(control); ++row)
            zveGetItemString(control, row, 2, &name), all += name + '\n';
        return all;
    };
    type(1, "Ada");
    changeElsewhere("UPDATE employee SET emp_name = 'Somebody' WHERE emp_id = " + id);
    pzvEditDesign(*painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
        object.need(zve::Section::TABLE).set("filter", "emp_id <> " + id);
    });
    ASSERT_EQ(preview(*painter), control);
    const long rows = RowsOf(control);
    type(2, "Bea");
    const MessageBoxAnswers told({IDOK});
    SendMessage(document, WM_COMMAND, IDM_UPDATE, 0);
    ASSERT_EQ(told.shown().size(), 1u);
    ASSERT_EQ(RowsOf(control), rows + 1);
    const std::string shown = names();
    type(1, "Eve");  // at once, before the toolbar asks what can be taken back
    for (int step = 0; step < 2; ++step) command(IDM_UNDO);
    EXPECT_EQ(names(), shown);
    const MessageBoxAnswers no({IDNO, IDNO});
    EXPECT_TRUE(close());
}

TEST_F(PreviewTest, TakesWhatWasMendedWhenSomebodyGoesToTheDesign) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter && ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    const int salary = zveFindColumnRef(control, "salary");
    const MessageBoxAnswers told;
    SetFocus(control);
    zveSetCurrentCell(control, 1, salary);
    TypeText("much");
    SetFocus(painter->surface);
    ASSERT_EQ(told.shown().size(), 1u);
    KeyPress('A', MK_CONTROL);
    TypeText("4321");
    SetFocus(painter->surface);
    double is = 0;
    zveGetItemNumber(control, 1, salary, &is);
    EXPECT_EQ(is, 4321);
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}

TEST_F(PreviewTest, DeletesAllRowsWhereOnlyPagesShow) {
    PZV_PAINTER* painter = open("customer_labels");
    ASSERT_TRUE(painter && ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const long rows = RowsOf(preview(*painter));
    ASSERT_GT(rows, 0);
    SetFocus(preview(*painter));
    command(IDM_DELETE_ROW);
    EXPECT_EQ(RowsOf(preview(*painter)), rows) << "nobody sees which one is the current one";
    command(IDM_DELETE_ALL_ROWS);
    EXPECT_EQ(RowsOf(preview(*painter)), 0);
    command(IDM_UNDO);
    EXPECT_EQ(RowsOf(preview(*painter)), rows);
}

// Rows that were typed at the end of a list, and saved, stand apart from their groups.
TEST_F(PreviewTest, ShowsEachGroupOnceOnPagesAfterRowsWereTyped) {
    const struct {
        const char* order;   // of the SELECT
        const char* sort;    // of the object
        const char* before;  // the departments as they were typed
        const char* after;
        const char* by = "dept";
    } cases[] = {
        {"", "sort=\"dept A\"", "1 1 2 2 1", "1 1 1 2 2"},
        {"ORDER BY dept_id", "", "1 1 2 2 1", "1 1 1 2 2"},
        {"ORDER BY dept_id DESC", "", "2 2 1 1 2", "2 2 2 1 1"},
        {"ORDER BY dept_id", "", "1 1 2 2 3", "1 1 2 2 3"},
        {"ORDER BY emp_name", "", "1 1 2 2 1", "1 1 2 2 1"},
        {"", "sort=\"name A\"", "1 2 1 2 1", "1 2 1 2 1"},
        {"ORDER BY dept_id", "", "1 11 12 2", "1 2 11 12", "int(dept / 10)"},
        {"ORDER BY dept_id", "", "1 2 3 4", "1 2 3 4", "mod(dept, 2)"},  // as months of several years
    };
    for (const auto& [order, sort, before, after, by] : cases) {
        SCOPED_TRACE(std::string(order) + sort + before + by);
        const PZV_PAINTER* painter = openWithPreview(
            GetTempPath() + "rooms.srz",
            "release 9;\nzevoform(units=1)\ndetail(height=20)\n"
            "table(column=(type=long name=dept dbname=\"dept_id\") column=(type=char(40) "
            "name=name dbname=\"emp_name\") retrieve=\"SELECT dept_id, emp_name FROM employee "
            "WHERE 1 = 0 " +
                std::string(order) + "\" " + sort +
                ")\ngroup(level=1 header.height=0 trailer.height=0 by=(\"" + by +
                "\"))\n"
                "column(band=detail id=2 name=name tabsequence=10 x=\"1\" y=\"1\" "
                "height=\"16\" width=\"90\")\n");
        ASSERT_TRUE(painter);
        const HWND control = preview(*painter);
        command(IDM_RETRIEVE);
        std::istringstream departments(before);
        for (std::string department, name = "a"; departments >> department; ++name[0]) {
            const LRESULT row = zveSendMessage(control, ZVEM_INSERT_ROW, 0, 0);
            ASSERT_GT(row, 0);
            zveSetItemString(control, row, 1, department.c_str());
            zveSetItemString(control, row, 2, name.c_str());
        }
        const auto shown = [&] {
            std::string all, text;
            for (long row = 1; row <= RowsOf(control); ++row)
                all += (row > 1 ? " " : "") + (zveGetItemString(control, row, 1, &text), text);
            return all;
        };
        ASSERT_EQ(shown(), before);
        SetFocus(control);
        zveSetCurrentCell(control, RowsOf(control), 2);
        KeyPress(VK_TAB);  // to the next one, which is still to be typed
        ASSERT_EQ(shown(), before + std::string(" "));
        command(IDM_PRINT_PREVIEW);
        EXPECT_EQ(zveDescribe(control, "zevoform.print.preview"), "yes");
        EXPECT_EQ(shown(), after + std::string(" "));
        command(IDM_PRINT_PREVIEW);
        EXPECT_EQ(zveSendMessage(control, ZVEM_CURRENT_ROW, 0, 0), RowsOf(control));
        if (std::string_view(before) != after) command(IDM_UNDO);
        EXPECT_EQ(shown(), before + std::string(" "));
        command(IDM_UNDO);
        EXPECT_EQ(shown(), before) << "what was done before can be taken back, too";
        const MessageBoxAnswers no({IDNO});
        EXPECT_TRUE(close());
    }
}

namespace {

// How many rows come in a row for each value: "1*2 3*1" for 1, 1 and 3.
std::string PartsOf(HWND control, int column) {
    std::string parts, before, text;
    long count = 0;
    const auto end = [&] {
        if (count) parts += (parts.empty() ? "" : " ") + before + '*' + std::to_string(count);
    };
    for (long row = 1; row <= RowsOf(control); ++row, ++count) {
        zveGetItemString(control, row, column, &text);
        if (text == before) continue;
        end();
        before = text;
        count = 0;
    }
    end();
    return parts;
}

}  // namespace

// Also where these still waited in the database, and where nothing sorts the groups within.
TEST_F(PreviewTest, BringsRowsOnPagesToWhereTheOthersOfTheirGroupStand) {
    changeElsewhere("CREATE TABLE stay (room INTEGER, guest INTEGER, id INTEGER PRIMARY KEY)");
    enum class Way : std::uint8_t { Changed, Typed, Imported };
    const std::string inner = "group(level=2 header.height=0 trailer.height=0 by=(\"guest\"))\n";
    const struct {
        const char* loading;
        std::string groups;
        Way way;
        bool isSaved;
        const char* after;
    } cases[] = {{"", "", Way::Changed, false, "1*199 2*200 3*201"},
                 {"", "", Way::Changed, true, "1*199 2*200 3*201"},
                 {"retrieve.asneeded=yes", "", Way::Typed, false, "1*200 2*200 3*201"},
                 {"retrieve.asneeded=yes", "", Way::Typed, true, "1*200 2*200 3*201"},
                 {"retrieve.asneeded=yes", "", Way::Imported, false, "1*200 2*200 3*201"},
                 {"", inner, Way::Typed, false, "1*200 2*200 3*201"}};
    const std::string path = GetTempPath() + "rooms.csv";
    std::ofstream(path) << "room\n3\n";
    for (const auto& [loading, groups, way, isSaved, after] : cases) {
        SCOPED_TRACE(loading + groups + std::to_string(static_cast<int>(way)) + std::to_string(isSaved));
        changeElsewhere("DELETE FROM stay");
        changeElsewhere(
            "INSERT INTO stay WITH RECURSIVE c(n) AS (SELECT 0 UNION ALL SELECT n + 1 FROM c WHERE n < 599) "
            "SELECT n / 200 + 1, n % 2, n + 1 FROM c");
        const PZV_PAINTER* painter = openWithPreview(
            GetTempPath() + "rooms.srz",
            "release 9;\nzevoform(units=1)\ndetail(height=20)\n"
            "table(column=(type=long update=yes name=room dbname=\"stay.room\") column=(type=long name=guest "
            "dbname=\"stay.guest\") column=(type=long key=yes name=id dbname=\"stay.id\") update=\"stay\" "
            "updatewhere=0 retrieve=\"SELECT room, guest, id FROM stay ORDER BY room\" " +
                std::string(loading) + ")\ngroup(level=1 header.height=0 trailer.height=0 by=(\"room\"))\n" +
                groups +
                "column(band=detail id=1 name=room tabsequence=10 x=\"1\" y=\"1\" height=\"16\" "
                "width=\"90\")\n");
        ASSERT_TRUE(painter);
        const HWND control = preview(*painter);
        command(IDM_RETRIEVE);
        SetFocus(control);
        const ChooserAnswers chosen({path});
        if (way == Way::Typed) command(IDM_ROW);
        if (way == Way::Imported) {
            command(IDM_IMPORT);
        } else {
            zveSetCurrentCell(control, 1, 1);
            KeyPress('A', MK_CONTROL);
            TypeText("3");
        }
        if (isSaved) command(IDM_UPDATE);
        command(IDM_PRINT_PREVIEW);
        EXPECT_EQ(PartsOf(control, 1), after);
        const MessageBoxAnswers no({IDNO});
        EXPECT_TRUE(close());
    }
}

// Nobody types into it: only an order splits its groups.
TEST_F(PreviewTest, LeavesACrosstabOnPagesAsItWasSorted) {
    const PZV_PAINTER* painter = openWithPreview(
        GetTempPath() + "staff.srz",
        "release 9;\nzevoform(units=1 processing=4)\nheader(height=40)\ndetail(height=20)\n"
        "table(column=(type=long name=dept dbname=\"dept\") column=(type=char(1) name=status "
        "dbname=\"status\") column=(type=char(1) name=sex dbname=\"sex\") column=(type=long name=n "
        "dbname=\"n\") retrieve=\"SELECT dept_id, status, sex, emp_id FROM employee\" crosstabdata=\"long\" "
        "crosstabdata(1)=\"char(1)\" crosstabdata(2)=\"char(1)\" crosstabdata(3)=\"long\")\n"
        "group(level=1 header.height=0 trailer.height=0 by=(\"dept\"))\n"
        "column(band=header id=3 name=sex x=\"200\" y=\"1\" height=\"16\" width=\"60\" crosstab.repeat=yes)\n"
        "column(band=detail id=1 name=dept x=\"1\" y=\"1\" height=\"16\" width=\"60\")\n"
        "column(band=detail id=2 name=status x=\"100\" y=\"1\" height=\"16\" width=\"60\")\n"
        "column(band=detail id=4 name=n x=\"200\" y=\"1\" height=\"16\" width=\"60\" crosstab.repeat=yes)\n"
        "crosstab(band=foreground crosstabonly=yes columns=\"sex\" rows=\"dept, status\" "
        "values=\"count(emp_id for crosstab)\" sourcenames=\"dept, status, sex, emp_id\")\n");
    ASSERT_TRUE(painter);
    command(IDM_RETRIEVE);
    const HWND control = preview(*painter);
    zveSendMessage(control, ZVEM_SET_SORT, 0, reinterpret_cast<LPARAM>("status A"));
    zveSendMessage(control, ZVEM_SORT, 0, 0);
    ASSERT_TRUE(zveSplitsGroups(control));
    const std::string sorted = PartsOf(control, 1);
    command(IDM_PRINT_PREVIEW);
    EXPECT_EQ(PartsOf(control, 1), sorted);
}

// A new row that was deleted comes back as another one.
TEST_F(PreviewTest, TakesBackWhatWasDoneAfterRowsWentToTheirGroups) {
    const std::string object =
        "release 9;\nzevoform(units=1)\ndetail(height=20)\n"
        "table(column=(type=long name=dept dbname=\"n\") retrieve=\"SELECT dept_id / 100 AS n FROM "
        "department "
        "WHERE dept_id < 300 ORDER BY n\" ";
    const std::string groups =
        ")\ngroup(level=1 header.height=0 trailer.height=0 by=(\"dept\"))\n"
        "column(band=detail id=1 name=dept tabsequence=10 x=\"1\" y=\"1\" height=\"16\" width=\"90\")\n";
    const struct {
        std::string sort, kept;
        std::vector<const char*> undone, redone;
    } cases[] = {{"", "", {"1 2 2 ", "2 1 2 ", " 1 2 ", "1 2 "}, {" 1 2 ", "2 1 2 ", "1 2 2 ", "1 2 "}},
                 {"sort=\"dept A\"", "data(1,2,)", {"1 2 2 ", " 1 2 ", "1 2 "}, {" 1 2 ", "1 2 2 ", "1 2 "}}};
    for (const auto& [sort, kept, undone, redone] : cases) {
        const PZV_PAINTER* painter =
            openWithPreview(GetTempPath() + "rooms.srz", object + sort + groups + kept);
        ASSERT_TRUE(painter);
        if (kept.empty()) command(IDM_RETRIEVE);
        const HWND control = preview(*painter);
        const auto shown = [&] {
            std::string all, text;
            for (long row = 1; row <= RowsOf(control); ++row)
                all += (zveGetItemString(control, row, 1, &text), text) + ' ';
            return all;
        };
        SetFocus(control);
        command(IDM_ROW);
        TypeText("2");
        EXPECT_EQ(zveSendMessage(control, ZVEM_ACCEPT_EDIT, 0, 0), 0);
        EXPECT_EQ(shown(), "2 1 2 ");
        command(IDM_PRINT_PREVIEW);
        command(IDM_PRINT_PREVIEW);
        EXPECT_EQ(shown(), "1 2 2 ");
        command(IDM_DELETE_ROW);
        EXPECT_EQ(shown(), "1 2 ");
        const auto travel = [&](unsigned way, const std::vector<const char*>& rows) {
            for (const char* expected : rows) {
                command(way);
                if (!kept.empty()) PumpFor(400);  // the preview follows the design
                EXPECT_EQ(shown(), expected);
            }
        };
        travel(IDM_UNDO, undone);
        travel(IDM_REDO, redone);
        const MessageBoxAnswers no({IDNO});
        EXPECT_TRUE(close());
    }
}
