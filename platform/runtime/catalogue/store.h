// What both catalogues need of their database.
#pragma once

#include "database/cursor.h"
#include "runtime/catalogue/catalogue.h"

struct KX_CATALOGUES {
    std::optional<std::vector<KX_DISPLAYFORMAT>> formats;
    std::optional<KX_EDITSTYLECATALOG> editStyles;
};

// What is kept of them. The transaction tells nothing of earlier errors any more.
KX_CATALOGUES& kxcatOf(KX_TRANSACTION& transaction);

using KX_TEXTROWS = std::vector<std::vector<std::string>>;

struct KX_CATALOGUETABLE {
    std::string name;
    std::string columns;  // as CREATE TABLE wants them
    std::string order;
    KX_TEXTROWS first;
};

// Runs a statement beside the transaction's own. Nothing on a failure, which the transaction tells.
std::optional<KX_TEXTROWS> kxcatRun(KX_TRANSACTION& transaction, const std::string& sql,
                                    const std::vector<std::string>& values = {},
                                    KX_DBMAY may = KX_DBMAY::CHANGE);
bool kxcatInsert(KX_TRANSACTION& transaction, const std::string& table, const KX_TEXTROWS& rows);

// The transaction tells the reason from then on. Answers false.
bool kxcatFail(KX_TRANSACTION& transaction, const char* reason);

// A missing or empty table has its first rows. They also serve where this user may not read it, which the
// transaction tells. Nothing where the database can't be asked.
std::optional<KX_TEXTROWS> kxcatRead(KX_TRANSACTION& transaction, const KX_CATALOGUETABLE& table);
// Before a row is saved: from then on there is a table, with its first rows, for all users.
bool kxcatMake(KX_TRANSACTION& transaction, const KX_CATALOGUETABLE& table);
