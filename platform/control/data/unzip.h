// Files out of one in which they are packed, as office documents are.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "control/data/may_go_on.h"

namespace control {

// Nothing: there is none of that name, it is damaged, it is larger than any honest one, or `goesOn` ended the
// work.
std::optional<std::string> UnzippedFile(std::string_view zip, std::string_view name, const MayGoOn& goesOn);

}  // namespace control
