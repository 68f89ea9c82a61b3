// What a SELECT brings, by the database's own account of it.
#include <algorithm>
#include <cctype>
#include <set>

#include "database/catalog.h"
#include "database/cursor.h"
#include "database/first_rows.h"
#include "database/quoting.h"
#include "database/select.h"
#include "database/sql_text.h"
#include "database/writing.h"
#include "engine/property/letter_case.h"
#include "newobject/column.h"
#include "newobject/newobject.h"

namespace newobject {
namespace {

bool BeginsName(std::string_view word) {
    const auto first = static_cast<unsigned char>(word.empty() ? '0' : word[0]);
    return std::isalpha(first) || first == '_' || first >= 0x80;
}

struct Statement {
    std::string sql;
    std::vector<std::string> arguments;
};

// The database knows no names of retrieval arguments.
Statement WithPlaceholders(std::string_view select, KX_DBDIALECT dialect) {
    Statement statement;
    statement.sql = kxdbReplaceArguments(select, dialect, [&](std::string_view name) {
        const auto isSame = [&](const std::string& other) { return zve::sameName(other, name); };
        if (std::ranges::none_of(statement.arguments, isSame)) statement.arguments.emplace_back(name);
        return "?";
    });
    return statement;
}

// Conditions on arguments find no rows before anybody has given a value.
std::string WithoutConditionsOnArguments(const std::string& sql, KX_DBDIALECT dialect) {
    auto select = kxdbReadSelect(sql, dialect);
    if (!select) return sql;
    const auto hasArgument = [&](const KX_CONDITION& condition) {
        return !kxdbArguments(kxdbConditionText(condition), dialect).empty();
    };
    std::erase_if(select->where, hasArgument);
    std::erase_if(select->having, hasArgument);
    return kxdbWriteSelect(*select);
}

std::string ListOf(const std::vector<std::string>& arguments) {
    std::string list;
    for (const std::string& name : arguments) list += (list.empty() ? "(\"" : ", (\"") + name + "\", string)";
    return list.empty() ? list : '(' + list + ')';
}

zve::Type TypeOf(KX_DBTYPE type) {
    switch (type) {
        case KXDB_DOUBLE:
            return zve::Type::Number;
        case KXDB_DECIMAL:
            return zve::Type::Decimal;
        case KXDB_LONG:
            return zve::Type::Long;
        case KXDB_DATE:
            return zve::Type::Date;
        case KXDB_TIME:
            return zve::Type::Time;
        case KXDB_DATETIME:
            return zve::Type::DateTime;
        case KXDB_ULONG:
            return zve::Type::UnsignedLong;
        case KXDB_REAL:
            return zve::Type::Real;
        default:
            return zve::Type::String;
    }
}

// The one table whose rows the result's rows are, under the name that the database gives it; without a name
// there is none. `shown`: the tables of the result's columns.
KX_DBTABLE TableOfRows(const KX_TRANSACTION& transaction, std::string_view sql,
                       const std::vector<std::string>& shown) {
    constexpr std::string_view kMixing[] = {"distinct",  "distinctrow", "group", "union",
                                            "intersect", "except",      "join",  "straight_join"};
    const KX_DBDIALECT dialect = kxvmDbDialect(transaction);
    const auto select = kxdbSplitSelect(sql, dialect);
    if (!select || shown.size() != 1) return {};
    for (const std::string_view word : kxdbWords(sql, dialect))
        for (const std::string_view mixing : kMixing)
            if (zve::sameName(word, mixing)) return {};
    auto tables = kxdbWords(select->from, dialect);
    // "FROM ONLY customer" leaves out the tables that inherit from it.
    if (dialect.kind == KX_DBDIALECT::POSTGRES && !tables.empty() && zve::sameName(tables.front(), "only"))
        tables.erase(tables.begin());
    if (tables.empty() || std::ranges::find(tables, ",") != tables.end() ||
        std::ranges::find(tables, "(") != tables.end())
        return {};
    const bool hasOwner = tables.size() > 2 && tables[1] == ".";
    const std::string name = kxvmDbNameIn(transaction, tables[hasOwner ? 2 : 0]);
    const auto isDefined = [&](std::string_view word, std::string_view next) {
        return zve::sameName(kxvmDbNameIn(transaction, word), name) &&
               (next == "(" || zve::sameName(next, "as"));
    };
    // A view, and what stands in a WITH, may put its rows together from others.
    const auto with = kxdbWords(select->with, dialect);
    if (!zve::sameName(name, shown.front()) || std::ranges::adjacent_find(with, isDefined) != with.end())
        return {};
    return {shown.front(), hasOwner ? kxvmDbNameIn(transaction, tables[0]) : std::string()};
}

// What comes from a view or from a read among the tables may have been counted there.
bool IsReckonedForEachRow(std::string_view item, KX_DBDIALECT dialect) {
    const std::string expression = kxdbReadColumn(item, dialect).expression;
    const auto isTotal = [&](std::string_view part) { return kxdbIsTotal(part, dialect); };
    return !expression.empty() && !kxdbReadColumnName(expression, dialect) && !isTotal(expression) &&
           std::ranges::none_of(kxdbInnerReads(expression, dialect), isTotal);
}

// The rows of the one table that the result shows.
struct StoredRows {
    KX_DBTABLE table;  // without a name: there is none
    std::vector<std::string> keys{}, computed{};
};

Column ColumnOf(const KX_DBCOLUMN& column, const StoredRows& rows) {
    const bool isOfTable = !rows.table.name.empty() && !column.stored.empty();
    const std::string& owner = isOfTable ? rows.table.name : column.table;
    const std::string& stored = column.stored.empty() ? column.name : column.stored;
    const auto isAmong = [&](const std::vector<std::string>& names) {
        return std::ranges::any_of(names,
                                   [&](const std::string& name) { return zve::sameName(name, stored); });
    };
    Column made;
    made.dbName = owner.empty() ? column.name : owner + '.' + stored;
    made.type = TypeOf(column.type);
    made.size = IsText(made) && column.type != KXDB_LONGTEXT ? column.length : 0;
    made.digits = column.type == KXDB_DECIMAL ? column.length : 0;
    made.decimals = static_cast<int>(column.decimals);
    if (!column.stored.empty()) made.table = column.table;
    made.isKey = isOfTable && isAmong(rows.keys);
    made.isShown = column.type != KXDB_BLOB;
    made.isStored = isOfTable && made.isShown && !isAmong(rows.computed);
    return made;
}

std::string ValidName(std::string_view name) {
    std::string valid;
    for (const char c : name) {
        const auto byte = static_cast<unsigned char>(c);
        valid += std::isalnum(byte) || byte >= 0x80 ? c : '_';
    }
    if (valid.find_first_not_of('_') == std::string::npos) return "compute";
    return BeginsName(valid) ? valid : "c_" + valid;
}

}  // namespace

bool DescribeSelect(KX_TRANSACTION& transaction, const std::string& select, Selected& selected) {
    const KX_DBDIALECT dialect = kxvmDbDialect(transaction);
    const auto [sql, arguments] = WithPlaceholders(select, dialect);
    if (!kxvmDbDescribeSelect(transaction, sql)) return false;
    std::vector<KX_DBCOLUMN> columns = transaction.columns;
    const std::vector<std::string> names = zveResultColumnNames(columns);
    const auto items =
        kxdbItemsOfColumns(kxdbSplitSelect(sql, dialect).value_or(KX_DBSELECT{}).items, columns.size());
    // SQLite tells which column a read in brackets has its value from, but that is another row's.
    for (std::size_t i = 0; i < columns.size(); ++i)
        if (!kxdbInnerReads(items[i], dialect).empty()) columns[i].table = columns[i].stored = {};
    selected.arguments = ListOf(arguments);
    for (const KX_DBCOLUMN& column : columns)
        if (!column.table.empty() &&
            std::ranges::find(selected.tables, column.table) == selected.tables.end())
            selected.tables.push_back(column.table);
    StoredRows rows{TableOfRows(transaction, sql, selected.tables)};
    if (!rows.table.name.empty()) {
        rows.keys = kxvmDbPrimaryKeys(transaction, rows.table);
        rows.computed = kxvmDbComputedColumns(transaction, rows.table);
    }
    std::size_t foundKeys = 0;
    for (std::size_t i = 0; i < columns.size(); ++i) {
        Column made = ColumnOf(columns[i], rows);
        made.name = names[i];
        made.isReckoned = IsReckonedForEachRow(items[i], dialect);
        const auto isSame = [&](const Column& other) { return other.dbName == made.dbName; };
        if (std::ranges::any_of(selected.columns, isSame)) made.isStored = false;
        foundKeys += made.isKey;
        selected.columns.push_back(std::move(made));
    }
    // A row can only be found again by its whole key.
    const KX_DBTABLE& table = rows.table;
    const bool isElsewhere = !table.owner.empty() && table.owner != transaction.defaultOwner;
    if (foundKeys > 0 && foundKeys == rows.keys.size())
        selected.updatedTable = isElsewhere ? table.owner + '.' + table.name : table.name;
    if (selected.updatedTable.empty())
        for (Column& column : selected.columns) column.isStored = false;
    return true;
}

void ReadDecimals(KX_TRANSACTION& transaction, const std::string& select, std::vector<Column>& columns) {
    const KX_DBDIALECT dialect = kxvmDbDialect(transaction);
    std::vector<bool> isOpen;
    for (const Column& column : columns)
        isOpen.push_back(column.decimals > kDbMostDecimals && !column.digits && !column.isStored);
    if (dialect.kind != KX_DBDIALECT::POSTGRES || !std::ranges::count(isOpen, true)) return;
    const std::string asked = WithoutConditionsOnArguments(select, dialect);
    const auto seen = kxvmDbFirstDecimals(transaction, WithPlaceholders(asked, dialect).sql, isOpen);
    for (std::size_t i = 0; i < columns.size(); ++i) {
        if (!isOpen[i]) continue;
        const auto& [most, beginLate] = seen[i];
        Column& column = columns[i];
        if (most <= kDbMostDecimals) {
            column.moreDecimals = column.decimals - most;
            column.decimals = most;
        } else if (beginLate) {
            column.digits = static_cast<std::uint32_t>(column.decimals) + 1;
        } else if (column.table.empty() || kxdbIsView(transaction, {column.table, {}})) {
            constexpr int kOfQuotient = 6;  // it has no end: the server only stops somewhere
            column.decimals = kOfQuotient;
        }
    }
}

}  // namespace newobject

