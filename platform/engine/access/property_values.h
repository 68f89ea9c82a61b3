// How programs may write the value of a property, such as yes or 1, "fixed!" or RGB(255, 0, 0), and how they
// are told it.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/property/table.h"

namespace zve {

// A value as the object keeps it. Callers may write yes or 1, a code or its word, a colour or its parts.
// Nothing: the property has no such value.
std::optional<std::string> storedValue(const PropertyRow& row, std::string_view given);

// The keyword that stands for a kept number, such as "fixed!"; empty when there is none.
std::string_view keywordOfValue(Choices choices, std::string_view stored);

// A kept value as Describe tells it.
std::string toldValue(const PropertyRow& row, std::string_view stored);

}  // namespace zve
