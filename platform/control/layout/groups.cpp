// Which rows make a group, and where the next one begins.
#include <algorithm>
#include <span>
#include <unordered_set>

#include "control/layout/placement.h"

namespace control {

bool Placement::differs(const Group::Key& key, long row) const {
    if (key.column)
        return rows_->column(key.column).compare(rows_->id(row), rows_->id(row - 1)) !=
               std::strong_ordering::equal;
    const zve::Value before = key.expression->evaluate(row - 1), now = key.expression->evaluate(row);
    if (zve::isNull(before) || zve::isNull(now)) return zve::isNull(before) != zve::isNull(now);
    return zve::compareResults(before, now) != std::strong_ordering::equal;
}

int Placement::levelAt(long row) const {
    const int deepest = static_cast<int>(plan_.groups.size());
    if (row == 1) return 0;
    for (int level = 0; level < deepest; ++level)
        for (const Group::Key& key : plan_.groups[static_cast<std::size_t>(level)].by)
            if (differs(key, row)) return level;
    return deepest;
}

std::string Placement::groupValues(int level, long row) const {
    std::string values = "=";
    for (const Group& group : std::span(plan_.groups).first(static_cast<std::size_t>(level)))
        for (const Group::Key& key : group.by) {
            const zve::Value value =
                key.column ? rows_->value(row, key.column) : key.expression->evaluate(row);
            const std::string text = zve::plainText(value);
            values += std::to_string(text.size()) + (zve::isNull(value) ? '-' : ':') + text;
        }
    return values;
}

int Placement::splitLevel() const {
    std::unordered_set<std::string> seen;
    int level = 0;
    for (const std::vector<long>& starts : starts_) {
        ++level;
        for (const long row : starts)
            if (!seen.insert(groupValues(level, row)).second) return level;
    }
    return 0;
}

zve::RowRange Placement::groupRows(int level, long row) const {
    if (level < 1 || static_cast<std::size_t>(level) > starts_.size()) return {1, taken_};
    const auto& starts = starts_[static_cast<std::size_t>(level) - 1];
    const auto next = std::ranges::upper_bound(starts, row);
    if (next == starts.begin()) return {};
    return {next[-1], next == starts.end() ? taken_ : *next - 1};
}

}  // namespace control
