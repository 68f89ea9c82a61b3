#include <algorithm>
#include <string>
#include <vector>

#include "win32/gdi/device_context.h"
#include "win32/gdi/text_breaks.h"
#include "win32/text_marks.h"
#include "win32/text_width.h"

using namespace win32;

namespace {

constexpr std::string_view kEllipsis = "...";

struct TextLine {
    std::string text;
    // The letter that a "&" marks; npos for none.
    std::size_t marked = std::string::npos;
    int width = 0;
};

std::size_t CharacterLength(std::string_view text, std::size_t at) {
    std::size_t length = 1;
    while (at + length < text.size() && (static_cast<unsigned char>(text[at + length]) & 0xC0) == 0x80)
        ++length;
    return length;
}

bool IsMark(std::string_view text, std::size_t at) {
    constexpr std::string_view kBlanks = " \t\r\n";
    return text[at] == '&' && at + 1 < text.size() && kBlanks.find(text[at + 1]) == std::string_view::npos;
}

// Takes the marks out: "&&" is a "&", the last marked letter counts.
TextLine WithoutMarks(std::string_view text, UINT format) {
    TextLine line;
    if ((format & DT_NOPREFIX) || text.find('&') == std::string_view::npos) {
        line.text = text;
        return line;
    }
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (IsMark(text, i)) {
            ++i;
            if (text[i] != '&') line.marked = line.text.size();
        }
        line.text += text[i];
    }
    return line;
}

// What was below goes on in the one line, parted like words.
void JoinLines(TextLine* line) {
    std::string& text = line->text;
    for (std::size_t at = text.find_first_of("\r\n"); at != std::string::npos;
         at = text.find_first_of("\r\n", at)) {
        const bool isPair = text.compare(at, 2, "\r\n") == 0;
        text.replace(at, isPair ? 2 : 1, " ");
        if (isPair && line->marked != std::string::npos && line->marked > at) --line->marked;
    }
}

void ExpandTabs(TextLine* line, Font& font) {
    const int stop = kTabStop * std::max(font.metrics().tmAveCharWidth, 1);
    const int blank = std::max(font.width(" "), 1);
    for (std::size_t at = line->text.find('\t'); at != std::string::npos; at = line->text.find('\t', at)) {
        const int before = font.width(std::string_view(line->text).substr(0, at));
        const int blanks = std::max(1, (stop - before % stop + blank / 2) / blank);
        line->text.replace(at, 1, static_cast<std::size_t>(blanks), ' ');
        if (line->marked != std::string::npos && line->marked > at)
            line->marked += static_cast<std::size_t>(blanks) - 1;
    }
}

// Measures little more than the width: a text without blanks may go on for many pages.
bool IsWider(Font& font, std::string_view text, int width) {
    constexpr std::size_t kFirst = 256;
    for (std::size_t length = kFirst; length < text.size(); length *= 2) {
        const std::size_t rest = CharacterLength(text, length - 1) - 1;  // of the letter that ends there
        if (font.width(text.substr(0, length + rest)) > width) return true;
    }
    return font.width(text) > width;
}

// How many bytes of the text fit into the width, whole letters and at least one.
std::size_t FittingBytes(Font& font, std::string_view text, int width) {
    std::size_t fitting = LetterLength(text, 0);
    while (fitting < text.size()) {
        const std::size_t next = fitting + LetterLength(text, fitting);
        if (font.width(text.substr(0, next)) > width) break;
        fitting = next;
    }
    return fitting;
}

// The last one up to there; without one that place itself.
std::size_t BehindHyphen(std::string_view text, std::size_t end) {
    const std::size_t hyphen = text.rfind('-', end - 1);
    return hyphen == std::string_view::npos || hyphen == 0 ? end : hyphen + 1;
}

// What fits into a line beside the words that do: a part of the next one, where the language allows that, or
// of one that is wider than the line.
std::size_t FilledBytes(Font& font, std::string_view text, std::size_t words, int width) {
    const bool isTooWide = words > 0 && IsWider(font, text.substr(0, words), width);
    const std::size_t begin = isTooWide ? 0 : words;
    const bool maySplit = BeginsWithWordsWithoutBlanks(text.substr(begin));
    if (!isTooWide && !maySplit) return words;
    const std::size_t fitting = FittingBytes(font, text, width);
    std::size_t split = maySplit ? LastWordEnd(text, fitting) : 0;
    while (split > 0 && text[split - 1] == ' ') --split;
    if (split > begin) return split;
    return isTooWide ? BehindHyphen(text, fitting) : words;
}

