#include "engine/engine.h"
#include "engine/source/scanner.h"

namespace {

// Within a graph everything is for the graph.
std::string withoutRange(std::string text) {
    constexpr std::string_view kRange = " for graph";
    for (auto at = text.find(kRange); at != text.npos; at = text.find(kRange, at))
        text.erase(at, kRange.size());
    return text;
}

}  // namespace

ZVE_GRAPHVALUE zveGraphValueOf(const zve::Expression::ListItem& item) {
    constexpr std::string_view kBegin = "/*", kEnd = "*/";
    std::string_view text = item.text;
    const bool isOverlay = item.expression.isCallOf("overlay");
    if (text.ends_with(kEnd)) {
        const std::size_t begin = text.rfind(kBegin) + kBegin.size();
        const std::string_view name = zve::trimmed(text.substr(begin, text.size() - kEnd.size() - begin));
        if (!name.empty()) return {std::string(name), isOverlay};
    }
    if (isOverlay) {
        const std::size_t begin = text.find('(') + 1;
        text = zve::trimmed(text.substr(begin, text.rfind(')') - begin));
    }
    return {withoutRange(std::string(text)), isOverlay};
}
