// Objects that go from one person to another.
#include "dialogs/datasource/report_choice.h"
#include "generate/save.h"
#include "host/commands.h"
#include "host/library_dialogs.h"
#include "painter/editing/clipboard.h"
#include "painter/editing/nested_reports.h"
#include "tests/content.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/program.h"
#include "views/preview/run_window.h"
#include "win32/testing_choosers.h"

namespace {

class Sharing : public ProgramTest {
  protected:
    Sharing() {
        kxdtsSetStandardLogin({.database = SampleDatabase()});
        const KX_LIBRARYPTR samples = kxvmLibOpen(SampleLibrary());
        const KX_LIBRARYPTR library = kxvmLibCreate(theirs);
        for (const char* name : {"department_staff", "employee_list"})
            EXPECT_TRUE(kxvmLibObjectSave(*library, name, *kxvmLibObjectRead(*samples, name)));
        kxvmLibCreate(own);
        kxvmLibListSet({own});
    }
    PZV_PAINTER* openObject(const std::string& name) {
        document = kxsysOpenObject(app, name);
        PumpMessages();
        return pzvPainterIn(document);
    }
    // What a person does with the dialog that the command opens.
    void choose(unsigned command, TIMERPROC act) {
        SetTimer(app->frameWindow, 1, 10, act);
        EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, command));
        PumpMessages();
    }

    TemporaryFolder folder;
    const std::string theirs = folder / "theirs.kxl", own = folder / "own.kxl";
};

TEST_F(Sharing, TellsOnceWhichObjectsAreMissing) {
    const std::pair<const char*, const char*> cases[] = {{"department_staff", ": staff_list."},
                                                         {"employee_list", ": dd_departments."}};
    for (const auto& [name, missing] : cases) {
        const MessageBoxAnswers boxes;
        const auto isToldOnce = [&](std::size_t times) {
            ASSERT_EQ(boxes.shown().size(), times) << name;
            EXPECT_NE(boxes.shown().back().text.find(missing), std::string::npos)
                << boxes.shown().back().text;
        };
        PZV_PAINTER* painter = openObject(kxvmLibJoinName(theirs, name));
        ASSERT_TRUE(painter);
        ChooseMenuCommand(app->frameWindow, IDM_PREVIEW);  // the next one opens with it
        ASSERT_TRUE(PreviewOf(*painter)) << name;
        isToldOnce(1);
        EXPECT_TRUE(close());

        PZVT_RUNREQUEST request;
        request.entry = {name, theirs, KXOBJECT_ENTRY, {}, 0};
        const HWND run = PZVT_Create(nullptr, PZVT_RUNSENTRY, std::move(request), app);
        for (int i = 0; i < 2; ++i) {
            SendMessage(run, WM_COMMAND, IDM_RETRIEVE, 0);
            PumpMessages();
        }
        isToldOnce(2);
        DestroyWindow(GetParent(run));
    }
}

TEST_F(Sharing, MissesNothingWhereNoListIsChosenYet) {
    const KX_LIBRARYPTR library = kxvmLibOpen(theirs);
    std::string source = kxvmLibObjectRead(*library, "employee_list")->source;
    constexpr std::string_view kList = "ddzv.name=dd_departments";
    ASSERT_NE(source.find(kList), source.npos);
    source.replace(source.find(kList), kList.size(), "ddzv.name=none");
    ASSERT_TRUE(kxvmLibObjectSave(*library, "employee_list", {source, {}, {}, {}}));
    const MessageBoxAnswers boxes;
    PZV_PAINTER* painter = openObject(kxvmLibJoinName(theirs, "employee_list"));
    ASSERT_TRUE(painter);
    ChooseMenuCommand(app->frameWindow, IDM_PREVIEW);
    EXPECT_TRUE(PreviewOf(*painter));
    EXPECT_TRUE(boxes.shown().empty());
    EXPECT_TRUE(close());
}

