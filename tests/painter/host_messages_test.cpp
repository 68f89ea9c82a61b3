// What an open document answers the host and its views.
#include <algorithm>
#include <filesystem>
#include <functional>
#include <iterator>
#include <set>

#include "generate/save.h"
#include "host/commands.h"
#include "host/frame/program.h"
#include "painter/object/compiled.h"
#include "painter/object/window_messages.h"
#include "painter/selection/selection.h"
#include "resources/texts.h"
#include "tests/content.h"
#include "tests/painter/program.h"
#include "win32/system.h"

TEST_F(ProgramTest, MarksAGridChangedWhenAColumnIsDraggedWider) {
    PZV_PAINTER* painter = open("department_grid");
    ASSERT_TRUE(painter);
    EXPECT_FALSE(painter->modified) << "by being read";
    Click(*painter, "dept_name");
    KeyPress(VK_RIGHT, MK_SHIFT);
    PumpMessages();
    EXPECT_TRUE(pzvHasChanges(*painter));
    EXPECT_NE(GetWindowText(GetParent(document)).find("department_grid *"), std::string::npos);
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, DropsValuesThatASavedReportNoLongerTakes) {
    PZV_PAINTER* painter = open("department_staff");
    ASSERT_TRUE(painter);
    PZV_CONTROL& report = Control(*painter, "zv_staff");
    const std::string values(report.value("nest_arguments"));
    ASSERT_FALSE(values.empty());
    const PZV_ARGLIST stored = *report.arguments;
    ASSERT_FALSE(stored.entries.empty());

    const auto save = [this](const char* entry) {
        app->savedObject = PZV_OPENREQUEST{entry, SampleLibrary(), KXOBJECT_ENTRY, {}, KXWINDOW_PAINTER};
        kxsysSendFrameMessage(app, KXFM_OBJECTSAVED, kObjectSaved, 0);
        PumpMessages();
        app->savedObject.reset();
    };
    save("staff_list");
    EXPECT_EQ(report.value("nest_arguments"), values) << "it takes them as before";
    report.arguments->entries[0].name = "other";
    save("employee_list");
    EXPECT_EQ(report.value("nest_arguments"), values) << "another object was saved";
    save("staff_list");
    EXPECT_EQ(report.value("nest_arguments"), "");
    EXPECT_EQ(report.arguments, stored);

    const HGOB gob = Control(*painter, "zv_staff").gob;
    RECT place;
    kxDrawGetGobRect(painter->surface, gob, &place);
    RECT narrow = place;
    narrow.right = narrow.left + 10;
    kxDrawSetReportRect(painter->surface, gob, &narrow);
    save("staff_list");
    kxDrawGetGobRect(painter->surface, gob, &narrow);
    EXPECT_EQ(narrow, place) << "as wide as what it shows";
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, ShowsASavedGraphAsWideAsItIs) {
    PZV_PAINTER* painter = open("sales_overview");
    ASSERT_TRUE(painter);
    app->savedObject = PZV_OPENREQUEST{"sales_graph", SampleLibrary(), KXOBJECT_ENTRY, {}, KXWINDOW_PAINTER};
    kxsysSendFrameMessage(app, KXFM_OBJECTSAVED, kObjectSaved, 0);
    PumpMessages();
    app->savedObject.reset();
    const PZV_COMPILED graph(zveCreateFromLibrary(kxvmLibListGet(), "sales_graph"));
    const RECT rect = kxDrawGetGobPlace(painter->surface, Control(*painter, "zv_graph").gob).rect;
    EXPECT_EQ(rect.right - rect.left, zveGetObjectWidth(graph.get()) + 8);
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, KeepsThePersonsPanesWhenAReportWithItsDataCloses) {
    const std::string report = GetTempPath() + "/panes_test.qrf";
    std::filesystem::copy_file("samples/phone_list.srz", report,
                               std::filesystem::copy_options::overwrite_existing);
    ASSERT_TRUE(open("employee_list"));
    ASSERT_TRUE(close());
    const auto panes = [this] { return kxsysProfileGetString(app, "Zevoform", "Layout\\Default", ""); };
    const std::string before = panes();
    ASSERT_FALSE(before.empty());
    document = kxsysOpenObject(app, report);
    ASSERT_TRUE(document);
    EXPECT_TRUE(close());
    EXPECT_EQ(panes(), before);
    std::filesystem::remove(report);
}

