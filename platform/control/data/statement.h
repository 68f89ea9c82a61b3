// A SELECT with named arguments becomes one with bound values.
#pragma once

#include "database/database.h"
#include "engine/engine.h"
#include "engine/expression/request.h"

namespace control {

struct Statement {
    std::string sql;
    KX_DBROW values;
    std::string error;  // empty: it can run
};

KX_DBVALUE Bound(const zve::Value& value);

// `:name` outside of quotes and comments stands for the argument's value, or for all values of a list.
Statement BindArguments(std::string_view sql, const PZV_ARGLIST& arguments,
                        const std::vector<zve::Value>& values);

bool HasSource(const ZVE_OBJECTHEADER& header);
// What retrieves an object's rows: its SELECT, or the call of its procedure.
Statement Retrieving(KX_TRANSACTION& transaction, const ZVE_OBJECTHEADER& header,
                     const std::vector<zve::Value>& values);

}  // namespace control
