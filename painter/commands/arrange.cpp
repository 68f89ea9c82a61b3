#include <algorithm>

#include "host/commands.h"
#include "painter/commands/subjects.h"
#include "painter/editing/arrange.h"
#include "painter/editing/edit.h"
#include "painter/editing/tab_order.h"
#include "painter/object/band_places.h"
#include "painter/selection/selection.h"

namespace {

using namespace commands;
using enum PZV_STYLE;

constexpr unsigned kNotInGrids = NotIn({GRID, CROSSTAB});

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
    const auto reorder = command.command == IDM_BRING_TO_FRONT ? kxDrawGobTop : kxDrawGobBottom;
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
        {IDM_LEFT_EDGES, BEGINS, ACROSS},        {IDM_CENTERS_VERTICAL, MIDDLES, ACROSS},
        {IDM_RIGHT_EDGES, ENDS, ACROSS},         {IDM_TOP_EDGES, BEGINS, DOWN},
        {IDM_CENTERS_HORIZONTAL, MIDDLES, DOWN}, {IDM_BOTTOM_EDGES, ENDS, DOWN},
        {IDM_SPACE_HORIZONTALLY, GAPS, ACROSS},  {IDM_SPACE_VERTICALLY, GAPS, DOWN},
        {IDM_SAME_WIDTHS, SIZES, ACROSS},        {IDM_SAME_HEIGHTS, SIZES, DOWN},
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

// The status bar says the same.
constexpr PZV_COMMANDLABEL Explained(const char* text) {
    return {text, text};
}

constexpr PZV_COMMAND kCommands[] = {
    {IDM_BRING_TO_FRONT, "Bring to &Front", Reorder, CanArrange, kSelection},
    {IDM_SEND_TO_BACK, "Send to &Back", Reorder, CanArrange, kSelection},
    {IDM_LEFT_EDGES, Explained("Align left edges to first selected"), Arrange, HasSeveral, kSelection,
     kNotInGrids},
    {IDM_CENTERS_VERTICAL, Explained("Align center vertical to first selected"), Arrange, HasSeveral,
     kSelection, kNotInGrids},
    {IDM_RIGHT_EDGES, Explained("Align right edges to first selected"), Arrange, HasSeveral, kSelection,
     kNotInGrids},
    {IDM_TOP_EDGES, Explained("Align top edges to first selected"), Arrange, HasSeveral, kSelection},
    {IDM_CENTERS_HORIZONTAL, Explained("Align center horizontal to first selected"), Arrange, HasSeveral,
     kSelection, kNotInGrids},
    {IDM_BOTTOM_EDGES, Explained("Align bottom edges to first selected"), Arrange, HasSeveral, kSelection},
    {IDM_SPACE_HORIZONTALLY, Explained("Space evenly horizontally"), Arrange, HasThree, kSelection,
     kNotInGrids},
    {IDM_SPACE_VERTICALLY, Explained("Space evenly vertically"), Arrange, HasThree, kSelection, kNotInGrids},
    {IDM_SAME_WIDTHS, Explained("Make all widths same as first selected"), Arrange, HasSeveral, kSelection,
     kNotInGrids},
    {IDM_SAME_HEIGHTS, Explained("Make all heights same as first selected"), Arrange, HasSeveral, kSelection},
    {IDM_SAME_SIZES, Explained("Make all heights and widths same as first selected"), MakeSameSize,
     HasSeveral, kSelection},
    {IDM_TAB_ORDER, "&Tab Order", ToggleTabOrder, kWhenLoaded, kTool, OnlyIn({FORM, GRID}), IsTabOrderMode},
};

}  // namespace

std::span<const PZV_COMMAND> commands::arrange() {
    return kCommands;
}
