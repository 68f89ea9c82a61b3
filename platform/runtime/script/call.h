// How scripts of the host call functions of a library.
#pragma once

#include <string>
#include <variant>
#include <vector>

// Nothing stands for null.
using KX_CALLVALUE = std::variant<std::monostate, int, std::string, std::vector<std::string>>;

struct KX_CALL {
    std::vector<KX_CALLVALUE> arguments;  // those given by reference are changed in place
    KX_CALLVALUE result;
};
