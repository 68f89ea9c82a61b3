#include "engine/source/scanner.h"

#include <array>

namespace zve {
namespace {

constexpr std::array<bool, 256> kWordEnds = [] {
    std::array<bool, 256> ends{};
    for (const unsigned char c : {'\0', ' ', '\t', '\r', '\n', '"', '(', ')', ',', ';', '='}) ends[c] = true;
    return ends;
}();

}  // namespace

void Scanner::skipBlanks() {
    while (!atEnd() && isBlank(text_[at_])) ++at_;
}

bool Scanner::take(char wanted) {
    if (atEnd() || text_[at_] != wanted) return false;
    ++at_;
    return true;
}

std::string_view Scanner::word() {
    const std::size_t begin = at_;
    while (at_ < text_.size() && !kWordEnds[static_cast<unsigned char>(text_[at_])]) ++at_;
    return text_.substr(begin, at_ - begin);
}

std::optional<std::string_view> Scanner::quoted(char quote) {
    const std::size_t begin = at_;
    for (; at_ < text_.size(); ++at_) {
        if (text_[at_] == quote) return text_.substr(begin, at_++ - begin);
        if (text_[at_] == '~') ++at_;
    }
    at_ = text_.size();
    return std::nullopt;
}

std::optional<std::string_view> Scanner::parenthesised() {
    const std::size_t begin = at_;
    std::size_t depth = 0;
    while (!atEnd()) {
        const char c = text_[at_++];
        if (c == '"') {
            if (!quoted('"')) return std::nullopt;
        } else if (c == '(') {
            ++depth;
        } else if (c == ')' && --depth == 0) {
            return text_.substr(begin, at_ - begin);
        }
    }
    return std::nullopt;
}

std::optional<std::string_view> Scanner::bareValue() {
    const std::size_t begin = at_;
    word();
    if (peek() == '(' && !parenthesised()) return std::nullopt;
    return text_.substr(begin, at_ - begin);
}

bool readsAsBareValue(std::string_view value) {
    Scanner scanner(value);
    return !value.empty() && value.front() != '(' && scanner.bareValue() && scanner.atEnd();
}

}  // namespace zve
