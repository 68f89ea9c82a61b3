// How texts stand between double quotes in the object language: with a tilde before every double quote and
// tilde.
#pragma once

#include <string>
#include <string_view>

namespace zve {

std::string escapeQuoted(std::string_view text);
void appendEscaped(std::string& out, std::string_view text);

// Also reads the tilde forms of tab, line ends and single quotes. A tilde before anything else is an ordinary
// one.
std::string unescapeQuoted(std::string_view text);

// For one line of an answer: line ends, tabs and single quotes become tilde forms as well.
std::string escapeLine(std::string_view text);

// Where "~t" parts a value from its expression; npos when it doesn't.
std::size_t findSeparator(std::string_view escaped);

}  // namespace zve
