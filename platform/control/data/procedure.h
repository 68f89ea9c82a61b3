// Stored procedures that take the place of the statements for one row.
#pragma once

#include "control/report.h"
#include "database/database.h"

namespace control {

// `shown`: the row's number, 0 when it doesn't show. False: the transaction tells why.
bool CallProcedure(Report& report, KX_TRANSACTION& transaction, const ZVE_UPDATEMETHOD& method,
                   zve::RowId row, long shown);

}  // namespace control
