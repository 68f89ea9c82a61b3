#include "control/data/update.h"

#include <algorithm>
#include <chrono>
#include <map>
#include <ranges>
#include <set>

#include "ascii/ascii.h"
#include "control/data/saved_tables.h"
#include "control/data/shown_beside.h"
#include "control/data/statement_queue.h"
#include "control/data/table_rows.h"
#include "control/data/update_procedure.h"
#include "control/edit/tab_order.h"
#include "control/edit/typed_value.h"
#include "control/edit/unticked_box.h"
#include "database/quoting.h"
#include "database/sql_text.h"
#include "engine/format/written_value.h"

namespace control {
namespace {

constexpr const char* kNoTable = "The object has no table to update: its update properties name none.";
constexpr const char* kNoKey = "The object has no key columns that tell its rows apart.";
constexpr const char* kChangedMeanwhile =
    "The row was changed or deleted in the database after it was retrieved.";
constexpr const char* kKeptAsItWas =
    "The database has kept the row as it was. Your rights or a trigger may forbid the change.";
constexpr const char* kKeyStays = "The object doesn't save changes of this row's key.";
constexpr const char* kSeveralRows = "The key columns stand for several rows of the table.";
constexpr const char* kTooManyDigits = "The database doesn't keep all digits of ";
constexpr const char* kNothingToSave = "The new row has no value that the object saves.";
constexpr const char* kLeftOut = "The database did not take the new row.";

// With the text that a person types for it, unless that is secret or too long for anybody to type it again.
std::string FormerValue(const Report& report, zve::RowId row, const ZVE_COLUMN& column) {
    constexpr std::size_t kMostTyped = 200;
    const std::string name = LabelOf(report.object->object, column.name);
    const zve::Value value = report.rows->original(row, column.number);
    if (zve::isNull(value)) return name + ": nothing";
    const Item* const item = ItemOf(report, column.number);
    const std::string text =
        item ? CellKindOf(report, *item, item->usual().format).textOf(value) : zve::plainText(value);
    const bool isTold = text.size() <= kMostTyped && !(item && item->hidesText);
    if (!isTold) return name;
    std::string told = name + ": \"" + text + '"';
    const bool isNameOfSeveral =
        item && item->codes && std::ranges::count(item->codes->entries(), text, &zve::Code::display) > 1;
    if (isNameOfSeveral)
        told += ", stored as \"" + zve::localText(zve::plainText(value), zve::typeOf(value)) + '"';
    return told;
}

class RowWriter {
  public:
    RowWriter(Report& report, KX_DBWRITING& writing, long& rowCount);
    Updated writeAll();
    bool keepsRows() const { return keepsRows_; }

  private:
    using Column = TableRows::Column;
    using Statement = StatementQueue::Statement;
    using Take = bool (RowWriter::*)(const Statement& statement, const KX_DBOUTCOME& outcome);

    struct Changed {
        zve::RowId row;
        long shown;  // its number; 0: a filter hides it
    };
    std::vector<zve::RowId> deletedRows() const;
    std::vector<Changed> changedRows() const;
    bool holdRows(std::span<const zve::RowId> deleted, std::span<const Changed> changed);
    bool touchesOthers(std::span<const zve::RowId> deleted, std::span<const Changed> changed);
    bool writeDeletion(zve::RowId row);
    bool writeChanges(std::vector<Changed> changed);
    bool writeKeys(std::span<const Changed> rows);
    bool stepAside(zve::RowId row);
    bool takeOut(zve::RowId row);
    bool readUnchanged(zve::RowId row);
    bool write(zve::RowId row, long shown);
    void fillUntickedBoxes(zve::RowId row, long shown);
    using Names = std::vector<std::string>;
    bool isAmong(std::optional<Names>& known, Names (*ask)(KX_TRANSACTION&, const KX_DBTABLE&),
                 const Column& column);
    bool isClosed(const Column& column) { return isAmong(closed_, kxvmDbClosedColumns, column); }
    bool mayBeEmpty(const Column& column) { return isAmong(mayBeEmpty_, kxvmDbMayBeEmpty, column); }
    bool staysEmpty(zve::RowId row, const Column& column);
    bool settle(zve::RowId row);  // always true
    bool finish(zve::RowId row);  // always true
    bool fail(zve::RowId row);    // always false: the transaction tells why
    bool readBack(const std::vector<zve::RowId>& rows);
    Statement readingBack(zve::RowId row) const;
    bool readBeside(const std::vector<zve::RowId>& rows);
    bool insert(zve::RowId row);
    bool storeDrawn(zve::RowId row, std::span<const Column* const> drawn);
    void readAnswer(zve::RowId row, std::span<const Column* const> columns, const KX_DBROW& values);
    bool isRewritten();
    std::string askingKeys();
    bool change(zve::RowId row);
    bool handleInserted(const Statement& statement, const KX_DBOUTCOME& outcome);
    bool handleHeld(const Statement& statement, const KX_DBOUTCOME& outcome);
    bool handleChanged(const Statement& statement, const KX_DBOUTCOME& outcome);
    bool handleStored(const Statement& statement, const KX_DBOUTCOME& outcome);
    bool deleteFrom(zve::RowId row, bool mayBeGone = false);
    bool confirmGone(zve::RowId row);
    bool call(const ZVE_UPDATEMETHOD& method, const SavedRow& row);

