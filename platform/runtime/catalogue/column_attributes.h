// What a database's users agreed on for a column, wherever a form begins to show it. It stands in two tables,
// which whoever looks after the database fills:
//     kxcat_columns (table_name, column_name, format, edit_style, rule_name, initial, width, height)
//     kxcat_rules   (name, expression, message)     in which "@name" means what was entered
// Sizes are in the units that objects have by default; not every such table has them.
#pragma once

#include <string>

#include "database/database.h"

struct KX_COLUMNATTRIBUTES {
    std::string format;
    std::string editStyle;  // its name: see kxvmGetEditStyle
    std::string initial;
    std::string rule, message;
    int width = 0, height = 0;
};
// All empty where nothing is said, or there are no such tables.
KX_COLUMNATTRIBUTES kxvmColumnAttributes(KX_TRANSACTION& transaction, const std::string& table,
                                         const std::string& column);

// "@name" outside of quotes becomes the value.
std::string kxvmRuleFor(std::string_view rule, std::string_view value);
