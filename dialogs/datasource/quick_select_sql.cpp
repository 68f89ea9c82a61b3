#include <algorithm>

#include "database/cursor.h"
#include "database/quoting.h"
#include "database/writing.h"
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

struct Group {
    std::vector<const PZV_QUICKTABLE*> joined, rest;
    std::vector<KX_SELECT::Table> tables;  // those that are joined

    std::ptrdiff_t keptCount() const {
        return std::ranges::count(tables, KX_KEEPS::BEFORE, &KX_SELECT::Table::keeps);
    }
    bool isBetterThan(const Group& other) const {
        return std::pair(tables.size(), keptCount()) > std::pair(other.tables.size(), other.keptCount());
    }
};

// Each table is joined to one that is connected already, whatever their order.
Group GroupOf(const KX_TRANSACTION& transaction, const std::vector<PZV_QUICKTABLE>& tables,
              const PZV_QUICKTABLE& first) {
    const PZV_RELATED related = pzvRelatedBy(tables);
    Group group{{&first}, {}, {{kxvmDbQuoteName(transaction, first.table)}}};
    for (const PZV_QUICKTABLE& table : tables)
        if (&table != &first) group.rest.push_back(&table);
    const auto name = [&](const PZV_QUICKTABLE& table, int column) {
        return FullName(transaction, table, table.columns[static_cast<std::size_t>(column)].name);
    };
    const auto connects = [&](const PZV_QUICKTABLE* table) {
        for (const PZV_QUICKTABLE* other : group.joined) {
            const PZV_RELATION relation = pzvRelation(*other, *table, related);
            if (relation.empty()) continue;
            const bool keepsBefore = pzvMayLack(group.tables, *other, *table, relation);
            KX_SELECT::Table joined{kxvmDbQuoteName(transaction, table->table), "", true,
                                    keepsBefore ? KX_KEEPS::BEFORE : KX_KEEPS::NONE};
            for (const auto& [column, ownColumn] : relation)
                joined.on.push_back({name(*other, column), "=", name(*table, ownColumn)});
            group.tables.push_back(std::move(joined));
            return true;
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
std::vector<KX_SELECT::Table> JoinAll(const KX_TRANSACTION& transaction,
                                      const std::vector<PZV_QUICKTABLE>& tables, std::string& reason) {
    Group best;
    for (const PZV_QUICKTABLE& first : tables)
        if (Group group = GroupOf(transaction, tables, first); group.isBetterThan(best))
            best = std::move(group);
    std::string lone;
    for (const PZV_QUICKTABLE* table : best.rest) lone += (lone.empty() ? "" : ", ") + table->table.name;
    if (!lone.empty()) reason = pzvFormatFromId(texts::kNoCommonKey, {lone});
    return best.tables;
}

bool AddCriteria(const KX_TRANSACTION& transaction, const PZV_QUICKSELECT& select, KX_CONDITIONS& conditions,
                 std::string& reason) {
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
        conditions.push_back({*condition});
    }
    return true;
}

}  // namespace

// Columns are described as those of a SELECT: a table needn't say what they hold, its values do.
PZV_QUICKTABLE pzvReadTable(KX_TRANSACTION& transaction, const KX_DBTABLE& table) {
    kxvmDbDescribeSelect(transaction, "SELECT * FROM " + kxvmDbQuoteName(transaction, table));
    return {table, transaction.columns, kxvmDbPrimaryKeys(transaction, table),
            kxvmDbForeignKeys(transaction, table), kxvmDbMayBeEmpty(transaction, table)};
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

bool pzvMayLack(const std::vector<KX_SELECT::Table>& before, const PZV_QUICKTABLE& one,
                const PZV_QUICKTABLE& other, const PZV_RELATION& relation) {
    const auto names = [&](const PZV_QUICKTABLE& table, int PZV_COLUMNPAIR::*end) {
        std::vector<std::string> names;
        for (const PZV_COLUMNPAIR& pair : relation)
            names.push_back(table.columns[static_cast<std::size_t>(pair.*end)].name);
        return names;
    };
    const std::vector<std::string> ones = names(one, &PZV_COLUMNPAIR::one),
                                   others = names(other, &PZV_COLUMNPAIR::other);
    const auto isKey = [](const PZV_QUICKTABLE& table, const std::vector<std::string>& columns) {
        return !table.keys.empty() && std::ranges::all_of(table.keys, [&](const std::string& key) {
            return std::ranges::count(columns, key) > 0;
        });
    };
    const auto mayBeEmpty = [](const PZV_QUICKTABLE& table, const std::vector<std::string>& columns) {
        return std::ranges::any_of(columns, [&](const std::string& column) {
            return std::ranges::count(table.mayBeEmpty, column) > 0;
        });
    };
    const bool mayLackOne = std::ranges::any_of(
        before, [](const KX_SELECT::Table& table) { return table.keeps != KX_KEEPS::NONE; });
    return isKey(other, others) && (mayLackOne || mayBeEmpty(one, ones));
}

std::string pzvQuickSelectSql(const KX_TRANSACTION& transaction, const PZV_QUICKSELECT& select,
                              std::string& reason) {
    reason.clear();
    KX_SELECT written;
    for (const int number : select.columns)
        if (const Place place = PlaceOf(select, number); place.column)
            written.columns.push_back({FullName(transaction, *place.table, place.column->name)});
    if (written.columns.empty()) reason = LoadString(zvResources(), texts::kChooseTableAndColumns);
    if (reason.empty()) written.tables = JoinAll(transaction, select.tables, reason);
    if (!reason.empty() || !AddCriteria(transaction, select, written.where, reason)) return {};
    if (!select.keepsRows)
        for (KX_SELECT::Table& table : written.tables) table.keeps = KX_KEEPS::NONE;
    if (const Place order = PlaceOf(select, select.order); order.column)
        written.order = {{FullName(transaction, *order.table, order.column->name), select.descending}};
    return kxdbWriteSelect(written);
}
