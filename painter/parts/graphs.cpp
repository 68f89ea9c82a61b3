// Graphs. Their design lives in the engine graph that the surface keeps; the source numbers some of its
// values differently.
#include <algorithm>
#include <cstdlib>
#include <span>
#include <utility>

#include "engine/format/calendar.h"
#include "painter/parts/drawing.h"
#include "runtime/runtime.h"
#include "surface/objects.h"

namespace {

using Pair = std::pair<int, int>;  // source, graph
constexpr Pair kTypes[] = {{1, 0},   {2, 1},   {3, 2},   {4, 3},   {5, 4},   {6, 5},
                           {7, 6},   {8, 7},   {9, 8},   {10, 9},  {11, 10}, {12, 11},
                           {13, 12}, {14, 13}, {15, 15}, {16, 16}, {17, 14}};
constexpr Pair kLineStyles[] = {{0, 5}, {2, 1}, {3, 2}, {4, 3}, {5, 4}};
constexpr Pair kTicTypes[] = {{1, 0}, {2, 1}, {4, 3}};
constexpr Pair kRoundToUnits[] = {{1, 1}, {2, 2}, {4, 4}, {5, 5}, {6, 6}, {7, 7}};
constexpr Pair kScaleTypes[] = {{2, 1}, {3, 2}};
constexpr Pair kScaleValues[] = {{2, 1}, {3, 2}, {4, 3}};
constexpr Pair kLegends[] = {{0, 0}, {1, 1}, {2, 2}, {3, 3}};
constexpr Pair kAlignments[] = {{1, 2}, {2, 1}};
constexpr int kUsualType = 7;  // in the source
constexpr int kPie = 12;
constexpr int kPie3D = 14;

int Mapped(std::span<const Pair> pairs, int number, int otherwise) {
    const auto found = std::ranges::find(pairs, number, &Pair::first);
    return found == pairs.end() ? otherwise : found->second;
}

BYTE PitchAndFamily(const ZVE_FONT& font) {
    const int family = font.family.number();
    const int pitch = font.pitch.number();
    return static_cast<BYTE>((family >= 1 && family <= 5 ? family << 4 : 0) |
                             (pitch == 1 || pitch == 2 ? pitch : 0));
}

int FontHeight(const PZV_PAINTER& painter, int height) {
    constexpr int kPointsPerInch = 72;
    return height < 0 ? MulDiv(height, painter.dpiY, kPointsPerInch)
                      : kxDrawGetLYtoPY(painter.surface, height);
}

ZVE_DISPATTR ReadGraphText(const PZV_PAINTER& painter, const ZVE_GRAPHTEXT& text) {
    ZVE_DISPATTR read;
    read.textColor = static_cast<DWORD>(text.textColor.number());
    read.backColor = static_cast<DWORD>(text.backColor.number(COLORNUMBER_TRANSPARENT));
    read.autosize = text.autosize.number(1);
    read.alignment = Mapped(kAlignments, text.alignment.number(), 0);
    read.displayExpression = text.displayExpression.value;
    read.format = text.format.value;
    read.font = {.height = FontHeight(painter, text.height.number()),
                 .width = kxDrawGetLXtoPX(painter.surface, text.width.number()),
                 .escapement = text.escapement.number(),
                 .orientation = text.orientation.number(),
                 .weight = text.weight.number(kNormalWeight),
                 .italic = static_cast<BYTE>(text.italic.number()),
                 .underline = static_cast<BYTE>(text.underline.number()),
                 .strikeOut = static_cast<BYTE>(text.strikethrough.number()),
                 .charset = static_cast<BYTE>(text.charset.number()),
                 .pitchAndFamily = PitchAndFamily(text),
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

void ReadAxis(const PZV_PAINTER& painter, const ZVE_GRAPHAXISATTRS& source, ZVE_GRAPH& graph, int axis) {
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
    zveGraphSetDispAttr(graph, kGraphAxisTexts + axis, ReadGraphText(painter, source.text));
    zveGraphSetDispAttr(graph, kGraphAxisLabels + axis, ReadGraphText(painter, source.labelText));
}

void ReadGraph(const PZV_PAINTER& painter, const ZVE_GRAPHATTRS& source, ZVE_GRAPH& graph) {
    graph.useSeries = source.series.isSet;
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
    graph.legend = Mapped(kLegends, source.legend.number(), 4);
    zveGraphSetDispAttr(graph, kGraphTitle, ReadGraphText(painter, source.titleText));
    zveGraphSetDispAttr(graph, kGraphLegend, ReadGraphText(painter, source.legendText));
    if (graph.type == kPie || graph.type == kPie3D) {
        const bool hasOwn = source.pieText.textColor.isSet || source.pieText.backColor.isSet;
        zveGraphSetDispAttr(graph, kGraphPieLabels,
                            ReadGraphText(painter, hasOwn ? source.pieText : source.legendText));
    }
    ReadAxis(painter, source.seriesAxis, graph, kSeriesAxis);
    ReadAxis(painter, source.categoryAxis, graph, kCategoryAxis);
    ReadAxis(painter, source.valuesAxis, graph, kValuesAxis);
}

}  // namespace

HGOB pzvDrawGraph(const PZV_DRAWING& drawing) {
    const ZVE_GRAPHATTRS attributes =
        zveGetGraphAttrs(drawing.painter.object->source.get(), drawing.source());
    const HWND surface = drawing.surface();
    const RECT& place = drawing.place;
    const HGOB gob =
        kxDrawGraph(surface, drawing.band, &drawing.control, place.left, place.top, place.right, place.bottom,
                    Mapped(kTypes, attributes.graphType.number(kUsualType), 7),
                    static_cast<DWORD>(attributes.color.number()),
                    static_cast<DWORD>(attributes.backColor.number()), attributes.border.number());
    if (ZVE_GRAPH* graph = kxDrawGraphGetHandle(surface, gob)) ReadGraph(drawing.painter, attributes, *graph);
    return gob;
}
