// A SELECT with named arguments becomes one with bound values.
#pragma once

#include "database/cursor.h"
#include "database/dialect.h"
#include "engine/engine.h"
#include "engine/expression/request.h"

namespace control {

struct Statement {
    std::string sql;
    KX_DBROW values;
    std::string error;  // empty: it can run
    KX_DBMAY may = KX_DBMAY::READ;
    int result = 1;  // which of a procedure's is read
};

KX_DBVALUE Bound(const zve::Value& value);
zve::Value CellOf(const KX_DBVALUE& value);
// As it stands in a statement, to be compared or counted with: a "?" whose value comes to the others, or a
// decimal with all its digits. Of a text SQLite would make no number, and of a real one some digits are lost.
std::string WriteCompared(const zve::Value& value, KX_DBROW& values);

// `:name` outside of quotes and comments stands for the argument's value, or for all values of a list.
Statement BindArguments(std::string_view sql, KX_DBDIALECT dialect, const PZV_ARGLIST& arguments,
                        const std::vector<zve::Value>& values);

// The procedure's name in "1 execute owner.name;1 argument = :value".
std::string ProcedureIn(std::string_view text);
bool HasSource(const ZVE_OBJECTHEADER& header);
// What retrieves an object's rows: its SELECT, or the call of its procedure.
Statement Retrieving(KX_TRANSACTION& transaction, const ZVE_OBJECTHEADER& header,
                     const std::vector<zve::Value>& values);

}  // namespace control
