#include "views/preview/commands.h"

#include <algorithm>
#include <limits>

#include "control/all_rows.h"
#include "control/kept_reports.h"
#include "control/print_order.h"
#include "control/typing.h"
#include "dialogs/form/choose_file.h"
#include "dialogs/presentation/zoom.h"
#include "dialogs/rows/described_rows.h"
#include "dialogs/rows/print_rows.h"
#include "engine/rows/rows.h"
#include "host/commands.h"
#include "painter/commands/text_commands.h"
#include "painter/editing/group_order.h"
#include "painter/object/messages.h"
#include "painter/object/preferences.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "richtext/richtext.h"
#include "runtime/files/extension.h"
#include "scope/raised.h"
#include "views/turn_pages.h"

namespace {

using Run = const PZVT_RUNWINDOW&;

long Count(Run run) {
    return zveSendMessage(run.control, ZVEM_ROW_COUNT, 0, 0);
}
long CurrentRow(Run run) {
    return zveSendMessage(run.control, ZVEM_CURRENT_ROW, 0, 0);
}
bool IsOneOf(Run run, std::initializer_list<PZV_STYLE> styles) {
    return std::ranges::find(styles, pzvtStyle(run)) != styles.end();
}

// ---- What can be done now

bool IsNested(Run run) {
    return pzvtDescribe(run, "zevoform.nested") == "yes";
}
bool IsText(Run run) {
    return pzvtStyle(run) == PZV_STYLE::RICHTEXT;
}
// Nobody writes a rich text while its pages show, or changes what it is made of.
bool ShowsRichTextPages(Run run) {
    return IsText(run) && pzvtIsPrintPreview(run);
}
// A painter's preview can insert rows even then.
bool KeepsRows(Run run) {
    return ShowsRichTextPages(run) && !run.steps;
}
bool WritesRichText(Run run) {
    return IsText(run) && !pzvtIsPrintPreview(run);
}
bool IsIdle(Run run) {
    return !run.retrieving && !run.printing;
}
bool CanFind(Run run) {
    using enum PZV_STYLE;
    return IsIdle(run) && !IsOneOf(run, {LABEL, GRAPH, CROSSTAB, COMPOSITE, OLE}) && !IsNested(run) &&
           !ShowsRichTextPages(run);
}
bool RowsMayChange(Run run) {
    return zveSendMessage(run.control, ZVEM_MAY_INSERT, 0, 0) > 0;
}
bool CanAppend(Run run) {
    using enum PZV_STYLE;
    return !(run.flags & PZVT_REPORT) && !IsOneOf(run, {GRAPH, CROSSTAB, COMPOSITE, OLE}) &&
           !pzvtIsPrintPreview(run) && RowsMayChange(run);
}
// Where reports stand within the rows, run windows have no command that would take a new one away again.
// There it only comes to whoever types on behind the last: he would replace what that has.
bool CanInsert(Run run) {
    return CanAppend(run) && (run.steps || !IsNested(run));
}
bool CanDeleteAll(Run run) {
    using enum PZV_STYLE;
    return !(run.flags & PZVT_REPORT) && !IsOneOf(run, {GRAPH, CROSSTAB, OLE}) && !IsNested(run) &&
           !ShowsRichTextPages(run) && CurrentRow(run) > 0 && RowsMayChange(run);
}
// Nobody sees on pages which row is the current one.
bool CanDelete(Run run) {
    return CanDeleteAll(run) && !pzvtIsPrintPreview(run);
}
bool CanUpdate(Run run) {
    using enum PZV_STYLE;
    return !pzvtIsReadOnly(run) && !run.retrieving && !run.rows.areShared() && !ShowsRichTextPages(run) &&
           !IsOneOf(run, {LABEL, GRAPH, CROSSTAB, OLE});
}
bool CanRetrieve(Run run) {
    return pzvtHasDataSource(run) && !run.rows.areShared() && !ShowsRichTextPages(run);
}
bool CanOrder(Run run) {
    return IsIdle(run) && !KeepsRows(run) && pzvtStyle(run) != PZV_STYLE::COMPOSITE;
}
// Rows come in also where nobody edits them: a graph shows them, a report prints them.
bool CanImport(Run run) {
    return IsIdle(run) && !IsNested(run) && !KeepsRows(run) && RowsMayChange(run);
}
bool CanTurnPages(Run run) {
    return !ShowsRichTextPages(run);
}
bool CanTogglePages(Run run) {
    return pzvtStyle(run) != PZV_STYLE::LABEL && !(run.flags & PZVT_REPORT);
}
bool HasRulers(Run run) {
    return pzvtDescribe(run, "zevoform.print.preview.rulers") == "yes";
}
bool CanZoom(Run run) {
    using enum PZV_STYLE;
    return !IsOneOf(run, {LABEL, GRAPH, OLE, RICHTEXT});
}
bool CanZoomPages(Run run) {
    return pzvtIsPrintPreview(run) && !IsText(run);
}
bool CanSend(Run run) {
    return IsIdle(run) && CanMailFiles();
}
bool IsCrosstab(Run run) {
    return pzvtStyle(run) == PZV_STYLE::CROSSTAB;
}

// ---- Editing texts: in the cell that is open, or in the text that the object is

HWND Editor(Run run) {
    return reinterpret_cast<HWND>(zveSendMessage(run.control, ZVEM_EDITOR, 0, 0));
}
bool HasSelectedText(Run run) {
    DWORD first = 0, last = 0;
    if (const HWND editor = Editor(run))
        SendMessage(editor, EM_GETSEL, reinterpret_cast<WPARAM>(&first), reinterpret_cast<LPARAM>(&last));
    return first != last;
}
template <RTC_MESSAGE question>
bool RichTextCan(Run run) {
    return WritesRichText(run) && zveSendMessage(run.control, question, 0, 0) != 0;
}
template <RTC_MESSAGE question>
bool CanEditText(Run run) {
    return IsText(run) ? RichTextCan<question>(run) : Editor(run) != nullptr;
}
bool HasText(Run run) {
    return IsText(run) ? WritesRichText(run) : Editor(run) != nullptr;
}
bool CanCopy(Run run) {
    if (IsText(run)) return RichTextCan<RTCM_CANCOPY>(run);
    return HasSelectedText(run) || !pzvtDescribe(run, "zevoform.selected").empty();
}

void EditText(PZVT_RUNWINDOW& run, unsigned command) {
    if (IsText(run))
        zveSendMessage(run.control, pzvFindTextCommand(command)->toRichText, 0, 0);
    else
        pzvEditLine(Editor(run), command);
}

// A cell's field copies the selected rows by itself, before its text.
void Copy(PZVT_RUNWINDOW& run, unsigned command) {
    if (HasText(run)) return EditText(run, command);
    const std::string rows = pzvtDescribe(run, "zevoform.selected.data");
    if (rows.empty() || !OpenClipboard(run.window)) return;
    EmptyClipboard();
    SetClipboardData(CF_TEXT, rows);
    CloseClipboard();
}

// ---- Rows

// Rows that the object keeps are stored with the design, which has a history of its own.
bool StoreWithDesign(PZVT_RUNWINDOW& run, unsigned stepTextId) {
    if (!run.rows.areDesigns()) return false;
    run.storeRows(stepTextId);
    return true;
}
void Keep(PZVT_RUNWINDOW& run, const std::shared_ptr<IKX_Undo>& step, unsigned textId) {
    if (!StoreWithDesign(run, textId)) run.steps->push(step);
}
void ChangeRows(PZVT_RUNWINDOW& run, const std::function<void()>& change) {
    run.steps ? run.steps->changeRows(change) : change();
}

bool InsertBefore(PZVT_RUNWINDOW& run, long before) {
    if (!pzvtAcceptEdit(run)) return false;
    long row = 0;
    ChangeRows(run, [&] {
        row = zveSendMessage(run.control, ZVEM_INSERT_ROW, 0, before);
        if (row < 1) return;
        pzvtRowsDiffer(run);
        if (run.steps)
            Keep(run,
                 CKXWS_ZevoformUndoInsertRow::Create(run.steps->view(), row, texts::kPreviewInsertRowStep),
                 texts::kPreviewInsertRowStep);
        zveSetCurrentCell(run.control, row, 0);
    });
    return row > 0;
}

// In a list that was made without the key of its table no cell takes a letter.
bool IsNeverChanged(Run run) {
    return run.control && CanInsert(run) && !run.rows.areDesigns() && pzvtHasDataSource(run) &&
           pzvtIsReadOnly(run) && !pzvtIsTypedInto(run);
}
// Fields stay open when an object's updates end, as when a second table comes into its SELECT.
void TellIfNeverSaved(Run run) {
    if (IsNeverChanged(run) || pzvtHasRowsToLose(run))
        kxsysMessageById(run.app, zvResources(), texts::kRowsNeverChanged, KXMSG_PLAIN);
}

// Who inserts a row goes on by filling it: what he types must not land in the design.
void Insert(PZVT_RUNWINDOW& run, unsigned) {
    if (!InsertBefore(run, CurrentRow(run)) || !run.control) return;
    SetFocus(run.steps ? run.window : run.control);
    TellIfNeverSaved(run);
}

constexpr long kCurrent = 0;  // which the control shows first

void Delete(PZVT_RUNWINDOW& run, long row, unsigned textId) {
    const long deleted = row == kCurrent ? CurrentRow(run) : row;
    auto step = run.steps ? CKXWS_ZevoformUndoDeleteRow::Create(run.steps->view(), deleted, textId) : nullptr;
    const auto countDeleted = [&] { return zveSendMessage(run.control, ZVEM_DELETED_COUNT, 0, 0); };
    const bool wereNone = !countDeleted();
    if (zveSendMessage(run.control, ZVEM_DELETE_ROW, 0, row) <= 0) return;
    pzvtRowsDiffer(run);
    if (!step) return;
    Keep(run, step, textId);
    if (wereNone && countDeleted()) run.steps->onlyOneDeleted();
}

// Whatever is typed into a row goes with it, also when nobody would take it, and comes back with it.
void DeleteCurrent(PZVT_RUNWINDOW& run, unsigned) {
    if (!pzvSeesCurrentRow(run.control)) return;
    zveTakeTypedText(run.control);
    ChangeRows(run, [&] { Delete(run, kCurrent, texts::kPreviewDeleteRowStep); });
}

void DeleteAll(PZVT_RUNWINDOW& run, unsigned) {
    zveTakeTypedText(run.control);
    if (run.rows.areDesigns()) {
        // The design stores them once, as one step.
        return ChangeRows(run, [&] {
            zveSendMessage(run.control, ZVEM_DELETE_ALL, 0, 0);
            StoreWithDesign(run, texts::kPreviewDeleteAllRowsStep);
        });
    }
    if (!zveFetchRows(run.control)) {
        if (run.control) MessageBox(run.window, zveLastMessage(run.control), run.title, MB_ICONHAND);
        return;
    }
    const auto deleteEach = [&run] {
        // What no cell can take goes with its row. Of the others the current one is looked for each time,
        // from the first one on.
        if (zveHasTypedText(run.control)) Delete(run, CurrentRow(run), texts::kPreviewDeleteAllRowsStep);
        zveSendMessage(run.control, ZVEM_GO_TO_ROW, 0, 1);
        for (long row = Count(run); row > 0; --row) Delete(run, row, texts::kPreviewDeleteAllRowsStep);
    };
    ChangeRows(run, [&] {
        run.steps ? run.steps->asOne(texts::kPreviewDeleteAllRowsStep, deleteEach) : deleteEach();
    });
}

void BeginChange(PZVT_RUNWINDOW& run) {
    run.changing = {};
    zveGetCurrentCell(run.control, &run.changing.row, &run.changing.column);
    zveGetItem(run.control, run.changing.row, run.changing.column, &run.changing.before);
}

void EndChange(PZVT_RUNWINDOW& run) {
    PZV_ITEMCHANGE change = std::exchange(run.changing, {});
    if (!run.steps || !change.row) return;
    zveGetItem(run.control, change.row, change.column, &change.after);
    if (zve::isSame(change.before, change.after)) return;
    const auto step =
        CKXWS_ZevoformUndoItemChange::Create(run.steps->view(), std::move(change), texts::kPreviewEditStep);
    ChangeRows(run, [&] { Keep(run, step, texts::kPreviewEditStep); });
    // What the field would take back is this step.
    if (IsChild(run.control, GetFocus())) SendMessage(GetFocus(), EM_EMPTYUNDOBUFFER, 0, 0);
}

void Retrieve(PZVT_RUNWINDOW& run, unsigned) {
    if (run.retrieving)
        pzvtEndRetrieve(run);
    else if (pzvtQuerySaveChanges(run))
        pzvtRetrieve(run);
}

void Update(PZVT_RUNWINDOW& run, unsigned) {
    if (run.rows.areDesigns())
        MessageBox(run.window, LoadString(zvResources(), texts::kUpdateNotAllowed), run.title,
                   MB_ICONEXCLAMATION);
    else
        pzvtUpdate(run);
}

// The new rows came in behind the others, from `first` on, and all were put in order. Undo also lets the
// others stand as before: older steps know them by their numbers.
void KeepImport(views::RowSteps& steps, const std::vector<long>& order, long first, long imported) {
    std::vector<long> arrived, others;
    for (std::size_t i = 0; i < order.size(); ++i) {
        const bool isOther = order[i] < first || order[i] >= first + imported;
        if (isOther)
            others.push_back(order[i] < first ? order[i] : order[i] - imported);
        else
            arrived.push_back(static_cast<long>(i) + 1);
    }
    const PZV_ROWVIEW& view = steps.view();
    steps.asOne(texts::kPreviewImportStep, [&] {
        if (!std::ranges::is_sorted(others))
            steps.push(CKXWS_ZevoformUndoOrder::Create(view, std::move(others), texts::kPreviewImportStep));
        steps.push(CKXWS_ZevoformUndoImport::Create(view, std::move(arrived), texts::kPreviewImportStep));
    });
}

// Answers the rows that came in; below 0: the file can't be read.
LRESULT TakeRowsIn(PZVT_RUNWINDOW& run, std::string& told) {
    const LRESULT imported = zveSendMessage(run.control, ZVEM_IMPORT, 0, 0);
    if (!run.window || !imported) return 0;  // nothing came, or the person chose no file
    told = zveLastMessage(run.control);
    if (imported < 0) return imported;
    const long first = Count(run) + 1 - imported;
    const auto order = zveFollowOrder(run.control);
    zveSendMessage(run.control, ZVEM_SORT, 0, 0);
    if (!StoreWithDesign(run, texts::kPreviewImportStep) && run.steps)
        KeepImport(*run.steps, order(), first, imported);
    return imported;
}

void Import(PZVT_RUNWINDOW& run, unsigned) {
    std::string reason;
    const LRESULT imported = scope::raisedDuring(run.importing, [&] { return TakeRowsIn(run, reason); });
    if (!run.window || !imported) return;
    if (imported < 0) {
        MessageBox(run.window, pzvFormatFromId(texts::kImportFileFailed) + '\n' + reason, run.title,
                   MB_ICONHAND);
        return;
    }
    // Elsewhere they wait to be saved: kept, they would count as the database's.
    if (pzvtIsReadOnly(run)) pzvtRetainRows(run);
    std::string told = pzvFormatFromId(texts::kRowsImported, {std::to_string(imported)});
    if (IsNeverChanged(run)) told += ". " + pzvFormatFromId(texts::kRowsNeverChanged);
    kxsysMessageById(run.app, zvResources(), texts::kPlainText, KXMSG_PLAIN, {&told, 1});
    if (!reason.empty()) MessageBox(run.window, reason, run.title, MB_ICONEXCLAMATION);
}

// The control asks for the order or the condition, and then applies it.
struct Ordering {
    unsigned command;
    UINT ask;
    UINT apply;
    unsigned textId;
};
constexpr Ordering kOrderings[] = {{IDM_RUN_FILTER, ZVEM_SET_FILTER, ZVEM_FILTER, texts::kFilteringRows},
                                   {IDM_RUN_SORT, ZVEM_SET_SORT, ZVEM_SORT, texts::kSortingRows}};

void Order(PZVT_RUNWINDOW& run, unsigned command) {
    const Ordering& ordering = *std::ranges::find(kOrderings, command, &Ordering::command);
    const std::vector<ZVE_SORTKEY> before = zveOrderOfRows(run.control);
    if (!pzvtAcceptEdit(run) || zveSendMessage(run.control, ordering.ask, 0, 0) < 0 || !run.window) return;
    kxsysMessageById(run.app, zvResources(), ordering.textId, KXMSG_PLAIN);
    if (zveSendMessage(run.control, ordering.apply, 0, 0) != ZVE_CANCELLED) pzvtRowsReordered(run);
    pzvtShowReady(run);
    if (zveOrderOfRows(run.control) != before)
        pzvTellSplitGroups(run.app, run.window, run.title, run.control);
}

// A row that somebody typed stands where he typed it: elsewhere than its group, that would come out twice,
// each time with a part of the sum. False: the person cancelled it.
bool JoinGroups(PZVT_RUNWINDOW& run) {
    if (!CanOrder(run) || run.rows.areShared()) return true;
    const bool areTyped = zveSendMessage(run.control, ZVEM_MODIFIED_COUNT, 0, 0) > 0;
    if (areTyped && zveHasWaitingRows(run.control)) zveFetchRows(run.control);  // his group may be among them
    if (!run.control || !zveSplitsGroups(run.control)) return run.control != nullptr;
    const auto order = zveFollowOrder(run.control);
    long joined = 0;
    ChangeRows(run, [&] {
        joined = zveJoinGroups(run.control, pzvSortedGroupColumns(run.app, run.control));
        // Those that the design keeps come back in order.
        if (joined > 0 && run.steps && !run.rows.areDesigns())
            run.steps->push(CKXWS_ZevoformUndoOrder::Create(run.steps->view(), order(), texts::kSortingRows));
    });
    return run.window && joined != ZVE_CANCELLED;
}

void DescribeRows(PZVT_RUNWINDOW& run, unsigned) {
    pzvtDescribeRowsDialog(run.window, run.control);
}

void Find(PZVT_RUNWINDOW& run, unsigned command) {
    const unsigned mode = command - IDM_FIND;
    if (IsText(run)) {
        // The text itself is searched, and would lose its steps if it were taken.
        zveSendMessage(run.control, RTCM_FIND + mode, 0, 0);
        return;
    }
    if (!pzvtAcceptEdit(run)) return;
    if (!zvFindIt(run.window, run.control, run.find, static_cast<PZVT_FIND>(mode + 1)) || !run.window) return;
    // In a report nothing else tells the row from others in sight.
    const std::string row[] = {std::to_string(zveSendMessage(run.control, ZVEM_CURRENT_ROW, 0, 0))};
    kxsysMessageById(run.app, zvResources(), texts::kFoundInRow, KXMSG_PLAIN, row);
}

// ---- Pages and paper

void TogglePages(PZVT_RUNWINDOW& run, unsigned) {
    if (pzvtIsPrintPreview(run)) return pzvtModifyDisplay(run, "zevoform.print.preview=no");
    if (pzvtAcceptEdit(run) && JoinGroups(run)) pzvtModifyDisplay(run, "zevoform.print.preview=yes");
}

void ToggleRulers(PZVT_RUNWINDOW& run, unsigned) {
    const std::string shown = HasRulers(run) ? "no" : "yes";
    pzvtModifyDisplay(run, "zevoform.print.preview.rulers=" + shown);
    kxsysProfileSetString(run.app, PZV_PREFERENCES, "PrintPreviewRulers", shown);
}

// Nothing when the person cancelled.
std::string AskZoom(Run run, const std::string& path, unsigned helpTopic) {
    constexpr int kUnzoomed = 100;
    const int shown = std::atoi(pzvtDescribe(run, path).c_str());
    const auto percent = pzvAskZoom(run.window, shown > 0 ? shown : kUnzoomed, helpTopic);
    if (!percent || !run.control) return {};
    pzvtModifyDisplay(run, path + '=' + std::to_string(*percent));
    return std::to_string(*percent);
}

void ZoomPages(PZVT_RUNWINDOW& run, unsigned) {
    const std::string percent = AskZoom(run, "zevoform.print.preview.zoom", 166);
    if (!percent.empty()) kxsysProfileSetString(run.app, PZV_PREFERENCES, "PrintPreviewZoom", percent);
}

void Zoom(PZVT_RUNWINDOW& run, unsigned) {
    AskZoom(run, "zevoform.zoom", 165);
}

std::string RangeOf(Run run, const PZVT_PRINTREQUEST& request) {
    if (request.range == PZVT_PRINTREQUEST::Pages) return request.pages;
    if (request.range == PZVT_PRINTREQUEST::All) return {};
    return pzvtPageShown(run);
}

control::PrintOrder OrderOf(Run run, const PZVT_PRINTREQUEST& request, std::string file) {
    control::PrintOrder order{.printer = request.printer,
                              .file = std::move(file),
                              .pageRange = RangeOf(run, request),
                              .include = static_cast<control::PrintOrder::Include>(request.include)};
    order.printer.dmCopies = std::min(request.copies, control::PrintOrder::kMostCopies);
    order.printer.dmCollate = request.collate;
    return order;
}

// Who agreed to lose a file meant this print. The next one would replace it unasked.
void ForgetFile(Run run) {
    DEVMODE printer = zvePrinterOf(run.control);
    if (!kxvmHasExtension(printer.dmDeviceName, ".pdf")) return;
    printer.dmDeviceName.clear();
    zveUsePrinter(run.control, printer);
}

// Where nobody knows whether the groups are meant to come in parts, the person hears that they do.
void ShowPrinted(PZVT_RUNWINDOW& run) {
    pzvtShowReady(run);
    if (!run.control || !zveSplitsGroups(run.control)) return;
    const std::string unsorted = pzvUnsortedGroupColumns(run.app, run.control);
    if (!unsorted.empty())
        kxsysMessageById(run.app, zvResources(), texts::kGroupNotSorted, KXMSG_PLAIN, {&unsorted, 1});
}

void Print(PZVT_RUNWINDOW& run, unsigned) {
    PZVT_PRINTREQUEST request;
    request.printer = zvePrinterOf(run.control);
    request.showsPages = pzvtIsPrintPreview(run);
    if (!pzvtPrintDialog(run.window, request) || !run.window) return;
    const std::string file =
        request.toFile ? pzvtPrintToFileName(run.window, zveProposedFile(run.control)) : std::string();
    if (!run.window || (request.toFile && file.empty()) || !zveAskForReports(run.control)) return;
    const control::PrintOrder order = OrderOf(run, request, file);
    ForgetFile(run);
    run.told.clear();
    scope::raisedDuring(run.printing, [&] { zvePrint(run.control, order); });
    if (!run.window) return;
    if (run.told.empty())
        ShowPrinted(run);
    else
        MessageBox(run.window, run.told, run.title, MB_ICONEXCLAMATION);
}

// What is typed comes first, and nothing follows while a cell refuses it.
template <void (*Function)(PZVT_RUNWINDOW&, unsigned)>
void AfterEntry(PZVT_RUNWINDOW& run, unsigned command) {
    if (pzvtAcceptEdit(run)) Function(run, command);
}

template <void (*Function)(PZVT_RUNWINDOW&, unsigned)>
void WithWholeGroups(PZVT_RUNWINDOW& run, unsigned command) {
    if (pzvtAcceptEdit(run) && JoinGroups(run)) Function(run, command);
}

template <void (*Function)(PZVT_RUNWINDOW&)>
void Call(PZVT_RUNWINDOW& run, unsigned) {
    Function(run);
}

// People see the rows that go out, and not what they are asking for in query mode.
template <void (*Function)(PZVT_RUNWINDOW&, unsigned)>
void ShowingRows(PZVT_RUNWINDOW& run, unsigned command) {
    if (zveLeaveQueryMode(run.control) && run.control) Function(run, command);
}

void AskCrosstab(PZVT_RUNWINDOW& run, unsigned) {
    if (pzvtConnect(run)) zveCrosstabDialog(run.control);
}

void TurnPages(PZVT_RUNWINDOW& run, unsigned command) {
    pzvTurnPages(run.control, command);
}

// ---- Only of rich text

void UndoText(PZVT_RUNWINDOW& run, unsigned) {
    zveSendMessage(run.control, RTCM_UNDO, 0, 0);
}

void ReplaceText(PZVT_RUNWINDOW& run, unsigned) {
    zveSendMessage(run.control, RTCM_REPLACE, 0, 0);
}

bool HasHeaderAndFooter(Run run) {
    return WritesRichText(run) && zveSendMessage(run.control, ZVEM_SHOWS_HEADER_FOOTER, 0, 0) > 0;
}

bool MayHaveHeaderAndFooter(Run run) {
    constexpr WPARAM kHeaderAndFooter = 3076;
    return WritesRichText(run) &&
           zveSendMessage(run.control, ZVEM_HAS_HEADER_FOOTER, kHeaderAndFooter, 0) > 0;
}

void ToggleHeaderAndFooter(PZVT_RUNWINDOW& run, unsigned) {
    zveSendMessage(run.control, ZVEM_SHOW_HEADER_FOOTER, !HasHeaderAndFooter(run), 0);
}

void InsertFile(PZVT_RUNWINDOW& run, unsigned) {
    const auto path = pzvChooseInsertFile(run.window);
    if (!path || !run.control) return;
    const auto text = reinterpret_cast<LPARAM>(path->c_str());
    if (!zveSendMessage(run.control, RTCM_INSERTFILE, pzvFormOfText(*path), text))
        pzvtErrorBox(run, texts::kCannotReadText, {*path});
}

void Append(PZVT_RUNWINDOW& run, unsigned) {
    constexpr long kEnd = 0;
    if (CanAppend(run)) InsertBefore(run, kEnd);
}

// ---- Buttons of the object

struct ButtonCommand {
    int action;
    unsigned command;
};
constexpr ButtonCommand kButtonCommands[] = {
    {1, IDM_RETRIEVE},
    {2, IDM_RETRIEVE},
    {3, IDM_CANCEL_RETRIEVE},
    {8, IDM_RUN_SORT},
    {9, IDM_RUN_FILTER},
    {10, IDM_DELETE_ROW},
    {11, IDM_RUN_APPEND_ROW},
    {12, IDM_ROW},
    {13, IDM_UPDATE},
    {14, IDM_SAVE_ROWS_AS},
    {15, IDM_PRINT_DEFINITION},
    {16, IDM_PRINT_PREVIEW},
    {17, IDM_PRINT_PREVIEW_RULERS},
};

// What the control would do by itself leaves no way back, and knows nothing of limits.
void ButtonClicked(PZVT_RUNWINDOW& run) {
    const std::string clicked = zveGetClickedObject(run.control);
    const int action =
        std::atoi(pzvtDescribe(run, clicked.substr(0, clicked.find('\t')) + ".action").c_str());
    const auto found = std::ranges::find(kButtonCommands, action, &ButtonCommand::action);
    if (found == std::end(kButtonCommands)) return;
    zveSetActionCode(run.control, 1);
    PostMessage(run.window, WM_COMMAND, found->command, 0);
}

constexpr bool kActive = true;
constexpr PZVT_COMMAND kCommands[] = {
    {IDM_UNDO, UndoText, RichTextCan<RTCM_CANUNDO>, kActive},
    {IDM_CUT, EditText, CanEditText<RTCM_CANCOPY>, kActive},
    {IDM_COPY, Copy, CanCopy, kActive},
    {IDM_PASTE, EditText, CanEditText<RTCM_CANPASTE>, kActive},
    {IDM_DELETE, EditText, CanEditText<RTCM_CANCOPY>, kActive},
    {IDM_SELECT_ALL, EditText, HasText, kActive},
    {IDM_SELECT_COLUMNS, EditText, WritesRichText, kActive},  // a line, in a text
    {IDM_SELECT_TEXT, EditText, WritesRichText, kActive},     // a word
    {IDM_SELECT_LEFT, EditText, WritesRichText, kActive},
    {IDM_SELECT_RIGHT, EditText, WritesRichText, kActive},
    {IDM_SELECT_ABOVE, EditText, WritesRichText, kActive},
    {IDM_SELECT_BELOW, EditText, WritesRichText, kActive},
    {IDM_FIND, Find, CanFind, kActive},
    {IDM_FIND_NEXT, Find, CanFind, kActive},
    {IDM_FIND_PREVIOUS, Find, CanFind, kActive},
    {IDM_REPLACE, ReplaceText, WritesRichText, kActive},
    {IDM_FILE, InsertFile, WritesRichText, kActive},
    {IDM_PRINT_DEFINITION, ShowingRows<WithWholeGroups<Print>>, IsIdle, kActive},
    {IDM_ZOOM_20012, AfterEntry<Zoom>, CanZoom, kActive},
    {IDM_FIRST_PAGE, TurnPages, CanTurnPages, kActive},
    {IDM_NEXT_PAGE, TurnPages, CanTurnPages, kActive},
    {IDM_PRIOR_PAGE, TurnPages, CanTurnPages, kActive},
    {IDM_LAST_PAGE, TurnPages, CanTurnPages, kActive},
    {IDM_ROW, Insert, CanInsert, kActive},
    {IDM_DELETE_ROW, DeleteCurrent, CanDelete, kActive},
    {IDM_DELETE_ALL_ROWS, DeleteAll, CanDeleteAll, kActive},
    {IDM_RUN_APPEND_ROW, Append, CanAppend, kActive},
    {IDM_RETRIEVE, Retrieve, CanRetrieve},
    {IDM_CANCEL_RETRIEVE, Retrieve, CanRetrieve},  // Cancel, in its place meanwhile
    {IDM_UPDATE, Update, CanUpdate},
    {IDM_IMPORT, AfterEntry<Import>, CanImport},
    {IDM_RUN_FILTER, Order, CanOrder},
    {IDM_RUN_SORT, Order, CanOrder},
    {IDM_DESCRIBED, AfterEntry<DescribeRows>},
    {IDM_PRINT_PREVIEW, TogglePages, CanTogglePages, !kActive, pzvtIsPrintPreview},
    {IDM_PRINT_PREVIEW_RULERS, ToggleRulers, CanZoomPages, !kActive, HasRulers},
    {IDM_PRINT_PREVIEW_ZOOM, ZoomPages, CanZoomPages},
    {IDM_SAVE_ROWS_AS, ShowingRows<WithWholeGroups<Call<pzvtSaveRowsAs>>>, IsIdle},
    {IDM_CROSSTAB_20009, AskCrosstab, IsCrosstab},
    {IDM_HEADER_FOOTER, ToggleHeaderAndFooter, MayHaveHeaderAndFooter, !kActive, HasHeaderAndFooter},
    {IDM_SEND, ShowingRows<WithWholeGroups<Call<pzvtSendReport>>>, CanSend},
};

}  // namespace

