// The preview, with rows of the sample database.
#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fstream>

#include "control/control.h"
#include "dialogs/presentation/grid_options.h"
#include "dialogs/rows/find.h"
#include "engine/source/writer.h"
#include "generate/save.h"
#include "host/commands.h"
#include "host/database_session.h"
#include "host/frame/program.h"
#include "painter/editing/edit.h"
#include "painter/editing/erase.h"
#include "painter/editing/groups.h"
#include "painter/parts/design.h"
#include "richtext/richtext.h"
#include "tests/content.h"
#include "tests/control/running.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/program.h"
#include "tests/temporary_folder.h"
#include "views/preview/run_window.h"
#include "win32/system.h"
#include "win32/testing_choosers.h"
#include "win32/whole_file.h"

namespace {

class PreviewTest : public ProgramTest {
  public:
    PreviewTest() {
        // Each test may change the rows.
        const auto database = SampleDatabase();
        std::filesystem::copy_file(database, database_, std::filesystem::copy_options::overwrite_existing);
        kxdtsSetStandardLogin({.database = database_});
    }
    ~PreviewTest() override { std::filesystem::remove(database_); }

    HWND preview(const PZV_PAINTER& painter) const { return PreviewOf(painter); }
    PZV_PAINTER* openWithPreview(const std::string& file, const std::string& source) {
        EXPECT_TRUE(kxvmWriteWholeFile(file, source));
        document = kxsysOpenObject(app, file);
        PumpMessages();
        PZV_PAINTER* painter = pzvPainterIn(document);
        if (painter) painter->registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_PREVIEW);
        EXPECT_TRUE(painter && preview(*painter));
        return painter;
    }
    static void retrieveFrom(PZV_PAINTER& painter, const std::string& select) {
        pzvEditDesign(painter, PZVSTEP_CHANGE,
                      [&](zve::Object& object) { object.need(zve::Section::TABLE).set("retrieve", select); });
        painter.undoStack->MarkSaved();
    }
    void command(unsigned id) const {
        SendMessage(document, WM_COMMAND, id, 0);
        PumpMessages();
    }
    // The document that people see.
    LRESULT front() const { return SendMessage(app->mdiClient, WM_MDIGETACTIVE, 0, 0); }
    LRESULT bringForward(const PZV_PAINTER* painter) const {
        const HWND caption = GetParent(painter->documentWindow);
        SendMessage(app->mdiClient, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(caption), 0);
        return front();
    }
    bool isRetrieving() const { return app->transaction && kxvmDbIsAtWork(*app->transaction); }
    static bool execute(KX_TRANSACTION& transaction, const std::string& sql) {
        return kxvmDbBeginTrans(transaction) && kxvmDbPrepare(transaction, sql) &&
               kxvmDbExecute(transaction) && kxvmDbCommit(transaction);
    }
    // What the preview shows of it afterwards was retrieved since.
    void changeElsewhere(const std::string& sql) const {
        KX_TRANSACTION other;
        ASSERT_TRUE(kxvmDbConnect(other, {.database = database_}) && execute(other, sql));
    }
    const std::string& inUse() const { return database_; }
    std::string inDatabase(const std::string& select) const {
        KX_TRANSACTION other;
        KX_DBROW row;
        const bool found = kxvmDbConnect(other, {.database = database_}) && kxvmDbPrepare(other, select) &&
                           kxvmDbExecute(other) && kxvmDbFetch(other, row);
        if (!found) return "nothing";
        const auto* number = std::get_if<std::int64_t>(&row[0]);
        return number ? std::to_string(*number) : std::get<std::string>(row[0]);
    }

  private:
    std::string database_ = GetTempPath() + "preview.db";
};

long RowsOf(HWND control) {
    return zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0);
}

bool Shows(HWND control, const std::string& text) {
    const std::string path = GetTempPath() + "shown.html";
    zveSendMessage(control, ZVEM_SAVE_ROWS, ZVE_SAVED_HTML, reinterpret_cast<LPARAM>(path.c_str()));
    return ContentOf(path).find(text) != std::string::npos;
}

