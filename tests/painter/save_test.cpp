// From the change to the object that the next one opens.
#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>

#include "control/all_rows.h"
#include "database/database.h"
#include "generate/save.h"
#include "host/commands.h"
#include "host/database_session.h"
#include "painter/editing/edit.h"
#include "painter/load/container.h"
#include "painter/object/compiled.h"
#include "painter/object/preferences.h"
#include "painter/object/window_messages.h"
#include "tests/content.h"
#include "tests/painter/program.h"
#include "tests/temporary_folder.h"
#include "win32/testing_choosers.h"
#include "win32/whole_file.h"

namespace {

class SaveTest : public ProgramTest {
  protected:
    SaveTest() {
        std::filesystem::copy_file(SampleLibrary(), library);
        kxvmLibListSet({library});
    }

    PZV_PAINTER* openEntry(const std::string& entry) { return openObject(kxvmLibJoinName(library, entry)); }
    PZV_PAINTER* openObject(const std::string& name) {
        document = kxsysOpenObject(app, name);
        PumpMessages();
        return pzvPainterIn(document);
    }
    void choose(unsigned command) {
        EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, command));
        PumpMessages();
    }
    static void write(PZV_PAINTER& painter, const std::string& text) {
        pzvEditControls(painter, PZVSTEP_CHANGE, {&Control(painter, "title_t")},
                        [&text](PZV_SAVEDCONTROL& title) { title.set("text", text); });
    }
    void saveIntoOtherFile() {
        SetTimer(app->frameWindow, 1, 10, [](HWND window, UINT, std::uintptr_t id, DWORD) {
            if (PressInChooser("Browse Files...")) KillTimer(window, id);
        });
        choose(IDM_SAVE_AS);
    }
    bool showsStar() const { return ShownCaption(GetParent(document)).find(" *") != std::string::npos; }
    std::string stored(const std::string& entry) const {
        const KX_LIBRARYPTR open = kxvmLibOpen(library);
        return kxvmLibEntryRead(*open, entry + ".srz").value_or("");
    }

    TemporaryFolder folder;
    std::string library = folder / "objects.kxl";
};

const std::string kBlocks("\3\0\0\0abc", 7);
constexpr const char* kEmbedding =
    "release 9;zevoform(units=1 )detail(height=90 )table(unbound=\"yes\")"
    "text(band=detail name=title_t text=\"a\" x=\"0\" y=\"0\" width=\"9\" height=\"9\" )"
    "ole(band=detail x=\"0\" y=\"0\" width=\"9\" height=\"9\" binaryindex=1 name=chart )";

TEST_F(SaveTest, BringsTheChangeIntoTheLibrary) {
    PZV_PAINTER* painter = openEntry("employee_list");
    ASSERT_TRUE(painter);
    const std::string before = stored("employee_list");
    choose(IDM_SAVE);
    EXPECT_EQ(stored("employee_list"), before) << "nothing was to be saved";
    write(*painter, "Say \"hi\" ~now & <then>");
    painter->modified = true;
    EXPECT_TRUE(pzvHasChanges(*painter));
    choose(IDM_SAVE_ALL);
    EXPECT_FALSE(pzvHasChanges(*painter));
    EXPECT_FALSE(showsStar());
    EXPECT_TRUE(close());
    painter = openEntry("employee_list");
    EXPECT_EQ(Control(*painter, "title_t").value("text"), "Say \"hi\" ~now & <then>");
    EXPECT_TRUE(close());
}

TEST_F(SaveTest, KeepsTheNumbersOfColumnsThatAreBeingNumbered) {
    PZV_PAINTER* painter = openEntry("employee_list");
    ASSERT_TRUE(painter);
    choose(IDM_TAB_ORDER);
    kxDrawSetTabOrder(painter->surface, Control(*painter, "emp_name").gob, 777);
    EXPECT_FALSE(ChooseMenuCommand(app->frameWindow, IDM_SAVE_AS));
    choose(IDM_SAVE);
    EXPECT_FALSE(painter->tabOrderMode);
    const int number = Control(*painter, "emp_name").number("tabsequence");
    EXPECT_TRUE(close());
    painter = openEntry("employee_list");
    const PZV_CONTROL& first = Control(*painter, "emp_name");
    EXPECT_EQ(first.number("tabsequence"), number);
    EXPECT_GT(number, Control(*painter, "salary").number("tabsequence"));
}

