// Stored procedures of the database: which one, and how it is called.
#pragma once

#include <optional>
#include <vector>

#include "database/database.h"
#include "engine/expression/request.h"
#include "host/frame.h"

// The numbers of its controls.
namespace procedures {
enum Id { kProcedures = 110, kSource = 112, kSystem, kHelp, kMore, kSourceLabel, kManual };
}  // namespace procedures

struct PZV_PROCEDURE {
    std::string name;  // "owner.name;group"
    std::vector<KX_DBPROCEDUREARG> arguments;
    std::string call;           // "1 execute owner.name;1 @id = :id"
    PZV_ARGLIST callArguments;  // that it names
};

// As people choose from them: their own first, then the others by their owners. The transaction has the
// error.
std::vector<KX_DBPROCEDURE> pzvSortedProcedures(KX_TRANSACTION& transaction);
std::string pzvListedName(const KX_TRANSACTION& transaction, const KX_DBPROCEDURE& procedure);
// How one is called, with an argument for each value that it takes. The transaction has the error.
PZV_PROCEDURE pzvCallOf(KX_TRANSACTION& transaction, const KX_DBPROCEDURE& procedure);

// Nothing when the person cancelled, or was told why there is none. With `describes` the person says whether
// to describe the procedure's columns; that begins as it was the time before.
std::optional<PZV_PROCEDURE> pzvSelectStoredProcedure(HWND owner, KX_TRANSACTION& transaction,
                                                      bool* describes = nullptr);

// ---- Only hosts call this ----
// The same with the program's transaction, without which there is none to choose. The caption is that of
// messages.
std::optional<PZV_PROCEDURE> pzvPickProc(HWND owner, const KX_APPRECORD* app, const std::string& caption,
                                         bool* describes = nullptr);
