#include <algorithm>

#include "database/cursor.h"
#include "database/quoting.h"
#include "dialogs/datasource/quick_select.h"
#include "dialogs/datasource/value_in_sql.h"
#include "engine/property/letter_case.h"
#include "painter/object/messages.h"
#include "resources/resources.h"
#include "resources/texts.h"

namespace {

int FindColumn(const PZV_QUICKTABLE& table, std::string_view name) {
    const auto found = std::ranges::find_if(
        table.columns, [&](const KX_DBCOLUMN& column) { return zve::sameName(column.name, name); });
    return found == table.columns.end() ? -1 : static_cast<int>(found - table.columns.begin());
}

// An owner isn't always told.
bool IsTable(const KX_DBTABLE& one, const KX_DBTABLE& other) {
    return zve::sameName(one.name, other.name) &&
           (one.owner.empty() || other.owner.empty() || zve::sameName(one.owner, other.owner));
}

std::string FullName(const KX_TRANSACTION& transaction, const PZV_QUICKTABLE& table,
                     const std::string& column) {
    return kxvmDbQuoteName(transaction, table.table) + '.' + kxvmDbQuoteName(transaction, column);
}

struct Place {
    const PZV_QUICKTABLE* table = nullptr;
    const KX_DBCOLUMN* column = nullptr;
};

Place PlaceOf(const PZV_QUICKSELECT& select, int number) {
    auto left = static_cast<std::size_t>(number);
    if (number < 0) return {};
    for (const PZV_QUICKTABLE& table : select.tables) {
        if (left < table.columns.size()) return {&table, &table.columns[left]};
        left -= table.columns.size();
    }
    return {};
}

std::vector<std::string> Join(const KX_TRANSACTION& transaction, const PZV_QUICKTABLE& one,
                              const PZV_QUICKTABLE& other, PZV_RELATED related) {
    std::vector<std::string> conditions;
    const auto name = [&](const PZV_QUICKTABLE& table, int column) {
        return FullName(transaction, table, table.columns[static_cast<std::size_t>(column)].name);
    };
    for (const auto& [column, otherColumn] : pzvRelation(one, other, related))
        conditions.push_back(name(one, column) + " = " + name(other, otherColumn));
    return conditions;
}

std::string Joined(const std::vector<std::string>& parts, std::string_view separator) {
    std::string text;
    for (const std::string& part : parts) text += (text.empty() ? "" : std::string(separator)) + part;
    return text;
}

struct Group {
    std::vector<const PZV_QUICKTABLE*> joined, rest;
    std::vector<std::string> conditions;
};

// Each table is joined to one that is connected already, whatever their order.
Group GroupOf(const KX_TRANSACTION& transaction, const std::vector<PZV_QUICKTABLE>& tables,
              const PZV_QUICKTABLE& first) {
    const PZV_RELATED related = pzvRelatedBy(tables);
    Group group{{&first}, {}, {}};
    for (const PZV_QUICKTABLE& table : tables)
        if (&table != &first) group.rest.push_back(&table);
    const auto connects = [&](const PZV_QUICKTABLE* table) {
        for (const PZV_QUICKTABLE* other : group.joined) {
            const std::vector<std::string> found = Join(transaction, *other, *table, related);
            group.conditions.insert(group.conditions.end(), found.begin(), found.end());
            if (!found.empty()) return true;
        }
        return false;
    };
    while (true) {
        const auto next = std::ranges::find_if(group.rest, connects);
        if (next == group.rest.end()) return group;
        group.joined.push_back(*next);
        group.rest.erase(next);
    }
}

// Those that stand outside the largest group are told.
bool JoinAll(const KX_TRANSACTION& transaction, const std::vector<PZV_QUICKTABLE>& tables,
             std::vector<std::string>& conditions, std::string& reason) {
    Group largest;
    for (const PZV_QUICKTABLE& first : tables) {
        Group group = GroupOf(transaction, tables, first);
        if (group.joined.size() > largest.joined.size()) largest = std::move(group);
        if (largest.rest.empty()) break;
    }
    conditions = std::move(largest.conditions);
    std::vector<std::string> lone;
    for (const PZV_QUICKTABLE* table : largest.rest) lone.push_back(table->table.name);
    if (!lone.empty()) reason = pzvFormatFromId(texts::kNoCommonKey, {Joined(lone, ", ")});
    return lone.empty();
}

bool AddCriteria(const KX_TRANSACTION& transaction, const PZV_QUICKSELECT& select,
                 std::vector<std::string>& conditions, std::string& reason) {
    for (const PZV_QUICKCRITERION& criterion : select.criteria) {
        const Place place = PlaceOf(select, criterion.column);
        if (!place.column || criterion.value.empty()) continue;
        const std::string name = FullName(transaction, *place.table, place.column->name);
        const auto condition =
            pzvConditionInSql(transaction, {*place.column, name, criterion.comparison}, criterion.value);
        if (!condition) {
            reason = pzvNoValueInSql(criterion.value, place.column->name, place.column->type,
                                     criterion.comparison);
            return false;
        }
        conditions.push_back(*condition);
    }
    return true;
}

}  // namespace

