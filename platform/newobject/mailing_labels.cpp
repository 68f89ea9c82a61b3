// Lines of columns, from the top.
#include <algorithm>
#include <numeric>
#include <ranges>

#include "newobject/styles.h"

namespace newobject {
namespace {

using zve::Section;

constexpr int kPadding = 15;  // 4 mm
constexpr int kGap = 2;
constexpr int kBlank = 5;  // between columns that share a line

using Line = std::vector<std::size_t>;

// The number of a customer is no part of the address.
std::vector<std::size_t> ColumnsOfAddress(const Draft& draft) {
    std::vector<std::size_t> columns = draft.shownColumns();
    const auto isNumberedKey = [&](std::size_t number) {
        const Column& column = draft.columns()[number];
        return column.isKey && IsNumber(column);
    };
    if (!std::ranges::all_of(columns, isNumberedKey)) std::erase_if(columns, isNumberedKey);
    return columns;
}

int WidthOf(const Draft& draft, const Line& line) {
    int width = -kBlank;
    for (const std::size_t number : line) width += draft.usualWidth(draft.columns()[number]) + kBlank;
    return width;
}

// A line for each column. Where a label has fewer, the shortest neighbours share one. Codes go behind what
// they belong to: the state and the ZIP code behind the city.
std::vector<Line> LinesOf(const Draft& draft, std::size_t most, int width) {
    std::vector<Line> lines;
    for (const std::size_t number : ColumnsOfAddress(draft)) lines.push_back({number});
    const auto widthWithNext = [&](std::size_t at) {
        return WidthOf(draft, lines[at]) + kBlank + WidthOf(draft, lines[at + 1]);
    };
    const auto joinWithNext = [&](std::size_t at) {
        lines[at].insert(lines[at].end(), lines[at + 1].begin(), lines[at + 1].end());
        lines.erase(lines.begin() + static_cast<std::ptrdiff_t>(at) + 1);
    };
    while (lines.size() > most) {
        const auto pairs = std::views::iota(std::size_t{0}, lines.size() - 1);
        std::size_t at = *std::ranges::min_element(pairs, {}, widthWithNext);
        joinWithNext(at);
        const auto isShorterThanAbove = [&] {
            return at > 0 && WidthOf(draft, lines[at]) < WidthOf(draft, lines[at - 1]);
        };
        while (isShorterThanAbove() && widthWithNext(at - 1) <= width) joinWithNext(--at);
    }
    return lines;
}

// Short columns keep their width, and the widest text gets what is left. Among numbers the last one does: it
// would only part them.
std::vector<int> ShareLine(const Draft& draft, const Line& line, int width) {
    std::vector<int> widths;
    for (const std::size_t number : line) widths.push_back(draft.wholeWidth(draft.columns()[number]));
    const int room = width - static_cast<int>(line.size() - 1) * kBlank;
    const auto left = [&] { return room - std::accumulate(widths.begin(), widths.end(), 0); };
    while (left() < 0 && std::ranges::max(widths) > 1) --*std::ranges::max_element(widths);
    const auto widest = std::ranges::max_element(widths);
    const bool isText = IsText(draft.columns()[line[static_cast<std::size_t>(widest - widths.begin())]]);
    (isText ? *widest : widths.back()) += std::max(left(), 0);
    return widths;
}

// Texts go on in another line; a number or a date stands out of a field that is too narrow for it.
bool IsWhole(const Draft& draft, std::size_t number, int width) {
    const Column& column = draft.columns()[number];
    return IsText(column) || width >= draft.wholeWidth(column);
}

// In the middle of the label, with the lines that an address usually has.
int TopOf(const Draft& draft, const std::vector<Line>& lines, int height, int step) {
    constexpr int kMoreOfAddress = 4;
    const auto isLong = [&](std::size_t number) { return IsLong(draft.columns()[number]); };
    const auto grows = [&](const Line& line) { return std::ranges::any_of(line, isLong); };
    const auto fields = static_cast<int>(lines.size());
    const auto growing = static_cast<int>(std::ranges::count_if(lines, grows));
    const auto middleOf = [&](int count) { return (height - count * step + kGap) / 2; };
    return std::max(
        {middleOf(fields + growing * kMoreOfAddress), std::min(middleOf(fields), kPadding / 2), 0});
}

// In the place of a missing house number the postcode would be one.
bool IsMistakenFor(const Column& column, const Column& other) {
    return !IsText(column) && !IsText(other) && IsNumber(column) == IsNumber(other);
}

}  // namespace

void LayLabel(Draft& draft) {
    constexpr int kUsualWidth = 240;
    constexpr int kUsualHeight = 144;
    zve::Element& header = draft.header();
    if (header.number("label.width") <= 0 || header.number("label.height") <= 0) {
        header.set("label.width", draft.across(kUsualWidth));
        header.set("label.height", draft.down(kUsualHeight));
        header.set("label.columns", "3");
        header.set("label.rows", "7");
    }
    const int width = std::max(draft.pixelsAcross(header.value("label.width")) - 2 * kPadding, 1);
    const int height = draft.pixelsDown(header.value("label.height"));
    const int step = draft.line() + kGap;
    const int room = std::max((height - kGap) / step, 1);
    const std::vector<Line> lines = LinesOf(draft, static_cast<std::size_t>(room), width);
    int y = TopOf(draft, lines, height, step);
    // Long names take another line where there is one, and what is missing leaves none.
    for (const Line& line : lines) {
        const std::vector<int> widths = ShareLine(draft, line, width);
        int x = kPadding;
        for (std::size_t i = 0; i < line.size(); ++i) {
            zve::Element& field =
                draft.column("detail", line[i], {x, y, widths[i], draft.line()}, Align::Left);
            field.set("height.autosize", "yes");
            if (line[i] == lines.front().front()) field.set("font.weight", kBold);
            if (&line != &lines.front()) field.set("slideup", "allabove");
            if (i && IsWhole(draft, line[i - 1], widths[i - 1]) &&
                !IsMistakenFor(draft.columns()[line[i]], draft.columns()[line[i - 1]]))
                field.set("slideleft", "yes");
            x += widths[i] + kBlank;
        }
        y += step;
    }
    draft.band(Section::DETAIL, height);
    SetProcessing(draft, Processing::Label);
}

}  // namespace newobject
