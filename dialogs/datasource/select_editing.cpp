#include "dialogs/datasource/select_editing.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "ascii/ascii.h"
#include "database/cursor.h"
#include "database/quoting.h"
#include "database/sql_text.h"

namespace {

int Number(std::size_t place) {
    return static_cast<int>(place);
}

template <class Visit>
void ForEach(KX_CONDITIONS& conditions, const Visit& visit) {
    for (KX_CONDITION& condition : conditions) {
        visit(condition.left);
        visit(condition.right);
    }
}

// One word, and perhaps how it sorts.
bool IsAlone(const std::vector<std::string_view>& words, KX_DBDIALECT dialect) {
    if (words.size() < 2) return !words.empty();
    const bool isCollated = dialect.kind == KX_DBDIALECT::SQLITE && kxdbIsSameWord(words[1], "collate");
    return isCollated || kxdbIsOneOf(words[1], {"asc", "desc", "nulls"});
}

// AND binds closer than OR: beside other conditions such ones stand in brackets.
void Bracket(KX_CONDITIONS& conditions) {
    if (std::ranges::none_of(conditions, &KX_CONDITION::isOr)) return;
    std::string all;
    for (const KX_CONDITION& condition : conditions)
        all += (all.empty() ? "" : condition.isOr ? " OR " : " AND ") + kxdbConditionText(condition);
    conditions = {{'(' + all + ')'}};
}
void Add(KX_CONDITIONS& conditions, KX_CONDITIONS more) {
    Bracket(conditions);
    Bracket(more);
    conditions.insert(conditions.end(), more.begin(), more.end());
}

// Its neighbours are joined by OR when one of them stood beside it so.
void Erase(KX_CONDITIONS& conditions, std::size_t number) {
    const bool isOr = conditions[number].isOr;
    const auto next = conditions.erase(conditions.begin() + Number(number));
    if (next != conditions.end()) next->isOr = number > 0 && (next->isOr || isOr);
}

}  // namespace

// ---- What names mean ----

const PZV_QUICKTABLE& PZV_SELECTEDITING::tableOf(const KX_SELECT::Table& table) {
    const auto [found, isNew] = known_.try_emplace(table.name);
    const auto name = kxdbReadColumnName(table.name, dialect_);
    if (isNew && name) found->second = pzvReadTable(transaction_, {name->column, name->table});
    return found->second;
}

bool PZV_SELECTEDITING::isSameName(std::string_view one, std::string_view other) const {
    return dialect_.kind == KX_DBDIALECT::POSTGRES ? one == other : kxdbIsSameWord(one, other);
}

std::string PZV_SELECTEDITING::shownName(const KX_SELECT::Table& table) const {
    return kxdbNameIn(table.shownName(), dialect_);
}

int PZV_SELECTEDITING::columnOf(const KX_SELECT::Table& table, std::string_view name) {
    const auto& columns = tableOf(table).columns;
    const auto column =
        std::ranges::find_if(columns, [&](const KX_DBCOLUMN& each) { return isSameName(each.name, name); });
    return column == columns.end() ? -1 : Number(static_cast<std::size_t>(column - columns.begin()));
}

// A name without its table counts when only one has such a column.
PZV_COLUMNPLACE PZV_SELECTEDITING::placeOf(const KX_COLUMNNAME& name) {
    PZV_COLUMNPLACE found;
    for (std::size_t i = 0; i < select.tables.size(); ++i) {
        if (!name.table.empty() && !isSameName(shownName(select.tables[i]), name.table)) continue;
        const int column = columnOf(select.tables[i], name.column);
        if (column < 0) continue;
        if (found.table >= 0) return {};
        found = {Number(i), column};
    }
    return found;
}
PZV_COLUMNPLACE PZV_SELECTEDITING::placeOf(const std::string& expression) {
    const auto name = kxdbReadColumnName(expression, dialect_);
    return name ? placeOf(*name) : PZV_COLUMNPLACE{};
}

