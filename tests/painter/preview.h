// The program with previews: each test may change the rows of its database.
#pragma once

#include <filesystem>
#include <functional>

#include "control/control.h"
#include "control/dialogs/arguments.h"
#include "host/database_session.h"
#include "painter/editing/edit.h"
#include "tests/content.h"
#include "tests/painter/opened_object.h"
#include "tests/painter/program.h"
#include "win32/whole_file.h"

class PreviewTest : public ProgramTest {
  public:
    PreviewTest() {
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

inline long RowsOf(HWND control) {
    return zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0);
}

inline bool Shows(HWND control, const std::string& text) {
    const std::string path = GetTempPath() + "shown.html";
    zveSendMessage(control, ZVEM_SAVE_ROWS, ZVE_SAVED_HTML, reinterpret_cast<LPARAM>(path.c_str()));
    return ContentOf(path).find(text) != std::string::npos;
}

// Calls it each 100 ms, in whatever loop runs, until it answers true or something else is to be done. What it
// does can run loops itself.
inline void Meanwhile(std::function<bool()> act) {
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
inline void ConfirmArguments(std::vector<const char*> texts) {
    Meanwhile([frame = GetActiveWindow(), texts = std::move(texts)] {
        const HWND dialog = GetActiveWindow();
        if (!dialog || dialog == frame) return false;
        for (const char* text : texts) {
            SetDlgItemText(dialog, control::kFirstArgument, text);
            SendDlgItemMessage(dialog, IDOK, BM_CLICK, 0, 0);
        }
        return true;
    });
}

inline constexpr const char* kEndless =
    "WITH RECURSIVE c(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM c) SELECT max(n), 1, 1, 1, 1, 1, 1 FROM c";
