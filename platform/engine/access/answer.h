// What Describe tells of one property, taken apart, and how it is written back by Modify.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/property/table.h"

namespace zve {

struct Answer {
    std::string value;
    std::string expression{};  // that the object computes the value by, instead
};
// Empty for an unset value; nothing when the path doesn't exist.
std::optional<Answer> readAnswer(PropertyId property, const std::string& answer);
std::string assignment(std::string_view path, const Answer& answer);

}  // namespace zve
