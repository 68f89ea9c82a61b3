// Names in the quotes of the database that a statement meets: objects move between databases.
#pragma once

#include <string>
#include <string_view>

#include "database/dialect.h"

struct KX_DBSPELLING {
    std::string sql;
    bool isSure = true;  // otherwise it stands as it was written if the database knows no such columns
};
KX_DBSPELLING kxdbInOwnQuotes(std::string_view sql, KX_DBDIALECT dialect);