TEST_F(ProgramTest, KeepsThePanesThatWereArrangedLast) {
    ASSERT_TRUE(open("employee_list"));
    const HWND first = document;
    const PZV_PAINTER* painter = open("phone_list");
    ASSERT_TRUE(painter);
    const auto panes = painter->registry->QueryService<IVS_PaneManager>();
    panes->SetLayout("KXTR{0 ZVLO{0 }100 }");
    panes->ShowView(PZVIEW_DESIGN);
    const std::string arranged = panes->GetLayout();
    EXPECT_TRUE(close());
    document = first;
    EXPECT_TRUE(close());
    EXPECT_EQ(kxsysProfileGetString(app, "Zevoform", "Layout\\Default", ""), arranged);
}

TEST_F(ProgramTest, OpensWithItsDesignWhenTheKeptPanesHaveNone) {
    kxsysProfileSetString(app, "Zevoform", "Layout\\Default", "KXTR{0 KXPL{0 0}100 }");
    EXPECT_TRUE(open("price_list"));
}

TEST_F(ProgramTest, PaintsAReportApartFromTheObject) {
    const PZV_OPENREQUEST request{"employee_list", SampleLibrary(), 0, {}, 0};
    ASSERT_TRUE(open("employee_list"));
    const HWND report = PZV_Create(PZV_REPORTMODE, request, app);
    EXPECT_EQ(documents(), 2);
    EXPECT_EQ(GetWindowText(GetParent(report)), "employee_list (" + SampleLibrary() + ") - Report");
    EXPECT_LT(GetMenuState(kxsysGetFrameMenu(app, report), IDM_OPEN_FILE, MF_BYCOMMAND), 0);
    EXPECT_EQ(PZV_Create(PZV_REPORTMODE, request, app), GetParent(report));
    EXPECT_EQ(documents(), 2);
}

TEST_F(ProgramTest, ShowsInTheMenuWhatAViewCanDo) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    const PZV_MENUSTATE state{{20022, PZVMS_ENABLED}, {3087, PZVMS_GRAYED | PZVMS_CHECK}};
    const auto publisher = painter->registry->QueryService<IKX_Publisher>();
    publisher->Publish(nullptr, PZVOC_MENUSTATE, reinterpret_cast<WPARAM>(&state), 0);
    const HMENU menu = kxsysGetFrameMenu(app, document);
    EXPECT_EQ(GetMenuString(menu, IDM_PRINT_DEFINITION, MF_BYCOMMAND), "&Print Report...\tCtrl+P");
    EXPECT_EQ(GetMenuState(menu, IDM_ROWS_AS_NEEDED, MF_BYCOMMAND), MF_GRAYED | MF_CHECKED);
    SendMessage(document, WM_INITMENU, reinterpret_cast<WPARAM>(menu), 0);
    EXPECT_EQ(GetMenuString(menu, IDM_PRINT_DEFINITION, MF_BYCOMMAND), "&Print Definition...\tCtrl+P");
}

