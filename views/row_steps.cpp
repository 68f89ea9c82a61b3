#include "views/row_steps.h"

#include <algorithm>

#include "control/all_rows.h"
#include "control/typing.h"
#include "richtext/richtext.h"

namespace views {

void RowSteps::push(const std::shared_ptr<IKX_Undo>& step) {
    OwnSteps::push(step);
    countedRows_ = countRows();
}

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
    zveSendMessage(control(), ZVEM_DELETE_ROW, 0, 0);
    OwnSteps::Undo();
    countedRows_ = countRows();
}

bool RowSteps::canUndoText() const {
    return isText_ && SendMessage(control(), RTCM_CANUNDO, 0, 0) > 0;
}

HRESULT RowSteps::Undo() {
    if (canUndoText()) {
        SendMessage(control(), RTCM_UNDO, 0, 0);
        return S_OK;
    }
    if (!undoesDesign() && !zveLeaveQueryMode(control())) return S_OK;
    const HRESULT result = OwnSteps::Undo();
    countedRows_ = countRows();
    return result;
}

HRESULT RowSteps::Redo() {
    if (!redoesDesign() && !zveLeaveQueryMode(control())) return S_OK;
    const HRESULT result = OwnSteps::Redo();
    countedRows_ = countRows();
    return result;
}

std::string RowSteps::UndoDescription() const {
    return canUndoText() ? std::string() : OwnSteps::UndoDescription();
}

}  // namespace views
