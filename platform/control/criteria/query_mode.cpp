#include "control/criteria/query_mode.h"

#include <algorithm>

#include "control/dialogs/criteria.h"
#include "control/window/control_window.h"

namespace control {

void Query::toggle(Asked asked) {
    const bool wasOpen = isOpen() && asked_ == asked;
    if (finish() && !wasOpen && control_.window) open(asked);
}

void Query::open(Asked asked) {
    columns_ = AskedColumns(control_.design());
    const bool hasCells = std::ranges::any_of(control_.report.plan.detail.items, &Item::column);
    if (columns_.empty() || !hasCells || control_.isPreview() || control_.isCrosstab()) return;
    asked_ = asked;
    RECT client;
    GetClientRect(control_.window, &client);
    overlay_ = CreateWindowEx(0, "kxzv90", "", WS_CHILD | WS_VSCROLL | WS_HSCROLL, 0, 0, client.right,
                              client.bottom, control_.window, nullptr, nullptr,
                              MakeQueryObject(*control_.report.object, columns_, asked).release());
    const auto overlay = ControlWindow::of(overlay_);
    if (!overlay) return;
    const auto self = control_.shared_from_this();
    overlay->transaction = control_.transaction;
    overlay->fetchLists(control_.report);
    if (!overlay->window) return;
    if (asked == Asked::Criteria)
        ShowCriteria(*overlay, columns_, typed_);
    else
        ShowOrder(*overlay, columns_, order_);
    ShowWindow(overlay_, SW_SHOW);
    control_.sized();
    SetFocus(overlay_);
}

void Query::clear() {
    prompted_.clear();
    typed_.clear();
    order_.clear();
    if (const auto overlay = ControlWindow::of(overlay_))
        asked_ == Asked::Criteria ? ShowCriteria(*overlay, columns_, {}) : ShowOrder(*overlay, columns_, {});
}

void Query::close() {
    if (!isOpen()) return;
    const bool hadFocus = IsChild(overlay_, GetFocus()) || GetFocus() == overlay_;
    DestroyWindow(std::exchange(overlay_, nullptr));
    control_.sized();
    if (hadFocus) SetFocus(control_.window);
}

bool Query::finish() {
    const auto overlay = ControlWindow::of(overlay_);
    if (!overlay) return true;
    const auto self = control_.shared_from_this();
    if (!overlay->editing.accept() || !overlay->window) return false;
    if (asked_ == Asked::Order) {
        order_ = ReadOrder(*overlay, columns_);
        insteadOf_ = ownOrder();
    } else {
        auto read = ReadCriteria(*overlay, columns_);
        if (!read) return false;
        typed_ = std::move(*read);
    }
    close();
    return true;
}

std::vector<ZVE_SORTKEY> Query::ownOrder() const {
    return zveGetObjectHeader(control_.report.object.get()).sort;
}

std::vector<ZVE_SORTKEY> Query::order() const {
    std::vector<ZVE_SORTKEY> own = ownOrder();
    return order_.empty() || own != insteadOf_ ? own : order_;
}

void Query::sized() const {
    if (!isOpen()) return;
    RECT client;
    GetClientRect(control_.window, &client);
    MoveWindow(overlay_, 0, 0, client.right, client.bottom, true);
}

void Query::followDesign() {
    const auto alike = [](const AskedColumn& one, const AskedColumn& other) {
        return one.place == other.place && one.name == other.name && one.type == other.type &&
               one.isPrompted == other.isPrompted;
    };
    std::vector<AskedColumn> columns = AskedColumns(control_.design());
    if (!std::ranges::equal(columns, columns_, alike)) {
        close();
        prompted_.clear();
        typed_.clear();
        order_.clear();
        isAnswered_ = false;
    }
    isKept_ = isAnswered_;
    if (!isOpen()) columns_ = std::move(columns);  // or else the person goes on there
}

bool Query::prompt(bool again) {
    if (isKept_ && !again) return true;
    columns_ = AskedColumns(control_.design());
    std::vector<AskedColumn> columns = columns_;
    std::erase_if(columns, [](const AskedColumn& column) { return !column.isPrompted; });
    if (columns.empty()) {
        prompted_.clear();
        return true;
    }
    const auto self = control_.shared_from_this();
    auto answer = AskCriteria(control_.window, {.object = control_.design(),
                                                .report = control_.report,
                                                .transaction = control_.transaction,
                                                .columns = std::move(columns),
                                                .criteria = prompted_});
    if (!answer || !control_.window) return false;
    prompted_ = std::move(*answer);
    isAnswered_ = true;
    return true;
}

}  // namespace control
