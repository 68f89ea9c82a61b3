// What stands for itself in a display format: texts between quotes, and the character after a backslash.
#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <string_view>

namespace zve {

constexpr std::size_t kLongestPicture = 4096;  // a longer one can't be used

class PictureReader {
  public:
    explicit PictureReader(std::string_view text) : text_(text) {}

    bool atEnd() const { return text_.empty(); }
    char peek() const { return text_.empty() ? '\0' : text_.front(); }
    char take() {
        const char c = text_.front();
        text_.remove_prefix(1);
        return c;
    }
    std::string_view rest() const { return text_; }
    void skip(std::size_t length) { text_.remove_prefix(std::min(length, text_.size())); }

    // A quoted text or the character after a backslash.
    std::optional<std::string> readLiteral() {
        const char mark = peek();
        if (mark == '\\' && text_.size() > 1) {
            take();
            return std::string(1, take());
        }
        if (mark != '\'' && mark != '"') return std::nullopt;
        take();
        const std::string literal(text_.substr(0, text_.find(mark)));
        skip(literal.size() + 1);
        return literal;
    }

  private:
    std::string_view text_;
};

}  // namespace zve