std::string Written(const PZV_PAINTER& painter) {
    return zve::writeObject(pzvWrittenObject(painter)->object);
}

// Calls it each 100 ms, in whatever loop runs, until it answers true or something else is to be done. What it
// does can run loops itself.
void Meanwhile(std::function<bool()> act) {
    static std::function<bool()> step;
    static std::uintptr_t timer = 0;
    KillTimer(nullptr, timer);
    step = std::move(act);
    timer = SetTimer(nullptr, 0, 100, [](HWND, UINT, std::uintptr_t id, DWORD) {
        KillTimer(nullptr, id);
        const std::function<bool()> now = step;
        if (!now()) Meanwhile(now);
    });
}

// Types each text into the dialog that asks for an argument, and confirms it.
void ConfirmArguments(std::vector<const char*> texts) {
    Meanwhile([frame = GetActiveWindow(), texts = std::move(texts)] {
        const HWND dialog = GetActiveWindow();
        if (!dialog || dialog == frame) return false;
        for (const char* text : texts) {
            SetDlgItemText(dialog, 100, text);
            SendDlgItemMessage(dialog, IDOK, BM_CLICK, 0, 0);
        }
        return true;
    });
}

constexpr const char* kEndless =
    "WITH RECURSIVE c(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM c) SELECT max(n), 1, 1, 1, 1, 1, 1 FROM c";

}  // namespace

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
        EXPECT_EQ(GetDlgItemText(dialog, 100), "3");
        SendMessage(dialog, WM_COMMAND, IDCANCEL, 0);
        return true;
    });
    command(IDM_RETRIEVE);
    EXPECT_EQ(RowsOf(preview(*painter)), 1);
}

TEST_F(PreviewTest, AsksForArgumentsOfReportsWithin) {
    PZV_PAINTER* painter = open("sales_overview");
    ASSERT_TRUE(painter);
    const MessageBoxAnswers told;
    Meanwhile([] {
        const HWND dialog = GetActiveWindow();
        if (!GetWindowText(dialog).starts_with("Retrieval Arguments - ")) return false;
        SetDlgItemText(dialog, 100, "3000");
        SendMessage(dialog, WM_COMMAND, IDOK, 0);
        return true;
    });
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    EXPECT_GT(zveSendMessage(preview(*painter), ZVEM_NESTED_COUNT, 0, 0), 0);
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
               const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(600);
               while (std::chrono::steady_clock::now() < end) PumpMessages();
               EXPECT_EQ(GetActiveWindow(), dialog);
               EXPECT_TRUE(IsWindow(control));
           });
    const MessageBoxAnswers no({IDNO});
    EXPECT_EQ(RowsOf(preview(*painter)), 4);
    EXPECT_EQ(no.shown().size(), 1u);
    EXPECT_TRUE(close());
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
        const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(300);
        while (std::chrono::steady_clock::now() < end) PumpMessages();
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

TEST_F(PreviewTest, SettlesItsRowsBeforeAHostReadsTheObjectAnew) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    IKX_Publisher& publisher = pzvPublisherOf(*painter);
    SetFocus(preview(*painter));
    zveSetCurrentCell(preview(*painter), 1, 2);
    TypeText("Aaron");
    const std::string name = painter->objectName;
    const MessageBoxAnswers answers({IDCANCEL, IDNO});
    EXPECT_EQ(pzvAsk(publisher, PZVOC_BEFOREREBUILD), 1);
    EXPECT_EQ(pzvAsk(publisher, PZVOC_BEFOREREBUILD), 0);
    painter->objectName = "other";
    painter->isNew = true;
    publisher.Publish(nullptr, PZVOC_AFTERREBUILD, 0, 0);
    publisher.Publish(nullptr, PZVOC_BEFOREREBUILD, 0, 0);  // a host that doesn't ask
    EXPECT_EQ(painter->objectName, name);
    EXPECT_FALSE(painter->isNew);
    EXPECT_TRUE(close());
}

