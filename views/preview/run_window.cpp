#include "views/preview/run_window.h"

#include <algorithm>
#include <filesystem>

#include "dialogs/datasource/quick_select.h"
#include "dialogs/presentation/grid_options.h"
#include "engine/iterator/lists.h"
#include "generate/new_object_style.h"
#include "host/commands.h"
#include "host/database_session.h"
#include "host/library_dialogs.h"
#include "newobject/newobject.h"
#include "painter/object/messages.h"
#include "painter/object/shown_objects.h"
#include "painter/object/titles.h"
#include "painter/object/window_messages.h"
#include "resources/menus.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "views/preview/commands.h"
#include "views/turn_pages.h"

namespace {

// What the window says of itself.
struct Kind {
    unsigned mode;
    unsigned windowKind;
    const char* title;
    unsigned flags;  // beside those of the request
};
constexpr Kind kKinds[] = {
    {PZVT_RUNSOBJECT, KXWINDOW_RUNOBJECT, "ZevoformTest", 0},
    {PZVT_RUNSVIEWER, KXWINDOW_VIEWER, "ZevoformTest", PZVT_VIEWER},
    {PZVT_RUNSENTRY, KXWINDOW_RUNENTRY, "Zevoform", PZVT_DESIGN},
    {PZVT_RUNSREPORT, KXWINDOW_RUNREPORT, "ZevoformTest", 0},
    {PZVT_RUNSREPORTENTRY, KXWINDOW_RUNREPORTENTRY, "Report", PZVT_REPORT},
};

const Kind& KindOf(unsigned mode) {
    const auto found = std::ranges::find(kKinds, mode, &Kind::mode);
    return found == std::end(kKinds) ? kKinds[0] : *found;
}

unsigned MenuOf(unsigned windowKind, unsigned flags) {
    if (windowKind == KXWINDOW_RUNREPORTENTRY) return menus::kRun;
    if (flags & PZVT_EDITSTEXT) return flags & PZVT_REPORT ? menus::kRunRichTextReport : menus::kRunRichText;
    if (flags & PZVT_VIEWER) return menus::kViewer;
    return flags & PZVT_REPORT ? menus::kRunReport : menus::kRun;
}

// ---- Toolbars

constexpr WORD kSep = KXBAR_SEPARATOR;
constexpr WORD kEntryBar[] = {
    IDM_RETRIEVE,   IDM_UPDATE,    kSep,          IDM_ROW, IDM_DELETE,           kSep, IDM_FIRST_PAGE,
    IDM_PRIOR_PAGE, IDM_NEXT_PAGE, IDM_LAST_PAGE, kSep,    IDM_PRINT_DEFINITION, kSep, IDM_CLOSE};
constexpr WORD kReportBar[] = {IDM_RETRIEVE,  kSep, IDM_FIRST_PAGE,       IDM_PRIOR_PAGE, IDM_NEXT_PAGE,
                               IDM_LAST_PAGE, kSep, IDM_PRINT_DEFINITION, kSep,           IDM_CLOSE};
constexpr WORD kObjectBar[] = {
    IDM_RETRIEVE,   IDM_UPDATE,    kSep,          IDM_ROW, IDM_DELETE,           kSep, IDM_FIRST_PAGE,
    IDM_PRIOR_PAGE, IDM_NEXT_PAGE, IDM_LAST_PAGE, kSep,    IDM_PRINT_DEFINITION, kSep, IDM_CLOSE_RUN};

constexpr WORD kReturnsToPainter[] = {IDM_RETURN_TO_PAINTER};
constexpr WORD kReturnsToReports[] = {IDM_RETURN_TO_REPORTS};

std::span<const WORD> RowsBar(unsigned windowKind) {
    constexpr unsigned kReports[] = {KXWINDOW_VIEWER, KXWINDOW_RUNREPORT, KXWINDOW_RUNREPORTENTRY};
    if (windowKind == KXWINDOW_RUNENTRY) return kEntryBar;
    if (std::ranges::find(kReports, windowKind) != std::end(kReports)) return kReportBar;
    return kObjectBar;
}

std::span<const WORD> ReturnBar(unsigned windowKind, unsigned flags) {
    if (flags & PZVT_ADHOC) return {};
    if (windowKind == KXWINDOW_RUNENTRY) return kReturnsToPainter;
    if (windowKind == KXWINDOW_RUNREPORT) return kReturnsToReports;
    return {};
}

// ---- Commands

// The menus of this window know some commands by numbers of their own.
struct OwnNumber {
    unsigned own;
    unsigned command;
};
constexpr OwnNumber kOwnNumbers[] = {
    {IDM_RUN_SAVE_ROWS_AS, IDM_SAVE_ROWS_AS},
    {IDM_RUN_PRINT_PREVIEW, IDM_PRINT_PREVIEW},
    {IDM_RUN_PREVIEW_ZOOM, IDM_PRINT_PREVIEW_ZOOM},
    {IDM_RUN_PREVIEW_RULERS, IDM_PRINT_PREVIEW_RULERS},
    {IDM_RUN_ZOOM, IDM_ZOOM_20012},
    {IDM_RUN_CROSSTAB, IDM_CROSSTAB_20009},
    {IDM_RUN_HEADER_FOOTER, IDM_HEADER_FOOTER},
    {IDM_RUN_DESCRIBED, IDM_DESCRIBED},
    {IDM_RUN_SEND, IDM_SEND},
    {IDM_RUN_UNDO, IDM_UNDO},
    {IDM_RUN_UPDATE, IDM_UPDATE},
    {IDM_RUN_PRINT, IDM_PRINT_DEFINITION},
    {IDM_RUN_CLEAR, IDM_DELETE},
    {IDM_DELETE, IDM_DELETE_ROW},
};

const PZVT_COMMAND* FindCommand(unsigned number) {
    const auto found = std::ranges::find(kOwnNumbers, number, &OwnNumber::own);
    return pzvtFindCommand(found == std::end(kOwnNumbers) ? number : found->command);
}

// ---- The window

bool AskQuickSelect(HWND owner, PZV_SQLSELECT& select) {
    const auto sql = pzvQuickSelectDialog(owner, *kxsysGetApp()->transaction);
    if (sql) select.sql = *sql;
    return sql.has_value();
}

class CKXZVT_RunWindow final : public KXDocumentOwner, public std::enable_shared_from_this<CKXZVT_RunWindow> {
  public:
    CKXZVT_RunWindow(HWND owner, const Kind& kind, PZVT_RUNREQUEST& request, KX_APPRECORD* app)
        : owner_(owner), windowKind_(kind.windowKind) {
        run_.app = app;
        run_.title = request.title.empty() ? kind.title : std::move(request.title);
        run_.flags = request.flags | kind.flags;
        run_.retained = std::move(request.retained);
        run_.arguments = std::move(request.arguments);
        if (request.askSelect) askSelect_ = std::move(request.askSelect);
        run_.showPlace = [this](const std::string& place, const std::string& across) {
            kxsysSetStatusPane(run_.app, run_.document, 0, place);
            kxsysSetStatusPane(run_.app, run_.document, 1, across);
        };
    }
    HWND open();
    bool show(PZV_COMPILED object);
    // Tells why it can't be loaded. Nothing happens when the person chose none.
    bool showEntry(PZV_OPENREQUEST entry);

