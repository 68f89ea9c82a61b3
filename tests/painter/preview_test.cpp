// The preview, with rows of the sample database.
#include <chrono>
#include <filesystem>

#include "control/control.h"
#include "host/database_session.h"
#include "painter/editing/edit.h"
#include "tests/painter/program.h"

namespace {

constexpr unsigned kPreview = 3158;
constexpr unsigned kCancel = 1998;

class PreviewTest : public ProgramTest {
  public:
    PreviewTest() {
        const auto database = std::filesystem::path(SAMPLES).replace_filename("samples.db");
        kxdtsSetStandardLogin({.database = database.string()});
    }
    ~PreviewTest() override { kxdtsSetStandardLogin({}); }

    // Null when no rows came.
    HWND preview(const PZV_PAINTER& painter) const {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(5);
        while (std::chrono::steady_clock::now() < end) {
            PumpMessages();
            if (const auto shown = pzvAsk(pzvPublisherOf(painter), PZVE_PREVIEW))
                return reinterpret_cast<HWND>(shown);
        }
        return nullptr;
    }
    static void retrieveFrom(PZV_PAINTER& painter, const std::string& select) {
        pzvEditDesign(painter, PZVSTEP_CHANGE,
                      [&](zve::Object& object) { object.need(zve::Section::TABLE).set("retrieve", select); });
        painter.undoStack->MarkSaved();
    }
};

long RowsOf(HWND control) {
    return zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0);
}

// Calls it each 100 ms, in whatever loop runs, until it answers true.
void Meanwhile(std::function<bool()> act) {
    static std::function<bool()> step;
    step = std::move(act);
    SetTimer(nullptr, 0, 100, [](HWND, UINT, std::uintptr_t id, DWORD) {
        if (step()) KillTimer(nullptr, id);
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
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, kPreview));
    const HWND first = preview(*painter);
    ASSERT_TRUE(first);
    const long rows = RowsOf(first);
    EXPECT_GT(rows, 10);
    EXPECT_EQ(zveDescribe(first, "emp_name.border"), "2");

    SendMessage(document, WM_COMMAND, 2006, 0);
    EXPECT_EQ(zveSendMessage(first, ZVEM_CURRENT_ROW, 0, 0), rows);
    SendMessage(document, WM_COMMAND, 2000, 0);
    EXPECT_EQ(zveSendMessage(first, ZVEM_CURRENT_ROW, 0, 0), 1);

    painter->undoStack->Undo();
    const HWND second = preview(*painter);
    EXPECT_NE(zveDescribe(second, "emp_name.border"), "2");
    EXPECT_EQ(RowsOf(second), rows);
    EXPECT_TRUE(painter->undoStack->CanRedo());
    const MessageBoxAnswers none;
    EXPECT_TRUE(close());
    EXPECT_TRUE(none.shown().empty());
}

TEST_F(PreviewTest, AsksForArgumentsUntilTheyFit) {
    PZV_PAINTER* painter = open("employee_card");
    ASSERT_TRUE(painter);
    const MessageBoxAnswers told;
    const HWND frame = GetActiveWindow();
    Meanwhile([&] {
        const HWND dialog = GetActiveWindow();
        if (!dialog || dialog == frame) return false;
        for (const char* text : {"", "three", "3"}) {
            SetDlgItemText(dialog, 110, text);
            SendDlgItemMessage(dialog, IDOK, BM_CLICK, 0, 0);
        }
        return true;
    });
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, kPreview));
    EXPECT_EQ(RowsOf(preview(*painter)), 1);
    ASSERT_EQ(told.shown().size(), 2u);
    EXPECT_EQ(told.shown()[1].text, "'three' is no number.");
}

TEST_F(PreviewTest, TellsWhatTheDatabaseRefuses) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    retrieveFrom(*painter, "SELECT a FROM nowhere");
    const MessageBoxAnswers told;
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, kPreview));
    PumpMessages();
    ASSERT_EQ(told.shown().size(), 1u);
    EXPECT_NE(told.shown()[0].text.find("nowhere"), std::string::npos);
}

TEST_F(PreviewTest, StaysWhileItRetrievesAndClosesAfterCancel) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    retrieveFrom(*painter, kEndless);
    const MessageBoxAnswers told;
    Meanwhile([&] {
        EXPECT_FALSE(close());
        SendMessage(document, WM_COMMAND, kCancel, 0);
        return true;
    });
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, kPreview));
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
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, kPreview));
    while (!destroyed) PumpMessages();
    EXPECT_EQ(documents(), 0);
    EXPECT_TRUE(open("employee_list"));
}
