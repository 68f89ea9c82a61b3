#include <algorithm>
#include <ranges>

#include "painter/commands/subjects.h"
#include "painter/selection/selection.h"
#include "painter/toolbars/apply.h"
#include "painter/toolbars/choices.h"
#include "painter/toolbars/toolbars.h"

namespace {

using namespace commands;

// Of several controls the first three are looked at.
bool HasNumber(Painter painter) {
    const std::vector<PZV_CONTROL*> controls = pzvSelectedControls(painter);
    return std::ranges::any_of(controls | std::views::take(3), [&](const PZV_CONTROL* control) {
        return pzvTakesFormat(painter, *control, zve::Type::Number);
    });
}

bool HasReport(Painter painter) {
    return pzvKindOf(painter, painter.current) == PZV_KIND::REPORT;
}
bool AutosizesHeight(Painter painter) {
    return pzvHasLayoutOption(painter, PZVOPT_AUTOSIZEHEIGHT);
}
bool SlidesLeft(Painter painter) {
    return pzvHasLayoutOption(painter, PZVOPT_SLIDELEFT);
}
bool IsNewspaperColumn(Painter painter) {
    return pzvHasLayoutOption(painter, PZVOPT_NEWSPAPERCOLUMN);
}
template <PZV_SLIDEUP Slide>
bool SlidesUp(Painter painter) {
    const std::vector<PZV_CONTROL*> controls = pzvSelectedControls(painter);
    return !controls.empty() && std::ranges::all_of(controls, [](const PZV_CONTROL* control) {
        return control->slidesUp() == Slide;
    });
}
template <unsigned Command>
bool HasAlignment(Painter painter) {
    return pzvShownTextStyle(painter).alignment == choices::ValueOf(choices::kAlignments, Command);
}

bool CanChange(Painter painter) {
    return painter.object && !painter.tabOrderMode && kxDrawZoom(painter.surface, 0) == 100;
}
// One of the selected controls has it. Without a selection it is chosen for new ones.
template <zve::PropertyId Property>
bool CanChoose(Painter painter) {
    const std::vector<PZV_CONTROL*> controls = pzvSelectedControls(painter);
    return CanChange(painter) &&
           (controls.empty() || std::ranges::any_of(controls, [](const PZV_CONTROL* control) {
                return control->takes(Property);
            }));
}

void SetNumberFormat(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    constexpr unsigned kCurrency = 1752;
    pzvApplyFormat(painter, command.command == kCurrency ? "[currency]" : "0%", zve::Type::Number);
}

template <const PZV_LAYOUTOPTION& Option>
void Toggle(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    pzvToggleLayoutOption(painter, Option);
}

// The toolbar's lists tell by the notification which command was chosen.
unsigned ChosenCommand(const PZV_COMMANDRECORD& command) {
    return command.notification ? command.notification : command.command;
}
void SetBorder(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    pzvSetBorder(painter, ChosenCommand(command));
}
void SetSlideAbove(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    pzvSetSlideAbove(painter, ChosenCommand(command));
}
void SetAlignment(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    pzvApplyAlignment(painter, command.command);
}

void SetFillPattern(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    constexpr int kSolid = 6;
    constexpr unsigned kSolidCommand = 3055;  // the hatched ones follow
    const auto hatch = static_cast<int>(command.command - kSolidCommand) - 1;
    pzvApplyFillPattern(painter, hatch < 0 ? kSolid : hatch);
}

void ModifyReport(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    const PZV_CONTROL& report = *pzvControlOf(painter, painter.current);
    kxsysOpenObject(painter.app, std::string(report.value("dataobject")));
}

// What was chosen in these is reported by itself; as commands they only show the selection again.
void ShowSelection(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    pzvShowControlAttributes(painter, painter.current);
}

// Hosts may send these; no menu has them.
void SetBlack(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    pzvApplyColour(painter, PZV_COLOR::TEXT, RGB(0, 0, 0));
}
template <unsigned Command>
void SetAlignmentOf(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    pzvApplyAlignment(painter, Command);
}

constexpr PZV_COMMAND kCommands[] = {
    {1752, SetNumberFormat, HasNumber, 0, nullptr, TOOL},  // Currency
    {1754, SetNumberFormat, HasNumber, 0, nullptr, TOOL},  // Percent
    {3141, ModifyReport, HasReport, 0, nullptr, DESIGN},   // Modify Report
    {1808, Toggle<PZVOPT_AUTOSIZEHEIGHT>, CanArrange, 0, AutosizesHeight, TOOL},
    {1812, SetSlideAbove, CanArrange, 0, SlidesUp<PZV_SLIDEUP::NO>, TOOL},
    {1804, SetSlideAbove, CanArrange, 0, SlidesUp<PZV_SLIDEUP::ALLABOVE>, TOOL},
    {1806, SetSlideAbove, CanArrange, 0, SlidesUp<PZV_SLIDEUP::DIRECTLYABOVE>, TOOL},
    {1802, Toggle<PZVOPT_SLIDELEFT>, CanArrange, 0, SlidesLeft, TOOL},
    {1810, Toggle<PZVOPT_NEWSPAPERCOLUMN>, CanArrange, 0, IsNewspaperColumn, TOOL},
    {1760, SetBorder, CanArrange, 0, nullptr, TOOL},  // the borders
    {1762, SetBorder, CanArrange, 0, nullptr, TOOL},
    {1764, SetBorder, CanArrange, 0, nullptr, TOOL},
    {1766, SetBorder, CanArrange, 0, nullptr, TOOL},
    {1768, SetBorder, CanArrange, 0, nullptr, TOOL},
    {1770, SetBorder, CanArrange, 0, nullptr, TOOL},
    {1772, SetBorder, CanArrange, 0, nullptr, TOOL},
    {728, SetBorder, CanArrange, 0, nullptr, TOOL},
    {734, SetSlideAbove, CanArrange, 0, nullptr, TOOL},
    {3055, SetFillPattern, CanArrange, 0, nullptr, DESIGN},  // solid, then six hatches
    {3056, SetFillPattern, CanArrange, 0, nullptr, DESIGN},
    {3057, SetFillPattern, CanArrange, 0, nullptr, DESIGN},
    {3058, SetFillPattern, CanArrange, 0, nullptr, DESIGN},
    {3059, SetFillPattern, CanArrange, 0, nullptr, DESIGN},
    {3060, SetFillPattern, CanArrange, 0, nullptr, DESIGN},
    {3061, SetFillPattern, CanArrange, 0, nullptr, DESIGN},
    {602, ShowSelection, CanChoose<"font.face">, 0, nullptr, TOOL},             // font
    {604, ShowSelection, CanChoose<"font.face">, 0, nullptr, TOOL},             // its size
    {700, ShowSelection, CanChange, 0, nullptr, TOOL},                          // background colour
    {702, ShowSelection, CanChange, 0, nullptr, TOOL},                          // text colour
    {1092, SetAlignment, CanChoose<"alignment">, 0, HasAlignment<1092>, TOOL},  // left
    {1094, SetAlignment, CanChoose<"alignment">, 0, HasAlignment<1094>, TOOL},  // centred
    {1096, SetAlignment, CanChoose<"alignment">, 0, HasAlignment<1096>, TOOL},  // right
    {1098, SetAlignment, CanChoose<"alignment">, 0, HasAlignment<1098>, TOOL},  // justified
    {606, SetBlack, CanChange, kRichText, nullptr, DESIGN},
    {3065, SetAlignmentOf<1092>, CanChoose<"alignment">, kRichText, nullptr, DESIGN},
    {3066, SetAlignmentOf<1096>, CanChoose<"alignment">, kRichText, nullptr, DESIGN},
    {3067, SetAlignmentOf<1094>, CanChoose<"alignment">, kRichText, nullptr, DESIGN},
};

}  // namespace

std::span<const PZV_COMMAND> commands::format() {
    return kCommands;
}
