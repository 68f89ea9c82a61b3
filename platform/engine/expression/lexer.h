// How numbers, texts, dates and names are written in an expression: splits it into these. What may stand
// beside what: parser.h.
#pragma once

#include <string>
#include <string_view>

#include "engine/format/value.h"

namespace zve {

// Why a text is no expression, in one sentence for the user.
struct ExpressionError {
    std::string message;
};

std::string quotedForMessage(std::string_view text);  // long texts are cut
bool continuesName(char c);                           // whether a word goes on with it

struct Token {
    enum class Kind { End, Name, Column, Constant, Symbol };
    Kind kind = Kind::End;
    std::string text;  // a name in lower case, a symbol
    Value value;       // a constant; the number of a column
    std::size_t begin = 0;
    std::size_t end = 0;

    bool is(std::string_view word) const {
        return (kind == Kind::Symbol || kind == Kind::Name) && text == word;
    }
};

class Lexer {
  public:
    explicit Lexer(std::string_view text) : text_(text) { next(); }

    const Token& current() const { return token_; }
    void next();  // throws ExpressionError
    std::string_view text() const { return text_; }
    char following() const;  // the first character after the current word and blanks
    // Where a comma stands that has no place there: tells who writes 0,5 for a half how it is written here.
    void refuseDecimalComma() const;

  private:
    std::size_t skipBlanks(std::size_t at) const;
    void readText();
    void readNumber();
    void refuseDateWithPoints() const;  // after what might be a number
    bool readMoment();
    void readColumn();
    void readSymbol();

    std::string_view text_;
    std::size_t at_ = 0;
    Token token_;
};

}  // namespace zve