TEST_F(ProgramTest, GreysTheMenusThatAViewHasNoUseFor) {
    struct HostsView final : IKX_Subscriber {
        HRESULT Notify(unsigned event, WPARAM, LPARAM) override {
            if (event == PZVOC_INITMENU)
                publisher->Publish(this, PZVOC_MENUSTATE, reinterpret_cast<WPARAM>(&state), 0);
            return S_OK;
        }
        IKX_Publisher* publisher = nullptr;
        PZV_MENUSTATE state;
    } view;
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    view.publisher = &pzvPublisherOf(*painter);
    view.publisher->Subscribe(&view);
    const HMENU menuBar = kxsysGetFrameMenu(app, document);
    const std::function<void(HMENU, std::set<std::string>&)> addGreyed = [&](HMENU menu, auto& greyed) {
        for (int i = 0; i < GetMenuItemCount(menu); ++i) {
            const HMENU popup = GetSubMenu(menu, i);
            if (!popup) continue;
            if (GetMenuState(menu, unsigned(i), MF_BYPOSITION) & MF_GRAYED)
                greyed.insert(GetMenuString(menu, unsigned(i), MF_BYPOSITION));
            addGreyed(popup, greyed);
        }
    };
    const auto greyedBy = [&](const PZV_MENUSTATE& state) {
        std::set<std::string> before, after, greyed;
        view.state.clear();
        SendMessage(document, WM_INITMENU, reinterpret_cast<WPARAM>(menuBar), 0);
        addGreyed(menuBar, before);
        view.state = state;
        SendMessage(document, WM_INITMENU, reinterpret_cast<WPARAM>(menuBar), 0);
        addGreyed(menuBar, after);
        std::ranges::set_difference(after, before, std::inserter(greyed, greyed.end()));
        return greyed;
    };
    pzvSelectByCommand(*painter, PZV_SELECT::ALL);
    using Names = std::set<std::string>;
    EXPECT_EQ(greyedBy({{20015, PZVMS_GRAYED}, {20016, PZVMS_GRAYED}, {20017, PZVMS_GRAYED}}),
              (Names{"&Align", "&Space", "Si&ze"}));
    EXPECT_EQ(greyedBy({{728, PZVMS_GRAYED}, {20020, PZVMS_GRAYED}}), (Names{"Bo&rder", "C&ontrol"}));
    EXPECT_EQ(greyedBy({{20021, PZVMS_ENABLED}}), Names{});
    EXPECT_EQ(greyedBy({{20021, PZVMS_GRAYED}}).size(), std::size_t(GetMenuItemCount(menuBar)));
    kxDrawZoom(painter->surface, 200);
    view.state = {{20021, PZVMS_GRAYED}};
    SendMessage(document, WM_INITMENU, reinterpret_cast<WPARAM>(menuBar), 0);
    Names zoomed;
    addGreyed(menuBar, zoomed);
    EXPECT_FALSE(zoomed.contains("&Design"));
    view.publisher->Unsubscribe(&view);
}

TEST_F(ProgramTest, ExplainsInTheStatusBarWhichMenuItemIsLit) {
    ASSERT_TRUE(open("employee_list"));
    const auto shown = [] {
        const std::string picture = GetTempPath() + "status.png";
        EXPECT_TRUE(SaveWindowPicture(host::TheProgram()->statusBar, picture));
        return ContentOf(picture);
    };
    const auto light = [&](unsigned item, UINT state = MF_STRING) {
        SendMessage(app->frameWindow, WM_MENUSELECT, MAKEWPARAM(item, state), 0);
        return shown();
    };
    const auto tell = [&](const std::string& text, unsigned flags) {
        kxsysMessageById(app, zvResources(), texts::kPlainText, flags, {&text, 1});
        return shown();
    };
    const std::string border = tell("Object should be box border", KXMSG_PLAIN);
    const std::string suppressing = tell("Specify suppress repeating values list", KXMSG_PLAIN);
    const std::string news = tell("News", KXMSG_PLAIN);
    const std::string error = tell("Not saved", KXMSG_ERROR);
    EXPECT_EQ(light(IDM_BORDER_BOX), border);
    EXPECT_EQ(light(IDM_SUPPRESS_REPEATING_VALUES), suppressing);
    EXPECT_EQ(light(IDM_SAVE), error) << "its text says all";
    EXPECT_EQ(light(IDM_BORDER_BOX), border);
    EXPECT_EQ(tell("News", KXMSG_PLAIN), border);
    EXPECT_EQ(light(0, 0xFFFF), news) << "the menu has closed";
}

