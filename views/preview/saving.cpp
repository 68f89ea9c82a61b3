// What becomes of the rows: back to the database, into files, or lost with the person's consent.
#include <filesystem>

#include "control/kept_reports.h"
#include "control/print_order.h"
#include "engine/iterator/tab_stop.h"
#include "host/database_session.h"
#include "painter/object/messages.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "scope/raised.h"
#include "views/preview/running.h"

namespace {

// Into a table, or by procedures.
bool IsSaved(HWND control) {
    const ZVE_OBJECT* const object = zveGetControlObject(control);
    if (!object) return false;
    const ZVE_OBJECTHEADER header = zveGetObjectHeader(object);
    return !header.updateTable.empty() || !header.updateMethod.procedure.empty() ||
           !header.insertMethod.procedure.empty() || !header.deleteMethod.procedure.empty();
}

bool IsOnlyShown(const PZVT_RUNWINDOW& run) {
    return run.flags & (PZVT_ADHOC | PZVT_REPORT);
}

// Who types into rows of a database means to save them: also where that can't be, he has to hear of it. Rows
// that he only leaves out, such as of letters, are none to save there.
bool HasChangedRows(const PZVT_RUNWINDOW& run) {
    if (!run.control || IsOnlyShown(run) || run.rows.areDesigns()) return false;
    const bool areTyped = zveSendMessage(run.control, ZVEM_MODIFIED_COUNT, 0, 0) > 0;
    if (IsSaved(run.control)) return areTyped || zveSendMessage(run.control, ZVEM_DELETED_COUNT, 0, 0) > 0;
    return areTyped && pzvtHasDataSource(run) && pzvtIsTypedInto(run);
}

// How many rows went to the database, and what the person has to know of it.
struct Saved {
    LRESULT rows = 0;  // below 0: not all
    std::string told{};
};
Saved Save(PZVT_RUNWINDOW& run) {
    const KX_TRANSACTION* const transaction = run.app->transaction;
    const LRESULT rows =
        scope::raisedDuring(run.saving, [&] { return zveSendMessage(run.control, ZVEM_UPDATE, 0, 0); });
    std::string told = run.control ? zveLastMessage(run.control) : std::string();
    if (rows >= 0 || rows == ZVE_UNSURE || rows == ZVE_SOME_SAVED) return {rows, told};
    if (run.app->transaction != transaction) return {rows, pzvFormatFromId(texts::kConnectionEnded)};
    if (told.empty()) told = pzvFormatFromId(texts::kRowsCannotBeSaved);
    return {rows, told + '\n' + pzvFormatFromId(texts::kNoRowsSaved)};
}

class Waiting {
  public:
    Waiting(const PZVT_RUNWINDOW& run, unsigned textId)
        : run_(run), cursor_(SetCursor(LoadCursor(nullptr, IDC_WAIT))) {
        kxsysMessageById(run.app, zvResources(), textId, KXMSG_PLAIN);
    }
    ~Waiting() {
        SetCursor(cursor_);
        if (run_.window) pzvtShowReady(run_);
    }
    Waiting(const Waiting&) = delete;
    Waiting& operator=(const Waiting&) = delete;

  private:
    const PZVT_RUNWINDOW& run_;
    HCURSOR cursor_;
};

// The object as it runs, with the rows that it shows.
bool WriteReport(PZVT_RUNWINDOW& run, const std::string& path) {
    if (!zveAskForReports(run.control)) return false;
    run.told.clear();
    {
        const Waiting waiting(run, texts::kSavingReportDefinition);
        if (zveSendMessage(run.control, ZVEM_SAVE_ROWS, ZVE_SAVED_REPORT,
                           reinterpret_cast<LPARAM>(path.c_str())) == 0)
            return true;
    }
    if (run.window) MessageBox(run.window, run.told, run.title, MB_ICONHAND);
    return false;
}

}  // namespace

bool pzvtAcceptEdit(const PZVT_RUNWINDOW& run) {
    return zveSendMessage(run.control, ZVEM_ACCEPT_EDIT, 0, 0) >= 0 && run.window;
}

bool pzvtIsReadOnly(const PZVT_RUNWINDOW& run) {
    return IsOnlyShown(run) || !IsSaved(run.control);
}

bool pzvtHasRowsToLose(const PZVT_RUNWINDOW& run) {
    return pzvtIsReadOnly(run) && HasChangedRows(run);
}

bool pzvtIsTypedInto(const PZVT_RUNWINDOW& run) {
    const int columns = std::atoi(pzvtDescribe(run, "zevoform.column.count").c_str());
    for (int column = 1; column <= columns; ++column) {
        const std::string place = pzvtDescribe(run, '#' + std::to_string(column) + ".tabsequence");
        if (zve::isTabStop(std::atoi(place.c_str()))) return true;
    }
    return false;
}

void pzvtRetainRows(PZVT_RUNWINDOW& run) {
    // Messages come through meanwhile.
    const std::shared_ptr<std::string> retained = run.retained;
    if (!retained) return;
    const Waiting waiting(run, texts::kSavingReportData);
    zveReportDataStore(run.control, retained.get());
}

