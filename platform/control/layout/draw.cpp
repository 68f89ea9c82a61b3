#include "control/layout/draw.h"

#include <algorithm>

#include "control/control.h"
#include "control/layout/cuts.h"

namespace control {

const KXVM_PICTURE* Pictures::find(const looks::Canvas& canvas, const looks::Look& look, const RECT& rect) {
    const SIZE size{rect.right - rect.left, rect.bottom - rect.top};
    const auto key = std::tuple(look.pictureFile, look.defaultPicture ? look.action : 0, look.keepsShape,
                                size.cx, size.cy);
    if (const auto known = kept_.find(key); known != kept_.end()) return known->second.get();
    constexpr std::size_t kKept = 64;
    if (kept_.size() >= kKept) kept_.clear();
    return kept_.emplace(key, looks::LoadPicture(look, module_, size, canvas.printing())).first->second.get();
}

namespace {

int MarginBefore(const Placed& ground) {
    return ground.rect.left - ground.reportLeft;
}

// Where the ground of a band stands on its sheet: it isn't moved there, as lines are counted from its
// beginning.
RECT GroundOf(const Placed& placed) {
    const Span place = placed.sheet.placeOf(placed);
    const int margin = MarginBefore(placed);
    return {margin + place.begin, placed.rect.top, margin + place.end, placed.rect.bottom};
}

// On scaled displays a filled strip is now thinner, now thicker; lines are all alike.
void DrawThin(looks::Canvas& canvas, const RECT& strip, bool isUpright, COLORREF color) {
    if (canvas.printing()) return canvas.fill(strip, color);
    const POINT end = isUpright ? POINT{strip.left, strip.bottom} : POINT{strip.right, strip.top};
    canvas.line({strip.left, strip.top}, end, color);
}

void DrawGridLines(looks::Canvas& canvas, const Placed& placed) {
    const Band& band = *placed.band;
    const bool shows = canvas.printing() ? band.hasLinesOnPaper : band.hasLinesOnScreen;
    if (!shows || band.gridLines.empty()) return;
    const RECT rect = canvas.toDevice(placed.rect);
    const COLORREF color = GetSysColor(COLOR_3DLIGHT);
    const int width = looks::LineWidth(canvas);
    const RECT& clip = canvas.clipped();
    const int first =
        placed.isWithin ? std::max(canvas.toDevice(GroundOf(placed)).left, clip.left) : rect.left;
    int last = first;
    for (const int line : band.gridLines) {
        const std::optional<int> place = placed.sheet.lineAt(placed, line);
        const int x = canvas.x().position(MarginBefore(placed) + place.value_or(0));
        if (!place || x + width <= clip.left) continue;
        last = std::min<int>(x, clip.right);
        if (x >= clip.right) break;
        DrawThin(canvas, {x, rect.top, x + width, rect.bottom}, true, color);
    }
    DrawThin(canvas, {first, rect.bottom - width, last, rect.bottom}, false, color);
}

void DrawGround(looks::Canvas& canvas, const Placed& placed) {
    if (placed.look.textColor & COLORNUMBER_TRANSPARENT) return DrawGridLines(canvas, placed);
    const RECT rect = canvas.toDevice(GroundOf(placed));
    const bool hasEdges = placed.rect.left < placed.rect.right;
    const RECT& area = canvas.area();
    canvas.fill({hasEdges ? std::max(rect.left, area.left) : area.left, rect.top,
                 hasEdges ? std::min(rect.right, area.right) : area.right, rect.bottom},
                kxvmColorTranslate(placed.look.textColor));
    DrawGridLines(canvas, placed);
}

void DrawGraph(looks::Canvas& canvas, const Placed& placed, const RECT& rect) {
    looks::BorderPlace place{.rect = rect};
    if (!looks::ShowsWith(canvas, rect, placed.look.border)) return;
    if (placed.graph) looks::graph::Draw(canvas, *placed.graph, {rect.left, rect.top});
    looks::DrawBorder(canvas, place, placed.look.border);
}

// Without an object that can be shown there is its frame.
void DrawHeld(looks::Canvas& canvas, const Placed& placed, const RECT& rect) {
    if (!zveDrawEmbedded(canvas, rect, placed.item->control().embedded))
        return looks::DrawEmbedded(canvas, placed.look, rect);
    looks::BorderPlace place{.rect = rect};
    looks::DrawBorder(canvas, place, placed.look.border);
}

// Whoever misses a picture among the rows sees which file can't be read. Paper goes to others.
void DrawCellPicture(looks::Canvas& canvas, const looks::Look& look, const KXVM_PICTURE* picture,
                     const RECT& rect) {
    looks::DrawPicture(canvas, look, picture, rect);
    if (picture || canvas.showsPaper() || !look.font) return;
    canvas.useFont(*look.font);
    canvas.useTextColor(GetSysColor(COLOR_GRAYTEXT));
    canvas.drawText(look.pictureFile, rect, DT_WORDBREAK | DT_NOPREFIX);
}

void DrawColumn(looks::Canvas& canvas, const Placed& placed, Pictures& pictures, const RECT& rect) {
    const Item& item = *placed.item;
    if (item.codes && item.editStyle & kCheckBoxStyle)
        looks::DrawCheck(canvas, placed.look, rect);
    else if (item.codes && item.editStyle & kRadioButtonsStyle)
        looks::DrawRadios(canvas, placed.look, rect);
    else if (item.showsPicture)
        DrawCellPicture(canvas, placed.look, pictures.find(canvas, placed.look, rect), rect);
    else
        looks::DrawTextBox(canvas, placed.look, rect);
}

}  // namespace

void Draw(looks::Canvas& canvas, const Placed& placed, Pictures& pictures) {
    if (!placed.item) return DrawGround(canvas, placed);
    const looks::Look& look = placed.look;
    const RECT ends = canvas.toDevice(placed.rect);
    const RECT rect = OrderedRect(ends);
    switch (placed.item->kind) {
        case ZVE_CONTROLKIND::COLUMN:
            return DrawColumn(canvas, placed, pictures, rect);
        case ZVE_CONTROLKIND::TEXT:
        case ZVE_CONTROLKIND::COMPUTE:
            return looks::DrawTextBox(canvas, look, rect);
        case ZVE_CONTROLKIND::GROUPBOX:
            return looks::DrawGroupFrame(canvas, look, rect);
        case ZVE_CONTROLKIND::BUTTON:
            return looks::DrawButton(canvas, look,
                                     pictures.find(canvas, look, looks::ButtonFace(canvas, rect)), rect);
        case ZVE_CONTROLKIND::BITMAP:
            return looks::DrawPicture(canvas, look, pictures.find(canvas, look, rect), rect);
        case ZVE_CONTROLKIND::RECTANGLE:
            return looks::DrawShape(canvas, look, looks::Shape::Rectangle, rect);
        case ZVE_CONTROLKIND::ELLIPSE:
            return looks::DrawShape(canvas, look, looks::Shape::Ellipse, rect);
        case ZVE_CONTROLKIND::ROUNDRECTANGLE:
            return looks::DrawShape(canvas, look, looks::Shape::RoundRectangle, rect);
        case ZVE_CONTROLKIND::GRAPH:
            return DrawGraph(canvas, placed, rect);
        case ZVE_CONTROLKIND::LINE:
            return looks::DrawLine(canvas, look, ends);
        case ZVE_CONTROLKIND::OLE:
            return DrawHeld(canvas, placed, rect);
        case ZVE_CONTROLKIND::TABLEBLOB:
            return looks::DrawEmbedded(canvas, look, rect);
        case ZVE_CONTROLKIND::REPORT: {
            looks::BorderPlace place{.rect = rect};
            return looks::DrawBorder(canvas, place, look.border);
        }
        default:
            return;
    }
}

}  // namespace control
