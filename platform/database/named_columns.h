// The columns that an expression of SQL names, wherever they stand in it.
#pragma once

#include "database/select.h"

struct KX_NAMEDCOLUMN {
    std::string_view text;  // "total" or "invoice.total", a piece of the expression
    KX_COLUMNNAME name;     // "*" for "invoice.*"
    // What reads within the expression take their rows from, around this name: a column of theirs goes first.
    // Without a name it is something whose columns nobody here knows.
    std::vector<KX_SELECT::Table> around{};
};
std::vector<KX_NAMEDCOLUMN> kxdbColumnsNamedIn(std::string_view expression, KX_DBDIALECT dialect = {});
