// Check boxes and radio buttons: what is clicked or chosen by a key becomes the value of the cell.
#include <algorithm>

#include "control/edit/editing.h"
#include "control/window/control_window.h"

namespace control {

bool Editing::choiceKey(int key) {
    Item* chosen = item();
    if (editor_ || !chosen || !hasFocus()) return false;
    const std::optional<int> code = choiceBy(*chosen, key);
    if (!code || control_.isPreview()) return code.has_value();
    const auto self = control_.shared_from_this();
    showCell();  // nobody changes what he doesn't see
    if (Item* shown = control_.window ? item() : nullptr) choose(*shown, *code);
    return true;
}

// Up and down lead through the buttons of a form, and through those that stand below each other. They end
// there: in the next row they would change what nobody looks at. With Ctrl, and where nobody can choose, they
// lead through the rows. The space bar confirms the button that is set.
std::optional<int> Editing::choiceBy(Item& chosen, int key) const {
    const bool isRadio = chosen.editStyle & kRadioButtonsStyle;
    if (key == VK_SPACE && chosen.editStyle & kCheckBoxStyle) return kNext;
    if (!isRadio || !chosen.codes) return std::nullopt;
    if (key == VK_LEFT || key == VK_RIGHT) return key == VK_LEFT ? kPrevious : kNext;
    const auto [row, column] = cell();
    const int count = static_cast<int>(chosen.codes->entries().size());
    const int now = chosen.codes->find(control_.report.rows->value(row, column));
    if (key == VK_SPACE) return std::max(now, 0);
    const bool isBelowEachOther = count > chosen.in(row).look.columnsAcross;
    const bool leadsThrough = count && (isBelowEachOther || IsInForm(control_.report, chosen));
    const bool isMeant = (key == VK_UP || key == VK_DOWN) && GetKeyState(VK_CONTROL) >= 0;
    if (!leadsThrough || !isMeant || !mayChoose(chosen)) return std::nullopt;
    return std::clamp(key == VK_UP ? now - 1 : now + 1, 0, count - 1);
}

bool Editing::mayChoose(Item& chosen) const {
    return !control_.isPreview() && !control_.readOnly() && CanEnter(control_.report, chosen, cell().row);
}

// The values of a check box follow each other: on, off, and perhaps a third one.
void Editing::choose(Item& chosen, int code) {
    const auto [row, column] = cell();
    if (!chosen.codes || chosen.codes->entries().empty() || !mayChoose(*item())) return;
    const std::vector<zve::Code>& codes = chosen.codes->entries();
    const auto isLikeFirst = [&](const zve::Code& each) { return each.stored() == codes.front().stored(); };
    // States without values of their own would only take away what the cell holds.
    if (chosen.editStyle & kCheckBoxStyle && std::ranges::all_of(codes, isLikeFirst)) return;
    const CellKind kind = kindOf(chosen);
    const int count = static_cast<int>(codes.size());
    const int now = chosen.codes->find(control_.report.rows->value(row, column));
    if (code == kNext) code = (now + 1) % count;
    if (code == kPrevious) code = (std::max(now, 0) + count - 1) % count;
    if (code == now) return;
    const zve::Code entry = codes[static_cast<std::size_t>(code)];
    offer(kind.read(entry), entry.stored());
}

}  // namespace control
