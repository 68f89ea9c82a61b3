/*
 * Gathers loose data points into a table with a row for each series and a column for each
 * category, and converts values to plain numbers and back. One pass over the points numbers the
 * names, which are then sorted; only when rows and columns have their size does a second pass add
 * the values. Last the numbers become percentages or running sums if the axis asks for that. Names
 * numbers things as they come, and PlacesIn translates such a number into the place where it is
 * shown.
 */
#include "looks/graph/table.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <unordered_map>

#include "engine/format/calendar.h"
#include "looks/graph/kind.h"

namespace looks::graph {
namespace {

constexpr double kSecondsInDay = 86400;
constexpr double kLargest = 1e300;  // sums of larger numbers end nowhere

double SecondsOf(const zve::Time& time) {
    return static_cast<double>(zve::microsecondsOf(time)) / 1e6;
}

// Gives each value the number under which it came first.
class Names {
  public:
    // The index of the value's type goes into the key, so that a number and a text that read alike
    // stay apart. The number is also the position in values.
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
            // Null goes before everything else, thus last in descending order.
            if (zve::isNull(values[a]) || zve::isNull(values[b]))
                return zve::isNull(values[a]) && !zve::isNull(values[b]);
            return zve::compare(values[a], values[b]) == std::strong_ordering::less;
        };
        // Swaps the sides instead of reversing the result, so that equal values keep the order in
        // which they came. With 0 nothing is sorted.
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
    // The inverse of an order: 2, 0, 1 becomes 1, 2, 0, since number 2 is shown first.
    for (std::size_t place = 0; place < order.size(); ++place) places[order[place]] = place;
    return places;
}

double SumOf(double a, double b) {
    return zve::withoutNoise(a + b, std::max(std::abs(a), std::abs(b)));
}

// What was reached before stays where nothing is added.
void Cumulate(Table::Row& row) {
    // Stays empty up to the first value: none, 2, none, 3 becomes none, 2, 2, 5.
    std::optional<double> sum;
    for (auto& value : row) {
        if (value) sum = SumOf(sum.value_or(0), *value);
        value = sum;
    }
}

void MakePercent(Table::Row& row, double whole) {
    for (auto& value : row)
        if (value) value = whole > 0 ? *value * 100 / whole : 0;
}

double WholeOf(const Table::Row& row) {
    double whole = 0;
    // Counts sizes without their signs, so that 30 and -10 make 40 and are shown as 75 and -25
    // percent.
    for (const auto& value : row) whole += std::abs(value.value_or(0));
    return whole;
}

// What stands on each other makes a whole, at each category or, cumulated, at the last one.
void MakeStackPercent(Table& table, bool isCumulative) {
    double whole = 0;
    // Must be summed before the loop below overwrites the values.
    for (const Table::Row& row : table.values) whole += WholeOf(row);
    for (std::size_t category = 0; category < table.categories.size(); ++category) {
        // Taken once for the category, before its cells change; sums.below is negative, so the
        // difference adds up both sides.
        const Table::Sums sums = table.sums(category);
        const double own = isCumulative ? whole : sums.above - sums.below;
        for (Table::Row& row : table.values)
            if (auto& value = row[category]) value = own > 0 ? *value * 100 / own : 0;
    }
}

void ShowAs(Table& table, int scaleValue, bool isStacked) {
    const bool isPercent = IsPercent(scaleValue);
    const bool isCumulative = scaleValue == kCumulative || scaleValue == kCumulativePercent;
    if (isPercent && isStacked) MakeStackPercent(table, isCumulative);
    const auto show = [&](Table::Row& row, bool isPart) {
        // Percentages come before the running sum; the other way round early values would count
        // again at each later category. Rows of a stack have theirs already, while overlays stand
        // outside it and each make a whole of their own.
        if (isPercent && !isPart) MakePercent(row, WholeOf(row));
        if (isCumulative) Cumulate(row);
    };
    for (Table::Row& row : table.values) show(row, isStacked);
    for (Table::Overlay& overlay : table.overlays) show(overlay.values, false);
}

}  // namespace

// Puts every kind of value on one number line: dates and moments in seconds by their day number,
// times in seconds of the day, the rest as numbers.
std::optional<double> Measured(const zve::Value& value) {
    if (const auto* date = std::get_if<zve::Date>(&value))
        return static_cast<double>(zve::dayNumber(*date)) * kSecondsInDay;
    if (const auto* time = std::get_if<zve::Time>(&value)) return SecondsOf(*time);
    if (const auto* moment = std::get_if<zve::DateTime>(&value))
        return static_cast<double>(zve::dayNumber(moment->date)) * kSecondsInDay + SecondsOf(moment->time);
    const std::optional<double> number = zve::toDouble(value);
    // NaN fails this comparison as well and counts as no number.
    return number && std::abs(*number) <= kLargest ? number : std::nullopt;
}

zve::Value ValueOf(double measured, int dataType) {
    if (dataType < kMoment || dataType > kTime) return measured;
    if (dataType == kTime) return zve::timeAfter(static_cast<std::int64_t>(measured * 1e6));
    // Rounded down, so that one second before day 0 is day -1 with 86399 seconds, not a negative
    // time.
    const double days = std::floor(measured / kSecondsInDay);
    const zve::Time time = zve::timeAfter(static_cast<std::int64_t>((measured - days * kSecondsInDay) * 1e6));
    const std::optional<zve::Date> date = zve::dateFromDayNumber(static_cast<long>(days));
    if (!date) return {};
    if (dataType == kDate) return *date;
    return zve::DateTime{*date, time};
}