bool PZV_SELECTEDITING::isColumn(std::string_view name) {
    return std::ranges::any_of(select.tables,
                               [&](const KX_SELECT::Table& table) { return columnOf(table, name) >= 0; });
}

bool PZV_SELECTEDITING::isOwn(const KX_NAMEDCOLUMN& named) {
    return std::ranges::none_of(named.around, [&](const KX_SELECT::Table& inner) {
        if (!named.name.table.empty()) return isSameName(shownName(inner), named.name.table);
        return tableOf(inner).columns.empty() || columnOf(inner, named.name.column) >= 0;
    });
}

bool PZV_SELECTEDITING::names(const std::string& expression, std::size_t table) {
    return std::ranges::any_of(kxdbColumnsNamedIn(expression, dialect_), [&](const KX_NAMEDCOLUMN& named) {
        if (!isOwn(named)) return false;
        return named.name.table.empty() ? placeOf(named.name).table == Number(table)
                                        : isSameName(shownName(select.tables[table]), named.name.table);
    });
}

const KX_SELECT::Column* PZV_SELECTEDITING::resultCalled(const KX_COLUMNNAME& name) const {
    const auto found = std::ranges::find_if(select.columns, [&](const KX_SELECT::Column& column) {
        return !column.alias.empty() && isSameName(kxdbNameIn(column.alias, dialect_), name.column);
    });
    return name.table.empty() && found != select.columns.end() ? &*found : nullptr;
}
// A name alone means the result's own column there, whatever the tables have.
const KX_SELECT::Column* PZV_SELECTEDITING::resultSortedBy(const KX_SELECT::Order& order) const {
    const auto words = kxdbWords(order.expression, dialect_);
    return IsAlone(words, dialect_) ? resultCalled({"", kxdbNameIn(words[0], dialect_)}) : nullptr;
}

// MariaDB takes names there for the result's own.
bool PZV_SELECTEDITING::isHavingOfResults() const {
    return dialect_.kind == KX_DBDIALECT::MYSQL;
}

// "*" or "table.*".
bool PZV_SELECTEDITING::showsAllOf(const std::string& expression, std::size_t table) {
    if (expression == "*") return true;
    const auto named = kxdbColumnsNamedIn(expression, dialect_);
    return named.size() == 1 && named[0].text == expression && named[0].name.column == "*" &&
           names(expression, table);
}

std::string PZV_SELECTEDITING::nameOf(PZV_COLUMNPLACE place) {
    const KX_SELECT::Table& table = select.tables[static_cast<std::size_t>(place.table)];
    const KX_DBCOLUMN& column = tableOf(table).columns[static_cast<std::size_t>(place.column)];
    return std::string(table.shownName()) + '.' + kxvmDbQuoteName(transaction_, column.name);
}

std::vector<std::string> PZV_SELECTEDITING::columnNames() {
    std::vector<std::string> names;
    for (std::size_t i = 0; i < select.tables.size(); ++i)
        for (std::size_t column = 0; column < tableOf(select.tables[i]).columns.size(); ++column)
            names.push_back(nameOf({Number(i), Number(column)}));
    return names;
}

// ---- What is shown ----

std::vector<PZV_TABLEBOX> PZV_SELECTEDITING::boxes() {
    std::vector<PZV_TABLEBOX> boxes;
    for (const KX_SELECT::Table& table : select.tables) {
        const PZV_QUICKTABLE& known = tableOf(table);
        const std::string name = shownName(table);
        const bool hasAll = std::ranges::any_of(select.columns, [&](const KX_SELECT::Column& column) {
            return showsAllOf(column.expression, boxes.size());
        });
        PZV_TABLEBOX box{table.alias.empty() ? name : name + "  (" + known.table.name + ")", {}};
        for (const KX_DBCOLUMN& column : known.columns)
            box.columns.push_back({column.name, std::ranges::count(known.keys, column.name) > 0, hasAll});
        boxes.push_back(std::move(box));
    }
    for (const KX_SELECT::Column& column : select.columns)
        if (const PZV_COLUMNPLACE place = placeOf(column.expression); place.table >= 0)
            boxes[static_cast<std::size_t>(place.table)]
                .columns[static_cast<std::size_t>(place.column)]
                .isChecked = true;
    return boxes;
}

