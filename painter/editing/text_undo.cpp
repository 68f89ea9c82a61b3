#include "painter/editing/text_undo.h"

void PZV_TEXTSTEPS::follow(HWND text, std::shared_ptr<IKX_UndoStack> before) {
    text_ = text;
    before_ = std::move(before);
}

HRESULT PZV_TEXTSTEPS::Undo() {
    if (!canUndoText()) return before_->Undo();
    SendMessage(text_, RTCM_UNDO, 0, 0);
    return S_OK;
}

std::string PZV_TEXTSTEPS::UndoDescription() const {
    return canUndoText() ? std::string() : before_->UndoDescription();
}
