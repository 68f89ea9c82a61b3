#include "views/row_steps.h"

#include <algorithm>
#include <utility>

#include "control/all_rows.h"
#include "control/typing.h"
#include "richtext/richtext.h"

namespace views {

void RowSteps::push(const std::shared_ptr<IKX_Undo>& step) {
    OwnSteps::push(step);
    countedRows_ = countRows();
}

// ---- Where people are

Place RowSteps::place() const {
    Place place;
    zveGetCurrentCell(control(), &place.row, &place.column);
    return place;
}

void RowSteps::goTo(const Place& place) const {
    if (place.row) zveSetCurrentCell(control(), std::min(place.row, countRows()), place.column);
}

void RowSteps::changeRows(const std::function<void()>& change) {
    const Place from = place();
    const unsigned long last = StepToUndo();
    const long count = countRows();
    change();
    const std::optional<Way> begun = std::exchange(begun_, std::nullopt);
    if (StepToUndo() != last)
        ways_[StepToUndo()] = {begun && begun->after.row == from.row ? begun->before : from, place()};
    else if (countRows() > count)
        begun_ = {from, place()};
}

HRESULT RowSteps::travel(const std::optional<Place>& to, bool isDesigns, const std::function<HRESULT()>& go) {
    begun_.reset();
    ahead_.reset();
    if (to && isDesigns) ahead_ = {place(), *to};
    const HRESULT result = go();
    if (to && !isDesigns) goTo(*to);
    countedRows_ = countRows();
    return result;
}

// Who went elsewhere in the meantime stays there.
bool RowSteps::leadOn(const Place& from) {
    const std::optional<Way> way = std::exchange(ahead_, std::nullopt);
    if (!way || way->before != from) return false;
    goTo(way->after);
    return true;
}

// ---- Their order

void RowSteps::rowsReordered() {
    formerOrders_.clear();
    reachBackTo(0);
    clearAll();
}

void RowSteps::arrange(const preview::DesignedRows& before, const preview::DesignedRows& now) {
    follow(isText_);
    const bool leadsBack = isOrderTakenBack();
    while (isOrderTakenBack()) {
        const FormerOrder former = std::move(formerOrders_.back());
        formerOrders_.pop_back();
        reachRows();  // what was done to them in between counts as done since
        if (now.areArrangedLike(former.designed) && former.showAgain()) return reachRows();
    }
    if (leadsBack) rowsReordered();
    FormerOrder former{stepOfDesign(), before, zveWayBack(control())};
    zveSendMessage(control(), ZVEM_FILTER, 0, 0);
    if (StepToUndo() > former.step) return rowsReordered();  // it changed rows that stood otherwise
    formerOrders_.push_back(std::move(former));
    reachRows();
}

bool RowSteps::isOrderTakenBack() const {
    return !formerOrders_.empty() && std::max(stepOfDesign(), StepToUndo()) < formerOrders_.back().step;
}

void RowSteps::reachRows() {
    reachBackTo(formerOrders_.empty() ? 0 : formerOrders_.back().step);
    countedRows_ = countRows();
}

// A button of the object may have inserted or deleted rows.
void RowSteps::follow(bool isText) {
    isText_ = isText;
    if (std::exchange(countedRows_, countRows()) != countedRows_) rowsReordered();
}

// A row that the database refuses may be back, and the current one. After a deletion that is as if the person
// had taken it back; one that was hidden moves others, and steps that know these by their numbers are void.
void RowSteps::updateRefused() {
    const bool isBack = onlyDeletion_ && StepToUndo() == onlyDeletion_ && countRows() == countedRows_ + 1 &&
                        !zveSendMessage(control(), ZVEM_DELETED_COUNT, 0, 0);
    if (!isBack) return follow(isText_);
    const Place toMend = place();
    zveSendMessage(control(), ZVEM_DELETE_ROW, 0, 0);
    OwnSteps::Undo();
    goTo(toMend);
    countedRows_ = countRows();
}

// ---- Undo and Redo

bool RowSteps::canUndoText() const {
    return isText_ && SendMessage(control(), RTCM_CANUNDO, 0, 0) > 0;
}

HRESULT RowSteps::Undo() {
    if (canUndoText()) {
        SendMessage(control(), RTCM_UNDO, 0, 0);
        return S_OK;
    }
    if (!undoesDesign() && !zveLeaveQueryMode(control())) return S_OK;
    const auto way = ways_.find(StepToUndo());
    const auto to = way == ways_.end() ? std::nullopt : std::optional(way->second.before);
    return travel(to, undoesDesign(), [this] { return OwnSteps::Undo(); });
}

HRESULT RowSteps::Redo() {
    if (!redoesDesign() && !zveLeaveQueryMode(control())) return S_OK;
    const auto way = ways_.find(stepToRedo());
    const auto to = way == ways_.end() ? std::nullopt : std::optional(way->second.after);
    return travel(to, redoesDesign(), [this] { return OwnSteps::Redo(); });
}

std::string RowSteps::UndoDescription() const {
    return canUndoText() ? std::string() : OwnSteps::UndoDescription();
}

}  // namespace views