std::vector<PZV_SELECTEDITING::Link> PZV_SELECTEDITING::links() {
    std::vector<Link> links;
    const auto add = [&](const KX_CONDITIONS& conditions, int table) {
        // Beside an OR a condition joins nothing by itself.
        if (std::ranges::any_of(conditions, &KX_CONDITION::isOr)) return;
        for (std::size_t i = 0; i < conditions.size(); ++i) {
            const PZV_COLUMNPLACE from = placeOf(conditions[i].left), to = placeOf(conditions[i].right);
            if (from.table >= 0 && to.table >= 0 && from.table != to.table)
                links.push_back({from, to, table, i});
        }
    };
    for (std::size_t i = 0; i < select.tables.size(); ++i) add(select.tables[i].on, Number(i));
    add(select.where, -1);
    return links;
}

std::vector<PZV_TABLELINE> PZV_SELECTEDITING::lines() {
    std::vector<PZV_TABLELINE> lines;
    for (const Link& link : links()) {
        const int later = std::max(link.from.table, link.to.table);
        // Elsewhere than at its own join a condition only takes rows away.
        const KX_KEEPS keeps =
            link.table == later ? select.tables[static_cast<std::size_t>(later)].keeps : KX_KEEPS::NONE;
        const bool keepsOwn = keeps == KX_KEEPS::OWN || keeps == KX_KEEPS::BOTH;
        const bool keepsBefore = keeps == KX_KEEPS::BEFORE || keeps == KX_KEEPS::BOTH;
        const bool isForward = link.to.table > link.from.table;
        lines.push_back({link.from, link.to, conditionsOf(link)[link.condition].comparison,
                         isForward ? keepsBefore : keepsOwn, isForward ? keepsOwn : keepsBefore});
    }
    return lines;
}

std::vector<bool> PZV_SELECTEDITING::tablesJoinedTo(std::size_t table) {
    const std::size_t count = select.tables.size();
    std::vector<std::vector<bool>> named;  // by each condition
    const auto add = [&](const KX_CONDITIONS& conditions) {
        for (const KX_CONDITION& condition : conditions) {
            std::vector<bool>& tables = named.emplace_back(count);
            for (std::size_t i = 0; i < count; ++i) tables[i] = names(kxdbConditionText(condition), i);
        }
    };
    for (const KX_SELECT::Table& each : select.tables) add(each.on);
    add(select.where);
    std::vector<bool> reached(count);
    reached[table] = true;
    for (std::size_t round = 0; round < count; ++round)
        for (const std::vector<bool>& tables : named) {
            bool meets = false;
            for (std::size_t i = 0; i < count; ++i) meets |= tables[i] && reached[i];
            for (std::size_t i = 0; i < count && meets; ++i) reached[i] = reached[i] || tables[i];
        }
    return reached;
}

std::string PZV_SELECTEDITING::loneTable() {
    std::vector<bool> reached;  // by the largest group
    for (std::size_t i = 0; i < select.tables.size(); ++i) {
        std::vector<bool> group = tablesJoinedTo(i);
        if (std::ranges::count(group, true) > std::ranges::count(reached, true)) reached = std::move(group);
        if (std::ranges::count(reached, false) == 0) break;
    }
    const auto lone = std::ranges::find(reached, false);
    return lone == reached.end() ? ""
                                 : shownName(select.tables[static_cast<std::size_t>(lone - reached.begin())]);
}

