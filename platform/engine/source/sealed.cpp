#include "engine/source/sealed.h"

#include <charconv>

namespace zve {
namespace {

constexpr std::string_view kMark = "$KXReport$ ";
constexpr std::string_view kLineEnd = "\r\n";

}  // namespace

std::string sealFor(std::uint64_t digest) {
    char digits[16];
    const auto end = std::to_chars(digits, std::end(digits), digest, 16).ptr;
    const auto length = static_cast<std::size_t>(end - digits);
    return std::string(kMark).append(sizeof digits - length, '0').append(digits, length).append(kLineEnd);
}

std::string sealed(std::string_view text) {
    return sealFor(digestOf(text)).append(text);
}

bool hasSeal(std::string_view text) {
    return text.starts_with(kMark);
}

bool breakSeal(std::string_view& text, const std::function<bool()>& goesOn) {
    constexpr std::size_t kPiece = 1 << 20;
    if (!hasSeal(text)) return true;
    const std::size_t end = text.find(kLineEnd);
    if (end == std::string_view::npos) return false;
    const std::string_view rest = text.substr(end + kLineEnd.size());
    // Older seals have no zeros in front.
    const std::string_view digits = text.substr(kMark.size(), end - kMark.size());
    std::uint64_t digest = digestOf({});
    for (std::size_t at = 0; at < rest.size(); at += kPiece) {
        digest = digestOf(rest.substr(at, kPiece), digest);
        if (!goesOn()) return false;
    }
    const std::string seal = sealFor(digest);
    const std::string_view wanted =
        std::string_view(seal).substr(kMark.size(), seal.size() - kMark.size() - kLineEnd.size());
    if (digits.empty() || !wanted.ends_with(digits) ||
        wanted.find_first_not_of('0') < wanted.size() - digits.size())
        return false;
    text = rest;
    return true;
}

}  // namespace zve
