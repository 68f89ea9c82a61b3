#include "looks/graph/table.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <unordered_map>

#include "engine/format/alphabet.h"
#include "engine/format/calendar.h"
#include "looks/graph/kind.h"

namespace looks::graph {
namespace {

constexpr double kSecondsInDay = 86400;
constexpr double kLargest = 1e300;  // sums of larger numbers end nowhere

double secondsOf(const zve::Time& time) {
    return time.hour * 3600.0 + time.minute * 60.0 + time.second + time.microsecond / 1e6;
}

zve::Time timeOf(double seconds) {
    const auto whole = static_cast<std::int64_t>(seconds);
    return {static_cast<std::uint8_t>(whole / 3600), static_cast<std::uint8_t>(whole / 60 % 60),
            static_cast<std::uint8_t>(whole % 60),
            static_cast<std::uint32_t>((seconds - static_cast<double>(whole)) * 1e6)};
}

// Gives each value the number under which it came first.
class Names {
  public:
    std::size_t numberOf(const zve::Value& value) {
        const auto [entry, isNew] =
            numbers_.try_emplace(std::to_string(value.index()) + ' ' + zve::plainText(value), values.size());
        if (isNew) values.push_back(value);
        return entry->second;
    }
    // The numbers in the order in which they are shown.
    std::vector<std::size_t> order(int sort) const {
        constexpr int kDescending = 2;
        std::vector<std::size_t> order(values.size());
        std::iota(order.begin(), order.end(), std::size_t{0});
        const auto isBefore = [&](std::size_t a, std::size_t b) {
            if (zve::isNull(values[a]) || zve::isNull(values[b]))
                return zve::isNull(values[a]) && !zve::isNull(values[b]);
            const auto *text = std::get_if<std::string>(&values[a]),
                       *other = std::get_if<std::string>(&values[b]);
            return (text && other ? zve::compareInAlphabet(*text, *other)
                                  : zve::compare(values[a], values[b])) == std::strong_ordering::less;
        };
        if (sort == kDescending)
            std::ranges::stable_sort(order, [&](std::size_t a, std::size_t b) { return isBefore(b, a); });
        else if (sort)
            std::ranges::stable_sort(order, isBefore);
        return order;
    }

    std::vector<zve::Value> values;