std::string PZV_SELECTEDITING::looseColumn() {
    const bool hasTotal = std::ranges::any_of(
        select.columns, [this](const auto& column) { return kxdbIsTotal(column.expression, dialect_); });
    if (!hasTotal && select.group.empty()) return "";
    std::vector<PZV_COLUMNPLACE> grouped;
    for (const std::string& item : select.group) {
        const PZV_COLUMNPLACE place = placeOf(item);
        if (place.table < 0) return "";  // the number or the name of a column, or an expression
        grouped.push_back(place);
    }
    // With its key a table's row is settled.
    const auto hasKey = [&](int table) {
        const PZV_QUICKTABLE& known = tableOf(select.tables[static_cast<std::size_t>(table)]);
        return !known.keys.empty() && std::ranges::all_of(known.keys, [&](const std::string& key) {
            return std::ranges::any_of(grouped, [&](PZV_COLUMNPLACE place) {
                return place.table == table &&
                       known.columns[static_cast<std::size_t>(place.column)].name == key;
            });
        });
    };
    for (const KX_SELECT::Column& column : select.columns)
        if (const PZV_COLUMNPLACE place = placeOf(column.expression);
            place.table >= 0 && !std::ranges::count(grouped, place) && !hasKey(place.table))
            return kxdbReadColumnName(column.expression, dialect_)->column;
    return "";
}

// ---- Changes ----

KX_CONDITIONS& PZV_SELECTEDITING::conditionsOf(const Link& link) {
    return link.table < 0 ? select.where : select.tables[static_cast<std::size_t>(link.table)].on;
}

// Tables that join nothing keep nothing either.
void PZV_SELECTEDITING::spellOut() {
    kxdbJoinTables(select, dialect_);
    for (KX_SELECT::Table& table : select.tables)
        if (table.on.empty()) table.keeps = KX_KEEPS::NONE;
}

template <class NameFor>
void PZV_SELECTEDITING::replaceNames(std::string& expression, const NameFor& nameFor) {
    const std::string before = expression;
    const std::vector<KX_NAMEDCOLUMN> all = kxdbColumnsNamedIn(before, dialect_);
    for (auto named = all.rbegin(); named != all.rend(); ++named)
        if (isOwn(*named))
            if (const std::string name = std::invoke(nameFor, *this, *named); !name.empty())
                expression.replace(static_cast<std::size_t>(named->text.data() - before.data()),
                                   named->text.size(), name);
}

std::string PZV_SELECTEDITING::qualified(const KX_NAMEDCOLUMN& named) {
    const PZV_COLUMNPLACE place = placeOf(named.name);
    return place.table < 0 ? "" : nameOf(place);
}

// What one table alone had can get another meaning beside a second one.
void PZV_SELECTEDITING::qualify() {
    const auto rename = [this](std::string& expression) {
        replaceNames(expression, &PZV_SELECTEDITING::qualified);
    };
    for (KX_SELECT::Column& column : select.columns) rename(column.expression);
    for (KX_SELECT::Table& table : select.tables) ForEach(table.on, rename);
    ForEach(select.where, rename);
    for (std::string& item : select.group) rename(item);
    ForEach(select.having, [this](std::string& expression) {
        replaceNames(expression, [](PZV_SELECTEDITING& self, const KX_NAMEDCOLUMN& named) {
            return self.isHavingOfResults() && self.resultCalled(named.name) ? "" : self.qualified(named);
        });
    });
    for (KX_SELECT::Order& order : select.order)
        if (!resultSortedBy(order)) rename(order.expression);
}

// Wherever the rest of the SELECT calls them by their names. `alsoFirst`: also where no column of a table
// could be meant by those.
void PZV_SELECTEDITING::spellOutResults(const std::function<bool(const KX_SELECT::Column&)>& isMeant,
                                        bool alsoFirst) {
    const auto spellOut = [&](std::string& expression, bool isFirst) {
        if (isFirst && !alsoFirst) return;
        replaceNames(expression, [&](auto&, const KX_NAMEDCOLUMN& named) -> std::string {
            const KX_SELECT::Column* result = resultCalled(named.name);
            if (!result || !isMeant(*result) || (!isFirst && isColumn(named.name.column))) return "";
            const bool isAlone = named.text == expression || kxdbReadColumnName(result->expression, dialect_);
            return isAlone ? result->expression : '(' + result->expression + ')';
        });
    };
    for (std::string& item : select.group) spellOut(item, false);
    ForEach(select.having, [&](std::string& expression) { spellOut(expression, isHavingOfResults()); });
    for (KX_SELECT::Order& order : select.order) spellOut(order.expression, resultSortedBy(order) != nullptr);
}