std::span<const PZVT_COMMAND> pzvtCommands() {
    return kCommands;
}

const PZVT_COMMAND* pzvtFindCommand(unsigned id) {
    const auto found = std::ranges::find(kCommands, id, &PZVT_COMMAND::id);
    return found == std::end(kCommands) ? nullptr : &*found;
}

bool pzvtIsEnabled(const PZVT_RUNWINDOW& run, const PZVT_COMMAND& command) {
    return run.control && (!command.enabled || command.enabled(run));
}

bool pzvtInsertNextRow(PZVT_RUNWINDOW& run) {
    return pzvtIsTypedInto(run) && CanAppend(run) && InsertBefore(run, CurrentRow(run) + 1);
}

std::optional<LRESULT> pzvtNotified(PZVT_RUNWINDOW& run, const PZV_COMMANDRECORD& report) {
    switch (report.notification) {
        case ZVEN_RETRIEVE_START:
            pzvtRetrievalStarted(run);
            return 0;
        case ZVEN_RETRIEVE_ROW:
            pzvtRowRetrieved(run);
            return 0;
        case ZVEN_ITEM_CHANGING:
            BeginChange(run);
            return 0;
        case ZVEN_ITEM_CHANGED:
            EndChange(run);
            pzvtRowsDiffer(run);
            TellIfNeverSaved(run);
            return 0;
        case ZVEN_BUTTON_CLICKED:
            ButtonClicked(run);
            return 0;
        case ZVEN_OWN_DIALOG:
        case ZVEN_EDIT_TYPED:
        case ZVEN_FOCUS_LOST:
            if (run.typed.isLeft(report.notification)) zveSendMessage(run.control, ZVEM_ACCEPT_EDIT, 0, 0);
            return 0;
        case ZVEN_TYPED_NOWHERE:
            TellIfNeverSaved(run);
            return 0;
        case ZVEN_NEEDS_TRANSACTION:
            zveSetTransObject(report.control, run.app->transaction);
            return 0;
        case ZVEN_MESSAGE_READY:
            run.told = zveLastMessage(report.control);
            if (run.told.empty())
                pzvtShowReady(run);
            else
                kxsysMessageById(run.app, zvResources(), texts::kPlainText, KXMSG_PLAIN, {&run.told, 1});
            return 0;
        case ZVEN_RETRIEVE_END:  // also of rows that waited
            if (!run.retrieving) pzvtShowReady(run);
            [[fallthrough]];
        case ZVEN_SCROLLED:
        case ZVEN_PAGE_CHANGED:
        case ZVEN_ROW_CHANGED:
            pzvtShowStatus(run);
            return 0;
        default:
            return std::nullopt;
    }
}
