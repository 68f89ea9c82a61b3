// Notifications, the current cell, and what changes with the rows.
#include "control/window/control_window.h"

#include <algorithm>

#include "control/dialogs/progress.h"
#include "control/layout/measuring.h"
#include "control/window/long_rows.h"
#include "win32/text_size.h"

namespace control {

ControlWindow::ControlWindow(HWND made, HINSTANCE module, Report::Object object)
    : window(made),
      report(std::move(object)),
      printing(*this, module, *report.object),
      crosstab_(Crosstab::of(*report.object)),
      pictures_(module),
      module_(module) {
    nameColumns();
    if (crosstab_ && !crosstab_->hasFixedColumns() && !crosstab_->design->object.savedRows.empty()) {
        const auto waits = [] { return true; };
        crosstab_->addSavedRows(std::exchange(crosstab_->design->object.savedRows, {}), waits);
        crosstab_->make(report, waits, lastMessage);
    }
    report.rows->listen(this);
    if (report.rows->count()) current_ = report.rows->id(1);
}

// After another object has come, which may be a crosstab.
void ControlWindow::nameColumns() {
    report.crosstabColumns = crosstab_ ? crosstab_->shownColumns(*report.object) : std::vector<ShownColumn>();
}

ControlWindow::~ControlWindow() {
    report.rows->leave(this);
}

void ControlWindow::gone() {
    editing.gone();
    retrieval.stop("The window that retrieved the rows was closed.");  // others may share them
    window = nullptr;
}

MayGoOn ControlWindow::whileOpen() const {
    return [this, lookout = Lookout()]() mutable { return lookout.lookIfDue(), window != nullptr; };
}

MayGoOn ControlWindow::whileRetrieving() {
    return [this, lookout = Lookout()]() mutable { return lookout.lookIfDue(), mayBringMore(); };
}

std::string ControlWindow::title() const {
    const std::string said = zveGetObjectSettings(report.object.get()).print.documentName;
    return said.empty() ? GetWindowText(window) : said;
}

std::string ControlWindow::fileName() const {
    const std::string name = GetWindowText(window);
    return name.empty() ? title() : name;
}

// ---- Notifications

ControlWindow::Answer ControlWindow::notify(ZVE_NOTIFICATION code) {
    const HWND parent = window && !listOf ? GetParent(window) : nullptr;
    if (!parent) return {};
    const auto self = shared_from_this();
    Notification current{code, 0, notification_};
    notification_ = &current;
    const WPARAM word = MAKEWPARAM(static_cast<unsigned>(GetDlgCtrlID(window)), code);
    const LRESULT reply = SendMessage(parent, WM_COMMAND, word, reinterpret_cast<LPARAM>(window));
    notification_ = current.outer;
    return {reply, current.action};
}

void ControlWindow::setActionCode(int code) {
    if (notification_) notification_->action = code;
}

void ControlWindow::connect(KX_TRANSACTION* other) {
    const KX_TRANSACTION* before = std::exchange(transaction, other);
    editing.lists.connect(before, other);
    if (transaction && !report.missingReports.objection().empty())
        reportsWithin.need(NestedRetrieval::Since::AllRows);
    // Rows that came with the object come without a retrieval, which would bring the lists.
    if (transaction && report.rows->count() && !isBusy()) fetchLists(report);
}

std::string ControlWindow::fetchLists(const Report& known) {
    const auto lasting = work.begin();
    Progress progress(window, "Retrieve", "Retrieving the lists of the columns...");
    return ShareDropDowns(known, report, transaction, [&] { return progress.goesOn(); });
}

void ControlWindow::followLists(const ListSources& before) {
    const ListSources now = ListSourcesOf(*report.object);
    for (auto& [source, codes] : report.plan.reportCodes) {
        if (before.contains(source) && now.contains(source)) continue;
        editing.lists.forget(source);
        codes = {};  // in their place, where cells look for them
    }
    if (std::ranges::includes(before, now)) return;
    if (transaction && report.rows->count() && !isBusy()) fetchLists(report);
    if (!window) return;
    report.placement.rowsReordered();  // longer texts may make them higher
    editing.cellChanged(currentRow(), currentColumn());
    updateScrollBars();
    repaint();
}

void ControlWindow::tell(std::string text) {
    lastMessage = std::move(text);
    notify(ZVEN_MESSAGE_READY);
}

// ---- The current cell

long ControlWindow::currentRow() const {
    return current_ ? report.rows->rowOf(*current_) : 0;
}

bool ControlWindow::setCurrentCell(long row, int column, const std::string& beside) {
    if (row < 1 || row > report.rows->count() || column < 1 || column > report.rows->columnCount())
        return false;
    if (query.isOpen() && !query.finish()) return false;  // it hides the cell
    const zve::RowId target = report.rows->id(row);
    const bool moves = current_ != target;
    const bool changes = moves || column != currentColumn() || editing.isBeside() != !beside.empty();
    if (changes && !editing.leave(Cell{row, column})) return false;
    if (moves && !acceptRichText()) return false;
    if (moves && currentRow() && notify(ZVEN_ROW_CHANGING).action == 1) return false;
    row = window ? report.rows->rowOf(target) : 0;  // whoever was asked may have moved it
    if (!row) return false;
    makeCurrent({row, column});
    if (moves) editing.rowEntered();
    editing.stayBeside(beside);
    showRow(row);
    if (changes) editing.refresh();
    if (changes && editing.hasFocus()) editing.reveal();
    if (moves) showRichText();
    if (moves) notify(ZVEN_ROW_CHANGED);
    return window != nullptr;
}

void ControlWindow::makeCurrent(Cell cell) {
    current_ = cell.row ? std::optional(report.rows->id(cell.row)) : std::nullopt;
    currentColumn_ = cell.column;
}

bool ControlWindow::goToRow(long row) {
    if (report.isComposite()) return scrolledDown(row > 1 ? SB_BOTTOM : SB_TOP), window != nullptr;
    if (row > report.rows->count()) fetchWaiting(true);
    const bool isEnd = row > report.rows->count();
    if (!editing.goAlong(std::min(row, report.rows->count()))) return false;
    editing.arrive();  // also where the person is already: he may not look
    // The last row may go on over many pages.
    if (isEnd && (isPreview() || HasLongRows(report))) scrolledDown(SB_BOTTOM);
    return true;
}

// ---- What the rows tell

void ControlWindow::cellChanged(long row, int column) {
    reportsWithin.need(NestedRetrieval::Since::NewGroups);
    editing.cellChanged(row, column);
    if (row == currentRow()) showRichText();
    repaint();
}

// The current row may be filtered out, moved to another control, or gone with all others. A retrieval chooses
// when it ends.
void ControlWindow::needCurrentRow(long near) {
    if (currentRow()) return;
    const long count = report.rows->count();
    current_ = count && !retrieval.isRunning() ? std::optional(report.rows->id(std::min(near, count)))
                                               : std::nullopt;
    if (current_) editing.rowEntered();
    if (editing.hasFocus()) editing.needCell();  // the person was here before the rows
    editing.rowMoved();
    editing.refresh();
}

void ControlWindow::rowsAdded() {
    reportsWithin.need(NestedRetrieval::Since::AllRows);
    // A control that shared them may have gone while it fetched them, and left the rest.
    if (!isBusy() && window && retrieved().missing.waiting)
        SetTimer(window, kWaitingTimer, 0, [](HWND timed, UINT, std::uintptr_t timer, DWORD) {
            KillTimer(timed, timer);
            if (const auto control = ControlWindow::of(timed)) control->fetchForSight();
        });
    if (!retrieval.isRunning()) {
        needCurrentRow(1);
        updateScrollBars();
    }
    // Of many pages those that show change no more.
    if (!retrieval.isRunning() || !isPreview() || !preview_.isFull()) repaint();
}

void ControlWindow::rowsReordered() {
    if (!currentColumn_ && !work.keepsPlaces()) current_.reset();  // nobody has been there yet
    rowsRenewed();
    if (!work.keepsPlaces()) editing.rowMoved();
}

void ControlWindow::rowsRenewed() {
    reportsWithin.rowsReordered();
    if (work.keepsPlaces()) return;                // they aren't yet where they belong
    if (!report.rows->count()) selected_.clear();  // other rows may get their ids
    rowBeforePages_ = 0;
    needCurrentRow(1);
    editing.cellChanged(currentRow(), currentColumn());  // the database may have filled it in
    if (!retrieval.isRunning() || !report.rows->count()) showRichText();
    updateScrollBars();
    repaint();
}

void ControlWindow::rowInserted(long row) {
    editing.rowBelowChanged(row);
    reportsWithin.need(NestedRetrieval::Since::NewGroups);
    needCurrentRow(row);
    updateScrollBars();
    repaint();
}

void ControlWindow::rowRemoved(long row) {
    editing.rowBelowChanged(row);
    const bool wasSelected = current_ && !currentRow() && selected_.contains(*current_);
    needCurrentRow(wasSelected ? selectedNear(row) : row);
    showRichText();
    updateScrollBars();
    repaint();
}

void ControlWindow::planAnew() {
    report.planAnew();
    renewRichText();
    editing.objectChanged();
    viewChanged();
}

void ControlWindow::setFont(HFONT font) {
    const Measuring dc;
    const HFONT before = SelectObject(dc, font);
    TEXTMETRIC metrics;
    GetTextMetrics(dc, &metrics);
    const std::string face = GetTextFace(dc);
    SelectObject(dc, before);
    constexpr int kPointsInInch = 72;
    const int dpi = ScreenResolution().cy;
    const int points = ((metrics.tmHeight - metrics.tmInternalLeading) * kPointsInInch + dpi / 2) / dpi;
    for (zve::Element& control : report.object->object.elements) {
        if (!control.has("font.face")) continue;
        control.set("font.face", face);
        control.set("font.height", std::to_string(-points));
    }
    planAnew();
}

void ControlWindow::followTextSize() {
    const int size = BesideTexts(kUnzoomed);
    if (std::exchange(textSize, size) != size) viewChanged();
}

void ControlWindow::viewChanged() {
    // Pages have no place for an entry that is still to be mended, nor while a message says so.
    if (isPreview() && !showedPages_) {
        zveModify(report.object.get(), "zevoform.print.preview=no");
        if (editing.accept() && query.finish()) zveModify(report.object.get(), "zevoform.print.preview=yes");
    }
    if (!window) return;
    report.dropObjects(&looks::AttributeSet::dropScreenObjects);
    pictures_.forget();
    const bool showedPages = std::exchange(showedPages_, isPreview());
    if (showedPages && !isPreview())
        comeBackFromPages();
    else
        editing.viewChanged();
    // Whoever comes back to the pages finds them as he left them, unless he went on to another row.
    const bool opensPages = window && isPreview() && !showedPages;
    if (opensPages && std::exchange(rowBeforePages_, currentRow()) != currentRow()) showRow(currentRow());
    if (!window) return;
    showRichText();
    fetchForSight();
    if (!window) return;
    updateScrollBars();
    repaint();
}

// The person goes on typing, and sees what he left there, unless he went on to another row.
void ControlWindow::comeBackFromPages() {
    const ScrolledRows::Place left = scrolled_.place();
    showRow(currentRow());
    editing.viewChanged();
    if (!window || currentRow() != rowBeforePages_) return;
    const Place shown = place();
    scrolled_.goTo(left);
    scrollFrom(shown, 0);
}

void ControlWindow::share(std::shared_ptr<zve::Rows> rows) {
    report.rows->leave(this);
    report.share(std::move(rows));
    report.rows->listen(this);
    current_.reset();
    selected_.clear();
    if (report.rows->count()) current_ = report.rows->id(1);
    rowsReordered();
}

bool ControlWindow::shareWith(ControlWindow& other) {
    if (!report.canShow(*other.report.rows)) return false;
    // Expressions show what the rows were retrieved for.
    if (!other.report.placement.arguments.empty())
        report.placement.arguments = other.report.placement.arguments;
    fetchLists(other.report);
    if (!window) return false;
    share(other.report.rows);
    reportsWithin.followRows();
    reuseWritten(other);
    fetchForSight();
    return true;
}

void ControlWindow::changeCrosstab(std::string_view assignments) {
    if (crosstab_) zveModify(crosstab_->design.get(), assignments);
}

void ControlWindow::resizeColumn(std::size_t place, int width) {
    const GridColumn column = GridColumns(*report.object).at(place);
    if (crosstab_) crosstab_->resizeColumn(column, width);
    ResizeGridColumn(*report.object, column, width);
    markModified();
}

void ControlWindow::moveColumn(std::size_t from, std::size_t to) {
    if (crosstab_) crosstab_->moveColumn(from, to);
    MoveGridColumn(*report.object, from, to);
    markModified();
}

bool ControlWindow::resizeRows(int pixels) {
    const int units =
        looks::PixelsToUnitsY(zveGetObjectSettings(report.object.get()).units, ScreenResolution().cy, pixels);
    if (!ResizeGridRows(*report.object, units)) return false;
    if (crosstab_) ResizeGridRows(*crosstab_->design, units);
    markModified();
    return true;
}

// ---- What only the control can tell of its object

const zve::RowSource& ControlWindow::allRows() const {
    if (const auto self = of(window)) self->fetchWaiting(true);
    return rows();
}

std::optional<std::string> ControlWindow::describe(std::string_view path) const {
    if (path == "firstrowonpage") return std::to_string(firstVisibleRow());
    if (path == "lastrowonpage")
        if (const auto self = of(window)) return std::to_string(self->lastVisibleRow());
    if (auto place = aside.describe(path)) return place;
    if (path == "selected") return !selected_.count() ? std::string() : std::to_string(selected_.count());
    if (path == "data" || path == "syntax.data")
        if (const auto self = of(window); self && !self->fetchRows()) return "!";
    if (path == "syntax.data")
        if (const auto self = of(window)) return self->savedRows(Which::Shown);
    if (path == "data" || path == "selected.data")
        if (const auto self = of(window)) return self->rowsAsText(path == "selected.data");
    return std::nullopt;
}

}  // namespace control
