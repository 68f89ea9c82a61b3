#include "richtext/document.h"

#include <QTextBoundaryFinder>
#include <algorithm>

namespace richtext {

void Layout::addTab(Tab tab) {
    const auto next = std::ranges::lower_bound(tabs, tab.position, {}, &Tab::position);
    if (next != tabs.end() && next->position == tab.position)
        *next = tab;
    else
        tabs.insert(next, tab);
}

Document ReadPlain(std::string_view text) {
    Document document;
    while (true) {
        const std::size_t end = std::min(text.find('\n'), text.size());
        std::string line(text.substr(0, end));
        std::erase(line, '\r');
        Paragraph& paragraph = document.emplace_back();
        if (!line.empty()) paragraph.pieces.emplace_back().text = std::move(line);
        if (end == text.size()) return document;
        text.remove_prefix(end + 1);
    }
}

// Behind blanks lines may always end, also before "!", which no other rule lets begin one.
std::vector<std::size_t> FindWordEnds(std::string_view text) {
    const QString letters = QString::fromUtf8(text.data(), static_cast<qsizetype>(text.size()));
    QTextBoundaryFinder finder(QTextBoundaryFinder::Line, letters);
    std::vector<std::size_t> ends;
    std::size_t bytes = 0;
    for (qsizetype next = 1; next <= letters.size(); ++next) {
        const char16_t unit = letters[next - 1].unicode();
        bytes += unit < 0x80 ? 1 : unit < 0x800 || QChar::isSurrogate(unit) ? 2 : 3;
        finder.setPosition(next);
        const bool isBehindBlanks = unit == u' ' && next < letters.size() && letters[next] != u' ';
        if (isBehindBlanks || finder.isAtBoundary()) ends.push_back(bytes);
    }
    return ends;
}

}  // namespace richtext
