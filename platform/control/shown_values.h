// From what people see of a column back to its values.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/format/code_table.h"
#include "engine/format/value.h"
#include "engine/iterator/iterator.h"
#include "win32/types.h"

struct KX_TRANSACTION;

// What shows as that text by the column's code table or drop-down report; several may. Nothing: these don't
// tell, and the text may be a value itself. Empty: it shows nowhere, though it's the key behind another text.
std::optional<std::vector<zve::Value>> zveValuesShownAs(HWND control, int column, std::string_view text);

// What the report that the field drops down calls its values, as the database has them now.
std::vector<zve::Code> zveListEntries(const ZVE_CONTROL& field, const std::vector<std::string>& libraries,
                                      KX_TRANSACTION* transaction);
