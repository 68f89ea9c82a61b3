#include <algorithm>
#include <string>
#include <vector>

#include "runtime/drawing/drawing.h"

namespace {

std::string_view NextParagraph(std::string_view& text) {
    std::size_t end = std::min(text.find('\n'), text.size());
    std::string_view paragraph = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    if (paragraph.ends_with('\r')) paragraph.remove_suffix(1);
    return paragraph;
}

}  // namespace

HFONT kxvmFontCreate(const LOGFONT& font) {
    return CreateFontIndirect(font);
}

void kxvmDrawTextJustified(HDC dc, std::string_view text, const RECT& rect, UINT format) {
    const int saved = SaveDC(dc);
    if (!(format & DT_NOCLIP)) IntersectClipRect(dc, rect.left, rect.top, rect.right, rect.bottom);
    RECT place = rect;
    while (!text.empty() && place.top < rect.bottom) {
        const std::vector<std::string> lines =
            BreakText(dc, NextParagraph(text), rect.right - rect.left, format | DT_WORDBREAK);
        for (const std::string& line : lines) {
            if (place.top >= rect.bottom) break;
            const SIZE natural = GetTextExtent(dc, line);
            place.right = &line == &lines.back() ? rect.left + natural.cx : rect.right;
            DrawSpreadLine(dc, line, place);
            place.top += natural.cy;
        }
    }
    RestoreDC(dc, saved);
}
