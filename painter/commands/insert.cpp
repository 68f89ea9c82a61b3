#include "painter/commands/subjects.h"
#include "painter/editing/aggregate.h"
#include "painter/editing/letter_design.h"
#include "painter/editing/place_tool.h"

namespace {

using namespace commands;
using enum PZV_STYLE;

constexpr unsigned kNoAggregates = pzvStyles({LABEL, GRAPH, COMPOSITE, OLE, RICHTEXT});

template <PZV_KIND Tool>
bool HasTool(Painter painter) {
    return painter.tool == Tool;
}

template <PZV_KIND Tool>
void TakeTool(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    pzvTakeTool(painter, Tool);
}

void Aggregate(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) {
    constexpr unsigned kSum = 1744;
    constexpr unsigned kCount = 1796;
    pzvAddAggregateFields(painter, command.command == kSum     ? "sum"
                                   : command.command == kCount ? "count"
                                                               : "avg");
}

void InsertFile(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    const auto letter = painter.object->letter;
    letter->insertFile();
}

constexpr PZV_COMMAND kCommands[] = {
    {1386, TakeTool<PZV_KIND::POINTER>, nullptr, 0, HasTool<PZV_KIND::POINTER>, TOOL},
    {1420, TakeTool<PZV_KIND::TEXT>, nullptr, kRichText, HasTool<PZV_KIND::TEXT>, TOOL},  // Text
    {1742, TakeTool<PZV_KIND::COLUMN>, nullptr, pzvStyles({CROSSTAB, COMPOSITE}), HasTool<PZV_KIND::COLUMN>,
     TOOL},  // Column
    {1738, TakeTool<PZV_KIND::COMPUTE>, nullptr, kComposite, HasTool<PZV_KIND::COMPUTE>,
     TOOL},                                                                               // Computed Field
    {1436, TakeTool<PZV_KIND::BITMAP>, nullptr, 0, HasTool<PZV_KIND::BITMAP>, TOOL},      // Picture
    {1398, TakeTool<PZV_KIND::LINE>, nullptr, kRichText, HasTool<PZV_KIND::LINE>, TOOL},  // Line
    {1404, TakeTool<PZV_KIND::ELLIPSE>, nullptr, kRichText, HasTool<PZV_KIND::ELLIPSE>, TOOL},  // Oval
    {1410, TakeTool<PZV_KIND::RECTANGLE>, nullptr, kRichText, HasTool<PZV_KIND::RECTANGLE>,
     TOOL},  // Rectangle
    {1412, TakeTool<PZV_KIND::ROUNDRECTANGLE>, nullptr, kRichText, HasTool<PZV_KIND::ROUNDRECTANGLE>,
     TOOL},  // Round Rectangle
    {1394, TakeTool<PZV_KIND::GROUPBOX>, nullptr, kRichText, HasTool<PZV_KIND::GROUPBOX>, TOOL},  // Group Box
    {1392, TakeTool<PZV_KIND::BUTTON>, nullptr, kRichText, HasTool<PZV_KIND::BUTTON>, TOOL},      // Button
    {1432, TakeTool<PZV_KIND::GRAPH>, nullptr, pzvStyles({COMPOSITE, RICHTEXT}), HasTool<PZV_KIND::GRAPH>,
     TOOL},  // Graph
    {1756, TakeTool<PZV_KIND::REPORT>, nullptr, pzvStyles({LABEL, CROSSTAB, RICHTEXT}),
     HasTool<PZV_KIND::REPORT>, TOOL},                                                  // Report
    {1442, TakeTool<PZV_KIND::OLE>, nullptr, kRichText, HasTool<PZV_KIND::OLE>, TOOL},  // OLE Object
    {1800, TakeTool<PZV_KIND::TABLEBLOB>, nullptr, pzvStyles({CROSSTAB, COMPOSITE, RICHTEXT}),
     HasTool<PZV_KIND::TABLEBLOB>, TOOL},                                           // Database Blob
    {1744, Aggregate, nullptr, kNoAggregates, nullptr, TOOL},                       // Sum
    {1796, Aggregate, nullptr, kNoAggregates, nullptr, TOOL},                       // Count
    {1798, Aggregate, nullptr, kNoAggregates, nullptr, TOOL},                       // Average
    {1748, TakeTool<PZV_KIND::PAGE>, nullptr, 0, HasTool<PZV_KIND::PAGE>, TOOL},    // Page n of n
    {1750, TakeTool<PZV_KIND::TODAY>, nullptr, 0, HasTool<PZV_KIND::TODAY>, TOOL},  // Today()
    {20025, InsertFile, HasLetter, ~kRichText, nullptr, DESIGN},                    // File
    {3124, InsertFile, HasLetter, ~kRichText, nullptr, DESIGN},  // the same in the menu of a letter
};

}  // namespace

std::span<const PZV_COMMAND> commands::insert() {
    return kCommands;
}
