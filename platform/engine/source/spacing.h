#pragma once
// Blanks and quotes that the written language puts around some of its items. Readers need none of them.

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

constexpr Spacing APART{" "}, AHEAD{" ", "=", ""}, CLOSE{"", "=", ""}, WIDE{"", " = "};
constexpr Spacing QUOTED{"", "=", " ", Quotes::Always}, QUOTED_APART{" ", "=", " ", Quotes::Always},
    QUOTED_AHEAD{" ", "=", "", Quotes::Always}, QUOTED_CLOSE{"", "=", "", Quotes::Always},
    BARE{"", "=", " ", Quotes::Never};

// Rows of one property follow each other.
constexpr SpacingRow SPACINGS[] = {
    {"color", OBJECTS, BARE},
    {"height", BANDS, BARE},
    {"print.orientation", OBJECTS, WIDE},
    {"print.margin.left", OBJECTS, WIDE},
    {"print.margin.right", OBJECTS, WIDE},
    {"print.margin.top", OBJECTS, WIDE},
    {"print.margin.bottom", OBJECTS, WIDE},
    {"print.paper.source", OBJECTS, WIDE},
    {"print.paper.size", OBJECTS, WIDE},
    {"crosstab.dynamic", OBJECTS, {" ", " = "}},
    {"rows_per_detail", OBJECTS, WIDE},
    {"criteria.dialog", TABLE_COLUMNS, CLOSE},
    {"unbound", TABLES, {"", " = ", "", Quotes::Always}},
    {"filter", TABLES, CLOSE},
    {"update.method.arguments", TABLES, CLOSE},
    {"insert.method.arguments", TABLES, CLOSE},
    {"delete.method.arguments", TABLES, CLOSE},
    {"sort", TABLES | GROUPS, APART},
    {"name", CONTROLS, APART},
    {"tag", CONTROLS, APART},
    {"resizeable", CONTROLS, APART},
    {"moveable", CONTROLS, APART},
    {"sizetodisplay", CONTROLS, APART},
    {"hidesnaked", CONTROLS, APART},
    {"slideleft", CONTROLS, APART},
    {"slideup", CONTROLS, APART},
    {"font.face", TEXTUAL, APART},
    {"font.family", TEXTUAL, QUOTED_AHEAD},
    {"font.pitch", TEXTUAL, QUOTED_AHEAD},
    {"font.charset", TEXTUAL, QUOTED_AHEAD},
    {"font.italic", TEXTUAL, QUOTED_AHEAD},
    {"font.underline", TEXTUAL, QUOTED_AHEAD},
    {"font.strikethrough", TEXTUAL, QUOTED_AHEAD},
    {"background.mode", TEXTUAL | SHAPES | LINES, QUOTED_APART},
    {"height.autosize", TEXTS | in(COMPUTE, GROUPBOX, DETAIL), AHEAD},
    {"height.autosize", REPORTS, APART},
    {"righttoleft", in(GROUPBOX), APART},
    {"expression", in(COMPUTE), CLOSE},
    {"text", in(GROUPBOX), CLOSE},
    {"ellipseheight", in(ROUNDRECTANGLE), QUOTED},
    {"ellipsewidth", in(ROUNDRECTANGLE), QUOTED_CLOSE},
    {"invert", in(BITMAP), QUOTED_APART},
    {"newpage", REPORTS, WIDE},
    {"trail_footer", REPORTS, WIDE},
    {"clientname", OLES | BLOBS, AHEAD},
    {"oleclass", BLOBS, AHEAD},
    {"range", GRAPHS, {"", "= "}},
    {"depth", GRAPHS, CLOSE},
    {"series", GRAPHS, APART},
    {"category", GRAPHS, APART},
    {"values", CROSSTABS, {" ", " = ", ""}},
    {"values", GRAPHS, APART},
    {"title", GRAPHS, APART},
    {"legend", GRAPHS, APART},
    {"band", CROSSTABS, WIDE},
    {"crosstabonly", CROSSTABS, {" ", " = "}},
    {"columns", CROSSTABS, {"\r\n ", " = ", ""}},
    {"rows", CROSSTABS, {" ", " = ", ""}},
    {"sourcenames", CROSSTABS, {" ", " = ", ""}},
    {"names", in(SPARSE), CLOSE},
    {"xml", TEMPLATES, CLOSE},
    {"options", TEMPLATES, AHEAD},
};

constexpr std::uint8_t NO_SPACING = 0xFF;
static_assert(std::size(SPACINGS) < NO_SPACING);

// Where the rows of each property begin.
constexpr auto FIRST_SPACINGS = [] {
    std::array<std::uint8_t, PROPERTY_ROW_COUNT> first{};
    first.fill(NO_SPACING);
    for (std::size_t i = std::size(SPACINGS); i-- > 0;) first[SPACINGS[i].property.row] = std::uint8_t(i);
    return first;
}();

// The many properties of a graph's texts and axes are written alike; each axis begins on lines of its own.
constexpr Spacing spacingInGraph(std::string_view name) {
    if (name.ends_with(".autoscale") || name.ends_with(".displayeverynlabels")) return {"\r\n\t"};
    return name.find('.') == std::string_view::npos ? Spacing() : APART;
}
}  // namespace detail

constexpr Spacing spacingOf(PropertyId property, Section section) {
    if (!property.known()) return {};
    for (std::size_t i = detail::FIRST_SPACINGS[property.row];
         i < std::size(detail::SPACINGS) && detail::SPACINGS[i].property == property; ++i)
        if (detail::SPACINGS[i].homes & in(section)) return detail::SPACINGS[i].spacing;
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