TEST_F(SaveTest, BringsAnObjectBackToTheDocumentThatHoldsIt) {
    KX_LIBOBJECT storage{kEmbedding, "", kBlocks, "", 0};
    constexpr unsigned kEmbedded = 5;
    document = PZV_Create(0, {{}, {}, kEmbedded, {}, 0}, app);
    ASSERT_TRUE(document);
    bool takesIt = false;
    ASSERT_TRUE(PZV_ole_create(
        document, [&](unsigned) { return takesIt && PZV_ole_savetostorage(document, storage); }));
    ASSERT_TRUE(PZV_ole_loadfromstorage(document, storage));
    ASSERT_TRUE(PZV_ole_sethostnames(document, "Letter"));
    EXPECT_EQ(ShownCaption(GetParent(document)), "Report in Letter");
    PZV_PAINTER& painter = *pzvPainterIn(document);
    EXPECT_FALSE(pzvHasChanges(painter));

    struct Asked {
        PZV_OLEFORMAT format;
        bool isKnown;
    };
    for (const auto& [format, isKnown] : {Asked{{3, 1, 33}, true}, Asked{{1, 1, 1}, true},
                                          Asked{{3, 4, 32}, false}, Asked{{1, 1, 4}, false}}) {
        PZV_OLEDATA data;
        EXPECT_EQ(PZV_ole_querygetdata(document, format), isKnown);
        EXPECT_EQ(PZV_ole_getdata(document, format, {100, 50}, &data), isKnown);
        EXPECT_EQ(data.picture != nullptr, isKnown && format.format == 3);
        DeleteObject(data.picture);
    }

    write(painter, "In a letter");
    {
        // What the document doesn't take isn't lost without a question.
        const MessageBoxAnswers boxes({IDCANCEL});
        EXPECT_FALSE(close());
        EXPECT_EQ(boxes.shown().size(), 1u);
    }
    takesIt = true;
    EXPECT_TRUE(close());
    EXPECT_NE(storage.source.find("In a letter"), std::string::npos);
    EXPECT_EQ(storage.oleData, kBlocks);
}

TEST_F(SaveTest, LetsTheHolderOfAnObjectLetGoOfItsEditorWhileItIsCalled) {
    const KX_LIBOBJECT storage{kEmbedding, "", kBlocks, "", 0};
    const auto open = [&](std::function<int(unsigned)> callback) {
        document = PZV_Create(0, {{}, {}, KXOBJECT_HELD, {}, 0}, app);
        PZV_ole_create(document, std::move(callback));
        EXPECT_TRUE(PZV_ole_loadfromstorage(document, storage));
        write(*pzvPainterIn(document), "Changed");
    };
    const auto letGo = [this, kept = std::string(100, 'x')](unsigned) {
        PZV_ole_destroy(document);
        return int(kept.size());
    };
    const auto closeIt = [this, kept = std::string(100, 'x')](unsigned) {
        DestroyWindow(GetParent(document));
        return int(kept.size());
    };
    const std::function<void()> triggers[] = {
        [&] { EXPECT_EQ(PZV_ole_notify(document, 7), 100); },
        [&] { choose(IDM_SAVE); },
        [&] { SendMessage(document, PZVM_SETTLECHANGES[0], 0, 0); },
        [&] { SendMessage(GetParent(document), WM_CLOSE, 0, 0); },
    };
    for (const auto& trigger : triggers) {
        open(closeIt);
        trigger();
        EXPECT_FALSE(IsWindow(document));
        open(letGo);
        const MessageBoxAnswers boxes({IDNO});
        trigger();
        if (IsWindow(document)) DestroyWindow(GetParent(document));
    }
}

TEST_F(SaveTest, AsksTheHolderOfAnObjectForOneSaveAtATime) {
    const std::function<void()> answers[] = {
        [&] { SendMessage(GetParent(document), WM_CLOSE, 0, 0); },
        [&] { SendMessage(document, WM_COMMAND, IDM_SAVE, 0); },
        [&] { PZV_ole_notify(document, 0); },
    };
    for (const auto& answer : answers) {
        document = PZV_Create(0, {{}, {}, KXOBJECT_HELD, {}, 0}, app);
        int asked = 0;
        PZV_ole_create(document, [&](unsigned) {
            if (++asked < 10) answer();
            return 0;
        });
        ASSERT_TRUE(PZV_ole_loadfromstorage(document, {kEmbedding, "", kBlocks, "", 0}));
        write(*pzvPainterIn(document), "Changed");
        const MessageBoxAnswers boxes({IDCANCEL});
        choose(IDM_SAVE);
        EXPECT_EQ(asked, 1);
        choose(IDM_SAVE);
        EXPECT_EQ(asked, 2) << "the next save is another one";
        DestroyWindow(GetParent(document));
    }
}

TEST_F(SaveTest, GoesOnWithTheChosenFileInsteadOfTheOneThatTheHostPlanned) {
    const std::string original = folder / "list.srz", planned = folder / "planned.srz";
    const std::string chosen = folder / "chosen.srz";
    std::filesystem::copy_file("samples/price_list.srz", original);
    document = PZV_Create(0, {"", original, KXOBJECT_FILE, planned, 0}, app);
    PZV_PAINTER* painter = pzvPainterIn(document);
    ASSERT_TRUE(painter);
    const ChooserAnswers answers({chosen});
    saveIntoOtherFile();
    write(*painter, "Twice");
    choose(IDM_SAVE);
    EXPECT_NE(ContentOf(chosen).find("\"Twice\""), std::string::npos);
    EXPECT_FALSE(std::filesystem::exists(planned));
    EXPECT_TRUE(close());
}

