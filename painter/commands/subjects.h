// The rows of the command table, one source for each subject, and the conditions that several of them share.
#pragma once

#include "painter/commands/command.h"

namespace commands {

std::span<const PZV_COMMAND> file();
std::span<const PZV_COMMAND> edit();
std::span<const PZV_COMMAND> view();
std::span<const PZV_COMMAND> insert();
std::span<const PZV_COMMAND> format();
std::span<const PZV_COMMAND> arrange();
std::span<const PZV_COMMAND> design();
std::span<const PZV_COMMAND> rows();
std::span<const PZV_COMMAND> context();
std::span<const PZV_COMMAND> heldObjects();

using Painter = const PZV_PAINTER&;
bool HasSelection(Painter painter);
bool HasSeveral(Painter painter);
bool IsRichText(Painter painter);  // the object is a rich text
bool HasSelect(Painter painter);   // its rows come from one
// The selected controls can be changed where they stand.
bool CanArrange(Painter painter);

// The column or computed field has a format, and can be reckoned with.
bool HasValues(Painter painter);
// For commands of the host that stand among the painter's.
void LeaveToHost(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command);

constexpr unsigned kDesign = PZVCMD_DESIGN;
constexpr unsigned kTool = PZVCMD_TOOL;
constexpr unsigned kSelection = kDesign | kTool;
constexpr PZV_COMMAND OpensDialog(PZV_COMMAND command) {
    command.traits |= PZVCMD_DIALOG;
    return command;
}
constexpr unsigned kRichText = pzvStyles({PZV_STYLE::RICHTEXT});
constexpr unsigned kComposite = pzvStyles({PZV_STYLE::COMPOSITE});

}  // namespace commands
