#include "library.h"

std::optional<KX_QUALIFIEDNAME> kxvmLibSplitName(std::string_view text) {
    constexpr std::size_t kShortestLibraryName = 2;
    const auto open = text.rfind('(');
    if (!text.ends_with(')') || open == text.npos || open < kShortestLibraryName) return {};
    const std::string_view entry = text.substr(open + 1, text.size() - open - 2);
    if (entry.empty()) return {};
    return KX_QUALIFIEDNAME{std::string(text.substr(0, open)), std::string(entry)};
}

std::string kxvmLibJoinName(std::string_view library, std::string_view entry) {
    return std::string(library).append("(").append(entry).append(")");
}
