#include "control/edit/buttons.h"

#include <algorithm>

#include "control/window/control_window.h"

namespace control {
namespace {

enum Action {
    kCancel = 3,
    kSort = 8,
    kFilter,
    kDelete,
    kAppend,
    kInsert,
    kUpdate,
    kPrint = 15,
    kPreview,
    kRulers,
    kQuery,
    kQuerySort,
    kQueryClear,
};

struct Request {
    int action;
    UINT message;
    LPARAM lParam;
};
constexpr LPARAM kLastRow = 99'999'999;
constexpr Request kRequests[] = {
    {1, ZVEM_RETRIEVE, 0},     {2, ZVEM_RETRIEVE, 0},         {4, ZVEM_NEXT_PAGE, 0},
    {5, ZVEM_PRIOR_PAGE, 0},   {6, ZVEM_GO_TO_ROW, 1},        {7, ZVEM_GO_TO_ROW, kLastRow},
    {kSort, ZVEM_SET_SORT, 0}, {kFilter, ZVEM_SET_FILTER, 0}, {kDelete, ZVEM_DELETE_ROW, 0},
    {14, ZVEM_SAVE_ROWS, 0},   {kPrint, ZVEM_PRINT, 0},
};

void Toggle(HWND control, const std::string& property) {
    const bool isOn = zveDescribe(control, property) == "yes";
    zveModify(control, property + (isOn ? "=no" : "=yes"));
}

void Update(ControlWindow& control) {
    KX_TRANSACTION* transaction = control.transaction;
    const bool isDone = SendMessage(control.window, ZVEM_UPDATE, 0, 0) >= 0;
    if (!control.window || control.transaction != transaction || !transaction) return;
    if (!isDone)
        kxvmDbRollback(*transaction);
    else if (!kxvmDbCommit(*transaction) && control.transaction == transaction)
        control.tell(transaction->errorText);
}

void Insert(ControlWindow& control, long before) {
    const LRESULT row = SendMessage(control.window, ZVEM_INSERT_ROW, 0, before);
    if (row > 0) SendMessage(control.window, ZVEM_GO_TO_ROW, 0, row);
}

}  // namespace

bool Buttons::isHeld(const Placed& placed) const {
    return placed.item && placed.row == row_ && placed.item->kind == ZVE_CONTROLKIND::BUTTON &&
           placed.item->name == name_;
}

void Buttons::pressed(const Placed& found) {
    if (!found.item || found.item->kind != ZVE_CONTROLKIND::BUTTON || !found.look.enabled) return;
    name_ = found.item->name;
    row_ = found.row;
    isDown_ = true;
    control_.repaint();
}

// Where it was pressed: its row may have scrolled into sight by that.
std::optional<Placed> Buttons::heldAt(POINT point) const {
    const auto found = control_.findPressed(control_.clicked(), point);
    if (!found || !isHeld(*found)) return std::nullopt;
    return control_.isPreview() || PtInRect(control_.clicked().place, point) ? found : std::nullopt;
}

void Buttons::moved(POINT point) {
    if (name_.empty()) return;
    if (std::exchange(isDown_, heldAt(point).has_value()) != isDown_) control_.repaint();
}

// The owner hears of it first, and may do something else. In query mode the buttons are still those of the
// control that lies below.
void Buttons::released(POINT point) {
    if (name_.empty()) return;
    const auto self = control_.shared_from_this();
    const auto meant = heldAt(point);
    const int action = meant ? meant->look.action : 0;
    const bool isSilent = meant && zveGetButtonAttrs(meant->item->control()).suppressEventProcessing;
    name_.clear();
    isDown_ = false;
    control_.repaint();
    if (!meant) return;
    const auto below = ControlWindow::of(GetParent(control_.window));
    const bool isOverlay = below && below->query.overlay() == control_.window;
    ControlWindow& owner = isOverlay ? *below : control_;
    if (isOverlay) below->copyClick(control_);
    if (!isSilent && owner.notify(ZVEN_BUTTON_CLICKED).action == 1) return;
    if (owner.window) owner.buttons.run(action);
}

void Buttons::run(int action) const {
    if (!action) return;
    if (action == kQuery) return control_.query.toggle(Asked::Criteria);
    if (action == kQuerySort) return control_.query.toggle(Asked::Order);
    if (action == kQueryClear) return control_.query.clear();
    if (action == kCancel) return control_.endRetrieve();
    if (action == kDelete) control_.editing.drop();
    if (!control_.editing.accept() || !control_.window) return;
    const HWND window = control_.window;
    if (action == kUpdate) return Update(control_);
    if (action == kAppend) return Insert(control_, 0);
    if (action == kInsert) return Insert(control_, control_.currentRow());
    if (action == kPreview) return Toggle(window, "zevoform.print.preview");
    if (action == kRulers) return Toggle(window, "zevoform.print.preview.rulers");
    if (action == kPrint && !control_.reportsWithin.ask()) return;
    const auto request = std::ranges::find(kRequests, action, &Request::action);
    if (request == std::end(kRequests) || SendMessage(window, request->message, 0, request->lParam) < 0)
        return;
    if (action == kSort) SendMessage(window, ZVEM_SORT, 0, 0);
    if (action == kFilter) SendMessage(window, ZVEM_FILTER, 0, 0);
}

void Buttons::draw(looks::Canvas& canvas, const std::vector<Placed>& placed) const {
    if (!isDown_) return;
    for (const Placed& one : placed) {
        if (!isHeld(one)) continue;
        looks::BorderPlace place{.rect = canvas.toDevice(one.rect), .active = true};
        looks::DrawBorder(canvas, place, looks::kButtonEdge);
    }
}

}  // namespace control
