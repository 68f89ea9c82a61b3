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
};

// Within the open transaction, or else within one of its own. The rows count as saved once that is committed;
// until then, and after any failure, they are as changed as before. The transaction is looked at after each
// question: it may have gone meanwhile.
Updated UpdateRows(Report& report, KX_TRANSACTION* const& transaction,
                   const std::function<bool(long written)>& goesOn);

}  // namespace control
