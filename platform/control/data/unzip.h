// Files out of one in which they are packed, as office documents are.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace control {

// Nothing: there is none of that name, it is damaged, or it is larger than any honest one.
std::optional<std::string> UnzippedFile(std::string_view zip, std::string_view name);

}  // namespace control
