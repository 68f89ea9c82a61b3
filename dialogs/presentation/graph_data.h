// What a graph shows, and in which form.
#pragma once

#include <optional>

#include "painter/object/painter.h"

// The numbers of its controls.
namespace graph_data {
enum Id { kSample = 110, kSeries, kCategory, kValue, kRows, kUsesSeries, kType };
}  // namespace graph_data

// As the object's source says it.
struct PZV_GRAPHDATA {
    int type = 7;
    int range = 0;  // 0 all rows, -1 those of the page, else those of a group
    std::string category;
    std::string values;
    std::string series;  // empty: none
    bool operator==(const PZV_GRAPHDATA&) const = default;
};

// The look is that of the graph, for a sample of it. Nothing: the person cancelled.
std::optional<PZV_GRAPHDATA> pzvGraphDataDialog(const PZV_PAINTER& painter, const ZVE_GRAPH& look,
                                                PZV_GRAPHDATA data);

// What is offered for the expressions: the columns, and for values what can be added up or counted.
std::vector<std::string> pzvGraphColumns(const PZV_PAINTER& painter);
std::vector<std::string> pzvGraphValues(const PZV_PAINTER& painter);
