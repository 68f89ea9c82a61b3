#include "control/layout/ruler.h"

#include <algorithm>

#include "engine/property/letter_case.h"
#include "looks/number_text.h"

namespace control {

Ruler::~Ruler() {
    for (const auto& [attribute, font] : fonts_) DeleteObject(font);
}

HFONT Ruler::fontOf(const looks::KXDRAW_ATTR& font) {
    HFONT& made = fonts_[&font];
    if (!made) made = looks::CreateAttributeFont(font.font, dpiY_, 1);
    return made;
}

SIZE Ruler::textSize(HDC dc, const looks::Look& look, int width) {
    const HFONT before = SelectObject(dc, fontOf(*look.font));
    RECT rect{0, 0, width, 0};
    DrawText(dc, look.text, &rect, (look.textFlags & ~looks::kJustifiedText) | DT_CALCRECT);
    SelectObject(dc, before);
    return {rect.right - rect.left, rect.bottom - rect.top};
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

// What fits, in whole letters: the last one may stand out by half of it.
std::string Fitting(HDC dc, std::string text, int width) {
    const auto widthOf = [&](std::size_t length) {
        return GetTextExtent(dc, std::string_view(text).substr(0, length)).cx;
    };
    std::size_t fits = 0, tooMuch = text.size() + 1;
    while (fits + 1 < tooMuch) {
        const std::size_t middle = (fits + tooMuch) / 2;
        (widthOf(middle) <= width ? fits : tooMuch) = middle;
    }
    while (fits < text.size() && zve::continuesCharacter(text[fits])) --fits;  // within a letter
    std::size_t next = std::min(fits + 1, text.size());
    while (next < text.size() && zve::continuesCharacter(text[next])) ++next;
    text.resize(widthOf(fits) + widthOf(next) <= 2 * width ? next : fits);
    return text;
}

}  // namespace

void Ruler::breakText(HDC dc, looks::Look& look, const RECT& rect) {
    // Rich texts come with their lines.
    if (look.font->font.escapement || !look.lines.empty()) return;
    const HFONT before = SelectObject(dc, fontOf(*look.font));
    TEXTMETRIC metrics;
    GetTextMetrics(dc, &metrics);
    const int width = rect.right - rect.left;
    const bool isJustified = look.textFlags & looks::kJustifiedText;
    const bool hasRoom = rect.bottom - rect.top >= metrics.tmHeight + metrics.tmHeight / 2;
    look.lineHeight = metrics.tmHeight;
    if (look.textFlags & DT_WORDBREAK && hasRoom) {
        look.lines =
            isJustified ? ParagraphsOf(dc, look, width) : BreakText(dc, look.text, width, look.textFlags);
    } else if (!(look.textFlags & (DT_RIGHT | looks::kNumberText))) {
        look.lines = BreakText(dc, look.text, width, look.textFlags | DT_SINGLELINE);
        if (GetTextExtent(dc, look.lines[0]).cx > width) look.lines[0] = Fitting(dc, look.lines[0], width);
        if (isJustified) look.lines[0] += '\n';
    }
    SelectObject(dc, before);
}

}  // namespace control
