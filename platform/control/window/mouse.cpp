// What lies under the pointer, and what a press there does.
#include <algorithm>
#include <limits>

#include "control/layout/measuring.h"
#include "control/window/control_window.h"

namespace control {

namespace {

int DistanceTo(const RECT& rect, POINT point) {
    return std::max<int>(
        {rect.left - point.x, point.x - rect.right + 1, rect.top - point.y, point.y - rect.bottom + 1, 0});
}

bool ShowsValue(const Item& item) {
    return item.column || item.kind == ZVE_CONTROLKIND::COMPUTE;
}

bool IsForItself(const Item& item) {
    return ShowsValue(item) || item.kind == ZVE_CONTROLKIND::BUTTON;
}

// Frames, and texts that say nothing, take no click from the values and buttons within them. Over the others
// an object may have them so that they are clicked.
bool IsSeenThrough(const Placed& placed) {
    const looks::Look& look = placed.look;
    switch (placed.item->kind) {
        case ZVE_CONTROLKIND::LINE:
            return true;
        case ZVE_CONTROLKIND::RECTANGLE:
        case ZVE_CONTROLKIND::ELLIPSE:
        case ZVE_CONTROLKIND::ROUNDRECTANGLE:
            return look.brush->brush.hatched && look.brush->brush.hatch == looks::kTransparentBrush;
        case ZVE_CONTROLKIND::GROUPBOX:
            return !looks::IsOpaque(*look.background);
        case ZVE_CONTROLKIND::TEXT:
            return look.text.empty() && !looks::IsOpaque(*look.background);
        default:
            return false;
    }
}

// As a strip does that colours every other row: it is the white between them. A value that shows in the place
// of a hidden column does not.
bool CarriesCells(Plan& plan, const Item& item, long row) {
    if (item.column || item.kind == ZVE_CONTROLKIND::BUTTON) return false;
    const auto isOnIt = [&place = item.usual().place, row](Item& cell) {
        const RECT& own = cell.usual().place;
        return cell.column && own.left >= place.left && own.right <= place.right && own.top >= place.top &&
               own.bottom <= place.bottom && own.left < own.right && cell.in(row).visible;
    };
    std::vector<Item>& items = plan.detail.items;
    const auto found = std::ranges::find(items, &item, [](const Item& each) { return &each; });
    return std::any_of(found, items.end(), isOnIt);
}

}  // namespace

POINT ControlWindow::layoutAt(POINT point) const {
    // Of several that share a pixel of the window the last one shows.
    const auto shownAt = [&](int pixel) { return ((pixel + 1) * kUnzoomed - 1) / zoom(); };
    return {shownAt(point.x + aside.partAt(point.x).scroll), shownAt(point.y)};
}

std::vector<Placed> ControlWindow::placeAround(int y) {
    const ScrolledRows::Room room = scrolled_.room();
    const Measuring dc;
    std::vector<Placed> placed;
    const bool isBetween = y >= room.top && y < room.bottom;
    if (isBetween) placed = scrolled_.visible(dc);
    if (y < room.top || room.headers) {
        int top = scrolled_.headersTop();
        for (Band& header : report.plan.headers)
            top += report.placement.placeBand(dc, header, firstVisibleRow(), top, placed);
    }
    if (y >= room.bottom || (isBetween && room.footer))
        report.placement.placeBand(dc, report.plan.footer, firstVisibleRow(), scrolled_.footerTop(dc),
                                   placed);
    // What lies before everything is found first, and what lies behind last.
    report.placement.display = displaySize();
    report.placement.placeBand(dc, report.plan.foreground, firstVisibleRow(), 0, placed);
    std::vector<Placed> behind;
    report.placement.placeBand(dc, report.plan.background, firstVisibleRow(), 0, behind);
    placed.insert(placed.begin(), behind.begin(), behind.end());
    return placed;
}

// The cell that is meant beside its text: in a grid all between the lines, also where nobody can type,
// elsewhere what borders on it, and in a table all below and above it: the row may be higher than its field.
const Placed* ControlWindow::cellOn(std::span<const Placed> row, POINT at) {
    constexpr int kNear = 4;
    const std::vector<int>& lines = report.plan.detail.gridLines;
    const auto columnAt = [&](int x) { return std::ranges::upper_bound(lines, x); };
    const Placed* nearest = nullptr;
    int least = std::numeric_limits<int>::max();
    for (const Placed& one : row) {
        if (!one.item) break;                           // the next row
        if (one.rect.left == one.rect.right) continue;  // a closed column
        const int distance = DistanceTo(one.entry(), at);
        if (distance >= least || columnAt(one.rect.left) != columnAt(at.x)) continue;
        const bool isInLine = at.x >= one.rect.left && at.x < one.rect.right;
        const bool isInColumn = !lines.empty() || (isInLine && !IsInForm(report, *one.item));
        if (!isInColumn && distance >= kNear) continue;
        if (isInColumn ? !ShowsValue(*one.item) : !CanEnter(report, *one.item, one.row)) continue;
        if (CarriesCells(report.plan, *one.item, one.row)) continue;
        nearest = &one;
        least = distance;
    }
    return nearest;
}

std::optional<Placed> ControlWindow::findAt(POINT point) {
    if (isPreview()) return preview_.buttonAt(point, aside.pages());
    const POINT at = layoutAt(point);
    const std::vector<Placed> placed = placeAround(at.y);
    // What was drawn last lies on top. The ground of a band reaches from edge to edge, and what lies behind a
    // band without a colour can be seen.
    const Placed *ground = nullptr, *around = nullptr, *cell = nullptr;
    for (std::size_t i = placed.size(); i-- > 0;) {
        const Placed& one = placed[i];
        RECT rect = one.rect;
        if (!one.item && rect.left == rect.right) rect.left = at.x, rect.right = at.x + 1;
        if (!PtInRect(rect, at)) continue;
        if (one.item) {
            if (cell && one.item->kind != ZVE_CONTROLKIND::BUTTON) continue;
            if (!IsSeenThrough(one) && !CarriesCells(report.plan, *one.item, one.row))
                return around && !IsForItself(*one.item) ? *around : one;
            if (!around) around = &one;
            continue;
        }
        if (one.band == &report.plan.foreground || one.band == &report.plan.background) continue;
        if (!ground) {
            ground = &one;
            if (one.band == &report.plan.detail) cell = cellOn(std::span(placed).subspan(i + 1), at);
        }
        if (!(one.look.textColor & COLORNUMBER_TRANSPARENT)) break;
    }
    for (const Placed* meant : {cell, around, ground})
        if (meant) return *meant;
    return std::nullopt;
}

long ControlWindow::rowAt(POINT point) {
    const int y = layoutAt(point).y;
    const ScrolledRows::Room room = scrolled_.room();
    if (isPreview() || y < room.top || y >= room.bottom) return 0;
    const Measuring dc;
    for (const Placed& one : scrolled_.visible(dc))
        if (!one.item && one.band == &report.plan.detail && y >= one.rect.top && y < one.rect.bottom)
            return one.row <= report.rows->count() ? one.row : 0;
    return 0;
}

// What lies before or behind all rows covers none of them; only a button there is for itself.
ControlWindow::Clicked ControlWindow::clickedOn(const Placed& found, POINT point) {
    const Plan& plan = report.plan;
    const bool isLayer = found.band == &plan.background || found.band == &plan.foreground;
    const bool isButton = found.item && found.item->kind == ZVE_CONTROLKIND::BUTTON;
    const long row = isLayer && !isButton ? rowAt(point) : found.row;
    const bool isRow = row >= 1 && row <= report.rows->count();
    return {.name = found.item ? found.item->name : std::string(),
            .row = isRow ? row : 0,
            .column = found.item ? found.item->column : 0,
            .isInRow = found.band == &plan.detail || (isLayer && !isButton),
            .id = isRow ? report.rows->id(row) : 0,
            .place = onWindow(found.rect)};
}

namespace {

// The ground has no name.
std::optional<Placed> FindInRow(ControlWindow& control, const std::string& name, long row) {
    std::optional<Placed> found;
    control.lookAtRows([&](looks::Canvas&, std::vector<Placed>& placed) {
        for (const Placed& one : placed) {
            const bool isMeant = one.item ? one.item->name == name : name.empty();
            if (isMeant && one.row == row && one.band == &control.report.plan.detail) found = one;
        }
    });
    return found;
}

}  // namespace

std::optional<Placed> ControlWindow::findPressed(const Clicked& press, POINT point) {
    if (!press.row || !press.isInRow || isPreview()) return findAt(point);
    const long row = report.rows->rowOf(press.id);
    if (!row) return std::nullopt;
    auto found = FindInRow(*this, press.name, row);
    if (!found) found = FindInRow(*this, {}, row);  // it lies before or behind all rows
    return found ? found : findAt(point);
}

void ControlWindow::pressedField() {
    const long row = currentRow();
    const Item* cell = ItemOf(report, {row, currentColumn()});
    const auto found = cell ? FindInRow(*this, cell->name, row) : std::nullopt;
    clicked_ = found ? clickedOn(*found, {}) : Clicked();
}

void ControlWindow::pressed(POINT point, bool twice) {
    // The second press of a double click is for the same as the first, which may have scrolled it into sight.
    Clicked first = std::exchange(clicked_, {});
    const bool hadList = editing.closeList();
    if (aside.pressed(point, twice) || gridDragging.pressed(point) || controlDragging.pressed(point))
        return void(notify(ZVEN_FOCUS_WANTED));
    bool isCell = false, isButton = false;
    POINT corner{};
    if (auto found = twice ? findPressed(first, point) : findAt(point)) {
        clicked_ = clickedOn(*found, point);
        if (twice && clicked_.id == first.id && (clicked_.name == first.name || !found->item)) {
            first.row = clicked_.row;
            clicked_ = first;
        }
        corner = {clicked_.place.left, clicked_.place.top};
        const bool isRow = clicked_.row && clicked_.isInRow;
        const bool isInDetail = isRow && found->band == &report.plan.detail && found->item &&
                                !CarriesCells(report.plan, *found->item, found->row);
        isCell = isInDetail && CanEnter(report, *found->item, clicked_.row);
        isButton = found->item && found->item->kind == ZVE_CONTROLKIND::BUTTON;
        if (isRow && !listOf) selectByMouse(clicked_.row);
        // A page stays with its button under the pointer, and a composite has no cells.
        const bool staysThere = isPreview() || report.isComposite();
        if (isRow && staysThere) makeCurrent({clicked_.row, currentColumn()});
        const bool leavesCell = isInDetail && !isCell && !readOnly() && ShowsValue(*found->item) &&
                                FirstCell(report, clicked_.row);
        if (isRow && !staysThere) {
            if (!setCurrentCell(clicked_.row, isCell ? clicked_.column : currentColumn(),
                                leavesCell ? found->item->name : std::string()))
                return;
            clicked_.row = found->row = currentRow();  // whoever heard of it may have moved it
        }
        if (const auto owner = of(listOf)) return isRow ? owner->editing.picked() : void();
        // The first press may have scrolled a button under the pointer.
        if (!twice || clicked_.name == first.name) buttons.pressed(*found);
    }
    const bool isTaken = notify(twice ? ZVEN_DOUBLE_CLICK : ZVEN_CLICK).action == 1;
    if (!window || listOf) return;
    SetFocus(window);
    if (window && isCell && !isTaken) editing.pressed(point, corner, hadList, twice);
    // Whoever goes beside the cells wants to see what comes of the value. A button takes it when it is
    // released.
    if (window && !isCell && !isButton) editing.accept();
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
    gridDragging.moved(point);
    controlDragging.moved(point);
    aside.moved(point);
    buttons.moved(point);
    if (!listOf) return editing.moved(point);
    const auto found = findAt(point);
    if (found && found->band == &report.plan.detail && found->row >= 1 &&
        found->row <= report.rows->count() && found->row != currentRow()) {
        makeCurrent({found->row, currentColumn()});
        repaint();
    }
}

void ControlWindow::pressedRight(POINT point) {
    const auto found = findAt(point);
    clicked_ = {};
    if (found) clicked_ = clickedOn(*found, point);
    notify(ZVEN_RIGHT_BUTTON);
}

}  // namespace control
