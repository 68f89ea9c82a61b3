#include "looks/number_text.h"

#include <algorithm>

#include "ascii/ascii.h"
#include "engine/format/display_format.h"
#include "engine/property/letter_case.h"
#include "win32/text_width.h"

namespace looks {

std::string NumberWithin(HDC dc, const std::string& number, int width) {
    constexpr double kMost = 1.1;  // of its place: closer digits would touch each other
    if (GetTextExtent(dc, number).cx <= kMost * width) return number;
    const int signs = std::max(static_cast<int>(width / std::max(GetTextWidth(dc, "#"), 1.0)), 1);
    return std::string(static_cast<std::size_t>(signs), '#');
}

namespace {

void HideNumberThatIsCutAt(std::size_t cut, std::string& line) {
    constexpr std::string_view kDigits = "0123456789";
    const std::string inNumbers = std::string("0123456789.,:/'-") + zve::formatSettings().thousandsSeparator;
    const std::size_t begin = cut ? line.find_last_not_of(inNumbers, cut - 1) + 1 : 0;
    const std::size_t end = std::min(line.find_first_not_of(inNumbers, cut), line.size());
    const std::string_view number = std::string_view(line).substr(begin, end - begin);
    if (number.find_first_of(kDigits) >= cut - begin || number.find_last_of(kDigits) < cut - begin) return;
    std::replace_if(line.begin() + static_cast<std::ptrdiff_t>(begin),
                    line.begin() + static_cast<std::ptrdiff_t>(end), ascii::isDigit, '#');
}

}  // namespace

std::string LineWithin(HDC dc, std::string line, int width, UINT textFlags) {
    if (GetTextExtent(dc, line).cx <= width) return line;
    const bool isRightEnd = textFlags & DT_RIGHT;
    const auto part = [&](std::size_t length) {
        return std::string_view(line).substr(isRightEnd ? line.size() - length : 0, length);
    };
    const auto splitsLetter = [&](std::size_t length) {
        const std::size_t edge = isRightEnd ? line.size() - length : length;
        return edge < line.size() && zve::continuesCharacter(line[edge]);
    };
    const auto widthOf = [&](std::size_t length) { return GetTextExtent(dc, part(length)).cx; };
    std::size_t fits = 0, tooMuch = line.size() + 1;
    while (fits + 1 < tooMuch) {
        const std::size_t middle = (fits + tooMuch) / 2;
        (widthOf(middle) <= width ? fits : tooMuch) = middle;
    }
    while (splitsLetter(fits)) --fits;
    std::size_t next = std::min(fits + 1, line.size());
    while (splitsLetter(next)) ++next;
    const std::size_t shown = widthOf(fits) + widthOf(next) <= 2 * width ? next : fits;
    if (textFlags & kComputedText) HideNumberThatIsCutAt(isRightEnd ? line.size() - shown : shown, line);
    return std::string(part(shown));
}

}  // namespace looks