    bool refuseUnsaved(const Column& column);
    bool refuseNoDate(zve::RowId row, const Column& column);
    bool runLater(Statement statement, Take take);
    bool runWaiting() { return queue_.runWaiting() || fail(queue_.failed()); }
    bool run(const std::string& sql, const KX_DBROW& values);
    bool isShortened(const zve::Value& wanted, const zve::Value& stored) const;
    bool isTakenForNumber(const Column& column, const zve::Value& wanted, const KX_DBVALUE& stored);
    bool expectOneRow(zve::RowId row, long rows);
    bool isInTable(zve::RowId row);
    bool finds(const std::string& condition, const KX_DBROW& values);
    bool meetsSeveralRows(const std::string& condition, const KX_DBROW& values);
    bool hasNoneOfTable(zve::RowId row) const;
    std::string whyMissed(zve::RowId row);
    std::string howToGoOn(zve::RowId missed) const;
    bool runOnOneRow(const std::string& sql, zve::RowId row);
    bool refuse(std::string reason) { return queue_.refuse(std::move(reason)); }
    bool refuseUnknown();
    bool refuseLeftOut();

    Report& report_;
    zve::Rows& rows_;
    KX_DBWRITING& writing_;
    KX_TRANSACTION& transaction_;
    long& rowCount_;          // that were written
    std::size_t wanted_ = 0;  // how many should be
    TableRows table_;
    std::map<std::string, std::string> filledIn_;  // see kxvmDbFilledIn
    std::optional<bool> isRewritten_;              // see kxvmDbRewrites; asked for when needed
    // What the database says of the table's columns, once it is asked.
    std::optional<Names> closed_, mayBeEmpty_, filledUnlessEmptied_;
    std::vector<const Column*> unanswered_;           // boxes that the new row's file left empty
    std::optional<std::vector<KX_DBCOLUMN>> stored_;  // as the table describes them; the same
    const bool keepsRows_;  // the table keeps what is written, whatever becomes of the transaction
    StatementQueue queue_;
    std::vector<std::pair<std::string, KX_DBVALUE>> unchanged_;  // see readUnchanged
    std::vector<zve::RowId> finished_;
    std::set<std::pair<zve::RowId, int>> marked_;                  // by people: these marks are in no table
    zve::RowId failed_{};                                          // the row at which it ended
    std::optional<std::pair<zve::RowId, std::string>> shortened_;  // a number that lost digits
    bool missed_ = false;                                          // the last statement found no row
};

RowWriter::RowWriter(Report& report, KX_DBWRITING& writing, long& rowCount)
    : report_(report),
      rows_(*report.rows),
      writing_(writing),
      transaction_(writing.transaction),
      rowCount_(rowCount),
      table_(report, transaction_),
      filledIn_(kxvmDbFilledIn(transaction_, table_.id)),
      keepsRows_(!table_.name.empty() && !kxvmDbRollsBack(transaction_, table_.id)),
      queue_(writing, keepsRows_) {}

// Deletions go first, so that their keys are free.
Updated RowWriter::writeAll() {
    Updated updated;
    const auto noteError = [&] {
        if (!kxvmDbIsLost(transaction_) && !writing_.whyOver()) updated.refused = failed_;
        updated.error = transaction_.errorText;
    };
    const std::vector<zve::RowId> deleted = deletedRows();
    const std::vector<Changed> changed = changedRows();
    wanted_ = deleted.size() + changed.size();
    const bool isDone = holdRows(deleted, changed) &&
                        std::ranges::all_of(deleted, [&](zve::RowId row) { return writeDeletion(row); }) &&
                        writeChanges(changed);
    if (!isDone) {
        noteError();
        queue_.dropWaiting();
    }
    const bool readsBack = !table_.name.empty() && !finished_.empty() && (isDone || keepsRows_);
    if (readsBack && !readBack(finished_) && isDone) noteError();
    if (const char* const reason = writing_.whyOver(); reason && isDone) updated.error = reason;
    updated.rows = rowCount_;
    return updated;
}

std::vector<zve::RowId> RowWriter::deletedRows() const {
    std::vector<zve::RowId> deleted;
    for (long i = 1; i <= rows_.count(zve::Buffer::Deleted); ++i)
        if (const zve::RowId row = rows_.id(i, zve::Buffer::Deleted); !rows_.isDeletionWritten(row))
            deleted.push_back(row);
    return deleted;
}

std::vector<RowWriter::Changed> RowWriter::changedRows() const {
    std::vector<Changed> changed;
    for (const zve::Buffer buffer : {zve::Buffer::Primary, zve::Buffer::Filtered})
        for (long i = 1; i <= rows_.count(buffer); ++i) {
            const zve::RowId row = rows_.id(i, buffer);
            const zve::RowState state = rows_.state(row);
            if (state == zve::RowState::Modified || state == zve::RowState::NewModified)
                changed.push_back({row, buffer == zve::Buffer::Primary ? i : 0});
        }
    return changed;
}

bool RowWriter::writeChanges(std::vector<Changed> changed) {
    const auto others = std::ranges::stable_partition(
        changed, [&](const Changed& each) { return table_.changesKey(each.row); });
    return writeKeys({changed.begin(), others.begin()}) &&
           std::ranges::all_of(others, [&](const Changed& each) { return write(each.row, each.shown); }) &&
           runWaiting();
}

bool RowWriter::writeDeletion(zve::RowId row) {
    const bool done = !table_.header.deleteMethod.procedure.empty()
                          ? call(table_.header.deleteMethod, {.id = row, .isDeleted = true})
                          : deleteFrom(row, true);
    if (!done) return fail(row);
    if (keepsRows_ || !writing_.whyOver()) rows_.deletionWritten(row);
    ++rowCount_;
    return true;
}

// All have to be there before the first one is written: where somebody else deleted one, another may get its
// key, and would then take its changes. Nobody can change those that are held, so that a difference from what
// was retrieved comes from this save, as with ON DELETE SET NULL: their keys alone find them.
bool RowWriter::holdRows(std::span<const zve::RowId> deleted, std::span<const Changed> changed) {
    const auto getsKey = [&](const Changed& each) {
        return table_.isNew(each.row) || table_.changesKey(each.row);
    };
    const bool touches = touchesOthers(deleted, changed);
    if (!touches && std::ranges::none_of(changed, getsKey)) return true;
    const std::string holding = kxvmDbHolding(transaction_, table_.id);
    const auto hold = [&](zve::RowId row) {
        Statement statement{row, {}, {}};
        const std::string condition = table_.where(row, statement.values);
        statement.sql = "SELECT 1 FROM " + table_.name + condition + holding;
        return condition.empty() || runLater(std::move(statement), &RowWriter::handleHeld);
    };
    const auto holdChanged = [&](const Changed& each) {
        return table_.isNew(each.row) || !table_.isChanged(each.row) || hold(each.row);
    };
    const bool areThere =
        (!touches || std::ranges::all_of(deleted, hold)) &&
        (!table_.header.updateMethod.procedure.empty() || std::ranges::all_of(changed, holdChanged)) &&
        runWaiting();
    const bool isAlone = kxvmDbDialect(transaction_).kind == KX_DBDIALECT::SQLITE;
    table_.areHeld = areThere && touches && !keepsRows_ && (isAlone || !holding.empty());
    return areThere;
}

// Whether the database may change rows that refer to one that goes or gets another key. Those without a key
// are found by what was retrieved alone.
bool RowWriter::touchesOthers(std::span<const zve::RowId> deleted, std::span<const Changed> changed) {
    const auto changes = [&](const Changed& each) { return table_.changesKey(each.row); };
    const auto isKey = [](const Column& column) { return column.attributes.key; };
    const bool hasProcedures =
        !table_.header.deleteMethod.procedure.empty() || !table_.header.updateMethod.procedure.empty();
    if (hasProcedures || std::ranges::none_of(table_.columns, isKey) || deleted.size() + changed.size() < 2 ||
        (deleted.empty() && std::ranges::none_of(changed, changes)))
        return false;
    return std::ranges::any_of(kxvmDbForeignKeys(transaction_, table_.id), [&](const KX_DBFOREIGNKEY& key) {
        return ascii::sameName(key.table.name, table_.id.name);
    });
}

bool RowWriter::handleHeld(const Statement& statement, const KX_DBOUTCOME& outcome) {
    if (!outcome.row.empty()) return true;
    refuse(whyMissed(statement.row));
    const bool isDeleted = rows_.rowOf(statement.row, zve::Buffer::Deleted) != 0;
    return (isDeleted && confirmGone(statement.row)) || fail(statement.row);
}

// They are updated in place: a row that is deleted and inserted loses what the object doesn't save, and all
// that refers to it.
bool RowWriter::writeKeys(std::span<const Changed> rows) {
    std::vector<KeyMove> moves;
    for (const auto& [row, shown] : rows) moves.push_back(table_.keyMoveOf(row));
    for (const KeyStep& step : OrderKeyMoves(moves)) {
        const auto& [row, shown] = rows[step.move];
        if (!(step.stepsAside ? stepAside(row) : write(row, shown))) return false;
        if (!step.stepsAside && table_.aside && table_.aside->row == row) table_.aside.reset();
    }
    return runWaiting();
}

// Of texts and dates nobody knows which ones are free: there the row goes until then, or, where that would
// lose something, the database has to change the keys by itself. A row that stays aside when the next one
// fails would be lost.
bool RowWriter::stepAside(zve::RowId row) {
    if (!runWaiting()) return false;
    if (keepsRows_) return true;
    const auto column = std::ranges::find_if(table_.columns, [&](const Column& each) {
        return each.attributes.key && zve::isNumeric(table_.typeOf(each)) && table_.isChanged(row, each);
    });
    if (column == table_.columns.end())
        return table_.header.updateKeyInPlace || !kxvmDbComesBackWhole(transaction_, table_.id) ||
               takeOut(row) || fail(row);
    KX_DBROW largest;
    failed_ = row;
    if (!run("SELECT max(" + column->name + ") + 1 FROM " + table_.name, {}) ||
        !kxvmDbFetch(transaction_, largest))
        return false;
    KX_DBROW values{largest[0]};
    const std::string condition = table_.where(row, values);
    if (!run("UPDATE " + table_.name + " SET " + column->name + " = ?" + condition, values) ||
        !expectOneRow(row, transaction_.rowsAffected))
        return false;
    table_.aside = TableRows::Aside{row, &*column, std::move(largest[0])};
    return true;
}

bool RowWriter::takeOut(zve::RowId row) {
    if (!readUnchanged(row) || !deleteFrom(row)) return false;
    table_.aside = TableRows::Aside{row, nullptr, {}};
    return true;
}

// It comes back as the table has it: the object doesn't show all, and no large objects.
bool RowWriter::readUnchanged(zve::RowId row) {
    unchanged_.clear();
    const std::vector<std::string> computed = kxvmDbComputedColumns(transaction_, table_.id);
    std::string names;
    for (const KX_DBCOLUMN& stored : kxvmDbColumnList(transaction_, table_.id)) {
        const auto isChanged = [&](const Column& column) {
            return ascii::sameName(column.own, stored.name) && table_.isChanged(row, column);
        };
        if (std::ranges::any_of(table_.columns, isChanged) || std::ranges::count(computed, stored.name))
            continue;
        unchanged_.emplace_back(kxvmDbQuoteName(transaction_, stored.name), KX_DBVALUE());
        names += (names.empty() ? "" : ", ") + unchanged_.back().first;
    }
    queue_.otherRan();
    if (names.empty()) return true;
    KX_DBROW key, values;
    const std::string condition = table_.where(row, key);
    if (!run("SELECT " + names + " FROM " + table_.name + condition, key)) return false;
    if (!kxvmDbFetch(transaction_, values)) return true;  // the deletion tells why
    for (std::size_t i = 0; i < unchanged_.size(); ++i) unchanged_[i].second = std::move(values[i]);
    return true;
}

// What people saw is what they save, whatever the table puts where nobody gives a value. Who may not write
// such a column can still add rows. Where a file says that nothing is known, that is no answer.
void RowWriter::fillUntickedBoxes(zve::RowId row, long shown) {
    unanswered_.clear();
    const bool hasProcedure = !table_.header.insertMethod.procedure.empty();
    if (!hasProcedure && table_.name.empty()) return;
    for (const Column& column : table_.columns) {
        const ZVE_COLUMN& attributes = column.attributes;
        const bool isSaved = (attributes.update || hasProcedure) && !attributes.key && !attributes.identity;
        if (!isSaved || !rows_.column(attributes.number).isNull(row)) continue;
        const zve::Value value = ValueOfUntickedBox(report_, {shown, attributes.number});
        if (zve::isNull(value)) continue;
        if (!hasProcedure && isClosed(column)) continue;
        if (!hasProcedure && rows_.cameWith(row, attributes.number) && mayBeEmpty(column))
            unanswered_.push_back(&column);
        else
            rows_.answered(row, attributes.number, value);
    }
}

bool RowWriter::isAmong(std::optional<Names>& known, Names (*ask)(KX_TRANSACTION&, const KX_DBTABLE&),
                        const Column& column) {
    if (!known) {
        known = ask(transaction_, table_.id);
        queue_.otherRan();
    }
    return std::ranges::any_of(*known,
                               [&](const std::string& name) { return ascii::sameName(name, column.own); });
}

bool RowWriter::write(zve::RowId row, long shown) {
    if (table_.isNew(row)) fillUntickedBoxes(row, shown);
    const ZVE_UPDATEMETHOD& method =
        table_.isNew(row) ? table_.header.insertMethod : table_.header.updateMethod;
    if (!method.procedure.empty())
        return runWaiting() && (call(method, {row, shown}) ? finish(row) : fail(row));
    const bool isOut = table_.aside && table_.aside->row == row && !table_.aside->column;
    return table_.isNew(row) || isOut ? insert(row) : change(row);
}

// Nothing of it waits any more.
bool RowWriter::settle(zve::RowId row) {
    for (const int mark : table_.marks)
        if (rows_.isModified(row, mark)) marked_.insert({row, mark});
    if (keepsRows_ || !writing_.whyOver()) rows_.written(row);
    return true;
}

bool RowWriter::finish(zve::RowId row) {
    settle(row);
    finished_.push_back(row);
    ++rowCount_;
    return true;
}

bool RowWriter::fail(zve::RowId row) {
    failed_ = row;
    return false;
}

// The database may have filled in or rounded values: a row could not be found again by those that were
// written. What can't be read is saved all the same.
bool RowWriter::readBack(const std::vector<zve::RowId>& rows) {
    if (!run("SAVEPOINT kx_written", {})) return true;
    table_.findUnwritten();
    const auto read = [&](zve::RowId row) {
        Statement statement = readingBack(row);
        return statement.sql.empty() || runLater(std::move(statement), &RowWriter::handleStored);
    };
    const bool areRead = std::ranges::all_of(rows, read) && runWaiting() && readBeside(rows);
    if (!areRead) run("ROLLBACK TO SAVEPOINT kx_written", {});
    run("RELEASE SAVEPOINT kx_written", {});
    if (!shortened_) return true;
    failed_ = shortened_->first;
    return refuse(kTooManyDigits + shortened_->second + '.');
}

// Without a text when nothing tells the row apart.
RowWriter::Statement RowWriter::readingBack(zve::RowId row) const {
    Statement statement{row, {}, {}};
    const std::string key = table_.where(row, statement.values, true);
    if (key.empty()) return statement;
    std::string names;
    for (const Column& column : table_.columns)
        if (column.isReadBack) names += (names.empty() ? "" : ", ") + column.name;
    statement.sql = "SELECT " + names + " FROM " + table_.name + key;
    return statement;
}

// One that is joined with several rows stands there several times, each with its own. Others wait until the
// transaction ends: what takes long comes with the next retrieval.
bool RowWriter::readBeside(const std::vector<zve::RowId>& rows) {
    const ShownBeside beside(report_, transaction_, table_);
    if (beside.isEmpty()) return true;
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(1);
    const auto take = [&](const Statement& statement, const KX_DBOUTCOME& outcome) {
        if (std::chrono::steady_clock::now() > end) return false;
        if (outcome.row.empty() || outcome.hasMore) return true;
        for (const auto& [column, found] : beside.cells(outcome.row))
            if (!marked_.contains({statement.row, column}) &&
                !zve::isSame(found, rows_.column(column).value(statement.row)))
                rows_.answered(statement.row, column, found);
        return true;
    };
    const auto read = [&](zve::RowId row) {
        Statement statement{row, {}, {}};
        statement.sql = beside.reading(row, statement.values);
        return statement.sql.empty() || queue_.runLater(std::move(statement), take);
    };
    return std::ranges::all_of(rows, read) && runWaiting();
}

// SQLite keeps long numbers as doubles, unasked; others round as their columns say.
bool RowWriter::isShortened(const zve::Value& wanted, const zve::Value& stored) const {
    const bool isExact =
        std::holds_alternative<zve::Decimal>(wanted) || std::holds_alternative<std::int64_t>(wanted);
    return isExact && kxvmDbDialect(transaction_).kind == KX_DBDIALECT::SQLITE &&
           zve::compare(wanted, stored).value_or(std::strong_ordering::equal) !=
               std::strong_ordering::equal &&
           zve::toDouble(wanted) == zve::toDouble(stored);
}

// The same amount may be written as "3.50" and ".5".
static std::string ShortestAmount(std::string_view written) {
    std::string amount(ascii::trimmed(written));
    if (amount.find('.') == amount.npos) return amount;
    amount.erase(amount.find_last_not_of('0') + 1);
    if (amount.ends_with('.')) amount.pop_back();
    return amount.starts_with('.') ? '0' + amount : amount;
}

// SQLite does that with "00456" where a column is declared as "STRING", which is no type to it. Nor is
// "CURRENCY", where amounts are meant.
bool RowWriter::isTakenForNumber(const Column& column, const zve::Value& wanted, const KX_DBVALUE& stored) {
    const auto* const text = std::get_if<std::string>(&wanted);
    const bool isNumber =
        std::holds_alternative<std::int64_t>(stored) || std::holds_alternative<double>(stored);
    if (!text || !isNumber || kxvmDbDialect(transaction_).kind != KX_DBDIALECT::SQLITE) return false;
    const std::string kept = zve::plainText(table_.cellOf(column, stored));
    if (kept == *text || kept == ShortestAmount(*text)) return false;
    if (!stored_) {
        stored_ = kxvmDbColumnList(transaction_, table_.id);
        queue_.otherRan();
    }
    return std::ranges::any_of(*stored_, [&](const KX_DBCOLUMN& each) {
        return each.type == KXDB_VARCHAR && ascii::sameName(each.name, column.own);
    });
}

// Of several rows with one key nobody knows which is meant.
bool RowWriter::handleStored(const Statement& statement, const KX_DBOUTCOME& outcome) {
    if (outcome.row.empty() || outcome.hasMore) return true;
    std::size_t next = 0;
    for (const Column& column : table_.columns) {
        if (!column.isReadBack) continue;
        const int number = column.attributes.number;
        const KX_DBVALUE& stored = outcome.row[next++];
        const zve::Value found = table_.cellOf(column, stored);
        const zve::Value wanted = rows_.column(number).value(statement.row);
        if (!shortened_ && (isShortened(wanted, found) || isTakenForNumber(column, wanted, stored)))
            shortened_.emplace(statement.row, zve::plainText(wanted));
        if (!zve::isSame(found, wanted)) rows_.answered(statement.row, number, found);
    }
    return true;
}

bool RowWriter::change(zve::RowId row) {
    std::string sql;
    KX_DBROW values;
    for (const Column& column : table_.columns) {
        if (!table_.isChanged(row, column)) continue;
        if (column.attributes.key && !column.attributes.update && !column.attributes.identity)
            return refuse(kKeyStays) || fail(row);
        if (!column.attributes.update && !column.attributes.key) return refuseUnsaved(column) || fail(row);
        KX_DBVALUE cell = table_.value(row, column);
        if (table_.lacksDate(column, cell)) return refuseNoDate(row, column);
        sql += (sql.empty() ? " SET " : ", ") + column.name + " = ?";
        values.push_back(std::move(cell));
    }
    if (sql.empty()) return settle(row);
    KX_DBROW found;
    const std::string condition = table_.where(row, found);
    if (condition.empty()) return refuseUnknown() || fail(row);
    if (meetsSeveralRows(condition, found)) return refuse(kSeveralRows) || fail(row);
    std::ranges::move(found, std::back_inserter(values));
    return runLater({row, "UPDATE " + table_.name + sql + condition + askingKeys(), std::move(values)},
                    &RowWriter::handleChanged);
}

bool RowWriter::handleChanged(const Statement& statement, const KX_DBOUTCOME& outcome) {
    if (!expectOneRow(statement.row, outcome.rowsAffected)) return fail(statement.row);
    readAnswer(statement.row, table_.keys(), outcome.row);
    return finish(statement.row);
}

// Somebody else may have deleted it: then there is nothing left to do.
bool RowWriter::deleteFrom(zve::RowId row, bool mayBeGone) {
    return runOnOneRow("DELETE FROM " + table_.name, row) || (mayBeGone && missed_ && confirmGone(row));
}

bool RowWriter::confirmGone(zve::RowId row) {
    KX_DBROW values;
    const std::string key = table_.where(row, values, true);
    const std::string reason = transaction_.errorText;
    return (!finds(key, values) && transaction_.errorCode == 0) || refuse(reason);
}

// What a file names and leaves empty is missing, whatever the table puts where nobody says anything.
bool RowWriter::staysEmpty(zve::RowId row, const Column& column) {
    return rows_.cameWith(row, column.attributes.number) &&
           (std::ranges::count(unanswered_, &column) ||
            isAmong(filledUnlessEmptied_, kxvmDbFilledUnlessEmptied, column));
}

// Columns in which nobody put anything are left to the database. What it makes of the key comes back, or the
// row could not be found again.
bool RowWriter::insert(zve::RowId row) {
    std::string names, places;
    KX_DBROW values;
    std::vector<const Column*> drawn;
    std::map<std::string, std::string> filledIn = filledIn_;
    const auto add = [&](const std::string& name, KX_DBVALUE value) {
        names += (names.empty() ? "" : ", ") + name;
        places += places.empty() ? "?" : ", ?";
        values.push_back(std::move(value));
        std::erase_if(filledIn, [&](const auto& each) { return ascii::sameName(each.first, name); });
    };
    for (const Column& column : table_.columns) {
        if (!table_.isNew(row) && !table_.isChanged(row, column)) continue;
        const ZVE_COLUMN& attributes = column.attributes;
        KX_DBVALUE cell = table_.value(row, column);
        const bool isNull = cell == KX_DBVALUE();
        if (table_.isNew(row) && (attributes.identity || (isNull && table_.isDrawn(column)))) {
            drawn.push_back(&column);
            continue;
        }
        const bool isSet = !isNull || rows_.isModified(row, attributes.number) || staysEmpty(row, column);
        const bool isSaved = attributes.update || attributes.key;
        if (!isSaved && table_.isChanged(row, column)) return refuseUnsaved(column) || fail(row);
        if (!isSet || !isSaved) continue;
        if (table_.lacksDate(column, cell)) return refuseNoDate(row, column);
        // MariaDB draws a number for a zero, too.
        const bool isZero = cell == KX_DBVALUE(std::int64_t{0}) || cell == KX_DBVALUE(std::string("0"));
        if (isZero && table_.isNew(row) && table_.isOnlyKey(column)) drawn.push_back(&column);
        add(column.name, std::move(cell));
    }
    if (names.empty()) return refuse(table_.name.empty() ? kNoTable : kNothingToSave) || fail(row);
    if (!table_.isNew(row))
        for (const auto& [name, value] : unchanged_) add(name, value);
    for (const auto& [name, value] : filledIn) {
        names += ", " + name;
        places += ", " + value;
    }
    const std::string sql = "INSERT INTO " + table_.name + " (" + names + ") VALUES (" + places + ")";
    const std::string asked = drawn.empty() ? askingKeys() : std::string();
    if (asked.empty() && isRewritten()) drawn = table_.keys();
    if (drawn.empty()) return runLater({row, sql + asked, std::move(values)}, &RowWriter::handleInserted);
    if (!runWaiting()) return false;
    const bool isNumber =
        !isRewritten() && drawn.size() == 1 && zve::isNumeric(table_.typeOf(*drawn.front()));
    if (!run(sql + kxvmDbAnswering(transaction_, TableRows::namesOf(drawn), isNumber), values)) {
        // MariaDB answers only those who may also write the key.
        constexpr int kNoRightToColumn = 1143;
        return transaction_.errorCode == kNoRightToColumn
                   ? runLater({row, sql, std::move(values)}, &RowWriter::handleInserted)
                   : fail(row);
    }
    return storeDrawn(row, drawn) ? finish(row) : fail(row);
}

// A trigger may put a row elsewhere: nobody counts it then, nor tells the number that was drawn for it.
bool RowWriter::storeDrawn(zve::RowId row, std::span<const Column* const> drawn) {
    KX_DBROW values = kxvmDbInserted(transaction_);
    bool isThere = !values.empty() || transaction_.rowsAffected > 0;
    if (!isThere) {
        const Column& column = *drawn.front();
        const bool isGiven = !column.attributes.identity && table_.value(row, column) != KX_DBVALUE();
        const KX_DBVALUE id =
            drawn.size() == 1 && !isGiven ? kxvmDbDrawnId(transaction_, table_.id, column.own) : KX_DBVALUE();
        if (id != KX_DBVALUE()) values = {id};
        isThere = values.empty() ? isInTable(row) : finds(" WHERE " + column.name + " = ?", values);
    }
    readAnswer(row, drawn, values);
    return isThere || refuseLeftOut();
}

void RowWriter::readAnswer(zve::RowId row, std::span<const Column* const> columns, const KX_DBROW& values) {
    for (std::size_t i = 0; i < std::min(values.size(), columns.size()); ++i)
        if (values[i] != KX_DBVALUE())
            rows_.answered(row, columns[i]->attributes.number, table_.cellOf(*columns[i], values[i]));
}

bool RowWriter::isRewritten() {
    if (!isRewritten_)
        isRewritten_ =
            !kxvmDbAnswering(transaction_, {}, false).empty() && kxvmDbRewrites(transaction_, table_.id);
    return *isRewritten_;
}

// PostgreSQL tells what became of the keys also where rows are written together.
std::string RowWriter::askingKeys() {
    const std::vector<const Column*> keys = table_.keys();
    const bool isAsked =
        !keys.empty() && kxvmDbDialect(transaction_).kind == KX_DBDIALECT::POSTGRES && isRewritten();
    return isAsked ? kxvmDbAnswering(transaction_, TableRows::namesOf(keys), false) : std::string();
}

bool RowWriter::handleInserted(const Statement& statement, const KX_DBOUTCOME& outcome) {
    const bool isThere = outcome.rowsAffected > 0 || isInTable(statement.row) || refuseLeftOut();
    readAnswer(statement.row, table_.keys(), outcome.row);
    return isThere ? finish(statement.row) : fail(statement.row);
}

bool RowWriter::call(const ZVE_UPDATEMETHOD& method, const SavedRow& row) {
    queue_.otherRan();
    return CallProcedure(report_, transaction_, method, row);
}

bool RowWriter::refuseUnsaved(const Column& column) {
    return refuse(table_.name.empty() ? kNoTable : "The object doesn't save " + column.attributes.name + '.');
}

bool RowWriter::refuseNoDate(zve::RowId row, const Column& column) {
    const std::string text = zve::plainText(rows_.column(column.attributes.number).value(row));
    const std::string label = LabelOf(report_.object->object, column.attributes.name);
    return refuse(CannotBe(text, label, zve::Type::Date)) || fail(row);
}

bool RowWriter::refuseUnknown() {
    return refuse(table_.name.empty() ? kNoTable : kNoKey);
}

// Unless the database itself told why it has no such row.
bool RowWriter::refuseLeftOut() {
    return transaction_.errorCode == 0 && refuse(kLeftOut);
}

bool RowWriter::runLater(Statement statement, Take take) {
    if (table_.name.empty()) return refuse(kNoTable) || fail(statement.row);
    const auto taken = [this, take](const Statement& each, const KX_DBOUTCOME& outcome) {
        return (this->*take)(each, outcome);
    };
    return queue_.runLater(std::move(statement), taken) || fail(queue_.failed());
}

bool RowWriter::run(const std::string& sql, const KX_DBROW& values) {
    return table_.name.empty() ? refuse(kNoTable) : queue_.run(sql, values);
}

bool RowWriter::expectOneRow(zve::RowId row, long rows) {
    missed_ = rows == 0;
    return rows == 1 || refuse(missed_ ? whyMissed(row) : kSeveralRows);
}

// By all that it has: one with the same key may be somebody else's.
bool RowWriter::isInTable(zve::RowId row) {
    KX_DBROW values;
    const std::string condition = table_.whereWritten(row, values);
    return finds(condition, values);
}

bool RowWriter::finds(const std::string& condition, const KX_DBROW& values) {
    KX_DBROW found;
    return run("SELECT 1 FROM " + table_.name + condition, values) && kxvmDbFetch(transaction_, found);
}

// Others take back what was written to rows that nobody meant.
bool RowWriter::meetsSeveralRows(const std::string& condition, const KX_DBROW& values) {
    KX_DBROW found;
    return keepsRows_ && run("SELECT 1 FROM " + table_.name + condition + " LIMIT 2", values) &&
           kxvmDbFetch(transaction_, found) && kxvmDbFetch(transaction_, found);
}

// As where a course without a teacher shows beside those that have one.
bool RowWriter::hasNoneOfTable(zve::RowId row) const {
    return std::ranges::all_of(table_.columns, [&](const Column& column) {
        return !column.attributes.key || zve::isNull(rows_.original(row, column.attributes.number));
    });
}

// The column in which the row isn't what it was, if it is there at all.
std::string RowWriter::whyMissed(zve::RowId row) {
    KX_DBROW values, found;
    const std::string changed = table_.changedColumn(row, values);
    const std::string key = table_.where(row, values, true);
    const bool isThere = !key.empty() && run("SELECT " + changed + " FROM " + table_.name + key, values) &&
                         kxvmDbFetch(transaction_, found);
    if (!isThere && hasNoneOfTable(row))
        return "No row of " + table_.id.name + " belongs to this one, so there is nothing to change." +
               (wanted_ < 2 ? "" : howToGoOn(row));
    if (!isThere) return kChangedMeanwhile + howToGoOn(row);
    const auto* const place = std::get_if<std::string>(&found[0]);
    if (!place) return kKeptAsItWas;
    const std::string& name = table_.columns[std::stoul(*place)].attributes.name;
    return "The database has another value of " + LabelOf(report_.object->object, name) +
           " than the one that was retrieved." + howToGoOn(row);
}

// A retrieval drops what was typed into the other rows, too.
std::string RowWriter::howToGoOn(zve::RowId missed) const {
    if (wanted_ < 2) return " Retrieve to see what is there now.";
    constexpr const char* kThen = "update again, and then retrieve to see what is there now.";
    const bool isDeletion = rows_.rowOf(missed, zve::Buffer::Deleted) != 0;
    if (isDeletion) return std::string(" The row wasn't deleted. To save the other rows, ") + kThen;
    std::string former;
    for (const Column& column : table_.columns)
        if (table_.isChanged(missed, column))
            former += (former.empty() ? "" : ", ") + FormerValue(report_, missed, column.attributes);
    return " To save the other rows, put back what this one had (" + former + "), " + kThen;
}

bool RowWriter::runOnOneRow(const std::string& sql, zve::RowId row) {
    missed_ = false;
    KX_DBROW values;
    const std::string condition = table_.where(row, values);
    if (condition.empty()) return refuseUnknown();
    if (meetsSeveralRows(condition, values)) return refuse(kSeveralRows);
    return run(sql + condition, values) && expectOneRow(row, transaction_.rowsAffected);
}

}  // namespace

Updated UpdateRows(Report& report, KX_TRANSACTION& transaction,
                   const std::function<bool(long rowCount)>& goesOn) {
    long rowCount = 0;
    KX_DBWRITING writing(transaction, [&] { return goesOn(rowCount); });
    KX_TRANSACTION& used = writing.transaction;
    const bool own = !kxvmDbInTransaction(used);
    if (own && !kxvmDbBeginTrans(used)) return {0, used.errorText, {}, false, false};
    RowWriter writer(report, writing, rowCount);
    if (!writer.keepsRows())
        kxvmDbWhenEnded(used, [rows = report.rows](bool committed) { rows->ended(committed); });
    else if (own)
        kxvmDbCommit(used);  // row by row then: some show nobody what an open transaction has written
    Updated updated = writer.writeAll();
    if (updated.rows)
        kxvmDbWhenEnded(used, [table = zveGetObjectHeader(report.object.get()).updateTable](bool committed) {
            if (committed) NoteSaved(table);
        });
    if (writer.keepsRows()) {
        report.rows->ended(true);
        updated.areSomeSaved = !updated.error.empty() && rowCount > 0;
        if (updated.areSomeSaved)
            updated.error +=
                "\nThe table can't take back what was written before: " + std::to_string(rowCount) +
                (rowCount == 1 ? " row is" : " rows are") + " saved.";
    }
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

// Without a table the update says so by itself.
std::string UnsavedValues(const Report& report, const std::vector<zve::RowId>& rows) {
    const ZVE_OBJECTHEADER header = zveGetObjectHeader(report.object.get());
    if (header.updateTable.empty() || !header.insertMethod.procedure.empty()) return {};
    std::string names;
    for (const ZVE_COLUMN& column : zveGetColumns(report.object.get())) {
        if (column.update || column.key || column.identity || !column.computeExpression.empty()) continue;
        const zve::Column& cells = report.rows->column(column.number);
        if (std::ranges::any_of(rows, [&](zve::RowId row) { return !cells.isNull(row); }))
            names += (names.empty() ? "" : ", ") + column.name;
    }
    return names.empty() ? names : "The object doesn't save the values of " + names + '.';
}

}  // namespace control
