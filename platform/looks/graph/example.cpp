/*
 * Makes up points for a graph that has no rows. ExamplePoints settles the names of series and
 * overlays, then gives each five categories from ExampleValue and five amounts from ExampleAmount.
 * The amounts are percentages from fixed tables, spread over the range of the values axis, so the
 * same graph gets the same example each time.
 */
#include <algorithm>
#include <cmath>

#include "looks/graph/kind.h"
#include "looks/graph/scale.h"
#include "looks/graph/table.h"

namespace looks::graph {
namespace {

constexpr std::int16_t kYear = 2025;

// Names for texts; otherwise values of the axis's type in equal steps.
zve::Value ExampleValue(const ZVE_GRAPHAXIS& axis, const char* name, int number) {
    // The number serves as month and, moved by 7, as hour: 1 to 5 give January to May, or 8 to 12.
    const zve::Date month{kYear, static_cast<std::uint8_t>(number), 1};
    const zve::Time hour{static_cast<std::int16_t>(number + 7)};
    switch (axis.dataType) {
        case int(zve::Type::Number):
            return static_cast<std::int64_t>(number);
        case kMoment:
            return zve::DateTime{month, hour};
        case kDate:
            return month;
        case kTime:
            return hour;
        default:
            return std::string(name) + ' ' + std::to_string(number);
    }
}

// Up to a hundred, or as far as the axis goes; `parts` of them stand on each other.
zve::Value ExampleAmount(const ZVE_GRAPHAXIS& axis, int amount, int parts) {
    constexpr double kHundred = 100, kQuarterHour = 900, kDay = 86400;
    const bool isDay = axis.dataType == kDate || axis.dataType == kMoment, isTime = axis.dataType == kTime;
    // Measures of days and times are in seconds here, so an amount of 1 stands for a day or a
    // quarter of an hour. On a time axis with a room of 90000 seconds, 55 becomes 49500, which is
    // 13:45.
    const double unit = isTime ? kQuarterHour : isDay ? kDay : 1;
    const Ends ends = EndsOf(axis, 0, kHundred);
    if (!isDay && !isTime && !ends.hasLow && !ends.hasHigh) return std::int64_t{amount};
    // The room grows with the size of the ends, so that a low end of 500 alone doesn't leave a
    // narrow strip above it. The measure of a date is large by nature and would stretch the axis
    // for no reason, so it is left out.
    const double room =
        std::max(kHundred * unit, isDay ? 0 : std::max(std::abs(ends.low), std::abs(ends.high)));
    const double first = isDay ? *Measured(zve::Date{kYear, 1, 1}) : 0;
    // With only a high end, the low one lies a room below it, but not above the usual start: a
    // high end of 80 and a room of 100 give -20.
    const double low = ends.hasLow ? ends.low : ends.hasHigh ? std::min(ends.high - room, first) : first;
    const double high = ends.hasHigh ? ends.high : low + room;
    const double share = amount / kHundred;
    // Each part gets its share of the place, so a whole stack reaches the mean of its places and
    // stays between low and high.
    return ValueOf((low + (high - low) * share) / parts, axis.dataType);
}

}  // namespace

std::vector<DataPoint> ExamplePoints(const ZVE_GRAPH& graph) {
    constexpr int kAmounts[][5] = {{55, 70, 45, 85, 60}, {35, 50, 62, 40, 75}, {20, 34, 28, 52, 44}};
    constexpr int kOver[] = {48, 58, 55, 66, 62};
    std::vector<zve::Value> series, overlays;
    for (const ZVE_GRAPHVALUE& value : graph.values)
        (value.isOverlay ? overlays : series).push_back(value.name);
    // Made-up series replace the named values, while the overlays stay.
    if (graph.useSeries) {
        series.clear();
        for (int i = 0; i < static_cast<int>(std::size(kAmounts)); ++i)
            series.push_back(ExampleValue(graph.axes[kSeriesAxis], "Series", i + 1));
    } else if (graph.values.empty()) {
        // One series without a name, or there would be nothing to show.
        series.emplace_back();
    }
    // Counted after the series are settled. With nothing but overlays it may be 0, but then no
    // series is added, and overlays divide by 1.
    const int parts = KindOf(graph.type).isStacked ? static_cast<int>(series.size()) : 1;
    std::vector<DataPoint> points;
    const auto add = [&](const zve::Value& name, std::span<const int> amounts, bool isOverlay) {
        for (std::size_t i = 0; i < amounts.size(); ++i)
            points.push_back(
                {name, ExampleValue(graph.axes[kCategoryAxis], "Category", static_cast<int>(i) + 1),
                 ExampleAmount(graph.axes[kValuesAxis], amounts[i], isOverlay ? 1 : parts), isOverlay});
    };
    // A fourth series repeats the amounts of the first.
    for (std::size_t i = 0; i < series.size(); ++i) add(series[i], kAmounts[i % std::size(kAmounts)], false);
    for (const zve::Value& name : overlays) add(name, kOver, true);
    return points;
}

}  // namespace looks::graph
