#include "dialogs/datasource/select_editing.h"

#include <algorithm>
#include <functional>

#include "database/cursor.h"
#include "database/quoting.h"
#include "database/sql_text.h"

namespace {

// Names look alike to every database.
std::string PlainName(std::string_view name) {
    const auto read = kxdbReadColumnName(name);
    return read ? read->column : std::string(name);
}

bool Names(const std::string& expression, std::string_view table, KX_DBDIALECT dialect) {
    const auto words = kxdbWords(expression, dialect);
    for (std::size_t i = 1; i < words.size(); ++i)
        if (words[i] == "." && kxdbIsSameWord(PlainName(words[i - 1]), PlainName(table))) return true;
    return false;
}

int Number(std::size_t place) {
    return static_cast<int>(place);
}

// Whether it makes one value of many rows, as "sum(x)" does; "max(x, y)" takes two of one row.
bool IsTotal(const std::string& expression, KX_DBDIALECT dialect) {
    const auto words = kxdbWords(expression, dialect);
    for (std::size_t i = 0; i + 1 < words.size(); ++i) {
        const bool isExtreme = kxdbIsOneOf(words[i], {"MIN", "MAX"});
        if (words[i + 1] != "(" || !(isExtreme || kxdbIsOneOf(words[i], {"COUNT", "SUM", "AVG"}))) continue;
        std::size_t end = i + 2;
        bool hasTwo = false;
        for (int depth = 1; end < words.size(); ++end) {
            depth += words[end] == "(" ? 1 : words[end] == ")" ? -1 : 0;
            if (!depth) break;
            hasTwo |= depth == 1 && words[end] == ",";
        }
        const bool keepsRows = end + 1 < words.size() && kxdbIsSameWord(words[end + 1], "OVER");
        if (!keepsRows && !(isExtreme && hasTwo)) return true;
    }
    return false;
}

// All expressions in which columns stand.
void ForEach(KX_SELECT& select, const std::function<void(std::string&)>& visit) {
    const auto visitAll = [&](KX_CONDITIONS& conditions) {
        for (KX_CONDITION& condition : conditions) {
            visit(condition.left);
            visit(condition.right);
        }
    };
    for (auto& column : select.columns) visit(column.expression);
    for (auto& table : select.tables) visitAll(table.on);
    visitAll(select.where);
    for (std::string& item : select.group) visit(item);
    visitAll(select.having);
    for (auto& order : select.order) visit(order.expression);
}

}  // namespace

const PZV_QUICKTABLE& PZV_SELECTEDITING::tableOf(const KX_SELECT::Table& table) {
    const auto [found, isNew] = known_.try_emplace(table.name);
    if (isNew) {
        const auto name = kxdbReadColumnName(table.name).value_or(KX_COLUMNNAME{});
        found->second = pzvReadTable(transaction_, {name.column, name.table});
    }
    return found->second;
}

// A name without its table counts when only one has such a column.
PZV_COLUMNPLACE PZV_SELECTEDITING::placeOf(const std::string& expression) {
    const auto name = kxdbReadColumnName(expression, dialect_);
    PZV_COLUMNPLACE found;
    for (std::size_t i = 0; name && i < select.tables.size(); ++i) {
        const KX_SELECT::Table& table = select.tables[i];
        if (!name->table.empty() && !kxdbIsSameWord(PlainName(table.shownName()), name->table)) continue;
        const auto& columns = tableOf(table).columns;
        const auto column = std::ranges::find_if(
            columns, [&](const KX_DBCOLUMN& each) { return kxdbIsSameWord(each.name, name->column); });
        if (column == columns.end()) continue;
        if (found.table >= 0) return {};
        found = {Number(i), Number(static_cast<std::size_t>(column - columns.begin()))};
    }
    return found;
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
        const std::string name = PlainName(table.shownName());
        const std::string all = std::string(table.shownName()) + ".*";
        const bool hasAll = std::ranges::any_of(select.columns, [&](const KX_SELECT::Column& column) {
            return column.expression == "*" || kxdbIsSameWord(column.expression, all);
        });
        PZV_TABLEBOX box{table.alias.empty() ? name : name + "  (" + PlainName(table.name) + ")", {}};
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
        const auto later = static_cast<std::size_t>(std::max(link.from.table, link.to.table));
        const KX_KEEPS keeps = select.tables[later].keeps;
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
            for (std::size_t i = 0; i < count; ++i)
                tables[i] = Names(kxdbConditionText(condition), select.tables[i].shownName(), dialect_) ||
                            placeOf(condition.left).table == Number(i) ||
                            placeOf(condition.right).table == Number(i);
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
    return lone == reached.end()
               ? ""
               : PlainName(select.tables[static_cast<std::size_t>(lone - reached.begin())].shownName());
}

