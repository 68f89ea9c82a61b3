#include "win32/gdi/text_breaks.h"

#include <QTextBoundaryFinder>
#include <algorithm>
#include <utility>

#include "ascii/utf8.h"
#include "win32/core/qt_values.h"

namespace win32 {
namespace {

// Thai, Lao, Burmese and Khmer; Chinese and Japanese with their signs, and letters beyond the first plane.
bool StandsWithoutBlanks(char32_t letter) {
    constexpr std::pair<char32_t, char32_t> kLetters[] = {
        {0x0E00, 0x0EFF}, {0x1000, 0x109F}, {0x1780, 0x17FF}, {0x2E80, 0xA4CF},   {0xD800, 0xDFFF},
        {0xF900, 0xFAFF}, {0xFE30, 0xFE4F}, {0xFF00, 0xFFEF}, {0x10000, 0x10FFFF}};
    return std::ranges::any_of(
        kLetters, [=](const auto& each) { return letter >= each.first && letter <= each.second; });
}

bool BelongTogether(char32_t before, char32_t after) {
    constexpr char32_t kJoiner = 0x200D;
    constexpr int kJoinsConsonants = 9;  // in the scripts of India
    const bool isSkin = after >= 0x1F3FB && after <= 0x1F3FF;
    return QChar::isMark(after) || isSkin || after == kJoiner || before == kJoiner ||
           QChar::combiningClass(before) == kJoinsConsonants;
}

}  // namespace

std::size_t LetterLength(std::string_view text, std::size_t at) {
    std::string_view rest = text.substr(at);
    char32_t last = ascii::readCharacter(rest);
    while (!rest.empty() && (rest.front() & 0x80)) {
        std::string_view next = rest;
        const char32_t letter = ascii::readCharacter(next);
        if (!BelongTogether(last, letter)) break;
        last = letter;
        rest = next;
    }
    return text.size() - at - rest.size();
}

bool BeginsWithWordsWithoutBlanks(std::string_view text) {
    constexpr std::size_t kMostBytes = 256;  // a text without blanks may be very long
    text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    text = text.substr(0, std::min(text.find(' '), kMostBytes));
    for (ascii::skipPlain(text); !text.empty(); ascii::skipPlain(text))
        if (StandsWithoutBlanks(ascii::readCharacter(text))) return true;
    return false;
}

std::size_t LastWordEnd(std::string_view text, std::size_t end) {
    if (end == text.size()) return end;
    const QString before = ToQString(text.substr(0, end));
    const QString letters = before + ToQString(text.substr(end, LetterLength(text, end)));
    QTextBoundaryFinder finder(QTextBoundaryFinder::Line, letters);
    finder.setPosition(before.size());
    qsizetype at = finder.isAtBoundary() ? finder.position() : finder.toPreviousBoundary();
    while (at > 0 && !StandsWithoutBlanks(letters[at - 1].unicode()) &&
           !StandsWithoutBlanks(letters[at].unicode()))
        at = finder.toPreviousBoundary();
    return at > 0 ? std::min(static_cast<std::size_t>(letters.left(at).toUtf8().size()), end) : 0;
}

}  // namespace win32
