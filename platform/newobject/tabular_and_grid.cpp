// Rows below each other, under the labels of their columns.
#include <algorithm>

#include "newobject/column_widths.h"

namespace newobject {
namespace {

using zve::Section;

constexpr Spread kGrid{4, 8, false};

zve::Element& LayValue(Draft& draft, const Stand& stand) {
    return draft.column("detail", stand.column, {stand.x, kAir, stand.width, draft.line()},
                        AlignmentOf(draft.columns()[stand.column]));
}

zve::Element& LayDetail(Draft& draft) {
    return draft.band(Section::DETAIL, kAir + draft.line() + kAir);
}

// Labels stand at the bottom of their lines, `top` pixels below the band's top; answers where they end.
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

void LayEmptyEnd(Draft& draft) {
    draft.band(Section::SUMMARY, 0);
    draft.band(Section::FOOTER, 0);
}

}  // namespace

void LayValues(Draft& draft, const std::vector<Stand>& stands, int block) {
    zve::Element& detail = LayDetail(draft);
    for (const Stand& stand : stands) {
        zve::Element& field = LayValue(draft, stand);
        if (block) field.set("row_in_detail", std::to_string(block));
        GrowWithText(draft, draft.columns()[stand.column], stand.width, field, detail);
    }
}

int LayRuledLabels(Draft& draft, const std::vector<Stand>& stands, int top) {
    const int bottom = LayLabels(draft, stands, top + kAir) + kAir;
    if (!stands.empty()) draft.rule("header", "heading_line", stands.front().x, RightOf(stands), bottom);
    return bottom + 1;
}

void GrowWithText(const Draft& draft, const Column& column, int width, zve::Element& field,
                  zve::Element& detail) {
    if (!IsText(column) || width >= draft.widthOfAll(column)) return;
    field.set("height.autosize", "yes");
    detail.set("height.autosize", "yes");
}

void LayTabular(Draft& draft) {
    const std::vector<Stand> stands = PlaceColumns(draft, draft.shownColumns(), kTabular);
    draft.band(Section::HEADER, LayRuledLabels(draft, stands, 0));
    LayValues(draft, stands);
    LayEmptyEnd(draft);
}

void LayCrosstabBase(Draft& draft) {
    const std::vector<Stand> stands = PlaceColumns(draft, draft.shownColumns(), kGrid);
    draft.band(Section::HEADER, LayLabels(draft, stands, kAir) + kAir, kTint);
    LayValues(draft, stands);
    LayEmptyEnd(draft);
}

// A separator stands at the right edge of each field.
void LayGrid(Draft& draft) {
    const std::vector<Stand> stands = PlaceColumns(draft, draft.shownColumns(), kGrid);
    draft.band(Section::HEADER, LayLabels(draft, stands, kAir) + kAir, kTint);
    for (const Stand& stand : stands) {
        zve::Element& field = LayValue(draft, stand);
        field.set("resizeable", "1");
        field.set("moveable", "1");
    }
    LayDetail(draft);
    LayEmptyEnd(draft);
    SetProcessing(draft, Processing::Grid);
}

void LayNUp(Draft& draft) {
    constexpr int kMostBlocks = 100;
    const int blocks = std::clamp(static_cast<int>(draft.header().number("rows_per_detail")), 1, kMostBlocks);
    std::vector<Stand> stands = PlaceColumns(draft, draft.shownColumns(), kTabular, blocks);
    const int step = RightOf(stands) - kTabular.margin + kBlockGap;
    int bottom = 0;
    for (int block = 1; block <= blocks; ++block) {
        bottom = LayRuledLabels(draft, stands, 0);
        LayValues(draft, stands, block);
        for (Stand& stand : stands) stand.x += step;
    }
    draft.band(Section::HEADER, bottom);
    LayEmptyEnd(draft);
}

}  // namespace newobject
