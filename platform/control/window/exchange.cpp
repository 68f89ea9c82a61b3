// Rows on their way to the database and to files.
#include "control/data/kept_rows.h"
#include "control/data/update.h"
#include "control/window/control_window.h"
#include "engine/source/sealed.h"
#include "engine/source/writer.h"
#include "runtime/files/whole_file.h"

namespace control {

// A refused row becomes the current one, so that it can be mended.
long ControlWindow::update() {
    if (retrieving_) return -1;
    if (readOnly()) return tell("The object is read-only."), -1;
    fetchWaiting(true);  // a rollback would end it
    if (!transaction) notify(ZVEN_NEEDS_TRANSACTION);
    if (!window) return -1;
    if (!transaction) return tell("There is no connection to a database."), -1;
    const Updated updated = UpdateRows(report, *transaction);
    if (updated.error.empty()) return updated.rows;
    if (const long row = updated.refused ? report.rows->rowOf(*updated.refused) : 0) goToRow(row);
    tell(updated.error);
    return -1;
}

std::string ControlWindow::keptBlock() {
    fetchWaiting(true);
    return KeptBlock(report, crosstab_.get());
}

bool ControlWindow::takeBlock(std::string_view block) {
    if (retrieving_) return false;
    endRetrieve();
    if (!TakeBlock(block, report, crosstab_.get())) return false;
    if (crosstab_) makeCrosstab();
    if (window) showFromStart();
    return true;
}

bool ControlWindow::saveReport(const std::string& path) {
    fetchWaiting(true);
    zve::Object object = report.object->object;
    KeepRows(report, object);
    std::string reason;
    if (kxvmWriteWholeFile(path, zve::sealed(zve::writeObject(object)), &reason)) return true;
    tell(reason);
    return false;
}

}  // namespace control
