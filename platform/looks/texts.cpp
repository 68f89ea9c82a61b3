#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/property/letters.h"
#include "looks/cut_text.h"
#include "looks/look.h"
#include "looks/number_text.h"

namespace looks {

namespace {

void DrawBothBorders(Canvas& canvas, const Look& look, BorderPlace& place) {
    if (!look.border) {
        return;
    }
    DrawBorder(canvas, place, look.border);
    if (look.secondBorder) {
        DrawBorder(canvas, place, look.secondBorder);
    }
}

// A rectangle too low for two lines shows one whole line instead of two cut ones.
UINT TextFormat(const Look& look, const RECT& rect, int lineHeight) {
    UINT format = look.textFlags & ~DT_NOCLIP;
    if (rect.bottom - rect.top < lineHeight + lineHeight / 2) {
        format = (format & ~DT_WORDBREAK) | DT_SINGLELINE;
    }
    return format;
}

struct Lines {
    const std::vector<std::string>& texts;
    int height;
    AxisScale scale{};  // of the layout that broke them
};

// A value that misses a pixel or two shows whole: its digits stand closer. Letters are cut off its end, and
// not off its first one.
void DrawLine(Canvas& canvas, std::string_view line, const RECT& place, UINT format) {
    constexpr UINT kAligned = DT_CENTER | DT_RIGHT;
    const bool isValue = format & DT_END_ELLIPSIS && !(format & DT_NOCLIP);
    const bool hasDigit = EndsInDigit(line);
    format &= ~DT_END_ELLIPSIS;
    if (isValue && (hasDigit || format & kAligned) &&
        GetTextExtent(canvas.dc(), line).cx > place.right - place.left) {
        if (hasDigit)
            return canvas.lend([&] {
                IntersectClipRect(canvas.dc(), place.left, place.top, place.right, place.bottom);
                SetBkMode(canvas.dc(), TRANSPARENT);
                DrawSpreadLine(canvas.dc(), line, place);
            });
        if (!zve::endsFromRight(line)) format &= ~kAligned;
    }
    canvas.drawText(line, place, format);
}

// A layout counts in whole pixels: so a line may stand out by a hair, unless the look wants it cut.
void DrawLines(Canvas& canvas, const Lines& lines, const RECT& rect, UINT textFlags) {
    constexpr UINT kTaken = DT_CENTER | DT_RIGHT | DT_NOCLIP | DT_RTLREADING | DT_END_ELLIPSIS;
    const UINT format = (textFlags & kTaken) | DT_SINGLELINE | DT_NOPREFIX;
    const int height = lines.scale.length(lines.height);
    for (std::size_t i = 0; i < lines.texts.size(); ++i) {
        const int top = rect.top + lines.scale.length(lines.height * static_cast<int>(i));
        // The last one may reach below its height, which is rounded.
        const bool isLast = i + 1 == lines.texts.size();
        const int bottom = format & DT_NOCLIP ? top + height
                           : isLast           ? rect.bottom
                                              : std::min(top + height, rect.bottom);
        RECT place{rect.left, top, rect.right, bottom};
        std::string_view line = lines.texts[i];
        const bool endsParagraph = line.ends_with('\n');
        line.remove_suffix(endsParagraph);
        if (textFlags & kJustifiedText) {
            canvas.useTransparentMode();
            if (endsParagraph)
                place.right = std::min(place.right, place.left + GetTextExtent(canvas.dc(), line).cx);
            DrawSpreadLine(canvas.dc(), line, place);
        } else {
            DrawLine(canvas, line, place, format);
        }
    }
}

void DrawUnbroken(Canvas& canvas, const Look& look, const RECT& room, UINT format) {
    const SIZE place{room.right - room.left, room.bottom - room.top};
    const std::string_view text = WhatCanShow(look.text, place);
    const auto isWhole = [&] {
        return text.find('\n') == text.npos && GetTextExtent(canvas.dc(), text).cx <= place.cx;
    };
    // Most are one line that has room.
    if (!(format & DT_END_ELLIPSIS) || isWhole())
        return canvas.drawText(text, room, format & ~(DT_END_ELLIPSIS | kComputedText));
    TEXTMETRIC metrics;
    GetTextMetrics(canvas.dc(), &metrics);
    DrawLines(canvas, {LinesWithin(canvas.dc(), text, place, format), metrics.tmHeight}, room, format);
}

// A turned line stands in the middle of its place, or where its alignment says.
void DrawTurned(Canvas& canvas, const Look& look, const RECT& rect, int lineHeight) {
    const double angle = look.font->font.escapement * std::numbers::pi / 1800;
    const double x = std::cos(angle), y = std::sin(angle);
    const int width = GetTextExtent(canvas.dc(), look.text).cx;
    const double reach = std::abs(width * x) + std::abs(lineHeight * y);
    const double middle = look.textFlags & DT_CENTER  ? (rect.left + rect.right) / 2.0
                          : look.textFlags & DT_RIGHT ? rect.right - reach / 2
                                                      : rect.left + reach / 2;
    const double left = middle - width * x / 2 - lineHeight * y / 2;
    const double top = (rect.top + rect.bottom) / 2.0 + width * y / 2 - lineHeight * x / 2;
    canvas.lend([&] {
        IntersectClipRect(canvas.dc(), rect.left, rect.top, rect.right, rect.bottom);
        SetBkMode(canvas.dc(), TRANSPARENT);
        TextOut(canvas.dc(), static_cast<int>(std::lround(left)), static_cast<int>(std::lround(top)),
                look.text);
    });
}

void DrawNumber(Canvas& canvas, const Look& look, const RECT& rect, int lineHeight) {
    RECT room = TextPlace(canvas, look, rect, lineHeight);
    const int width = room.right - room.left;
    const std::string shown =
        look.lines.empty() ? NumberWithin(canvas.dc(), look.text, width) : look.lines.front();
    const bool isNumber = shown == look.text || EndsInDigit(shown);  // and no "###"
    if (isNumber && GetTextExtent(canvas.dc(), shown).cx > width) {
        room.left = std::max(room.left, rect.left);
        room.right = std::min(room.right, rect.right);
        canvas.useTransparentMode();
        return DrawSpreadLine(canvas.dc(), shown, room);
    }
    const UINT format = (look.textFlags & (DT_CENTER | DT_RIGHT)) | DT_SINGLELINE | DT_NOPREFIX;
    canvas.drawText(shown, room, isNumber ? format | DT_NOCLIP : format);
}

}  // namespace

// On the screen a letter keeps a pixel free at its edge. On paper, and in a field, it would touch the border.
RECT TextPlace(const Canvas& canvas, const Look& look, RECT rect, int lineHeight) {
    const bool needsGap = IsFrame(look.border) && (canvas.printing() || canvas.view().running);
    if (needsGap && !(look.textFlags & (DT_CENTER | kJustifiedText))) {
        const int gap = DeviceLength(canvas, 1);
        OffsetRect(&rect, look.textFlags & DT_RIGHT ? -gap : gap, 0);
    }
    const int spare = rect.bottom - rect.top - lineHeight;
    if (look.inMiddle && spare > 0 && spare < lineHeight / 2) {
        rect.top += spare / 2;
    }
    return rect;
}

void DrawTextBox(Canvas& canvas, const Look& look, const RECT& outer) {
    BorderPlace place{.rect = outer, .background = look.background};
    if (!ShowsWith(canvas, place.rect, look.border) && !ShowsWith(canvas, place.rect, look.secondBorder)) {
        return;
    }
    const int lineHeight = LineHeight(canvas.useFont(*look.font));
    if (!canvas.printing()) {
        DrawBothBorders(canvas, look, place);
    }
    const RECT rect = place.rect;
    UINT format = TextFormat(look, rect, lineHeight);
    if (IsOpaque(*look.background)) {
        canvas.fill(rect, kxvmColorTranslate(look.background->background.color));
        if (look.rightToLeft && !canvas.printing()) {
            format |= DT_RTLREADING;
        }
    }
    canvas.useTextColor(kxvmColorTranslate(look.textColor));
    if (look.font->font.escapement) {
        DrawTurned(canvas, look, rect, lineHeight);
    } else if (look.textFlags & kNumberText) {
        DrawNumber(canvas, look, rect, lineHeight);
    } else if (look.lines.empty()) {
        RECT room = TextPlace(canvas, look, rect, lineHeight);
        if (look.textFlags & DT_NOCLIP) {
            room.bottom = std::max(room.bottom, room.top + lineHeight);
        }
        DrawUnbroken(canvas, look, room, format);
    } else {
        DrawLines(canvas, {look.lines, look.lineHeight, canvas.y()},
                  TextPlace(canvas, look, rect, lineHeight), look.textFlags);
    }
    if (canvas.printing()) {
        DrawBothBorders(canvas, look, place);
    }
}

}  // namespace looks
