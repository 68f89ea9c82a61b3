// Pieces of a statement that a program puts together, as the connected database reads them.
#pragma once

#include "database/database.h"

#include <optional>

// A name as it stands in SQL: in quotes where the database would take it for something else.
std::string kxvmDbQuoteName(const KX_TRANSACTION& transaction, const std::string& name);
std::string kxvmDbQuoteName(const KX_TRANSACTION& transaction, const KX_DBTABLE& table);

// The parts of "owner.table"; the table's own name may have a dot, too.
KX_DBTABLE kxvmDbTableIn(const std::string& full);
// The own name of "column", "table.column" or "owner.table.column"; it may have a dot, too.
std::string kxvmDbColumnIn(const std::string& table, const std::string& full);

// The name that a word of a statement means, with or without quotes.
std::string kxvmDbNameIn(const KX_TRANSACTION& transaction, std::string_view word);

struct KX_DBPASSED {
    std::string name;   // of the procedure's argument; empty: the place says which one is meant
    std::string value;  // as it stands in SQL
};
// Calls a procedure, given as "owner.name;group". What it answers can be fetched. Empty, and the transaction
// tells why, when it has no argument of such a name, or is one of the server's own.
std::string kxvmDbProcedureCall(KX_TRANSACTION& transaction, const std::string& procedure,
                                const std::vector<KX_DBPASSED>& values);

// The type of columns that hold any day with its time.
std::string kxvmDbMomentType(const KX_TRANSACTION& transaction);
// How many characters the texts of one row may have together; those of the type TEXT don't count.
std::uint32_t kxvmDbTextRoom(const KX_TRANSACTION& transaction);

// What a person typed as a value of the type; nothing when a number is expected and it is none.
std::optional<std::string> kxvmDbQuoteValue(const KX_TRANSACTION& transaction, KX_DBTYPE type,
                                            const std::string& text);
