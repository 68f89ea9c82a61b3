#include <algorithm>
#include <ranges>

#include "host/commands.h"
#include "painter/commands/subjects.h"
#include "painter/object/borders.h"
#include "painter/object/shown_objects.h"
#include "painter/selection/selection.h"
#include "painter/toolbars/apply.h"
#include "painter/toolbars/choices.h"
#include "painter/toolbars/toolbars.h"
#include "runtime/library/library.h"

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
    pzvApplyFormat(painter, command.command == IDM_CURRENCY ? "[currency]" : "0%", zve::Type::Number);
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
    const auto hatch = static_cast<int>(command.command - IDM_FILL_SOLID) - 1;
    pzvApplyFillPattern(painter, hatch < 0 ? kSolid : hatch);
}

void ModifyReport(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    const std::string name(pzvControlOf(painter, painter.current)->value("dataobject"));
    const auto library = kxvmLibListFind(name + ".srz", pzvLibrariesFor(painter));
    kxsysOpenObject(painter.app, library ? kxvmLibJoinName(*library, name) : name);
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
    {IDM_CURRENCY, "&Currency", SetNumberFormat, HasNumber, kSelection},
    {IDM_PERCENT, "&Percent", SetNumberFormat, HasNumber, kSelection},
    {IDM_DISPLAY_FORMAT, "&Display Format...", LeaveToHost, HasValues, kSelection | kDialog},
    {IDM_MODIFY_REPORT, "Modify Report", ModifyReport, HasReport, kDesign},
    {IDM_AUTOSIZE_HEIGHT, "Autosize Height", Toggle<PZVOPT_AUTOSIZEHEIGHT>, CanArrange, kSelection,
     kInAllStyles, AutosizesHeight},
    {IDM_NO_SLIDE_ABOVE, "No Slide Above", SetSlideAbove, CanArrange, kSelection, kInAllStyles,
     SlidesUp<PZV_SLIDEUP::NO>},
    {IDM_SLIDE_ALL_ABOVE, "Slide All Above", SetSlideAbove, CanArrange, kSelection, kInAllStyles,
     SlidesUp<PZV_SLIDEUP::ALLABOVE>},
    {IDM_SLIDE_DIRECT_ABOVE, "Slide Direct Above", SetSlideAbove, CanArrange, kSelection, kInAllStyles,
     SlidesUp<PZV_SLIDEUP::DIRECTLYABOVE>},
    {IDM_SLIDE_LEFT, "Slide Left", Toggle<PZVOPT_SLIDELEFT>, CanArrange, kSelection, kInAllStyles,
     SlidesLeft},
    {IDM_NEWSPAPER_COLUMN, "Newspaper column", Toggle<PZVOPT_NEWSPAPERCOLUMN>, CanArrange, kSelection,
     kInAllStyles, IsNewspaperColumn},
    {IDM_BORDER, "", SetBorder, CanArrange, kSelection},
    {IDM_SLIDE_ABOVE_LIST, "", SetSlideAbove, CanArrange, kSelection},
    {IDM_FILL_SOLID, "", SetFillPattern, CanArrange, kDesign},  // solid, then six hatches
    {IDM_FILL_HATCH_0, "", SetFillPattern, CanArrange, kDesign},
    {IDM_FILL_HATCH_1, "", SetFillPattern, CanArrange, kDesign},
    {IDM_FILL_HATCH_2, "", SetFillPattern, CanArrange, kDesign},
    {IDM_FILL_HATCH_3, "", SetFillPattern, CanArrange, kDesign},
    {IDM_FILL_HATCH_4, "", SetFillPattern, CanArrange, kDesign},
    {IDM_FILL_HATCH_5, "", SetFillPattern, CanArrange, kDesign},
    {IDM_FONT, "", ShowSelection, CanChoose<"font.face">, kSelection},
    {IDM_FONT_SIZE, "", ShowSelection, CanChoose<"font.face">, kSelection},
    {IDM_BACKGROUND_COLOR, "", ShowSelection, CanChange, kSelection},
    {IDM_TEXT_COLOR, "", ShowSelection, CanChange, kSelection},
    {IDM_ALIGN_LEFT, "", SetAlignment, CanChoose<"alignment">, kSelection, kInAllStyles,
     HasAlignment<IDM_ALIGN_LEFT>},
    {IDM_ALIGN_CENTER, "", SetAlignment, CanChoose<"alignment">, kSelection, kInAllStyles,
     HasAlignment<IDM_ALIGN_CENTER>},
    {IDM_ALIGN_RIGHT, "", SetAlignment, CanChoose<"alignment">, kSelection, kInAllStyles,
     HasAlignment<IDM_ALIGN_RIGHT>},
    {IDM_ALIGN_JUSTIFY, "", SetAlignment, CanChoose<"alignment">, kSelection, kInAllStyles,
     HasAlignment<IDM_ALIGN_JUSTIFY>},
    {IDM_TEXT_BLACK, "", SetBlack, CanChange, kDesign, kNotInRichText},
    {IDM_SEND_ALIGN_LEFT, "", SetAlignmentOf<IDM_ALIGN_LEFT>, CanChoose<"alignment">, kDesign},
    {IDM_SEND_ALIGN_RIGHT, "", SetAlignmentOf<IDM_ALIGN_RIGHT>, CanChoose<"alignment">, kDesign},
    {IDM_SEND_ALIGN_CENTER, "", SetAlignmentOf<IDM_ALIGN_CENTER>, CanChoose<"alignment">, kDesign},
};

constexpr auto kWithBorders = [] {
    std::array<PZV_COMMAND, std::size(kCommands) + std::size(PZV_BORDERS)> commands;
    const auto borders = std::ranges::copy(kCommands, commands.begin()).out;
    std::ranges::transform(PZV_BORDERS, borders, [](const PZV_BORDER& border) {
        const PZV_COMMANDLABEL label(border.title, border.explanation);
        return PZV_COMMAND{border.command, label, SetBorder, CanArrange, kSelection};
    });
    return commands;
}();

}  // namespace

std::span<const PZV_COMMAND> commands::format() {
    return kWithBorders;
}