std::vector<std::string> zveColumnsOfSelect(KX_TRANSACTION& transaction, const std::string& select) {
    newobject::Selected selected;
    newobject::DescribeSelect(transaction, select, selected);
    std::vector<std::string> names;
    for (const newobject::Column& column : selected.columns) names.push_back(column.name);
    return names;
}

std::vector<std::string> zveTablesOfSelect(KX_TRANSACTION& transaction, const std::string& select) {
    newobject::Selected selected;
    newobject::DescribeSelect(transaction, select, selected);
    return selected.tables;
}

std::vector<std::string> zveResultColumnNames(std::span<const KX_DBCOLUMN> columns) {
    std::set<std::string> taken;
    std::vector<std::string> names;
    const auto isFree = [&](const std::string& name) { return !taken.contains(zve::lowerCase(name)); };
    for (const KX_DBCOLUMN& column : columns) {
        // Without an alias an expression is called by its own text.
        const bool isNamed = !column.expression || column.name.find_first_of("(*/+-' ") == std::string::npos;
        const std::string own = isNamed ? newobject::ValidName(column.name) : "compute";
        std::string name = own;
        if (!isFree(name) && !column.table.empty()) name = newobject::ValidName(column.table) + '_' + own;
        for (int number = 2; !isFree(name); ++number) name = own + '_' + std::to_string(number);
        taken.insert(zve::lowerCase(name));
        names.push_back(std::move(name));
    }
    return names;
}
