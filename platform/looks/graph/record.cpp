// The source numbers some of a graph's values differently.
#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <utility>

#include "engine/access/scope.h"
#include "engine/format/calendar.h"
#include "engine/format/date_reading.h"
#include "looks/codes.h"
#include "looks/graph/graph.h"
#include "looks/units.h"

namespace looks::graph {
namespace {

using Pair = std::pair<int, int>;  // source, graph
constexpr Pair kTypes[] = {{1, 0},   {2, 1},   {3, 2},   {4, 3},   {5, 4},   {6, 5},
                           {7, 6},   {8, 7},   {9, 8},   {10, 9},  {11, 10}, {12, 11},
                           {13, 12}, {14, 13}, {15, 15}, {16, 16}, {17, 14}};
constexpr Pair kLineStyles[] = {{0, 5}, {2, 1}, {3, 2}, {4, 3}, {5, 4}};
constexpr Pair kTicTypes[] = {{1, 0}, {2, 1}, {4, 3}};
constexpr Pair kRoundToUnits[] = {{1, 1}, {2, 2}, {3, 3}, {4, 4}, {5, 5}, {6, 6}, {7, 7}};
constexpr Pair kScaleTypes[] = {{2, 1}, {3, 2}};
constexpr Pair kScaleValues[] = {{2, 1}, {3, 2}, {4, 3}};
constexpr Pair kAlignments[] = {{1, 2}, {2, 1}};
constexpr int kUsualType = 7;  // in the source
constexpr int kPie = 12;
constexpr int kPie3D = 14;

int Mapped(std::span<const Pair> pairs, int number, int otherwise) {
    const auto found = std::ranges::find(pairs, number, &Pair::first);
    return found == pairs.end() ? otherwise : found->second;
}

struct Measures {
    int units;
    SIZE dpi;
};

int FontHeight(const Measures& measures, int height) {
    constexpr int kPointsPerInch = 72;
    return height < 0 ? MulDiv(height, measures.dpi.cy, kPointsPerInch)
                      : UnitsToPixelsY(measures.units, measures.dpi.cy, height);
}

ZVE_DISPATTR ReadText(const Measures& measures, const ZVE_GRAPHTEXT& text, const ZVE_DISPATTR& usual = {}) {
    constexpr int kNormalWeight = 400;
    ZVE_DISPATTR read;
    read.textColor = static_cast<DWORD>(text.textColor.number());
    read.backColor = static_cast<DWORD>(text.backColor.number(COLORNUMBER_TRANSPARENT));
    read.autosize = text.autosize.number(1);
    read.alignment = Mapped(kAlignments, text.alignment.number(), 0);
    read.displayExpression = text.displayExpression.value;
    read.format = text.format.value;
    read.font = {.height = FontHeight(measures, text.height.number()),
                 .width = UnitsToPixelsX(measures.units, measures.dpi.cx, text.width.number()),
                 .escapement = text.escapement.number(usual.font.escapement),
                 .orientation = text.orientation.number(),
                 .weight = text.weight.number(kNormalWeight),
                 .italic = static_cast<BYTE>(text.italic.number()),
                 .underline = static_cast<BYTE>(text.underline.number()),
                 .strikeOut = static_cast<BYTE>(text.strikethrough.number()),
                 .charset = static_cast<BYTE>(text.charset.number()),
                 .pitchAndFamily = PitchAndFamily(text.pitch.number(), text.family.number()),
                 .face = std::string(text.face.value)};
    return read;
}

// Unset attributes leave the graph's own values.
template <class Value>
void Set(Value& value, const ZVE_ATTR& attribute) {
    if (attribute.isSet) value = static_cast<Value>(attribute.number());
}
void Set(int& value, const ZVE_ATTR& attribute, std::span<const Pair> pairs, int otherwise) {
    if (attribute.isSet) value = Mapped(pairs, attribute.number(), otherwise);
}
void SetReal(double& value, const ZVE_ATTR& attribute) {
    if (attribute.isSet) value = std::strtod(std::string(attribute.value).c_str(), nullptr);
}
void SetMoment(std::optional<zve::DateTime>& value, const ZVE_ATTR& attribute) {
    zve::DateTime moment;
    for (const auto kind : {zve::DateTimeKind::DateTime, zve::DateTimeKind::Date, zve::DateTimeKind::Time})
        if (attribute.isSet &&
            zve::parseDateTime(attribute.value, kind, moment) == zve::DateTimeError::None) {
            value = moment;
            return;
        }
}

void ReadAxis(const Measures& measures, const ZVE_GRAPHAXISATTRS& source, ZVE_GRAPH& graph, int axis) {
    constexpr int kSolid = 0;
    constexpr int kOutside = 2;
    ZVE_GRAPHAXIS& read = graph.axes[static_cast<std::size_t>(axis)];
    read.dataType = source.dataType;
    Set(read.autoScale, source.autoScale);
    Set(read.displayEveryNLabels, source.displayEveryNLabels);
    Set(read.dropLines, source.dropLines, kLineStyles, kSolid);
    Set(read.frame, source.frame, kLineStyles, kSolid);
    if (source.label.isSet) read.label = source.label.value;
    Set(read.majorDivisions, source.majorDivisions);
    Set(read.majorGridLine, source.majorGridLine, kLineStyles, kSolid);
    Set(read.majorTic, source.majorTic, kTicTypes, kOutside);
    SetReal(read.maximumValue, source.maximumValue);
    SetReal(read.minimumValue, source.minimumValue);
    SetMoment(read.maxValDateTime, source.maxValDateTime);
    SetMoment(read.minValDateTime, source.minValDateTime);
    Set(read.minorDivisions, source.minorDivisions);
    Set(read.minorGridLine, source.minorGridLine, kLineStyles, kSolid);
    Set(read.minorTic, source.minorTic, kTicTypes, kOutside);
    Set(read.originLine, source.originLine, kLineStyles, kSolid);
    Set(read.primaryLine, source.primaryLine, kLineStyles, kSolid);
    SetReal(read.roundTo, source.roundTo);
    Set(read.roundToUnit, source.roundToUnit, kRoundToUnits, 0);
    Set(read.scaleType, source.scaleType, kScaleTypes, 0);
    Set(read.scaleValue, source.scaleValue, kScaleValues, 0);
    Set(read.secondaryLine, source.secondaryLine, kLineStyles, kSolid);
    Set(read.shadeBackEdge, source.shadeBackEdge);
    zveGraphSetDispAttr(graph, kGraphAxisTexts + axis, ReadText(measures, source.text));
    const int label = kGraphAxisLabels + axis;
    zveGraphSetDispAttr(graph, label,
                        ReadText(measures, source.labelText, zveGraphGetDispAttr(graph, label)));
}

void Read(const Measures& measures, const ZVE_GRAPHATTRS& source, ZVE_GRAPH& graph) {
    graph.useSeries = !source.series.value.empty();
    if (source.title.isSet) graph.title = source.title.value;
    Set(graph.perspective, source.perspective);
    Set(graph.rotation, source.rotation);
    Set(graph.depth, source.depth);
    Set(graph.elevation, source.elevation);
    Set(graph.spacing, source.spacing);
    Set(graph.overlapPercent, source.overlapPercent);
    Set(graph.shadeColor, source.shadeColor);
    Set(graph.seriesSort, source.seriesAxis.sort);
    Set(graph.categorySort, source.categoryAxis.sort);
    const int legend = source.legend.number();
    graph.legend = legend >= kNoLegend && legend < kLegendBelow ? legend : kLegendBelow;
    zveGraphSetDispAttr(graph, kGraphTitle, ReadText(measures, source.titleText));
    zveGraphSetDispAttr(graph, kGraphLegend, ReadText(measures, source.legendText));
    if (graph.type == kPie || graph.type == kPie3D) {
        const bool hasOwn = source.pieText.textColor.isSet || source.pieText.backColor.isSet;
        zveGraphSetDispAttr(graph, kGraphPieLabels,
                            ReadText(measures, hasOwn ? source.pieText : source.legendText));
    }
    ReadAxis(measures, source.seriesAxis, graph, kSeriesAxis);
    ReadAxis(measures, source.categoryAxis, graph, kCategoryAxis);
    ReadAxis(measures, source.valuesAxis, graph, kValuesAxis);
}

std::vector<ZVE_GRAPHVALUE> ReadValues(const ZVE_OBJECT& object, std::string_view text) {
    std::vector<ZVE_GRAPHVALUE> values;
    std::string error;
    if (const auto items = zve::Expression::compileList(text, zve::ObjectScope(object), error))
        std::ranges::transform(*items, std::back_inserter(values), zveGraphValueOf);
    return values;
}

}  // namespace

ZVE_GRAPH ReadGraph(const ZVE_OBJECT& object, const ZVE_CONTROL& control, SIZE dpi) {
    const ZVE_GRAPHATTRS source = zveGetGraphAttrs(&object, control);
    ZVE_GRAPH graph = *zveGraphCreate(Mapped(kTypes, source.graphType.number(kUsualType), 7));
    graph.color = static_cast<DWORD>(source.color.number());
    graph.backColor = static_cast<DWORD>(source.backColor.number());
    graph.values = ReadValues(object, source.values.value);
    Read({zveGetObjectSettings(&object).units, dpi}, source, graph);
    return graph;
}

}  // namespace looks::graph
