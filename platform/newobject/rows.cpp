#include "newobject/rows.h"

#include <algorithm>
#include <limits>

namespace newobject {
namespace {

constexpr int kMostCharacters = std::numeric_limits<int>::max();
constexpr int kLeastCharacters = 12;
constexpr int kWidestText = 40;

constexpr int kLandscape = 960;  // the same as kPortrait across

// Broken at the blank that leaves the longer line shortest.
std::string InTwoLines(const std::string& label) {
    std::size_t best = std::string::npos;
    const auto longer = [&](std::size_t at) { return std::max(at, label.size() - at - 1); };
    for (std::size_t at = label.find(' '); at != std::string::npos; at = label.find(' ', at + 1))
        if (best == std::string::npos || longer(at) < longer(best)) best = at;
    return best == std::string::npos ? label : label.substr(0, best) + "\r\n" + label.substr(best + 1);
}

std::vector<Stand> PlaceWith(const Draft& draft, const std::vector<std::size_t>& columns,
                             const Spread& spread, int mostCharacters) {
    constexpr int kWorthBreaking = 14;
    std::vector<Stand> stands;
    int x = spread.margin;
    for (const std::size_t number : columns) {
        const Column& column = draft.columns()[number];
        const int values = draft.widthOf(column, mostCharacters);
        std::string label = column.label;
        if (draft.boldTexts().width(label) + kSlack > values + kWorthBreaking) label = InTwoLines(label);
        const int width = std::max(values, draft.boldTexts().width(label) + kSlack);
        stands.push_back({number, x, width, std::move(label)});
        x += width + spread.gap;
    }
    return stands;
}

}  // namespace

int RightOf(const std::vector<Stand>& stands) {
    return stands.empty() ? 0 : stands.back().x + stands.back().width;
}

std::vector<Stand> PlaceColumns(Draft& draft, const std::vector<std::size_t>& columns, const Spread& spread,
                                int blocks) {
    std::vector<Stand> stands = PlaceWith(draft, columns, spread, kMostCharacters);
    const auto whole = [&] {
        return blocks * (RightOf(stands) - spread.margin + kBlockGap) - kBlockGap + spread.margin;
    };
    const bool fits = spread.fitsPage || draft.isReport() || blocks > 1;
    if (!fits || whole() <= kPortrait) return stands;
    draft.header().set("print.orientation", "1");
    for (int most = kWidestText; whole() > kLandscape && most >= kLeastCharacters; --most)
        stands = PlaceWith(draft, columns, spread, most);
    return stands;
}

int LayLabels(Draft& draft, const std::vector<Stand>& stands, int top) {
    const int line = draft.line();
    const auto isBroken = [](const Stand& stand) { return stand.label.find('\n') != std::string::npos; };
    const int lines = std::ranges::any_of(stands, isBroken) ? 2 : 1;
    for (const Stand& stand : stands) {
        const Column& column = draft.columns()[stand.column];
        const int own = isBroken(stand) ? 2 : 1;
        draft
            .text("header", column.name + "_t", stand.label,
                  {stand.x, top + (lines - own) * line, stand.width, own * line}, AlignmentOf(column))
            .set("font.weight", kBold);
    }
    return top + lines * line;
}

}  // namespace newobject