  private:
    std::unordered_map<std::string, std::size_t> numbers_;
};

std::vector<zve::Value> Ordered(const std::vector<zve::Value>& values,
                                const std::vector<std::size_t>& order) {
    std::vector<zve::Value> ordered;
    for (const std::size_t number : order) ordered.push_back(values[number]);
    return ordered;
}

std::vector<std::size_t> PlacesIn(const std::vector<std::size_t>& order) {
    std::vector<std::size_t> places(order.size());
    for (std::size_t place = 0; place < order.size(); ++place) places[order[place]] = place;
    return places;
}

void Cumulate(Table::Row& row) {
    double sum = 0;
    for (auto& value : row)
        if (value) value = sum += *value;
}

void MakePercent(Table::Row& row, double whole) {
    for (auto& value : row)
        if (value) value = whole > 0 ? *value * 100 / whole : 0;
}

double WholeOf(const Table::Row& row) {
    double whole = 0;
    for (const auto& value : row) whole += std::abs(value.value_or(0));
    return whole;
}

// What stands on each other makes a whole, at each category or, cumulated, at the last one.
void MakeStackPercent(Table& table, bool isCumulative) {
    double whole = 0;
    for (const Table::Row& row : table.values) whole += WholeOf(row);
    for (std::size_t category = 0; category < table.categories.size(); ++category) {
        const Table::Sums sums = table.sums(category);
        const double own = isCumulative ? whole : sums.above - sums.below;
        for (Table::Row& row : table.values)
            if (auto& value = row[category]) value = own > 0 ? *value * 100 / own : 0;
    }
}

void ShowAs(Table& table, int scaleValue, bool isStacked) {
    enum { kActual, kCumulative, kPercent, kCumulativePercent };
    const bool isPercent = scaleValue == kPercent || scaleValue == kCumulativePercent;
    const bool isCumulative = scaleValue == kCumulative || scaleValue == kCumulativePercent;
    if (isPercent && isStacked) MakeStackPercent(table, isCumulative);
    const auto show = [&](Table::Row& row, bool isPart) {
        if (isPercent && !isPart) MakePercent(row, WholeOf(row));
        if (isCumulative) Cumulate(row);
    };
    for (Table::Row& row : table.values) show(row, isStacked);
    for (Table::Overlay& overlay : table.overlays) show(overlay.values, false);
}

}  // namespace

std::optional<double> Measured(const zve::Value& value) {
    if (const auto* date = std::get_if<zve::Date>(&value))
        return static_cast<double>(zve::dayNumber(*date)) * kSecondsInDay;
    if (const auto* time = std::get_if<zve::Time>(&value)) return secondsOf(*time);
    if (const auto* moment = std::get_if<zve::DateTime>(&value))
        return static_cast<double>(zve::dayNumber(moment->date)) * kSecondsInDay + secondsOf(moment->time);
    const std::optional<double> number = zve::toDouble(value);
    return number && std::abs(*number) <= kLargest ? number : std::nullopt;
}

zve::Value ValueOf(double measured, int dataType) {
    constexpr int kMoment = 3, kDate = 4, kTime = 5;
    if (dataType < kMoment || dataType > kTime) return measured;
    const double days = std::floor(measured / kSecondsInDay);
    const double seconds = measured - days * kSecondsInDay;
    if (dataType == kTime) return timeOf(seconds);
    const std::optional<zve::Date> date = zve::dateFromDayNumber(static_cast<long>(days));
    if (!date) return {};
    if (dataType == kDate) return *date;
    return zve::DateTime{*date, timeOf(seconds)};
}

Table::Sums Table::sums(std::size_t category) const {
    Sums sums;
    for (const Row& row : values)
        if (const auto& value = row[category]) (*value < 0 ? sums.below : sums.above) += *value;
    return sums;
}

Table TableOf(const ZVE_GRAPH& graph, std::span<const DataPoint> points) {
    const Kind kind = KindOf(graph.type);
    const auto isOverlay = [&](const DataPoint& point) { return point.isOverlay && kind.form != Kind::Pie; };
    Names series, overlays, categories;
    for (const DataPoint& point : points) {
        (isOverlay(point) ? overlays : series).numberOf(point.series);
        categories.numberOf(point.category);
    }
    const std::vector<std::size_t> seriesOrder = series.order(graph.seriesSort);
    const std::vector<std::size_t> categoryOrder = categories.order(graph.categorySort);
    Table table;
    table.series = Ordered(series.values, seriesOrder);
    table.categories = Ordered(categories.values, categoryOrder);
    const Table::Row empty(table.categories.size());
    if (kind.form != Kind::Points) {
        // Nobody could tell more series apart: the last one stands for the rest.
        constexpr std::size_t kMostCells = 2'000'000;
        const std::size_t most = kMostCells / std::max<std::size_t>(table.categories.size(), 1) + 1;
        if (table.series.size() > most) {
            table.series.resize(most);
            table.series.back() = std::string("...");
        }
        table.values.assign(table.series.size(), empty);
    }
    for (const zve::Value& name : overlays.values) table.overlays.push_back({name, empty});
    const std::vector<std::size_t> seriesPlaces = PlacesIn(seriesOrder);
    const std::vector<std::size_t> categoryPlaces = PlacesIn(categoryOrder);
    for (const DataPoint& point : points) {
        const std::size_t column = categoryPlaces[categories.numberOf(point.category)];
        const auto value = Measured(point.value);
        if (isOverlay(point)) {
            auto& cell = table.overlays[overlays.numberOf(point.series)].values[column];
            if (value) cell = cell.value_or(0) + *value;
            continue;
        }
        if (table.values.empty()) continue;
        const std::size_t row =
            std::min(seriesPlaces[series.numberOf(point.series)], table.values.size() - 1);
        auto& cell = table.values[row][column];
        if (value)
            cell = cell.value_or(0) + *value;
        else
            table.gaps.emplace(row, column);
    }
    // Points in a plane show what they are.
    if (kind.form != Kind::Points) ShowAs(table, graph.axes[kValuesAxis].scaleValue, kind.isStacked);
    return table;
}

}  // namespace looks::graph
