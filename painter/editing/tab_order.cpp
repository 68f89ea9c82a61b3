#include "painter/editing/tab_order.h"

#include "painter/object/messages.h"
#include "painter/object/unmodified.h"
#include "painter/selection/selection.h"
#include "resources/resources.h"

namespace {

constexpr int kNotReached = 0x7FFE;

struct Change {
    PZV_CONTROLID control;
    int before;
    int after;
};

class UndoTabOrder final : public IKX_Undo {
  public:
    UndoTabOrder(PZV_PAINTER& painter, std::vector<Change> changes)
        : painter_(painter), changes_(std::move(changes)) {}
    HRESULT Undo() override { return apply(&Change::before); }
    HRESULT Redo() override { return apply(&Change::after); }
    std::string Describe() const override { return LoadString(zvResources(), 8307); }

  private:
    HRESULT apply(int Change::*number) {
        for (const Change& change : changes_) {
            PZV_CONTROL* control = pzvFindControl(painter_, change.control);
            if (!control) continue;
            const int place = change.*number;
            control->as<PZV_COLUMNPART>().tabSequence = place;
            kxDrawSetTabOrder(painter_.surface, control->gob, place == kNotReached ? 0 : place);
        }
        painter_.modified = true;
        pzvDesignChanged(painter_);
        return S_OK;
    }

    PZV_PAINTER& painter_;
    std::vector<Change> changes_;
};

void EnterTabOrder(PZV_PAINTER& painter) {
    pzvClearSelection(painter);
    const PZV_UNMODIFIED unmodified(painter.surface);
    if (kxDrawStartTab(painter.surface, painter.object->detail.section) == 0) {
        kxDrawStopTab(painter.surface);
        pzvMessageFromId(painter, painter.designWindow, MB_ICONEXCLAMATION, 3971);
        return;
    }
    painter.tabOrderMode = true;
    SetFocus(painter.surface);
}

}  // namespace

void pzvToggleTabOrder(PZV_PAINTER& painter) {
    if (painter.tabOrderMode)
        pzvLeaveTabOrder(painter);
    else if (painter.object)
        EnterTabOrder(painter);
}

void pzvLeaveTabOrder(PZV_PAINTER& painter) {
    if (!painter.tabOrderMode) return;
    painter.tabOrderMode = false;
    const PZV_UNMODIFIED unmodified(painter.surface);
    kxDrawStopTab(painter.surface);
    pzvClearSelection(painter);
    std::vector<Change> changes;
    for (const auto& [id, control] : painter.controls) {
        auto* column = control->is<PZV_COLUMNPART>();
        if (!column) continue;
        // Columns outside the detail aren't numbered, and keep what their source says.
        const int number = kxDrawGetTabOrder(painter.surface, control->gob);
        const int before = column->tabSequence == kNotReached ? 0 : column->tabSequence;
        if (number == TABORDER_NONE || number == before) continue;
        const int after = number ? number : kNotReached;
        changes.push_back({id, column->tabSequence, after});
        column->tabSequence = after;
    }
    if (changes.empty()) return;
    painter.undoStack->Push(std::make_shared<UndoTabOrder>(painter, std::move(changes)));
    painter.modified = true;
    pzvDesignChanged(painter);
}
