#include "painter/commands/subjects.h"

namespace {

using namespace commands;
using enum PZV_STYLE;

constexpr unsigned kNoAggregates = pzvStyles({LABEL, GRAPH, COMPOSITE, OLE, RICHTEXT});

template <PZV_KIND Tool>
bool HasTool(Painter painter) {
    return painter.shownTool == Tool;
}

void TakePointer(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    painter.tool = PZV_KIND::POINTER;
}

constexpr PZV_COMMAND kCommands[] = {
    {1386, TakePointer, nullptr, 0, HasTool<PZV_KIND::POINTER>, TOOL},
    {1420, nullptr, nullptr, kRichText, nullptr, TOOL},                                   // Text
    {1742, nullptr, nullptr, pzvStyles({CROSSTAB, COMPOSITE}), nullptr, TOOL},            // Column
    {1738, nullptr, nullptr, kComposite, nullptr, TOOL},                                  // Computed Field
    {1436, nullptr, nullptr, 0, nullptr, TOOL},                                           // Picture
    {1398, nullptr, nullptr, kRichText, nullptr, TOOL},                                   // Line
    {1404, nullptr, nullptr, kRichText, nullptr, TOOL},                                   // Oval
    {1410, nullptr, nullptr, kRichText, nullptr, TOOL},                                   // Rectangle
    {1412, nullptr, nullptr, kRichText, nullptr, TOOL},                                   // Round Rectangle
    {1394, nullptr, nullptr, kRichText, nullptr, TOOL},                                   // Group Box
    {1392, nullptr, nullptr, kRichText, nullptr, TOOL},                                   // Button
    {1432, nullptr, nullptr, pzvStyles({COMPOSITE, RICHTEXT}), nullptr, TOOL},            // Graph
    {1756, nullptr, nullptr, pzvStyles({LABEL, CROSSTAB, RICHTEXT}), nullptr, TOOL},      // Report
    {1442, nullptr, nullptr, kRichText, nullptr, TOOL},                                   // OLE Object
    {1800, nullptr, nullptr, pzvStyles({CROSSTAB, COMPOSITE, RICHTEXT}), nullptr, TOOL},  // Database Blob
    {1744, nullptr, nullptr, kNoAggregates, nullptr, TOOL},                               // Sum
    {1796, nullptr, nullptr, kNoAggregates, nullptr, TOOL},                               // Count
    {1798, nullptr, nullptr, kNoAggregates, nullptr, TOOL},                               // Average
    {1748, nullptr, nullptr, 0, nullptr, TOOL},                                           // Page n of n
    {1750, nullptr, nullptr, 0, nullptr, TOOL},                                           // Today()
    {20025, nullptr, nullptr, ~kRichText, nullptr, DESIGN},                               // File
};

}  // namespace

std::span<const PZV_COMMAND> commands::insert() {
    return kCommands;
}