// Those of the same names in the person's own library are other ones.
TEST_F(Sharing, ShowsTheObjectsThatCameWithIt) {
    const KX_LIBRARYPTR mine = kxvmLibOpen(own), library = kxvmLibOpen(theirs);
    KX_LIBOBJECT list = *kxvmLibObjectRead(*kxvmLibOpen(SampleLibrary()), "staff_list");
    ASSERT_TRUE(kxvmLibObjectSave(*mine, "staff_list", list));
    constexpr std::string_view kArgument = "(\"dept\", number)";
    list = {list.source.replace(list.source.find(kArgument), kArgument.size(),
                                "(\"dept\", number),(\"theirs\", number)"),
            {},
            {},
            {}};
    ASSERT_TRUE(kxvmLibObjectSave(*library, "staff_list", list));
    PZV_PAINTER* painter = openObject(kxvmLibJoinName(theirs, "department_staff"));
    ASSERT_TRUE(painter);
    EXPECT_EQ(Control(*painter, "zv_staff").arguments->entries.size(), 2u);
    ChooseMenuCommand(app->frameWindow, IDM_PREVIEW);
    const HWND preview = PreviewOf(*painter);
    ASSERT_TRUE(preview);
    EXPECT_EQ(zveGetControlObject(preview)->libraries, (std::vector{theirs, own}));
}

TEST_F(Sharing, OffersAndOpensTheObjectsThatCameWithIt) {
    const KX_LIBOBJECT list = *kxvmLibObjectRead(*kxvmLibOpen(SampleLibrary()), "staff_list");
    for (const std::string& library : {own, theirs})
        ASSERT_TRUE(kxvmLibObjectSave(*kxvmLibOpen(library), "staff_list", list));
    PZV_PAINTER* painter = openObject(kxvmLibJoinName(theirs, "department_staff"));
    ASSERT_TRUE(painter);
    During([&] { pzvSelectNestedReport(*painter); },
           [](HWND dialog) {
               const std::string name = "employee_list";  // that only their library has
               EXPECT_NE(SendDlgItemMessage(dialog, report_choice::kObjects, LB_FINDSTRINGEXACT,
                                            static_cast<WPARAM>(-1), reinterpret_cast<LPARAM>(name.c_str())),
                         LB_ERR);
           });
    Click(*painter, "zv_staff");
    EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_MODIFY_REPORT));
    PumpMessages();
    const auto front = reinterpret_cast<HWND>(SendMessage(app->mdiClient, WM_MDIGETACTIVE, 0, 0));
    EXPECT_EQ(pzvPainterIn(front)->objectName, kxvmLibJoinName(theirs, "staff_list"));
}

// Where it is stored from then on, it finds what anybody finds who opens it there.
TEST_F(Sharing, TellsWhatStaysBehindInAnotherLibrary) {
    const KX_LIBRARYPTR mine = kxvmLibOpen(own), library = kxvmLibOpen(theirs);
    KX_LIBOBJECT list = *kxvmLibObjectRead(*kxvmLibOpen(SampleLibrary()), "staff_list");
    ASSERT_TRUE(kxvmLibObjectSave(*library, "staff_list", list));
    const auto save = [&](const char* name) {
        const MessageBoxAnswers boxes;
        PZV_PAINTER* painter = openObject(kxvmLibJoinName(theirs, "department_staff"));
        ChooseMenuCommand(app->frameWindow, IDM_PREVIEW);
        painter->saveTarget = kxvmLibJoinName(own, name);
        EXPECT_TRUE(pzvSaveInPlace(*painter));
        std::string told;
        for (const auto& box : boxes.shown()) told += box.text;
        const auto showsMine = [&] {
            const HWND preview = PreviewOf(*painter);
            const bool hasPeople = zveSendMessage(preview, ZVEM_NESTED_COUNT, 0, 0) > 0;
            return zveGetControlObject(preview)->libraries.front() == own &&
                   hasPeople == (std::string_view(name) != "other");
        };
        const auto end =
            std::chrono::steady_clock::now() + std::chrono::seconds(told.ends_with(": staff_list.") ? 2 : 0);
        while (!showsMine() && std::chrono::steady_clock::now() < end) PumpMessages();
        const bool isMine = showsMine();
        EXPECT_TRUE(close());
        return std::pair(told, isMine);
    };
    EXPECT_NE(save("without").first.find(": staff_list."), std::string::npos);
    ASSERT_TRUE(kxvmLibObjectSave(*mine, "staff_list", list));
    EXPECT_EQ(save("same").first, "");
    list.source.replace(list.source.find("= :dept"), 7, "< :dept AND 1 = 0");
    ASSERT_TRUE(kxvmLibObjectSave(*mine, "staff_list", {list.source, {}, {}, {}}));
    const auto [told, isMine] = save("other");
    EXPECT_TRUE(told.ends_with(": staff_list.")) << told;
    EXPECT_TRUE(isMine) << "the open preview, too";
}