void PZV_SELECTEDITING::renameResult(std::size_t column, const std::string& alias) {
    const std::string before = column < select.columns.size() ? select.columns[column].alias : "";
    if (!before.empty())
        spellOutResults([&](const KX_SELECT::Column& result) { return result.alias == before; }, true);
    // The new name would take the place of a column that is called alike.
    const std::string name = kxdbNameIn(alias, dialect_);
    for (KX_SELECT::Order& order : select.order)
        if (!resultSortedBy(order))
            replaceNames(order.expression, [&](auto&, const KX_NAMEDCOLUMN& named) {
                return isSameName(named.name.column, name) ? qualified(named) : "";
            });
}

std::vector<KX_SELECT::Column> PZV_SELECTEDITING::columnsWithoutStars() {
    std::vector<KX_SELECT::Column> columns;
    for (const KX_SELECT::Column& column : select.columns) {
        const std::size_t before = columns.size();
        for (std::size_t i = 0; i < select.tables.size(); ++i) {
            const std::size_t count =
                showsAllOf(column.expression, i) ? tableOf(select.tables[i]).columns.size() : 0;
            for (std::size_t each = 0; each < count; ++each)
                columns.push_back({nameOf({Number(i), Number(each)})});
        }
        if (columns.size() == before) columns.push_back(column);
    }
    return columns;
}

// "ORDER BY 2" would mean another column.
void PZV_SELECTEDITING::nameNumbers() {
    const auto numberIn = [this](const std::string& item) {
        const auto words = kxdbWords(item, dialect_);
        const bool isNumber =
            IsAlone(words, dialect_) && words[0].size() < 5 && std::ranges::all_of(words[0], ascii::isDigit);
        return isNumber ? std::stoul(std::string(words[0])) : 0;
    };
    const std::vector<KX_SELECT::Column> columns = columnsWithoutStars();
    const auto name = [&](std::string& item, bool isGroup) {
        const std::size_t number = numberIn(item);
        if (number == 0 || number > columns.size()) return;
        auto [text, alias] = columns[number - 1];
        const KX_SELECT::Column* called =
            alias.empty() ? nullptr : resultCalled({"", kxdbNameIn(alias, dialect_)});
        const bool isClear =
            called && called->expression == text && (!isGroup || !isColumn(kxdbNameIn(alias, dialect_)));
        if (isClear)
            text = alias;
        else
            replaceNames(text, &PZV_SELECTEDITING::qualified);
        item.replace(0, std::to_string(number).size(), text);
    };
    for (std::string& item : select.group) name(item, true);
    for (KX_SELECT::Order& order : select.order) name(order.expression, false);
    // A constant sorts nothing, and would be taken for a number again.
    std::erase_if(select.group, numberIn);
    std::erase_if(select.order,
                  [&](const KX_SELECT::Order& order) { return numberIn(order.expression) > 0; });
}

KX_DBCOLUMN PZV_SELECTEDITING::typeOf(const std::string& expression) {
    const PZV_COLUMNPLACE place = placeOf(expression);
    if (place.table < 0) {
        const auto name = kxdbReadColumnName(expression, dialect_);
        const KX_SELECT::Column* const result = name ? resultCalled(*name) : nullptr;
        return typeOfResult(result ? result->expression : expression);
    }
    const KX_SELECT::Table& table = select.tables[static_cast<std::size_t>(place.table)];
    return tableOf(table).columns[static_cast<std::size_t>(place.column)];
}

