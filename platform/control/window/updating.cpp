// Rows on their way to the database.
#include <algorithm>

#include "control/dialogs/progress.h"
#include "control/edit/missing_value.h"
#include "control/window/control_window.h"
#include "database/quoting.h"
#include "database/words.h"

namespace control {

// The rows keep their places and values until all are saved.
Updated ControlWindow::writeChanges() {
    const auto lasting = work.beginKeepingValues();
    LoneProgress progress(window, "Update");
    return UpdateRows(report, *transaction, [&](long written) {
        return progress.goesOn([&] {
            return "Saving the rows... " + (written ? std::to_string(written) + " written" : std::string());
        });
    });
}

namespace {

// Databases point at the column in quotes, in brackets or behind its table, as in "customers.name". 0: at
// none.
int ColumnNamedIn(const std::string& reason, const ZVE_OBJECT& object) {
    const std::string table = kxvmDbTableIn(zveGetObjectHeader(&object).updateTable).name;
    const std::vector<ZVE_COLUMN> columns = zveGetColumns(&object);
    const std::vector<std::string_view> words = kxdbWords(reason);
    int calledLikeTable = 0;  // which they name, too
    for (std::size_t i = 1; i < words.size(); ++i) {
        const std::string name = kxdbTextIn(words[i]).value_or(kxdbNameIn(words[i]));
        if (name == words[i] && !kxdbIsOneOf(words[i - 1], {".", "(", ":"})) continue;
        const auto isMeant = [&](const ZVE_COLUMN& each) {
            return kxdbIsSameWord(kxvmDbColumnIn(table, each.dbName), name);
        };
        const auto column = std::ranges::find_if(columns, isMeant);
        if (column == columns.end()) continue;
        if (!kxdbIsSameWord(name, table)) return column->number;
        calledLikeTable = column->number;
    }
    return calledLikeTable;
}

// Also where it is a part of another one, as in "member_fee_check".
bool HasName(std::string_view text, std::string_view name) {
    const auto isPartOfWord = [&](std::size_t place) {
        return place < text.size() && text[place] != '_' && kxdbIsWordCharacter(text[place]);
    };
    for (std::size_t at = text.find(name); at != text.npos; at = text.find(name, at + 1))
        if (!isPartOfWord(at - 1) && !isPartOfWord(at + name.size())) return true;
    return false;
}

}  // namespace

// A refused row becomes the current one, so that it can be mended; also one that can't be deleted, or all
// later updates would fail of it.
long ControlWindow::update() {
    if (isBusy()) return -1;
    lastMessage.clear();
    // In query mode the rows below may have been changed before.
    if (isCrosstab() || report.object->object.view.flag("readonly")) {
        tell("The object is read-only.");
        return -1;
    }
    fetchWaiting(true);  // a rollback would end it
    if (!transaction) notify(ZVEN_NEEDS_TRANSACTION);
    if (!window) return -1;
    if (!transaction) {
        tell("There is no connection to a database.");
        return -1;
    }
    const std::optional<MissingValue> missing = FindMissingValue(report);
    Updated updated;
    if (missing)
        updated.error = missing->problem, updated.refused = missing->row;
    else
        updated = writeChanges();
    if (window) rowsRenewed();  // what the database answered may show
    if (updated.isPastStop) tell("It was too late to cancel: the rows are saved.");
    if (updated.error.empty()) return updated.rows;
    if (updated.isUnsure) {
        tell(updated.error);
        return ZVE_UNSURE;
    }
    long refused = 0;
    if (updated.refused) refused = showRefused(*updated.refused);
    const int reason = missing ? missing->column : ColumnNamedIn(updated.error, *report.object);
    if (refused && setCurrentCell(refused, columnToMend(refused, reason, updated.error))) editing.arrive();
    tell((refused ? "Row " + std::to_string(refused) + ": " : "") + updated.error);
    return updated.areSomeSaved ? ZVE_SOME_SAVED : -1;
}

// Whoever types on there replaces what stands in the cell: without a column that the database names it is one
// that was changed.
int ControlWindow::columnToMend(long row, int named, const std::string& reason) {
    const auto canMend = [&](int column) {
        Item* const item = ItemOf(report, {row, column});
        return item && CanEnter(report, *item, row);
    };
    if (canMend(named)) return named;
    const auto isChanged = [&](int column) {
        return report.rows->isModified(report.rows->id(row), column) && canMend(column);
    };
    int changed = currentRow() == row && isChanged(currentColumn()) ? currentColumn() : 0;
    for (const ZVE_COLUMN& column : zveGetColumns(report.object.get())) {
        if (!isChanged(column.number)) continue;
        const std::string name = kxvmDbColumnIn({}, column.dbName);
        if (!name.empty() && HasName(reason, name)) return column.number;
        if (!changed) changed = column.number;
    }
    return changed ? changed : currentColumn();
}

// Whoever deleted it wanted nothing of what he had typed there: that would only be refused again.
long ControlWindow::showRefused(zve::RowId refused) {
    zve::Rows& rows = *report.rows;
    const bool wasDeleted = rows.rowOf(refused, zve::Buffer::Deleted) != 0;
    rows.restoreRow(refused);
    const long row = rows.rowOf(refused);
    for (int column = 1; wasDeleted && column <= rows.columnCount(); ++column)
        if (rows.isModified(refused, column)) rows.set(row, column, rows.original(refused, column));
    return row;
}

}  // namespace control
