#include "control/window/control_window.h"

namespace control {

namespace {

bool ShowsValue(const Item& item) {
    return item.column || item.kind == ZVE_CONTROLKIND::COMPUTE;
}

}  // namespace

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
    if (aside.pressed(point, twice) || gridDragging.pressed(point) || controlDragging.pressed(point))
        return void(notify(ZVEN_FOCUS_WANTED));
    bool isCell = false;
    POINT corner{};
    if (const auto found = findAt(point)) {
        const RECT place = onWindow(found->rect);
        corner = {place.left, place.top};
        clicked_ = clickedOn(*found, point);
        const bool isRow = clicked_.row && clicked_.isInRow;
        const bool isInDetail = isRow && found->band == &report.plan.detail && found->item;
        isCell = isInDetail && CanEnter(report, *found->item, clicked_.row);
        if (isRow && !listOf) selectByMouse(clicked_.row);
        // A page stays with its button under the pointer, and a composite has no cells.
        const bool staysThere = isPreview() || report.isComposite();
        if (isRow && staysThere) makeCurrent({clicked_.row, currentColumn()});
        const bool leavesCell = isInDetail && !isCell && !readOnly() && ShowsValue(*found->item) &&
                                FirstCell(report, clicked_.row);
        if (isRow && !staysThere &&
            !setCurrentCell(clicked_.row, isCell ? clicked_.column : currentColumn(),
                            leavesCell ? found->item->name : std::string()))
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