// A source file has no room for it: to be saved there would lose it.
TEST_F(SaveTest, KeepsEmbeddedObjectsInReportFiles) {
    const std::string source = folder / "embedding.srz", report = folder / "embedding.qrf";
    ASSERT_TRUE(kxvmWriteWholeFile(source, kEmbedding));
    PZV_PAINTER* painter = openObject(source);
    ASSERT_TRUE(painter);
    const auto data = std::make_shared<const std::string>("abc");
    pzvEditControls(*painter, PZVSTEP_CHANGE, {&Control(*painter, "chart")},
                    [&](PZV_SAVEDCONTROL& chart) { chart.hold(data); });
    const MessageBoxAnswers boxes;
    choose(IDM_SAVE);
    EXPECT_EQ(boxes.shown().size(), 1u);
    EXPECT_TRUE(pzvHasChanges(*painter));
    const ChooserAnswers answers({report});
    choose(IDM_SAVE_AS_FILE);
    painter = openObject(report);
    ASSERT_TRUE(painter && Control(*painter, "chart").source->embedded);
    EXPECT_EQ(*Control(*painter, "chart").source->embedded, *data);
}

TEST_F(SaveTest, KeepsChangesThatCannotBeSaved) {
    PZV_PAINTER* painter = openEntry("employee_list");
    ASSERT_TRUE(painter);
    const std::string before = stored("employee_list");
    pzvEditDesign(*painter, PZVSTEP_CHANGE, [](zve::Object& object) { object.savedRows = "data("; });
    {
        const MessageBoxAnswers boxes;
        choose(IDM_SAVE);
        ASSERT_EQ(boxes.shown().size(), 1u);
        EXPECT_TRUE(boxes.shown()[0].text.starts_with("Unable to save 'employee_list'.\n\nLine "))
            << boxes.shown()[0].text;
    }
    EXPECT_EQ(stored("employee_list"), before);
    EXPECT_EQ(painter->undoStack->Undo(), S_OK);

    write(*painter, "New");
    std::filesystem::rename(library, folder / "elsewhere");
    const MessageBoxAnswers boxes({IDYES, IDOK});
    EXPECT_FALSE(close()) << "it would lose the change";
    ASSERT_EQ(boxes.shown().size(), 2u);
    EXPECT_TRUE(boxes.shown()[1].text.starts_with("Unable to open library '" + library + "'."));
    std::filesystem::rename(folder / "elsewhere", library);
    EXPECT_TRUE(showsStar());
    choose(IDM_SAVE);
    EXPECT_FALSE(showsStar());
    EXPECT_TRUE(close());
}

TEST_F(SaveTest, LeavesOutASortThatIsNoLongerValid) {
    PZV_PAINTER* painter = openEntry("employee_list");
    ASSERT_TRUE(painter);
    write(*painter, "Sorted");
    {
        const MessageBoxAnswers boxes;
        choose(IDM_SAVE);
        EXPECT_TRUE(boxes.shown().empty()) << "it is valid";
    }
    pzvEditDesign(*painter, PZVSTEP_CHANGE, [](zve::Object& object) {
        object.first(zve::Section::TABLE)->set("sort", "emp_name A gone D ");
    });
    const MessageBoxAnswers boxes;
    choose(IDM_SAVE);
    ASSERT_EQ(boxes.shown().size(), 1u);
    EXPECT_TRUE(boxes.shown()[0].text.starts_with("Sort or GroupSort is invalid.")) << boxes.shown()[0].text;
    EXPECT_EQ(stored("employee_list").find("sort="), std::string::npos);
}

TEST_F(SaveTest, AsksWhereANewObjectGoes) {
    PZV_PAINTER* painter = openEntry("employee_list");
    ASSERT_TRUE(painter);
    const std::string before = stored("employee_list");
    write(*painter, "Copy");
    painter->isNew = true;
    painter->objectName = kxvmLibJoinName(library, "second_list");
    SetTimer(app->frameWindow, 1, 10, [](HWND window, UINT, std::uintptr_t id, DWORD) {
        if (AcceptChooser()) KillTimer(window, id);
    });
    choose(IDM_SAVE);
    EXPECT_EQ(painter->objectName, kxvmLibJoinName(library, "second_list"));
    EXPECT_EQ(stored("employee_list"), before);
    EXPECT_NE(stored("second_list").find("\"Copy\""), std::string::npos);
    EXPECT_TRUE(ShownCaption(GetParent(document)).starts_with("second_list ("))
        << ShownCaption(GetParent(document));
    EXPECT_TRUE(close());
}

TEST_F(SaveTest, OpensWhatIsStoredAlsoBesideAnObjectThatItReplaced) {
    PZV_PAINTER* former = openEntry("price_list");
    PZV_PAINTER* painter = openEntry("phone_list");
    ASSERT_TRUE(former && painter);
    painter->saveTarget = kxvmLibJoinName(library, "price_list");
    const MessageBoxAnswers answers({IDYES});
    EXPECT_TRUE(pzvSaveInPlace(*painter));
    EXPECT_EQ(openEntry("price_list"), painter);
    document = painter->documentWindow;
    ASSERT_TRUE(close());
    painter = openEntry("price_list");
    ASSERT_TRUE(painter && painter != former);
    EXPECT_NE(painter->object->source->object.columnNumber("phone"), 0);
}

