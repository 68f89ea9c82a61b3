#include "control/layout/visible_part.h"

#include <algorithm>

namespace control {
namespace {

using enum ZVE_CONTROLKIND;

bool IsShape(const Item& item) {
    return item.kind == LINE || item.kind == RECTANGLE || item.kind == ELLIPSE || item.kind == ROUNDRECTANGLE;
}

bool HasColor(const looks::Look& look) {
    constexpr COLORREF kPaper = RGB(255, 255, 255);
    return look.background && looks::IsOpaque(*look.background) &&
           kxvmColorTranslate(look.background->background.color) != kPaper;
}

}  // namespace

bool ShowsItsPlace(const Item& item, const looks::Look& look) {
    if (item.kind == REPORT) return look.border;  // its contents speak for themselves
    if (IsShape(item))
        return (look.pen && look.pen->pen.style != PS_NULL) ||
               (item.kind != LINE && look.brush && look.brush->brush.hatch != looks::kTransparentBrush);
    const bool isChoice = item.codes && item.editStyle & (kCheckBoxStyle | kRadioButtonsStyle);
    const bool holdsText =
        item.kind == TEXT || item.kind == COMPUTE || item.kind == COLUMN || item.kind == GROUPBOX;
    const bool isPicture = item.kind == BITMAP || item.showsPicture;
    return look.border || isChoice || HasColor(look) || (isPicture ? !look.pictureFile.empty() : !holdsText);
}

RECT VisiblePart(TextBreaker& breaker, HDC dc, const Placed& one) {
    const looks::Look& look = one.look;
    RECT part = OrderedRect(one.rect);
    if (ShowsItsPlace(*one.item, look)) {
        InflateRect(&part, 1, 1);  // a line has no breadth
        return part;
    }
    if (look.text.empty() || one.item->showsPicture || one.item->kind == REPORT) return {};
    const Span letters = one.item->lettersOf(look, part.right - part.left, dc, breaker);
    return {part.left + letters.begin, part.top, part.left + letters.end, part.bottom};
}

}  // namespace control
