#include "dialogs/datasource/quick_select.h"
#include "dialogs/datasource/select_tabs.h"
#include "dialogs/datasource/sql_select.h"
#include "dialogs/form/fields.h"
#include "engine/source/writer.h"
#include "host/database_session.h"
#include "painter/parts/design.h"
#include "tests/painter/wizards.h"
#include "tests/temporary_folder.h"

namespace {

constexpr int kSyntax = sql_select::kGrids + select_tabs::kSyntax;
constexpr const char* kSelect = "SELECT dept_id AS dept, emp_name AS name, salary AS pay FROM employee";

struct Pages final : wizard::Host {
    std::vector<std::string> shown;
    void goOn(std::string_view page) override { shown.emplace_back(page); }
};

class Wizard : public WizardTest {
  public:
    Wizard() {
        kxdtsSetStandardLogin({.database = SampleDatabase()});
        app->serviceRegistry->RegisterService<wizard::Host>(pages);
    }
    ~Wizard() override { CallWizard("kxpzv_init_opendatasource"); }

    // The pane in which the person writes it.
    HWND writeSelect(PZV_NEWSTYLE style, const std::string& select) {
        CallWizard("kxpzv_sql_select", static_cast<int>(style));
        const HWND pane = Holder(front(), kSyntax);
        if (!pane) return nullptr;
        forms::Lines{{kSyntax}}.show({pane}, select);
        SendMessage(pane, WM_COMMAND, MAKEWPARAM(kSyntax, EN_CHANGE), 0);
        return pane;
    }
    static std::string written(const PZV_PAINTER& painter) {
        return zve::writeObject(pzvWrittenObject(painter)->object);
    }

