// How scripts of the host call functions of a library.
#pragma once

#include <cstdint>
#include <string>
#include <variant>
#include <vector>

struct KX_NULLTEXT {
    bool operator==(const KX_NULLTEXT&) const = default;
};
// First there is no value at all. A number can be a window's handle.
using KX_CALLVALUE =
    std::variant<std::monostate, KX_NULLTEXT, bool, std::intptr_t, std::string, std::vector<std::string>>;

struct KX_CALL {
    std::vector<KX_CALLVALUE> arguments;  // those given by reference are changed in place
    KX_CALLVALUE result;
};
