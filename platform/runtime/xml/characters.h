// What XML allows in its texts and names.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "ascii/ascii.h"
#include "ascii/utf8.h"

namespace kxxml {

constexpr std::string_view kBlanks = " \t\r\n";
using ascii::isBlank;

using ascii::appendCharacter;
using ascii::takeCharacter;

bool isAllowed(char32_t character);
// Where the first character stands that XML doesn't allow; npos when there is none.
std::size_t findForbidden(std::string_view text);

// How many bytes of the text's beginning are a name.
std::size_t nameLength(std::string_view text);
inline bool isName(std::string_view text) {
    return !text.empty() && nameLength(text) == text.size();
}

// Appends a text with its special characters as references, and without what XML doesn't allow.
void appendEscaped(std::string& text, std::string_view value, bool isAttribute = false);

// Long texts are converted a little at a time: it is asked in between, and false ends the work unfinished.
using MayGoOn = std::function<bool()>;
inline const MayGoOn kAtOnce = [] { return true; };

// The bytes as UTF-8 without a mark in front; `decoded` also makes its line ends plain. UTF-16 and Windows'
// Latin letters are known by what they look like.
std::string asUtf8(std::string_view bytes);
// Without a copy, unless something else was there.
void makeUtf8(std::string& bytes, const MayGoOn& goesOn = kAtOnce);
std::string decoded(std::string_view bytes);
std::string withPlainLineEnds(std::string_view text);

}  // namespace kxxml
