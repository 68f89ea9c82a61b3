// Expressions as JavaScript, for pages that check and add up what people type.
#pragma once

#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "engine/engine.h"
#include "engine/format/value.h"

namespace control {

std::string ScriptText(std::string_view text);  // in quotes, safe within a page
std::string ScriptValue(const zve::Value& value);

// Over `v`, the row's values by the numbers of their columns, and `typed`. Nothing where only the object
// itself can answer: it asks for totals, dates, arguments or a column that isn't among the known ones.
std::optional<std::string> ScriptOf(std::string_view expression, const ZVE_OBJECT& object,
                                    const std::set<int>& knownColumns);

}  // namespace control