// Columns are described as those of a SELECT: a table needn't say what they hold, its values do.
PZV_QUICKTABLE pzvReadTable(KX_TRANSACTION& transaction, const KX_DBTABLE& table) {
    kxvmDbDescribeSelect(transaction, "SELECT * FROM " + kxvmDbQuoteName(transaction, table));
    return {table, transaction.columns, kxvmDbPrimaryKeys(transaction, table),
            kxvmDbForeignKeys(transaction, table)};
}

PZV_RELATED pzvRelatedBy(const std::vector<PZV_QUICKTABLE>& tables) {
    const bool hasKeys =
        std::ranges::any_of(tables, [](const PZV_QUICKTABLE& table) { return !table.foreignKeys.empty(); });
    return hasKeys ? PZV_RELATED::BY_KEYS : PZV_RELATED::BY_NAMES;
}

std::vector<PZV_RELATION> pzvRelations(const PZV_QUICKTABLE& one, const PZV_QUICKTABLE& other,
                                       PZV_RELATED related) {
    using ColumnNames = decltype(KX_DBFOREIGNKEY::columns);
    std::vector<ColumnNames> keys;
    for (const KX_DBFOREIGNKEY& key : one.foreignKeys)
        if (IsTable(key.table, other.table)) keys.push_back(key.columns);
    for (const KX_DBFOREIGNKEY& key : other.foreignKeys)
        if (IsTable(key.table, one.table)) {
            ColumnNames& names = keys.emplace_back();
            for (const auto& [here, there] : key.columns) names.emplace_back(there, here);
        }
    // Of several, one whose columns are called alike: "dept_id" rather than "manager_id".
    std::ranges::stable_partition(keys, [](const ColumnNames& names) {
        return std::ranges::all_of(names,
                                   [](const auto& pair) { return zve::sameName(pair.first, pair.second); });
    });
    // Two keys that are both called "id" say nothing.
    if (related == PZV_RELATED::BY_NAMES && !std::ranges::equal(one.keys, other.keys, zve::sameName))
        for (const PZV_QUICKTABLE* keyed : {&one, &other}) {
            ColumnNames& names = keys.emplace_back();
            for (const std::string& key : keyed->keys) names.emplace_back(key, key);
        }
    std::vector<PZV_RELATION> relations;
    for (const ColumnNames& names : keys) {
        PZV_RELATION pairs;
        for (const auto& [here, there] : names)
            pairs.push_back({FindColumn(one, here), FindColumn(other, there)});
        const auto isKnown = [](const PZV_COLUMNPAIR& pair) { return pair.one >= 0 && pair.other >= 0; };
        if (!pairs.empty() && std::ranges::all_of(pairs, isKnown)) relations.push_back(std::move(pairs));
    }
    return relations;
}

PZV_RELATION pzvRelation(const PZV_QUICKTABLE& one, const PZV_QUICKTABLE& other, PZV_RELATED related) {
    std::vector<PZV_RELATION> relations = pzvRelations(one, other, related);
    return relations.empty() ? PZV_RELATION() : std::move(relations.front());
}

std::string pzvQuickSelectSql(const KX_TRANSACTION& transaction, const PZV_QUICKSELECT& select,
                              std::string& reason) {
    reason.clear();
    std::vector<std::string> columns, tables, conditions;
    for (const int number : select.columns)
        if (const Place place = PlaceOf(select, number); place.column)
            columns.push_back(FullName(transaction, *place.table, place.column->name));
    for (const PZV_QUICKTABLE& table : select.tables)
        tables.push_back(kxvmDbQuoteName(transaction, table.table));
    if (columns.empty()) reason = LoadString(zvResources(), texts::kChooseTableAndColumns);
    if (!reason.empty() || !JoinAll(transaction, select.tables, conditions, reason) ||
        !AddCriteria(transaction, select, conditions, reason))
        return {};
    std::string sql = "SELECT " + Joined(columns, ", ") + "\nFROM " + Joined(tables, ", ");
    if (!conditions.empty()) sql += "\nWHERE " + Joined(conditions, "\n  AND ");
    if (const Place order = PlaceOf(select, select.order); order.column)
        sql += "\nORDER BY " + FullName(transaction, *order.table, order.column->name) +
               (select.descending ? " DESC" : "");
    return sql;
}
