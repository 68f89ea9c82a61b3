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
    RECT fill;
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

GroupBoxLayout layOutOnScreen(const Canvas& canvas, const KXDRAW_GOB& gob, const RECT& box, SIZE caption) {
    const int gap = ZoomedLength(canvas, 8);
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
    layout.fill = layout.frame;
    return layout;
}

GroupBoxLayout layOutOnPaper(const KXDRAW_GOB& gob, const RECT& box, const SIZE& caption) {
    GroupBoxLayout layout;
    layout.caption = placeCaption(box, caption, 9, 2, gob.rightToLeft);
    layout.text = layout.caption;
    layout.frame = box;
    layout.frame.top += caption.cy / 2;
    layout.fill = layout.frame;
    if (gob.border == kLowered || gob.border == kRaised) {
        InflateRect(&layout.fill, -3, -2);
    }
    return layout;
}

void printGroupBoxFrame(Canvas& canvas, const RECT& frame, int border) {
    if (border == kShadowBox || border == kBox) {
        PrintBorder(canvas, frame, border);
    } else if (border == kResizeBorder) {
        const int dx = GetSystemMetrics(SM_CXFRAME);
        const int dy = GetSystemMetrics(SM_CYFRAME);
        const COLORREF color = GetSysColor(COLOR_ACTIVEBORDER);
        canvas.fill({frame.left - dx, frame.top - dy, frame.right + dx, frame.top - 1}, color);
        canvas.fill({frame.left - dx, frame.bottom + 1, frame.right + dx, frame.bottom + dy}, color);
        canvas.fill({frame.left - dx, frame.top - 1, frame.left - 1, frame.bottom + 1}, color);
        canvas.fill({frame.right + 1, frame.top - 1, frame.right + dx, frame.bottom + 1}, color);
        PrintBorder(canvas, frame, border);
    } else if (border == kLowered || border == kRaised) {
        const COLORREF light = GetSysColor(COLOR_BTNHIGHLIGHT);
        const COLORREF shadow = GetSysColor(COLOR_BTNSHADOW);
        canvas.frame({frame.left + 1, frame.top + 1, frame.right, frame.bottom},
                     border == kLowered ? light : shadow);
        canvas.frame({frame.left, frame.top, frame.right - 1, frame.bottom - 1},
                     border == kLowered ? shadow : light);
    }
}

// Paper has no frame line left out under a transparent caption, so the band's colour covers it.
COLORREF captionCover(const KXDRAW_GOB& gob) {
    if (IsOpaque(*gob.background)) {
        return kxvmColorTranslate(gob.background->background.color);
    }
    const DWORD band = gob.section ? gob.section->color : COLORNUMBER_TRANSPARENT;
    return kxvmColorTranslate(band & COLORNUMBER_TRANSPARENT ? COLORNUMBER_WINDOW : band);
}

}  // namespace

void DrawGroupBox(Canvas& canvas, KXDRAW_GOB& gob) {
    const RECT box = DeviceRect(canvas, gob);
    if (!ShowsWith(canvas, box, gob.border)) {
        return;
    }
    const TEXTMETRIC& metrics = canvas.useFont(*gob.font);
    const SIZE caption = captionSize(canvas, gob, metrics);
    const GroupBoxLayout layout =
        canvas.printing() ? layOutOnPaper(gob, box, caption) : layOutOnScreen(canvas, gob, box, caption);
    if (canvas.printing()) {
        printGroupBoxFrame(canvas, layout.frame, gob.border);
    } else {
        BorderPlace place{.rect = layout.frame, .groupBox = true, .caption = layout.caption};
        DrawBorder(canvas, place, gob.border);
    }
    const bool opaque = IsOpaque(*gob.background);
    if (opaque) {
        canvas.fill(layout.fill, kxvmColorTranslate(gob.background->background.color));
    }
    if (opaque || canvas.printing()) {
        canvas.fill(layout.caption, captionCover(gob));
    }
    canvas.useTextColor(kxvmColorTranslate(gob.textColor));
    canvas.drawText(gob.text, layout.text, DT_SINGLELINE | (gob.rightToLeft ? DT_RTLREADING : 0));
}

}  // namespace surface
