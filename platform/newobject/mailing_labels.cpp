// A line for each column, in the middle of the label.
#include <algorithm>

#include "newobject/styles.h"

namespace newobject {
namespace {

using zve::Section;

// The number of a customer is no part of the address.
std::vector<std::size_t> LabelLines(const Draft& draft) {
    std::vector<std::size_t> lines = draft.shownColumns();
    const auto isNumberedKey = [&](std::size_t number) {
        const Column& column = draft.columns()[number];
        return column.isKey && IsNumber(column);
    };
    if (!std::ranges::all_of(lines, isNumberedKey)) std::erase_if(lines, isNumberedKey);
    return lines;
}

}  // namespace

void LayLabel(Draft& draft) {
    constexpr int kPadding = 15;  // 4 mm
    constexpr int kGap = 2;
    constexpr int kUsualWidth = 240;
    constexpr int kUsualHeight = 144;
    zve::Element& header = draft.header();
    if (header.number("label.width") <= 0 || header.number("label.height") <= 0) {
        header.set("label.width", draft.across(kUsualWidth));
        header.set("label.height", draft.down(kUsualHeight));
        header.set("label.columns", "3");
        header.set("label.rows", "7");
    }
    const int width = draft.pixelsAcross(header.value("label.width"));
    const int height = draft.pixelsDown(header.value("label.height"));
    const int step = draft.line() + kGap;
    std::vector<std::size_t> lines = LabelLines(draft);
    const int room = std::max((height - kGap) / step, 1);
    lines.resize(std::min(lines.size(), static_cast<std::size_t>(room)));
    int y = std::max((height - static_cast<int>(lines.size()) * step + kGap) / 2, 0);
    // Long names take another line where there is one, and what is missing leaves none.
    const bool flows = y >= step;
    for (const std::size_t number : lines) {
        zve::Element& field = draft.column(
            "detail", number, {kPadding, y, std::max(width - 2 * kPadding, 1), draft.line()}, Align::Left);
        if (number == lines.front()) field.set("font.weight", kBold);
        if (flows) field.set("height.autosize", "yes");
        if (flows && number != lines.front()) field.set("slideup", "allabove");
        y += step;
    }
    draft.band(Section::DETAIL, height);
    SetProcessing(draft, Processing::Label);
}

}  // namespace newobject
