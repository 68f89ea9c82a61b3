// Check boxes and radio buttons.
#include <algorithm>

#include "looks/codes.h"
#include "looks/look.h"

namespace looks {

namespace {

constexpr int kCentered = 2;

class Choice {
  public:
    Choice(Canvas& canvas, const Look& look) : canvas_(canvas), look_(look) {
        line_ = LineHeight(canvas.useFont(*look.font));
        const bool plain = look.boxStyle == kFlatBox || canvas.printing();
        size_ = plain ? line_ : DeviceLength(canvas, kxvmCheckBoxSize());
    }
    int size() const { return size_; }
    int line() const { return line_; }

    // Where the text goes when the mark takes its side.
    RECT textRect(RECT rect) const {
        if (!look_.textOnLeft) rect.left += size_ + size_ / 2;
        return rect;
    }
    void drawText(std::string_view text, const RECT& rect) const {
        canvas_.useTextColor(kxvmColorTranslate(look_.textColor));
        canvas_.drawText(text, withRoom(textRect(rect), GetTextExtent(canvas_.dc(), text).cx), DT_SINGLELINE);
    }
    void drawMark(ControlMark mark, int x, int y) const {
        const RECT box{x, y, x + size_, y + size_};
        if (look_.boxStyle != kFlatBox && !canvas_.printing()) {
            canvas_.lend(
                [&] { kxvmMarkDraw(canvas_.dc(), mark, box, fill(), look_.boxStyle == kSunkenBox); });
            return;
        }
        canvas_.usePen(kxvmColorTranslate(look_.textColor));
        canvas_.useBrush(fill());
        const auto draw = mark == ControlMark::CheckBox ? Rectangle : Ellipse;
        draw(canvas_.dc(), box.left, box.top, box.right, box.bottom);
    }
    void drawTick(int x, int y) const {
        canvas_.lend([&] { kxvmTickDraw(canvas_.dc(), {x, y, x + size_, y + size_}, inBox()); });
    }
    // Texts in selected rows and on dark grounds can be as light as the box, which keeps its ground.
    COLORREF inBox() const {
        const COLORREF text = kxvmColorTranslate(look_.textColor);
        return look_.isSelected || text == fill() ? GetSysColor(COLOR_WINDOWTEXT) : text;
    }
    void drawDot(ControlMark mark, int x, int y, COLORREF color) const {
        const int inset = std::max(size_ * 5 / 16, 2);
        canvas_.usePen(color);
        canvas_.useBrush(color);
        const auto draw = mark == ControlMark::CheckBox ? Rectangle : Ellipse;
        draw(canvas_.dc(), x + inset, y + inset, x + size_ - inset, y + size_ - inset);
    }

  private:
    // On paper the box is larger: a text that just has room on the screen stands closer to it there.
    RECT withRoom(RECT place, int width) const {
        const int missing = width - (place.right - place.left);
        if (canvas_.printing() && !look_.textOnLeft) place.left -= std::clamp(missing, 0, size_ / 3);
        return place;
    }
    COLORREF fill() const {
        if (IsOpaque(*look_.background)) return kxvmColorTranslate(look_.background->background.color);
        const bool runs = canvas_.printing() || canvas_.view().running;
        return runs ? GetSysColor(COLOR_WINDOW) : kxvmColorTranslate(canvas_.view().ground);
    }

    Canvas& canvas_;
    const Look& look_;
    int line_;
    int size_;
};

int CheckMarkLeft(const Canvas& canvas, const Look& look, const RECT& rect, int size) {
    int x = rect.left;
    if (look.textOnLeft)
        x = rect.right - size;
    else if (look.text.empty() && look.alignment == kCentered && !canvas.printing())
        x = (rect.left + rect.right - size) / 2;
    return std::max(x, rect.left);
}

void DrawGround(Canvas& canvas, const Look& look, const RECT& rect) {
    BorderPlace place{.rect = rect, .background = look.background};
    if (look.border) DrawBorder(canvas, place, look.border);
    if (IsOpaque(*look.background)) canvas.fill(rect, kxvmColorTranslate(look.background->background.color));
}

// Items fill the first column from top to bottom, then the next.
RECT ItemPlace(const Look& look, const RECT& rect, int item) {
    const int count = static_cast<int>(look.items.size());
    const int columns = std::max(look.columnsAcross, 1);
    const int rows = (count - 1) / columns + 1;
    const int width = (rect.right - rect.left) / columns;
    const int height = (rect.bottom - rect.top) / rows;
    const int left = rect.left + item / rows * width, top = rect.top + item % rows * height;
    return {left, top, left + width, top + height};
}

void DrawItems(Canvas& canvas, const Look& look, const RECT& rect) {
    const Choice choice(canvas, look);
    const int count = static_cast<int>(look.items.size());
    for (int i = 0; i < count; ++i) {
        const RECT place = ItemPlace(look, rect, i);
        const int left = place.left, middle = place.top + (place.bottom - place.top) / 2;
        const int top = std::max(middle - choice.line() / 2, rect.top);
        const RECT cell{left, top, place.right, std::min(top + choice.line(), rect.bottom)};
        if (IsRectEmpty(cell) || left >= rect.right) return;
        choice.drawText(look.items[i], cell);
        const int opposite = cell.right - 2 * choice.size();
        const int x = look.textOnLeft ? std::max(opposite, left) : left;
        const int mark = x + DeviceLength(canvas, 3);
        choice.drawMark(ControlMark::RadioButton, mark, top);
        if (i == look.chosen) choice.drawDot(ControlMark::RadioButton, mark, top, choice.inBox());
    }
}

}  // namespace

void DrawCheck(Canvas& canvas, const Look& look, const RECT& outer) {
    if (!ShowsWith(canvas, outer, look.border)) return;
    DrawGround(canvas, look, outer);
    const Choice choice(canvas, look);
    const RECT rect = TextPlace(canvas, look, outer, choice.line());
    choice.drawText(look.text, rect);
    const int mark = CheckMarkLeft(canvas, look, rect, choice.size());
    choice.drawMark(ControlMark::CheckBox, mark, rect.top);
    if (look.chosen == 0)
        choice.drawTick(mark, rect.top);
    else if (look.chosen == 2)
        choice.drawDot(ControlMark::CheckBox, mark, rect.top, GetSysColor(COLOR_GRAYTEXT));
}

void DrawRadios(Canvas& canvas, const Look& look, const RECT& rect) {
    if (look.items.empty() || !ShowsWith(canvas, rect, look.border)) return;
    DrawGround(canvas, look, rect);
    DrawItems(canvas, look, rect);
}

bool CheckAt(Canvas& canvas, const Look& look, const RECT& outer, POINT point) {
    const Choice choice(canvas, look);
    const RECT rect = TextPlace(canvas, look, outer, choice.line());
    const int bottom = rect.top + std::max(choice.size(), choice.line());
    const int mark = CheckMarkLeft(canvas, look, rect, choice.size());
    const RECT box{mark, rect.top, mark + choice.size(), bottom};
    const int textEnd = choice.textRect(rect).left + GetTextExtent(canvas.dc(), look.text).cx;
    const RECT label{rect.left, rect.top, look.text.empty() ? rect.left : textEnd, bottom};
    return PtInRect(outer, point) && (PtInRect(box, point) || PtInRect(label, point));
}

int RadioAt(const Look& look, const RECT& rect, POINT point) {
    for (int i = 0; i < static_cast<int>(look.items.size()); ++i)
        if (PtInRect(ItemPlace(look, rect, i), point)) return i;
    return -1;
}

}  // namespace looks
