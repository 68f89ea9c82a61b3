#pragma once
// Blanks that the written language puts around some of its items. Readers need none of them.

#include "engine/property/table.h"

namespace zve {

struct Spacing {
    std::string_view before = "", equals = "=", after = " ";
    bool isQuoted = false;
};

struct SpacingRow {
    PropertyId property;
    Homes homes;
    Spacing spacing;
};

namespace detail {
constexpr Spacing APART{" "}, AHEAD{" ", "=", ""}, QUOTED{"", "=", " ", true},
    QUOTED_AHEAD{" ", "=", "", true}, QUOTED_APART{" ", "=", " ", true}, CLOSE{"", "=", ""}, WIDE{"", " = "};

constexpr SpacingRow SPACINGS[] = {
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
    {"unbound", TABLES, {"", " = ", ""}},
    {"filter", TABLES, CLOSE},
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
    {"expression", in(COMPUTE), CLOSE},
    {"text", in(GROUPBOX), CLOSE},
    {"ellipsewidth", in(ROUNDRECTANGLE), CLOSE},
    {"invert", in(BITMAP), APART},
    {"newpage", REPORTS, WIDE},
    {"trail_footer", REPORTS, WIDE},
};
}  // namespace detail

constexpr Spacing spacingOf(PropertyId property, Section section) {
    for (const SpacingRow& row : detail::SPACINGS)
        if (row.property == property && row.homes & in(section)) return row.spacing;
    return {};
}

}  // namespace zve
