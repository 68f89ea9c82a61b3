// What hosts begin, show and lay out anew, and the commands that only they send.
#include <algorithm>
#include <filesystem>

#include "control/control.h"
#include "control/crosstab/dialog.h"
#include "database/database.h"
#include "dialogs/datasource/described_columns.h"
#include "dialogs/datasource/procedures.h"
#include "dialogs/datasource/report_choice.h"
#include "dialogs/presentation/zoom.h"
#include "generate/save.h"
#include "host/commands.h"
#include "host/host_name.h"
#include "painter/editing/edit.h"
#include "painter/load/container.h"
#include "painter/load/new_object.h"
#include "painter/object/preferences.h"
#include "painter/object/window_messages.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/program.h"
#include "tests/temporary_folder.h"
#include "views/data/retained_data.h"
#include "win32/testing_choosers.h"

namespace {

// Takes each dialog as it comes; columns that are to be described are one.
class AcceptedDialogs {
  public:
    AcceptedDialogs() : timer_(SetTimer(nullptr, 0, 5, accept)) {}
    ~AcceptedDialogs() { KillTimer(nullptr, timer_); }
    AcceptedDialogs(const AcceptedDialogs&) = delete;
    AcceptedDialogs& operator=(const AcceptedDialogs&) = delete;

  private:
    static void accept(HWND, UINT, std::uintptr_t, DWORD) {
        const HWND dialog = GetActiveWindow();
        if (!dialog || dialog == kxsysGetApp()->frameWindow || !GetDlgItem(dialog, IDOK)) return;
        const HWND columns = GetDlgItem(dialog, described_columns::kRows);
        if (zveGetControlObject(columns)) zveSetItemString(columns, 1, 1, "amount");
        Press(dialog, IDOK);
    }
    std::uintptr_t timer_;
};

class Hosts : public ProgramTest {
  protected:
    Hosts() {
        std::filesystem::copy_file(SampleLibrary(), library);
        kxvmLibListSet({library});
        // New objects are tables of described columns.
        kxsysProfileSetString(app, PZV_PREFERENCES, "new_source", "3");
        kxsysProfileSetString(app, PZV_PREFERENCES, "new_style", "11");
    }

    PZV_PAINTER* create(unsigned openMode, const PZV_OPENREQUEST& request) {
        const AcceptedDialogs accepted;
        document = PZV_Create(openMode, request, app);
        PumpMessages();
        return pzvPainterIn(document);
    }
    PZV_PAINTER* openEntry(const char* entry) { return create(0, {entry, library, KXOBJECT_ENTRY, {}, 0}); }
    LRESULT command(unsigned id, unsigned notification = 0, HWND control = nullptr) const {
        const LRESULT answer =
            SendMessage(document, WM_COMMAND, id | notification << 16, reinterpret_cast<LPARAM>(control));
        PumpMessages();
        return answer;
    }
    static void write(PZV_PAINTER& painter, const std::string& text) {
        pzvEditControls(painter, PZVSTEP_CHANGE, {&Control(painter, "title_t")},
                        [&text](PZV_SAVEDCONTROL& title) { title.set("text", text); });
    }
    std::string caption() const { return GetWindowText(GetParent(document)); }
    bool isStored(const std::string& entry) const {
        return kxvmLibEntryInfo(*kxvmLibOpen(library), entry + ".srz").has_value();
    }

