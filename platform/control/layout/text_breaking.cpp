#include "control/layout/text_breaking.h"

#include <algorithm>

#include "looks/number_text.h"

namespace control {

HFONT TextBreaker::fontOf(const looks::KXDRAW_ATTR& font) {
    win32::Owned<HFONT>& made = fonts_[&font];
    if (!made) made = win32::Owned(looks::CreateAttributeFont(font.font, dpiY_, 1));
    return made;
}

SIZE TextBreaker::textSize(HDC dc, const looks::Look& look, int width) {
    const HFONT before = SelectObject(dc, fontOf(*look.font));
    RECT rect{0, 0, width, 0};
    DrawText(dc, look.text, &rect, (look.textFlags & ~looks::kJustifiedText) | DT_CALCRECT);
    SelectObject(dc, before);
    return {rect.right - rect.left, rect.bottom - rect.top};
}

int TextBreaker::lineHeight(HDC dc, const looks::Look& look) {
    const win32::Selected font(dc, fontOf(*look.font));
    TEXTMETRIC metrics;
    GetTextMetrics(dc, &metrics);
    return metrics.tmHeight;
}

namespace {

std::vector<std::string> ParagraphsOf(HDC dc, const looks::Look& look, int width) {
    std::vector<std::string> lines;
    for (std::string_view rest = look.text; !rest.empty();) {
        const std::size_t end = std::min(rest.find('\n'), rest.size());
        const std::string_view paragraph = rest.substr(0, end - (end && rest[end - 1] == '\r'));
        for (std::string& line : BreakText(dc, paragraph, width, look.textFlags & ~looks::kJustifiedText))
            lines.push_back(std::move(line));
        lines.back() += '\n';
        rest.remove_prefix(std::min(end + 1, rest.size()));
    }
    return lines;
}

}  // namespace

void TextBreaker::breakText(HDC dc, looks::Look& look, const RECT& rect) {
    // Rich texts come with their lines.
    if (look.font->font.escapement || !look.lines.empty()) return;
    const HFONT before = SelectObject(dc, fontOf(*look.font));
    TEXTMETRIC metrics;
    GetTextMetrics(dc, &metrics);
    const int width = rect.right - rect.left, height = rect.bottom - rect.top;
    const bool isJustified = look.textFlags & looks::kJustifiedText;
    // Half a line shows whole.
    const int room = (height + (metrics.tmHeight + 1) / 2) / metrics.tmHeight;
    look.lineHeight = metrics.tmHeight;
    if (look.textFlags & looks::kNumberText) {
        look.lines = {looks::NumberWithin(dc, look.text, width)};
    } else if (look.textFlags & DT_WORDBREAK && room > 1) {
        look.lines =
            isJustified ? ParagraphsOf(dc, look, width) : BreakText(dc, look.text, width, look.textFlags);
        look.lines.resize(std::min(look.lines.size(), static_cast<std::size_t>(room)));
    } else {
        look.lines = BreakText(dc, look.text, width, look.textFlags | DT_SINGLELINE);
        std::string& line = look.lines.front();
        line = looks::LineWithin(dc, std::move(line), width, look.textFlags);
        if (isJustified) line += '\n';
    }
    SelectObject(dc, before);
}

}  // namespace control
