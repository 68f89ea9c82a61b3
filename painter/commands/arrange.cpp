#include "painter/commands/subjects.h"
#include "painter/editing/edit.h"
#include "painter/editing/tab_order.h"
#include "painter/selection/selection.h"

namespace {

using namespace commands;
using enum PZV_STYLE;

constexpr unsigned kGrids = pzvStyles({GRID, CROSSTAB});

bool HasThree(Painter painter) {
    if (!HasSeveral(painter)) return false;
    HGOB gob = kxDrawGetGroupFirst(painter.surface, painter.current);
    for (int i = 0; i < 2 && gob; ++i) gob = kxDrawGetGroupNext(painter.surface, gob);
    return gob != nullptr;
}
bool IsTabOrderMode(Painter painter) {
    return painter.tabOrderMode;
}

void Reorder(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    constexpr unsigned kToFront = 3017;
    const auto reorder = command.command == kToFront ? kxDrawGobTop : kxDrawGobBottom;
    pzvEdit(painter, PZVSTEP_CHANGE, pzvTargetsOf(pzvSelectedControls(painter)),
            [&] { reorder(painter.surface, painter.current); });
}

void ToggleTabOrder(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    pzvToggleTabOrder(painter);
}

constexpr PZV_COMMAND kCommands[] = {
    {3017, Reorder, CanArrange, 0, nullptr, DESIGN | TOOL},
    {3018, Reorder, CanArrange, 0, nullptr, DESIGN | TOOL},
    {1774, nullptr, HasSeveral, kGrids, nullptr, TOOL},  // align left edges
    {1782, nullptr, HasSeveral, kGrids, nullptr, TOOL},  // center vertical
    {1778, nullptr, HasSeveral, kGrids, nullptr, TOOL},  // right edges
    {1780, nullptr, HasSeveral, 0, nullptr, TOOL},       // top edges
    {1776, nullptr, HasSeveral, kGrids, nullptr, TOOL},  // center horizontal
    {1784, nullptr, HasSeveral, 0, nullptr, TOOL},       // bottom edges
    {1786, nullptr, HasThree, kGrids, nullptr, TOOL},    // space horizontally
    {1788, nullptr, HasThree, kGrids, nullptr, TOOL},    // space vertically
    {1790, nullptr, HasSeveral, kGrids, nullptr, TOOL},  // same widths
    {1792, nullptr, HasSeveral, 0, nullptr, TOOL},       // same heights
    {1816, nullptr, HasSeveral, 0, nullptr, TOOL},       // same heights and widths
    {1468, ToggleTabOrder, nullptr, ~pzvStyles({FORM, GRID}), IsTabOrderMode, TOOL},
};

}  // namespace

std::span<const PZV_COMMAND> commands::arrange() {
    return kCommands;
}