    TemporaryFolder folder;
    std::string library = folder / "objects.kxl";
};

TEST_F(Hosts, KeepADesignWhileItHasNoView) {
    kxdtsSetStandardLogin({.database = SampleDatabase()});
    PZV_PAINTER* painter = openEntry("employee_list");
    ASSERT_TRUE(painter);
    const auto registry = painter->registry;
    const auto panes = registry->QueryService<IVS_PaneManager>();
    const auto publisher = registry->QueryService<IKX_Publisher>();
    const std::string before = panes->GetLayout();
    constexpr const char* kWithoutDesign = "KXTV{0 ZVCL{0 }30 ZVCS{0 }30 ZVPR{0 }40 }";
    write(*painter, "Not saved yet");

    ASSERT_TRUE(panes->SetLayout(kWithoutDesign));
    EXPECT_EQ(pzvPainterIn(document), painter) << "it stays where nobody said that it may go";

    ASSERT_TRUE(panes->SetLayout(before));
    publisher->Publish(nullptr, PZVOC_BEFOREREBUILD, 0, 0);
    ASSERT_TRUE(panes->SetLayout(kWithoutDesign));
    PumpMessages();
    ASSERT_FALSE(pzvPainterIn(document));
    command(IDM_SAVE);
    {
        const MessageBoxAnswers cancel({IDCANCEL});
        EXPECT_FALSE(close());
        EXPECT_EQ(cancel.shown().size(), 1u);
    }
    ASSERT_TRUE(painter = pzvPainterIn(document));
    EXPECT_EQ(Control(*painter, "title_t").value("text"), "Not saved yet");

    ASSERT_TRUE(panes->SetLayout(kWithoutDesign));
    ASSERT_TRUE(panes->SetLayout(before));
    publisher->Publish(nullptr, PZVOC_AFTERREBUILD, 0, 0);
    PumpMessages();
    ASSERT_TRUE(painter = pzvPainterIn(document));
    EXPECT_EQ(panes->GetLayout(), before);
    EXPECT_EQ(caption(), "employee_list * (" + library + ") - Zevoform");
    EXPECT_EQ(Control(*painter, "title_t").value("text"), "Not saved yet");
    Click(*painter, "salary");
    command(IDM_DELETE);
    command(IDM_SAVE);
    EXPECT_FALSE(pzvHasChanges(*painter));
    EXPECT_TRUE(close());
    ASSERT_TRUE(painter = openEntry("employee_list"));
    EXPECT_EQ(Control(*painter, "title_t").value("text"), "Not saved yet");
    EXPECT_TRUE(close());
}

TEST_F(Hosts, BeginAReportUnderItsName) {
    const PZV_OPENREQUEST request{{}, {}, KXOBJECT_NEW, "-nsa fresh", 0};
    const std::string title = " (" + library + ") - Report";
    for (const bool isThere : {false, true}) {
        const PZV_PAINTER* painter = create(PZV_REPORTMODE, request);
        ASSERT_TRUE(painter);
        EXPECT_TRUE(painter->companionMode);
        EXPECT_EQ(caption(), "fresh *" + title);
        EXPECT_LT(GetMenuState(kxsysGetFrameMenu(app, document), IDM_OPEN_FILE, MF_BYCOMMAND), 0);
        EXPECT_FALSE(ChooseMenuCommand(app->frameWindow, IDM_SAVE_AS));
        EXPECT_EQ(isStored("fresh"), isThere);
        const MessageBoxAnswers answers({IDNO, IDYES});
        command(IDM_SAVE);
        EXPECT_EQ(pzvHasChanges(*painter), isThere) << "another object has that name";
        command(IDM_SAVE);
        EXPECT_EQ(caption(), "fresh" + title);
        EXPECT_EQ(answers.shown().size(), isThere ? 2u : 0u);
        EXPECT_TRUE(close());
    }
    EXPECT_TRUE(isStored("fresh"));
}

TEST_F(Hosts, ShowAnObjectWithItsRows) {
    kxdtsSetStandardLogin({.database = SampleDatabase()});
    const auto rows = [](const PZV_PAINTER& painter) {
        return zveSendMessage(PreviewOf(painter), ZVEM_ROW_COUNT, 0, 0);
    };
    PZV_PAINTER* painter = nullptr;
    for (const PZV_OPENREQUEST& request :
         {PZV_OPENREQUEST{"employee_list.srz", library, KXOBJECT_SHOWN, {}, 0},
          {{}, "samples/employee_list.srz", KXOBJECT_FILE, {}, 0}}) {
        ASSERT_TRUE(painter = create(0, request));
        EXPECT_GT(rows(*painter), 0);
        EXPECT_EQ(GetFocus(), painter->surface) << "to be changed at once";
        EXPECT_TRUE(close());
        ASSERT_TRUE(painter = openEntry("employee_list"));
        EXPECT_FALSE(pzvIsViewOpen(pzvPublisherOf(*painter), PZVIEW_PREVIEW)) << "nobody has asked for it";
        EXPECT_TRUE(close());
    }
    for (const unsigned id : {IDM_SHOW_WITH_DATA, IDM_SHOW_WITH_DATA_1746}) {
        ASSERT_TRUE(painter = openEntry("employee_list"));
        command(id);
        EXPECT_GT(rows(*painter), 0);
        EXPECT_TRUE(close());
    }

    ASSERT_TRUE(painter = create(0, {{}, {}, KXOBJECT_HELD, {}, 0}));
    {
        const AcceptedDialogs accepted;
        EXPECT_TRUE(PZV_ole_initnew(document));
    }
    EXPECT_TRUE(pzvIsViewOpen(pzvPublisherOf(*painter), PZVIEW_PREVIEW));
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}

TEST_F(Hosts, SayWhetherColumnsThatPeopleDescribeHaveNames) {
    using enum described_columns::Id;
    PZV_PAINTER* painter = create(0, {{}, {}, KXOBJECT_HELD, {}, 0});
    ASSERT_TRUE(painter);
    const HMENU menu = kxsysGetFrameMenu(app, document);
    AppendMenu(GetSubMenu(menu, 0), MF_STRING, IDM_NAME_COLUMNS, "Name Columns");
    const auto isChecked = [&] {
        SendMessage(document, WM_INITMENU, reinterpret_cast<WPARAM>(menu), 0);
        return (GetMenuState(menu, IDM_NAME_COLUMNS, MF_BYCOMMAND) & MF_CHECKED) != 0;
    };
    const auto describe = [](HWND dialog) {
        const HWND columns = GetDlgItem(dialog, kRows);
        zveSetItemString(columns, 1, 1, "first");
        Press(dialog, kAdd);
        Press(dialog, kAdd);
        std::string name;
        zveGetItemString(columns, 3, 1, &name);
        if (name.empty()) zveSetItemString(columns, 3, 1, "own");
        Picture(dialog, "named_columns");
        Press(dialog, IDOK);
    };
    for (const char* last : {"own", "col_3"}) {
        EXPECT_EQ(isChecked(), last != std::string("own"));
        During([&] { return PZV_ole_initnew(document); },
               [&](HWND dialog) { Then(dialog, IDOK, kRows, describe); });
        ASSERT_TRUE(painter->object);
        EXPECT_EQ(painter->object->table.columns.back().name, last);
        command(IDM_NAME_COLUMNS);
    }
    EXPECT_FALSE(isChecked());
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}

TEST_F(Hosts, LetPeopleGoOnWithTheNewObject) {
    PZV_PAINTER* painter = openEntry("employee_list");
    ASSERT_TRUE(painter);
    const auto asksAfter = [&](PZV_NEWSTYLE style) {
        std::string title;
        During(
            [&] {
                EXPECT_TRUE(pzvCreateNewObjectFromDescription(*painter, {{"amount", 12}}, style));
                PumpMessages();
            },
            [&](HWND dialog) { title = GetWindowText(dialog); });
        return title;
    };
    const auto isPreviewed = [&] { return pzvIsViewOpen(pzvPublisherOf(*painter), PZVIEW_PREVIEW); };
    EXPECT_EQ(asksAfter(PZV_NEWSTYLE::GRAPH), "Graph Data");
    EXPECT_EQ(asksAfter(PZV_NEWSTYLE::OLE), "Insert Object");
    EXPECT_EQ(asksAfter(PZV_NEWSTYLE::TABULAR), "");
    EXPECT_FALSE(isPreviewed());
    kxsysProfileSetString(app, PZV_PREFERENCES, "PreviewOnNew", "yes");
    EXPECT_EQ(asksAfter(PZV_NEWSTYLE::TABULAR), "");
    EXPECT_TRUE(isPreviewed());
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}

TEST_F(Hosts, AreNamedInTitles) {
    struct Name final : IKX_HostName {
        std::string GetHostName() const override { return "payroll"; }
    };
    app->serviceRegistry->RegisterService<IKX_HostName>(std::make_shared<Name>());
    ASSERT_TRUE(openEntry("employee_list"));
    EXPECT_EQ(caption(), "employee_list (payroll) (" + library + ") - Zevoform");
    EXPECT_TRUE(close());
}

TEST_F(Hosts, OpenAnotherObjectInItsPlace) {
    for (const unsigned id : {IDM_OPEN_EXISTING, IDM_OPEN_EXISTING_REPORT}) {
        const PZV_PAINTER* painter = openEntry("employee_list");
        ASSERT_TRUE(painter);
        const std::string before = painter->objectName;
        SetTimer(app->frameWindow, 1, 10, [](HWND window, UINT, std::uintptr_t timer, DWORD) {
            if (AcceptChooser()) KillTimer(window, timer);
        });
        command(id);
        EXPECT_NE(painter->objectName, before);
        EXPECT_EQ(documents(), 1);
        EXPECT_TRUE(close());
    }
}

TEST_F(Hosts, LeaveItToThePersonWhichObjectToOpen) {
    for (const unsigned openMode : {0U, PZV_REPORTMODE}) {
        SetTimer(app->frameWindow, 1, 10, [](HWND window, UINT, std::uintptr_t timer, DWORD) {
            if (AcceptChooser()) KillTimer(window, timer);
        });
        document = PZV_Create(openMode, {}, app);
        const PZV_PAINTER* painter = pzvPainterIn(document);
        ASSERT_TRUE(painter);
        EXPECT_NE(painter->objectName.find(library), std::string::npos);
        EXPECT_EQ(painter->companionMode, openMode == PZV_REPORTMODE);
        EXPECT_TRUE(close());
    }
    SetTimer(app->frameWindow, 1, 10, [](HWND window, UINT, std::uintptr_t timer, DWORD) {
        if (PressInChooser("Cancel")) KillTimer(window, timer);
    });
    const MessageBoxAnswers told;
    EXPECT_FALSE(PZV_Create(0, {}, app));
    EXPECT_TRUE(told.shown().empty());
    EXPECT_EQ(documents(), 0);
}

// Each time the key is pressed they stand a pixel further apart.
TEST_F(Hosts, LineControlsUpByKeys) {
    PZV_PAINTER* painter = openEntry("employee_card");
    ASSERT_TRUE(painter);
    const auto place = [&](const char* name) {
        return kxDrawGetGobPlace(painter->surface, Control(*painter, name).gob).rect;
    };
    constexpr unsigned kByKey = 1;
    constexpr const char *kFirst = "emp_name", *kSecond = "salary";
    Click(*painter, kFirst);
    Click(*painter, kSecond, MK_CONTROL);
    command(IDM_ROW_OF_CONTROLS, kByKey, document);
    EXPECT_EQ(place(kSecond).top, place(kFirst).top);
    // Report units are no whole pixels.
    for (int gap = 0; gap < 5; ++gap) {
        command(IDM_ROW_OF_CONTROLS, kByKey, document);
        EXPECT_NEAR(place(kSecond).left, place(kFirst).right + gap, 1);
    }
    command(IDM_COLUMN_OF_CONTROLS, kByKey, document);
    EXPECT_EQ(place(kSecond).left, place(kFirst).left);
    command(IDM_COLUMN_OF_CONTROLS, kByKey, document);
    EXPECT_NEAR(place(kSecond).top, place(kFirst).bottom, 1);
    command(IDM_COLUMN_OF_CONTROLS);
    EXPECT_NEAR(place(kSecond).top, place(kFirst).bottom, 1) << "that was no key";
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}

TEST_F(Hosts, OpenDialogsOfTheDesign) {
    using enum control::crosstab_dialog::Id;
    kxdtsSetStandardLogin({.database = SampleDatabase()});
    PZV_PAINTER* painter = openEntry("sales_crosstab");
    ASSERT_TRUE(painter);
    for (const unsigned id : {IDM_ZOOM_1450, IDM_ZOOM_2304}) {
        kxDrawZoom(painter->surface, 100);
        During([&] { command(id); },
               [](HWND dialog) {
                   EXPECT_EQ(GetWindowText(dialog), "Zoom");
                   Press(dialog, zoom::k65);
                   Press(dialog, IDOK);
               });
        EXPECT_EQ(kxDrawZoom(painter->surface, 0), 65);
    }
    kxDrawZoom(painter->surface, 100);
    const auto defined = [&](zve::PropertyId part) {
        return std::string(painter->object->source->object.first(zve::Section::CROSSTAB)->value(part));
    };
    const std::string before = defined("rows");
    During([&] { command(IDM_CROSSTAB_3098); },
           [](HWND dialog) {
               DragRow(dialog, kRows, 1, kValues);
               DragRow(dialog, kColumns, 1, kRows);
               DragRow(dialog, kValues, 2, kColumns);
               Press(dialog, IDOK);
           });
    EXPECT_NE(defined("rows"), before);
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}

TEST_F(Hosts, GetTheBarWithAllCommands) {
    ASSERT_TRUE(openEntry("employee_list"));
    WORD commands[KXBAR_MOST];
    const auto ask = [&] {
        return SendMessage(document, KXFM_TOOLBAR, KXBAR_ALL, reinterpret_cast<LPARAM>(commands));
    };
    EXPECT_EQ(ask(), 85);
    app->companionTool = true;
    EXPECT_EQ(ask(), 79);
    app->companionTool = false;
    EXPECT_TRUE(close());
}

TEST_F(Hosts, LetPeopleChooseFromLibrariesAndDatabases) {
    using report_choice::kObjects;
    std::string name = "dd_departments";
    const auto choose = [&](const std::function<void(HWND)>& act) {
        return During([&] { return PZV_DDZVList(app->frameWindow, name); }, act);
    };
    EXPECT_FALSE(choose([](HWND dialog) {
        SendDlgItemMessage(dialog, kObjects, LB_SETCURSEL, 0, 0);
        Press(dialog, IDCANCEL);
    }));
    EXPECT_EQ(name, "dd_departments");
    EXPECT_TRUE(choose([](HWND dialog) {
        const LRESULT present = SendDlgItemMessage(dialog, kObjects, LB_GETCURSEL, 0, 0);
        SendDlgItemMessage(dialog, kObjects, LB_SETCURSEL, static_cast<WPARAM>(present) + 1, 0);
        Press(dialog, IDOK);
    }));
    EXPECT_EQ(name, "department_grid");

    const MessageBoxAnswers told;
    EXPECT_FALSE(pzvPickProc(app->frameWindow, app, "Payroll")) << "nothing is connected";
    EXPECT_TRUE(told.shown().empty());
    KX_TRANSACTION database;
    ASSERT_TRUE(kxvmDbConnect(database, {.database = SampleDatabase()}));
    app->transaction = &database;
    EXPECT_FALSE(pzvPickProc(app->frameWindow, app, "Payroll"));
    app->transaction = nullptr;
    ASSERT_EQ(told.shown().size(), 1u);
    EXPECT_EQ(told.shown()[0].caption, "Payroll");
}

TEST_F(Hosts, LetPeopleSayWhichRowsAreKept) {
    using enum retained_data::Id;
    kxdtsSetStandardLogin({.database = SampleDatabase()});
    PZV_PAINTER* painter = openEntry("department_grid");
    ASSERT_TRUE(painter);
    const auto kept = [&] { return painter->object->table.savedRows; };
    const auto edit = [&](const std::function<void(HWND dialog, HWND grid)>& act) {
        During([&] { command(IDM_RETAINED_DATA); },
               [&](HWND dialog) { act(dialog, GetDlgItem(dialog, kRows)); });
    };
    const auto count = [](HWND grid) { return zveSendMessage(grid, ZVEM_ROW_COUNT, 0, 0); };
    ASSERT_EQ(kept(), "");
    edit([&](HWND dialog, HWND grid) {
        EXPECT_EQ(GetWindowText(dialog), "Data Retained On Save");
        Press(dialog, kAdd);
        zveSetItemString(grid, 1, 3, "Second");
        Press(dialog, kInsert);
        zveSetItemString(grid, 1, 3, "First");
        Press(dialog, IDOK);
    });
    const std::string two = kept();
    EXPECT_LT(two.find("First"), two.find("Second")) << two;
    edit([&](HWND dialog, HWND grid) {
        EXPECT_EQ(count(grid), 2);
        Press(dialog, kRetrieve);
        EXPECT_GT(count(grid), 2);
        Picture(dialog, "retained_data");
        Press(dialog, IDCANCEL);
    });
    EXPECT_EQ(kept(), two);
    app->companionTool = true;
    kxsysProfileSetString(app, PZV_PREFERENCES, "report_governor_rows", "1");
    kxsysProfileSetString(app, PZV_PREFERENCES, "report_governor_rows_limit", "3");
    edit([&](HWND dialog, HWND grid) {
        const MessageBoxAnswers told;
        Press(dialog, kRetrieve);
        EXPECT_EQ(told.shown().size(), 1u);
        EXPECT_EQ(count(grid), 2) << "not all rows came";
        Press(dialog, kDelete);
        Press(dialog, IDOK);
    });
    EXPECT_LT(kept().size(), two.size());
    kxsysProfileSetString(app, PZV_PREFERENCES, "report_governor_rows", "0");
    app->companionTool = false;
    edit([&](HWND dialog, HWND) {
        Press(dialog, kRetrieve);
        Press(dialog, IDOK);
    });
    EXPECT_GT(kept().size(), two.size());
    edit([&](HWND dialog, HWND) {
        Press(dialog, kClearAll);
        Press(dialog, IDOK);
    });
    EXPECT_EQ(kept(), "");
    EXPECT_EQ(painter->undoStack->Undo(), S_OK);
    EXPECT_NE(kept(), "");
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}

}  // namespace