KX_DBCOLUMN PZV_SELECTEDITING::typeOfResult(const std::string& expression) {
    if (select.tables.empty() || !kxdbArguments(expression, dialect_).empty()) return {};
    KX_SELECT asked{.columns = {{expression}}};
    for (const KX_SELECT::Table& table : select.tables) asked.tables.push_back({table.name, table.alias});
    const std::string sql = kxdbWriteSelect(asked);
    const auto [known, isNew] = types_.try_emplace(sql);
    if (isNew && kxvmDbDescribeSelect(transaction_, sql) && transaction_.columns.size() == 1)
        known->second = transaction_.columns[0];
    return known->second;
}

void PZV_SELECTEDITING::addTable(const KX_DBTABLE& table) {
    KX_SELECT::Table added{kxvmDbQuoteName(transaction_, table)};
    qualify();
    // Beside other words, and in groups, a table's column goes before one of the result that is called alike.
    spellOutResults(
        [&](const KX_SELECT::Column& result) {
            return columnOf(added, kxdbNameIn(result.alias, dialect_)) >= 0;
        },
        false);
    const auto isTaken = [&](const std::string& name) {
        return std::ranges::any_of(select.tables, [&](const KX_SELECT::Table& other) {
            return kxdbIsSameWord(shownName(other), name);
        });
    };
    for (int number = 2; isTaken(shownName(added)); ++number)
        added.alias = kxvmDbQuoteName(transaction_, table.name + '_' + std::to_string(number));
    const bool isNew = isNewList();
    addJoined(added);
    if (isNew) select.tables = newTables_ = joined(select.tables);
}

// Nobody chose a column or changed a line yet. What else was said, as an order, holds for any joins.
bool PZV_SELECTEDITING::isNewList() {
    if (!select.columns.empty()) return false;
    spellOut();
    return select.tables.size() < 2 || select.tables == newTables_;
}

void PZV_SELECTEDITING::addJoined(KX_SELECT::Table added) {
    added.isJoined = !select.tables.empty();
    select.tables.push_back(std::move(added));
    spellOut();
    const std::size_t own = select.tables.size() - 1;
    std::vector<bool> kept;
    for (const bool mayBeTwin : {false, true})
        for (std::size_t other = 0; other < own; ++other) {
            if (tablesJoinedTo(own)[other]) continue;
            const PZV_RELATION relation = relationOf(other, own);
            if (relation.empty() || (!mayBeTwin && hasTwin(own, other, relation))) continue;
            kept.push_back(keepsRows_ && pzvMayLack(select.tables, tableOf(select.tables[other]),
                                                    tableOf(select.tables[own]), relation));
            for (const auto& [otherColumn, ownColumn] : relation)
                join({Number(other), otherColumn}, {Number(own), ownColumn});
        }
    // What joins two others takes away the rows of one that don't belong to the other.
    if (kept == std::vector{true}) select.tables[own].keeps = KX_KEEPS::BEFORE;
}

// Begun with the table from which most of the others keep its rows, in whatever order people chose them:
// sales without a buyer belong to the list, too. Nothing is gained by them where a table stays alone for it.
std::vector<KX_SELECT::Table> PZV_SELECTEDITING::joined(std::vector<KX_SELECT::Table> tables) {
    const KX_SELECT present = std::exchange(select, {});
    std::vector<KX_SELECT::Table> best;
    const auto worth = [](const std::vector<KX_SELECT::Table>& each) {
        return std::pair(-std::ranges::count(each, KX_CONDITIONS(), &KX_SELECT::Table::on),
                         std::ranges::count(each, KX_KEEPS::BEFORE, &KX_SELECT::Table::keeps));
    };
    for (std::size_t first = 0; first < tables.size(); ++first) {
        std::vector<KX_SELECT::Table> rest;
        for (const KX_SELECT::Table& table : tables) rest.push_back({table.name, table.alias});
        std::rotate(rest.begin(), rest.begin() + Number(first), rest.begin() + Number(first) + 1);
        select = {};
        while (!rest.empty()) {
            const auto next = std::ranges::find_if(
                rest, [this](const KX_SELECT::Table& table) { return isRelated(table); });
            const auto taken = next == rest.end() ? rest.begin() : next;
            addJoined(*taken);
            rest.erase(taken);
        }
        if (best.empty() || worth(select.tables) > worth(best)) best = select.tables;
    }
    select = present;
    return best;
}