// Breaks at blanks; a word that is wider than a line goes on in the next.
void BreakLine(const TextLine& line, Font& font, int width, std::vector<TextLine>* lines) {
    std::string_view rest = line.text;
    std::size_t offset = 0;
    do {
        std::size_t end = 0;
        while (end < rest.size()) {
            std::size_t word = rest.find_first_not_of(' ', end);
            word = word == std::string_view::npos ? rest.size() : rest.find(' ', word);
            if (word == std::string_view::npos) word = rest.size();
            if (end > 0 && IsWider(font, rest.substr(0, word), width)) break;
            end = word;
        }
        end = FilledBytes(font, rest, end, width);
        TextLine part{std::string(rest.substr(0, end))};
        if (line.marked != std::string::npos && line.marked >= offset && line.marked < offset + end)
            part.marked = line.marked - offset;
        lines->push_back(std::move(part));
        const std::size_t next = std::min(rest.find_first_not_of(' ', end), rest.size());
        offset += next;
        rest.remove_prefix(next);
    } while (!rest.empty());
}

void Shorten(TextLine* line, Font& font, int width) {
    if (font.width(line->text) <= width) return;
    const int room = width - font.width(kEllipsis);
    std::string_view text = line->text;
    const std::size_t fitting = room > 0 ? FittingBytes(font, text, room) : 0;
    line->text = std::string(text.substr(0, fitting)) + std::string(kEllipsis);
    if (line->marked != std::string::npos && line->marked >= fitting) line->marked = std::string::npos;
}

std::vector<TextLine> LayOut(std::string_view text, Font& font, int width, UINT format) {
    std::vector<TextLine> lines;
    while (true) {
        const std::size_t end =
            (format & DT_SINGLELINE) ? std::string_view::npos : text.find_first_of("\r\n");
        TextLine line = WithoutMarks(text.substr(0, end), format);
        if (format & DT_SINGLELINE) JoinLines(&line);
        ExpandTabs(&line, font);
        const bool breaks = (format & DT_WORDBREAK) && !(format & DT_SINGLELINE);
        if (breaks && font.width(line.text) > width)
            BreakLine(line, font, width, &lines);
        else
            lines.push_back(std::move(line));
        if (end == std::string_view::npos) break;
        text.remove_prefix(end + (text.substr(end, 2) == "\r\n" ? 2 : 1));
        if (text.empty()) break;
    }
    if ((format & DT_END_ELLIPSIS) && !(format & DT_CALCRECT)) Shorten(&lines.back(), font, width);
    for (TextLine& line : lines) line.width = font.width(line.text);
    return lines;
}

void FillGround(DeviceContext& context, POINT corner, int width) {
    const Font& font = *context.state.font;
    if (context.state.backgroundMode != OPAQUE || font.description().lfEscapement != 0) return;
    const int operation = std::exchange(context.state.operation, R2_COPYPEN);
    context.canvas->fill({corner.x, corner.y, corner.x + width, corner.y + font.metrics().tmHeight},
                         Brush{Brush::Kind::Solid, context.state.background, 0}, context.state);
    context.state.operation = operation;
}

void DrawCell(DeviceContext& context, POINT corner, std::string_view text, bool rightToLeft, int width) {
    FillGround(context, corner, width);
    context.canvas->text(corner, text, rightToLeft, context.state);
}

void DrawMark(DeviceContext& context, POINT corner, const TextLine& line) {
    Font& font = *context.state.font;
    const std::string_view text = line.text;
    const int left = corner.x + font.width(text.substr(0, line.marked));
    const int right = left + font.width(text.substr(line.marked, CharacterLength(text, line.marked)));
    const int y = corner.y + font.metrics().tmAscent + 1;
    const int operation = std::exchange(context.state.operation, R2_COPYPEN);
    context.canvas->fill({left, y, right, y + std::max(1, font.metrics().tmHeight / 16)},
                         Brush{Brush::Kind::Solid, context.state.textColor, 0}, context.state);
    context.state.operation = operation;
}

