// Notifications, the current cell and the rows.
#include "control/window/control_window.h"

#include <algorithm>

#include "control/data/move.h"
#include "control/data/order.h"
#include "control/dialogs/progress.h"
#include "control/edit/raised.h"
#include "control/layout/measuring.h"
#include "engine/format/calendar.h"
#include "engine/format/display_format.h"
#include "engine/property/letter_case.h"

namespace control {

ControlWindow::ControlWindow(HWND made, HINSTANCE module, Report::Object object)
    : window(made),
      report(std::move(object)),
      came_(OrderOf(*report.object)),
      crosstab_(Crosstab::of(*report.object)),
      pictures_(module),
      module_(module) {
    if (crosstab_ && !crosstab_->hasFixedColumns() && !crosstab_->design->object.savedRows.empty()) {
        const auto waits = [] { return true; };
        crosstab_->takeSavedRows(std::exchange(crosstab_->design->object.savedRows, {}), waits);
        crosstab_->make(report, waits, lastMessage);
    }
    report.rows->listen(this);
    if (report.rows->count()) current_ = report.rows->id(1);
}

ControlWindow::~ControlWindow() {
    report.rows->leave(this);
}

void ControlWindow::gone() {
    editing.gone();
    stopped_ = true;
    waiting_.reset();
    window = nullptr;
}

// ---- Notifications

ControlWindow::Answer ControlWindow::notify(ZVE_NOTIFICATION code) {
    const HWND parent = window && !listOf ? GetParent(window) : nullptr;
    if (!parent) return {};
    const auto self = shared_from_this();
    Notification current{0, notification_};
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
    // Rows that came with the object come without a retrieval, which would bring the lists.
    if (transaction && report.rows->count() && !isBusy()) fetchLists(report);
}

void ControlWindow::fetchLists(const Report& known) {
    const Raised busy(busy_);
    Progress progress(window, "Retrieve", "Retrieving the lists of the columns...");
    ShareDropDowns(known, report, transaction, [&] { return progress.goesOn(); });
}

void ControlWindow::tell(std::string text) {
    lastMessage = std::move(text);
    notify(ZVEN_MESSAGE_READY);
}

// ---- The current cell

long ControlWindow::currentRow() const {
    return current_ ? report.rows->rowOf(*current_) : 0;
}

bool ControlWindow::setCurrentCell(long row, int column) {
    if (row < 1 || row > report.rows->count() || column < 1 || column > report.rows->columnCount())
        return false;
    const zve::RowId target = report.rows->id(row);
    const bool moves = current_ != target;
    const bool changes = moves || column != currentColumn_;
    if (changes && !editing.leave()) return false;
    if (moves && !takeRichText()) return false;
    if (moves && currentRow() && notify(ZVEN_ROW_CHANGING).action == 1) return false;
    row = window ? report.rows->rowOf(target) : 0;  // whoever was asked may have moved it
    if (!row) return false;
    makeCurrent({row, column});
    showRow(row);
    if (changes) editing.refresh();
    if (changes && editing.hasFocus()) editing.reveal();
    if (moves) showRichText();
    if (moves) notify(ZVEN_ROW_CHANGED);
    return window != nullptr;
}

void ControlWindow::makeCurrent(Cell cell) {
    current_ = report.rows->id(cell.row);
    currentColumn_ = cell.column;
}

bool ControlWindow::goToRow(long row) {
    if (row > report.rows->count()) fetchWaiting(true);
    const bool isEnd = row > report.rows->count();
    if (!setCurrentCell(std::min(row, report.rows->count()), currentColumn_)) return false;
    if (isEnd && isPreview()) scrolledDown(SB_BOTTOM);  // the last row may go on over many pages
    return true;
}

void ControlWindow::selectRows(long first, long last, bool select) {
    for (long row = std::max(first, 1L); row <= std::min(last, report.rows->count()); ++row)
        selected_.set(report.rows->id(row), select);
    repaint();
}

// Ctrl adds a row or takes it away, Shift adds all from the current one to it; a plain click leaves none.
void ControlWindow::selectByMouse(long row) {
    if (!report.object->object.first(zve::Section::OBJECT)->flag("selected.mouse")) return;
    if (GetKeyState(VK_SHIFT) < 0) {
        const long from = currentRow() ? currentRow() : row;
        selectRows(std::min(from, row), std::max(from, row), true);
    } else if (GetKeyState(VK_CONTROL) < 0) {
        selectRows(row, row, !selected_.contains(report.rows->id(row)));
    } else if (selected_.count()) {
        selected_.clear();
        repaint();
    }
}

// ---- Rows. While a retrieval runs they keep their order.

namespace {

// "today" stands for the day, or the moment, at which the row is made.
zve::Value InitialValue(std::string_view text, zve::Type type) {
    const bool isToday = zve::sameName(text, "today");
    if (isToday && type == zve::Type::Date) return zve::currentDateTime().date;
    if (isToday && type == zve::Type::Time) return zve::currentDateTime().time;
    if (isToday && type == zve::Type::DateTime) return zve::currentDateTime();
    return zve::storedValue(text, type);
}

}  // namespace

long ControlWindow::insertRow(long before) {
    if (readOnly() || ordering_) return 0;
    const long row = report.rows->insert(before);
    const zve::Object& object = report.object->object;
    // Shared rows may have more columns than the object.
    const int columns = std::min(report.rows->columnCount(), static_cast<int>(object.tableColumnCount()));
    for (int column = 1; column <= columns; ++column)
        if (const std::string_view initial = object.tableColumn(column)->value("initial"); !initial.empty())
            report.rows->initialise(row, column, InitialValue(initial, report.rows->column(column).type()));
    editing.refresh();
    return row;
}

long ControlWindow::deleteRow(long row) {
    if (readOnly() || ordering_ || row < 1 || row > report.rows->count()) return -1;
    const bool wasCurrent = row == currentRow();
    report.rows->remove(row, row);
    if (wasCurrent) notify(ZVEN_ROW_CHANGED);
    return 1;
}

long ControlWindow::deleteAll() {
    if (readOnly() || retrieving_ || ordering_) return -1;
    endRetrieve();
    report.rows->removeAll();
    cutShort_.clear();
    current_.reset();
    editing.refresh();
    return 0;
}

long ControlWindow::restoreRows(long before, long count) {
    return readOnly() || ordering_ ? 0 : report.rows->restore(before, count);
}

bool ControlWindow::moveRows(long first, long last, ControlWindow& target, long before, bool removes) {
    bool areMoved = false;
    {
        const Raised busy(busy_), targetBusy(target.busy_), ordering(ordering_);
        Progress progress(window, removes ? "Move Rows" : "Copy Rows", "Copying the rows...");
        areMoved = MoveRows(*report.rows, first, last, *target.report.rows, before, removes,
                            [&] { return progress.goesOn() && target.window; });
    }
    if (window) rowsReordered();
    return areMoved;
}

long ControlWindow::find(std::string_view condition, long first, long last) {
    fetchWaiting(true);
    if (isBusy()) return FindRow(report, condition, first, last, [] { return true; });
    const Raised busy(busy_);
    Progress progress(window, "Find", "Looking through the rows...");
    return FindRow(report, condition, first, last, [&] { return progress.goesOn(); });
}

long ControlWindow::order(std::string_view title, std::string_view text,
                          const std::function<bool(const MayGoOn& goesOn)>& work) {
    fetchWaiting(true);
    if (isBusy() || !window) return -1;
    bool isValid = false;
    {
        Progress progress(window, title, text);
        const Raised busy(busy_), ordering(ordering_);
        const Placement::InSlices slices(report.placement, [&] { progress.goesOn(); });
        isValid = work([&] { return progress.goesOn(); });
    }
    if (window) {
        rowsReordered();
        notify(ZVEN_SCROLLED);  // other rows are in sight
    }
    return isValid ? 0 : -1;
}

bool ControlWindow::sortBy(const std::vector<ZVE_SORTKEY>& keys, const MayGoOn& goesOn) {
    isSortInvalid_ = !SortRows(report, keys, goesOn);
    return !isSortInvalid_;
}

long ControlWindow::sort() {
    return order("Sort", "Sorting the rows...", [&](const MayGoOn& goesOn) {
        const ZVE_OBJECTHEADER header = zveGetObjectHeader(report.object.get());
        if (std::exchange(losesOrder, false) && header.sort.empty()) ArrangeAsArrived(*report.rows);
        return sortBy(header.sort, goesOn);
    });
}

long ControlWindow::filter() {
    return order("Filter", "Filtering the rows...", [&](const MayGoOn& goesOn) {
        const ZVE_OBJECTHEADER header = zveGetObjectHeader(report.object.get());
        if (!FilterRows(report, header.filter, goesOn)) return false;
        // Rows that come back stand behind the others.
        ArrangeAsArrived(*report.rows);
        needReports(NestedRetrieval::Since::AllRows);
        return sortBy(header.sort, goesOn);
    });
}

void ControlWindow::cellChanged(long row, int column) {
    needReports(NestedRetrieval::Since::NewGroups);
    editing.cellChanged(row, column);
    if (row == currentRow()) showRichText();
    repaint();
}

// The current row may be filtered out, moved to another control, or gone with all others. A retrieval chooses
// when it ends.
void ControlWindow::needCurrentRow(long near) {
    if (currentRow()) return;
    const long count = report.rows->count();
    current_ = count && !retrieving_ ? std::optional(report.rows->id(std::min(near, count))) : std::nullopt;
    editing.refresh();
}

void ControlWindow::rowsAdded() {
    needReports(NestedRetrieval::Since::NewGroups);
    if (!retrieving_) {
        needCurrentRow(1);
        updateScrollBars();
    }
    // Of many pages those that show change no more.
    if (!retrieving_ || !isPreview() || !preview_.isFull()) repaint();
}

void ControlWindow::rowsReordered() {
    if (ordering_) return;                         // they aren't yet where they belong
    if (!report.rows->count()) selected_.clear();  // other rows may get their ids
    needCurrentRow(1);
    editing.cellChanged(currentRow(), currentColumn());  // the database may have filled it in
    showRichText();
    updateScrollBars();
    repaint();
}

void ControlWindow::rowInserted(long row) {
    needReports(NestedRetrieval::Since::NewGroups);
    needCurrentRow(row);
    updateScrollBars();
    repaint();
}

void ControlWindow::rowRemoved(long row) {
    needCurrentRow(row);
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

void ControlWindow::viewChanged() {
    if (isPreview()) query.close();
    report.dropObjects(&looks::AttributeSet::dropScreenObjects);
    pictures_.forget();
    // Who comes back from the pages goes on typing.
    if (std::exchange(showedPages_, isPreview()) && !isPreview()) showRow(currentRow());
    editing.viewChanged();
    showRichText();
    if (isPreview()) fetchWaiting(true);
    updateScrollBars();
    repaint();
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
    const bool sharesSource = crosstab_ && other.crosstab_;
    if (sharesSource ? crosstab_->source->columnCount() != other.crosstab_->source->columnCount()
                     : !report.canShow(*other.report.rows))
        return false;
    endRetrieve();
    // Expressions show what the rows were retrieved for.
    if (!other.report.placement.arguments.empty())
        report.placement.arguments = other.report.placement.arguments;
    fetchLists(other.report);
    if (!window) return false;
    if (!sharesSource) {
        share(other.report.rows);
        takeWaiting(other);
        return true;
    }
    crosstab_->source = other.crosstab_->source;
    makeCrosstab();
    if (report.rows->count()) current_ = report.rows->id(1);
    rowsReordered();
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

// ---- Mouse and keys

// What lies before or behind all rows covers none of them; only a button there is for itself.
ControlWindow::Clicked ControlWindow::clickedOn(const Placed& found, POINT point) {
    const Plan& plan = report.plan;
    const bool isLayer = found.band == &plan.background || found.band == &plan.foreground;
    const bool isButton = found.item && found.item->kind == ZVE_CONTROLKIND::BUTTON;
    const long row = isLayer && !isButton ? rowAt(point) : found.row;
    return {found.item ? found.item->name : std::string(), row >= 1 && row <= report.rows->count() ? row : 0,
            found.item ? found.item->column : 0, found.band == &plan.detail || (isLayer && !isButton)};
}

void ControlWindow::pressed(POINT point, bool twice) {
    clicked_ = {};
    const bool hadList = editing.closeList();
    if (aside.pressed(point, twice) || gridMouse.pressed(point) || controlMouse.pressed(point))
        return void(notify(ZVEN_FOCUS_WANTED));
    bool isCell = false;
    POINT corner{};
    if (const auto found = findAt(point)) {
        const RECT place = onWindow(found->rect);
        corner = {place.left, place.top};
        clicked_ = clickedOn(*found, point);
        const bool isRow = clicked_.row && clicked_.isInRow;
        isCell = isRow && found->band == &report.plan.detail && found->item &&
                 CanEnter(report, *found->item, clicked_.row);
        if (isRow && !listOf) selectByMouse(clicked_.row);
        const bool staysThere = isPreview();  // with the button of the page under the pointer
        if (isRow && staysThere) makeCurrent({clicked_.row, currentColumn_});
        if (isRow && !staysThere && !setCurrentCell(clicked_.row, isCell ? clicked_.column : currentColumn_))
            return;
        if (const auto owner = of(listOf)) return isRow ? owner->editing.picked() : void();
        buttons.pressed(*found);
    }
    const bool isTaken = notify(twice ? ZVEN_DOUBLE_CLICK : ZVEN_CLICK).action == 1;
    if (!window || listOf) return;
    SetFocus(window);
    if (window && isCell && !isTaken) editing.pressed(point, corner, hadList, twice);
}

namespace {

// A control's own comes before that of its band, and this before the object's.
void ShowPointer(ControlWindow& control, POINT point) {
    if (!control.report.plan.hasPointers) return;
    const auto found = control.findAt(point);
    std::string name;
    if (found && found->item) name = found->item->in(found->row).pointer;
    if (found && name.empty()) name = found->band->pointerIn(found->row);
    if (name.empty())
        name = control.report.plan.ground.pointerIn(found ? found->row : control.firstVisibleRow());
    if (const HCURSOR cursor = kxvmPointerCalled(name)) SetCursor(cursor);
}

}  // namespace

// The list's row under the pointer is the one that a click takes.
void ControlWindow::moved(POINT point) {
    ShowPointer(*this, point);
    gridMouse.moved(point);
    controlMouse.moved(point);
    aside.moved(point);
    buttons.moved(point);
    if (!listOf) return editing.moved(point);
    const auto found = findAt(point);
    if (found && found->band == &report.plan.detail && found->row >= 1 &&
        found->row <= report.rows->count() && found->row != currentRow()) {
        makeCurrent({found->row, currentColumn_});
        repaint();
    }
}

void ControlWindow::pressedRight(POINT point) {
    const auto found = findAt(point);
    clicked_ = {};
    if (found && found->item) clicked_ = clickedOn(*found, point);
    notify(ZVEN_RIGHT_BUTTON);
}

std::string ControlWindow::statusText() const {
    if (retrieving_) return "Retrieving rows...";
    if (waiting_) return "More rows follow as you scroll";
    const long filtered = report.rows->count(zve::Buffer::Filtered);
    std::string text = isSortInvalid_ ? "Sort or GroupSort is invalid. The rows are not sorted by it." : "";
    if (filtered && !text.empty()) text += ' ';
    if (filtered == 1) return text + "1 row is filtered out";
    return filtered ? text + std::to_string(filtered) + " rows are filtered out" : text;
}

// ---- What only the control can tell of its object

std::optional<std::string> ControlWindow::describe(std::string_view path) const {
    if (path == "firstrowonpage") return std::to_string(firstVisibleRow());
    if (path == "lastrowonpage") return std::to_string(lastVisibleRow());
    if (auto place = aside.describe(path)) return place;
    if (path == "selected") return !selected_.count() ? std::string() : std::to_string(selected_.count());
    if (path == "syntax.data") return savedRows(Which::Shown);
    if (path == "data" || path == "selected.data") return rowsAsText(path == "selected.data");
    return std::nullopt;
}

}  // namespace control
