#include "host/commands.h"
#include "painter/commands/subjects.h"
#include "painter/editing/aggregate.h"
#include "painter/editing/place_tool.h"
#include "painter/editing/rich_text_design.h"
#include "painter/selection/selection.h"

namespace {

using namespace commands;
using enum PZV_STYLE;

constexpr unsigned kNoAggregates = pzvStyles({LABEL, GRAPH, COMPOSITE, OLE, RICHTEXT});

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
    {IDM_SELECT_POINTER, "", ChooseTool<PZV_KIND::POINTER>, HasTools, 0, HasTool<PZV_KIND::POINTER>, kTool},
    {IDM_TEXT, "&Text", ChooseTool<PZV_KIND::TEXT>, nullptr, kRichText, HasTool<PZV_KIND::TEXT>, kTool},
    {IDM_COLUMN, "&Column", ChooseTool<PZV_KIND::COLUMN>, nullptr, pzvStyles({CROSSTAB, COMPOSITE}),
     HasTool<PZV_KIND::COLUMN>, kTool},
    {IDM_COMPUTED_FIELD, "Computed &Field", ChooseTool<PZV_KIND::COMPUTE>, nullptr, kComposite,
     HasTool<PZV_KIND::COMPUTE>, kTool},
    {IDM_PICTURE, "P&icture", ChooseTool<PZV_KIND::BITMAP>, nullptr, 0, HasTool<PZV_KIND::BITMAP>, kTool},
    {IDM_LINE, "&Line", ChooseTool<PZV_KIND::LINE>, nullptr, kRichText, HasTool<PZV_KIND::LINE>, kTool},
    {IDM_OVAL, "O&val", ChooseTool<PZV_KIND::ELLIPSE>, nullptr, kRichText, HasTool<PZV_KIND::ELLIPSE>, kTool},
    {IDM_RECTANGLE, "&Rectangle", ChooseTool<PZV_KIND::RECTANGLE>, nullptr, kRichText,
     HasTool<PZV_KIND::RECTANGLE>, kTool},
    {IDM_ROUND_RECTANGLE, "Ro&und Rectangle", ChooseTool<PZV_KIND::ROUNDRECTANGLE>, nullptr, kRichText,
     HasTool<PZV_KIND::ROUNDRECTANGLE>, kTool},
    {IDM_GROUP_BOX, "Group Bo&x", ChooseTool<PZV_KIND::GROUPBOX>, nullptr, kRichText,
     HasTool<PZV_KIND::GROUPBOX>, kTool},
    {IDM_BUTTON, "&Button", ChooseTool<PZV_KIND::BUTTON>, nullptr, kRichText, HasTool<PZV_KIND::BUTTON>,
     kTool},
    {IDM_GRAPH, "&Graph", ChooseTool<PZV_KIND::GRAPH>, nullptr, pzvStyles({COMPOSITE, RICHTEXT}),
     HasTool<PZV_KIND::GRAPH>, kTool},
    {IDM_REPORT, "R&eport", ChooseTool<PZV_KIND::REPORT>, nullptr, pzvStyles({LABEL, CROSSTAB, RICHTEXT}),
     HasTool<PZV_KIND::REPORT>, kTool},
    {IDM_OLE_OBJECT, "&OLE Object", ChooseTool<PZV_KIND::OLE>, nullptr, kRichText, HasTool<PZV_KIND::OLE>,
     kTool},
    {IDM_OLE_DATABASE_BLOB, "OLE &Database Blob", ChooseTool<PZV_KIND::TABLEBLOB>, nullptr,
     pzvStyles({CROSSTAB, COMPOSITE, RICHTEXT}), HasTool<PZV_KIND::TABLEBLOB>, kTool},
    {IDM_SUM, "Su&m", Aggregate, nullptr, kNoAggregates, nullptr, kSelection},
    {IDM_COUNT, "Cou&nt", Aggregate, nullptr, kNoAggregates, nullptr, kSelection},
    {IDM_AVERAGE, "&Average", Aggregate, nullptr, kNoAggregates, nullptr, kSelection},
    OpensDialog({IDM_FUNCTION, "&Function...", LeaveToHost, HasValues, kNoAggregates, nullptr, kSelection}),
    {IDM_PAGE_N_OF_N, "&Page n of n", ChooseTool<PZV_KIND::PAGE>, nullptr, 0, HasTool<PZV_KIND::PAGE>, kTool},
    {IDM_TODAY, "Toda&y()", ChooseTool<PZV_KIND::TODAY>, nullptr, 0, HasTool<PZV_KIND::TODAY>, kTool},
    {IDM_FILE, "File", InsertFile, IsRichText, ~kRichText, nullptr, kDesign},
    // The same in the menu of a rich text.
    OpensDialog({IDM_INSERT_FILE, "&Insert File...", InsertFile, IsRichText, ~kRichText, nullptr, kDesign}),
    OpensDialog({IDM_INSERT_FILE_IN_HEADER, "", InsertFileInto, IsRichText, ~kRichText, nullptr, kDesign}),
    OpensDialog({IDM_INSERT_FILE_IN_FOOTER, "", InsertFileInto, IsRichText, ~kRichText, nullptr, kDesign}),
};

}  // namespace

std::span<const PZV_COMMAND> commands::insert() {
    return kCommands;
}