    const std::shared_ptr<Pages> pages = std::make_shared<Pages>();
    const MessageBoxAnswers boxes;
};

class WizardStyles : public Wizard, public testing::WithParamInterface<PZV_NEWSTYLE> {};

TEST_P(WizardStyles, EndInAnObjectThatShowsItsRows) {
    constexpr const char* kPages[] = {"k12_zvcomposite/2", "k13_zvcrosstab/2", "k14_zvfreeform/2",
                                      "k15_zvgraph/2",     "k16_zvgrid/2",     "k17_zvgroup/2",
                                      "k18_zvlabel/2",     "k19_zvnup/2",      "k20_zvole2/2",
                                      "k21_zvrichtext/2",  "k22_zvtabular/2"};
    const HWND pane = writeSelect(GetParam(), kSelect);
    ASSERT_TRUE(pane);
    Press(pane, IDOK);
    PumpMessages();
    EXPECT_FALSE(IsWindow(pane));
    EXPECT_EQ(pages->shown, std::vector<std::string>{kPages[static_cast<int>(GetParam()) - 1]});
    const std::string select = TextFromWizard("kxpzv_get_select_stmt");
    EXPECT_EQ(select, kSelect);
    EXPECT_EQ(TextFromWizard("kxpzv_zv_getspcolnames", select), "dept,name,pay,");

    PZV_PAINTER* painter = finish(GetParam(), {select});
    ASSERT_TRUE(painter);
    EXPECT_TRUE(painter->isNew);
    EXPECT_EQ(documents(), 1);
    const HWND preview = PreviewOf(*painter);
    ASSERT_TRUE(preview);
    EXPECT_GT(rowsIn(preview), 0);
    EXPECT_TRUE(boxes.shown().empty()) << boxes.shown()[0].text;
    EXPECT_EQ(CallWizard("kxpzv_get_select_stmt"), KX_CALLVALUE()) << "the next wizard begins anew";
}
INSTANTIATE_TEST_SUITE_P(All, WizardStyles, testing::ValuesIn(kAllStyles),
                         [](const auto& style) { return std::to_string(static_cast<int>(style.param)); });

// What the last pages ask for stands in the object; what they leave open is as the engine lays it out.
TEST_F(Wizard, ObjectsAreAsTheirPagesSay) {
    CallWizard("kxpzv_zv_saveoptions", "PreviewOnNew", "no");
    const std::string salary = "SELECT emp_name AS name, salary AS pay FROM employee WHERE salary > :least";
    Press(writeSelect(PZV_NEWSTYLE::GRAPH, salary), IDOK);
    PumpMessages();
    const std::string grid = "style(type=grid)", graph = "style(type=graph)";
    const struct {
        std::function<void()> open;
        std::vector<std::string> has;
        std::vector<std::string> hasNot{};
    } cases[] = {
        {[&] {
             CallWizard("kxpzv_zv_painter_graph", salary, graph, "name", "avg(pay for graph)", "name", "Pay",
                        12, 4, 0, "");
         },
         {"arguments=((\"least\", number))", "category=\"name\"", "values=\"avg(pay for graph)\"",
          "series=\"name\"", "title=\"Pay\"", "graphtype=\"13\""}},
        {[&] { CallWizard("kxpzv_zv_painter_graph", kSelect, graph, "dept", "", "", "", 6, 4, 0, ""); },
         {"category=\"dept\"", "sum(pay for graph)", "title=\"Pay by Dept\"", "graphtype=\"7\""},
         {"series=\""}},
        {[&] {
             CallWizard("kxpzv_zv_painter_crosstab", kSelect, "style(type=crosstab)", "name",
                        "sum(pay for crosstab)", "dept", 2, 0, 0, "");
         },
         {"crosstab.dynamic = no", "rows = \"name\"", "columns = \"dept\""}},
        {[&] { CallWizard("kxpzv_zv_painter", "city,string,30,\\tsince,date,", grid, 5, 1, ""); },
         {"unbound", "type=char(30)", "name=since"}},
        {[&] { CallWizard("kxpzv_zv_painter", "city,string,30,", grid, 5, 1, "1 execute places;1 "); },
         {"procedure=\"1 execute places;1 \"", "name=city"},
         {"unbound"}},
        {[&] { CallWizard("kxpzv_zv_painter", kSelect, "style(type=richtext)", 10, 0, ""); },
         {"richtext.backcolor=1073741824"}},
        {[&] { CallWizard("kxpzv_zv_painter", kSelect, grid, 5, 7, ""); }, {"detail("}, {"employee"}},
    };
    for (const auto& [open, has, hasNot] : cases) {
        open();
        PumpMessages();
        const PZV_PAINTER* painter = pzvPainterIn(front());
        ASSERT_TRUE(painter) << has[0];
        const std::string source = written(*painter);
        for (const std::string& part : has) EXPECT_TRUE(source.find(part) != source.npos) << part;
        for (const std::string& part : hasNot) EXPECT_TRUE(source.find(part) == source.npos) << part;
    }
    EXPECT_TRUE(boxes.shown().empty()) << boxes.shown()[0].text;
}

TEST_F(Wizard, GoesOnAfterWhatFailed) {
    Press(writeSelect(PZV_NEWSTYLE::GRID, kSelect), IDOK);
    PumpMessages();
    CallWizard("kxpzv_zv_painter", "SELECT a FROM nowhere", "style(type=grid)", 5, 0, "");
    CallWizard("kxpzv_zv_painter", "", "style(type=grid)", 5, 0, "");
    ASSERT_EQ(boxes.shown().size(), 2u);
    EXPECT_EQ(boxes.shown()[0].caption, "Zevoform Wizard");
    EXPECT_NE(boxes.shown()[0].text.find("nowhere"), std::string::npos);
    EXPECT_EQ(documents(), 0);
    EXPECT_EQ(TextFromWizard("kxpzv_get_select_stmt"), kSelect);
    CallWizard("kxpzv_zv_painter", "", "style(type=grid)", 5, 1, "");
    EXPECT_EQ(boxes.shown().size(), 3u) << "nobody wants an object without columns";
    // As when the painter closes that had connected.
    kxdtsDisconnect(app);
    EXPECT_TRUE(finish(PZV_NEWSTYLE::GRID, {kSelect}));
}

TEST_F(Wizard, TakesOnlyWhatBelongsToItsSource) {
    const std::string salary = "SELECT emp_name AS name FROM employee WHERE salary > ";
    const HWND former = writeSelect(PZV_NEWSTYLE::GRID, salary + ":former");
    Press(writeSelect(PZV_NEWSTYLE::GRID, salary + ":least"), IDOK);
    Press(former, IDOK);
    PumpMessages();
    EXPECT_EQ(pages->shown.size(), 1u) << "the former wizard was given up";
    EXPECT_EQ(TextFromWizard("kxpzv_get_select_stmt"), salary + ":least");
    CallWizard("kxpzv_zv_saveoptions", "PreviewOnNew", "no");  // it would ask for the argument
    const PZV_PAINTER* painter = finish(PZV_NEWSTYLE::GRID, {salary + ":other"});
    ASSERT_TRUE(painter);
    EXPECT_EQ(painter->object->table.arguments, (PZV_ARGLIST{{{"other", 1}}}));
}

TEST_F(Wizard, LosesNoSelectThatIsStillWritten) {
    const HWND pane = writeSelect(PZV_NEWSTYLE::GRID, kSelect);
    // As when the painter closes that had connected.
    kxdtsDisconnect(app);
    PumpMessages();
    EXPECT_FALSE(IsWindow(pane));
    Press(Holder(front(), kSyntax), IDOK);
    PumpMessages();
    EXPECT_EQ(TextFromWizard("kxpzv_get_select_stmt"), kSelect);
    EXPECT_EQ(pages->shown.size(), 1u);
}

TEST_F(Wizard, EndsWithItsSelect) {
    writeSelect(PZV_NEWSTYLE::GRID, kSelect);
    const auto closes = [&](int answer) {
        const MessageBoxAnswers asked({answer});
        SendMessage(GetParent(front()), WM_CLOSE, 0, 0);
        PumpMessages();
        EXPECT_EQ(asked.shown().size(), 1u);
        return documents() == 0;
    };
    EXPECT_FALSE(closes(IDNO));
    EXPECT_TRUE(closes(IDYES));
    EXPECT_TRUE(pages->shown.empty());
    EXPECT_EQ(CallWizard("kxpzv_get_select_stmt"), KX_CALLVALUE());
}

// It shows no lines whose kind a person could change.
TEST_F(Wizard, SelectsQuicklyWhatTheGovernorAllows) {
    const TemporaryFolder folder;
    const std::string file = (folder / "a.db").string();
    KX_TRANSACTION transaction;
    ASSERT_TRUE(kxvmDbConnect(transaction, {.database = file, .create = true}));
    for (const char* sql : {"CREATE TABLE a (id INTEGER PRIMARY KEY)", "CREATE TABLE b (a_id REFERENCES a)"})
        ASSERT_TRUE(kxvmDbPrepare(transaction, sql) && kxvmDbExecute(transaction));
    kxdtsSetStandardLogin({.database = file});
    app->companionTool = true;
    for (const auto& [setting, join] : {std::pair("0", "LEFT JOIN"), {"2", "  JOIN"}}) {
        kxsysProfileSetString(app, PZV_PREFERENCES, "report_governor_outerjoin", setting);
        const std::string select = During([&] { return TextFromWizard("kxpzv_quick_select", 0); },
                                          [](HWND dialog) {
                                              SetFocus(GetDlgItem(dialog, quick_select::kTables));
                                              for (const int key : {VK_SPACE, VK_DOWN, VK_SPACE})
                                                  KeyPress(key);
                                              Press(dialog, IDOK);
                                          });
        EXPECT_NE(select.find(join), std::string::npos) << select;
    }
    kxsysProfileSetString(app, PZV_PREFERENCES, "report_governor_outerjoin", "0");
    app->companionTool = false;
    kxdtsSetStandardLogin({.database = SampleDatabase()});
}

TEST_F(Wizard, RefusesCallsThatItDoesNotKnow) {
    const std::pair<const char*, std::vector<KX_CALLVALUE>> calls[] = {
        {"kxpzv_zv_saveoptions", {"a"}},
        {"kxpzv_zv_saveoptions", {"refused", 1}},
        {"kxpzv_zv_saveoptions", {"refused", "b", "c"}},
        {"kxpzv_zv_unknown", {}},
    };
    for (const auto& [name, arguments] : calls) {
        KX_CALL call{arguments, {}};
        EXPECT_FALSE(wizard::Call(name, call)) << name;
    }
    EXPECT_EQ(TextFromWizard("kxpzv_zv_getoptions", "refused"), "-1");
}

TEST_F(Wizard, TellsItsPagesWhatTheyAskFor) {
    app->newControlDefaults.reset();
    const TemporaryFolder folder;
    const std::string stocks = (folder / "stocks.ini").string();
    for (const char* name : {"Small", "Large"}) WritePrivateProfileString("labels", name, "1", stocks);
    WritePrivateProfileString("Small", "width", "2500", stocks);
    CallWizard("kxpzv_zv_saveoptions", "wizard_test", "kept");
    CallWizard("kxpzv_zv_setmanual", 1);
    const KX_CALLVALUE null = KX_NULLTEXT(), none;
    const struct {
        KX_CALLVALUE answer;
        KX_CALLVALUE expected;
    } cases[] = {
        {CallWizard("kxpzv_zv_getsyscolornumber", "Window Background"), "1073741824"},
        {CallWizard("kxpzv_zv_getsyscolornumber", "Link Visited"), "134217859"},
        {CallWizard("kxpzv_zv_getsyscolornumber", "link visited"), null},
        {CallWizard("kxpzv_zv_getcoloroption", "no such color"), "0"},
        {CallWizard("kxpzv_zv_getstyle", 0, 1, 255, 2, false),
         "text(color=0 background.mode=1 background.color=536870912 border=1) "
         "column(color=255 background.mode=1 background.color=536870912 border=2)"},
        {CallWizard("kxpzv_zv_getoptions", "wizard_test"), "kept"},
        {CallWizard("kxpzv_zv_getoptions", "stored_procedure_build"), "0"},
        {CallWizard("kxpzv_zv_isquon"), false},
        {CallWizard("kxpzv_zv_getpredefinedlabels", stocks), "Small;Large;"},
        {CallWizard("kxpzv_zv_getlabelinfo", "int", "Small", "width", 1, "", stocks), "2500"},
        {CallWizard("kxpzv_zv_getlabelinfo", "string", "Small", "shape", 1, "oval", stocks), "oval"},
        {CallWizard("kxpzv_zv_getlabelinfo", "Int", "Small", "width", 1, "", stocks), none},
        {CallWizard("kxpzv_validatenestzv", "phone_list", 0), 1},
        {CallWizard("kxpzv_validatenestzv", "welcome_letter", 0), 0},
        {CallWizard("kxpzv_validatenestzv", "no_such_object", 0), 0},
        {CallWizard("kxpzv_zv_getspcolnames", ""), null},
        {CallWizard("kxpzv_getzvsyntax", "a,string,", "style(type=grid)", 2), null},
        {CallWizard("kxpzv_zv_proclist", true, 0), none},
        {CallWizard("kxpzv_get_execsyn", 1, ""), ""},
        {CallWizard("kxpzv_zv_getspsource", 1), ""},
    };
    for (std::size_t i = 0; i < std::size(cases); ++i) EXPECT_EQ(cases[i].answer, cases[i].expected) << i;
    EXPECT_TRUE(TextFromWizard("kxpzv_getzvlist").starts_with("customer_labels,"));
    const std::string known = TextFromWizard("kxpzv_zv_getlabelinifile", 0);
    EXPECT_FALSE(TextFromWizard("kxpzv_zv_getpredefinedlabels", known).empty());
    EXPECT_NE(TextFromWizard("kxpzv_getzvsyntax", "a,string,", "style(type=grid)", 1).find("name=a"),
              std::string::npos);
}

TEST_F(Wizard, ReadsStoredQueries) {
    EXPECT_EQ(CallWizard("kxpzv_zv_validate_query", "staff_and_places"), KX_CALLVALUE(1));
    EXPECT_EQ(CallWizard("kxpzv_zv_validate_query", "staff_and_places\t/nowhere.kxl"), KX_CALLVALUE(0));
    const KX_CALLVALUE chosen =
        During([] { return CallWizard("kxpzv_zv_get_query", 0); }, [](HWND dialog) { Press(dialog, IDOK); });
    EXPECT_EQ(chosen, KX_CALLVALUE("staff_and_places\t" + SampleLibrary()));
    EXPECT_EQ(During([] { return CallWizard("kxpzv_zv_get_query", 0); },
                     [](HWND dialog) { Press(dialog, IDCANCEL); }),
              KX_CALLVALUE());
    const std::string select = TextFromWizard("kxpzv_zv_query2kxselect", std::get<std::string>(chosen));
    EXPECT_FALSE(TextFromWizard("kxpzv_zv_getspcolnames", select).empty());
}

// One picture for each of its colours, also when it is asked again.
TEST_F(Wizard, FillsColourLists) {
    const HWND list =
        CreateWindowEx(0, WC_LISTVIEW, "", WS_POPUP, 0, 0, 99, 99, nullptr, nullptr, nullptr, nullptr);
    for (int i = 0; i < 2; ++i) CallWizard("kxpzv_zv_getcolors", reinterpret_cast<std::intptr_t>(list));
    const auto images = reinterpret_cast<HIMAGELIST>(SendMessage(list, LVM_SETIMAGELIST, LVSIL_SMALL, 0));
    const HDC screen = GetDC(nullptr);
    const HBITMAP more = CreateCompatibleBitmap(screen, 16, 16);
    EXPECT_EQ(ImageList_Add(images, more), 66);
    DeleteObject(more);
    ReleaseDC(nullptr, screen);
    ImageList_Destroy(images);
    DestroyWindow(list);
}

}  // namespace
