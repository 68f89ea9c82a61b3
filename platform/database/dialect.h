// How a database reads the statements that it gets. Who takes a statement apart says whose it is: what is a
// quoted text to one of them is a name, a comment or a statement of its own to another.
#pragma once

#include "database/database.h"

struct KX_DBDIALECT {
    enum Kind { STANDARD, SQLITE, POSTGRES, MYSQL };
    Kind kind = STANDARD;
    bool hasEscapes = false;    // a backslash within a text takes the next letter with it
    bool hasTwoQuotes = false;  // "this" is a text, too, and no name
    bool operator==(const KX_DBDIALECT&) const = default;
};

// That of the session; the standard's without a connection.
KX_DBDIALECT kxvmDbDialect(const KX_TRANSACTION& transaction);
