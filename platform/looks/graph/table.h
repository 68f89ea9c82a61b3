// The points of a graph, sorted into series and categories.
#pragma once

#include <optional>
#include <set>
#include <utility>
#include <vector>

#include "looks/graph/graph.h"

namespace looks::graph {

// Types of an axis that shows moments
constexpr int kMoment = int(zve::Type::DateTime), kDate = int(zve::Type::Date), kTime = int(zve::Type::Time);

// How an axis shows its values
enum ScaleValue { kActual, kCumulative, kPercent, kCumulativePercent };
constexpr bool IsPercent(int scaleValue) {
    return scaleValue == kPercent || scaleValue == kCumulativePercent;
}

// Values are measured by numbers: moments by seconds.
std::optional<double> Measured(const zve::Value& value);
// The reverse, for an axis that shows such values.
zve::Value ValueOf(double measured, int dataType);

struct Table {
    std::vector<zve::Value> series;
    std::vector<zve::Value> categories;
    // By series, of a pie by category: the number of its colour, which it has among all names that there are.
    std::vector<std::size_t> colors;
    std::size_t colorCount = 0;
    using Row = std::vector<std::optional<double>>;
    std::vector<Row> values;  // by series, then by category; none for points in a plane
    // Where points have no value. Elsewhere without one, a series just has no points.
    std::set<std::pair<std::size_t, std::size_t>> gaps;

    // Lines over the series. They belong to none of them, nor to what the series add up to.
    struct Overlay {
        zve::Value name;
        Row values;
    };
    std::vector<Overlay> overlays;

    // Of the values above and below zero that stand on each other.
    struct Sums {
        double above = 0;
        double below = 0;
        double first = 0;  // the part above zero on which the others stand
    };
    Sums sums(std::size_t category) const;
};

// Sorted, cumulated and in per cent as the graph says. Points of the same series and category are added up.
Table TableOf(const ZVE_GRAPH& graph, std::span<const DataPoint> points,
              std::span<const zve::Value> allNames = {});

}  // namespace looks::graph
