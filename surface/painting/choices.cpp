// Check boxes and radio buttons.
#include <algorithm>

#include "surface/painting/gobs.h"

namespace surface {

namespace {

constexpr int kFlatBox = 1;
constexpr int kSunkenBox = 2;
constexpr int kCentered = 2;

class Choice {
  public:
    Choice(Canvas& canvas, const KXDRAW_GOB& gob) : canvas_(canvas), gob_(gob) {
        line_ = LineHeight(canvas.useFont(*gob.font));
        const bool plain = gob.boxStyle == kFlatBox || canvas.printing();
        size_ = plain ? line_ : DeviceLength(canvas, kxvmCheckBoxSize());
    }
    int size() const { return size_; }
    int line() const { return line_; }

    // Where the text goes when the mark takes its side.
    RECT textRect(RECT rect) const {
        if (!gob_.textOnLeft) {
            rect.left += size_ + size_ / 2;
        }
        return rect;
    }
    void drawText(std::string_view text, const RECT& rect) const {
        canvas_.useTextColor(kxvmColorTranslate(gob_.textColor));
        canvas_.drawText(text, textRect(rect), DT_SINGLELINE);
    }
    void drawMark(ControlMark mark, int x, int y) const {
        const RECT box{x, y, x + size_, y + size_};
        if (gob_.boxStyle != kFlatBox && !canvas_.printing()) {
            canvas_.lend([&] { kxvmMarkDraw(canvas_.dc(), mark, box, fill(), gob_.boxStyle == kSunkenBox); });
            return;
        }
        canvas_.usePen(kxvmColorTranslate(gob_.textColor));
        canvas_.useBrush(fill());
        const auto draw = mark == ControlMark::CheckBox ? Rectangle : Ellipse;
        draw(canvas_.dc(), box.left, box.top, box.right, box.bottom);
    }

  private:
    COLORREF fill() const {
        if (IsOpaque(*gob_.background)) {
            return kxvmColorTranslate(gob_.background->background.color);
        }
        return canvas_.printing() ? GetSysColor(COLOR_WINDOW)
                                  : kxvmColorTranslate(canvas_.context().backgroundColor);
    }

    Canvas& canvas_;
    const KXDRAW_GOB& gob_;
    int line_;
    int size_;
};

int checkMarkLeft(const Canvas& canvas, const KXDRAW_GOB& gob, const RECT& rect, int size) {
    int x = rect.left;
    if (gob.textOnLeft) {
        x = rect.right - size;
    } else if (gob.text.empty() && gob.alignment == kCentered && !canvas.printing()) {
        x = (rect.left + rect.right - size) / 2;
    }
    return std::max(x, rect.left);
}

void drawGround(Canvas& canvas, const KXDRAW_GOB& gob, const RECT& rect) {
    BorderPlace place{.rect = rect, .background = gob.background};
    DrawBorderOrOutline(canvas, gob, place);
    if (IsOpaque(*gob.background)) {
        canvas.fill(rect, kxvmColorTranslate(gob.background->background.color));
    }
}

// Items fill the first column from top to bottom, then the next.
void drawItems(Canvas& canvas, const KXDRAW_GOB& gob, const RECT& rect) {
    const Choice choice(canvas, gob);
    const int count = static_cast<int>(gob.items.size());
    const int columns = std::max(gob.columnsAcross, 1);
    const int rows = (count + columns - 1) / columns;
    const int width = (rect.right - rect.left) / columns;
    const int height = (rect.bottom - rect.top) / rows;
    for (int i = 0; i < count; ++i) {
        const int left = rect.left + i / rows * width;
        const int middle = rect.top + i % rows * height + height / 2;
        const int top = std::max(middle - choice.line() / 2, rect.top);
        const RECT cell{left, top, left + width, std::min(top + choice.line(), rect.bottom)};
        if (IsRectEmpty(cell) || left >= rect.right) {
            return;
        }
        choice.drawText(gob.items[i], cell);
        const int opposite = cell.right - 2 * choice.size();
        const int x = gob.textOnLeft ? std::max(opposite, left) : left;
        choice.drawMark(ControlMark::RadioButton, x + DeviceLength(canvas, 3), top);
    }
}

}  // namespace

void DrawCheckbox(Canvas& canvas, KXDRAW_GOB& gob) {
    const RECT rect = DeviceRect(canvas, gob);
    if (!ShowsWith(canvas, rect, gob.border)) {
        return;
    }
    drawGround(canvas, gob, rect);
    const Choice choice(canvas, gob);
    choice.drawText(gob.text, rect);
    choice.drawMark(ControlMark::CheckBox, checkMarkLeft(canvas, gob, rect, choice.size()), rect.top);
}

void DrawRadioButtons(Canvas& canvas, KXDRAW_GOB& gob) {
    const RECT rect = DeviceRect(canvas, gob);
    if (gob.items.empty() || !ShowsWith(canvas, rect, gob.border)) {
        return;
    }
    drawGround(canvas, gob, rect);
    drawItems(canvas, gob, rect);
}

}  // namespace surface
