// Commands on the object of another program that an OLE control holds.
#include "painter/load/held_objects.h"
#include "painter/commands/subjects.h"
#include "painter/editing/clipboard.h"
#include "painter/selection/selection.h"

namespace {

using namespace commands;

const PZV_CONTROL* Holder(Painter painter) {
    const PZV_CONTROL* control = pzvControlOf(painter, painter.current);
    return control && control->kind == PZV_KIND::OLE ? control : nullptr;
}
bool IsHolder(Painter painter) {
    return Holder(painter) != nullptr;
}
bool IsFilled(Painter painter) {
    return IsHolder(painter) && Holder(painter)->source->embedded;
}
bool CanOpenHeld(Painter painter) {
    return IsHolder(painter) && pzvHoldsObject(*Holder(painter));
}
bool CanPasteHeld(Painter painter) {
    return IsHolder(painter) && pzvCanPasteControls();
}
template <auto Run>
void OnHolder(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    Run(painter, *pzvControlOf(painter, painter.current));
}

constexpr PZV_COMMAND kCommands[] = {
    {IDM_OLE_CLEAR, "Cl&ear", OnHolder<pzvClearHeldObject>, IsFilled, kDesign},
    {IDM_OLE_INSERT, "&Insert...", OnHolder<pzvInsertHeldObject>, IsHolder, kDesign | kDialog},
    {IDM_OLE_OPEN, "&Open...", OnHolder<pzvOpenHeldObject>, CanOpenHeld, kDesign | kDialog},
    {IDM_OLE_PASTE_SPECIAL, "Paste &Special...", OnHolder<pzvPasteHeldObject>, CanPasteHeld,
     kDesign | kDialog},
};

}  // namespace

std::span<const PZV_COMMAND> commands::heldObjects() {
    return kCommands;
}
