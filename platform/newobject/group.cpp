// Rows in groups: what they share stands above them, and their sums below.
#include <algorithm>

#include "engine/iterator/lists.h"
#include "newobject/column_widths.h"

namespace newobject {
namespace {

using zve::Section;

struct Grouping {
    std::vector<std::size_t> columns;
    bool newPage = false;
    bool resetsPageCount = false;
};

// Column numbers count from 1 and stand alone, as do the two flags.
Grouping ReadGrouping(const Draft& draft, const zve::Element& asked) {
    Grouping grouping;
    for (const zve::Attribute& attribute : asked.attributes) {
        const long number = zve::numberIn(attribute.name());
        if (number > 0 && number <= std::ssize(draft.columns()))
            grouping.columns.push_back(static_cast<std::size_t>(number - 1));
    }
    grouping.newPage = asked.flag("newpage");
    grouping.resetsPageCount = asked.flag("resetpagecount");
    return grouping;
}

int TitleHeight(Draft& draft, int width) {
    constexpr int kAbove = 8;
    const std::string title = draft.title();
    if (title.empty()) return 0;
    zve::Element& text = draft.text("header", "title_t", title, {}, Align::Left);
    text.set("font.height", "-16");
    text.set("font.weight", kBold);
    const TextMeasure measure(text);
    const int height = measure.line() * static_cast<int>(1 + std::ranges::count(title, '\n'));
    draft.place(text, {kMargin, kAbove, std::max(measure.width(title) + kAbove, width - kMargin), height});
    return kAbove + height + kAbove;
}

// Sums stand below the amounts that they add up, under a rule. Answers the height that they need.
int LaySums(Draft& draft, const std::string& band, const std::string& range,
            const std::vector<Stand>& stands) {
    constexpr int kRule = 3;
    constexpr int kTop = 6;
    constexpr int kWider = 14;  // a sum has more digits than its amounts
    bool isEmpty = true;
    for (const Stand& stand : stands) {
        const Column& column = draft.columns()[stand.column];
        if (!IsTotalled(column)) continue;
        const int left = std::max(stand.x - kWider, 0);
        zve::Element& sum =
            draft.compute(band, "sum_" + column.name, "sum(" + column.name + " for " + range + ")",
                          {left, kTop, stand.x + stand.width - left, draft.line()}, Align::Right);
        sum.set("format", SumFormatOf(column));
        sum.set("font.weight", kBold);
        draft.rule(band, "sum_line", stand.x, stand.x + stand.width, kRule);
        isEmpty = false;
    }
    return isEmpty ? 0 : kTop + draft.line() + kTop;
}

void LayPageFooter(Draft& draft, int right) {
    constexpr int kAbove = 8;
    const int line = draft.line();
    const int date = draft.texts().digits(12);
    constexpr int kOnScreen = 105;  // percent: letters are wider there than on paper
    const int page = draft.texts().width("Page 1000 of 1000") * kOnScreen / 100 + kSlack;
    draft.compute("footer", "printed_on", "today()", {kMargin, kAbove, date, line}, Align::Left)
        .set("format", "[shortdate]");
    const int left = std::max(right - page, kMargin + date + kAbove);
    draft.compute("footer", "page_no", "'Page ' + page() + ' of ' + pageCount()", {left, kAbove, page, line},
                  Align::Right);
    draft.band(Section::FOOTER, kAbove + line + kAbove);
}

std::string ListOf(const Draft& draft, const std::vector<std::size_t>& columns) {
    std::vector<std::string> names;
    for (const std::size_t number : columns) names.push_back(draft.columns()[number].name);
    return zve::textList(names);
}

constexpr int kLabelGap = 8;  // of a group's header

int Bold(int width) {
    return width * 11 / 10;
}

int LabelWidth(const Draft& draft, const Column& column) {
    return draft.texts().width(column.label) + kSlack;
}

// Of a value behind its label.
int UsualWidth(const Draft& draft, const Column& column) {
    return LabelWidth(draft, column) + kLabelGap + Bold(draft.usualWidth(column));
}

// What doesn't fit on the sheet any more goes on below.
std::vector<std::vector<std::size_t>> InRows(const Draft& draft, const std::vector<std::size_t>& columns,
                                             int page) {
    std::vector<std::vector<std::size_t>> rows(1);
    int x = kMargin;
    for (const std::size_t number : columns) {
        const int width = UsualWidth(draft, draft.columns()[number]);
        if (x + width > page && !rows.back().empty()) {
            rows.emplace_back();
            x = kMargin;
        }
        rows.back().push_back(number);
        x += width + kTabular.gap;
    }
    return rows;
}

// Each value behind its label. Texts have all the room of the page, as far as they can need it. What stands
// below others makes room for their long texts.
void LayGroupRow(Draft& draft, const std::vector<std::size_t>& columns, const std::string& band, int top,
                 int right, bool isBelow) {
    int spare = std::max(right, kPortrait) - kMargin;
    for (const std::size_t number : columns)
        spare -= UsualWidth(draft, draft.columns()[number]) + kTabular.gap;
    int x = kMargin;
    for (const std::size_t number : columns) {
        const Column& column = draft.columns()[number];
        const int labelWidth = LabelWidth(draft, column);
        zve::Element& label = draft.text(band, column.name + "_t", column.label,
                                         {x, top, labelWidth, draft.line()}, Align::Left);
        x += labelWidth + kLabelGap;
        int width = Bold(draft.usualWidth(column));
        if (IsText(column)) {
            const int more = std::clamp(Bold(draft.widthOfAll(column)) - width, 0, std::max(spare, 0));
            width += more;
            spare -= more;
        }
        zve::Element& field = draft.column(band, number, {x, top, width, draft.line()}, Align::Left);
        field.set("font.weight", kBold);
        if (IsText(column)) field.set("height.autosize", "yes");
        if (isBelow)
            for (zve::Element* const control : {&label, &field}) control->set("slideup", "allabove");
        x += width + kTabular.gap;
    }
}

// What the rows of a group share stands above them. Answers the height that it needs.
int LayGroupHeader(Draft& draft, const std::vector<std::size_t>& columns, const std::string& band,
                   int right) {
    constexpr int kAbove = 8;
    const bool isLandscape = draft.header().value("print.orientation") == "1";
    int bottom = kAbove;
    for (const auto& row : InRows(draft, columns, isLandscape ? kLandscape : kPortrait)) {
        LayGroupRow(draft, row, band, bottom, right, bottom > kAbove);
        bottom += draft.line() + kAir;
    }
    return bottom;
}

}  // namespace

void LayGroup(Draft& draft) {
    std::vector<Grouping> groupings;
    for (const zve::Element* asked : draft.allAsked(Section::GROUP)) {
        groupings.push_back(ReadGrouping(draft, *asked));
        if (groupings.back().columns.empty()) groupings.pop_back();
    }
    std::vector<std::size_t> rest = draft.shownColumns();
    for (const Grouping& grouping : groupings)
        for (const std::size_t number : grouping.columns) std::erase(rest, number);

    const std::vector<Stand> stands = PlaceColumns(draft, rest, kTabular);
    const int title = TitleHeight(draft, RightOf(stands));
    draft.band(Section::HEADER, LayRuledLabels(draft, stands, title));
    std::string sort;
    for (std::size_t i = 0; i < groupings.size(); ++i) {
        const std::string level = std::to_string(i + 1);
        const int header = LayGroupHeader(draft, groupings[i].columns, "header." + level, RightOf(stands));
        const int sums = LaySums(draft, "trailer." + level, "group " + level, stands);
        zve::Element& group = draft.group(header, sums);
        group.set("by", ListOf(draft, groupings[i].columns));
        if (groupings[i].newPage) group.set("newpage", "yes");
        if (groupings[i].resetsPageCount) group.set("resetpagecount", "yes");
        for (const std::size_t number : groupings[i].columns) sort += draft.columns()[number].name + " A ";
    }
    // Rows of a group follow each other only when they are sorted.
    if (!sort.empty()) draft.table().set("sort", sort);
    LayValues(draft, stands);
    draft.band(Section::SUMMARY, LaySums(draft, "summary", "all", stands));
    LayPageFooter(draft, RightOf(stands));
}

}  // namespace newobject