int LineLeft(const RECT& rect, int width, UINT format) {
    if (format & DT_CENTER) return rect.left + (rect.right - rect.left - width) / 2;
    return (format & DT_RIGHT) ? rect.right - width : rect.left;
}

}  // namespace

bool GetTextMetrics(HDC dc, TEXTMETRIC* metrics) {
    const DeviceContext* context = FindContext(dc);
    if (context) *metrics = context->state.font->metrics();
    return context != nullptr;
}

std::string GetTextFace(HDC dc) {
    const DeviceContext* context = FindContext(dc);
    return context ? context->state.font->face() : std::string();
}

SIZE GetTextExtent(HDC dc, std::string_view text) {
    const DeviceContext* context = FindContext(dc);
    if (!context) return {};
    Font& font = *context->state.font;
    return {font.width(text), font.metrics().tmHeight};
}

double GetTextWidth(HDC dc, std::string_view text) {
    const DeviceContext* context = FindContext(dc);
    return context ? context->state.font->exactWidth(text) : 0;
}

bool TextOut(HDC dc, int x, int y, std::string_view text) {
    DeviceContext* context = FindContext(dc);
    if (!context) return false;
    DrawCell(*context, {x, y}, text, false, context->state.font->width(text));
    return true;
}

std::vector<std::string> BreakText(HDC dc, std::string_view text, int width, UINT format) {
    std::vector<std::string> lines;
    if (const DeviceContext* context = FindContext(dc))
        for (TextLine& line : LayOut(text, *context->state.font, width, format))
            lines.push_back(std::move(line.text));
    return lines;
}

void DrawSpreadLine(HDC dc, std::string_view line, const RECT& rect) {
    DeviceContext* context = FindContext(dc);
    if (!context) return;
    const POINT corner{rect.left, rect.top};
    FillGround(*context, corner, rect.right - rect.left);
    context->canvas->spreadLine(corner, rect.right - rect.left, line, context->state);
}

int DrawText(HDC dc, std::string_view text, RECT* rect, UINT format) {
    DeviceContext* context = FindContext(dc);
    if (!context || !rect) return 0;
    Font& font = *context->state.font;
    const int lineHeight = font.metrics().tmHeight;
    const std::vector<TextLine> lines = LayOut(text, font, rect->right - rect->left, format);
    const int height = lineHeight * static_cast<int>(lines.size());

    if (format & DT_CALCRECT) {
        int widest = 0;
        for (const TextLine& line : lines) widest = std::max(widest, line.width);
        rect->right = rect->left + widest;
        rect->bottom = rect->top + height;
        return height;
    }

    int top = rect->top;
    if ((format & DT_SINGLELINE) && (format & DT_VCENTER)) top += (rect->bottom - rect->top - height) / 2;
    if ((format & DT_SINGLELINE) && (format & DT_BOTTOM)) top = rect->bottom - height;

    const RECT cell = OrderedRect(*rect);
    const auto kept = context->state.clip;
    const bool reachesOut = top < rect->top || top + height > rect->bottom ||
                            std::ranges::any_of(lines, [&](const TextLine& line) {
                                return line.width > rect->right - rect->left;
                            });
    const bool clips = !(format & DT_NOCLIP) && reachesOut;
    if (clips) IntersectClipRect(dc, rect->left, rect->top, rect->right, rect->bottom);
    int y = top;
    for (const TextLine& line : lines) {
        const POINT corner{LineLeft(cell, line.width, format), y};
        DrawCell(*context, corner, line.text, (format & DT_RTLREADING) != 0, line.width);
        if (line.marked < line.text.size()) DrawMark(*context, corner, line);
        y += lineHeight;
    }
    if (clips) {
        context->state.clip = kept;
        context->updateClip();
    }
    return top + height - rect->top;
}

std::string GetTextWithoutMarks(std::string_view text) {
    return WithoutMarks(text, 0).text;
}

bool HasMarkedLetter(std::string_view text) {
    return WithoutMarks(text, 0).marked != std::string::npos;
}

std::string GetUnmarkedText(std::string_view plain) {
    std::string text;
    for (const char c : plain) text.append(c == '&' ? 2 : 1, c);
    return text;
}
