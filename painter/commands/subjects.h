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

// The words of which the rows consist: when a command can run, its traits, and the styles that have it.
constexpr bool (*kWhenLoaded)(Painter) = nullptr;
inline bool Always(Painter) {
    return true;
}
constexpr unsigned kNoTraits = 0;
constexpr unsigned kDesign = PZVCMD_DESIGN;
constexpr unsigned kTool = PZVCMD_TOOL;
constexpr unsigned kDialog = PZVCMD_DIALOG;
constexpr unsigned kSelection = kDesign | kTool;
constexpr unsigned kInAllStyles = 0;
constexpr unsigned NotIn(std::initializer_list<PZV_STYLE> styles) {
    return pzvStyles(styles);
}
constexpr unsigned OnlyIn(std::initializer_list<PZV_STYLE> styles) {
    return ~pzvStyles(styles);
}
constexpr unsigned kNotInRichText = NotIn({PZV_STYLE::RICHTEXT});
constexpr unsigned kOnlyInRichText = OnlyIn({PZV_STYLE::RICHTEXT});
constexpr unsigned kNotInComposite = NotIn({PZV_STYLE::COMPOSITE});

}  // namespace commands
