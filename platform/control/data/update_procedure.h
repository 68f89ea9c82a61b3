// Stored procedures that take the place of the statements for one row.
#pragma once

#include "control/report.h"
#include "database/database.h"

namespace control {

struct SavedRow {
    zve::RowId id;
    long shown = 0;  // its number, when it shows
    bool isDeleted = false;
};
// False: the transaction tells why.
bool CallProcedure(Report& report, KX_TRANSACTION& transaction, const ZVE_UPDATEMETHOD& method,
                   const SavedRow& row);

}  // namespace control
