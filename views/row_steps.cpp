#include "views/row_steps.h"

#include "control/typing.h"
#include "richtext/richtext.h"

namespace views {

void RowSteps::push(const std::shared_ptr<IKX_Undo>& step) {
    OwnSteps::push(step);
    countedRows_ = countRows();
}

// A button of the object may have inserted or deleted rows.
void RowSteps::follow(bool isText) {
    isText_ = isText;
    if (std::exchange(countedRows_, countRows()) != countedRows_) rowsReordered();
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