TEST_F(PreviewTest, DoesWhatHostsAskOfIt) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    IKX_Publisher& publisher = pzvPublisherOf(*painter);
    EXPECT_EQ(pzvAsk(publisher, PZVE_PREVIEW35031), 0);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    painter->registry->QueryService<IVS_PaneManager>()->SetLayout("KXTB{0 ZVLO{0 }ZVPR{0 }0 }");
    EXPECT_FALSE(IsWindowVisible(preview(*painter)));
    EXPECT_EQ(pzvAsk(publisher, PZVE_PREVIEW35031), 1);
    EXPECT_TRUE(IsWindowVisible(preview(*painter)));

    const auto* shown = reinterpret_cast<const ZVE_OBJECT*>(pzvAsk(publisher, PZVE_HOST34019));
    ASSERT_TRUE(shown);
    EXPECT_EQ(pzvReadTableDefinition(shown).retrieve, painter->object->table.retrieve);
    auto* view = reinterpret_cast<IKX_Subscriber*>(pzvAsk(publisher, PZVE_PREVIEW35026));
    ASSERT_TRUE(view);
    const PZV_COMMANDRECORD pages{IDM_PRINT_PREVIEW, nullptr, 0};
    view->Notify(PZVOC_COMMAND33, reinterpret_cast<WPARAM>(&pages), 0);
    EXPECT_EQ(zveDescribe(preview(*painter), "zevoform.print.preview"), "yes");

    const MessageBoxAnswers no({IDNO});
    retrieveFrom(*painter, kEndless);
    EXPECT_EQ(pzvAsk(publisher, PZVE_RETRIEVING), 0);
    bool retrieved = false;
    Meanwhile([&] {
        if (!pzvAsk(publisher, PZVE_RETRIEVING)) return false;
        return retrieved = pzvAsk(publisher, PZVE_RETRIEVE) == 1;  // ends it
    });
    EXPECT_EQ(pzvAsk(publisher, PZVE_RETRIEVE), 1);
    while (!retrieved) PumpMessages();
    EXPECT_EQ(pzvAsk(publisher, PZVE_RETRIEVING), 0);
    EXPECT_TRUE(close());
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

// ---- Changing rows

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
        KeyPress(VK_RETURN);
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
    pzvEditDesign(*painter, PZVSTEP_CHANGE,
                  [](zve::Object& object) { object.need(zve::Section::TABLE).set("sort", "gone A "); });
    EXPECT_EQ(zveStatusText(preview(*painter)), invalid) << "of the rows that were there";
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
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(500);
    while (std::chrono::steady_clock::now() < end) PumpMessages();
    EXPECT_EQ(front(), before);
    EXPECT_TRUE(no.shown().empty());
    bringForward(outer);
    EXPECT_TRUE(Shows(preview(*outer), "Nowhere"));
    EXPECT_EQ(no.shown().size(), 1u);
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
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(500);
    while (std::chrono::steady_clock::now() < end) PumpMessages();
    EXPECT_EQ(before, reinterpret_cast<LRESULT>(GetParent(other->documentWindow)));
    EXPECT_EQ(front(), before);
    EXPECT_EQ(told.shown().size(), count);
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
    constexpr int kFirstArgument = 100;
    const LRESULT answered = During(
        [&] {
            command(IDM_RETRIEVE);
            const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
            while (nested() == 0 && std::chrono::steady_clock::now() < end) continue;
            return nested();
        },
        [&](HWND dialog) {
            SetDlgItemText(dialog, kFirstArgument, "100");
            Press(dialog, IDOK);
        });
    EXPECT_GT(answered, 0);
    EXPECT_EQ(zveStatusText(preview(*painter)), "");
    pzvEditControls(*painter, PZVSTEP_CHANGE, {pzvFindControl(*painter, report)},
                    [](PZV_SAVEDCONTROL& control) { control.set("border", "2"); });
    EXPECT_EQ(nested(), answered) << "the answer still holds";
}