TEST_F(SaveTest, NeverPutsAnObjectInPlaceOfAReportWithinIt) {
    PZV_PAINTER* painter = openEntry("department_staff");
    ASSERT_TRUE(painter);
    const std::string before = stored("staff_list");
    painter->saveTarget = kxvmLibJoinName(library, "Staff_List");
    const MessageBoxAnswers answers({IDYES});
    EXPECT_FALSE(pzvSaveInPlace(*painter));
    ASSERT_EQ(answers.shown().size(), 2u);
    EXPECT_TRUE(answers.shown()[1].text.ends_with("would contain itself.")) << answers.shown()[1].text;
    EXPECT_EQ(stored("staff_list"), before);
    EXPECT_EQ(painter->objectName, kxvmLibJoinName(library, "department_staff"));
}

TEST_F(SaveTest, ShowsTheObjectThatGetsAName) {
    PZV_PAINTER* painter = openEntry("employee_list");
    ASSERT_TRUE(painter);
    write(*painter, "Copy");
    painter->isNew = true;
    painter->objectName = kxvmLibJoinName(library, "second_list");
    ASSERT_TRUE(openEntry("employee_card"));
    static HWND front;
    SetTimer(app->frameWindow, 1, 10, [](HWND window, UINT, std::uintptr_t id, DWORD) {
        front = reinterpret_cast<HWND>(SendMessage(kxsysGetApp()->mdiClient, WM_MDIGETACTIVE, 0, 0));
        if (AcceptChooser()) KillTimer(window, id);
    });
    choose(IDM_SAVE_ALL);
    EXPECT_EQ(front, GetParent(painter->documentWindow));
}

TEST_F(SaveTest, WritesACopyIntoAFileAndTheFileThatWasOpened) {
    const MessageBoxAnswers boxes;  // it shows another one
    PZV_PAINTER* painter = openEntry("employee_list");
    ASSERT_TRUE(painter);
    write(*painter, "In einer Übersicht");
    const std::string file = folder / "list.srz";
    {
        const ChooserAnswers answers({file});
        choose(IDM_SAVE_AS_FILE);
    }
    EXPECT_TRUE(ContentOf(file).starts_with("$KXExportHeader$"));
    const std::string xml = folder / "list.XML";
    {
        const ChooserAnswers answers({xml});
        choose(IDM_SAVE_AS_FILE);
        std::ifstream content(xml);
        std::string line;
        EXPECT_TRUE(std::getline(content, line) && line.starts_with("<?xml ")) << line;
    }
    EXPECT_TRUE(showsStar()) << "the object itself isn't saved";
    EXPECT_EQ(painter->objectName, kxvmLibJoinName(library, "employee_list"));
    {
        const MessageBoxAnswers no({IDNO});
        EXPECT_TRUE(close());
    }
    painter = openObject(file);
    ASSERT_TRUE(painter);
    EXPECT_EQ(Control(*painter, "title_t").value("text"), "In einer Übersicht");
    write(*painter, "Twice");
    choose(IDM_SAVE);
    EXPECT_TRUE(close());
    painter = openObject(file);
    EXPECT_EQ(Control(*painter, "title_t").value("text"), "Twice");
    EXPECT_TRUE(close());
}

TEST_F(SaveTest, AsksForFilesByTheirForms) {
    const std::string file = folder / "list.srz";
    std::filesystem::copy_file("samples/price_list.srz", file);
    const std::string forms = "Brastel Report (*.qrf)\t*.qrf\tZevoform Source File (*.srz)\t*.srz\t";
    const std::string xml = "Zevoform Source in XML (*.xml)\t*.xml\t";
    const ChooserAnswers none;
    ASSERT_TRUE(openEntry("price_list"));
    choose(IDM_OPEN_FILE);
    choose(IDM_SAVE_AS_FILE);
    ASSERT_TRUE(openObject(file));
    choose(IDM_SAVE_AS_FILE);
    ASSERT_EQ(none.shown().size(), 3u);
    const std::pair<std::string, std::string> expected[] = {
        {forms, ""}, {forms + xml, "price_list"}, {forms + xml, file}};
    for (std::size_t i = 0; i < std::size(expected); ++i) {
        EXPECT_EQ(none.shown()[i].title, "Select a File Name");
        EXPECT_EQ(none.shown()[i].filter, expected[i].first);
        EXPECT_EQ(none.shown()[i].proposed, expected[i].second);
    }
}

TEST_F(SaveTest, GoesOnWithTheFileThatItWasSavedAs) {
    const std::string original = folder / "original.srz";
    const std::string other = folder / "other.srz";
    std::filesystem::copy_file("samples/price_list.srz", original);
    const std::string before = ContentOf(original);
    PZV_PAINTER* painter = openObject(original);
    ASSERT_TRUE(painter);
    write(*painter, "Once");
    const ChooserAnswers answers({other});
    saveIntoOtherFile();
    EXPECT_EQ(painter->objectName, other);
    write(*painter, "Twice");
    choose(IDM_SAVE);
    EXPECT_EQ(ContentOf(original), before);
    EXPECT_NE(ContentOf(other).find("\"Twice\""), std::string::npos);
    EXPECT_TRUE(close());
}

