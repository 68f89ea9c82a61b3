// The columns that a request for a new object lists as text.
#pragma once

#include "newobject/newobject.h"

// The engine's code of a type; an unknown one counts as a text.
std::uint8_t pzvColumnTypeCode(std::string_view typeName);

// ---- Only hosts call this ----
// "name,type,length,decimals" for each column, separated by a comma, a backslash and a "t".
std::vector<ZVE_NEWCOLUMN> pzvParseColumnList(std::string_view list);
