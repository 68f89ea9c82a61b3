#include "views/own_steps.h"

#include "resources/resources.h"

namespace views {

OwnSteps::OwnSteps(KXServiceRegistry& registry) : design_(registry.QueryService<IKX_UndoStack>()) {}

// ---- What people do

void OwnSteps::push(const std::shared_ptr<IKX_Undo>& step) {
    own_->Push(step);
    if (const unsigned long undone = design_->StepToRedo())
        ofDesign_.erase(ofDesign_.lower_bound(undone), ofDesign_.end());
}

void OwnSteps::asOne(unsigned textId, const std::function<void()>& change) {
    own_->BeginGroup(LoadString(zvResources(), textId));
    change();
    own_->EndGroup();
}

void OwnSteps::changeDesign(const std::function<void()>& change) {
    const unsigned long before = design_->StepToUndo();
    change();
    if (design_->StepToUndo() != before) designChanged();
}

void OwnSteps::designChanged() {
    if (design_->IsApplying()) return;
    own_->DropUndone();
    ofDesign_.insert(design_->StepToUndo());
}

void OwnSteps::clearAll() {
    ofDesign_.erase(ofDesign_.begin(), ofDesign_.lower_bound(own_->StepToUndo()));
    clear();
}

void OwnSteps::reachBackTo(unsigned long step) {
    own_->DropUndone();
    reach_ = step;
}

// ---- What becomes of it

// The oldest first, unless something else was done since.
IKX_UndoStack* OwnSteps::redoes() const {
    const unsigned long here = own_->StepToRedo(), ofDesign = own(design_->StepToRedo());
    const bool isDesigns = ofDesign && (!here || ofDesign < here);
    if ((isDesigns ? ofDesign : here) <= StepToUndo()) return nullptr;
    return isDesigns ? design_.get() : own_.get();
}

HRESULT OwnSteps::Redo() {
    IKX_UndoStack* const steps = redoes();
    return steps ? steps->Redo() : S_OK;
}

unsigned long OwnSteps::stepToRedo() const {
    const IKX_UndoStack* const steps = redoes();
    return steps ? steps->StepToRedo() : 0;
}

std::string OwnSteps::RedoDescription() const {
    const IKX_UndoStack* const steps = redoes();
    return steps ? steps->RedoDescription() : std::string();
}

}  // namespace views
