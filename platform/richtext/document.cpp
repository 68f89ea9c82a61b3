#include "richtext/document.h"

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
