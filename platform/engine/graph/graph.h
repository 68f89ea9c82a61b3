// What can be set for a graph, and what a new one begins with: its type, colours, texts and axes. How it is
// drawn: platform/looks/graph/.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/format/value.h"

struct ZVE_GRAPHFONT {
    int height = -9;  // negative: size of the letters, positive: height of the line; pixels
    int width = 0;
    int escapement = 0;
    int orientation = 0;
    int weight = 400;
    std::uint8_t italic = 0;
    std::uint8_t underline = 0;
    std::uint8_t strikeOut = 0;
    std::uint8_t charset = 0;
    std::uint8_t pitchAndFamily = 0;
    std::string face;
    bool operator==(const ZVE_GRAPHFONT&) const = default;
};

// How one of the graph's texts is shown.
struct ZVE_DISPATTR {
    std::uint32_t textColor = 0;
    std::uint32_t backColor = 0x20000000;  // transparent
    int autosize = 1;
    int alignment = 0;  // 0 left, 1 centre, 2 right
    ZVE_GRAPHFONT font;
    std::string displayExpression;
    std::string format;
    bool operator==(const ZVE_DISPATTR&) const = default;
};

// The texts of a graph. Those of the axes follow each other in the order series, category, values.
inline constexpr int kGraphGeneral = 0;
inline constexpr int kGraphTitle = 1;
inline constexpr int kGraphAxisLabels = 2;
inline constexpr int kGraphAxisTexts = 5;
inline constexpr int kGraphLegend = 8;
inline constexpr int kGraphPieLabels = 9;
inline constexpr int kGraphPartCount = 10;

enum ZVE_LEGEND { kNoLegend, kLegendLeft, kLegendRight, kLegendAbove, kLegendBelow };

enum ZVE_AXIS { kSeriesAxis, kCategoryAxis, kValuesAxis, kAxisCount };

// Lines: 0 solid, 1 dash, 2 dot, 3 dash dot, 4 dash dot dot, 5 none. Tics: 0 none, 1 inside, 2 outside,
// 3 straddle.
struct ZVE_GRAPHAXIS {
    int dataType = 0;  // 1 text, 2 number, 3 date and time, 4 date, 5 time
    int autoScale = 1;
    int displayEveryNLabels = 1;
    int dropLines = 5;
    int frame = 0;
    std::string label;
    int majorDivisions = 0;
    int majorGridLine = 5;
    int majorTic = 2;
    double maximumValue = 0;
    double minimumValue = 0;
    std::optional<zve::DateTime> maxValDateTime;
    std::optional<zve::DateTime> minValDateTime;
    int minorDivisions = 0;
    int minorGridLine = 5;
    int minorTic = 0;
    int originLine = 0;
    int primaryLine = 0;
    double roundTo = 0;
    int roundToUnit = 0;  // 0 default, then years, months, days, hours, minutes, seconds, microseconds
    int scaleType = 0;    // 0 linear, 1 common logarithm, 2 natural logarithm
    int scaleValue = 0;   // 0 actual, 1 cumulative, 2 percentage, 3 cumulative percentage
    int secondaryLine = 5;
    int shadeBackEdge = 0;
    bool operator==(const ZVE_GRAPHAXIS&) const = default;
};

// One of the expressions whose values the graph shows.
struct ZVE_GRAPHVALUE {
    std::string name;
    bool isOverlay = false;  // a line over the others
    bool operator==(const ZVE_GRAPHVALUE&) const = default;
};

// Every graph control owns one such record; a copy shares nothing with it.
struct ZVE_GRAPH {
    int type = 6;
    std::uint32_t color = 0;
    std::uint32_t backColor = 0x00FFFFFF;
    std::uint32_t shadeColor = 0x00C0C0C0;
    int perspective = 2;
    int elevation = 20;
    int rotation = -20;
    int depth = 100;
    int spacing = 100;
    int overlapPercent = 0;
    int legend = kNoLegend;
    int seriesSort = 1;
    int categorySort = 1;  // 0 unsorted, 1 ascending, 2 descending
    bool useSeries = false;
    std::string title;
    std::vector<ZVE_GRAPHVALUE> values;
    std::array<ZVE_DISPATTR, kGraphPartCount> texts;
    std::array<ZVE_GRAPHAXIS, kAxisCount> axes;
    bool operator==(const ZVE_GRAPH&) const = default;
};

std::unique_ptr<ZVE_GRAPH> zveGraphCreate(int type);

bool zveGraphIs3D(const ZVE_GRAPH& graph);
// What tells series from each other; 0: there is one only. With a series expression the rows decide.
int zveGraphGetLegendItemCount(const ZVE_GRAPH& graph);
inline void zveGraphUseSeries(ZVE_GRAPH& graph, bool use) {
    graph.useSeries = use;
}

const ZVE_DISPATTR& zveGraphGetDispAttr(const ZVE_GRAPH& graph, int part);
void zveGraphSetDispAttr(ZVE_GRAPH& graph, int part, ZVE_DISPATTR attributes);