TEST_F(SaveTest, ShowsThePicturesThatLieBesideTheFile) {
    const TemporaryFolder elsewhere;
    const std::string logo = folder / "logo.svg", path = folder / "list.srz", former = elsewhere / "list.srz";
    std::ofstream(logo) << "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"9\" height=\"9\"/>";
    std::ofstream(former) << "release 9;zevoform(units=1 )detail(height=90 )table(unbound=\"yes\")"
                             "bitmap(band=detail filename=\"logo.svg\" x=\"0\" y=\"0\" width=\"9\" "
                             "height=\"9\" name=logo )";
    const MessageBoxAnswers told;
    PZV_PAINTER* painter = openObject(former);
    ASSERT_TRUE(painter);
    const auto shown = [&] { return kxDrawGetText(painter->surface, Control(*painter, "logo").gob); };
    EXPECT_EQ(shown(), "logo.svg");
    const ChooserAnswers answers({path});
    saveIntoOtherFile();
    EXPECT_EQ(shown(), logo);
    EXPECT_EQ(Control(*painter, "logo").value("filename"), "logo.svg");
    ASSERT_TRUE(close());
    const std::string other = elsewhere / "objects.kxl";
    std::filesystem::copy_file(library, other);
    kxvmLibListSet({other});
    ASSERT_TRUE(painter = openObject(path));
    EXPECT_EQ(shown(), logo);
    const MessageBoxAnswers missing;
    SetTimer(app->frameWindow, 1, 10, [](HWND window, UINT, std::uintptr_t id, DWORD) {
        if (AcceptChooser()) KillTimer(window, id);
    });
    choose(IDM_SAVE_AS);
    ASSERT_EQ(missing.shown().size(), 1u);
    EXPECT_NE(missing.shown()[0].text.find("logo.svg"), std::string::npos);
    EXPECT_TRUE(close());
}

TEST_F(SaveTest, AsksBeforeItReplacesWhatSomebodyElseSaved) {
    const std::string file = folder / "list.srz";
    std::filesystem::copy_file("samples/price_list.srz", file);
    for (const std::string& name : {kxvmLibJoinName(library, "price_list"), file}) {
        PZV_PAINTER* painter = openObject(name);
        ASSERT_TRUE(painter);
        write(*painter, "Mine");
        const bool isFile = name == file;
        if (isFile)
            ASSERT_TRUE(kxvmWriteWholeFile(file, ContentOf("samples/phone_list.srz")));
        else
            ASSERT_TRUE(kxvmLibObjectSave(*kxvmLibOpen(library), "price_list", {"theirs", "", "", "", 0}));
        const std::string theirs = isFile ? ContentOf(file) : "theirs";
        const auto now = [&] { return isFile ? ContentOf(file) : stored("price_list"); };
        const MessageBoxAnswers answers({IDNO, IDYES});
        choose(IDM_SAVE);
        EXPECT_EQ(now(), theirs);
        EXPECT_TRUE(pzvHasChanges(*painter));
        choose(IDM_SAVE);
        EXPECT_NE(now(), theirs);
        choose(IDM_SAVE);
        EXPECT_EQ(answers.shown().size(), 2u);
        EXPECT_TRUE(close());
    }
}

TEST_F(SaveTest, StoresAlsoWhatFollowsAnObjectThatIsSavedAfterIt) {
    PZV_PAINTER* list = openEntry("staff_list");
    ASSERT_TRUE(list);
    list->modified = true;
    const PZV_PAINTER* around = openEntry("department_staff");
    ASSERT_TRUE(around);
    choose(IDM_SAVE_ALL);
    EXPECT_FALSE(pzvHasChanges(*list));
    EXPECT_FALSE(pzvHasChanges(*around));
}

TEST_F(SaveTest, AsksAlsoForWhatFollowsAnObjectThatIsSavedWhileTheProgramEnds) {
    const PZV_PAINTER* around = openEntry("department_staff");
    PZV_PAINTER* list = openEntry("staff_list");
    ASSERT_TRUE(around && list);
    pzvEditDesign(*list, PZVSTEP_CHANGE, [](zve::Object& object) {
        object.first(zve::Section::TABLE)->set("arguments", "((\"other\", string))");
    });
    const MessageBoxAnswers answers({IDYES, IDOK, IDCANCEL});  // the second tells of the arguments
    EXPECT_FALSE(SendMessage(app->frameWindow, WM_QUERYENDSESSION, 0, 0));
    ASSERT_EQ(answers.shown().size(), 3u);
    EXPECT_NE(answers.shown()[2].text.find("(department_staff)"), std::string::npos);
    EXPECT_TRUE(pzvHasChanges(*around));
}

TEST_F(SaveTest, SavesAgainWhatWasDeletedMeanwhile) {
    ASSERT_TRUE(openEntry("price_list"));
    ASSERT_TRUE(kxvmLibObjectDelete(*kxvmLibOpen(library), "price_list"));
    choose(IDM_SAVE_ALL);
    EXPECT_EQ(stored("price_list"), "") << "nobody meant this one";
    choose(IDM_SAVE);
    EXPECT_FALSE(stored("price_list").empty());
}

