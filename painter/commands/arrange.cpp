#include <algorithm>

#include "painter/commands/subjects.h"
#include "painter/editing/arrange.h"
#include "painter/editing/edit.h"
#include "painter/editing/tab_order.h"
#include "painter/object/band_places.h"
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

void Arrange(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    struct Choice {
        unsigned command;
        PZV_ARRANGE how;
        PZV_AXIS axis;
    };
    using enum PZV_ARRANGE;
    using enum PZV_AXIS;
    constexpr Choice kChoices[] = {
        {1774, BEGINS, ACROSS}, {1782, MIDDLES, ACROSS}, {1778, ENDS, ACROSS}, {1780, BEGINS, DOWN},
        {1776, MIDDLES, DOWN},  {1784, ENDS, DOWN},      {1786, GAPS, ACROSS}, {1788, GAPS, DOWN},
        {1790, SIZES, ACROSS},  {1792, SIZES, DOWN},
    };
    const Choice& choice = *std::ranges::find(kChoices, command.command, &Choice::command);
    pzvArrangeSelected(painter, choice.how, choice.axis);
}

void MakeSameSize(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    pzvEdit(painter, PZVSTEP_MOVE, {}, [&] {
        if (!pzvHasGrid(painter)) pzvArrangeSelected(painter, PZV_ARRANGE::SIZES, PZV_AXIS::ACROSS);
        pzvArrangeSelected(painter, PZV_ARRANGE::SIZES, PZV_AXIS::DOWN);
    });
}

void ToggleTabOrder(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    pzvToggleTabOrder(painter);
}

constexpr PZV_COMMAND kCommands[] = {
    {3017, Reorder, CanArrange, 0, nullptr, DESIGN | TOOL},
    {3018, Reorder, CanArrange, 0, nullptr, DESIGN | TOOL},
    {1774, Arrange, HasSeveral, kGrids, nullptr, TOOL},  // align left edges
    {1782, Arrange, HasSeveral, kGrids, nullptr, TOOL},  // center vertical
    {1778, Arrange, HasSeveral, kGrids, nullptr, TOOL},  // right edges
    {1780, Arrange, HasSeveral, 0, nullptr, TOOL},       // top edges
    {1776, Arrange, HasSeveral, kGrids, nullptr, TOOL},  // center horizontal
    {1784, Arrange, HasSeveral, 0, nullptr, TOOL},       // bottom edges
    {1786, Arrange, HasThree, kGrids, nullptr, TOOL},    // space horizontally
    {1788, Arrange, HasThree, kGrids, nullptr, TOOL},    // space vertically
    {1790, Arrange, HasSeveral, kGrids, nullptr, TOOL},  // same widths
    {1792, Arrange, HasSeveral, 0, nullptr, TOOL},       // same heights
    {1816, MakeSameSize, HasSeveral, 0, nullptr, TOOL},  // same heights and widths
    {1468, ToggleTabOrder, nullptr, ~pzvStyles({FORM, GRID}), IsTabOrderMode, TOOL},
};

}  // namespace

std::span<const PZV_COMMAND> commands::arrange() {
    return kCommands;
}
