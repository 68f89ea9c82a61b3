#include <algorithm>
#include <vector>

#include "painter/commands/subjects.h"
#include "painter/selection/selection.h"
#include "painter/toolbars/apply.h"

bool commands::IsRichText(Painter painter) {
    return painter.object && painter.object->richText;
}
bool commands::HasSelect(Painter painter) {
    return painter.object && painter.object->table.dataSource == ZVE_DATASOURCE::SELECT;
}
bool commands::HasSelection(Painter painter) {
    return painter.current != nullptr;
}
bool commands::HasSeveral(Painter painter) {
    return pzvKindOf(painter, painter.current) == PZV_KIND::SELECTION;
}
bool commands::CanArrange(Painter painter) {
    return painter.current && !painter.tabOrderMode && kxDrawZoom(painter.surface, 0) == 100;
}

bool commands::HasValues(Painter painter) {
    return std::ranges::any_of(pzvSelectedControls(painter), [&](const PZV_CONTROL* control) {
        return pzvShownType(painter, *control) != zve::Type::None;
    });
}

void commands::LeaveToHost(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    kxsysSendFrameMessage(painter.app, WM_COMMAND, command.command, 0);
}

std::span<const PZV_COMMAND> pzvCommands() {
    static const std::vector<PZV_COMMAND> all = [] {
        std::vector<PZV_COMMAND> joined;
        for (const auto subject :
             {commands::file, commands::edit, commands::view, commands::insert, commands::format,
              commands::arrange, commands::design, commands::rows, commands::context, commands::heldObjects})
            std::ranges::copy(subject(), std::back_inserter(joined));
        return joined;
    }();
    return all;
}

const PZV_COMMAND* pzvFindCommand(unsigned id) {
    const bool isGroups = id >= PZVCMD_FIRSTGROUP && id < PZVCMD_FIRSTGROUP + 2 * PZVCMD_MOSTGROUPS;
    if (isGroups) id = PZVCMD_FIRSTGROUP + (id - PZVCMD_FIRSTGROUP) % 2;
    const std::span<const PZV_COMMAND> commands = pzvCommands();
    const auto found = std::ranges::find(commands, id, &PZV_COMMAND::id);
    return found == commands.end() ? nullptr : &*found;
}

PZV_STEPS pzvSteps(const PZV_PAINTER& painter) {
    std::string typed;
    const PZV_ANSWER own = pzvAsk(pzvPublisherOf(painter), PZVE_GETSTEPS, reinterpret_cast<WPARAM>(&typed));
    return {own ? *reinterpret_cast<IKX_History*>(own) : *painter.undoStack, std::move(typed)};
}

bool pzvSelectsControls(std::string_view activeView) {
    return activeView.empty() || activeView == PZVIEW_DESIGN || activeView == PZVIEW_CONTROLS;
}

bool pzvIsAnotherViews(const PZV_PAINTER& painter, const PZV_COMMAND& command, std::string_view activeView) {
    if (pzvSelectsControls(activeView)) return false;
    // The preview of a rich text has a text and a selection of its own.
    const unsigned designs = PZVCMD_DESIGN | (commands::IsRichText(painter) ? PZVCMD_TOOL : 0);
    return command.traits & designs;
}

bool pzvIsCommandEnabled(const PZV_PAINTER& painter, const PZV_COMMAND& command) {
    if (!command.run) return false;
    if (painter.object && (command.notInStyles >> static_cast<int>(painter.style()) & 1)) return false;
    return command.enabled ? command.enabled(painter) : painter.object != nullptr;
}