Table::Sums Table::sums(std::size_t category) const {
    Sums sums;
    // Rises and falls are summed apart, as they stack to different sides. With -2, 0, 5 and 3,
    // above is 8, below is -2 and first is 5, the first that is greater than zero.
    for (const Row& row : values)
        if (const auto& value = row[category]) {
            (*value < 0 ? sums.below : sums.above) += *value;
            if (sums.first == 0) sums.first = sums.above;
        }
    return sums;
}

namespace {

// Good for one call of make(), which moves the table out.
class TableMaker {
  public:
    TableMaker(const ZVE_GRAPH& graph, std::span<const DataPoint> points,
               std::span<const zve::Value> allNames)
        : graph_(graph), points_(points), allNames_(allNames), kind_(KindOf(graph.type)) {}

    Table make() {
        // Has to come first: adding a point looks up places that are worked out here.
        makeRows();
        for (const DataPoint& point : points_) isOverlay(point) ? addToOverlay(point) : addToSeries(point);
        // Points in a plane show what they are, and a pie has no axis.
        if (kind_.form != Kind::Points && kind_.form != Kind::Pie)
            ShowAs(table_, graph_.axes[kValuesAxis].scaleValue, kind_.isStacked);
        return std::move(table_);
    }

  private:
    bool isOverlay(const DataPoint& point) const { return point.isOverlay && kind_.form != Kind::Pie; }

    void makeRows() {
        for (const DataPoint& point : points_) {
            (isOverlay(point) ? overlays_ : series_).numberOf(point.series);
            categories_.numberOf(point.category);
        }
        const std::vector<std::size_t> series = series_.order(graph_.seriesSort);
        const std::vector<std::size_t> categories = categories_.order(graph_.categorySort);
        seriesPlaces_ = PlacesIn(series);
        categoryPlaces_ = PlacesIn(categories);
        table_.series = Ordered(series_.values, series);
        table_.categories = Ordered(categories_.values, categories);
        const Table::Row empty(table_.categories.size());
        // Overlays stay in the order in which they came, so their number is their index without a
        // translation.
        for (const zve::Value& name : overlays_.values) table_.overlays.push_back({name, empty});
        if (kind_.form != Kind::Points) {
            // Before the rows are created and colored, so that both match the shortened list.
            limitSeries();
            table_.values.assign(table_.series.size(), empty);
        }
        giveColors();
    }

    void giveColors() {
        const bool isPie = kind_.form == Kind::Pie;
        const std::vector<zve::Value>& own = isPie ? table_.categories : table_.series;
        // Numbers the names of a larger list first, so that a series keeps its color where others
        // are missing: C alone, unsorted among A, B and C, gets color 2 of 3 and not 0.
        Names all;
        for (const zve::Value& name : allNames_) all.numberOf(name);
        for (const zve::Value& name : own) all.numberOf(name);
        const std::vector<std::size_t> places =
            PlacesIn(all.order(isPie ? graph_.categorySort : graph_.seriesSort));
        for (const zve::Value& name : own) table_.colors.push_back(places[all.numberOf(name)]);
        table_.colorCount = places.size();
    }

    // Nobody could tell more series apart: the last one stands for the rest.
    void limitSeries() {
        constexpr std::size_t kMostCells = 2'000'000;
        // With 1000 categories up to 2001 series remain. The 1 stands in for no categories, which
        // would divide by zero.
        const std::size_t most = kMostCells / std::max<std::size_t>(table_.categories.size(), 1) + 1;
        if (table_.series.size() <= most) return;
        table_.series.resize(most);
        table_.series.back() = std::string("...");
    }

    std::size_t columnOf(const DataPoint& point) {
        // Finds a number that makeRows has given; a category it hadn't seen would get one past the
        // end of the places.
        return categoryPlaces_[categories_.numberOf(point.category)];
    }

    void addToOverlay(const DataPoint& point) {
        auto& cell = table_.overlays[overlays_.numberOf(point.series)].values[columnOf(point)];
        // Points that share a cell add up, and one that can't be measured leaves the cell as it
        // is.
        if (const auto value = Measured(point.value)) cell = SumOf(cell.value_or(0), *value);
    }

    void addToSeries(const DataPoint& point) {
        // Graphs of points get no rows in makeRows, so there is nothing to add to.
        if (table_.values.empty()) return;
        // Series cut off by limitSeries have places past the end and are added to the last row.
        const std::size_t row =
            std::min(seriesPlaces_[series_.numberOf(point.series)], table_.values.size() - 1);
        const std::size_t column = columnOf(point);
        auto& cell = table_.values[row][column];
        if (const auto value = Measured(point.value))
            cell = SumOf(cell.value_or(0), *value);
        else
            table_.gaps.emplace(row, column);
    }

    const ZVE_GRAPH& graph_;
    std::span<const DataPoint> points_;
    std::span<const zve::Value> allNames_;
    Kind kind_;
    // These number by first arrival; seriesPlaces_ and categoryPlaces_ are indexed by those
    // numbers and give rows and columns.
    Names series_, overlays_, categories_;
    std::vector<std::size_t> seriesPlaces_, categoryPlaces_;
    Table table_;
};

}  // namespace

Table TableOf(const ZVE_GRAPH& graph, std::span<const DataPoint> points,
              std::span<const zve::Value> allNames) {
    return TableMaker(graph, points, allNames).make();
}

}  // namespace looks::graph