    LRESULT DocumentProc(HWND document, UINT message, WPARAM wParam, LPARAM lParam) override;

  private:
    void runCommand(unsigned command);
    void queryAdHoc();
    void choosePrinter();
    void showCommandStates() const;
    LRESULT reported(const PZV_COMMANDRECORD& report);
    LRESULT refusesClose();
    void returnObject() const;
    bool close() const;
    std::span<const WORD> toolbar(WPARAM bar) const;

    PZVT_RUNWINDOW run_;
    HWND owner_;
    unsigned windowKind_;
    bool awaitsRows_ = false;  // at once, of the object that shows
    PZVT_ASKSELECT askSelect_ = AskQuickSelect;
};

HWND CKXZVT_RunWindow::open() {
    PZV_SHEETDESC description;
    description.module = zvResources();
    description.menu = MenuOf(windowKind_, run_.flags);
    description.accelerators = menus::kRun;
    description.windowKind = windowKind_;
    description.icon = 4999;
    description.owner = shared_from_this();
    if (!kxsysCreateSheet(run_.app, description)) return nullptr;
    SetWindowText(GetParent(run_.window), run_.title);
    if (!(run_.flags & PZVT_DESIGN))
        DeleteMenu(kxsysGetFrameMenu(run_.app, run_.document), IDM_RETURN_TO_PAINTER, MF_BYCOMMAND);
    return run_.window;
}

bool CKXZVT_RunWindow::show(PZV_COMPILED object) {
    const HWND former = run_.control;
    // What a report file brings may go back to the database like rows that were retrieved.
    const bool broughtRows = object && !object->object.savedRows.empty();
    if (!object || !pzvtSetupControl(run_, std::move(object))) return false;
    if (former) DestroyWindow(former);
    pzvtRowsReordered(run_);
    if (run_.retained && !run_.retained->empty() && !broughtRows) {
        kxsysMessageById(run_.app, zvResources(), texts::kLoadingReportData, KXMSG_PLAIN);
        zveReportDataLoad(run_.control, *run_.retained);
    }
    pzvtShowReady(run_);
    pzvtShowStatus(run_);
    SetFocus(run_.control);
    const bool retrievesAtOnce =
        run_.flags & PZVT_RETRIEVES || pzvReadGridOptions(run_.app).retrievesOnPreview;
    // A composite has its one row from the beginning.
    const bool lacksRows = pzvtStyle(run_) == PZV_STYLE::COMPOSITE
                               ? !broughtRows && (!run_.retained || run_.retained->empty())
                               : zveSendMessage(run_.control, ZVEM_ROW_COUNT, 0, 0) == 0;
    awaitsRows_ = retrievesAtOnce && lacksRows && !pzvtHasUnsavedRows(run_);
    // The window is seen before its rows come.
    if (awaitsRows_) PostMessage(run_.window, WM_COMMAND, IDM_RETRIEVE, 0);
    kxsysFrameCommandDone(run_.app, run_.document);
    return true;
}

bool CKXZVT_RunWindow::showEntry(PZV_OPENREQUEST entry) {
    if (entry.path.empty()) {
        const auto chosen = kxlibSelectEntryDialog(run_.app, run_.window);
        if (!chosen || !run_.window) return false;
        entry = *chosen;
    }
    const std::string name = entry.entryName.empty() ? std::filesystem::path(entry.path).stem().string()
                                                     : pzvWithoutExtension(entry.entryName);
    const auto self = shared_from_this();
    const auto looks = [&] { return PumpMessages(), run_.window != nullptr; };
    PZV_COMPILED object(entry.entryName.empty() ? zveCreateFromEntryName(entry.path, looks)
                                                : zveCreateFromLibrary({&entry.path, 1}, name));
    if (object) zveSetLibraryList(object.get(), pzvLibrariesFor(*object));
    if (run_.control) run_.arguments.reset();  // those were the former object's
    pzvForgetMissingObjects(run_.document);
    run_.name = name;
    const bool isShown = show(std::move(object));
    if (!run_.window) return false;
    if (!isShown) {
        pzvtErrorBox(run_, texts::kCannotOpenReport, {name});
        return false;
    }
    SetWindowText(GetParent(run_.window), run_.title + " - " + name);
    // A retrieval says it when the rows have come.
    if (!awaitsRows_)
        pzvTellMissingObjects(run_.document, run_.title, *zveGetControlObject(run_.control),
                              pzvNotStoredIn(entry.path, entry.entryName.empty()));
    return run_.window != nullptr;
}

// ---- Commands

// A grid for whatever the person asks the database now.
void CKXZVT_RunWindow::queryAdHoc() {
    if (!pzvtConnect(run_)) return;
    PZV_SQLSELECT select;
    if (!askSelect_(run_.window, select) || !run_.window || !run_.app->transaction) return;
    std::string style, error;
    if (!pzvPreviewStyle(run_.app, static_cast<int>(PZV_NEWSTYLE::GRID), style, run_.window)) return;
    const std::string source = zveSyntaxFromSQL(*run_.app->transaction, select.sql,
                                                zve::argumentList(select.arguments), style, error);
    PZV_COMPILED object(source.empty() ? nullptr : zveCompile(source));
    if (!object) {
        MessageBox(run_.window, error.empty() ? pzvEngineReason() : error, run_.title, MB_ICONHAND);
        return;
    }
    const HWND former = run_.control;
    if (!pzvtSetupControl(run_, std::move(object))) return;
    DestroyWindow(former);
    pzvtRetrieve(run_);
}

void CKXZVT_RunWindow::choosePrinter() {
    DEVMODE chosen = zvePrinterOf(run_.control);
    if (ChoosePrinter(run_.window, &chosen) && run_.control) zveUsePrinter(run_.control, chosen);
}

void CKXZVT_RunWindow::runCommand(unsigned id) {
    constexpr unsigned kCloses[] = {IDM_CLOSE_RUN, IDM_RUN_CLOSE, IDM_RETURN_TO_REPORTS, IDM_RETURN_TO_DESIGN,
                                    IDM_RETURN_TO_PAINTER};
    const PZVT_COMMAND* command = FindCommand(id);
    if (std::ranges::find(kCloses, id) != std::end(kCloses)) {
        PostMessage(GetParent(run_.window), WM_CLOSE, 0, 0);
    } else if (id == IDM_RUN_OPEN) {
        if (pzvtMayClose(run_)) showEntry({});
    } else if (!run_.control) {
        return;
    } else if (id == IDM_PRINTER_SETUP) {
        choosePrinter();
    } else if (id == IDM_RUN_SAVE_REPORT_AS) {
        pzvtSaveReportAs(run_);
    } else if (id == IDM_RETRIEVE && run_.flags & PZVT_ADHOC && !run_.retrieving) {
        queryAdHoc();
    } else if (command && pzvtIsEnabled(run_, *command)) {
        command->run(run_, command->id);
    }
    if (!run_.window) return;
    pzvtShowStatus(run_);
    kxsysFrameCommandDone(run_.app, run_.document);
}

void CKXZVT_RunWindow::showCommandStates() const {
    const HMENU menu = kxsysGetFrameMenu(run_.app, run_.document);
    const auto show = [&](unsigned number, const PZVT_COMMAND& command) {
        const bool enabled = pzvtIsEnabled(run_, command);
        EnableMenuItem(menu, number, enabled ? MF_ENABLED : MF_GRAYED);
        if (command.checked) CheckMenuItem(menu, number, command.checked(run_) ? MF_CHECKED : MF_UNCHECKED);
        kxsysSetCommandState(run_.app, run_.document, number, enabled ? KXCMD_ENABLED : KXCMD_DISABLED);
    };
    for (const PZVT_COMMAND& command : pzvtCommands())
        if (FindCommand(command.id) == &command) show(command.id, command);
    for (const OwnNumber& number : kOwnNumbers) show(number.own, *pzvtFindCommand(number.command));
}

LRESULT CKXZVT_RunWindow::reported(const PZV_COMMANDRECORD& report) {
    if (const auto answer = pzvtNotified(run_, report)) return *answer;
    const bool wantsRow = report.notification == ZVEN_TAB_OUT || report.notification == ZVEN_PAST_END;
    return wantsRow && pzvtInsertNextRow(run_);
}

// ---- Closing

LRESULT CKXZVT_RunWindow::refusesClose() {
    if (run_.control && !pzvtMayClose(run_)) return 1;
    if (run_.control && run_.flags & PZVT_DESIGN) returnObject();
    return 0;
}

// The painter that runs its design here gets it back as it was changed.
void CKXZVT_RunWindow::returnObject() const {
    if (pzvtDescribe(run_, "zevoform.syntax.modified") != "yes") return;
    SendMessage(owner_, PZVM_OBJECTRETURNED, 0, reinterpret_cast<LPARAM>(zveGetControlDesign(run_.control)));
    zveModify(run_.control, "zevoform.syntax.modified=no");
}

bool CKXZVT_RunWindow::close() const {
    const HWND caption = GetParent(run_.window);
    SendMessage(caption, WM_CLOSE, 0, 0);
    return !IsWindow(caption);
}

std::span<const WORD> CKXZVT_RunWindow::toolbar(WPARAM bar) const {
    if (bar == KXBAR_MAIN || bar == KXBAR_ALL) return RowsBar(windowKind_);
    return bar == KXBAR_RETURN ? ReturnBar(windowKind_, run_.flags) : std::span<const WORD>();
}

LRESULT CKXZVT_RunWindow::DocumentProc(HWND document, UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_CREATE:
            run_.window = run_.document = document;
            return 0;
        case WM_DESTROY:
            pzvtDestroy(run_);
            if (run_.flags & PZVT_DESIGN) SendMessage(owner_, PZVM_RUNWINDOWGONE, 0, 0);
            return 0;
        case WM_CLOSE:
        case WM_QUERYENDSESSION:
            return refusesClose();
        case WM_SIZE:
            pzvtResize(run_, LOWORD(static_cast<WPARAM>(lParam)), HIWORD(static_cast<WPARAM>(lParam)));
            return 0;
        case WM_SETFOCUS:
            if (run_.control) SetFocus(run_.control);
            return 0;
        case WM_TIMER:
            return pzvtTimer(run_, wParam);
        case WM_INITMENU:
            showCommandStates();
            return 0;
        case WM_COMMAND: {
            const PZV_COMMANDRECORD record{LOWORD(wParam), reinterpret_cast<HWND>(lParam), HIWORD(wParam)};
            if (run_.control && record.control == run_.control) return reported(record);
            runCommand(record.command);
            return 0;
        }
        case KXFM_TOOLBAR: {
            const std::span<const WORD> commands = toolbar(wParam);
            std::ranges::copy(commands, reinterpret_cast<WORD*>(lParam));
            return std::ssize(commands);
        }
        case KXFM_STATUSWIDTH:
            kxsysSetStatusLayout(run_.app, run_.document, pzvtStatusLayout(static_cast<int>(wParam)));
            pzvtShowStatus(run_);
            return 0;
        case KXFM_3:
            zveSendMessage(run_.control, ZVEM_CLOSE_POPUPS, 0, 0);
            return 0;
        case KXFM_QUERYDISCONNECT:
            return run_.control &&
                   !pzvtHasUnsavedRowsOf(run_, *reinterpret_cast<const KX_DBLOGIN*>(lParam)) &&
                   !pzvtMayClose(run_);
        case KXFM_DISCONNECTING:
        case KXFM_25:
            pzvtDisconnecting(run_);
            return 0;
        case KXFM_PRINTERCHANGED:
            if (pzvtDescribe(run_, "zevoform.print.preview") == "yes")
                pzvtModifyDisplay(run_, "zevoform.print.preview=yes");
            return 0;
        case KXFM_OPENEDFROM:
            kxsysSetFrameValue(run_.app, wParam);
            return 0;
        case PZVM_SETTLECHANGES[0]:
            return !close();
        case PZVM_ISPAINTER[0]:
        case PZVM_ISPAINTER[1]:
            return 1;
        default:
            return 0;
    }
}

}  // namespace

