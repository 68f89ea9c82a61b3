// What a new row has in its columns.
#include <algorithm>

#include "ascii/ascii.h"
#include "control/dialogs/progress.h"
#include "control/window/control_window.h"
#include "database/dialect.h"
#include "database/quoting.h"
#include "database/writing.h"
#include "engine/format/calendar.h"
#include "engine/format/display_format.h"
#include "engine/format/written_value.h"
#include "engine/property/letter_case.h"

namespace control {
namespace {

// "today" stands for the day, or the moment, at which the row is made.
zve::Value InitialValue(std::string_view text, zve::Type type) {
    const bool isToday = zve::sameName(text, "today");
    if (isToday && type == zve::Type::Date) return zve::currentDateTime().date;
    if (isToday && type == zve::Type::Time) return zve::currentDateTime().time;
    if (isToday && type == zve::Type::DateTime) return zve::currentDateTime();
    return zve::storedValue(text, type);
}

std::string_view InitialOf(const Report& report, const Item& item) {
    return report.object->object.tableColumn(item.column)->value("initial");
}

std::vector<const Item*> SavedBoxes(const Report& report) {
    std::vector<const Item*> boxes;
    for (const Item& item : report.plan.detail.items) {
        if (!item.codes || !(item.editStyle & kCheckBoxStyle)) continue;
        const zve::Element* const column = report.object->object.tableColumn(item.column);
        if (column && column->flag("update")) boxes.push_back(&item);
    }
    return boxes;
}

}  // namespace

void ControlWindow::askDatabase(const char* title, const std::function<void(KX_TRANSACTION&)>& question) {
    if (isBusy() || kxvmDbIsAtWork(*transaction)) return;
    const auto lasting = work.beginKeepingPlaces();
    LoneProgress progress(window, title);
    // Whoever uses the transaction still finds there what his own work told.
    KX_DBWRITING asking(*transaction, [&] {
        return progress.goesOn([] { return std::string("Waiting for the database..."); });
    });
    question(asking.transaction);
}

// People take a box without a tick for their answer, and it is saved as one. So it has to show from the start
// what the table would put there.
void ControlWindow::askForBoxes() {
    const std::string table = zveGetObjectHeader(report.object.get()).updateTable;
    if (!transaction || table.empty()) return tableDefaults_.reset();
    const std::shared_ptr<KX_DBCONNECTION> connection = transaction->connection;
    if (tableDefaults_ && tableDefaults_->table == table && tableDefaults_->connection.lock() == connection)
        return;
    tableDefaults_.reset();
    askDatabase("Insert Row", [&](KX_TRANSACTION& asked) {
        tableDefaults_ = {connection, table, kxvmDbPlainDefaults(asked, kxvmDbTableIn(table))};
    });
}

// Null: the table has none, or no state of the box.
zve::Value ControlWindow::tableDefaultOf(const Item& box) const {
    if (!tableDefaults_) return {};
    const std::string table = kxvmDbTableIn(tableDefaults_->table).name;
    const std::string full(report.object->object.tableColumn(box.column)->value("dbname"));
    const std::string own = kxvmDbColumnIn(table, full);
    const auto isMeant = [&](const auto& each) { return ascii::sameName(each.first, own); };
    const auto found = std::ranges::find_if(tableDefaults_->values, isMeant);
    if (found == tableDefaults_->values.end()) return {};
    zve::Value value = zve::storedValue(found->second, report.rows->column(box.column).type());
    return box.codes->find(value) >= 0 ? value : zve::Value();
}

void ControlWindow::learnBoxes() {
    const auto isLeftToTable = [&](const Item* box) { return InitialOf(report, *box).empty(); };
    if (std::ranges::any_of(SavedBoxes(report), isLeftToTable)) askForBoxes();
    report.newBoxes.clear();
    for (const Item* box : SavedBoxes(report)) {
        const zve::Type type = report.rows->column(box->column).type();
        zve::Value value =
            isLeftToTable(box) ? tableDefaultOf(*box) : InitialValue(InitialOf(report, *box), type);
        if (!zve::isNull(value)) report.newBoxes.emplace(box->column, std::move(value));
    }
}

void ControlWindow::learnDrawnKeys() {
    const KX_DBTABLE table = kxvmDbTableIn(zveGetObjectHeader(report.object.get()).updateTable);
    KX_DBDRAWN drawn;
    if (transaction && !table.name.empty())
        askDatabase("Import Rows", [&](KX_TRANSACTION& asked) { drawn = kxvmDbDrawnColumns(asked, table); });
    report.drawnKeys.clear();
    report.mayKeysBeGiven = drawn.mayBeGiven;
    for (const ZVE_COLUMN& column : zveGetColumns(report.object.get())) {
        const std::string own = kxvmDbColumnIn(table.name, column.dbName);
        const auto isMeant = [&](const std::string& name) { return ascii::sameName(name, own); };
        if (column.identity || (column.key && std::ranges::any_of(drawn.columns, isMeant)))
            report.drawnKeys.push_back(column.number);
        report.mayKeysBeGiven &= !column.identity;
    }
}

bool ControlWindow::takesLengths() const {
    return transaction && kxvmDbDialect(*transaction).kind == KX_DBDIALECT::MYSQL;
}

long ControlWindow::insertRow(long before) {
    if (readOnly() || work.keepsPlaces()) return 0;
    const auto self = shared_from_this();
    learnBoxes();
    if (!window) return 0;
    const long row = report.rows->insert(before);
    const zve::Object& object = report.object->object;
    // Shared rows may have more columns than the object.
    const int columns = std::min(report.rows->columnCount(), static_cast<int>(object.tableColumnCount()));
    for (int column = 1; column <= columns; ++column)
        if (const std::string_view initial = object.tableColumn(column)->value("initial"); !initial.empty())
            report.rows->initialise(row, column, InitialValue(initial, report.rows->column(column).type()));
    for (const auto& [column, value] : report.newBoxes) report.rows->initialise(row, column, value);
    // Who goes on behind the last cell may want to type, or be done.
    if (notification_ && (notification_->code == ZVEN_TAB_OUT || notification_->code == ZVEN_PAST_END))
        report.rows->beganByItself(row);
    editing.refresh();
    return row;
}

}  // namespace control