// To one of those that are there.
bool PZV_SELECTEDITING::isRelated(const KX_SELECT::Table& table) {
    return std::ranges::any_of(select.tables, [&](const KX_SELECT::Table& other) {
        return !pzvRelations(tableOf(other), tableOf(table), relatedBy()).empty();
    });
}

PZV_RELATED PZV_SELECTEDITING::relatedBy() {
    const bool hasKeys = std::ranges::any_of(
        select.tables, [this](const KX_SELECT::Table& each) { return !tableOf(each).foreignKeys.empty(); });
    return hasKeys ? PZV_RELATED::BY_KEYS : PZV_RELATED::BY_NAMES;
}

// Of several keys the one that joins the least yet: each of two drugs that interact is another one.
PZV_RELATION PZV_SELECTEDITING::relationOf(std::size_t one, std::size_t other) {
    const auto relations =
        pzvRelations(tableOf(select.tables[one]), tableOf(select.tables[other]), relatedBy());
    const std::vector<PZV_TABLELINE> joined = lines();
    const auto uses = [&](const PZV_RELATION& pairs) {
        return std::ranges::count_if(joined, [&](const PZV_TABLELINE& line) {
            return std::ranges::any_of(pairs, [&](const PZV_COLUMNPAIR& pair) {
                const PZV_COLUMNPLACE ends[] = {{Number(one), pair.one}, {Number(other), pair.other}};
                return std::ranges::count(ends, line.from) + std::ranges::count(ends, line.to) > 0;
            });
        });
    };
    const auto least = std::ranges::min_element(relations, {}, uses);
    return least == relations.end() ? PZV_RELATION() : *least;
}

// The same table is joined there by the same column: it would bring the clerk of a sale again, not his boss.
bool PZV_SELECTEDITING::hasTwin(std::size_t own, std::size_t other, const PZV_RELATION& relation) {
    const PZV_COLUMNPLACE there{Number(other), relation[0].one};
    return std::ranges::any_of(lines(), [&](const PZV_TABLELINE& line) {
        if (line.from != there && line.to != there) return false;
        const PZV_COLUMNPLACE here = line.from == there ? line.to : line.from;
        return here.column == relation[0].other &&
               select.tables[static_cast<std::size_t>(here.table)].name == select.tables[own].name;
    });
}

void PZV_SELECTEDITING::removeTable(int table) {
    const auto number = static_cast<std::size_t>(table);
    nameNumbers();
    qualify();
    spellOut();
    const bool isNew = isNewList();
    const auto isResultsOf = [&](const KX_SELECT::Column* result) {
        return result && names(result->expression, number);
    };
    // By now a name without its table is one of the result.
    const auto goes = [&](const std::string& expression) {
        return std::ranges::any_of(
            kxdbColumnsNamedIn(expression, dialect_), [&](const KX_NAMEDCOLUMN& named) {
                const auto& [table, column] = named.name;
                return isOwn(named) && (table.empty() ? isResultsOf(resultCalled(named.name))
                                                      : isSameName(shownName(select.tables[number]), table));
            });
    };
    const auto erase = [&](KX_CONDITIONS& conditions) {
        for (std::size_t i = conditions.size(); i > 0; --i)
            if (goes(kxdbConditionText(conditions[i - 1]))) Erase(conditions, i - 1);
    };
    for (KX_SELECT::Table& other : select.tables) erase(other.on);
    erase(select.where);
    erase(select.having);
    std::erase_if(select.group, goes);
    std::erase_if(select.order, [&](const KX_SELECT::Order& order) {
        const KX_SELECT::Column* result = resultSortedBy(order);
        return result ? isResultsOf(result) : goes(order.expression);
    });
    std::erase_if(select.columns, [&](const auto& column) { return names(column.expression, number); });
    select.tables.erase(select.tables.begin() + table);
    if (select.tables.empty()) return;
    // The first one has nothing before it to be joined to.
    KX_SELECT::Table& first = select.tables.front();
    if (!first.on.empty()) Add(select.where, std::exchange(first.on, {}));
    first.isJoined = false;
    spellOut();
    // Others may have been joined by way of it alone.
    if (isNew) select.tables = newTables_ = joined(select.tables);
}

