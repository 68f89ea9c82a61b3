#include "control/data/order.h"

#include <algorithm>
#include <unordered_set>

#include "engine/access/scope.h"
#include "engine/iterator/lists.h"

namespace control {
namespace {

std::optional<zve::Expression> compile(const Report& report, std::string_view text,
                                       zve::Expression::Purpose purpose) {
    std::string error;
    return zve::Expression::compile(text, zve::ObjectScope(*report.object), error, purpose);
}

bool isBlank(std::string_view text) {
    return text.find_first_not_of(" \t\r\n") == std::string_view::npos;
}

struct Key {
    zve::Column values;  // by row id
    bool descending;
};

}  // namespace

bool IsSort(const Report& report, std::string_view text) {
    return std::ranges::all_of(zve::parseSort(text), [&](const ZVE_SORTKEY& key) {
        return compile(report, key.expression, zve::Expression::Purpose::Value).has_value();
    });
}

bool IsFilter(const Report& report, std::string_view text) {
    return isBlank(text) || compile(report, text, zve::Expression::Purpose::Condition);
}

bool SortRows(Report& report, const std::vector<ZVE_SORTKEY>& keys) {
    if (keys.empty()) return true;
    zve::Rows& rows = *report.rows;
    zve::RowId last = 0;
    for (long row = 1; row <= rows.count(); ++row) last = std::max(last, rows.id(row));
    std::vector<long> places(std::size_t{last} + 1);
    for (long row = 1; row <= rows.count(); ++row) places[rows.id(row)] = row;

    std::vector<Key> columns;
    for (const ZVE_SORTKEY& key : keys) {
        const auto expression = compile(report, key.expression, zve::Expression::Purpose::Value);
        if (!expression) return false;
        zve::Evaluator value(*expression, report.sheet);
        Key& column = columns.emplace_back(Key{zve::Column(expression->type()), key.descending});
        for (const long row : places) column.values.append(row ? value.evaluate(row) : zve::Value());
    }
    rows.sort([&](zve::RowId a, zve::RowId b) {
        for (const Key& key : columns)
            if (const auto order = key.values.compare(a, b); order != 0) return (order < 0) != key.descending;
        return false;
    });
    return true;
}

bool FilterRows(Report& report, std::string_view condition) {
    zve::Rows& rows = *report.rows;
    const bool all = isBlank(condition);
    const auto expression =
        all ? std::nullopt : compile(report, condition, zve::Expression::Purpose::Condition);
    if (!all && !expression) return false;
    // The condition is asked about rows that are shown.
    if (rows.count(zve::Buffer::Filtered)) rows.filter([](zve::RowId) { return true; });
    if (all) return true;
    zve::Evaluator holds(*expression, report.sheet);
    std::unordered_set<zve::RowId> shown;
    for (long row = 1; row <= rows.count(); ++row)
        if (holds.isTrue(row)) shown.insert(rows.id(row));
    rows.filter([&](zve::RowId row) { return shown.contains(row); });
    return true;
}

void ArrangeRows(Report& report) {
    const ZVE_OBJECTHEADER header = zveGetObjectHeader(report.object.get());
    FilterRows(report, header.filter);
    SortRows(report, header.sort);
}

long FindRow(Report& report, std::string_view condition, long first, long last) {
    const auto expression = compile(report, condition, zve::Expression::Purpose::Condition);
    if (!expression) return -1;
    zve::Evaluator holds(*expression, report.sheet);
    const long count = report.rows->count();
    // What begins behind the last row, or in front of the first on the way up, has come to its end.
    if (std::max(first, 1L) > count || (first == 0 && last == 1)) return 0;
    const long step = first <= last ? 1 : -1;
    const long end = std::clamp(last, 1L, count);
    for (long row = std::max(first, 1L); step > 0 ? row <= end : row >= end; row += step)
        if (holds.isTrue(row)) return row;
    return 0;
}

}  // namespace control
