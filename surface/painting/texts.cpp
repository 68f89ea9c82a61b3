#include <algorithm>

#include "surface/painting/gobs.h"

namespace surface {

namespace {

void drawBothBorders(Canvas& canvas, const KXDRAW_GOB& gob, BorderPlace& place) {
    DrawBorderOrOutline(canvas, gob, place);
    if (gob.border && gob.secondBorder) {
        DrawBorder(canvas, place, gob.secondBorder);
    }
}

// A rectangle too low for two lines shows one whole line instead of two cut ones.
UINT textFormat(const KXDRAW_GOB& gob, const RECT& rect, int lineHeight) {
    UINT format = gob.textFlags;
    if (rect.bottom - rect.top < lineHeight + lineHeight / 2) {
        format = (format & ~DT_WORDBREAK) | DT_SINGLELINE;
    }
    return format;
}

}  // namespace

void DrawTextGob(Canvas& canvas, KXDRAW_GOB& gob) {
    BorderPlace place{.rect = DeviceRect(canvas, gob), .background = gob.background};
    if (!ShowsWith(canvas, place.rect, gob.border) && !ShowsWith(canvas, place.rect, gob.secondBorder)) {
        return;
    }
    const int lineHeight = LineHeight(canvas.useFont(*gob.font));
    if (!canvas.printing()) {
        drawBothBorders(canvas, gob, place);
    }
    const RECT rect = place.rect;
    UINT format = textFormat(gob, rect, lineHeight);
    if (IsOpaque(*gob.background)) {
        canvas.fill(rect, kxvmColorTranslate(gob.background->background.color));
        if (gob.rightToLeft && !canvas.printing()) {
            format |= DT_RTLREADING;
        }
    }
    canvas.useTextColor(kxvmColorTranslate(gob.textColor));
    canvas.drawText(gob.text, rect, format);
    if (canvas.printing()) {
        drawBothBorders(canvas, gob, place);
    }
}

namespace {

struct GroupBoxLayout {
    RECT caption;  // interrupts the frame
    RECT text;
    RECT frame;
};

SIZE captionSize(const Canvas& canvas, const KXDRAW_GOB& gob, const TEXTMETRIC& metrics) {
    if (gob.text.empty()) {
        return {};
    }
    SIZE size = GetTextExtent(canvas.dc(), gob.text);
    if (gob.text.find('&') != std::string::npos) {
        size.cx -= metrics.tmAveCharWidth;
    }
    return size;
}

// The caption stands in the frame's top line, a gap away from the corner where reading starts.
RECT placeCaption(const RECT& box, const SIZE& size, int gap, int slack, bool rightToLeft) {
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

GroupBoxLayout layOut(const Canvas& canvas, const KXDRAW_GOB& gob, const RECT& box, SIZE caption) {
    const int gap = DeviceLength(canvas, 8);
    const int slack = gap / 4;
    const int inset = slack / 2;
    if (canvas.context().zoom > 100 && gob.text.find('&') != std::string::npos) {
        caption.cx = GetTextExtent(canvas.dc(), gob.text).cx;
    }
    GroupBoxLayout layout;
    layout.caption = placeCaption(box, caption, gap, slack, gob.rightToLeft);
    layout.text = layout.caption;
    layout.text.left += inset;
    layout.text.right -= inset;
    layout.frame = box;
    layout.frame.top += caption.cy / 2 + MarginsOf(canvas, gob.border).top / 2;
    return layout;
}

}  // namespace

void DrawGroupBox(Canvas& canvas, KXDRAW_GOB& gob) {
    const RECT box = DeviceRect(canvas, gob);
    if (!ShowsWith(canvas, box, gob.border)) {
        return;
    }
    const TEXTMETRIC& metrics = canvas.useFont(*gob.font);
    const SIZE caption = captionSize(canvas, gob, metrics);
    const GroupBoxLayout layout = layOut(canvas, gob, box, caption);
    BorderPlace place{.rect = layout.frame, .groupBox = true, .caption = layout.caption};
    DrawBorder(canvas, place, gob.border);
    if (IsOpaque(*gob.background)) {
        const COLORREF color = kxvmColorTranslate(gob.background->background.color);
        canvas.fill(layout.frame, color);
        canvas.fill(layout.caption, color);
    }
    canvas.useTextColor(kxvmColorTranslate(gob.textColor));
    canvas.drawText(gob.text, layout.text, DT_SINGLELINE | (gob.rightToLeft ? DT_RTLREADING : 0));
}

}  // namespace surface
