// The columns of an object whose rows no SELECT brings, described by hand.
#pragma once

#include <string>
#include <vector>

#include "database/database.h"
#include "engine/expression/request.h"
#include "newobject/newobject.h"
#include "win32/types.h"

// The numbers of its controls.
namespace described_columns {
enum Id { kAdd = 110, kDelete, kInsert, kRows, kMore, kHelp = 123 };
}  // namespace described_columns

// For a new object. False when the person cancelled; the columns are then as they were. With `namesRows` each
// row that the person adds has a name by its number.
bool pzvDescribeColumnsDialog(HWND owner, std::vector<ZVE_NEWCOLUMN>& columns, bool namesRows = false);

struct PZV_DESCRIBEDCOLUMN {
    ZVE_NEWCOLUMN column;  // by its name in the database
    int former = 0;        // its number until now, from 1; 0 for a new one
    bool operator==(const PZV_DESCRIBEDCOLUMN&) const = default;
};
struct PZV_RESULTSET {
    std::vector<PZV_DESCRIBEDCOLUMN> columns;
    std::string call{};  // of the procedure that gives them; empty: they come from elsewhere
    PZV_ARGLIST arguments{};
};
// For an object that is there. Without a call it needs no transaction. False when the person cancelled.
bool pzvModifyResultSetDialog(HWND owner, KX_TRANSACTION* transaction, PZV_RESULTSET& resultSet);

// ---- Only hosts call this ----
// What a procedure gives, by the names that the database has for its types.
struct PZV_RESULTSETDESC {
    struct Column {
        std::string name{};
        std::string typeName{};
        KX_DBTYPE type{};  // stands for the usual one of its names, where none is given
        std::uint32_t length = 0;
        std::uint32_t decimals = 0;
        bool operator==(const Column&) const = default;
    };
    std::vector<Column> columns{};
    std::string call{};
    PZV_ARGLIST arguments{};
};
// The caption is that of messages. False, and the description as it was, when the person cancelled.
bool pzvModifyResultSet(HWND owner, KX_TRANSACTION& transaction, const std::string& caption,
                        PZV_RESULTSETDESC& description);
