#include "painter/editing/text_row.h"

#include <algorithm>
#include <cstdlib>
#include <vector>

#include "painter/parts/columns.h"
#include "win32/owned.h"

namespace {

struct RowText {
    RECT rect;
    int line;  // on which its letters stand
};

int AscentOf(const PZV_PAINTER& painter, const PZV_CONTROL& control) {
    const HGOB text = control.kind == PZV_KIND::COLUMN ? pzvColumnField(painter, control.gob) : control.gob;
    const HFONT font = kxDrawGetFontHandle(painter.surface, kxDrawGetTextFont(painter.surface, text));
    if (!font) return 0;
    const win32::WindowDC dc(painter.surface);
    const win32::Selected measured(dc, font);
    TEXTMETRIC metrics;
    GetTextMetrics(dc, &metrics);
    return metrics.tmAscent;
}

std::vector<RowText> TextsBeside(const PZV_PAINTER& painter, const PZV_CONTROL& field, HSECTION section) {
    constexpr PZV_KIND kTexts[] = {PZV_KIND::TEXT, PZV_KIND::COLUMN, PZV_KIND::COMPUTE};
    std::vector<RowText> texts;
    for (const auto& [id, control] : painter.controls) {
        if (control.get() == &field || std::ranges::find(kTexts, control->kind) == std::end(kTexts)) continue;
        const KXDRAW_PLACE place = kxDrawGetGobPlace(painter.surface, control->gob);
        if (place.section == section)
            texts.push_back({place.rect, place.rect.top + AscentOf(painter, *control)});
    }
    return texts;
}

int MiddleOf(const RECT& rect) {
    return (rect.top + rect.bottom) / 2;
}

void MoveToLine(RECT& rect, int ascent, const std::vector<RowText>& texts) {
    const auto nearest = std::ranges::min_element(
        texts, {}, [&](const RowText& text) { return std::abs(MiddleOf(text.rect) - MiddleOf(rect)); });
    if (nearest != texts.end()) OffsetRect(&rect, 0, std::max(0, nearest->line - ascent) - rect.top);
}

void MoveBelow(RECT& rect, const std::vector<RowText>& texts) {
    const auto covers = [&](const RowText& text) {
        RECT common;
        return IntersectRect(&common, text.rect, rect);
    };
    for (auto other = std::ranges::find_if(texts, covers); other != texts.end();
         other = std::ranges::find_if(texts, covers))
        OffsetRect(&rect, 0, other->rect.bottom - rect.top);
}

}  // namespace

void pzvStandInRow(const PZV_PAINTER& painter, const PZV_CONTROL& field) {
    KXDRAW_PLACE place = kxDrawGetGobPlace(painter.surface, field.gob);
    std::vector<RowText> texts = TextsBeside(painter, field, place.section);
    std::erase_if(texts, [&](const RowText& text) {
        return text.rect.bottom <= place.rect.top || text.rect.top >= place.rect.bottom;
    });
    const RECT clicked = place.rect;
    MoveToLine(place.rect, AscentOf(painter, field), texts);
    // Whoever clicks into a free line doesn't mean the next one, unless he only missed its edge.
    const int edge = clicked.top + (clicked.bottom - clicked.top) / 4;
    const auto isUnder = [&](const RowText& text) {
        return text.rect.left <= clicked.left && clicked.left < text.rect.right;
    };
    const auto isClicked = [&](const RowText& text) { return isUnder(text) && text.rect.top <= clicked.top; };
    const auto isNextLine = [&](const RowText& text) {
        return isUnder(text) && text.rect.top > edge && text.rect.top < place.rect.bottom;
    };
    if (place.rect.top > clicked.top && std::ranges::none_of(texts, isClicked) &&
        std::ranges::any_of(texts, isNextLine))
        place.rect = clicked;
    kxDrawSetGobPlace(painter.surface, field.gob, place);
}

void pzvStandInNearestRow(const PZV_PAINTER& painter, const PZV_CONTROL& field) {
    KXDRAW_PLACE place = kxDrawGetGobPlace(painter.surface, field.gob);
    const std::vector<RowText> texts = TextsBeside(painter, field, place.section);
    MoveToLine(place.rect, AscentOf(painter, field), texts);
    MoveBelow(place.rect, texts);
    kxDrawSetGobPlace(painter.surface, field.gob, place);
}