HWND PZVT_Create(HWND owner, unsigned mode, PZVT_RUNREQUEST request, KX_APPRECORD* app) {
    if (request.flags & PZVT_ADHOC && !request.object) {
        const std::string library = "kxzvo90.dll";
        request.object.reset(zveCreateFromLibrary({&library, 1}, "preview_empty"));
    }
    const auto made = std::make_shared<CKXZVT_RunWindow>(owner, KindOf(mode), request, app);
    const HWND window = made->open();
    if (!window) return nullptr;
    if (request.object ? made->show(std::move(request.object)) : made->showEntry(std::move(request.entry)))
        return window;
    if (IsWindow(window)) DestroyWindow(GetParent(window));
    return nullptr;
}

HWND pzvPreview(HWND owner, KX_APPRECORD* app, PZVT_RUNREQUEST request) {
    const unsigned mode = request.flags & (PZVT_VIEWER | PZVT_ADHOC) ? PZVT_RUNSVIEWER
                          : request.flags & PZVT_REPORT              ? PZVT_RUNSREPORT
                          : request.flags & PZVT_DESIGN              ? PZVT_RUNSENTRY
                                                                     : PZVT_RUNSOBJECT;
    const bool isDesigns = request.flags & PZVT_DESIGN;
    const HWND window = PZVT_Create(owner, mode, std::move(request), app);
    if (window && isDesigns) SendMessage(window, KXFM_OPENEDFROM, reinterpret_cast<WPARAM>(owner), 0);
    return window;
}

std::string pzvPreviewObjects(std::span<const std::string> libraries, std::string_view entry) {
    const PZV_COMPILED object(zveCreateFromLibrary(libraries, entry));
    if (!object) return {};
    // Names that the engine gave by itself say nothing.
    const auto isGiven = [](std::string_view name) {
        return !name.starts_with("obj_") || name.size() < 5 || name[4] < '0' || name[4] > '9';
    };
    std::string text = "zevoform\t" + zveDescribe(object.get(), "zevoform.attributes");
    std::string names = zveDescribe(object.get(), "zevoform.objects") + '\t';
    for (std::size_t end; (end = names.find('\t')) != std::string::npos; names.erase(0, end + 1)) {
        const std::string name = names.substr(0, end);
        if (!name.empty() && isGiven(name))
            text += '\n' + name + '\t' + zveDescribe(object.get(), name + ".attributes");
    }
    return text;
}
