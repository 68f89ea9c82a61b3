// Files out of one in which they are packed, as office documents are.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "control/data/may_go_on.h"

namespace control {

// Packed zeros take next to nothing: a small file could fill the memory.
struct UnzipRoom {
    std::size_t left = std::size_t{1} << 29;  // for all files together
    bool isExceeded = false;
};

// Nothing: there is none of that name, it is damaged, there is no room for it, or `goesOn` ended the work.
std::optional<std::string> UnzippedFile(std::string_view zip, std::string_view name, UnzipRoom& room,
                                        const MayGoOn& goesOn);

}  // namespace control
