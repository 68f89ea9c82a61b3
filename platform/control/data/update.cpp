#include "control/data/update.h"

#include <algorithm>

#include "control/data/procedure.h"
#include "control/data/statement.h"
#include "database/quoting.h"
#include "database/writing.h"

namespace control {
namespace {

constexpr const char* kNoTable = "The object has no table to update.";
constexpr const char* kNoKey = "The object has no key columns that tell its rows apart.";
constexpr const char* kChangedMeanwhile =
    "The row was changed or deleted in the database after it was retrieved.";
constexpr const char* kSeveralRows = "The key columns stand for several rows of the table.";

enum UpdateWhere { Keys = 0, KeysAndUpdatable = 1, KeysAndModified = 2 };

// Keys are compared as the database does it, for they are unique by that.
KX_DBTYPE DatabaseType(zve::Type type, bool isKey) {
    switch (type) {
        case zve::Type::String:
            return isKey ? KXDB_VARCHAR : KXDB_LONGTEXT;
        case zve::Type::Decimal:
            return KXDB_DECIMAL;
        case zve::Type::Date:
            return KXDB_DATE;
        case zve::Type::Time:
            return KXDB_TIME;
        case zve::Type::DateTime:
            return KXDB_DATETIME;
        case zve::Type::Real:
            return KXDB_REAL;
        case zve::Type::Number:
            return KXDB_DOUBLE;
        default:
            return KXDB_VARCHAR;
    }
}

class RowWriter {
  public:
    // `written` counts the rows.
    RowWriter(Report& report, KX_DBWRITING& writing, long& written);
    // Deletions go first, so that their keys are free.
    Updated writeAll();

  private:
    struct Column {
        ZVE_COLUMN attributes;
        std::string name;  // quoted for the database
    };

    bool writeDeletion(zve::RowId row);
    bool write(zve::RowId row, long shown);
    void readBack(const std::vector<zve::RowId>& rows);
    bool readBack(zve::RowId row);
    bool insert(zve::RowId row);
    bool change(zve::RowId row);
    bool deleteFrom(zve::RowId row, bool mayBeGone = false);
    bool isGone(zve::RowId row);
    bool call(const ZVE_UPDATEMETHOD& method, zve::RowId row, long shown);

    bool isNew(zve::RowId row) const;
    bool isChanged(zve::RowId row, const Column& column) const;
    bool movesInTable(zve::RowId row) const;
    bool tellsApart(zve::RowId row, const Column& column) const;
    bool isOnlyKey(const Column& column) const;
    zve::Type typeOf(const Column& column) const { return rows_.column(column.attributes.number).type(); }
    KX_DBVALUE value(zve::RowId row, const Column& column) const {
        return boundTo(column, rows_.column(column.attributes.number).value(row));
    }
    KX_DBVALUE original(zve::RowId row, const Column& column) const {
        return boundTo(column, rows_.original(row, column.attributes.number));
    }
    KX_DBVALUE boundTo(const Column& column, const zve::Value& value) const {
        const auto* text = std::get_if<std::string>(&value);
        return text && typeOf(column) == zve::Type::Blob ? KX_DBVALUE(KX_DBBYTES{*text}) : Bound(value);
    }
    KX_DBSTORED stored(const Column& column) const {
        return {column.name, DatabaseType(typeOf(column), column.attributes.key),
                rows_.column(column.attributes.number).decimals()};
    }
    std::string where(zve::RowId row, KX_DBROW& values, bool onlyKey = false) const;

    bool run(const std::string& sql, const KX_DBROW& values);
    bool runOnOneRow(const std::string& sql, zve::RowId row, KX_DBROW values);
    bool refuse(const char* reason);

