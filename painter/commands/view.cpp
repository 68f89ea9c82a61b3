#include <algorithm>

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
    {3155, PZVIEW_DESIGN},   {3158, PZVIEW_PREVIEW}, {3159, PZVIEW_COLUMNS},    {3160, PZVIEW_DATA},
    {3161, PZVIEW_CONTROLS}, {3162, PZVIEW_XML},     {3156, PZVIEW_PROPERTIES}, {20024, PZVIEW_PROPERTIES},
};

const char* ViewOf(unsigned command) {
    const auto found = std::ranges::find(kViewCommands, command, &ViewCommand::command);
    return found == std::end(kViewCommands) ? nullptr : found->view;
}

bool CanShowView(Painter painter, unsigned command) {
    constexpr unsigned kBringsForward = 20024;
    const char* view = ViewOf(command);
    return painter.object && pzvAsk(pzvPublisherOf(painter), PZVOC_HASVIEW, reinterpret_cast<WPARAM>(view)) &&
           (command == kBringsForward || !pzvIsViewOpen(pzvPublisherOf(painter), view));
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

constexpr PZV_COMMAND kCommands[] = {
    {3155, nullptr},  // the design view is always there
    {3158, ShowView, CanShow<3158>},
    {3159, ShowView, CanShow<3159>, pzvStyles({CROSSTAB, COMPOSITE})},
    {3160, ShowView, CanShow<3160>, pzvStyles({CROSSTAB, COMPOSITE})},
    {3161, ShowView, CanShow<3161>, kRichText},
    {3162, ShowView, CanShow<3162>},
    {3156, ShowView, CanShow<3156>, kRichText},
    {20024, ShowView, CanShow<20024>, kRichText},
};

}  // namespace

std::span<const PZV_COMMAND> commands::view() {
    return kCommands;
}
