// Stored procedures of the database: which one, and how it is called.
#pragma once

#include <optional>

#include "database/database.h"
#include "engine/expression/request.h"
#include "win32/types.h"

struct PZV_PROCEDURE {
    std::string name;  // "owner.name;group"
    std::vector<KX_DBPROCEDUREARG> arguments;
    std::string call;           // "1 execute owner.name;1 @id = :id"
    PZV_ARGLIST callArguments;  // that it names
};

// Nothing when the person cancelled, or was told why there is none. With `describes` the person says whether
// to describe the procedure's columns; that begins as it was the time before.
std::optional<PZV_PROCEDURE> pzvSelectStoredProcedure(HWND owner, KX_TRANSACTION& transaction,
                                                      bool* describes = nullptr);
