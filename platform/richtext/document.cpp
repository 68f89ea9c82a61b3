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

void ShowFieldName(Piece& field) {
    field.text = '{' + field.field + '}';
    field.locked = true;
}

void ShowFieldNames(Document& document) {
    for (Paragraph& paragraph : document)
        for (Piece& piece : paragraph.pieces)
            if (!piece.field.empty()) ShowFieldName(piece);
}

std::vector<std::size_t> FindWordEnds(std::string_view text) {
    const QString letters = QString::fromUtf8(text.data(), static_cast<qsizetype>(text.size()));
    QTextBoundaryFinder finder(QTextBoundaryFinder::Line, letters);
    std::vector<std::size_t> ends;
    qsizetype counted = 0;
    for (std::size_t bytes = 0; finder.toNextBoundary() > 0; ends.push_back(bytes))
        for (; counted < finder.position(); ++counted) {
            const char16_t unit = letters[counted].unicode();
            bytes += unit < 0x80 ? 1 : unit < 0x800 || QChar::isSurrogate(unit) ? 2 : 3;
        }
    return ends;
}

Document WithoutValues(Document document) {
    for (Paragraph& paragraph : document) {
        std::vector<Piece>& pieces = paragraph.pieces;
        for (Piece& piece : pieces)
            if (!piece.field.empty()) piece.text.clear();
        // A value in two formats was one field.
        const auto isSame = [](const Piece& left, const Piece& right) {
            return !left.field.empty() && left.field == right.field;
        };
        pieces.erase(std::unique(pieces.begin(), pieces.end(), isSame), pieces.end());
    }
    return document;
}

}  // namespace richtext
