#include "dialogs/presentation/zoom.h"
#include "dialogs/rows/governor_settings.h"
#include "host/commands.h"
#include "painter/commands/options.h"
#include "painter/commands/subjects.h"
#include "painter/editing/graph_data.h"
#include "painter/load/crosstab.h"
#include "painter/load/data_source.h"
#include "painter/load/held_objects.h"
#include "painter/load/new_object.h"
#include "painter/toolbars/toolbars.h"

namespace {

using namespace commands;
using enum PZV_STYLE;

void Zoom(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    pzvZoomDialog(painter.designWindow, painter.surface);
    InvalidateRect(painter.designWindow, nullptr, false);
    pzvShowSelectionStatus(painter);
}

void ChooseCustomColors(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    kxDrawColorDlg(painter.designWindow);
}

bool IsReportingTool(Painter painter) {
    return painter.companionMode;
}
void AskGovernor(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    pzvReportGovernorDlg(painter.designWindow, painter.app);
}

void DefineCrosstab(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    // An open object saves into its OLE control, which the new definition may take away.
    if (pzvCloseHeldObjects(painter)) pzvCrosstabDialog(painter);
}

void NameColumns(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    painter.namesColumns = !painter.namesColumns;
}
bool NamesColumns(Painter painter) {
    return painter.namesColumns;
}

bool HasProcedure(Painter painter) {
    return painter.object && painter.object->table.dataSource == ZVE_DATASOURCE::PROCEDURE;
}
// What no SELECT gives is described in the view of the columns, and by a crosstab's own dialog. Once that
// view is there, what is left to change is a procedure's call.
bool CanEditDataSource(Painter painter) {
    return HasSelect(painter) || HasProcedure(painter) || painter.style() == CROSSTAB ||
           pzvIsCommandEnabled(painter, *pzvFindCommand(IDM_COLUMN_SPECIFICATIONS));
}
void EditDataSource(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    const PZV_COMMAND& columns = *pzvFindCommand(IDM_COLUMN_SPECIFICATIONS);
    if (HasSelect(painter))
        pzvEditDataSource(painter);
    else if (painter.style() == CROSSTAB)
        DefineCrosstab(painter, command);
    else if (HasProcedure(painter) && !pzvIsCommandEnabled(painter, columns))
        pzvEditDataSource(painter);
    else
        columns.run(painter, {IDM_COLUMN_SPECIFICATIONS});
}

bool IsGraph(Painter painter) {
    return painter.object && painter.object->graphOnly;
}
// Its rows show when the person has said what of them.
void AskNewGraphData(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    const HWND document = painter.documentWindow;
    pzvAskNewGraphData(painter, painter.object->graphOnly);
    const PZV_PAINTER* left = pzvPainterOf(document);
    if (left && pzvPreviewOnNew(*left)) PostMessage(document, WM_COMMAND, IDM_SHOW_WITH_DATA, 0);
}

constexpr PZV_COMMAND kCommands[] = {
    {IDM_DATA_SOURCE, "&Data Source...", EditDataSource, CanEditDataSource, kDialog, kNotInComposite},
    {IDM_CROSSTAB_20009, "Cross&tab...", DefineCrosstab, kWhenLoaded, kDialog, OnlyIn({CROSSTAB})},
    {IDM_CROSSTAB_3098, "", DefineCrosstab, kWhenLoaded, kDialog, OnlyIn({CROSSTAB})},
    {IDM_NEW_GRAPH_DATA, "", AskNewGraphData, IsGraph, kDialog},
    {IDM_CUSTOM_COLORS, "&Custom Colors...", ChooseCustomColors, kWhenLoaded, kDialog, kNotInRichText},
    // Also before there is an object: its columns may have to be described.
    {IDM_NAME_COLUMNS, "", NameColumns, Always, kNoTraits, kInAllStyles, NamesColumns},
    {IDM_OPTIONS, "&Options...", pzvOptionsCommand, kWhenLoaded, kDialog},
    {IDM_QUERY_GOVERNOR, "&Query Governor...", AskGovernor, IsReportingTool, kDialog},
    {IDM_ZOOM_20012, "&Zoom...", Zoom, kWhenLoaded, kDesign | kDialog, kNotInRichText},
    {IDM_ZOOM_1450, "", Zoom, kWhenLoaded, kDesign | kDialog, kNotInRichText},
    {IDM_ZOOM_2304, "", Zoom, kWhenLoaded, kDesign | kDialog, kNotInRichText},
};

}  // namespace

std::span<const PZV_COMMAND> commands::design() {
    return kCommands;
}