TEST_F(PreviewTest, AsksForCriteriaOnlyWhenThePersonRetrieves) {
    PZV_PAINTER* painter = open("find_employees");
    ASSERT_TRUE(painter);
    Meanwhile([] {
        const HWND dialog = GetActiveWindow();
        if (!GetWindowText(dialog).starts_with("Specify Retrieval Criteria")) return false;
        constexpr int kGrid = 101, kName = 2;
        zveSetItemString(GetDlgItem(dialog, kGrid), 1, kName, "%an%");
        Press(dialog, IDOK);
        return true;
    });
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const long found = RowsOf(preview(*painter));
    EXPECT_EQ(std::to_string(found), inDatabase("SELECT count(*) FROM employee WHERE emp_name LIKE '%an%'"));
    retrieveFrom(*painter, std::string(painter->object->table.retrieve) + " WHERE 1 = 1");
    EXPECT_EQ(RowsOf(preview(*painter)), found);
}

TEST_F(PreviewTest, ImportsRowsAlsoWhereNobodyEditsThem) {
    for (const char* entry : {"sales_graph", "employee_list"}) {
        app->companionTool = entry == std::string_view("employee_list");
        PZV_PAINTER* painter = open(entry);
        ASSERT_TRUE(painter);
        ChooseMenuCommand(app->frameWindow, IDM_PREVIEW);
        const HWND control = preview(*painter);
        ASSERT_TRUE(control);
        const ChooserAnswers file;
        EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_IMPORT)) << entry;
        PumpMessages();
        EXPECT_EQ(file.shown().size(), 1u);

        bool offersRetrieve = false;
        const PopupMenuAnswers menu([&](HMENU popup) {
            offersRetrieve = GetMenuState(popup, IDM_RETRIEVE, MF_BYCOMMAND) == MF_ENABLED;
            return 0u;
        });
        MouseClick(control, 30, 60, MouseButton::Right);
        PumpMessages();
        EXPECT_TRUE(offersRetrieve) << entry;
    }
}

// A person works on the design, sees a row below it that shouldn't be there, and clicks beside its texts.
TEST_F(PreviewTest, ARightClickMeansTheRowUnderThePointer) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ChooseMenuCommand(app->frameWindow, IDM_PREVIEW);
    const HWND control = preview(*painter);
    ASSERT_TRUE(control);
    const long rows = RowsOf(control);
    zveSetCurrentCell(control, rows, 2);
    SetFocus(painter->designWindow);
    std::string clicked;
    const PopupMenuAnswers menu([&](HMENU) {
        zveGetItemString(control, zveSendMessage(control, ZVEM_CLICKED_ROW, 0, 0), 2, &clicked);
        return static_cast<unsigned>(IDM_DELETE_ROW);
    });
    RECT area;
    GetClientRect(control, &area);
    MouseClick(control, area.right - 30, 100, MouseButton::Right);
    PumpMessages();
    ASSERT_FALSE(clicked.empty());
    EXPECT_EQ(RowsOf(control), rows - 1);
    EXPECT_FALSE(Shows(control, clicked));

    zveSetCurrentCell(control, 2, 2);
    const PopupMenuAnswers nothing([](HMENU) { return 0u; });
    for (const int x : {80, static_cast<int>(area.right) - 30})
        MouseClick(control, x, 75, MouseButton::Right);
    EXPECT_EQ(zveSendMessage(control, ZVEM_CURRENT_ROW, 0, 0), 2) << "a heading is no row";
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

