#include "looks/cut_text.h"

#include <algorithm>
#include <optional>

#include "ascii/ascii.h"
#include "ascii/utf8.h"
#include "engine/format/display_format.h"
#include "engine/property/letter_case.h"
#include "engine/property/letters.h"
#include "looks/canvas.h"
#include "looks/number_text.h"

namespace looks {

namespace {

struct Number {
    std::size_t begin, end;
};
std::optional<Number> NumberCutAt(std::size_t cut, std::string_view line) {
    constexpr std::string_view kDigits = "0123456789";
    const std::string inNumbers = std::string("0123456789.,:/'-") + zve::formatSettings().thousandsSeparator;
    const std::size_t begin = cut ? line.find_last_not_of(inNumbers, cut - 1) + 1 : 0;
    const std::size_t end = std::min(line.find_first_not_of(inNumbers, cut), line.size());
    const std::string_view number = line.substr(begin, end - begin);
    if (number.find_first_of(kDigits) >= cut - begin || number.find_last_of(kDigits) < cut - begin)
        return std::nullopt;
    return Number{begin, end};
}

bool HasWords(std::string_view text) {
    while (!text.empty())
        if (zve::isLetter(ascii::readCharacter(text))) return true;
    return false;
}

// How much of a line shows from that end on.
std::size_t BytesWithin(HDC dc, std::string_view line, int width, bool isRightEnd) {
    const auto splitsLetter = [&](std::size_t length) {
        const std::size_t edge = isRightEnd ? line.size() - length : length;
        return edge < line.size() && zve::continuesCharacter(line[edge]);
    };
    const auto widthOf = [&](std::size_t length) {
        return GetTextExtent(dc, line.substr(isRightEnd ? line.size() - length : 0, length)).cx;
    };
    std::size_t fits = 0, tooMuch = line.size() + 1;
    while (fits + 1 < tooMuch) {
        const std::size_t middle = (fits + tooMuch) / 2;
        (widthOf(middle) <= width ? fits : tooMuch) = middle;
    }
    while (splitsLetter(fits)) --fits;
    std::size_t next = std::min(fits + 1, line.size());
    while (splitsLetter(next)) ++next;
    return widthOf(fits) + widthOf(next) <= 2 * width ? next : fits;
}

// What is missing says no more: blanks that databases add, or the rest of a line of "_".
bool OnlyGoesOn(std::string_view line, std::size_t shown) {
    constexpr std::string_view kRules = "_-=*";
    const char last = shown ? line[shown - 1] : ' ';
    return line.find_first_not_of(kRules.find(last) == kRules.npos ? ' ' : last, shown) == line.npos;
}

// Half of an "l" or of a dot is less than a person sees missing, while the sign takes three letters.
bool MissesHardlyAnything(HDC dc, std::string_view line, int width) {
    const SIZE size = GetTextExtent(dc, line);
    return size.cx <= width + size.cy / 6;
}

// With the sign that more follows; empty where it would leave no letter.
std::string Marked(HDC dc, std::string_view line, int width, UINT textFlags) {
    constexpr std::string_view kSign = "...", kFromRight = "\u200F";
    std::string shown =
        BreakText(dc, std::string(line).append(kSign), width, DT_SINGLELINE | DT_NOPREFIX | DT_END_ELLIPSIS)
            .front();
    constexpr int kRounding = 1;
    if (GetTextExtent(dc, shown).cx > width + kRounding) return "";
    const std::size_t cut = shown.size() - kSign.size();
    const auto number = textFlags & kComputedText ? NumberCutAt(cut, line) : std::nullopt;
    const std::size_t end = line.substr(0, number ? number->begin : cut).find_last_not_of(" .") + 1;
    if (!end && !line.empty() && !number) return "";
    shown = std::string(line.substr(0, end)).append(kSign);
    return zve::endsFromRight(shown) ? shown.append(kFromRight) : shown;
}

std::vector<std::string> ParagraphsOf(HDC dc, std::string_view text, int width, UINT format) {
    std::vector<std::string> lines;
    while (!text.empty()) {
        const std::size_t end = std::min(text.find('\n'), text.size());
        const std::string_view paragraph = text.substr(0, end - (end && text[end - 1] == '\r'));
        for (std::string& line : BreakText(dc, paragraph, width, format)) lines.push_back(std::move(line));
        lines.back() += '\n';
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return lines;
}

bool SaysSomething(std::string_view line) {
    return line.find_first_not_of(" \n") != line.npos;
}

}  // namespace

std::string LineWithin(HDC dc, std::string line, int width, UINT textFlags) {
    if (GetTextExtent(dc, line).cx <= width) return line;
    const bool isMarked = textFlags & DT_END_ELLIPSIS, isRightEnd = textFlags & DT_RIGHT && !isMarked;
    const std::string_view letters = std::string_view(line).substr(0, line.find_last_not_of(' ') + 1);
    const bool losesDigit = isMarked && EndsInDigit(letters) && !FitsWithCloserDigits(dc, letters, width);
    if (isMarked && !losesDigit && MissesHardlyAnything(dc, letters, width)) return std::string(letters);
    std::size_t shown = BytesWithin(dc, line, width, isRightEnd);
    if (losesDigit) shown = std::min(shown, letters.size() - 1);
    if (shown == line.size()) return line;
    if (!isMarked) return isRightEnd ? line.substr(line.size() - shown) : line.substr(0, shown);
    if (OnlyGoesOn(line, shown)) return line.substr(0, shown);
    const auto number = NumberCutAt(shown, line);
    const bool isNumber = number && textFlags & kComputedText && !HasWords(line);
    if (!isNumber)
        if (std::string marked = Marked(dc, line, width, textFlags); !marked.empty()) return marked;
    if (number)
        std::replace_if(line.begin() + static_cast<std::ptrdiff_t>(number->begin),
                        line.begin() + static_cast<std::ptrdiff_t>(number->end), ascii::isDigit, '#');
    return line.substr(0, shown);
}

std::vector<std::string> LinesWithin(HDC dc, std::string_view text, const SIZE& place, UINT textFlags) {
    TEXTMETRIC metrics;
    GetTextMetrics(dc, &metrics);
    text = WhatCanShow(text, place);
    const bool isJustified = textFlags & kJustifiedText;
    const UINT format = textFlags & ~(kJustifiedText | DT_END_ELLIPSIS);
    // Half a line shows whole.
    const int room = (place.cy + (metrics.tmHeight + 1) / 2) / metrics.tmHeight;
    if (!(textFlags & DT_WORDBREAK) || room < 2) {
        const std::string line = BreakText(dc, text, place.cx, format | DT_SINGLELINE).front();
        return {LineWithin(dc, line, place.cx, textFlags) + (isJustified ? "\n" : "")};
    }
    std::vector<std::string> lines =
        isJustified ? ParagraphsOf(dc, text, place.cx, format) : BreakText(dc, text, place.cx, format);
    const auto end = lines.begin() + std::min<std::ptrdiff_t>(std::ssize(lines), room);
    const bool isCut = std::any_of(end, lines.end(), SaysSomething);
    lines.erase(end, lines.end());
    if (!isCut || !(textFlags & DT_END_ELLIPSIS)) return lines;
    // Where only its upper half shows, the sign wouldn't. On paper all of it does.
    const int whole =
        textFlags & DT_NOCLIP ? room : std::max((place.cy + metrics.tmDescent) / metrics.tmHeight, 1);
    lines.resize(static_cast<std::size_t>(std::min(whole, room)));
    std::string& last = lines.back();
    const bool endsParagraph = last.ends_with('\n');
    std::string marked =
        Marked(dc, std::string_view(last).substr(0, last.size() - endsParagraph), place.cx, textFlags);
    if (!marked.empty()) last = std::move(marked) + (endsParagraph ? "\n" : "");
    return lines;
}

// No letter is narrower or lower than a pixel.
std::string_view WhatCanShow(std::string_view text, const SIZE& place) {
    constexpr std::size_t kBytesOfLetter = 4, kAround = 64;
    const std::size_t width = static_cast<std::size_t>(place.cx) + kAround,
                      height = static_cast<std::size_t>(place.cy) + kAround;
    std::size_t most = kBytesOfLetter * width * height;
    if (text.size() <= most) return text;
    while (most > 0 && zve::continuesCharacter(text[most])) --most;
    return text.substr(0, most);
}

}  // namespace looks
