// What somebody is typing in a view is the next step: Undo has the text taken, and takes that back. Until
// then the view answers with this one when it is asked for its history.
#pragma once

#include "host/services.h"

class KXTypedStep final : public IKX_History {
  public:
    // The step will be among these.
    explicit KXTypedStep(std::shared_ptr<IKX_UndoStack> steps) : steps_(std::move(steps)) {}
    IKX_History* named(std::string name) {
        name_ = std::move(name);
        former_ = steps_->StepToUndo();
        return this;
    }

    bool CanUndo() const override { return true; }
    bool CanRedo() const override { return false; }
    // A text that was refused is gone without a step.
    HRESULT Undo() override { return steps_->StepToUndo() == former_ ? S_OK : steps_->Undo(); }
    HRESULT Redo() override { return S_OK; }
    std::string UndoDescription() const override { return name_; }
    std::string RedoDescription() const override { return {}; }

  private:
    std::shared_ptr<IKX_UndoStack> steps_;
    std::string name_;
    unsigned long former_ = 0;
};
