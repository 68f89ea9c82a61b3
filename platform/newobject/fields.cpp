// Styles that show the fields of one row.
#include <algorithm>
#include <array>

#include "ascii/rtf.h"
#include "newobject/styles.h"

namespace newobject {

using zve::Section;

// ---- Freeform: a label beside each field ----

namespace {

constexpr int kFrame = 20;
constexpr int kLabelGap = 8;
constexpr int kRowGap = 8;
constexpr int kStackGap = 30;
constexpr int kTallLines = 4;

// Few widths make calm edges.
int FieldWidth(const Draft& draft, const Column& column) {
    constexpr std::array kWidths{60, 90, 130, 190, 270};
    constexpr int kPadding = 6;
    constexpr int kMostCharacters = 40;
    const int wanted = draft.widthOf(column, kMostCharacters) + kPadding;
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

Corner LayStack(Draft& draft, const Stack& stack, int x) {
    int labels = 0;
    for (const std::size_t number : stack)
        labels = std::max(labels, draft.texts().width(draft.columns()[number].label));
    labels += kSlack;
    Corner end{x, kFrame};
    for (const std::size_t number : stack) {
        const Column& column = draft.columns()[number];
        const Box field{x + labels + kLabelGap, end.bottom, FieldWidth(draft, column),
                        FieldHeight(draft, column)};
        draft.text("detail", column.name + "_t", column.label, {x, field.y, labels, draft.line()},
                   Align::Right);
        draft.column("detail", number, field, Align::Left);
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
    int x = kFrame;
    int bottom = kFrame;
    for (const Stack& stack :
         most > 0 ? StacksOfHeight(draft, columns, most) : StacksOfEqualLength(columns)) {
        const Corner end = LayStack(draft, stack, x);
        x = end.right + kStackGap;
        bottom = std::max(bottom, end.bottom);
    }
    draft.band(Section::HEADER, 0);
    draft.band(Section::SUMMARY, 0);
    draft.band(Section::FOOTER, 0);
    draft.band(Section::DETAIL, bottom + kFrame);
}

// ---- Labels: a line for each column, in the middle of the label ----

namespace {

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

// ---- Rich text: a paragraph for each column ----

namespace {

std::string RichText(std::string_view text) {
    std::string rich;
    while (!text.empty()) ascii::moveCharacterToRtf(text, rich);
    return rich;
}

}  // namespace

void LayRichText(Draft& draft) {
    constexpr int kTwipsPerPixel = 15;
    constexpr int kLeastTab = 120;
    constexpr int kTabGap = 16;
    const zve::Element& look = draft.textLook();
    const long halfPoints = std::max(-look.number("font.height"), 6L) * 2;
    int tab = kLeastTab;
    for (const std::size_t number : draft.shownColumns())
        tab = std::max(tab, draft.texts().width(draft.columns()[number].label) + kTabGap);
    std::string text = "{\\rtf1\\ansi\\deff0{\\fonttbl{\\f0\\fswiss " + RichText(look.value("font.face")) +
                       ";}}\\f0\\fs" + std::to_string(halfPoints) + "\\tx" +
                       std::to_string(tab * kTwipsPerPixel) + ' ';
    for (const std::size_t number : draft.shownColumns()) {
        const Column& column = draft.columns()[number];
        text +=
            RichText(column.label) + "\\tab {\\field{\\*\\fldinst " + RichText(column.name) + "}}\\par\r\n";
        draft.inputField(number);
    }
    draft.textBand(Section::DETAIL, text + '}');
    draft.textBand(Section::HEADER, {});
    draft.textBand(Section::FOOTER, {});
    SetProcessing(draft, Processing::RichText);
}

}  // namespace newobject
