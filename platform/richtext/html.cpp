// Texts of browsers and other programs that write web pages.
#include <QAbstractTextDocumentLayout>
#include <QTextBlock>
#include <QTextList>
#include <QTextTable>
#include <QUrl>
#include <algorithm>

#include "richtext/qt_document.h"

namespace richtext {
namespace {

// What stands before the text of a list's item: a bullet, or "3."
std::string MarkOf(const QTextBlock& item) {
    constexpr QTextListFormat::Style kBullets[] = {QTextListFormat::ListDisc, QTextListFormat::ListCircle,
                                                   QTextListFormat::ListSquare};
    const QTextList& list = *item.textList();
    // Discs, circles and squares all become one bullet; other styles take the text that Qt has
    // counted for the item.
    const bool hasBullet = std::ranges::find(kBullets, list.format().style()) != std::end(kBullets);
    return hasBullet ? "\u2022" : list.itemText(item).toStdString();
}

void AddMark(const QTextBlock& item, Paragraph& paragraph) {
    constexpr int kStep = 360;
    Piece mark;
    mark.text = MarkOf(item) + '\t';
    // The mark looks like the first letters of the item, or like the empty paragraph where there
    // are none.
    mark.format = paragraph.pieces.empty() ? paragraph.format : paragraph.pieces.front().format;
    paragraph.pieces.insert(paragraph.pieces.begin(), std::move(mark));
    paragraph.layout.left += kStep * std::max(item.textList()->format().indent(), 1);
    paragraph.layout.first = -kStep;
    paragraph.layout.addTab({paragraph.layout.left});
}

struct Place {
    const QTextTable* table = nullptr;  // null: beside all tables
    int row = 0;
    int column = 0;
};

Place PlaceOf(const QTextBlock& block) {
    const QTextCursor cursor(block);
    const QTextTable* table = cursor.currentTable();
    if (!table) return {};
    const QTextTableCell cell = table->cellAt(cursor);
    return {table, cell.row(), cell.column()};
}

void AddTab(Paragraph& row, const QTextBlock& first, const QTextBlock& cell, Alignment alignment) {
    const QAbstractTextDocumentLayout& layout = *cell.document()->documentLayout();
    // Places count from the row's first block, so the table's own distance from the page's edge
    // doesn't go into the tabs.
    const double begin = layout.blockBoundingRect(first).left();
    const QRectF place = layout.blockBoundingRect(cell).translated(-begin, 0);
    row.layout.addTab(
        TabOfCell(alignment, qRound(place.left() * kTwipsPerPixel), qRound(place.right() * kTwipsPerPixel)));
}

// Only the pieces move over. The row keeps the layout of its first paragraph, apart from the tabs
// that AddTab puts in.
void Join(Paragraph& row, Paragraph&& more, char separator) {
    Piece& gap = row.pieces.emplace_back();
    gap.format = row.format;
    gap.text = separator;
    std::ranges::move(more.pieces, std::back_inserter(row.pieces));
}

}  // namespace

namespace {

// Whatever else a page names isn't opened: a file of this computer, which may never end, or one of another.
class Page final : public QTextDocument {
  protected:
    QVariant loadResource(int type, const QUrl& name) override {
        const QByteArray address = name.toEncoded();
        // 0 if there is no comma, as indexOf gives -1; such an address has no data. Otherwise what
        // stands before it tells how to decode the rest: "data:image/png;base64," leads to base64,
        // any other beginning only to percent signs.
        const qsizetype begin = address.indexOf(',') + 1;
        if (type != ImageResource || name.scheme() != QLatin1String("data") || begin == 0) return {};
        const QByteArray data = QByteArray::fromPercentEncoding(address.sliced(begin));
        return address.first(begin).endsWith(";base64,") ? QByteArray::fromBase64(data) : data;
    }
};

}  // namespace

// A row of a table is a line, with tabs between its cells.
Document ReadHtml(std::string_view html) {
    constexpr int kLineWidth = 9000;  // of most letters
    const Format usual;
    Page page;
    page.setDefaultFont(QFont(QString::fromStdString(usual.face), usual.halfPoints / 2));
    // Has to be set before the cells' places are asked for: AddTab reads them from this page's
    // layout.
    page.setTextWidth(kLineWidth / kTwipsPerPixel);
    page.setHtml(QString::fromUtf8(html.data(), static_cast<qsizetype>(html.size())));
    Document read = ReadDocument(page), result;
    Place last;
    QTextBlock block = page.begin(), firstOfRow;
    // The block moves along with the paragraphs, which relies on ReadDocument giving one paragraph
    // for each block, in the same order.
    for (Paragraph& paragraph : read) {
        if (block.textList()) AddMark(block, paragraph);
        const Place place = PlaceOf(block);
        // A row with "a" in one cell and the paragraphs "b" and "c" in the next becomes "a\tb\nc",
        // with one tab stop for the second cell. Beside tables the pointer is null, so each
        // paragraph there stays a line of its own.
        if (place.table && place.table == last.table && place.row == last.row) {
            const bool isSameCell = place.column == last.column;
            if (!isSameCell) AddTab(result.back(), firstOfRow, block, paragraph.layout.alignment);
            Join(result.back(), std::move(paragraph), isSameCell ? '\n' : '\t');
        } else {
            firstOfRow = block;
            result.push_back(std::move(paragraph));
        }
        last = place;
        block = block.next();
    }
    return result;
}

}  // namespace richtext