std::string PZV_SELECTEDITING::looseColumn() {
    const bool hasTotal = std::ranges::any_of(
        select.columns, [this](const auto& column) { return IsTotal(column.expression, dialect_); });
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
            return PlainName(column.expression);
    return "";
}

// ---- Changes ----

KX_CONDITIONS& PZV_SELECTEDITING::conditionsOf(const Link& link) {
    return link.table < 0 ? select.where : select.tables[static_cast<std::size_t>(link.table)].on;
}

// Tables that join nothing keep nothing either.
void PZV_SELECTEDITING::spellOut() {
    kxdbJoinTables(select);
    for (KX_SELECT::Table& table : select.tables)
        if (table.on.empty()) table.keeps = KX_KEEPS::NONE;
}

// What one table alone had can get another meaning beside a second one.
void PZV_SELECTEDITING::qualify() {
    ForEach(select, [this](std::string& expression) {
        if (const PZV_COLUMNPLACE place = placeOf(expression); place.table >= 0) expression = nameOf(place);
    });
}

KX_DBTYPE PZV_SELECTEDITING::typeOf(const std::string& expression) {
    const PZV_COLUMNPLACE place = placeOf(expression);
    if (place.table < 0) return typeOfResult(expression);
    const KX_SELECT::Table& table = select.tables[static_cast<std::size_t>(place.table)];
    return tableOf(table).columns[static_cast<std::size_t>(place.column)].type;
}

KX_DBTYPE PZV_SELECTEDITING::typeOfResult(const std::string& expression) {
    if (select.tables.empty() || !kxdbArguments(expression, dialect_).empty()) return KXDB_VARCHAR;
    KX_SELECT asked{.columns = {{expression}}};
    for (const KX_SELECT::Table& table : select.tables) asked.tables.push_back({table.name, table.alias});
    const std::string sql = kxdbWriteSelect(asked);
    const auto [known, isNew] = types_.try_emplace(sql, KXDB_VARCHAR);
    if (isNew && kxvmDbDescribeSelect(transaction_, sql) && transaction_.columns.size() == 1)
        known->second = transaction_.columns[0].type;
    return known->second;
}

void PZV_SELECTEDITING::addTable(const KX_DBTABLE& table) {
    qualify();
    KX_SELECT::Table added{kxvmDbQuoteName(transaction_, table)};
    const std::string plain = PlainName(added.shownName());
    const auto isTaken = [&](const std::string& name) {
        return std::ranges::any_of(select.tables, [&](const KX_SELECT::Table& other) {
            return kxdbIsSameWord(PlainName(other.shownName()), name);
        });
    };
    for (int number = 2; isTaken(PlainName(added.shownName())); ++number)
        added.alias = kxvmDbQuoteName(transaction_, plain + '_' + std::to_string(number));
    added.isJoined = !select.tables.empty();
    select.tables.push_back(added);
    spellOut();
    const std::size_t own = select.tables.size() - 1;
    const bool hasKeys = std::ranges::any_of(
        select.tables, [this](const KX_SELECT::Table& each) { return !tableOf(each).foreignKeys.empty(); });
    for (std::size_t other = 0; other < own; ++other) {
        if (tablesJoinedTo(own)[other]) continue;
        const auto relation = pzvRelation(tableOf(select.tables[other]), tableOf(added),
                                          hasKeys ? PZV_RELATED::BY_KEYS : PZV_RELATED::BY_NAMES);
        for (const auto& [otherColumn, ownColumn] : relation)
            join({Number(other), otherColumn}, {Number(own), ownColumn});
    }
}

