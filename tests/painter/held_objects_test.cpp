// Objects within OLE controls: what the person sees of them, and what becomes of them.
#include "painter/load/held_objects.h"

#include <filesystem>

#include "control/control.h"
#include "dialogs/datasource/held_object.h"
#include "generate/save.h"
#include "host/commands.h"
#include "host/database_session.h"
#include "looks/looks.h"
#include "painter/editing/clipboard.h"
#include "painter/editing/edit.h"
#include "painter/editing/new_control.h"
#include "painter/selection/selection.h"
#include "tests/content.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/opened_object.h"
#include "tests/painter/program.h"
#include "tests/temporary_folder.h"
#include "win32/system.h"
#include "win32/testing_choosers.h"

namespace {

class HeldObjectsTest : public ProgramTest {
  protected:
    HeldObjectsTest() {
        std::filesystem::copy_file(SampleLibrary(), library);
        kxvmLibListSet({library});
        kxdtsSetStandardLogin({.database = SampleDatabase()});
    }
    PZV_PAINTER& openEntry(const std::string& entry) {
        document = kxsysOpenObject(app, kxvmLibJoinName(library, entry));
        PumpMessages();
        return *pzvPainterIn(document);
    }
    static void command(const PZV_PAINTER& painter, unsigned id) {
        SendMessage(painter.documentWindow, WM_COMMAND, id, 0);
        PumpMessages();
    }
    static PZV_CONTROL& placeHolder(PZV_PAINTER& painter) {
        pzvEdit(painter, PZVSTEP_ADD, {}, [&] {
            PZV_SAVEDCONTROL made = pzvNewOle(painter);
            made.place.rect = {300, 20, 700, 220};
            pzvSelectGobs(painter, {pzvAddControl(painter, made)->gob});
        });
        return *pzvControlOf(painter, painter.current);
    }
    // The list of employees on the card of one.
    PZV_PAINTER& fill() {
        PZV_PAINTER& source = openEntry("employee_list");
        pzvSelectGobs(source, [&] {
            std::vector<HGOB> all;
            for (const auto& [id, control] : source.controls) all.push_back(control->gob);
            return all;
        }());
        pzvCopyControls(source);
        PZV_PAINTER& painter = openEntry("employee_card");
        placeHolder(painter);
        command(painter, IDM_OLE_PASTE_SPECIAL);
        return painter;
    }
    // False when it stays.
    static bool closeWith(const PZV_PAINTER& painter) {
        const HWND caption = GetParent(painter.documentWindow);
        SendMessage(caption, WM_CLOSE, 0, 0);
        PumpMessages();
        return !IsWindow(caption);
    }
    static const PZV_CONTROL& holder(const PZV_PAINTER& painter) { return Control(painter, "ole_1"); }
    // The first object of the library.
    static void insertStored(const PZV_PAINTER& painter) {
        During([&] { command(painter, IDM_OLE_INSERT); },
               [](HWND dialog) {
                   Press(dialog, held_object::kStored);
                   // The next dialog lists the library's objects and begins with the first.
                   SetTimer(nullptr, 0, 20, [](HWND, UINT, std::uintptr_t id, DWORD) {
                       if (AcceptChooser()) KillTimer(nullptr, id);
                   });
                   Press(dialog, IDOK);
               });
    }
    static PZV_PAINTER& openHeld(const PZV_PAINTER& painter) {
        command(painter, IDM_OLE_OPEN);
        return *pzvPainterIn(painter.editors.at(holder(painter).id).document);
    }
    static void writeTitle(PZV_PAINTER& painter, const std::string& text) {
        pzvEditControls(painter, PZVSTEP_CHANGE, {&Control(painter, "emp_name_t")},
                        [&](PZV_SAVEDCONTROL& title) { title.set("text", text); });
    }
    static bool holds(const PZV_PAINTER& painter, const std::string& text) {
        const auto& held = holder(painter).source->embedded;
        return held && held->find('"' + text + '"') != std::string::npos;
    }

