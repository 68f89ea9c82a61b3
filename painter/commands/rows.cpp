#include "control/control.h"
#include "control/kept_reports.h"
#include "dialogs/columns/column_specifications.h"
#include "dialogs/columns/expression.h"
#include "dialogs/datasource/prompt_for_criteria.h"
#include "dialogs/presentation/sort_and_group.h"
#include "engine/iterator/lists.h"
#include "host/commands.h"
#include "painter/commands/subjects.h"
#include "painter/editing/edit.h"
#include "painter/editing/group_order.h"
#include "painter/editing/groups.h"
#include "painter/editing/new_control.h"
#include "painter/editing/suppressed.h"
#include "painter/editing/table_columns.h"
#include "painter/load/updates.h"
#include "painter/object/messages.h"
#include "painter/selection/selection.h"
#include "painter/toolbars/toolbars.h"
#include "propmodel/follow.h"
#include "propmodel/propmodel.h"
#include "resources/texts.h"

namespace {

using namespace commands;
using enum PZV_STYLE;

constexpr unsigned kNoRows = NotIn({LABEL, GRAPH, OLE});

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
// Of several views with rows the active one's change and turn their pages.
template <unsigned Command>
bool IsActiveViews(Painter painter) {
    return pzvAsk(pzvPublisherOf(painter), PZVE_ROWS35032, Command) != 0;
}
template <unsigned Command>
bool IsPreviews(Painter painter) {
    return IsPreviewed(painter) && !IsActiveViews<Command>(painter);
}
bool CanRetrieve(Painter painter) {
    const bool hasSource = painter.object && (painter.style() == PZV_STYLE::COMPOSITE ||
                                              !painter.object->table.retrieve.empty());
    return hasSource && (IsPreviewed(painter) || IsActiveViews<IDM_RETRIEVE>(painter));
}

void RunInView(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    pzvPublisherOf(painter).Publish(nullptr, PZVE_COMMAND, reinterpret_cast<WPARAM>(&command), 0);
}

// Why nothing shows; empty: it does, or the person cancelled it.
std::string OpenAsHtml(HWND preview) {
    constexpr LRESULT kNotWritten = -1;
    if (!preview) return pzvFormatFromId(texts::kNoRows);
    if (!zveAskForReports(preview)) return {};
    const std::string path = GetTempPath() + "zvhtml.htm";
    const LRESULT saved =
        zveSendMessage(preview, ZVEM_SAVE_ROWS, ZVE_SAVED_HTML, reinterpret_cast<LPARAM>(path.c_str()));
    if (saved == kNotWritten) return zveLastMessage(preview);
    return saved || OpenInViewer(path) ? std::string() : pzvFormatFromId(texts::kNoHtmlViewer);
}

void ShowAsHtml(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    const auto preview = reinterpret_cast<HWND>(pzvAsk(pzvPublisherOf(painter), PZVE_PREVIEW));
    const std::string reason = OpenAsHtml(preview);
    if (!reason.empty()) MessageBox(painter.documentWindow, reason, painter.title, MB_ICONEXCLAMATION);
}

void ToggleRowsOption(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    const PZV_TABLEDEF& table = painter.object->table;
    pzvEditDesign(painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
        if (command.command == IDM_ROWS_AS_NEEDED)
            object.need(zve::Section::TABLE).set("retrieve.asneeded", table.retrieveAsNeeded ? "no" : "yes");
        else
            object.need(zve::Section::TABLE).set("data.storage", table.storedOnDisk ? "memory" : "disk");
    });
}

// As the design says already: what people typed may belong elsewhere by now.
void ArrangeRows(const PZV_PAINTER& painter) {
    const PZV_TABLEDEF& table = painter.object->table;
    if (!table.filter.empty() || !table.sort.empty()) pzvAsk(pzvPublisherOf(painter), PZVE_ARRANGEROWS);
}

void Filter(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    const std::optional<std::string> filter =
        pzvRunFilterDialog(painter, [&](const std::string& text) { return pzvRepeats(painter, text); });
    if (!filter) return;
    if (*filter == painter.object->table.filter) return ArrangeRows(painter);
    pzvEditDesign(painter, PZVSTEP_CHANGE,
                  [&](zve::Object& object) { object.need(zve::Section::TABLE).set("filter", *filter); });
}

