// Undo and Redo in a view that keeps a history of its own: what people did there, the newest first. What
// changes the design, as rows that it keeps, a stored template or the width of a column, lies in the design's
// history among the steps of other views. Those are theirs to take back.
#pragma once

#include <functional>
#include <set>

#include "host/services.h"

namespace views {

class OwnSteps : public IKX_History {
  public:
    explicit OwnSteps(KXServiceRegistry& registry);

    // ---- What people do: of what was taken back here before, nothing can be redone any more
    void push(const std::shared_ptr<IKX_Undo>& step);
    void asOne(unsigned textId, const std::function<void()>& change);  // of what isn't the design
    // The view does so itself, maybe while another one is active: somebody left a cell, or saves the object.
    void changeDesign(const std::function<void()>& change);
    void designChanged();  // by what people did here, as in a dialog of the painter's
    // What the steps changed is gone or another now, but for the design.
    void clear() { own_->Clear(); }
    // The same; who takes back what he did last must not meet what he did to the design before that.
    void clearAll();

    bool CanUndo() const override { return undoes().CanUndo(); }
    bool CanRedo() const override { return redoes(); }
    HRESULT Undo() override { return undoes().Undo(); }
    HRESULT Redo() override;
    unsigned long StepToUndo() const override { return undoes().StepToUndo(); }
    std::string UndoDescription() const override { return undoes().UndoDescription(); }
    std::string RedoDescription() const override;

  protected:
    bool undoesDesign() const { return &undoes() == design_.get(); }
    bool redoesDesign() const { return redoes() == design_.get(); }
    unsigned long stepOfDesign() const { return design_->StepToUndo(); }  // its last one, whoever did it
    unsigned long stepToRedo() const;                                     // 0: there is none
    // Until the next call nothing older is undone or redone, but for the design.
    void reachBackTo(unsigned long step);

  private:
    // 0 for a step of the design that wasn't done here: it isn't this view's to undo.
    unsigned long own(unsigned long step) const { return ofDesign_.contains(step) ? step : 0; }
    // Whose step is next.
    IKX_UndoStack& undoes() const {
        const unsigned long here = own_->StepToUndo();
        if (own(design_->StepToUndo()) > here) return *design_;
        return here > reach_ ? *own_ : *none_;
    }
    IKX_UndoStack* redoes() const;  // null: there is none

    std::shared_ptr<IKX_UndoStack> own_ = kxdevUndoStackCreate();
    std::shared_ptr<IKX_UndoStack> none_ = kxdevUndoStackCreate();  // stands for those out of reach
    unsigned long reach_ = 0;
    std::shared_ptr<IKX_UndoStack> design_;
    std::set<unsigned long> ofDesign_;  // those that were done here
};

}  // namespace views
