#include "control/data/table_rows.h"

#include <cstdio>

#include "ascii/ascii.h"
#include "database/joined_with_itself.h"
#include "database/quoting.h"
#include "database/sql_text.h"
#include "database/writing.h"
#include "engine/format/written_value.h"
#include "engine/source/saved_rows_refit.h"

namespace control {
namespace {

enum UpdateWhere { Keys = 0, KeysAndUpdatable = 1, KeysAndModified = 2 };

// Keys are compared as the database does it, for they are unique by that. Any other number may be a text
// there, as SQLite's columns have it that say no type.
KX_DBTYPE DatabaseType(zve::Type type, bool isKey) {
    constexpr std::pair<zve::Type, KX_DBTYPE> kTypes[] = {
        {zve::Type::Decimal, KXDB_DECIMAL}, {zve::Type::Date, KXDB_DATE},
        {zve::Type::Time, KXDB_TIME},       {zve::Type::DateTime, KXDB_DATETIME},
        {zve::Type::Real, KXDB_REAL},       {zve::Type::Number, KXDB_DOUBLE},
        {zve::Type::Long, KXDB_LONG},       {zve::Type::UnsignedLong, KXDB_LONG}};
    if (type == zve::Type::String && !isKey) return KXDB_LONGTEXT;
    if ((type == zve::Type::Long || type == zve::Type::UnsignedLong) && !isKey) return KXDB_DECIMAL;
    const auto found = std::ranges::find(kTypes, type, &std::pair<zve::Type, KX_DBTYPE>::first);
    return found == std::end(kTypes) ? KXDB_VARCHAR : found->second;
}

const std::string& FullName(const ZVE_COLUMN& column) {
    return column.dbName.empty() ? column.name : column.dbName;
}

// The object's columns. Those of the table's other rows that show beside the one with the key aren't saved,
// whatever the object says: their values would land in that one.
std::vector<ZVE_COLUMN> ColumnsToSave(const Report& report, const std::string& table, KX_DBDIALECT dialect) {
    std::vector<ZVE_COLUMN> columns = zveGetColumns(report.object.get());
    const std::vector<int> filled = zve::filledColumns(report.object->object);
    const auto columnOf = [&](int number) -> ZVE_COLUMN& { return columns[std::size_t(number) - 1]; };
    std::vector<KX_SHOWNCOLUMN> shown;
    for (const int number : filled) shown.push_back({FullName(columnOf(number)), columnOf(number).key});
    const std::string select = zveGetObjectHeader(report.object.get()).retrieve;
    const std::vector<std::string> others = kxdbColumnsOfOtherRows(select, table, shown, dialect);
    for (std::size_t i = 0; i < filled.size(); ++i) {
        ZVE_COLUMN& column = columnOf(filled[i]);
        if (!others[i].empty()) column.update = column.key = column.identity = false;
    }
    return columns;
}

}  // namespace

TableRows::TableRows(const Report& report, KX_TRANSACTION& transaction)
    : header(zveGetObjectHeader(report.object.get())),
      id(kxvmDbTableIn(header.updateTable)),
      rows_(*report.rows),
      transaction_(transaction) {
    for (ZVE_COLUMN& column : ColumnsToSave(report, id.name, kxvmDbDialect(transaction))) {
        const std::string& full = FullName(column);
        if (!column.computeExpression.empty() || full.empty()) continue;
        // Large objects aren't read with the rows, and can't tell these apart.
        if (static_cast<zve::Type>(column.type) == zve::Type::Blob)
            column.key = column.updateWhereClause = false;
        const std::string own = kxvmDbColumnIn(id.name, full);
        const bool isWritten = column.update || column.key || column.identity;
        columns.push_back({std::move(column), own, kxvmDbQuoteName(transaction_, own), isWritten});
    }
    if (id.name.empty()) return;
    name = kxvmDbQuoteName(transaction_, id);
    leaveOutMarks();
}

// What only the SELECT computes, such as a mark for people to set, is in no table: nothing of it can be lost.
void TableRows::leaveOutMarks() {
    const auto mayBeMark = [](const Column& column) {
        return !column.isReadBack && FullName(column.attributes).find('.') == std::string::npos;
    };
    if (std::ranges::none_of(columns, mayBeMark)) return;
    const std::vector<KX_DBCOLUMN> stored = kxvmDbColumnList(transaction_, id);
    const auto isStored = [&](const Column& column) {
        const std::string name = FullName(column.attributes);
        return std::ranges::any_of(stored,
                                   [&](const KX_DBCOLUMN& each) { return ascii::sameName(each.name, name); });
    };
    if (stored.empty()) return;
    std::erase_if(columns, [&](const Column& column) {
        const bool isMark = mayBeMark(column) && !isStored(column);
        if (isMark) marks.push_back(column.attributes.number);
        return isMark;
    });
}

// Nobody writes what the database computes from other columns, or the time of the last change. Where the rows
// show the table twice, such a column can be that of another row.
void TableRows::findUnwritten() {
    const auto isUnwritten = [&](const Column& column) {
        return !column.isReadBack && column.attributes.dbName.starts_with(id.name + '.');
    };
    const auto isTable = [&](std::string_view word) {
        return ascii::sameName(kxvmDbNameIn(transaction_, word), id.name);
    };
    const KX_DBDIALECT dialect = kxvmDbDialect(transaction_);
    const auto select = kxdbSplitSelect(header.retrieve, dialect);
    if (!select || std::ranges::none_of(columns, isUnwritten) ||
        std::ranges::count_if(kxdbWords(select->from, dialect), isTable) != 1)
        return;
    const std::vector<KX_DBCOLUMN> stored = kxvmDbColumnList(transaction_, id);
    for (Column& column : columns)
        column.isReadBack |=
            isUnwritten(column) && std::ranges::any_of(stored, [&](const KX_DBCOLUMN& each) {
                return each.type != KXDB_BLOB && id.name + '.' + each.name == column.attributes.dbName;
            });
}

bool TableRows::changesKey(zve::RowId row) const {
    if (isNew(row) || !header.updateMethod.procedure.empty()) return false;
    return std::ranges::any_of(
        columns, [&](const Column& column) { return column.attributes.key && isChanged(row, column); });
}

KeyMove TableRows::keyMoveOf(zve::RowId row) const {
    KeyMove move;
    for (const Column& column : columns) {
        if (!column.attributes.key) continue;
        const int number = column.attributes.number;
        move.from.push_back(rows_.original(row, number));
        move.to.push_back(rows_.column(number).value(row));
    }
    return move;
}

std::vector<const TableRows::Column*> TableRows::keys() const {
    std::vector<const Column*> keys;
    for (const Column& column : columns)
        if (column.attributes.key || column.attributes.identity) keys.push_back(&column);
    return keys;
}

bool TableRows::isOnlyKey(const Column& column) const {
    const auto isKey = [](const Column& each) { return each.attributes.key; };
    return column.attributes.key && zve::isNumeric(typeOf(column)) &&
           std::ranges::count_if(columns, isKey) == 1;
}

// Whether the database tells what it puts into this key where nobody gives one: a number, or what else the
// table's default makes of it.
bool TableRows::isDrawn(const Column& column) const {
    return isOnlyKey(column) ||
           (column.attributes.key && !kxvmDbAnswering(transaction_, column.name, false).empty());
}

std::string TableRows::namesOf(std::span<const Column* const> columns) {
    std::string names;
    for (const Column* column : columns) names += (names.empty() ? "" : ", ") + column->name;
    return names;
}

namespace {

// Of "05/06/2026" each server decides by its own settings which number is the month.
bool HasOpenOrder(const std::string& text) {
    int first = 0, second = 0, third = 0;
    return std::sscanf(text.c_str(), "%2d%*1[-/. ]%2d%*1[-/. ]%4d", &first, &second, &third) == 3;
}

// As the person wrote it, in the form that all servers read alike. Null: it is none.
zve::Value DateIn(const std::string& text) {
    const std::optional<zve::Date> day = zve::writtenDay(text);
    return day ? zve::Value(*day) : zve::writtenValue(text, zve::Type::DateTime);
}

}  // namespace

KX_DBVALUE TableRows::value(zve::RowId row, const Column& column) const {
    KX_DBVALUE cell = boundTo(column, rows_.column(column.attributes.number).value(row));
    if (cell == KX_DBVALUE(std::string()) && !takesEmpty(column)) return {};
    if (!lacksDate(column, cell)) return cell;
    const zve::Value date = DateIn(std::get<std::string>(cell));
    return zve::isNull(date) ? cell : Bound(date);
}

// The table may have got its dates after the object was made.
bool TableRows::lacksDate(const Column& column, const KX_DBVALUE& value) const {
    const auto* const text = std::get_if<std::string>(&value);
    if (!text || typeOf(column) != zve::Type::String || !HasOpenOrder(*text) || id.name.empty()) return false;
    if (!days_) days_ = kxvmDbColumnsOfDays(transaction_, id);
    return std::ranges::find(*days_, column.own) != days_->end();
}

bool TableRows::takesEmpty(const Column& column) const {
    if (id.name.empty()) return true;
    if (!neverEmpty_) neverEmpty_ = kxvmDbNeverEmpty(transaction_, id);
    return std::ranges::find(*neverEmpty_, column.own) == neverEmpty_->end();
}

// As a retrieval would bring it.
zve::Value TableRows::cellOf(const Column& column, const KX_DBVALUE& found) const {
    zve::Column cell = rows_.column(column.attributes.number).emptied();
    const zve::Value value = CellOf(found);
    if (const auto* text = std::get_if<std::string>(&value))
        cell.appendText(*text);
    else if (const auto* whole = std::get_if<std::int64_t>(&value))
        cell.appendInteger(*whole);
    else if (const auto* real = std::get_if<double>(&value))
        cell.appendReal(*real);
    else
        cell.appendNull();
    return cell.value(0);
}

KX_DBSTORED TableRows::stored(zve::RowId row, const Column& column) const {
    const int number = column.attributes.number;
    const zve::Value was = rows_.original(row, number);
    zve::Type type = typeOf(column);
    // SQLite compares such a text as one; servers have it in types of their own.
    const bool isSqlite = kxvmDbDialect(transaction_).kind == KX_DBDIALECT::SQLITE;
    if (isSqlite && zve::isStray(was, type)) type = zve::Type::String;
    if (std::holds_alternative<zve::Decimal>(was)) type = zve::Type::Decimal;  // among whole numbers, too
    return {column.name, DatabaseType(type, column.attributes.key), rows_.column(number).decimals()};
}

bool TableRows::tellsApart(zve::RowId row, const Column& column) const {
    const ZVE_COLUMN& attributes = column.attributes;
    if (attributes.key) return true;
    if (areHeld || !attributes.updateWhereClause || !attributes.update) return false;
    return header.updateWhere == KeysAndUpdatable ||
           (header.updateWhere == KeysAndModified && isChanged(row, column));
}

std::string TableRows::where(zve::RowId row, KX_DBROW& values, bool onlyKey) const {
    std::string text;
    for (const Column& column : columns) {
        if (onlyKey ? !column.attributes.key : !tellsApart(row, column)) continue;
        text += (text.empty() ? " WHERE " : " AND ") + isStill(row, column, values);
    }
    return text;
}

std::string TableRows::whereWritten(zve::RowId row, KX_DBROW& values) {
    if (!storedTypes_) storedTypes_ = kxvmDbStoredTypes(transaction_, id);
    std::string condition;
    for (const Column& column : columns) {
        const ZVE_COLUMN& attributes = column.attributes;
        const KX_DBVALUE written = value(row, column);
        const bool isSaved = attributes.key || attributes.update;
        if (written == KX_DBVALUE() || !isSaved || (isNew(row) && attributes.identity)) continue;
        const auto type = storedTypes_->find(column.own);
        const bool isRewritten = type != storedTypes_->end() && !attributes.key;
        condition += (condition.empty() ? " WHERE " : " AND ") +
                     (isRewritten ? kxvmDbIsWritten(column.name, type->second, written, values)
                                  : kxvmDbIsStill(transaction_, stored(row, column), written, values));
    }
    return condition;
}

std::string TableRows::changedColumn(zve::RowId row, KX_DBROW& values) const {
    std::string cases;
    for (std::size_t i = 0; i < columns.size(); ++i)
        if (!columns[i].attributes.key && tellsApart(row, columns[i]))
            cases += " WHEN (" + isStill(row, columns[i], values) + ") IS NOT TRUE THEN '" +
                     std::to_string(i) + "'";
    return cases.empty() ? "NULL" : "CASE" + cases + " END";
}

}  // namespace control
