// Fields of one row, with a label beside each.
#include <algorithm>
#include <array>

#include "newobject/column_widths.h"
#include "newobject/styles.h"

namespace newobject {
namespace {

using zve::Section;

constexpr int kFrame = 20;
constexpr int kLabelGap = 8;
constexpr int kRowGap = 8;
constexpr int kStackGap = 30;
constexpr int kTallLines = 4;

// Few widths make calm edges.
int FieldWidth(const Draft& draft, const Column& column) {
    constexpr std::array kWidths{60, 90, 130, 190, 270};
    constexpr int kPadding = 6;
    const int wanted = draft.wholeWidth(column) + kPadding;
    const auto fitting = std::ranges::find_if(kWidths, [&](int width) { return width >= wanted; });
    return fitting == kWidths.end() ? kWidths.back() : *fitting;
}

int FieldHeight(const Draft& draft, const Column& column) {
    constexpr int kPadding = 3;
    return (IsLong(column) ? kTallLines : 1) * draft.line() + kPadding;
}

using Stack = std::vector<std::size_t>;

// As many stacks as a screen has room for, filled evenly.
std::vector<Stack> StacksOfEqualLength(const std::vector<std::size_t>& columns) {
    constexpr std::size_t kUsualRows = 10;
    constexpr std::size_t kMostStacks = 3;
    const std::size_t count = std::min((columns.size() + kUsualRows - 1) / kUsualRows, kMostStacks);
    std::vector<Stack> stacks;
    for (std::size_t i = 0, first = 0; i < count; ++i) {
        const std::size_t end = first + (columns.size() - first + count - i - 1) / (count - i);
        stacks.emplace_back(columns.begin() + std::ptrdiff_t(first), columns.begin() + std::ptrdiff_t(end));
        first = end;
    }
    return stacks;
}

std::vector<Stack> StacksOfHeight(const Draft& draft, const std::vector<std::size_t>& columns, int most) {
    std::vector<Stack> stacks;
    int y = 0;
    for (const std::size_t number : columns) {
        const int height = FieldHeight(draft, draft.columns()[number]);
        if (stacks.empty() || y + height > most) {
            stacks.emplace_back();
            y = kFrame;
        }
        stacks.back().push_back(number);
        y += height + kRowGap;
    }
    return stacks;
}

struct Corner {
    int right = 0;
    int bottom = 0;
};

// What stands below a long text makes room for it, also beside it, so that rows stay straight. A label is as
// high as its field: so nothing moves up where that is empty.
Corner LayStack(Draft& draft, const Stack& stack, int x, zve::Element& detail) {
    int labels = 0;
    for (const std::size_t number : stack)
        labels = std::max(labels, draft.texts().width(draft.columns()[number].label));
    labels += kSlack;
    Corner end{x, kFrame};
    for (const std::size_t number : stack) {
        const Column& column = draft.columns()[number];
        const Box field{x + labels + kLabelGap, end.bottom, FieldWidth(draft, column),
                        FieldHeight(draft, column)};
        zve::Element& label = draft.text("detail", column.name + "_t", column.label,
                                         {x, field.y, labels, field.height}, Align::Right);
        zve::Element& value = draft.column("detail", number, field, Align::Left);
        GrowWithText(draft, column, field.width, value, detail);
        if (number != stack.front())
            for (zve::Element* const control : {&label, &value}) control->set("slideup", "allabove");
        end.right = std::max(end.right, field.x + field.width);
        end.bottom += field.height + kRowGap;
    }
    end.bottom -= kRowGap;
    return end;
}

}  // namespace

void LayForm(Draft& draft) {
    const zve::Element* style = draft.asked(Section::STYLE);
    const int most = style ? draft.pixelsDown(style->value("vertical_size")) : 0;
    const std::vector<std::size_t> columns = draft.shownColumns();
    zve::Element& detail = draft.band(Section::DETAIL, 0);
    int x = kFrame;
    int bottom = kFrame;
    for (const Stack& stack :
         most > 0 ? StacksOfHeight(draft, columns, most) : StacksOfEqualLength(columns)) {
        const Corner end = LayStack(draft, stack, x, detail);
        x = end.right + kStackGap;
        bottom = std::max(bottom, end.bottom);
    }
    if (x - kStackGap > kPortrait) draft.header().set("print.orientation", "1");
    draft.band(Section::HEADER, 0);
    draft.band(Section::SUMMARY, 0);
    draft.band(Section::FOOTER, 0);
    detail.set("height", draft.down(bottom + kFrame));
}

}  // namespace newobject