    Report& report_;
    zve::Rows& rows_;
    KX_DBWRITING& writing_;
    KX_TRANSACTION& transaction_;
    long& written_;
    const ZVE_OBJECTHEADER header_;
    std::vector<Column> columns_;
    std::string table_;
    std::string prepared_;
    bool missed_ = false;  // the last statement found no row
};

RowWriter::RowWriter(Report& report, KX_DBWRITING& writing, long& written)
    : report_(report),
      rows_(*report.rows),
      writing_(writing),
      transaction_(writing.transaction),
      written_(written),
      header_(zveGetObjectHeader(report.object.get())) {
    const KX_DBTABLE table = kxvmDbTableIn(header_.updateTable);
    for (ZVE_COLUMN& column : zveGetColumns(report.object.get())) {
        const std::string& full = column.dbName.empty() ? column.name : column.dbName;
        if (!column.computeExpression.empty() || full.empty()) continue;
        std::string name = kxvmDbQuoteName(transaction_, kxvmDbColumnIn(table.name, full));
        columns_.push_back({std::move(column), std::move(name)});
    }
    if (!table.name.empty()) table_ = kxvmDbQuoteName(transaction_, table);
}

Updated RowWriter::writeAll() {
    Updated updated;
    const auto each = [&](zve::RowId row, bool done) {
        if (done) return ++written_, true;
        if (!kxvmDbIsLost(transaction_) && !writing_.whyOver()) updated.refused = row;
        updated.error = transaction_.errorText;
        return false;
    };
    std::vector<zve::RowId> deleted;
    for (long i = 1; i <= rows_.count(zve::Buffer::Deleted); ++i)
        if (const zve::RowId row = rows_.id(i, zve::Buffer::Deleted); !rows_.isDeletionWritten(row))
            deleted.push_back(row);
    for (const zve::RowId row : deleted)
        if (!each(row, writeDeletion(row))) return updated;
    std::vector<std::pair<zve::RowId, long>> changed;
    for (const zve::Buffer buffer : {zve::Buffer::Primary, zve::Buffer::Filtered})
        for (long i = 1; i <= rows_.count(buffer); ++i) {
            const zve::RowId row = rows_.id(i, buffer);
            const zve::RowState state = rows_.state(row);
            if (state == zve::RowState::Modified || state == zve::RowState::NewModified)
                changed.emplace_back(row, buffer == zve::Buffer::Primary ? i : 0);
        }
    for (const auto& [row, shown] : changed)
        if (movesInTable(row) && !deleteFrom(row)) return each(row, false), updated;
    for (const auto& [row, shown] : changed)
        if (!each(row, write(row, shown))) return updated;
    std::vector<zve::RowId> rows;
    for (const auto& [row, shown] : changed) rows.push_back(row);
    if (!table_.empty() && !rows.empty()) readBack(rows);
    if (const char* const reason = writing_.whyOver()) updated.error = reason;
    updated.rows = written_;
    return updated;
}

bool RowWriter::writeDeletion(zve::RowId row) {
    const bool done =
        !header_.deleteMethod.procedure.empty() ? call(header_.deleteMethod, row, 0) : deleteFrom(row, true);
    if (done && !writing_.whyOver()) rows_.deletionWritten(row);
    return done;
}

bool RowWriter::write(zve::RowId row, long shown) {
    const ZVE_UPDATEMETHOD& method = isNew(row) ? header_.insertMethod : header_.updateMethod;
    const bool done = !method.procedure.empty()         ? call(method, row, shown)
                      : isNew(row) || movesInTable(row) ? insert(row)
                                                        : change(row);
    if (done && !writing_.whyOver()) rows_.written(row);
    return done;
}

// The database may have filled in or rounded values: a row could not be found again by those that were
// written. What can't be read is saved all the same.
void RowWriter::readBack(const std::vector<zve::RowId>& rows) {
    if (!run("SAVEPOINT kx_written", {})) return;
    for (const zve::RowId row : rows) {
        if (!readBack(row)) {
            run("ROLLBACK TO SAVEPOINT kx_written", {});
            break;
        }
    }
    run("RELEASE SAVEPOINT kx_written", {});
}

// False after an error.
bool RowWriter::readBack(zve::RowId row) {
    std::string names;
    std::vector<const Column*> read;
    for (const Column& column : columns_) {
        const ZVE_COLUMN& attributes = column.attributes;
        if (!attributes.update && !attributes.key && !attributes.identity) continue;
        names += (names.empty() ? "" : ", ") + column.name;
        read.push_back(&column);
    }
    KX_DBROW values, stored;
    const std::string key = where(row, values, true);
    if (key.empty()) return true;
    if (!run("SELECT " + names + " FROM " + table_ + key, values)) return false;
    if (!kxvmDbFetch(transaction_, stored)) return transaction_.errorCode == 0;
    for (std::size_t i = 0; i < read.size(); ++i) {
        const int number = read[i]->attributes.number;
        zve::Column cell = rows_.column(number).emptied();
        cell.append(CellOf(stored[i]));
        if (!zve::isSame(cell.value(0), rows_.column(number).value(row)))
            rows_.answered(row, number, cell.value(0));
    }
    return true;
}

bool RowWriter::isNew(zve::RowId row) const {
    return rows_.state(row) == zve::RowState::NewModified;
}

bool RowWriter::isChanged(zve::RowId row, const Column& column) const {
    return rows_.isModified(row, column.attributes.number) && value(row, column) != original(row, column);
}

// A row whose key changed is deleted and inserted anew, unless the object wants it updated in place.
bool RowWriter::movesInTable(zve::RowId row) const {
    if (isNew(row) || header_.updateKeyInPlace || !header_.updateMethod.procedure.empty()) return false;
    return std::ranges::any_of(columns_, [&](const Column& column) {
        return column.attributes.key && column.attributes.update && isChanged(row, column);
    });
}

bool RowWriter::isOnlyKey(const Column& column) const {
    const auto isKey = [](const Column& each) { return each.attributes.key; };
    return column.attributes.key && zve::isNumeric(typeOf(column)) &&
           std::ranges::count_if(columns_, isKey) == 1;
}

bool RowWriter::tellsApart(zve::RowId row, const Column& column) const {
    const ZVE_COLUMN& attributes = column.attributes;
    if (attributes.key) return true;
    if (!attributes.updateWhereClause || !attributes.update) return false;
    return header_.updateWhere == KeysAndUpdatable ||
           (header_.updateWhere == KeysAndModified && isChanged(row, column));
}

std::string RowWriter::where(zve::RowId row, KX_DBROW& values, bool onlyKey) const {
    std::string text;
    for (const Column& column : columns_) {
        if (onlyKey ? !column.attributes.key : !tellsApart(row, column)) continue;
        text += (text.empty() ? " WHERE " : " AND ") +
                kxvmDbIsStill(transaction_, stored(column), original(row, column), values);
    }
    return text;
}

bool RowWriter::change(zve::RowId row) {
    std::string sql;
    KX_DBROW values;
    for (const Column& column : columns_) {
        if (!column.attributes.update || column.attributes.identity || !isChanged(row, column)) continue;
        sql += (sql.empty() ? " SET " : ", ") + column.name + " = ?";
        values.push_back(value(row, column));
    }
    return sql.empty() || runOnOneRow("UPDATE " + table_ + sql, row, std::move(values));
}

// Somebody else may have deleted it: then there is nothing left to do.
bool RowWriter::deleteFrom(zve::RowId row, bool mayBeGone) {
    return runOnOneRow("DELETE FROM " + table_, row, {}) || (mayBeGone && missed_ && isGone(row));
}

bool RowWriter::isGone(zve::RowId row) {
    KX_DBROW values, found;
    const std::string key = where(row, values, true);
    const bool isGone = run("SELECT 1 FROM " + table_ + key, values) && !kxvmDbFetch(transaction_, found) &&
                        transaction_.errorCode == 0;
    return isGone || refuse(kChangedMeanwhile);
}

// Columns in which nobody put anything are left to the database. What it makes of the key comes back, or the
// row could not be found again.
bool RowWriter::insert(zve::RowId row) {
    std::string names, places;
    KX_DBROW values;
    const Column* generated = nullptr;
    for (const Column& column : columns_) {
        const ZVE_COLUMN& attributes = column.attributes;
        KX_DBVALUE cell = value(row, column);
        const bool isSet = cell != KX_DBVALUE() || rows_.isModified(row, attributes.number);
        if (isNew(row) && (attributes.identity || (!isSet && isOnlyKey(column)))) {
            generated = &column;
            continue;
        }
        if (!isSet || !(attributes.update || attributes.key)) continue;
        names += (names.empty() ? "" : ", ") + column.name;
        places += places.empty() ? "?" : ", ?";
        values.push_back(std::move(cell));
    }
    if (names.empty()) return true;
    const std::string answer = generated ? kxvmDbAnswering(transaction_, generated->name) : std::string();
    if (!run("INSERT INTO " + table_ + " (" + names + ") VALUES (" + places + ")" + answer, values))
        return false;
    if (!generated) return true;
    const KX_DBVALUE id = kxvmDbInsertedId(transaction_);
    if (id != KX_DBVALUE()) rows_.answered(row, generated->attributes.number, CellOf(id));
    return true;
}

bool RowWriter::call(const ZVE_UPDATEMETHOD& method, zve::RowId row, long shown) {
    prepared_.clear();
    return CallProcedure(report_, transaction_, method, row, shown);
}

bool RowWriter::refuse(const char* reason) {
    transaction_.errorCode = -1;
    transaction_.errorText = reason;
    return false;
}

bool RowWriter::run(const std::string& sql, const KX_DBROW& values) {
    if (table_.empty()) return refuse(kNoTable);
    if (sql != prepared_ && !kxvmDbPrepare(transaction_, sql)) return false;
    prepared_ = sql;
    if (!kxvmDbExecute(transaction_, values)) return false;
    const char* const reason = writing_.whyOver();
    return !reason || refuse(reason);
}

bool RowWriter::runOnOneRow(const std::string& sql, zve::RowId row, KX_DBROW values) {
    missed_ = false;
    const std::string condition = where(row, values);
    if (condition.empty()) return refuse(table_.empty() ? kNoTable : kNoKey);
    if (!run(sql + condition, values)) return false;
    missed_ = transaction_.rowsAffected == 0;
    if (transaction_.rowsAffected == 1) return true;
    return refuse(missed_ ? kChangedMeanwhile : kSeveralRows);
}

}  // namespace

Updated UpdateRows(Report& report, KX_TRANSACTION& transaction,
                   const std::function<bool(long written)>& goesOn) {
    long written = 0;
    KX_DBWRITING writing(transaction, [&] { return goesOn(written); });
    KX_TRANSACTION& used = writing.transaction;
    const bool own = !kxvmDbInTransaction(used);
    if (own && !kxvmDbBeginTrans(used)) return {0, used.errorText, {}, false, false};
    kxvmDbWhenEnded(used, [rows = report.rows](bool committed) { rows->ended(committed); });
    Updated updated = RowWriter(report, writing, written).writeAll();
    if (!own) return updated;
    if (updated.error.empty() && !kxvmDbCommit(used)) {
        updated.error = used.errorText;
        updated.isUnsure = used.errorCode == KXDB_UNSURE;
    }
    if (updated.error.empty())
        updated.isPastStop = writing.whyOver() != nullptr;
    else
        kxvmDbRollback(used);
    return updated;
}

}  // namespace control