TEST_F(Sharing, TellsWhereAPastedReportIsAnotherOne) {
    const KX_LIBRARYPTR samples = kxvmLibOpen(SampleLibrary()), mine = kxvmLibOpen(own);
    KX_LIBOBJECT list = *kxvmLibObjectRead(*samples, "staff_list");
    ASSERT_TRUE(kxvmLibObjectSave(*kxvmLibOpen(theirs), "staff_list", list));
    list.source.replace(list.source.find("Hired"), 5, "Since");
    ASSERT_TRUE(kxvmLibObjectSave(*mine, "staff_list", {list.source, {}, {}, {}}));
    ASSERT_TRUE(kxvmLibObjectSave(*mine, "price_list", *kxvmLibObjectRead(*samples, "price_list")));
    PZV_PAINTER* from = openObject(kxvmLibJoinName(theirs, "department_staff"));
    ASSERT_TRUE(from);
    Click(*from, "zv_staff");
    ASSERT_TRUE(pzvCopyControls(*from));
    const MessageBoxAnswers boxes;
    pzvPasteControls(*from);
    EXPECT_TRUE(boxes.shown().empty());
    PZV_PAINTER* to = openObject(kxvmLibJoinName(own, "price_list"));
    ASSERT_TRUE(to);
    pzvPasteControls(*to);
    ASSERT_EQ(boxes.shown().size(), 1u);
    EXPECT_TRUE(boxes.shown()[0].text.ends_with(": staff_list.")) << boxes.shown()[0].text;
}

TEST_F(Sharing, FindsThemInALibraryThatWasChosenAsAFile) {
    const ChooserAnswers files({theirs});
    SetTimer(app->frameWindow, 1, 10, [](HWND window, UINT, std::uintptr_t id, DWORD) {
        if (PressInChooser("Browse Files...") && AcceptChooser()) KillTimer(window, id);
    });
    const std::optional<PZV_OPENREQUEST> chosen = kxlibSelectEntryDialog(app, app->frameWindow);
    ASSERT_TRUE(chosen);
    EXPECT_EQ(chosen->path, theirs);
    EXPECT_EQ(chosen->entryName, "department_staff");
    EXPECT_EQ(kxvmLibListGet(), (std::vector{own, theirs}));
    EXPECT_EQ(kxlibJoinedLibraries(), std::vector{theirs});
}

TEST_F(Sharing, ALetterThatIsTypedAgainLeadsOnFromTheObjectThatIsCalledSo) {
    const KX_LIBOBJECT object = *kxvmLibObjectRead(*kxvmLibOpen(SampleLibrary()), "price_list");
    for (const char* name : {"a", "d", "d_list", "d_more"})
        ASSERT_TRUE(kxvmLibObjectSave(*kxvmLibOpen(own), name, object));
    kxvmLibListSet({own});
    for (const auto& [letters, chosen] : {std::pair(1, "d"), {2, "d_list"}, {3, "d_more"}}) {
        static int left;
        left = letters;
        constexpr int kNewWord = 600;  // milliseconds
        SetTimer(app->frameWindow, 1, kNewWord, [](HWND window, UINT, std::uintptr_t id, DWORD) {
            if (left-- > 0) return TypeText("d");
            if (AcceptChooser()) KillTimer(window, id);
        });
        const std::optional<PZV_OPENREQUEST> opened = kxlibSelectEntryDialog(app, app->frameWindow);
        ASSERT_TRUE(opened);
        EXPECT_EQ(opened->entryName, chosen);
    }
}

