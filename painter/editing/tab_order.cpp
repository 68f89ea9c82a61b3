#include "painter/editing/tab_order.h"

#include "engine/iterator/tab_stop.h"
#include "painter/editing/edit.h"
#include "painter/object/messages.h"
#include "painter/selection/selection.h"
#include "resources/texts.h"

namespace {

int ShownNumber(const PZV_CONTROL& column) {
    const int number = column.number("tabsequence");
    return number == kNoTabStop ? 0 : number;
}

void EnterTabOrder(PZV_PAINTER& painter) {
    pzvClearSelection(painter);
    if (kxDrawStartTab(painter.surface, painter.object->detail) == 0) {
        kxDrawStopTab(painter.surface);
        pzvMessageFromId(painter, painter.designWindow, MB_ICONEXCLAMATION, texts::kNoColumnsForTabOrder);
        return;
    }
    painter.tabOrderMode = true;
    SetFocus(painter.designWindow);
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
    kxDrawStopTab(painter.surface);
    pzvClearSelection(painter);
    // Columns outside the detail aren't numbered, and keep what their source says.
    std::vector<PZV_CONTROL*> renumbered;
    for (const auto& [id, control] : painter.controls) {
        const int number = kxDrawGetTabOrder(painter.surface, control->gob);
        if (control->kind == PZV_KIND::COLUMN && number != TABORDER_NONE && number != ShownNumber(*control))
            renumbered.push_back(control.get());
    }
    pzvEditControls(painter, PZVSTEP_TABORDER, renumbered, [&](PZV_SAVEDCONTROL& column) {
        const int number = kxDrawGetTabOrder(painter.surface, column.record.gob);
        column.set("tabsequence", std::to_string(number ? number : kNoTabStop));
    });
}
