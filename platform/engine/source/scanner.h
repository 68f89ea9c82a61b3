// Takes words, quoted texts and lists off an object's source text, one after the other.
#pragma once

#include <optional>
#include <string_view>

#include "ascii/ascii.h"

namespace zve {

using ascii::isBlank;
using ascii::trimmed;

// Positions are offsets into the whole text.
class Scanner {
  public:
    explicit Scanner(std::string_view text) : text_(text) {}

    bool atEnd() const { return at_ >= text_.size(); }
    std::size_t position() const { return at_; }
    void moveTo(std::size_t position) { at_ = position; }
    char peek() const { return atEnd() ? '\0' : text_[at_]; }
    void skipBlanks();
    bool take(char wanted);

    // A run without blanks, quotes, parentheses and separators; may be empty.
    std::string_view word();
    // After the opening quote: the escaped text up to its closing one, which is taken too.
    std::optional<std::string_view> quoted(char quote);
    // From an opening parenthesis to the one that closes it. Quoted texts inside may hold any character.
    std::optional<std::string_view> parenthesised();
    // A word with the list that follows it directly, such as char(40).
    std::optional<std::string_view> bareValue();

  private:
    std::string_view text_;
    std::size_t at_ = 0;
};

// Whether a value can stand in the source without quotes.
bool readsAsBareValue(std::string_view value);

}  // namespace zve