TEST_F(Sharing, BeginsInTheLibraryInWhichAPersonWorks) {
    ASSERT_TRUE(kxvmLibObjectSave(*kxvmLibOpen(own), "price_list",
                                  *kxvmLibObjectRead(*kxvmLibOpen(SampleLibrary()), "price_list")));
    kxlibJoinLibrary(theirs);
    for (const std::string& library : {theirs, own}) {
        kxlibNoteRecentObject(kxvmLibJoinName(library, "any"));
        kxlibNoteRecentObject(kxvmLibJoinName(SampleLibrary(), "employee_list"));
        const auto accept = [](HWND window, UINT, std::uintptr_t id, DWORD) {
            if (AcceptChooser()) KillTimer(window, id);
        };
        SetTimer(app->frameWindow, 1, 10, accept);
        const auto opened = kxlibSelectEntryDialog(app, app->frameWindow);
        SetTimer(app->frameWindow, 1, 10, accept);
        const auto saved = kxlibSaveEntryDialog(app, app->frameWindow, {"new", {}, {}});
        ASSERT_TRUE(opened && saved);
        EXPECT_EQ(opened->path, library);
        EXPECT_EQ(saved->library, library);
    }
}

TEST_F(Sharing, DeletesWhatAPersonHasSavedOnlyAfterAQuestion) {
    kxvmLibListSet({own, theirs});
    ASSERT_TRUE(openObject(kxvmLibJoinName(SampleLibrary(), "phone_list")));
    const MessageBoxAnswers boxes({IDNO, IDYES});
    choose(IDM_DELETE_SAVED, [](HWND window, UINT, std::uintptr_t id, DWORD) {
        if (!AcceptChooser()) return;  // it isn't open yet
        KillTimer(window, id);
        AcceptChooser();
        PressInChooser("Close");
    });
    ASSERT_EQ(boxes.shown().size(), 2u);
    EXPECT_EQ(boxes.shown()[1].text, "Delete 'department_staff' for good?");
    const std::vector<KX_LIBENTRYINFO> left = kxvmLibEnumEntries(*kxvmLibOpen(theirs), ".srz");
    ASSERT_EQ(left.size(), 1u);
    EXPECT_EQ(left[0].name, "employee_list.srz");
}

// Wherever the program is started.
TEST_F(Sharing, FindsThePictureOfASample) {
    const PZV_PAINTER* painter = openObject(kxvmLibJoinName(SampleLibrary(), "order_entry"));
    ASSERT_TRUE(painter);
    const std::filesystem::path picture = Control(*painter, "p_truck").value("filename");
    EXPECT_TRUE(picture.is_absolute() && std::filesystem::exists(picture)) << picture;
}

TEST_F(Sharing, TellsWhichPicturesStayBehind) {
    const std::string picture = folder / "a.png";
    const std::string source =
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=long name=id))\r\n"
        "data(1)\r\nbitmap(band=detail filename=\"" +
        picture + "\" x=\"0\" y=\"0\" width=\"9\" height=\"9\" name=p_1)\r\n";
    ASSERT_TRUE(kxvmLibObjectSave(*kxvmLibOpen(own), "pictured", {source, {}, {}, {}}));
    const MessageBoxAnswers boxes;
    for (const char* name : {"copy.srz", "copy.qrf"}) {
        std::ofstream(picture) << "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"9\" height=\"9\"/>";
        const std::size_t before = boxes.shown().size();
        const std::string file = folder / name;
        const ChooserAnswers files({file});
        ASSERT_TRUE(openObject(kxvmLibJoinName(own, "pictured")));
        EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_SAVE_AS_FILE));
        PumpMessages();
        EXPECT_TRUE(close());
        if (std::string_view(name) == "copy.srz")
            std::filesystem::remove(picture);
        else
            std::ofstream(picture) << "nothing that can be read";
        ASSERT_TRUE(openObject(file)) << boxes.shown().back().text;
        EXPECT_TRUE(close());
        const HWND run =
            PZVT_Create(nullptr, PZVT_RUNSENTRY, {.entry = {{}, file, KXOBJECT_FILE, {}, 0}}, app);
        DestroyWindow(GetParent(run));
        ASSERT_EQ(boxes.shown().size(), before + 3) << name;
        for (std::size_t i = before; i < boxes.shown().size(); ++i)
            EXPECT_TRUE(boxes.shown()[i].text.ends_with(": " + picture + '.')) << boxes.shown()[i].text;
    }
}

