#include "host/commands.h"
#include "painter/commands/subjects.h"
#include "painter/editing/aggregate.h"
#include "painter/editing/place_tool.h"
#include "painter/editing/rich_text_design.h"
#include "painter/selection/selection.h"

namespace {

using namespace commands;
using enum PZV_STYLE;

constexpr unsigned kNoAggregates = NotIn({LABEL, GRAPH, COMPOSITE, OLE, RICHTEXT});

template <PZV_KIND Tool>
bool HasTool(Painter painter) {
    return painter.tool == Tool;
}

// Clicks number the columns in tab-order mode.
bool HasTools(Painter painter) {
    return painter.object && !painter.tabOrderMode;
}

// What people choose next, such as a font, is for the new control.
template <PZV_KIND Tool>
void ChooseTool(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    pzvChooseTool(painter, Tool);
    if (Tool > PZV_KIND::POINTER) pzvClearSelection(painter);
}

void Aggregate(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    pzvAddAggregateFields(painter, command.command == IDM_SUM     ? "sum"
                                   : command.command == IDM_COUNT ? "count"
                                                                  : "avg");
}

void InsertFile(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    const auto richText = painter.object->richText;
    richText->insertFile();
}

// Their numbers follow each other as the parts of a text do.
void InsertFileInto(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    const auto richText = painter.object->richText;
    if (richText->choosePart(command.command - IDM_INSERT_FILE)) richText->insertFile();
}

constexpr PZV_COMMAND kCommands[] = {
    {IDM_SELECT_POINTER, "", ChooseTool<PZV_KIND::POINTER>, HasTools, kTool, kInAllStyles,
     HasTool<PZV_KIND::POINTER>},
    {IDM_TEXT, "&Text", ChooseTool<PZV_KIND::TEXT>, kWhenLoaded, kTool, kNotInRichText,
     HasTool<PZV_KIND::TEXT>},
    {IDM_COLUMN, "&Column", ChooseTool<PZV_KIND::COLUMN>, kWhenLoaded, kTool, NotIn({CROSSTAB, COMPOSITE}),
     HasTool<PZV_KIND::COLUMN>},
    {IDM_COMPUTED_FIELD, "Computed &Field", ChooseTool<PZV_KIND::COMPUTE>, kWhenLoaded, kTool,
     kNotInComposite, HasTool<PZV_KIND::COMPUTE>},
    {IDM_PICTURE, "P&icture", ChooseTool<PZV_KIND::BITMAP>, kWhenLoaded, kTool, kInAllStyles,
     HasTool<PZV_KIND::BITMAP>},
    {IDM_LINE, "&Line", ChooseTool<PZV_KIND::LINE>, kWhenLoaded, kTool, kNotInRichText,
     HasTool<PZV_KIND::LINE>},
    {IDM_OVAL, "O&val", ChooseTool<PZV_KIND::ELLIPSE>, kWhenLoaded, kTool, kNotInRichText,
     HasTool<PZV_KIND::ELLIPSE>},
    {IDM_RECTANGLE, "&Rectangle", ChooseTool<PZV_KIND::RECTANGLE>, kWhenLoaded, kTool, kNotInRichText,
     HasTool<PZV_KIND::RECTANGLE>},
    {IDM_ROUND_RECTANGLE, "Ro&und Rectangle", ChooseTool<PZV_KIND::ROUNDRECTANGLE>, kWhenLoaded, kTool,
     kNotInRichText, HasTool<PZV_KIND::ROUNDRECTANGLE>},
    {IDM_GROUP_BOX, "Group Bo&x", ChooseTool<PZV_KIND::GROUPBOX>, kWhenLoaded, kTool, kNotInRichText,
     HasTool<PZV_KIND::GROUPBOX>},
    {IDM_BUTTON, "&Button", ChooseTool<PZV_KIND::BUTTON>, kWhenLoaded, kTool, kNotInRichText,
     HasTool<PZV_KIND::BUTTON>},
    {IDM_GRAPH, "&Graph", ChooseTool<PZV_KIND::GRAPH>, kWhenLoaded, kTool, NotIn({COMPOSITE, RICHTEXT}),
     HasTool<PZV_KIND::GRAPH>},
    {IDM_REPORT, "R&eport", ChooseTool<PZV_KIND::REPORT>, kWhenLoaded, kTool,
     NotIn({LABEL, CROSSTAB, RICHTEXT}), HasTool<PZV_KIND::REPORT>},
    {IDM_OLE_OBJECT, "&OLE Object", ChooseTool<PZV_KIND::OLE>, kWhenLoaded, kTool, kNotInRichText,
     HasTool<PZV_KIND::OLE>},
    {IDM_OLE_DATABASE_BLOB, "OLE &Database Blob", ChooseTool<PZV_KIND::TABLEBLOB>, kWhenLoaded, kTool,
     NotIn({CROSSTAB, COMPOSITE, RICHTEXT}), HasTool<PZV_KIND::TABLEBLOB>},
    {IDM_SUM, "Su&m", Aggregate, kWhenLoaded, kSelection, kNoAggregates},
    {IDM_COUNT, "Cou&nt", Aggregate, kWhenLoaded, kSelection, kNoAggregates},
    {IDM_AVERAGE, "&Average", Aggregate, kWhenLoaded, kSelection, kNoAggregates},
    {IDM_FUNCTION, "&Function...", LeaveToHost, HasValues, kSelection | kDialog, kNoAggregates},
    {IDM_PAGE_N_OF_N, "&Page n of n", ChooseTool<PZV_KIND::PAGE>, kWhenLoaded, kTool, kInAllStyles,
     HasTool<PZV_KIND::PAGE>},
    {IDM_TODAY, "Toda&y()", ChooseTool<PZV_KIND::TODAY>, kWhenLoaded, kTool, kInAllStyles,
     HasTool<PZV_KIND::TODAY>},
    {IDM_FILE, "File", InsertFile, IsRichText, kDesign, kOnlyInRichText},
    // The same in the menu of a rich text.
    {IDM_INSERT_FILE, "&Insert File...", InsertFile, IsRichText, kDesign | kDialog, kOnlyInRichText},
    {IDM_INSERT_FILE_IN_HEADER, "", InsertFileInto, IsRichText, kDesign | kDialog, kOnlyInRichText},
    {IDM_INSERT_FILE_IN_FOOTER, "", InsertFileInto, IsRichText, kDesign | kDialog, kOnlyInRichText},
};

}  // namespace

std::span<const PZV_COMMAND> commands::insert() {
    return kCommands;
}