    TemporaryFolder folder;
    std::string library = folder / "objects.kxl";
};

TEST_F(HeldObjectsTest, GoWhereverTheirControlGoes) {
    PZV_PAINTER& painter = fill();
    const auto held = holder(painter).source->embedded;
    ASSERT_TRUE(held);
    painter.undoStack->Undo();
    EXPECT_FALSE(holder(painter).source->embedded);
    painter.undoStack->Redo();
    EXPECT_EQ(holder(painter).source->embedded, held);

    pzvSelectGobs(painter, {holder(painter).gob});
    pzvCopyControls(painter);
    PZV_PAINTER& other = openEntry("department_grid");
    pzvPasteControls(other);
    EXPECT_EQ(holder(other).source->embedded, held);

    command(painter, IDM_SAVE);
    EXPECT_TRUE(closeWith(painter));
    PZV_PAINTER& again = openEntry("employee_card");
    ASSERT_TRUE(holder(again).source->embedded);
    EXPECT_EQ(*holder(again).source->embedded, *held);
    pzvSelectGobs(again, {holder(again).gob});
    command(again, IDM_OLE_CLEAR);
    EXPECT_FALSE(holder(again).source->embedded);
}

TEST_F(HeldObjectsTest, ComeFromALibraryWithTheirRows) {
    PZV_PAINTER& painter = openEntry("employee_card");
    placeHolder(painter);
    insertStored(painter);
    const auto held = holder(painter).source->embedded;
    ASSERT_TRUE(held);
    EXPECT_NE(held->find("Atelier Beaumont"), std::string::npos);
    painter.undoStack->Undo();
    EXPECT_FALSE(holder(painter).source->embedded);
}

TEST_F(HeldObjectsTest, LeaveNothingBehindWhenNoneIsChosen) {
    PZV_PAINTER& painter = openEntry("employee_card");
    const std::string before = Written(painter);
    command(painter, IDM_OLE_OBJECT);
    During(
        [&] {
            MousePress(painter.surface, 300, 40);
            MouseRelease(painter.surface, 300, 40);
        },
        [](HWND dialog) { Press(dialog, IDCANCEL); });
    PumpMessages();
    EXPECT_EQ(Written(painter), before);
    EXPECT_FALSE(painter.undoStack->CanUndo());
}

TEST_F(HeldObjectsTest, AreNeverWhatOtherProgramsCopied) {
    PZV_PAINTER& painter = fill();
    const auto held = holder(painter).source->embedded;
    const unsigned controls = RegisterClipboardFormat("PZVCLIP90");
    const unsigned source = RegisterClipboardFormat("PZVCLIP90 source");
    const struct {
        unsigned format;
        std::string_view data;
    } copied[] = {{CF_TEXT, "release 9;"}, {controls, "xx"}, {controls, "abcd"}, {source, "\x01)(\"~"}};
    for (const auto& [format, data] : copied) {
        ASSERT_TRUE(OpenClipboard(painter.designWindow));
        if (format != source) EmptyClipboard();  // the last one comes with the number of its program
        SetClipboardData(format, data);
        CloseClipboard();
        const MessageBoxAnswers told;
        command(painter, IDM_OLE_PASTE_SPECIAL);
        EXPECT_EQ(told.shown().size(), format == CF_TEXT ? 0u : 1u) << data << ": texts aren't offered";
        EXPECT_EQ(holder(painter).source->embedded, held) << data;
    }
}

TEST_F(HeldObjectsTest, AreWorkedOnInPaintersOfTheirOwn) {
    PZV_PAINTER& painter = fill();
    const auto held = holder(painter).source->embedded;
    const int before = documents();
    command(painter, IDM_OLE_OPEN);
    PZV_PAINTER& inner = openHeld(painter);
    ASSERT_EQ(documents(), before + 1);
    EXPECT_EQ(ShownCaption(GetParent(inner.documentWindow)), "Report in employee_card");
    writeTitle(inner, "Who");
    command(inner, IDM_SAVE);
    EXPECT_TRUE(holds(painter, "Who"));
    painter.undoStack->Undo();
    EXPECT_EQ(holder(painter).source->embedded, held);

    // Whoever closes the document around it keeps what was done within.
    writeTitle(inner, "What");
    const MessageBoxAnswers boxes({IDCANCEL});
    EXPECT_FALSE(closeWith(painter));
    EXPECT_EQ(documents(), before);
    EXPECT_EQ(boxes.shown().size(), 1u);
    EXPECT_TRUE(holds(painter, "What"));
}

TEST_F(HeldObjectsTest, AreSavedBeforeWhatHoldsThem) {
    PZV_PAINTER& painter = fill();
    writeTitle(openHeld(painter), "Who");
    EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_SAVE_ALL));
    PumpMessages();
    EXPECT_TRUE(holds(painter, "Who"));
    EXPECT_FALSE(pzvHasChanges(painter));
}