// Their rows came with the file, but no pictures.
TEST_F(Sharing, MissesNoReportsAndListsThatAnObjectKeeps) {
    const KX_LIBRARYPTR samples = kxvmLibOpen(SampleLibrary()), library = kxvmLibOpen(theirs);
    const MessageBoxAnswers boxes;
    struct {
        const char *name, *within, *missing;
    } const cases[] = {{"department_staff", "staff_list", "none.png"},
                       {"employee_list", "dd_departments", ""}};
    for (const auto& [name, within, missing] : cases) {
        std::string source = kxvmLibObjectRead(*samples, within)->source;
        source.insert(
            source.find("column(band=detail"),
            "bitmap(band=header filename=\"none.png\" x=\"0\" y=\"0\" width=\"9\" height=\"9\")\r\n");
        ASSERT_TRUE(kxvmLibObjectSave(*library, within, {source, {}, {}, {}}));
        const std::string file = (folder / name).string() + ".qrf";
        const ChooserAnswers files({file});
        ASSERT_TRUE(openObject(kxvmLibJoinName(theirs, name)));
        EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_SAVE_AS_FILE));
        PumpMessages();
        EXPECT_TRUE(close());
        ASSERT_TRUE(kxvmLibObjectDelete(*library, within));

        ASSERT_TRUE(openObject(file));
        choose(IDM_SAVE_AS, [](HWND window, UINT, std::uintptr_t id, DWORD) {
            if (AcceptChooser()) KillTimer(window, id);
        });
        EXPECT_TRUE(close());
        std::size_t told = boxes.shown().size();
        const auto news = [&] {
            std::string text;
            for (; told < boxes.shown().size(); ++told) text += boxes.shown()[told].text;
            return text;
        };
        PZV_PAINTER* painter = openObject(kxvmLibJoinName(own, name));
        ASSERT_TRUE(painter);
        const std::string opened = news();
        EXPECT_TRUE(*missing ? opened.ends_with(std::string(": ") + missing + '.') : opened.empty())
            << opened;
        ChooseMenuCommand(app->frameWindow, IDM_PREVIEW);
        ASSERT_TRUE(PreviewOf(*painter));
        EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_RETRIEVE));
        PumpMessages();
        EXPECT_NE(news().find(std::string(": ") + within + '.'), std::string::npos)
            << "the rows are others now";
        EXPECT_TRUE(close());
    }
}

TEST_F(Sharing, BringsAnObjectOutOfAFileIntoALibrary) {
    const std::string file = folder / "staff.srz", copy = folder / "copy.srz";
    const MessageBoxAnswers boxes;
    ASSERT_TRUE(openObject(kxvmLibJoinName(theirs, "department_staff")));
    const ChooserAnswers files({file, file, copy});
    EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_SAVE_AS_FILE));
    PumpMessages();
    ASSERT_EQ(boxes.shown().size(), 2u);
    EXPECT_NE(boxes.shown()[1].text.find("needs these, too, in a library: staff_list."), std::string::npos)
        << boxes.shown()[1].text;
    EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_OPEN_FILE));
    PumpMessages();
    EXPECT_EQ(boxes.shown().size(), 3u) << "another object in the same window lacks it, too";
    EXPECT_TRUE(close());

    PZV_PAINTER* painter = openObject(file);
    ASSERT_TRUE(painter);
    choose(IDM_SAVE_AS, [](HWND window, UINT, std::uintptr_t id, DWORD) {
        if (PressInChooser("Browse Files...")) KillTimer(window, id);
    });
    EXPECT_EQ(painter->objectName, copy);
    choose(IDM_SAVE_AS, [](HWND window, UINT, std::uintptr_t id, DWORD) {
        if (AcceptChooser()) KillTimer(window, id);
    });
    EXPECT_EQ(painter->objectName, kxvmLibJoinName(own, "copy"));
    EXPECT_TRUE(kxvmLibObjectRead(*kxvmLibOpen(own), "copy"));
}

}  // namespace
