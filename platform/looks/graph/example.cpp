#include "looks/graph/table.h"

namespace looks::graph {
namespace {

// Names for texts; otherwise values of the axis's type in equal steps.
zve::Value ExampleValue(const ZVE_GRAPHAXIS& axis, const char* name, int number) {
    constexpr int kNumber = 2, kMoment = 3, kDate = 4, kTime = 5;
    constexpr std::int16_t kYear = 2025;
    const zve::Date month{kYear, static_cast<std::uint8_t>(number), 1};
    const zve::Time hour{static_cast<std::uint8_t>(number + 7)};
    switch (axis.dataType) {
        case kNumber:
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

}  // namespace

std::vector<DataPoint> ExamplePoints(const ZVE_GRAPH& graph) {
    constexpr int kAmounts[][5] = {{55, 70, 45, 85, 60}, {35, 50, 62, 40, 75}, {20, 34, 28, 52, 44}};
    const int series = graph.useSeries ? static_cast<int>(std::size(kAmounts)) : 1;
    std::vector<DataPoint> points;
    for (int i = 0; i < series; ++i)
        for (int j = 0; j < static_cast<int>(std::size(kAmounts[0])); ++j)
            points.push_back(
                {graph.useSeries ? ExampleValue(graph.axes[kSeriesAxis], "Series", i + 1) : zve::Value(),
                 ExampleValue(graph.axes[kCategoryAxis], "Category", j + 1),
                 static_cast<std::int64_t>(kAmounts[i][j])});
    return points;
}

}  // namespace looks::graph