void PromptForCriteria(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    std::vector<PZV_PROMPTCOLUMN> columns;
    for (const PZV_TABLECOLUMN& column : painter.object->table.columns)
        if (pzvIsCriteriaColumn(column.dbName))
            columns.push_back({column.number, column.name, column.criteriaDialog});
    const std::vector<PZV_PROMPTCOLUMN> before = columns;
    if (!pzvPromptColumnsDialog(painter.designWindow, columns) || columns == before) return;
    pzvEditDesign(painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
        for (const PZV_PROMPTCOLUMN& column : columns) {
            const auto place = static_cast<std::size_t>(column.number) - 1;
            zve::Element& changed = object.need(zve::Section::TABLE).children.at(place);
            if (changed.flag("criteria.dialog") != column.isPrompted)
                changed.set("criteria.dialog", column.isPrompted ? "yes" : "no");
        }
    });
}

void EditUpdateProperties(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    pzvEditUpdateProperties(painter);
}
void EditUpdateProcedures(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    pzvEditUpdateProcedures(painter);
}

void Sort(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    std::vector<ZVE_SORTKEY> keys = painter.object->table.sort;
    if (!pzvSortColumnsDialog(painter, painter.designWindow, keys)) return;
    if (keys == painter.object->table.sort) return ArrangeRows(painter);
    pzvSetSort(painter, keys);
    pzvOrderChanged(painter);
}

void SuppressRepeatingValues(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    pzvClearSelection(painter);
    const zve::Element* list = painter.object->source->object.first(zve::Section::SPARSE);
    const std::string before(list ? list->value("names") : "");
    std::vector<std::string> names = pzvSuppressedNames(painter, before);
    if (!pzvSparseDialog(painter.designWindow, pzvSuppressibleNames(painter), names)) return;
    const std::string after = pzvSuppressionText(names);
    if (after == before) return;
    pzvEditDesign(painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
        if (after.empty())
            std::erase_if(object.elements, [](const zve::Element& element) {
                return element.section == zve::Section::SPARSE;
            });
        else
            object.need(zve::Section::SPARSE).set("names", after);
    });
}

// ---- Groups ----

void ShowGroup(PZV_PAINTER& painter, std::size_t group) {
    if (group >= painter.object->groups.size()) return;
    painter.contextGroup = static_cast<int>(group);
    painter.contextBand = painter.object->groups[group].header;
    pzvClearSelection(painter);
    painter.selectedBand = painter.contextBand;
    painter.registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_PROPERTIES);
    pzvPublishBandSelection(painter, painter.selectedBand);
    pzvShowSelectionStatus(painter);
}

std::size_t GroupOfCommand(const PZV_COMMANDRECORD& command) {
    return (command.command - PZVCMD_FIRSTGROUP) / 2;
}

void EditGroup(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    ShowGroup(painter, GroupOfCommand(command));
}

void CreateGroup(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    std::vector<std::string> by;
    if (!pzvGroupColumnsDialog(painter, painter.designWindow, by)) return;
    pzvCreateGroup(painter, by);
    ShowGroup(painter, painter.object->groups.size() - 1);
    pzvOrderChanged(painter);
}

void DeleteGroupAt(PZV_PAINTER& painter, std::size_t group) {
    pzvDeleteGroup(painter, group);
    pzvSelectObjectProperties(painter);
    pzvOrderChanged(painter);
}
void DeleteGroup(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    if (GroupOfCommand(command) < painter.object->groups.size())
        DeleteGroupAt(painter, GroupOfCommand(command));
}

bool HasContextGroup(Painter painter) {
    return painter.object && painter.contextGroup >= 0;
}
void DeleteContextGroup(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    DeleteGroupAt(painter, static_cast<std::size_t>(painter.contextGroup));
}

void EditColumns(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    const auto rows = pzvColumnSpecificationsDialog(painter);
    if (!rows) return;
    pzvEdit(painter, PZVSTEP_CHANGE, {}, [&] {
        for (const PZV_COLUMNROW& row : *rows) {
            pzvSetTableColumn(painter, row.number, "initial", row.initial);
            pzvSetTableColumn(painter, row.number, "validation", row[PZVCELL_VALIDATION]);
            pzvSetTableColumn(painter, row.number, "validationmsg", row[PZVCELL_MESSAGE]);
        }
    });
}

