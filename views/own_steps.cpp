#include "views/own_steps.h"

#include <algorithm>

#include "resources/resources.h"
#include "richtext/richtext.h"

namespace views {

OwnSteps::OwnSteps(const PZV_ROWVIEW& view)
    : view_(view), design_(view.registry.QueryService<IKX_UndoStack>()) {}

// ---- What people do

void OwnSteps::push(const std::shared_ptr<IKX_Undo>& rowStep) {
    rows_->Push(rowStep);
    if (const unsigned long undone = design_->StepToRedo())
        ofDesign_.erase(ofDesign_.lower_bound(undone), ofDesign_.end());
    countedRows_ = countRows();
}

void OwnSteps::asOne(unsigned textId, const std::function<void()>& change) {
    rows_->BeginGroup(LoadString(zvResources(), textId));
    change();
    rows_->EndGroup();
}

void OwnSteps::changeDesign(const std::function<void()>& change) {
    const unsigned long before = design_->StepToUndo();
    change();
    if (design_->StepToUndo() != before) designChanged();
}

void OwnSteps::designChanged() {
    if (design_->IsApplying()) return;
    rows_->DropUndone();
    ofDesign_.insert(design_->StepToUndo());
}

// A button of the object may have inserted or deleted rows.
void OwnSteps::follow(bool isText) {
    isText_ = isText;
    if (std::exchange(countedRows_, countRows()) != countedRows_) rowsReordered();
}

// ---- What becomes of it

bool OwnSteps::canUndoText() const {
    return isText_ && SendMessage(control(), RTCM_CANUNDO, 0, 0) > 0;
}

IKX_UndoStack* OwnSteps::undoes() const {
    const unsigned long ofRows = rows_->StepToUndo(), ofDesign = own(design_->StepToUndo());
    if (!ofRows && !ofDesign) return nullptr;
    return ofDesign > ofRows ? design_.get() : rows_.get();
}

// The oldest first, unless something else was done since.
IKX_UndoStack* OwnSteps::redoes() const {
    const unsigned long done = std::max(rows_->StepToUndo(), own(design_->StepToUndo()));
    const unsigned long ofRows = rows_->StepToRedo(), ofDesign = own(design_->StepToRedo());
    const bool isDesigns = ofDesign && (!ofRows || ofDesign < ofRows);
    if ((isDesigns ? ofDesign : ofRows) <= done) return nullptr;
    return isDesigns ? design_.get() : rows_.get();
}

HRESULT OwnSteps::Undo() {
    if (canUndoText()) {
        SendMessage(control(), RTCM_UNDO, 0, 0);
        return S_OK;
    }
    IKX_UndoStack* const steps = undoes();
    const HRESULT result = steps ? steps->Undo() : S_OK;
    countedRows_ = countRows();
    return result;
}

HRESULT OwnSteps::Redo() {
    IKX_UndoStack* const steps = redoes();
    const HRESULT result = steps ? steps->Redo() : S_OK;
    countedRows_ = countRows();
    return result;
}

std::string OwnSteps::UndoDescription() const {
    const IKX_UndoStack* const steps = canUndoText() ? nullptr : undoes();
    return steps ? steps->UndoDescription() : std::string();
}

std::string OwnSteps::RedoDescription() const {
    const IKX_UndoStack* const steps = redoes();
    return steps ? steps->RedoDescription() : std::string();
}

}  // namespace views