void PZV_SELECTEDITING::removeTable(int table) {
    const std::string name(select.tables[static_cast<std::size_t>(table)].shownName());
    qualify();
    spellOut();
    const auto erase = [&](KX_CONDITIONS& conditions) {
        for (std::size_t i = conditions.size(); i > 0; --i)
            if (Names(kxdbConditionText(conditions[i - 1]), name, dialect_))
                eraseCondition(conditions, i - 1);
    };
    for (KX_SELECT::Table& other : select.tables) erase(other.on);
    erase(select.where);
    erase(select.having);
    std::erase_if(select.columns,
                  [&](const auto& column) { return Names(column.expression, name, dialect_); });
    std::erase_if(select.group, [&](const std::string& item) { return Names(item, name, dialect_); });
    std::erase_if(select.order, [&](const auto& order) { return Names(order.expression, name, dialect_); });
    select.tables.erase(select.tables.begin() + table);
    if (select.tables.empty()) return;
    // The first one has nothing before it to be joined to.
    KX_SELECT::Table& first = select.tables.front();
    select.where.insert(select.where.begin(), first.on.begin(), first.on.end());
    first.on.clear();
    first.isJoined = false;
    spellOut();
}

void PZV_SELECTEDITING::check(PZV_COLUMNPLACE place) {
    const std::vector<PZV_TABLEBOX> shown = boxes();
    const auto isChecked = [&](int table, int column) {
        return shown[static_cast<std::size_t>(table)].columns[static_cast<std::size_t>(column)].isChecked;
    };
    // A star can't leave one out.
    for (std::size_t i = 0; i < select.columns.size(); ++i) {
        const std::string star = select.columns[i].expression;
        if (!star.ends_with('*') || (star != "*" && !star.ends_with(".*"))) continue;
        std::vector<KX_SELECT::Column> all;
        for (const std::string& name : columnNames())
            if (star == "*" ||
                kxdbIsSameWord(name.substr(0, star.size() - 1), star.substr(0, star.size() - 1)))
                all.push_back({name});
        select.columns.erase(select.columns.begin() + Number(i));
        select.columns.insert(select.columns.begin() + Number(i), all.begin(), all.end());
    }
    const auto change = [&](PZV_COLUMNPLACE column, bool shows) {
        std::erase_if(select.columns, [&](const auto& each) { return placeOf(each.expression) == column; });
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
    KX_CONDITIONS& on = select.tables[static_cast<std::size_t>(to.table)].on;
    if (std::ranges::any_of(on, &KX_CONDITION::isOr)) {
        std::string all;
        for (const KX_CONDITION& condition : on)
            all += (all.empty() ? "" : condition.isOr ? " OR " : " AND ") + kxdbConditionText(condition);
        on = {{'(' + all + ')'}};
    }
    on.push_back({nameOf(from), "=", nameOf(to)});
}

void PZV_SELECTEDITING::changeLine(int line, const std::string& comparison, bool keepsFrom, bool keepsTo) {
    const Link link = links()[static_cast<std::size_t>(line)];
    conditionsOf(link)[link.condition].comparison = comparison;
    const bool isForward = link.to.table > link.from.table;
    const bool keepsBefore = isForward ? keepsFrom : keepsTo, keepsOwn = isForward ? keepsTo : keepsFrom;
    if (keepsBefore || keepsOwn) kxdbJoinTables(select);
    select.tables[static_cast<std::size_t>(std::max(link.from.table, link.to.table))].keeps =
        keepsBefore ? (keepsOwn ? KX_KEEPS::BOTH : KX_KEEPS::BEFORE)
                    : (keepsOwn ? KX_KEEPS::OWN : KX_KEEPS::NONE);
}

void PZV_SELECTEDITING::eraseCondition(KX_CONDITIONS& conditions, std::size_t number) {
    conditions.erase(conditions.begin() + Number(number));
    if (!conditions.empty()) conditions.front().isOr = false;
}

void PZV_SELECTEDITING::removeLine(int line) {
    const Link link = links()[static_cast<std::size_t>(line)];
    eraseCondition(conditionsOf(link), link.condition);
    spellOut();
}
