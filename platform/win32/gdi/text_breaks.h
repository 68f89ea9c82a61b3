// Where a text may be cut that has no blanks between its words, or letters of several characters.
#pragma once

#include <cstddef>
#include <string_view>

namespace win32 {

// With the signs that stand on it or belong to its syllable.
std::size_t LetterLength(std::string_view text, std::size_t at);

// Whether what stands before the next blank may be several words of such a language.
bool BeginsWithWordsWithoutBlanks(std::string_view text);
// The last place up to the end where one of them may end; 0 for none.
std::size_t LastWordEnd(std::string_view text, std::size_t end);

}  // namespace win32