TEST_F(SaveTest, SavesAgainWhatWasReplacedMeanwhileWhenThePersonAgrees) {
    ASSERT_TRUE(openEntry("price_list"));
    ASSERT_TRUE(kxvmLibObjectSave(*kxvmLibOpen(library), "price_list", {"theirs", "", "", "", 0}));
    const MessageBoxAnswers answers({IDNO, IDYES});
    choose(IDM_SAVE_ALL);
    EXPECT_TRUE(answers.shown().empty()) << "nobody meant this one";
    choose(IDM_SAVE);
    EXPECT_EQ(stored("price_list"), "theirs");
    choose(IDM_SAVE);
    EXPECT_NE(stored("price_list").find("Price list"), std::string::npos);
    EXPECT_EQ(answers.shown().size(), 2u);
}

TEST_F(SaveTest, KnowsAFileAgainThatOnlyHasAnotherTime) {
    const std::string file = folder / "list.srz";
    std::filesystem::copy_file("samples/price_list.srz", file);
    PZV_PAINTER* painter = openObject(file);
    ASSERT_TRUE(painter);
    std::filesystem::last_write_time(file, std::filesystem::last_write_time(file) + std::chrono::hours(1));
    EXPECT_EQ(openObject(file), painter);
    write(*painter, "Twice");
    const MessageBoxAnswers answers({IDNO});
    choose(IDM_SAVE);
    EXPECT_NE(ContentOf(file).find("\"Twice\""), std::string::npos);
    EXPECT_TRUE(answers.shown().empty());
    ASSERT_TRUE(kxvmWriteWholeFile(file, "theirs"));
    choose(IDM_SAVE);
    EXPECT_EQ(ContentOf(file), "theirs");
    EXPECT_EQ(answers.shown().size(), 1u);
}

TEST_F(SaveTest, StoresNothingDeletedThatFollowsAnotherObject) {
    for (const std::string last : {"staff_list", "department_staff"}) {  // Save All begins with it
        std::map<std::string, PZV_PAINTER*> opened;
        for (const std::string name : {"staff_list", "department_staff"})
            if (name != last) opened[name] = openEntry(name);
        opened[last] = openEntry(last);
        PZV_PAINTER &list = *opened.at("staff_list"), &around = *opened.at("department_staff");
        ASSERT_TRUE(kxvmLibObjectDelete(*kxvmLibOpen(library), "department_staff"));
        pzvEditDesign(list, PZVSTEP_CHANGE, [](zve::Object& object) {
            object.first(zve::Section::TABLE)->set("arguments", "((\"other\", string))");
        });
        choose(IDM_SAVE_ALL);
        EXPECT_FALSE(pzvHasChanges(list));
        EXPECT_EQ(Control(around, "zv_staff").value("nest_arguments"), "");
        EXPECT_EQ(stored("department_staff"), "") << last;
        EXPECT_FALSE(pzvHasChanges(around));

        for (const auto& [name, painter] : opened) {
            document = painter->documentWindow;
            EXPECT_TRUE(close());
            kxvmLibObjectSave(*kxvmLibOpen(library), name,
                              *kxvmLibObjectRead(*kxvmLibOpen(SampleLibrary()), name));
        }
    }
}

TEST_F(SaveTest, TakesTheRowsAlongIntoAReport) {
    kxdtsSetStandardLogin({.database = SampleDatabase()});
    ASSERT_TRUE(openEntry("employee_list"));
    const std::string file = folder / "list.qrf";
    {
        const ChooserAnswers answers({file});
        choose(IDM_SAVE_AS_FILE);
    }
    EXPECT_TRUE(close());
    kxdtsSetStandardLogin({});
    PZV_PAINTER* report = openObject(file);
    ASSERT_TRUE(report);
    const std::string rows = report->object->source->object.savedRows;
    EXPECT_TRUE(rows.starts_with("data(")) << rows;
    write(*report, "Later");
    choose(IDM_SAVE);
    EXPECT_TRUE(close());
    report = openObject(file);
    EXPECT_EQ(report->object->source->object.savedRows, rows);
}

