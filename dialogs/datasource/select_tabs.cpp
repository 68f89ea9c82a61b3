#include "dialogs/datasource/select_tabs.h"

#include <utility>

#include "dialogs/datasource/arguments.h"

namespace select_tabs {
namespace {

// Behind such a comparison nothing follows.
bool StandsAlone(const Row& condition) {
    return condition[2].empty() || condition[2].ends_with("NULL");
}

// A row counts once it says something whole. Beside one that doesn't, an "or" is still one.
KX_CONDITIONS ConditionsOf(const Rows& rows) {
    KX_CONDITIONS conditions;
    bool isOr = false;
    for (const Row& row : rows) {
        isOr = !conditions.empty() && (isOr || row[0] == "or");
        if (row[1].empty() || IsUnfinished(row)) continue;
        conditions.push_back({row[1], row[2], StandsAlone(row) ? "" : row[3], std::exchange(isOr, false)});
    }
    return conditions;
}

}  // namespace

int ColumnCount(Tab tab) {
    return tab == kGroup ? 1 : tab == kWhere || tab == kHaving ? 4 : 2;
}

Rows RowsOf(const KX_CONDITIONS& conditions) {
    Rows rows;
    for (const KX_CONDITION& condition : conditions)
        rows.push_back({rows.empty()     ? ""
                        : condition.isOr ? "or"
                                         : "and",
                        condition.left, condition.comparison, condition.right});
    return rows;
}

Rows RowsOf(Tab tab, const KX_SELECT& select, const PZV_ARGLIST& arguments) {
    Rows rows;
    switch (tab) {
        case kColumns:
            for (const auto& column : select.columns) rows.push_back({column.expression, column.alias});
            break;
        case kWhere:
            return RowsOf(select.where);
        case kHaving:
            return RowsOf(select.having);
        case kGroup:
            for (const std::string& item : select.group) rows.push_back({item});
            break;
        case kOrder:
            for (const auto& order : select.order)
                rows.push_back({order.expression, order.isDescending ? "Descending" : "Ascending"});
            break;
        case kArguments:
            return pzvArgumentRows(arguments);
        default:
            break;
    }
    return rows;
}

bool IsUnfinished(const Row& row) {
    return row[1].empty() ? !row[2].empty() || !row[3].empty() : !StandsAlone(row) && row[3].empty();
}

void Take(Tab tab, const Rows& rows, KX_SELECT& select, PZV_ARGLIST& arguments) {
    if (tab == kWhere) select.where = ConditionsOf(rows);
    if (tab == kHaving) select.having = ConditionsOf(rows);
    if (tab == kColumns) select.columns.clear();
    if (tab == kGroup) select.group.clear();
    if (tab == kOrder) select.order.clear();
    if (tab == kArguments) arguments = pzvArgumentsOfRows(rows);
    for (const Row& row : rows) {
        if (row[0].empty()) continue;
        if (tab == kColumns) select.columns.push_back({row[0], row[1]});
        if (tab == kGroup) select.group.push_back(row[0]);
        if (tab == kOrder) select.order.push_back({row[0], row[1] == "Descending"});
    }
}

}  // namespace select_tabs
