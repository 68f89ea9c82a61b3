#include "engine/format/plain_signs.h"

#include <algorithm>
#include <utility>

namespace zve {

std::string withPlainSigns(std::string_view text) {
    constexpr std::pair<std::string_view, std::string_view> kSigns[] = {
        {"\u00a0", " "}, {"\u202f", " "}, {"\u2009", " "}, {"\u2019", "'"},
        {"\u2212", "-"}, {"\u200e", ""},  {"\u200f", ""},  {"\u061c", ""}};
    const auto isPlain = [](char c) { return !(c & 0x80); };
    if (std::ranges::all_of(text, isPlain)) return std::string(text);  // as nearly all texts of large files
    std::string plain;
    while (!text.empty()) {
        const auto sign =
            std::ranges::find_if(kSigns, [&](const auto& each) { return text.starts_with(each.first); });
        const bool isKnown = sign != std::end(kSigns);
        plain += isKnown ? sign->second : text.substr(0, 1);
        text.remove_prefix(isKnown ? sign->first.size() : 1);
    }
    return plain;
}

}  // namespace zve
