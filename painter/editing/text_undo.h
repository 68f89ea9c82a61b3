// The history of who writes into a text: first what was typed there, then the steps before.
#pragma once

#include "host/services.h"
#include "richtext/richtext.h"

class PZV_TEXTSTEPS final : public IKX_UndoStack {
  public:
    // The window answers RTC_MESSAGE.
    void follow(HWND text, std::shared_ptr<IKX_UndoStack> before);

    void Push(std::shared_ptr<IKX_Undo> record) override { before_->Push(std::move(record)); }
    bool CanUndo() const override { return canUndoText() || before_->CanUndo(); }
    bool CanRedo() const override { return !canUndoText() && before_->CanRedo(); }
    void Clear() override { before_->Clear(); }
    void MarkSaved() override { before_->MarkSaved(); }
    bool IsSaved() const override { return before_->IsSaved(); }
    HRESULT Undo() override;
    HRESULT Redo() override { return before_->Redo(); }
    void SetApplying(bool applying) override { before_->SetApplying(applying); }
    bool IsApplying() const override { return before_->IsApplying(); }
    void BeginGroup(std::string_view name) override { before_->BeginGroup(name); }
    void EndGroup() override { before_->EndGroup(); }
    std::string UndoDescription() const override;
    std::string RedoDescription() const override { return before_->RedoDescription(); }

  private:
    bool canUndoText() const { return SendMessage(text_, RTCM_CANUNDO, 0, 0) > 0; }

    HWND text_ = nullptr;
    std::shared_ptr<IKX_UndoStack> before_;
};