TEST_F(HeldObjectsTest, SayInWhichObjectTheyAre) {
    PZV_PAINTER& painter = fill();
    const PZV_PAINTER& inner = openHeld(painter);
    painter.saveTarget = kxvmLibJoinName(library, "other");
    command(painter, IDM_SAVE);
    EXPECT_EQ(ShownCaption(GetParent(inner.documentWindow)), "Report in other");
}

// An editor that stayed would save the former object over the next one.
TEST_F(HeldObjectsTest, GiveWayToOthersTogetherWithTheirEditors) {
    PZV_PAINTER& painter = fill();
    const int before = documents();
    const std::function<void()> replacements[] = {
        [&] { command(painter, IDM_OLE_CLEAR); },
        [&] { command(painter, IDM_OLE_PASTE_SPECIAL); },
        [&] { insertStored(painter); },
    };
    for (const auto& replace : replacements) {
        PZV_PAINTER& inner = openHeld(painter);
        writeTitle(inner, "Who");
        const auto held = holder(painter).source->embedded;
        const auto keep = inner.container;
        inner.container = nullptr;  // so that the person is asked
        {
            const MessageBoxAnswers boxes({IDCANCEL});
            replace();
            EXPECT_EQ(boxes.shown().size(), 1u);
            EXPECT_TRUE(holder(painter).source->embedded == held);
            EXPECT_EQ(documents(), before + 1);
        }
        inner.container = keep;
        replace();
        EXPECT_EQ(documents(), before);
        EXPECT_FALSE(holds(painter, "Who"));
        painter.undoStack->Undo();
        EXPECT_TRUE(holds(painter, "Who")) << "what was done there is kept";
        painter.undoStack->Undo();
        EXPECT_EQ(holder(painter).source->embedded, held);
    }
}

TEST_F(HeldObjectsTest, ComeBackWithoutTheEditorsOfThoseThatReplacedThem) {
    PZV_PAINTER& painter = fill();
    const auto former = holder(painter).source->embedded;
    command(painter, IDM_OLE_PASTE_SPECIAL);
    PZV_PAINTER& inner = openHeld(painter);
    writeTitle(inner, "Who");
    const std::function<void()> losses[] = {[&] { painter.undoStack->Undo(); },
                                            [&] {
                                                pzvSelectGobs(painter, {holder(painter).gob});
                                                command(painter, IDM_DELETE);
                                            }};
    for (const auto& lose : losses) {
        lose();
        const MessageBoxAnswers boxes;
        command(inner, IDM_SAVE);
        EXPECT_EQ(boxes.shown().size(), 1u) << "it has no place any more";
        EXPECT_TRUE(pzvHasChanges(inner));
    }
    painter.undoStack->Undo();
    ASSERT_EQ(holder(painter).source->embedded, former);
    {
        const MessageBoxAnswers boxes({IDOK, IDNO});
        EXPECT_FALSE(pzvHasChanges(openHeld(painter)));
        EXPECT_EQ(boxes.shown().size(), 2u);
        EXPECT_EQ(holder(painter).source->embedded, former);
    }
    // Who takes back what was saved there sees the former object, too.
    writeTitle(openHeld(painter), "Who");
    command(openHeld(painter), IDM_SAVE);
    painter.undoStack->Undo();
    EXPECT_NE(Control(openHeld(painter), "emp_name_t").value("text"), "Who");
}