constexpr PZV_COMMAND kCommands[] = {
    {IDM_COLUMN_LIST, "", EditColumns, kWhenLoaded, kNoTraits, NotIn({CROSSTAB, COMPOSITE})},
    // The frame runs it: its grid is the data view's.
    {IDM_RETAINED_DATA, PZV_COMMANDLABEL("", "Specify data to be saved with definition."), RunInView,
     kWhenLoaded, kDialog, NotIn({CROSSTAB, COMPOSITE})},
    {IDM_RETRIEVE, {"&Retrieve", 'R', kCtrl}, RunInView, CanRetrieve},
    {IDM_CANCEL_RETRIEVE, "", RunInView, CanRetrieve},  // Cancel, in its place meanwhile
    {IDM_FILTER, "&Filter...", Filter, kWhenLoaded, kDialog, kNotInComposite},
    {IDM_SORT, "&Sort...", Sort, kWhenLoaded, kDialog, kNotInComposite},
    {IDM_SUPPRESS_REPEATING_VALUES,
     PZV_COMMANDLABEL("Suppress Repeating &Values...", "Specify suppress repeating values list"),
     SuppressRepeatingValues, HasOneRowPerDetail, kDialog, kNoRows | kNotInComposite | kNotInRichText},
    {IDM_ROWS_AS_NEEDED, "Rows As &Needed", ToggleRowsOption, kWhenLoaded, kNoTraits,
     NotIn({CROSSTAB, COMPOSITE}), RetrievesAsNeeded},
    {IDM_ROWS_TO_DISK, "Rows to &Disk", ToggleRowsOption, kWhenLoaded, kNoTraits, kInAllStyles, StoresOnDisk},
    {IDM_PROMPT_FOR_CRITERIA,
     PZV_COMMANDLABEL("Prompt for &Criteria...",
                      "Specify columns to prompt for selection criteria when retrieving data."),
     PromptForCriteria, HasSelect, kDialog},
    {IDM_UPDATE_PROPERTIES, "Update &Properties...", EditUpdateProperties, kWhenLoaded, kDialog,
     kNoRows | NotIn({CROSSTAB, COMPOSITE})},
    {IDM_STORED_PROCEDURE_UPDATE, "S&tored Procedure Update...", EditUpdateProcedures, kWhenLoaded, kDialog,
     kNoRows | NotIn({CROSSTAB, COMPOSITE})},
    {IDM_CREATE_GROUP, "Create &Group...", CreateGroup, HasOneRowPerDetail, kDialog,
     kNoRows | kNotInComposite | kNotInRichText},
    {IDM_DELETE_3023, "&Delete", DeleteContextGroup, HasContextGroup},
    {IDM_DELETE_GROUP, "1", DeleteGroup, HasGroups},  // the same of a group by its number
    {IDM_EDIT_GROUP, "1...", EditGroup, HasGroups, kDialog},
    {IDM_ROW, "Row", RunInView, IsActiveViews<IDM_ROW>},
    {IDM_DELETE_ROW, "Delete Row", RunInView, IsActiveViews<IDM_DELETE_ROW>},
    {IDM_DELETE_ALL_ROWS, "Delete All Rows", RunInView, IsActiveViews<IDM_DELETE_ALL_ROWS>},
    {IDM_UPDATE, "&Update", RunInView, IsPreviews<IDM_UPDATE>},
    {IDM_IMPORT, "&Import...", RunInView, IsPreviews<IDM_IMPORT>, kDialog},
    {IDM_DESCRIBED, "Descri&bed...", RunInView, IsPreviewed, kDialog},
    {IDM_SAVE_ROWS_AS, "Save &Rows As...", RunInView, IsPreviewed, kDialog},
    {IDM_SEND, "S&end...", RunInView, IsPreviewed, kDialog},
    {IDM_PRINT_PREVIEW, "Print Pre&view", RunInView, IsPreviewed},
    {IDM_PRINT_PREVIEW_RULERS, "Print Preview R&ulers", RunInView, IsPreviewed},
    {IDM_PRINT_PREVIEW_ZOOM, "Print Preview &Zoom...", RunInView, IsPreviewed, kDialog},
    {IDM_HEADER_FOOTER, "Header/&Footer", RunInView, IsPreviewed, kNoTraits, kOnlyInRichText},
    {IDM_HTML_PREVIEW, "&HTML Preview", ShowAsHtml, IsPreviewed, kDialog, NotIn({COMPOSITE, OLE})},
    {IDM_FIRST_PAGE, "", RunInView, IsActiveViews<IDM_FIRST_PAGE>},  // pages: first, next, prior, last
    {IDM_NEXT_PAGE, "", RunInView, IsActiveViews<IDM_NEXT_PAGE>},
    {IDM_PRIOR_PAGE, "", RunInView, IsActiveViews<IDM_PRIOR_PAGE>},
    {IDM_LAST_PAGE, "", RunInView, IsActiveViews<IDM_LAST_PAGE>},
};

}  // namespace

std::span<const PZV_COMMAND> commands::rows() {
    return kCommands;
}
