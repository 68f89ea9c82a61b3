#include <algorithm>

#include "looks/look.h"
#include "win32/text_marks.h"

namespace looks {

namespace {

struct GroupBoxLayout {
    RECT caption;  // interrupts the frame
    RECT text;
    RECT frame;
};

bool HasMark(const Look& look) {
    return GetTextWithoutMarks(look.text) != look.text;
}

SIZE CaptionSize(const Canvas& canvas, const Look& look, const TEXTMETRIC& metrics) {
    if (look.text.empty()) {
        return {};
    }
    SIZE size = GetTextExtent(canvas.dc(), look.text);
    if (HasMark(look)) {
        size.cx -= metrics.tmAveCharWidth;
    }
    return size;
}

// The caption stands in the frame's top line, a gap away from the corner where reading starts.
RECT PlaceCaption(const RECT& box, const SIZE& size, int gap, int slack, bool rightToLeft) {
    RECT caption{box.left, box.top, box.right, box.top + size.cy};
    if (size.cx == 0) {
        caption.bottom = caption.top;
    } else if (rightToLeft) {
        caption.right = box.right - gap;
        caption.left = std::max(caption.right - size.cx - slack, box.left);
    } else {
        caption.left = box.left + gap;
        caption.right = std::min(caption.left + size.cx + slack, box.right);
    }
    return caption;
}

GroupBoxLayout LayOut(const Canvas& canvas, const Look& look, const RECT& box, SIZE caption) {
    const int gap = DeviceLength(canvas, kCaptionGap);
    const int slack = gap / 4;
    const int inset = slack / 2;
    if (canvas.view().zoom > 100 && HasMark(look)) {
        caption.cx = GetTextExtent(canvas.dc(), look.text).cx;
    }
    GroupBoxLayout layout;
    layout.caption = PlaceCaption(box, caption, gap, slack, look.rightToLeft);
    layout.text = layout.caption;
    layout.text.left += inset;
    layout.text.right -= inset;
    layout.frame = box;
    layout.frame.top += caption.cy / 2 + MarginsOf(canvas, look.border).top / 2;
    return layout;
}

}  // namespace

void DrawGroupFrame(Canvas& canvas, const Look& look, const RECT& box) {
    if (!ShowsWith(canvas, box, look.border)) {
        return;
    }
    const TEXTMETRIC& metrics = canvas.useFont(*look.font);
    const SIZE caption = CaptionSize(canvas, look, metrics);
    const GroupBoxLayout layout = LayOut(canvas, look, box, caption);
    BorderPlace place{.rect = layout.frame, .groupBox = true, .caption = layout.caption};
    DrawBorder(canvas, place, look.border);
    if (IsOpaque(*look.background)) {
        const COLORREF color = kxvmColorTranslate(look.background->background.color);
        canvas.fill(layout.frame, color);
        canvas.fill(layout.caption, color);
    }
    canvas.useTextColor(kxvmColorTranslate(look.textColor));
    canvas.drawText(look.text, layout.text, DT_SINGLELINE | (look.rightToLeft ? DT_RTLREADING : 0));
}

}  // namespace looks