TEST_F(SaveTest, KeepsTheRowsThatWereRetrievedForAReport) {
    kxdtsSetStandardLogin({.database = SampleDatabase()});
    const std::string file = folder / "report.qrf";
    ASSERT_TRUE(kxvmWriteWholeFile(
        file,
        "release 9;zevoform(units=0 )detail(height=90 )table(column=(type=long name=n dbname=\"n\" ) "
        "retrieve=\"SELECT 8 AS n\" )text(band=detail name=title_t text=\"a\" x=\"0\" y=\"0\" "
        "width=\"9\" height=\"9\" )column(band=detail id=1 name=n x=\"9\" y=\"0\" width=\"99\" "
        "height=\"90\" )data(7)"));
    PZV_PAINTER* painter = openObject(file);
    ASSERT_TRUE(painter);
    const auto rows = [&] { return PZV_COMPILED(zveCreateFromEntryName(file))->object.savedRows; };
    const auto panes = painter->registry->QueryService<IVS_PaneManager>();
    panes->ShowView(PZVIEW_PREVIEW);
    ASSERT_TRUE(PreviewOf(*painter));
    const std::string before = ContentOf(file);
    choose(IDM_SAVE);
    EXPECT_EQ(ContentOf(file), before) << "it shows what it keeps";
    pzvEditDesign(*painter, PZVSTEP_CHANGE, [](zve::Object& object) { object.savedRows = "data(7,77,777)"; });
    ASSERT_TRUE(PreviewOf(*painter));
    choose(IDM_SAVE);
    EXPECT_EQ(rows(), "data(7,77,777)");

    SendMessage(document, WM_COMMAND, IDM_RETRIEVE, 0);
    PumpMessages();
    choose(IDM_SAVE);
    EXPECT_EQ(rows(), "data(8, )");
    EXPECT_FALSE(pzvHasChanges(*painter));

    const auto retrieveFrom = [&](const char* select) {
        pzvEditDesign(*painter, PZVSTEP_CHANGE,
                      [&](zve::Object& object) { object.need(zve::Section::TABLE).set("retrieve", select); });
    };
    retrieveFrom("SELECT 9 AS n");
    ASSERT_TRUE(PreviewOf(*painter));
    write(*painter, "At once");  // the preview follows later by itself
    choose(IDM_SAVE);
    EXPECT_EQ(rows(), "data(9, )");

    // The design is what the file holds, also without the preview.
    const auto closePreview = [&] {
        panes->SetLayout("ZVLO{0 }");
        EXPECT_FALSE(pzvIsViewOpen(pzvPublisherOf(*painter), PZVIEW_PREVIEW));
    };
    closePreview();
    EXPECT_FALSE(pzvHasChanges(*painter));
    write(*painter, "Later");
    choose(IDM_SAVE);
    EXPECT_EQ(rows(), "data(9, )");
    EXPECT_EQ(painter->undoStack->Undo(), S_OK);
    EXPECT_EQ(painter->undoStack->Undo(), S_OK) << "of rows that are gone";
    choose(IDM_SAVE);
    EXPECT_EQ(rows(), "data(9, )");

    // What people saw there last is saved, too, and the data view goes on with it.
    panes->ShowView(PZVIEW_DATA);
    retrieveFrom("SELECT 10 AS n");
    panes->ShowView(PZVIEW_PREVIEW);
    ASSERT_TRUE(PreviewOf(*painter));
    SendMessage(document, WM_COMMAND, IDM_RETRIEVE, 0);
    PumpMessages();
    panes->SetLayout("KXTR{0 ZVLO{0 }50 ZVDA{0 }50 }");
    ASSERT_FALSE(pzvIsViewOpen(pzvPublisherOf(*painter), PZVIEW_PREVIEW));
    EXPECT_TRUE(showsStar());
    panes->ShowView(PZVIEW_DATA);
    SendMessage(document, WM_COMMAND, IDM_APPEND_ROW, 0);
    choose(IDM_SAVE);
    EXPECT_EQ(rows(), "data(10, null, )");
    EXPECT_FALSE(pzvHasChanges(*painter));
}

// Most of the rows that its preview retrieved still wait in the database.
TEST_F(SaveTest, AsksWhetherAReportKeepsWhatItsPreviewShows) {
    kxdtsSetStandardLogin({.database = SampleDatabase()});
    const std::string file = folder / "report.qrf";
    PZV_PAINTER* painter = nullptr;
    const auto retrieve = [&] {
        painter = openObject(file);
        ASSERT_TRUE(painter && PreviewOf(*painter));
        SendMessage(document, WM_COMMAND, IDM_RETRIEVE, 0);
        PumpMessages();
    };
    const auto retrieveOther = [&](const std::string& last) {
        ASSERT_TRUE(kxvmWriteWholeFile(
            file,
            "release 9;zevoform(units=0 )detail(height=90 )table(column=(type=long name=n dbname=\"n\" ) "
            "retrieve.asneeded=yes retrieve=\"WITH RECURSIVE c(n) AS (SELECT 1 UNION ALL SELECT n + 1 "
            "FROM c WHERE n < 5000) SELECT CASE n WHEN 5000 THEN " +
                last +
                " ELSE n END AS n FROM c\" )column(band=detail id=1 name=n x=\"9\" y=\"0\" width=\"99\" "
                "height=\"90\" )data(7)"));
        retrieve();
    };
    {
        retrieveOther("abs(-9223372036854775807 - 1)");  // an error for whoever fetches it
        const MessageBoxAnswers answers({IDCANCEL, IDNO});
        EXPECT_FALSE(close());
        EXPECT_TRUE(showsStar());
        EXPECT_TRUE(close());
        EXPECT_EQ(answers.shown().size(), 2u) << "nobody waits for rows only to say no";
    }
    for (const bool closesPreviewFirst : {true, false}) {
        retrieveOther("n");
        if (closesPreviewFirst) painter->registry->QueryService<IVS_PaneManager>()->SetLayout("ZVLO{0 }");
        const MessageBoxAnswers yes({IDYES});
        EXPECT_TRUE(close());
        EXPECT_EQ(yes.shown().size(), 1u) << closesPreviewFirst;
        EXPECT_TRUE(PZV_COMPILED(zveCreateFromEntryName(file))->object.savedRows.ends_with("5000, )"));
    }
    retrieve();
    EXPECT_TRUE(zveFetchAll(PreviewOf(*painter)));
    const MessageBoxAnswers none;
    EXPECT_TRUE(close());
    EXPECT_TRUE(none.shown().empty()) << "the same rows came again";
}

