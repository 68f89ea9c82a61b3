#include "engine/source/sealed.h"

#include <charconv>

namespace zve {
namespace {

constexpr std::string_view kMark = "$KXReport$ ";
constexpr std::string_view kLineEnd = "\r\n";

std::string seal(std::string_view text) {
    char digits[16];
    const auto end = std::to_chars(digits, std::end(digits), digestOf(text), 16).ptr;
    return std::string(kMark).append(digits, end).append(kLineEnd);
}

}  // namespace

std::string sealed(std::string_view text) {
    return seal(text).append(text);
}

bool breakSeal(std::string_view& text) {
    if (!text.starts_with(kMark)) return true;
    const std::size_t end = text.find(kLineEnd);
    if (end == std::string_view::npos) return false;
    const std::string_view rest = text.substr(end + kLineEnd.size());
    if (text.substr(0, end + kLineEnd.size()) != seal(rest)) return false;
    text = rest;
    return true;
}

}  // namespace zve