// zveGraphGetX(graph) and zveGraphSetX(graph, value)
#define ZVE_GRAPH_PAIR(NAME, FIELD)                                                                    \
    inline const auto& zveGraphGet##NAME(const ZVE_GRAPH& graph) {                                     \
        return graph.FIELD;                                                                            \
    }                                                                                                  \
    inline void zveGraphSet##NAME(ZVE_GRAPH& graph, decltype(std::declval<ZVE_GRAPH>().FIELD) value) { \
        graph.FIELD = std::move(value);                                                                \
    }
ZVE_GRAPH_PAIR(Type, type)
ZVE_GRAPH_PAIR(Title, title)
ZVE_GRAPH_PAIR(Color, color)
ZVE_GRAPH_PAIR(BackColor, backColor)
ZVE_GRAPH_PAIR(ShadeColor, shadeColor)
ZVE_GRAPH_PAIR(Perspective, perspective)
ZVE_GRAPH_PAIR(Elevation, elevation)
ZVE_GRAPH_PAIR(Rotation, rotation)
ZVE_GRAPH_PAIR(Depth, depth)
ZVE_GRAPH_PAIR(Spacing, spacing)
ZVE_GRAPH_PAIR(OverlapPercent, overlapPercent)
ZVE_GRAPH_PAIR(Legend, legend)
ZVE_GRAPH_PAIR(SeriesSort, seriesSort)
ZVE_GRAPH_PAIR(CategorySort, categorySort)
ZVE_GRAPH_PAIR(SeriesDataType, axes[kSeriesAxis].dataType)
ZVE_GRAPH_PAIR(CategoryDataType, axes[kCategoryAxis].dataType)
ZVE_GRAPH_PAIR(ValuesDataType, axes[kValuesAxis].dataType)
#undef ZVE_GRAPH_PAIR

// zveGraphGetAxisX(graph, axis) and zveGraphSetAxisX(graph, axis, value)
#define ZVE_AXIS_PAIR(NAME, FIELD)                                                    \
    inline const auto& zveGraphGetAxis##NAME(const ZVE_GRAPH& graph, ZVE_AXIS axis) { \
        return graph.axes[axis].FIELD;                                                \
    }                                                                                 \
    inline void zveGraphSetAxis##NAME(ZVE_GRAPH& graph, ZVE_AXIS axis,                \
                                      decltype(ZVE_GRAPHAXIS::FIELD) value) {         \
        graph.axes[axis].FIELD = std::move(value);                                    \
    }
ZVE_AXIS_PAIR(AutoScale, autoScale)
ZVE_AXIS_PAIR(DisplayEveryNLabels, displayEveryNLabels)
ZVE_AXIS_PAIR(DropLines, dropLines)
ZVE_AXIS_PAIR(Frame, frame)
ZVE_AXIS_PAIR(Label, label)
ZVE_AXIS_PAIR(MajorDivisions, majorDivisions)
ZVE_AXIS_PAIR(MajorGridLine, majorGridLine)
ZVE_AXIS_PAIR(MajorTic, majorTic)
ZVE_AXIS_PAIR(MaximumValue, maximumValue)
ZVE_AXIS_PAIR(MinimumValue, minimumValue)
ZVE_AXIS_PAIR(MaxValDateTime, maxValDateTime)
ZVE_AXIS_PAIR(MinValDateTime, minValDateTime)
ZVE_AXIS_PAIR(MinorDivisions, minorDivisions)
ZVE_AXIS_PAIR(MinorGridLine, minorGridLine)
ZVE_AXIS_PAIR(MinorTic, minorTic)
ZVE_AXIS_PAIR(OriginLine, originLine)
ZVE_AXIS_PAIR(PrimaryLine, primaryLine)
ZVE_AXIS_PAIR(RoundTo, roundTo)
ZVE_AXIS_PAIR(RoundToUnit, roundToUnit)
ZVE_AXIS_PAIR(ScaleType, scaleType)
ZVE_AXIS_PAIR(ScaleValue, scaleValue)
ZVE_AXIS_PAIR(SecondaryLine, secondaryLine)
ZVE_AXIS_PAIR(ShadeBackEdge, shadeBackEdge)
#undef ZVE_AXIS_PAIR

// ---- Only hosts call these ----
std::unique_ptr<ZVE_GRAPH> zveGraphCopy(const ZVE_GRAPH& graph);
// Both ends of an axis as the user reads and types them, in the axis's data type.
std::string zveGraphGetAxisMinText(const ZVE_GRAPH& graph, ZVE_AXIS axis);
std::string zveGraphGetAxisMaxText(const ZVE_GRAPH& graph, ZVE_AXIS axis);
// False, and the axis as it was, when a text is no value of that type. An empty text clears its end.
bool zveGraphSetAxisRange(ZVE_GRAPH& graph, ZVE_AXIS axis, std::string_view minimum,
                          std::string_view maximum);
