// Blanks, line ends and quotes that an object's source has around some of its attributes. Readers need none
// of them.
#pragma once

#include <array>

#include "engine/property/table.h"

namespace zve {

enum class Quotes : std::uint8_t { AsGiven, Always, Never };  // an expression always needs them

struct Spacing {
    std::string_view before = "", equals = "=", after = " ";
    Quotes quotes = Quotes::AsGiven;
};

struct SpacingRow {
    PropertyId property;
    Homes homes;
    Spacing spacing;
};

namespace detail {
using namespace homes;

constexpr Spacing kApart{" "}, kAhead{" ", "=", ""}, kClose{"", "=", ""}, kWide{"", " = "};
constexpr Spacing kQuoted{"", "=", " ", Quotes::Always}, kQuotedApart{" ", "=", " ", Quotes::Always},
    kQuotedAhead{" ", "=", "", Quotes::Always}, kQuotedClose{"", "=", "", Quotes::Always},
    kBare{"", "=", " ", Quotes::Never};

// Rows of one property follow each other.
constexpr SpacingRow kSpacings[] = {
    {"color", OBJECTS, kBare},
    {"height", BANDS, kBare},
    {"print.orientation", OBJECTS, kWide},
    {"print.margin.left", OBJECTS, kWide},
    {"print.margin.right", OBJECTS, kWide},
    {"print.margin.top", OBJECTS, kWide},
    {"print.margin.bottom", OBJECTS, kWide},
    {"print.paper.source", OBJECTS, kWide},
    {"print.paper.size", OBJECTS, kWide},
    {"crosstab.dynamic", OBJECTS, {" ", " = "}},
    {"rows_per_detail", OBJECTS, kWide},
    {"criteria.dialog", TABLE_COLUMNS, kClose},
    {"unbound", TABLES, {"", " = ", "", Quotes::Always}},
    {"filter", TABLES, kClose},
    {"update.method.arguments", TABLES, kClose},
    {"insert.method.arguments", TABLES, kClose},
    {"delete.method.arguments", TABLES, kClose},
    {"sort", TABLES | GROUPS, kApart},
    {"name", CONTROLS, kApart},
    {"tag", CONTROLS, kApart},
    {"resizeable", CONTROLS, kApart},
    {"moveable", CONTROLS, kApart},
    {"sizetodisplay", CONTROLS, kApart},
    {"hidesnaked", CONTROLS, kApart},
    {"slideleft", CONTROLS, kApart},
    {"slideup", CONTROLS, kApart},
    {"font.face", TEXTUAL, kApart},
    {"font.family", TEXTUAL, kQuotedAhead},
    {"font.pitch", TEXTUAL, kQuotedAhead},
    {"font.charset", TEXTUAL, kQuotedAhead},
    {"font.italic", TEXTUAL, kQuotedAhead},
    {"font.underline", TEXTUAL, kQuotedAhead},
    {"font.strikethrough", TEXTUAL, kQuotedAhead},
    {"background.mode", TEXTUAL | SHAPES | LINES, kQuotedApart},
    {"height.autosize", TEXTS | in(COMPUTE, GROUPBOX, DETAIL), kAhead},
    {"height.autosize", REPORTS, kApart},
    {"righttoleft", in(GROUPBOX), kApart},
    {"expression", in(COMPUTE), kClose},
    {"text", in(GROUPBOX), kClose},
    {"ellipseheight", in(ROUNDRECTANGLE), kQuoted},
    {"ellipsewidth", in(ROUNDRECTANGLE), kQuotedClose},
    {"invert", in(BITMAP), kQuotedApart},
    {"newpage", REPORTS, kWide},
    {"trail_footer", REPORTS, kWide},
    {"clientname", OLES | BLOBS, kAhead},
    {"oleclass", BLOBS, kAhead},
    {"range", GRAPHS, {"", "= "}},
    {"depth", GRAPHS, kClose},
    {"series", GRAPHS, kApart},
    {"category", GRAPHS, kApart},
    {"values", CROSSTABS, {" ", " = ", ""}},
    {"values", GRAPHS, kApart},
    {"title", GRAPHS, kApart},
    {"legend", GRAPHS, kApart},
    {"band", CROSSTABS, kWide},
    {"crosstabonly", CROSSTABS, {" ", " = "}},
    {"columns", CROSSTABS, {"\r\n ", " = ", ""}},
    {"rows", CROSSTABS, {" ", " = ", ""}},
    {"sourcenames", CROSSTABS, {" ", " = ", ""}},
    {"names", in(SPARSE), kClose},
    {"xml", TEMPLATES, kClose},
    {"options", TEMPLATES, kAhead},
};

constexpr std::uint8_t kNoSpacing = 0xFF;
static_assert(std::size(kSpacings) < kNoSpacing);

// Where the rows of each property begin.
constexpr auto kFirstSpacings = [] {
    std::array<std::uint8_t, PROPERTY_ROW_COUNT> first{};
    first.fill(kNoSpacing);
    for (std::size_t i = std::size(kSpacings); i-- > 0;) first[kSpacings[i].property.row] = std::uint8_t(i);
    return first;
}();

// The many properties of a graph's texts and axes are written alike; each axis begins on lines of its own.
constexpr Spacing spacingInGraph(std::string_view name) {
    if (name.ends_with(".autoscale") || name.ends_with(".displayeverynlabels")) return {"\r\n\t"};
    return name.find('.') == std::string_view::npos ? Spacing() : kApart;
}
}  // namespace detail

constexpr Spacing spacingOf(PropertyId property, Section section) {
    if (!property.known()) return {};
    for (std::size_t i = detail::kFirstSpacings[property.row];
         i < std::size(detail::kSpacings) && detail::kSpacings[i].property == property; ++i)
        if (detail::kSpacings[i].homes & in(section)) return detail::kSpacings[i].spacing;
    return section == Section::GRAPH ? detail::spacingInGraph(nameOf(property)) : Spacing();
}

// What stands around a whole section.
struct SectionSpacing {
    std::string_view before = "", opening = "(", closing = ")\r\n";
};

constexpr SectionSpacing spacingOf(Section section) {
    switch (section) {
        case Section::TABLEBLOB:
            return {"", " ("};
        case Section::CROSSTAB:
            return {" ", "(", ")"};
        case Section::SPARSE:
            return {"\r\n", "(", ")"};
        default:
            return {};
    }
}

}  // namespace zve
