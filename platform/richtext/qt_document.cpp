#include "richtext/qt_document.h"

#include <QBuffer>
#include <QImage>
#include <QTextBlock>
#include <QTextCursor>
#include <QUrl>

namespace richtext {
namespace {

constexpr double kTwipsPerPixel = 15;  // a text document counts 96 pixels to the inch

QColor colorOf(std::uint32_t color) {
    return {static_cast<int>(color & 0xFF), static_cast<int>(color >> 8 & 0xFF),
            static_cast<int>(color >> 16 & 0xFF)};
}

std::uint32_t numberOf(const QColor& color) {
    return static_cast<std::uint32_t>(color.red() | color.green() << 8 | color.blue() << 16);
}

QTextCharFormat charFormat(const Format& format) {
    QTextCharFormat result;
    result.setFontFamilies({QString::fromStdString(format.face)});
    result.setFontPointSize(format.halfPoints / 2.0);
    result.setFontWeight(format.bold ? QFont::Bold : QFont::Normal);
    result.setFontItalic(format.italic);
    result.setFontUnderline(format.underline);
    result.setFontStrikeOut(format.strikeOut);
    result.setForeground(colorOf(format.color));
    if (format.background) result.setBackground(colorOf(*format.background));
    return result;
}

Format readFormat(const QTextCharFormat& format) {
    Format result;
    const QStringList faces = format.fontFamilies().toStringList();
    if (!faces.isEmpty()) result.face = faces.first().toStdString();
    if (format.fontPointSize() > 0) result.halfPoints = qRound(format.fontPointSize() * 2);
    result.bold = format.fontWeight() > QFont::Medium;
    result.italic = format.fontItalic();
    result.underline = format.fontUnderline();
    result.strikeOut = format.fontStrikeOut();
    if (format.hasProperty(QTextFormat::ForegroundBrush))
        result.color = numberOf(format.foreground().color());
    if (format.hasProperty(QTextFormat::BackgroundBrush))
        result.background = numberOf(format.background().color());
    return result;
}

constexpr Qt::Alignment kAlignments[] = {Qt::AlignLeft, Qt::AlignHCenter, Qt::AlignRight, Qt::AlignJustify};

QTextBlockFormat blockFormat(const Layout& layout) {
    QTextBlockFormat result;
    result.setAlignment(kAlignments[static_cast<int>(layout.alignment)]);
    result.setLeftMargin(layout.left / kTwipsPerPixel);
    result.setRightMargin(layout.right / kTwipsPerPixel);
    result.setTextIndent(layout.first / kTwipsPerPixel);
    result.setTopMargin(layout.before / kTwipsPerPixel);
    result.setBottomMargin(layout.after / kTwipsPerPixel);
    QList<QTextOption::Tab> tabs;
    for (const int tab : layout.tabs) tabs.append({tab / kTwipsPerPixel, QTextOption::LeftTab});
    result.setTabPositions(tabs);
    if (layout.beginsPage) result.setPageBreakPolicy(QTextFormat::PageBreak_AlwaysBefore);
    return result;
}

Layout readLayout(const QTextBlockFormat& format) {
    const auto twips = [](double pixels) { return qRound(pixels * kTwipsPerPixel); };
    Layout result;
    for (int i = 0; i < 4; ++i)
        if (format.alignment() & kAlignments[i]) result.alignment = static_cast<Alignment>(i);
    result.left = twips(format.leftMargin());
    result.right = twips(format.rightMargin());
    result.first = twips(format.textIndent());
    result.before = twips(format.topMargin());
    result.after = twips(format.bottomMargin());
    for (const QTextOption::Tab& tab : format.tabPositions()) result.tabs.push_back(twips(tab.position));
    result.beginsPage = format.pageBreakPolicy() & QTextFormat::PageBreak_AlwaysBefore;
    return result;
}

void insertPicture(QTextCursor& cursor, const Piece& piece) {
    const QByteArray bytes = QByteArray::fromStdString(piece.picture);
    static int made = 0;
    const QUrl name(QStringLiteral("picture:%1").arg(++made));
    // The bytes themselves: Qt shows them, and they are written as they came.
    cursor.document()->addResource(QTextDocument::ImageResource, name, bytes);
    QTextImageFormat format;
    format.setName(name.toString());
    if (piece.width) format.setWidth(piece.width / kTwipsPerPixel);
    if (piece.height) format.setHeight(piece.height / kTwipsPerPixel);
    cursor.insertImage(format);
}

Piece readPicture(const QTextDocument& document, const QTextImageFormat& format) {
    Piece piece;
    piece.format = readFormat(format);
    const QVariant resource = document.resource(QTextDocument::ImageResource, QUrl(format.name()));
    QByteArray bytes = resource.toByteArray();
    if (bytes.isEmpty()) {  // pasted from elsewhere
        QBuffer buffer(&bytes);
        resource.value<QImage>().save(&buffer, "PNG");
    }
    piece.picture = bytes.toStdString();
    piece.width = qRound(format.width() * kTwipsPerPixel);
    piece.height = qRound(format.height() * kTwipsPerPixel);
    return piece;
}

Piece readPiece(const QTextFragment& fragment) {
    Piece piece;
    const QTextCharFormat format = fragment.charFormat();
    piece.text = fragment.text().replace(QChar::LineSeparator, QLatin1Char('\n')).toStdString();
    piece.format = readFormat(format);
    piece.field = format.stringProperty(kFieldName).toStdString();
    piece.locked = format.boolProperty(kLocked);
    return piece;
}

}  // namespace

void FillDocument(QTextDocument& target, const Document& source) {
    target.setUndoRedoEnabled(false);
    target.clear();
    QTextCursor cursor(&target);
    for (std::size_t i = 0; i < source.size(); ++i) {
        const Paragraph& paragraph = source[i];
        if (i) cursor.insertBlock();
        cursor.setBlockFormat(blockFormat(paragraph.layout));
        cursor.setBlockCharFormat(charFormat(paragraph.format));
        for (const Piece& piece : paragraph.pieces) {
            if (!piece.picture.empty()) {
                insertPicture(cursor, piece);
                continue;
            }
            QTextCharFormat format = charFormat(piece.format);
            if (!piece.field.empty()) format.setProperty(kFieldName, QString::fromStdString(piece.field));
            if (piece.locked) format.setProperty(kLocked, true);
            cursor.insertText(
                QString::fromStdString(piece.text).replace(QLatin1Char('\n'), QChar::LineSeparator), format);
        }
    }
    target.setUndoRedoEnabled(true);
    target.setModified(false);
}

Document ReadDocument(const QTextDocument& source) {
    Document result;
    for (QTextBlock block = source.begin(); block.isValid(); block = block.next()) {
        Paragraph& paragraph = result.emplace_back();
        paragraph.layout = readLayout(block.blockFormat());
        paragraph.format = readFormat(block.charFormat());
        for (auto each = block.begin(); !each.atEnd(); ++each) {
            const QTextCharFormat format = each.fragment().charFormat();
            paragraph.pieces.push_back(format.isImageFormat() ? readPicture(source, format.toImageFormat())
                                                              : readPiece(each.fragment()));
        }
    }
    return result;
}

}  // namespace richtext