TEST_F(ProgramTest, AsksBeforeTheHostGoesOnWithoutTheChanges) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    EXPECT_EQ(SendMessage(document, PZVM_SETTLECHANGES[0], 0, 0), 0);
    painter->modified = true;
    const MessageBoxAnswers answers({IDCANCEL, IDNO, IDCANCEL, IDNO});
    EXPECT_EQ(SendMessage(document, PZVM_SETTLECHANGES[0], 0, 0), 1);
    EXPECT_EQ(SendMessage(document, PZVM_SETTLECHANGES[0], 0, 0), 0);
    KX_APPRECORD* told = nullptr;
    EXPECT_EQ(SendMessage(document, PZVM_MAYCLOSE, 0, reinterpret_cast<LPARAM>(&told)), 0);
    EXPECT_EQ(told, app);
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, PassesOnWhatTheHostTellsThePreview) {
    struct Listener final : IKX_Subscriber {
        HRESULT Notify(unsigned event, WPARAM wParam, LPARAM) override {
            if (event >= PZVE_GETPREVIEW && wParam)
                heard.emplace_back(event, *reinterpret_cast<LPARAM*>(wParam));
            return S_OK;
        }
        std::vector<std::pair<unsigned, LPARAM>> heard;
    } listener;
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    pzvPublisherOf(*painter).Subscribe(&listener);
    SendMessage(document, KXFM_3, 0, 7);
    SendMessage(document, KXFM_25, 0, 8);
    pzvPublisherOf(*painter).Unsubscribe(&listener);
    const decltype(listener.heard) expected{{PZVE_HOST34012, 7}, {PZVE_HOST35009, 8}};
    EXPECT_EQ(listener.heard, expected);
}

TEST_F(ProgramTest, TellsTheHostWhichObjectItHolds) {
    const std::string file = "samples/price_list.srz";
    for (const PZV_OPENREQUEST& asked :
         {PZV_OPENREQUEST{"employee_list", SampleLibrary(), KXOBJECT_ENTRY, {}, 0},
          {"", file, KXOBJECT_FILE, {}, 0}}) {
        document = PZV_Create(0, asked, app);
        PZV_OPENREQUEST told{"old", "old", 7, {}, 0};
        EXPECT_EQ(SendMessage(document, PZVM_DESCRIBEOBJECT, 0, reinterpret_cast<LPARAM>(&told)), 1);
        EXPECT_EQ(told.entryName, asked.entryName);
        EXPECT_EQ(told.path, asked.path);
        EXPECT_EQ(told.objectKind, asked.objectKind);
        EXPECT_TRUE(close());
    }
}

TEST_F(ProgramTest, TakesTheNameToSaveByFromTheArguments) {
    const std::string inFirst = kxvmLibJoinName(SampleLibrary(), "other");
    const struct {
        const char* arguments;
        std::string target, file;
        bool refused;
    } rows[] = {{"", "", "", false},
                {"  -nsa  other", inFirst, "", true},
                {"-NSA", "", "", true},
                {"-NSAother", kxvmLibJoinName(SampleLibrary(), "-NSAother"), "", false},
                {"mine.kxl(other)", "mine.kxl(other)", "", false},
                {"-NSA other.SRZ", "", "other.SRZ", true}};
    for (const auto& row : rows) {
        document = PZV_Create(0, {"employee_list", SampleLibrary(), 0, row.arguments, 0}, app);
        PumpMessages();
        const PZV_PAINTER* painter = pzvPainterIn(document);
        ASSERT_TRUE(painter) << row.arguments;
        EXPECT_EQ(painter->saveTarget, row.target) << row.arguments;
        EXPECT_EQ(painter->fileName, row.file) << row.arguments;
        EXPECT_EQ(painter->saveAsRefused, row.refused) << row.arguments;
        EXPECT_TRUE(close());
    }
}

TEST_F(ProgramTest, FormatsAndSumsWhatIsSelectedWhenTheHostAsks) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    const auto apply = [&](WPARAM what, const char* text) {
        SendMessage(document, KXFM_8, what, reinterpret_cast<LPARAM>(text));
    };
    const PZV_CONTROL& salary = Control(*painter, "salary");
    Click(*painter, "salary");
    apply(KXAPPLY_FORMAT, "Number,#,##0.0");
    EXPECT_EQ(salary.value("format"), "#,##0.0");
    for (const char* other : {"Date,dd.mm.", "x,0", "n", ""}) apply(KXAPPLY_FORMAT, other);
    EXPECT_EQ(salary.value("format"), "#,##0.0");

    apply(KXAPPLY_AGGREGATE, "max");
    EXPECT_TRUE(std::ranges::any_of(painter->controls, [](const auto& entry) {
        return entry.second->value("expression").starts_with("max(salary ");
    }));
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}
