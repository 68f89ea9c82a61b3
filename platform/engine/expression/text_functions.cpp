#include "engine/expression/text_functions.h"

#include <algorithm>

#include "engine/property/letter_case.h"

namespace zve {
namespace {

std::size_t nextCharacter(std::string_view text, std::size_t at) {
    if (at < text.size()) ++at;
    while (at < text.size() && continuesCharacter(text[at])) ++at;
    return at;
}

std::size_t byteOffset(std::string_view text, long characters) {
    std::size_t at = 0;
    while (characters-- > 0 && at < text.size()) at = nextCharacter(text, at);
    return at;
}

}  // namespace

long length(std::string_view text) {
    return std::count_if(text.begin(), text.end(), [](char c) { return !continuesCharacter(c); });
}

std::string middle(std::string_view text, long start, long count) {
    if (start < 1 || count < 1) return {};
    text.remove_prefix(byteOffset(text, start - 1));
    return std::string(text.substr(0, byteOffset(text, count)));
}

long position(std::string_view text, std::string_view wanted, long start) {
    if (wanted.empty() || start < 1) return 0;
    const auto found = text.find(wanted, byteOffset(text, start - 1));
    return found == std::string_view::npos ? 0 : length(text.substr(0, found)) + 1;
}

std::string_view trimmed(std::string_view text, bool left, bool right) {
    if (left) text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    if (right) text.remove_suffix(text.size() - (text.find_last_not_of(' ') + 1));
    return text;
}

bool isLike(std::string_view text, std::string_view pattern) {
    std::size_t at = 0;
    std::size_t in = 0;
    std::size_t retryAt = 0;
    std::size_t retryIn = std::string_view::npos;  // behind the last "%" passed
    while (at < text.size()) {
        if (in < pattern.size() && pattern[in] == '%') {
            retryIn = ++in;
            retryAt = at;
        } else if (in < pattern.size() && pattern[in] == '_') {
            at = nextCharacter(text, at);
            ++in;
        } else if (in < pattern.size() && pattern[in] == text[at]) {
            ++at;
            ++in;
        } else if (retryIn != std::string_view::npos) {
            at = retryAt = nextCharacter(text, retryAt);
            in = retryIn;
        } else {
            return false;
        }
    }
    return pattern.find_first_not_of('%', in) == std::string_view::npos;
}

}  // namespace zve
