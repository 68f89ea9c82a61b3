// Writes the changed rows of a report to its table, or hands them to the object's stored procedures.
#pragma once

#include <functional>
#include <optional>

#include "control/report.h"
#include "database/database.h"

namespace control {

struct Updated {
    long rows = 0;                      // that were written
    std::string error;                  // empty: all went well
    std::optional<zve::RowId> refused;  // the row at which it ended
    bool isUnsure = false;              // whether they are saved: the connection was lost too late to know
    bool isPastStop = false;            // they were saved already when the work should stop
    bool areSomeSaved = false;          // in spite of the error
};

// Within the open transaction, or else within one of its own. The rows count as saved once that is committed;
// until then, and after any failure, they are as changed as before. `goesOn` is asked also while the database
// is at work, and may let messages through: the transaction may go in them, but the rows have to stay.
Updated UpdateRows(Report& report, KX_TRANSACTION& transaction,
                   const std::function<bool(long rowCount)>& goesOn);

// Tells in which columns new rows have values that no update brings into the table; empty: in none.
std::string UnsavedValues(const Report& report, const std::vector<zve::RowId>& rows);

}  // namespace control