TEST_F(PreviewTest, GoesOnWithTheRowsOfTheOneThatWasClosed) {
    PZV_PAINTER* painter = open("employee_card");
    ASSERT_TRUE(painter);
    const auto opensAgain = [&](const std::function<void()>& meanwhile = [] {}) {
        EXPECT_TRUE(painter->registry->QueryService<IVS_PaneManager>()->SetLayout("ZVLO{0 }"));
        PumpMessages();
        EXPECT_FALSE(pzvIsViewOpen(pzvPublisherOf(*painter), PZVIEW_PREVIEW));
        meanwhile();
        ConfirmArguments({"4"});
        ChooseMenuCommand(app->frameWindow, IDM_PREVIEW);
        std::string name;
        const HWND control = preview(*painter);
        if (!control) return std::string("nothing");
        zveGetItemString(control, 1, 2, &name);
        return name;
    };
    ConfirmArguments({"3"});
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    std::string first;
    zveGetItemString(preview(*painter), 1, 2, &first);
    changeElsewhere("UPDATE employee SET emp_name = 'Number ' || emp_id");
    EXPECT_EQ(opensAgain(), first);
    EXPECT_EQ(opensAgain([&] {
                  pzvEditDesign(*painter, PZVSTEP_CHANGE, [](zve::Object& object) {
                      object.need(zve::Section::DETAIL).set("color", "255");
                  });
              }),
              first);
    PZV_GRIDOPTIONS options = pzvReadGridOptions(app);
    options.retrievesOnPreview = false;
    pzvWriteGridOptions(app, options);
    EXPECT_EQ(opensAgain(), first);
    options.retrievesOnPreview = true;
    pzvWriteGridOptions(app, options);

    zveSetItemString(preview(*painter), 1, 2, "Given up");
    {
        const MessageBoxAnswers no({IDNO});
        EXPECT_EQ(opensAgain(), "Number 4");
    }
    changeElsewhere("UPDATE employee SET emp_name = 'Shown to others'");
    EXPECT_EQ(opensAgain([&] { pzvPublisherOf(*painter).Publish(nullptr, PZVE_CONNECTED, 0, 0); }),
              "Shown to others");
    kxsysProfileSetString(app, "zevo form", "preview_retaindata", "0");
    changeElsewhere("UPDATE employee SET emp_name = 'Later'");
    EXPECT_EQ(opensAgain(), "Later");
    kxsysProfileSetString(app, "zevo form", "preview_retaindata", "1");
    EXPECT_EQ(opensAgain([&] {
                  retrieveFrom(
                      *painter,
                      "SELECT emp_id, 'Others', sex, status, dept_id, hire_date, salary, photo_file, notes "
                      "FROM employee WHERE emp_id = :emp");
              }),
              "Others");
    Meanwhile([] { return true; });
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
    while (told.shown().empty() && std::chrono::steady_clock::now() < end) PumpMessages();
    PumpMessages();
    EXPECT_EQ(told.shown().size(), 1u);
    EXPECT_FALSE(pzvAsk(pzvPublisherOf(*painter), PZVE_PREVIEW)) << "there are rows";

    SetFocus(view);
    command(IDM_ROW);
    const HWND control = pzvFindEngineControl(view);
    EXPECT_EQ(RowsOf(control), 1);
    zveSetItemString(control, 1, zveFindColumnRef(control, "dept_name"), "New");
    command(IDM_UPDATE);
    EXPECT_EQ(told.shown().size(), 1u) << told.shown().back().text;
    EXPECT_TRUE(close());
    std::filesystem::remove(other);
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

TEST_F(PreviewTest, ScrollingTakesNoMessageAway) {
    const PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ChooseMenuCommand(app->frameWindow, IDM_PREVIEW);
    const HWND rows = preview(*painter);
    ASSERT_TRUE(rows);
    kxsysMessageById(app, zvResources(), texts::kNoExpression, KXMSG_ERROR);
    const std::string told = host::ActiveDocument()->message;
    const std::string first = zveDescribe(rows, "zevoform.firstrowonpage");
    SendMessage(rows, WM_VSCROLL, SB_PAGEDOWN, 0);
    PumpMessages();
    EXPECT_NE(zveDescribe(rows, "zevoform.firstrowonpage"), first);
    EXPECT_EQ(host::ActiveDocument()->message, told);
}

// ---- Limits and interruptions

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

long PagesIn(const std::string& pdf) {
    const std::string bytes = ContentOf(pdf);
    long count = 0;
    for (std::size_t at = 0; (at = bytes.find("/Type /Page\n", at)) != std::string::npos; ++at) ++count;
    return count;
}

// What the dialog asks is for one print.
TEST_F(PreviewTest, KeepsNothingOfAPrint) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    ASSERT_TRUE(control);
    const std::string printed = GetTempPath() + "printed.pdf", saved = GetTempPath() + "saved.pdf";
    const auto pagesSaved = [&] {
        zveSendMessage(control, ZVEM_SAVE_ROWS, ZVE_SAVED_PDF, reinterpret_cast<LPARAM>(saved.c_str()));
        return PagesIn(saved);
    };
    const long pages = pagesSaved();
    const ChooserAnswers file({printed});
    During([&] { command(IDM_PRINT_DEFINITION); },
           [](HWND dialog) {
               constexpr int kCopies = 111, kPages = 115, kPrinter = 117;
               Press(dialog, kPrinter);
               SetDlgItemText(dialog, kCopies, "5");
               SetDlgItemText(dialog, kPages, "1");
               Press(dialog, IDOK);
           });
    EXPECT_EQ(PagesIn(printed), 5);
    EXPECT_EQ(pagesSaved(), pages);
    EXPECT_EQ(zvePrinterOf(control).dmDeviceName, "") << "nobody has agreed to lose the file next time";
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
        asked = GetDlgItemText(dialog, 100);
        SetDlgItemText(dialog, 100, "4");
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

// ---- Finding

TEST(FindingTest, MakesAConditionOfWhatWasTyped) {
    const struct {
        bool holdsTexts;
        const char* text;
        bool matchCase;
        const char* condition;
    } rows[] = {
        {true, "O'Neil", false, R"(upper(c) = upper("O'Neil"))"},
        {true, "O'Neil", true, R"(c = "O'Neil")"},
        {true, "'as typed'", true, "c = 'as typed'"},
        {true, R"(5" or "1" = "1)", true, R"(c = "5~" or ~"1~" = ~"1")"},
        {true, R"("1" = "1")", true, R"(c = "~"1~" = ~"1~"")"},
        {false, "12.5", false, "c = 12.5"},
    };
    for (const auto& row : rows)
        EXPECT_EQ(pzvtFindCondition("c", row.holdsTexts, row.text, row.matchCase), row.condition);
}

TEST(FindingTest, TakesWhatStandsOnTheScreen) {
    constexpr int kFindText = 212;
    PZVT_FINDREQUEST request;  // the next search is for the column in which one stands by then
    const auto finds = [&request](const Running& running, int column, const std::string& text) {
        SetFocus(running.control);
        EXPECT_EQ(zveSetCurrentCell(running.control, 1, column), 0);
        const MessageBoxAnswers boxes;
        return During([&] { return zvFindIt(running.control, running.control, request, PZVT_FIND::ASK); },
                      [&](HWND dialog) {
                          SetWindowText(GetDlgItem(dialog, kFindText), text);
                          Press(dialog, IDOK);
                          if (!boxes.shown().empty()) Press(dialog, IDCANCEL);
                      });
    };
    const Running card("employee_card");  // with departments from another table
    ASSERT_EQ(card.retrieve({std::int64_t{3}}), 1);
    SetFocus(card.control);
    ASSERT_EQ(zveSetCurrentCell(card.control, 1, 5), 0);
    const std::string department = zveGetEditText(card.control);
    ASSERT_NE(department, card.text(1, 5));
    EXPECT_TRUE(finds(card, 5, department));
    EXPECT_FALSE(finds(card, 5, "No such department"));
    for (const char* status : {"A", "T"}) {
        zveSetItemString(card.control, 1, 4, status);
        EXPECT_EQ(finds(card, 4, "Active"), *status == 'A') << "its check box has that text in both cases";
    }

    const Running other(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
        "table(column=(type=char(20) name=phone)column=(type=decimal(3) name=rate))\r\n"
        "data(\"5551234567\",0.125)\r\n"
        "column(band=detail id=1 name=phone tabsequence=1 x=\"0\" y=\"0\" height=\"16\" width=\"99\" "
        "editmask.mask=\"(###) ###-####\")\r\n"
        "column(band=detail id=2 name=rate tabsequence=2 x=\"99\" y=\"0\" height=\"16\" width=\"99\" "
        "format=\"0.0%\" edit.limit=0)\r\n");
    EXPECT_TRUE(finds(other, 1, "(555) 123-4567"));
    EXPECT_TRUE(finds(other, 2, "12.5%"));
    EXPECT_FALSE(finds(other, 2, "12.6%"));
}

// Its rows come as they were kept, and are put in order then.
TEST_F(PreviewTest, BeginsAReportFileWithItsFirstRow) {
    const std::string file = GetTempPath() + "first.qrf";
    {
        const Running running("employee_list");
        running.retrieve();
        zveSetItemString(running.control, 1, 2, "Zuleika");
        ASSERT_EQ(zveSendMessage(running.control, ZVEM_SAVE_ROWS, ZVE_SAVED_REPORT,
                                 reinterpret_cast<LPARAM>(file.c_str())),
                  0);
    }
    document = kxsysOpenObject(app, file);
    PumpMessages();
    PZV_PAINTER* painter = pzvPainterIn(document);
    ASSERT_TRUE(painter);
    const HWND control = preview(*painter);
    std::string last;
    zveGetItemString(control, RowsOf(control), 2, &last);
    EXPECT_EQ(last, "Zuleika");
    EXPECT_EQ(zveSendMessage(control, ZVEM_CURRENT_ROW, 0, 0), 1);
    EXPECT_EQ(zveDescribe(control, "zevoform.firstrowonpage"), "1");
}

// ---- The run window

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

TEST_F(PreviewTest, WhoComesBackToADocumentTypesIntoTheCellThatHeLeft) {
    ASSERT_TRUE(open("phone_list"));
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND shown = preview(*painter);
    ShowWindow(GetParent(document), SW_MAXIMIZE);
    constexpr int kSalary = 6;
    zveSetCurrentCell(shown, 1, kSalary);
    SetFocus(shown);
    const auto turn = [] {
        KeyPress(VK_F6, MK_CONTROL);
        PumpMessages();
    };
    {
        // But first he has to mend what stands there.
        TypeText("x");
        const LRESULT shownFirst = front();
        const MessageBoxAnswers told;
        turn();
        EXPECT_EQ(told.shown().size(), 1u);
        EXPECT_EQ(front(), shownFirst);
        TypeText("8");
        EXPECT_EQ(zveGetEditText(shown), "8");
    }
    KeyPress(VK_END);
    const std::string before = Written(*painter);
    turn();
    turn();
    TypeText("7");
    EXPECT_EQ(zveSendMessage(shown, ZVEM_ACCEPT_EDIT, 0, 0), 0);
    double salary = 0;
    zveGetItemNumber(shown, 1, kSalary, &salary);
    EXPECT_EQ(salary, 7);
    EXPECT_EQ(Written(*painter), before);
}

TEST_F(PreviewTest, ATextGoesOnWhereItsDocumentTakesAnotherSize) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND shown = preview(*painter);
    zveSetCurrentCell(shown, 1, 2);
    SetFocus(shown);
    TypeText("Ha");
    ShowWindow(GetParent(document), SW_MAXIMIZE);
    PumpMessages();
    TypeText("n");
    ShowWindow(GetParent(document), SW_RESTORE);
    PumpMessages();
    TypeText("s");
    EXPECT_EQ(zveGetEditText(shown), "Hans");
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
