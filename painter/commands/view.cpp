#include <algorithm>

#include "host/commands.h"
#include "painter/commands/subjects.h"
#include "propmodel/follow.h"

namespace {

using namespace commands;
using enum PZV_STYLE;

struct ViewCommand {
    unsigned command;
    const char* view;
};
constexpr ViewCommand kViewCommands[] = {
    {IDM_DESIGN, PZVIEW_DESIGN},
    {IDM_PREVIEW, PZVIEW_PREVIEW},
    {IDM_SHOW_WITH_DATA, PZVIEW_PREVIEW},
    {IDM_SHOW_WITH_DATA_1746, PZVIEW_PREVIEW},
    {IDM_COLUMN_SPECIFICATIONS, PZVIEW_COLUMNS},
    {IDM_DATA, PZVIEW_DATA},
    {IDM_CONTROL_LIST, PZVIEW_CONTROLS},
    {IDM_XML, PZVIEW_XML},
    {IDM_PROPERTIES_3156, PZVIEW_PROPERTIES},
    {IDM_PROPERTIES_20024, PZVIEW_PROPERTIES},
};

const char* ViewOf(unsigned command) {
    const auto found = std::ranges::find(kViewCommands, command, &ViewCommand::command);
    return found == std::end(kViewCommands) ? nullptr : found->view;
}

bool CanShowView(Painter painter, unsigned command) {
    const char* view = ViewOf(command);
    return painter.object && pzvAsk(pzvPublisherOf(painter), PZVOC_HASVIEW, reinterpret_cast<WPARAM>(view)) &&
           (command == IDM_PROPERTIES_20024 || !pzvIsViewOpen(pzvPublisherOf(painter), view));
}
template <unsigned Command>
bool CanShow(Painter painter) {
    return CanShowView(painter, Command);
}

void ShowView(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    const char* view = ViewOf(command.command);
    const bool wasOpen = pzvIsViewOpen(pzvPublisherOf(painter), view);
    painter.registry->QueryService<IVS_PaneManager>()->ShowView(view);
    // One that is open follows the selection anyway.
    if (view == PZVIEW_PROPERTIES && !wasOpen) pzvShowSelectionProperties(painter);
}

// The person goes on where they are.
void ShowWithData(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    const HWND focus = GetFocus();
    ShowView(painter, command);
    if (IsWindowVisible(focus)) SetFocus(focus);
}

constexpr PZV_COMMAND kCommands[] = {
    {IDM_DESIGN, "Design", nullptr},
    {IDM_PREVIEW, "Preview", ShowView, CanShow<IDM_PREVIEW>},
    {IDM_SHOW_WITH_DATA, {"", "Show Zevoform with data"}, ShowWithData},
    {IDM_SHOW_WITH_DATA_1746, "", ShowWithData},
    {IDM_COLUMN_SPECIFICATIONS, "Column Specifications", ShowView, CanShow<IDM_COLUMN_SPECIFICATIONS>,
     kNoTraits, NotIn({CROSSTAB, COMPOSITE})},
    {IDM_DATA, "Data", ShowView, CanShow<IDM_DATA>, kNoTraits, NotIn({CROSSTAB, COMPOSITE})},
    {IDM_CONTROL_LIST, "Control List", ShowView, CanShow<IDM_CONTROL_LIST>, kNoTraits, kNotInRichText},
    {IDM_XML, "XML", ShowView, CanShow<IDM_XML>},
    {IDM_PROPERTIES_3156, "Properties", ShowView, CanShow<IDM_PROPERTIES_3156>, kNoTraits, kNotInRichText},
    {IDM_PROPERTIES_20024, "P&roperties...", ShowView, CanShow<IDM_PROPERTIES_20024>, kNoTraits,
     kNotInRichText},
};

}  // namespace

std::span<const PZV_COMMAND> commands::view() {
    return kCommands;
}
