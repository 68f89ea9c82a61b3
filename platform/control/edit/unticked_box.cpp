#include "control/edit/unticked_box.h"

#include <algorithm>
#include <utility>

#include "control/edit/typed_value.h"

namespace control {
namespace {

const Item* BoxOf(Report& report, Cell cell) {
    const Item* const usual = ItemOf(std::as_const(report), cell.column);
    const bool isBox = usual && usual->codes && usual->editStyle & kCheckBoxStyle && usual->tabSequence > 0;
    if (!isBox) return nullptr;
    if (!cell.row) return CanEnterHidden(report, *usual) ? usual : nullptr;
    Item* const shown = ItemOf(report, cell);
    return shown && CanEnter(report, *shown, cell.row) ? shown : nullptr;
}

}  // namespace

zve::Value ValueOfUntickedBox(Report& report, Cell cell) {
    const Item* const box = BoxOf(report, cell);
    if (!box) return {};
    CellKind kind;
    kind.type = report.rows->column(cell.column).type();
    const auto isNothing = [&](const zve::Code& state) {
        return zve::plainText(kind.read(state).value).empty();
    };
    constexpr int kUnticked = 1;
    const std::vector<zve::Code>& states = box->codes->entries();
    if (std::ssize(states) <= kUnticked || std::ranges::any_of(states, isNothing)) return {};
    zve::Value value = kind.read(states[kUnticked]).value;
    return box->codes->find(value) == kUnticked ? value : zve::Value();
}

}  // namespace control