void PZV_SELECTEDITING::check(PZV_COLUMNPLACE place) {
    const std::vector<PZV_TABLEBOX> shown = boxes();
    const auto isChecked = [&](int table, int column) {
        return shown[static_cast<std::size_t>(table)].columns[static_cast<std::size_t>(column)].isChecked;
    };
    nameNumbers();
    select.columns = columnsWithoutStars();  // which can't leave one out
    const auto change = [&](PZV_COLUMNPLACE column, bool shows) {
        for (std::size_t i = select.columns.size(); i > 0; --i) {
            if (placeOf(select.columns[i - 1].expression) != column) continue;
            renameResult(i - 1, {});
            select.columns.erase(select.columns.begin() + Number(i - 1));
        }
        if (shows) select.columns.push_back({nameOf(column)});
    };
    if (place.column >= 0) return change(place, !isChecked(place.table, place.column));
    const auto& columns = shown[static_cast<std::size_t>(place.table)].columns;
    const bool hasAll = std::ranges::all_of(columns, &PZV_TABLEBOX::Column::isChecked);
    for (int column = 0; column < Number(columns.size()); ++column)
        if (hasAll || !isChecked(place.table, column)) change({place.table, column}, !hasAll);
}

void PZV_SELECTEDITING::join(PZV_COLUMNPLACE from, PZV_COLUMNPLACE to) {
    spellOut();
    if (from.table > to.table) std::swap(from, to);
    Add(select.tables[static_cast<std::size_t>(to.table)].on, {{nameOf(from), "=", nameOf(to)}});
}

// Rows without a match are kept by a join alone: what stood elsewhere becomes a condition of it.
void PZV_SELECTEDITING::changeLine(int line, const std::string& comparison, bool keepsFrom, bool keepsTo) {
    const Link link = links()[static_cast<std::size_t>(line)];
    KX_CONDITION& condition = conditionsOf(link)[link.condition];
    condition.comparison = comparison;
    const auto later = static_cast<std::size_t>(std::max(link.from.table, link.to.table));
    const bool isForward = link.to.table > link.from.table;
    const bool keepsBefore = isForward ? keepsFrom : keepsTo, keepsOwn = isForward ? keepsTo : keepsFrom;
    const bool isOwn = link.table == Number(later);
    if (!keepsBefore && !keepsOwn) {
        if (isOwn) select.tables[later].keeps = KX_KEEPS::NONE;
        return;
    }
    if (!isOwn) {
        const KX_CONDITION moved{condition.left, comparison, condition.right};
        Erase(conditionsOf(link), link.condition);
        Add(select.tables[later].on, {moved});
    }
    // Other lines in WHERE would take the kept rows away again: they go into the joins as if all tables were
    // listed.
    qualify();
    select.tables[later].keeps = KX_KEEPS::NONE;
    for (std::size_t i = select.tables.size() - 1; i > 0 && select.tables[i].keeps < KX_KEEPS::OWN; --i) {
        if (select.tables[i].keeps != KX_KEEPS::NONE) continue;
        Bracket(select.tables[i].on);
        select.tables[i].isJoined = false;
    }
    spellOut();
    select.tables[later].keeps = !keepsBefore ? KX_KEEPS::OWN : keepsOwn ? KX_KEEPS::BOTH : KX_KEEPS::BEFORE;
}

void PZV_SELECTEDITING::removeLine(int line) {
    const Link link = links()[static_cast<std::size_t>(line)];
    Erase(conditionsOf(link), link.condition);
    spellOut();
}