bool pzvtUpdate(PZVT_RUNWINDOW& run) {
    if (run.retrieving || run.saving || !pzvtConnect(run)) return false;
    if (!pzvtAcceptEdit(run)) return false;
    if (run.rows.areOfOtherThan(run.app->transaction)) {
        pzvtErrorBox(run, texts::kRowsOfOtherDatabase, {run.rows.database()});
        return false;
    }
    const Saved saved = Save(run);
    if (!run.window) return false;
    if (saved.rows < 0 && run.steps) run.steps->updateRefused();
    if (!saved.told.empty())
        MessageBox(run.window, saved.told, run.title, saved.rows < 0 ? MB_ICONHAND : MB_ICONASTERISK);
    if ((saved.rows < 0 && saved.rows != ZVE_SOME_SAVED) || !run.window) return false;
    pzvtRowsReordered(run);
    pzvtRetainRows(run);
    if (saved.rows < 0) return false;
    const std::string told[] = {std::to_string(saved.rows)};
    kxsysMessageById(run.app, zvResources(), texts::kRowsSaved, KXMSG_PLAIN, told);
    run.saysSaved = true;
    return true;
}

bool pzvtHasUnsavedRows(const PZVT_RUNWINDOW& run) {
    return HasChangedRows(run) || zveHasUnsavedTexts(run.control);
}

bool pzvtQuerySaveChanges(PZVT_RUNWINDOW& run) {
    // The person was told why, and is back at the cell.
    if (run.control && !pzvtAcceptEdit(run)) return false;
    const auto mayGo = [&run](unsigned questionId, const auto& save) {
        const int answer =
            MessageBox(run.window, pzvFormatFromId(questionId), run.title, MB_YESNOCANCEL | MB_ICONQUESTION);
        return answer == IDNO || (answer == IDYES && run.window && save());
    };
    if (HasChangedRows(run) && !mayGo(texts::kSaveChangesToDatabase, [&] { return pzvtUpdate(run); }))
        return false;
    return !zveHasUnsavedTexts(run.control) || mayGo(texts::kSaveWrittenTexts, [&] {
        pzvtSaveReportAs(run);
        return run.window && !zveHasUnsavedTexts(run.control);
    });
}

bool pzvtMayClose(PZVT_RUNWINDOW& run) {
    if (run.printing || run.retrieving || run.saving) {
        pzvtErrorBox(run, run.saving     ? texts::kFinishSavingFirst
                          : run.printing ? texts::kFinishPrintingFirst
                                         : texts::kFinishRetrievalFirst);
        return false;
    }
    return pzvtQuerySaveChanges(run);
}

bool pzvtHasUnsavedRowsOf(const PZVT_RUNWINDOW& run, const KX_DBLOGIN& login) {
    const bool isAtWork = run.printing || run.retrieving || run.saving;
    return !isAtWork && pzvtHasUnsavedRows(run) && run.rows.areOf(login);
}

void pzvtDestroy(PZVT_RUNWINDOW& run) {
    pzvtEndRetrieve(run);
    pzvtRowsReordered(run);
    run.window = run.control = nullptr;
    run.connected.end();
}

void pzvtSaveRowsAs(PZVT_RUNWINDOW& run) {
    if (!pzvtAcceptEdit(run)) return;
    constexpr LRESULT kNotWritten = -1;
    if (zveSendMessage(run.control, ZVEM_SAVE_ROWS, 0, 0) != kNotWritten || !run.window) return;
    const std::string reason = zveLastMessage(run.control);
    pzvtErrorBox(run, texts::kSaveRowsFailed, {reason.empty() ? reason : '\n' + reason});
}

void pzvtSaveReportAs(PZVT_RUNWINDOW& run) {
    if (!pzvtAcceptEdit(run)) return;
    OPENFILENAME request;
    request.hwndOwner = run.window;
    request.lpstrTitle = pzvFormatFromId(texts::kSaveReportAs);
    request.lpstrFilter = pzvFormatFromId(texts::kReportFiles);
    request.lpstrFile = zveProposedFile(run.control);
    request.lpstrDefExt = "qrf";
    request.Flags = OFN_OVERWRITEPROMPT;
    if (GetSaveFileName(&request) && run.window) WriteReport(run, request.lpstrFile);
}

// The file goes with the program: until then the mail program may read it.
void pzvtSendReport(PZVT_RUNWINDOW& run) {
    if (!pzvtAcceptEdit(run)) return;
    std::string path;
    std::error_code error;
    for (int number = 1; path.empty() || std::filesystem::exists(path, error); ++number)
        path = GetTempPath() + "report" + std::to_string(number) + ".qrf";
    if (WriteReport(run, path) && !MailFile(path))
        MessageBox(run.window, pzvFormatFromId(texts::kNoMailProgram), run.title, MB_ICONEXCLAMATION);
}
