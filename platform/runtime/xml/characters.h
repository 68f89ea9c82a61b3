// What XML allows in its texts and names.
#pragma once

#include <string>
#include <string_view>

#include "ascii/ascii.h"
#include "ascii/utf8.h"

namespace kxxml {

constexpr std::string_view kBlanks = " \t\r\n";
using ascii::isBlank;

using ascii::appendCharacter;
using ascii::readCharacter;

bool isAllowed(char32_t character);
// Where the first character stands that XML doesn't allow; npos when there is none.
std::size_t findForbidden(std::string_view text);
std::string withoutForbidden(std::string_view text);

// How many bytes of the text's beginning are a name.
std::size_t nameLength(std::string_view text);
inline bool isName(std::string_view text) {
    return !text.empty() && nameLength(text) == text.size();
}

// Appends a text with its special characters as references, and without what XML doesn't allow.
void appendEscaped(std::string& text, std::string_view value, bool isAttribute = false);

}  // namespace kxxml
