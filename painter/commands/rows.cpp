#include "painter/commands/subjects.h"
#include "painter/editing/edit.h"
#include "propmodel/propmodel.h"

namespace {

using namespace commands;
using enum PZV_STYLE;

constexpr unsigned kNoRows = pzvStyles({LABEL, GRAPH, OLE});

bool HasSelect(Painter painter) {
    return painter.object && painter.object->table.dataSource == ZVE_DATASOURCE::SELECT;
}
bool HasOneRowPerDetail(Painter painter) {
    return painter.object && painter.object->rowsPerDetail <= 1;
}
bool HasGroups(Painter painter) {
    return painter.object && !painter.object->groups.empty();
}
bool RetrievesAsNeeded(Painter painter) {
    return painter.object && painter.object->table.retrieveAsNeeded;
}
bool StoresOnDisk(Painter painter) {
    return painter.object && painter.object->table.storedOnDisk;
}

bool IsPreviewed(Painter painter) {
    return pzvIsViewOpen(pzvPublisherOf(painter), PZVIEW_PREVIEW);
}
bool CanRetrieve(Painter painter) {
    return HasSelect(painter) && IsPreviewed(painter);
}

void RunInPreview(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    pzvPublisherOf(painter).Publish(nullptr, PZVE_COMMAND, reinterpret_cast<WPARAM>(&command), 0);
}

void ToggleRowsOption(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    constexpr unsigned kAsNeeded = 3087;
    const PZV_TABLEDEF& table = painter.object->table;
    pzvEditDesign(painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
        if (command.command == kAsNeeded)
            object.need(zve::Section::TABLE).set("retrieve.asneeded", table.retrieveAsNeeded ? "no" : "yes");
        else
            object.need(zve::Section::TABLE).set("data.storage", table.storedOnDisk ? "memory" : "disk");
    });
}

void EditGroup(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    const unsigned group = (command.command - PZVCMD_FIRSTGROUP) / 2;
    if (group >= painter.object->groups.size()) return;
    painter.contextGroup = static_cast<int>(group);
    painter.contextBand = painter.object->groups[group].header;
    painter.registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_PROPERTIES);
    pzvPublishBandSelection(painter, painter.contextBand);
}

constexpr PZV_COMMAND kCommands[] = {
    {1994, RunInPreview, CanRetrieve},                                      // Retrieve
    {1998, RunInPreview, CanRetrieve},                                      // Cancel, in its place meanwhile
    {2130, nullptr, nullptr, kComposite},                                   // Filter
    {2136, nullptr, nullptr, kComposite},                                   // Sort
    {3082, nullptr, HasOneRowPerDetail, kNoRows | kComposite | kRichText},  // Suppress Repeating Values
    {3087, ToggleRowsOption, nullptr, pzvStyles({CROSSTAB, COMPOSITE}), RetrievesAsNeeded},
    {3088, ToggleRowsOption, nullptr, 0, StoresOnDisk},
    {3137, nullptr, HasSelect},                                             // Prompt for Criteria
    {3068, nullptr, nullptr, kNoRows | pzvStyles({CROSSTAB, COMPOSITE})},   // Update Properties
    {3070, nullptr, nullptr, kNoRows | pzvStyles({CROSSTAB})},              // Stored Procedure Update
    {3350, nullptr, HasOneRowPerDetail, kNoRows | kComposite | kRichText},  // Create Group
    {3023},                                                                 // Delete Group
    {3351},  // the same of a group by its number
    {3352, EditGroup, HasGroups},
    {1546},                             // Insert Row
    {1934},                             // Delete Row
    {1996},                             // Save Changes to Database
    {2000, RunInPreview, IsPreviewed},  // pages: first, next, prior, last
    {2002, RunInPreview, IsPreviewed},
    {2004, RunInPreview, IsPreviewed},
    {2006, RunInPreview, IsPreviewed},
};

}  // namespace

std::span<const PZV_COMMAND> commands::rows() {
    return kCommands;
}
