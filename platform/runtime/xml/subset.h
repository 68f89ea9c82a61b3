// The declarations that a document type holds itself.
#pragma once

#include <map>
#include <string>
#include <string_view>

namespace kxxml {

struct Subset {
    std::size_t end = std::string_view::npos;  // of the bracket that closes it; npos: there is none
    std::map<std::string, std::string, std::less<>> entities;  // those that are texts
};

// Reads up to the closing bracket.
Subset scanSubset(std::string_view text);

}  // namespace kxxml