TEST_F(SaveTest, WritesNoReportOfTheRowsBeforeAnError) {
    kxdtsSetStandardLogin({.database = SampleDatabase()});
    const auto retrieveInPreview = [this](const char* yes) {
        kxsysProfileSetString(app, PZV_PREFERENCES, "PreviewRetrieve", yes);
    };
    retrieveInPreview("0");  // it would tell of the error first
    for (const char* loading : {"", "retrieve.asneeded=yes "}) {
        const std::string source = folder / "lines.srz", report = folder / "lines.qrf";
        std::ofstream(source) << "release 9;zevoform(units=0 )detail(height=90 )"
                                 "table(column=(type=long name=number dbname=\"number\" ) "
                              << loading
                              << "retrieve=\"SELECT CASE WHEN rowid = 600 THEN abs(-9223372036854775807 - 1) "
                                 "ELSE rowid END AS number FROM sales_order_item ORDER BY rowid\" )"
                                 "column(band=detail id=1 name=number x=\"0\" y=\"0\" width=\"99\" "
                                 "height=\"90\" )";
        ASSERT_TRUE(openObject(source));
        const ChooserAnswers answers({report});
        const MessageBoxAnswers boxes;
        choose(IDM_SAVE_AS_FILE);
        EXPECT_FALSE(std::filesystem::exists(report)) << loading;
        ASSERT_EQ(boxes.shown().size(), 1u) << loading;
        EXPECT_NE(boxes.shown()[0].text.find("integer overflow"), std::string::npos) << boxes.shown()[0].text;
        EXPECT_TRUE(close());
    }
    retrieveInPreview("1");
    kxdtsSetStandardLogin({});
}

TEST_F(SaveTest, LetsReportsFollowTheObjectThatTheyShow) {
    PZV_PAINTER* report = openEntry("department_staff");
    ASSERT_TRUE(report);
    ASSERT_NE(Control(*report, "zv_staff").value("nest_arguments"), "");
    PZV_PAINTER* shown = openEntry("staff_list");
    ASSERT_TRUE(shown);
    pzvEditDesign(*shown, PZVSTEP_CHANGE, [](zve::Object& object) {
        object.first(zve::Section::TABLE)->set("arguments", "((\"other\", string))");
    });
    const MessageBoxAnswers answers;
    choose(IDM_SAVE);
    EXPECT_EQ(Control(*report, "zv_staff").value("nest_arguments"), "");
}

TEST_F(SaveTest, TellsWhichStoredReportsGiveValuesToArgumentsThatHaveChanged) {
    PZV_PAINTER* painter = openEntry("staff_list");
    ASSERT_TRUE(painter);
    const std::pair<const char*, bool> saves[] = {{"((\"dept\", number))", false},
                                                  {"((\"least\", number),(\"dept\", number))", true},
                                                  {"((\"dept\", number),(\"least\", number))", true}};
    for (const auto& [arguments, isTold] : saves) {
        pzvEditDesign(*painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
            object.first(zve::Section::TABLE)->set("arguments", arguments);
        });
        const MessageBoxAnswers answers;
        choose(IDM_SAVE);
        const auto tells = [](const ShownMessageBox& box) {
            return box.text.find(": department_staff.") != std::string::npos;
        };
        EXPECT_EQ(answers.shown().size(), isTold ? 1u : 0u) << arguments;
        EXPECT_EQ(std::ranges::count_if(answers.shown(), tells), isTold ? 1 : 0) << arguments;
    }
}

TEST_F(SaveTest, KeepsTheDataOfEmbeddedObjects) {
    ASSERT_TRUE(kxvmLibObjectSave(*kxvmLibOpen(library), "embedding", {kEmbedding, "", kBlocks, "Kept", 0}));
    PZV_PAINTER* painter = openEntry("embedding");
    ASSERT_TRUE(painter);
    write(*painter, "b");
    choose(IDM_SAVE);
    const auto saved = kxvmLibObjectRead(*kxvmLibOpen(library), "embedding");
    EXPECT_NE(saved->source.find("\"b\""), std::string::npos);
    EXPECT_EQ(saved->oleData, kBlocks);
    const PZV_COMPILED compiled(zveCompile(saved->compiled));
    ASSERT_TRUE(compiled);
    EXPECT_EQ(compiled->object.control("title_t")->value("text"), "b");
    EXPECT_EQ(saved->comment, "Kept");
}

}  // namespace
