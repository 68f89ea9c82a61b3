// Documents of other programs are in the encoding that their declaration names. Here they are in UTF-8.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace kxxml {

bool isKnownEncoding(const std::string& encoding);
// Characters that the encoding lacks become references. The encoding is a known one.
std::string encoded(std::string_view document, const std::string& encoding);
std::string fromDeclared(std::string_view file);

}  // namespace kxxml