// With the rows that they had when they came.
TEST_F(HeldObjectsTest, ShowInTheirControls) {
    const auto held = holder(fill()).source->embedded;
    const RECT rect{10, 10, 210, 110};
    const HDC screen = GetDC(nullptr), dc = CreateCompatibleDC(screen);
    const HBITMAP bitmap = CreateCompatibleBitmap(screen, 300, 200);
    SelectObject(dc, bitmap);
    const auto countInk = [&](const RECT& area) {
        int ink = 0;
        for (int y = area.top; y < area.bottom; ++y)
            for (int x = area.left; x < area.right; ++x) ink += GetPixel(dc, x, y) != RGB(255, 0, 255);
        return ink;
    };
    {
        looks::Canvas canvas({}, dc, looks::Canvas::Device::Screen, {}, {}, {0, 0, 300, 200});
        canvas.fill({0, 0, 300, 200}, RGB(255, 0, 255));
        EXPECT_FALSE(zveDrawEmbedded(canvas, rect, std::make_shared<const std::string>("abc")));
        EXPECT_EQ(countInk({0, 0, 300, 200}), 0);
        EXPECT_TRUE(zveDrawEmbedded(canvas, rect, held));
    }
    EXPECT_EQ(countInk(rect), 200 * 100);
    EXPECT_EQ(countInk({0, 0, 300, 200}), 200 * 100);
    DeleteDC(dc);
    DeleteObject(bitmap);
    ReleaseDC(nullptr, screen);
}

// As cells of their own, also where the object around is itself shown in a report, and after that was saved
// with its rows.
TEST_F(HeldObjectsTest, StandInWebPages) {
    command(fill(), IDM_SAVE);
    ZVE_OBJECT* outer = zveCompile(
        "release 9;zevoform(units=1 processing=5)detail(height=400 height.autosize=yes)table(unbound=yes)"
        "report(band=detail dataobject=\"employee_card\" x=\"0\" y=\"0\" width=\"800\" height=\"400\" "
        "height.autosize=yes name=zv_1 nest_arguments=((\"3\")))");
    zveSetLibraryList(outer, kxvmLibListGet());
    KX_TRANSACTION db;
    ASSERT_TRUE(kxvmDbConnect(db, {.database = SampleDatabase()}));
    const auto run = [&](ZVE_OBJECT* object) {
        const HWND control =
            zveCreateWindow("kxzv90", "", WS_CHILD, 0, 0, 900, 700, app->frameWindow, 0, nullptr, object);
        zveSetTransObject(control, &db);
        return control;
    };
    const auto save = [&](HWND control, const char* name, ZVE_SAVED form) {
        const std::string path = folder / name;
        EXPECT_EQ(zveSendMessage(control, ZVEM_SAVE_ROWS, form, reinterpret_cast<LPARAM>(path.c_str())), 0);
        return path;
    };
    const HWND card = run(zveCreateFromLibrary(kxvmLibListGet(), "employee_card"));
    EXPECT_NE(ContentOf(save(card, "card.html", ZVE_SAVED_HTML)).find("Adrian Lindqvist"), std::string::npos)
        << "who isn't on the card";
    DestroyWindow(card);

    const HWND control = run(outer);
    ASSERT_GE(zveSendMessage(control, ZVEM_RETRIEVE, 0, 0), 0) << zveLastMessage(control);
    const std::string page = ContentOf(save(control, "page.html", ZVE_SAVED_HTML));
    EXPECT_NE(page.find("Adrian Lindqvist"), page.npos);

    const std::string report = save(control, "report.qrf", ZVE_SAVED_REPORT);
    DestroyWindow(control);
    const HWND again = run(zveCreateFromEntryName(report));
    EXPECT_EQ(ContentOf(save(again, "again.html", ZVE_SAVED_HTML)), page);
    DestroyWindow(again);
}

}  // namespace
