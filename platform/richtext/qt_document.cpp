#include "richtext/qt_document.h"

#include <QBuffer>
#include <QLocale>
#include <QTextBlock>
#include <QUrl>
#include <algorithm>
#include <span>

#include "richtext/editor_fields.h"
#include "richtext/richtext.h"
#include "win32/gdi/qt_bridge.h"

namespace richtext {
namespace {

// What only the written text needs
constexpr int kPictureWords = QTextFormat::UserProperty + 8;
constexpr int kSpacing = QTextFormat::UserProperty + 9;
constexpr int kSpacingIsFactor = QTextFormat::UserProperty + 10;
constexpr int kPictureBytes = QTextFormat::UserProperty + 11;
constexpr int kPictureNumber =
    QTextFormat::UserProperty + 12;  // tells equal ones apart that stand side by side

// How many of a paragraph's tabs somebody set; the others stand where tabs do without that.
constexpr int kSetTabs = QTextFormat::UserProperty + 13;

QColor ColorOf(std::uint32_t color) {
    return {static_cast<int>(color & 0xFF), static_cast<int>(color >> 8 & 0xFF),
            static_cast<int>(color >> 16 & 0xFF)};
}

std::uint32_t NumberOf(const QColor& color) {
    return static_cast<std::uint32_t>(color.red() | color.green() << 8 | color.blue() << 16);
}

constexpr std::pair<Script, QTextCharFormat::VerticalAlignment> kScripts[] = {
    {Script::Super, QTextCharFormat::AlignSuperScript}, {Script::Sub, QTextCharFormat::AlignSubScript}};

QTextCharFormat CharFormat(const Format& format) {
    QTextCharFormat result;
    result.setFontFamilies({QString::fromStdString(format.face)});
    SetPointSize(result, format.halfPoints / 2.0);
    result.setFontWeight(format.bold ? QFont::Bold : QFont::Normal);
    result.setFontItalic(format.italic);
    result.setFontUnderline(format.underline);
    result.setFontStrikeOut(format.strikeOut);
    result.setForeground(ColorOf(format.color));
    if (format.background) result.setBackground(ColorOf(*format.background));
    for (const auto& [script, alignment] : kScripts)
        if (format.script == script) result.setVerticalAlignment(alignment);
    return result;
}

constexpr Qt::Alignment kAlignments[] = {Qt::AlignLeft, Qt::AlignHCenter, Qt::AlignRight, Qt::AlignJustify};
constexpr QTextOption::TabType kTabKinds[] = {QTextOption::LeftTab, QTextOption::CenterTab,
                                              QTextOption::RightTab, QTextOption::DelimiterTab};

QChar DecimalPoint() {
    return QLocale().decimalPoint().front();
}

Piece ReadPicture(const QTextDocument& document, const QTextImageFormat& format) {
    const QByteArray bytes = format.property(kPictureBytes).toByteArray();
    const bool isOfPage = bytes.isEmpty();
    Piece piece;
    if (isOfPage)
        piece =
            MakePicture(document.resource(QTextDocument::ImageResource, QUrl(format.name())).toByteArray());
    else
        piece.picture = bytes.toStdString();
    piece.format = ReadFormat(format);
    piece.pictureWords = format.stringProperty(kPictureWords).toStdString();
    const int width = qRound(format.width() * kTwipsPerPixel),
              height = qRound(format.height() * kTwipsPerPixel);
    if (width <= 0 && height <= 0) return piece;
    piece.width = std::max(width, 0);
    piece.height = std::max(height, 0);
    if (isOfPage) CompleteSize(piece);
    return piece;
}

void InsertPiece(QTextCursor& cursor, const Piece& piece) {
    if (!piece.picture.empty()) return InsertPicture(cursor, piece);
    const QTextCharFormat format = CharFormat(piece.format);
    if (piece.field.empty())
        cursor.insertText(ShownText(piece.text), format);
    else
        InsertField(cursor, piece, format);
}

// A field goes on over its ends, and has one format. `before`: the number of the field that the last letters
// belong to.
void ReadLetters(const QTextFragment& fragment, int before, std::vector<Piece>& pieces) {
    const QTextCharFormat format = fragment.charFormat();
    Piece piece;
    piece.field = format.stringProperty(kFieldName).toStdString();
    piece.locked = format.boolProperty(kLocked);
    piece.format = ReadFormat(format);
    QString text = fragment.text().replace(QChar::LineSeparator, QLatin1Char('\n'));
    if (!piece.field.empty()) text = WithoutEnds(text);
    piece.text = text.toStdString();
    if (format.hasProperty(kHiddenLineEnd) && text.startsWith(QLatin1Char(' '))) piece.hiddenLineEnds = {0};
    const bool goesOn = before && before == format.intProperty(kFieldNumber);
    if (!goesOn) return pieces.push_back(std::move(piece));
    Piece& field = pieces.back();
    if (field.text.empty()) return void(field = std::move(piece));
    if (!piece.hiddenLineEnds.empty()) field.hiddenLineEnds.push_back(field.text.size());
    field.text += piece.text;
}

}  // namespace

QString ShownText(std::string_view text) {
    return QString::fromUtf8(text).replace(QLatin1Char('\n'), QChar::LineSeparator);
}

void SetPointSize(QTextCharFormat& format, double points) {
    constexpr double kPixelsPerPoint = 96 / 72.0;
    const double pixels = points * kPixelsPerPoint;
    format.setFontPointSize(points);
    format.setFontLetterSpacingType(QFont::PercentageSpacing);
    format.setFontLetterSpacing(100 * pixels / std::max(qRound(pixels), 1));
}

Format ReadFormat(const QTextCharFormat& format) {
    constexpr double kSizes[] = {0.7, 0.8, 1, 1.2, 1.5, 2, 2.4};  // of headings and the like in web pages
    Format result;
    const QStringList faces = format.fontFamilies().toStringList();
    if (!faces.isEmpty()) result.face = faces.first().toStdString();
    if (format.fontPointSize() > 0)
        result.halfPoints = qRound(format.fontPointSize() * 2);
    else if (const int pixels = format.intProperty(QTextFormat::FontPixelSize); pixels > 0)
        result.halfPoints = qRound(pixels * kTwipsPerPixel / 10);
    else if (const int steps = format.intProperty(QTextFormat::FontSizeAdjustment))
        result.halfPoints = qRound(result.halfPoints * kSizes[std::clamp(steps + 2, 0, 6)]);
    result.bold = format.fontWeight() > QFont::Medium;
    result.italic = format.fontItalic();
    result.underline = format.fontUnderline();
    result.strikeOut = format.fontStrikeOut();
    for (const auto& [script, alignment] : kScripts)
        if (format.verticalAlignment() == alignment) result.script = script;
    if (format.hasProperty(QTextFormat::ForegroundBrush))
        result.color = NumberOf(format.foreground().color());
    if (format.hasProperty(QTextFormat::BackgroundBrush))
        result.background = NumberOf(format.background().color());
    return result;
}

QTextBlockFormat BlockFormat(const Layout& layout) {
    QTextBlockFormat result;
    result.setAlignment(kAlignments[static_cast<int>(layout.alignment)]);
    // Nothing begins beside the paper.
    const int left = std::max(layout.left, 0), begin = std::max(layout.left + layout.first, 0);
    result.setLeftMargin(left / kTwipsPerPixel);
    result.setRightMargin(layout.right / kTwipsPerPixel);
    result.setTextIndent((begin - left) / kTwipsPerPixel);
    result.setTopMargin(layout.before / kTwipsPerPixel);
    result.setBottomMargin(layout.after / kTwipsPerPixel);
    // Qt counts tabs from where the first line begins, also those that nobody set.
    QList<QTextOption::Tab> tabs;
    const auto add = [&](const Tab& tab) {
        tabs.append(
            {(tab.position - begin) / kTwipsPerPixel, kTabKinds[static_cast<int>(tab.kind)], DecimalPoint()});
    };
    std::ranges::for_each(layout.tabs, add);
    result.setProperty(kSetTabs, static_cast<int>(layout.tabs.size()));
    constexpr int kWidest = 32 * 2 * kUsualTab;
    const int last = layout.tabs.empty() ? 0 : layout.tabs.back().position;
    for (int next = (last / kUsualTab + 1) * kUsualTab; begin && next < kWidest; next += kUsualTab)
        add({next});
    result.setTabPositions(tabs);
    if (layout.beginsPage) result.setPageBreakPolicy(QTextFormat::PageBreak_AlwaysBefore);
    result.setProperty(kSpacing, layout.spacing);
    result.setProperty(kSpacingIsFactor, layout.spacingIsFactor);
    return result;
}

Layout ReadLayout(const QTextBlockFormat& format) {
    const auto twips = [](double pixels) { return qRound(pixels * kTwipsPerPixel); };
    Layout result;
    for (int i = 0; i < 4; ++i)
        if (format.alignment() & kAlignments[i]) result.alignment = static_cast<Alignment>(i);
    result.left = twips(format.leftMargin());
    result.right = twips(format.rightMargin());
    result.first = twips(format.textIndent());
    result.before = twips(format.topMargin());
    result.after = twips(format.bottomMargin());
    QList<QTextOption::Tab> tabs = format.tabPositions();
    if (format.hasProperty(kSetTabs)) tabs.resize(format.intProperty(kSetTabs));
    for (const QTextOption::Tab& tab : tabs) {
        const auto kind = std::ranges::find(kTabKinds, tab.type) - std::begin(kTabKinds);
        result.tabs.push_back({twips(tab.position) + result.left + result.first, static_cast<TabKind>(kind)});
    }
    result.beginsPage = format.pageBreakPolicy() & QTextFormat::PageBreak_AlwaysBefore;
    result.spacing = format.intProperty(kSpacing);
    result.spacingIsFactor = format.boolProperty(kSpacingIsFactor);
    return result;
}

Piece MakePicture(QByteArray bytes) {
    Piece piece;
    const QImage picture =
        win32::ReadPicture(std::string_view(bytes.data(), static_cast<std::size_t>(bytes.size())));
    if (picture.isNull()) return piece;
    // Other programs read these two from a text.
    if (!bytes.startsWith("\x89PNG") && !bytes.startsWith("\xFF\xD8")) {
        bytes.clear();
        QBuffer buffer(&bytes);
        picture.save(&buffer, "PNG");
    }
    piece.picture = bytes.toStdString();
    piece.width = qRound(picture.width() * kTwipsPerPixel);
    piece.height = qRound(picture.height() * kTwipsPerPixel);
    return piece;
}

void CompleteSize(Piece& picture) {
    if (picture.picture.empty() || (picture.width && picture.height)) return;
    const Piece own = MakePicture(QByteArray::fromStdString(picture.picture));
    if (own.picture.empty()) return;
    if (!picture.width)
        picture.width = picture.height ? MulDiv(own.width, picture.height, own.height) : own.width;
    if (!picture.height) picture.height = MulDiv(own.height, picture.width, own.width);
}

// Its bytes are part of its format: so they go wherever people copy it to, and are written as they came.
void InsertPicture(QTextCursor& cursor, const Piece& piece) {
    const QByteArray bytes = QByteArray::fromStdString(piece.picture);
    static int made = 0;
    QTextImageFormat format;
    format.merge(CharFormat(piece.format));  // of what is typed behind it, too
    format.setName(QStringLiteral("picture:%1").arg(qHash(bytes)));
    format.setProperty(kPictureBytes, bytes);
    format.setProperty(kPictureNumber, ++made);
    format.setProperty(kPictureWords, QString::fromStdString(piece.pictureWords));
    if (piece.width) format.setWidth(piece.width / kTwipsPerPixel);
    if (piece.height) format.setHeight(piece.height / kTwipsPerPixel);
    cursor.insertImage(format);
}

QImage FindPicture(const QTextDocument& document, const QString& name) {
    for (const QTextFormat& format : document.allFormats())
        if (format.isImageFormat() && format.toImageFormat().name() == name)
            return win32::ReadPicture(format.property(kPictureBytes).toByteArray().toStdString());
    return {};
}

void NamePicturesByBytes(QTextDocument& document) {
    const QString stands(QChar::ObjectReplacementCharacter);
    for (QTextCursor picture = document.find(stands); !picture.isNull();
         picture = document.find(stands, picture)) {
        QTextImageFormat format = picture.charFormat().toImageFormat();
        const auto bytes =
            QByteArray::fromStdString(MakePicture(format.property(kPictureBytes).toByteArray()).picture);
        const QByteArray kind = bytes.startsWith("\xFF\xD8") ? "jpeg" : "png";
        format.setName(QString::fromLatin1("data:image/" + kind + ";base64," + bytes.toBase64()));
        if (!bytes.isEmpty()) picture.setCharFormat(format);
    }
}

namespace {

// What the program does to a text is laid out once, and nobody undoes it.
class OneChange {
  public:
    explicit OneChange(QTextDocument& target)
        : cursor(&target), target_(target), undoes_(target.isUndoRedoEnabled()) {
        target.setUndoRedoEnabled(false);
        cursor.beginEditBlock();
    }
    ~OneChange() {
        cursor.endEditBlock();
        target_.setUndoRedoEnabled(undoes_);
        target_.setModified(false);
    }
    OneChange(const OneChange&) = delete;
    OneChange& operator=(const OneChange&) = delete;

    QTextCursor cursor;

  private:
    QTextDocument& target_;
    bool undoes_;
};

// The cursor stands in an empty paragraph, which becomes the first of them.
void InsertParagraphs(QTextCursor& cursor, std::span<const Paragraph> paragraphs) {
    for (const Paragraph& paragraph : paragraphs) {
        if (&paragraph != paragraphs.data()) cursor.insertBlock();
        cursor.setBlockFormat(BlockFormat(paragraph.layout));
        cursor.setBlockCharFormat(CharFormat(paragraph.format));
        for (const Piece& piece : paragraph.pieces) InsertPiece(cursor, piece);
    }
}

}  // namespace

void FillDocument(QTextDocument& target, const Document& source) {
    OneChange change(target);
    target.clear();
    InsertParagraphs(change.cursor, source);
}

void ChangeDocument(QTextDocument& target, const Document& source) {
    OneChange change(target);
    const Document now = ReadDocument(target);
    const std::size_t least = std::min(now.size(), source.size());
    std::size_t same = 0, sameAtEnd = 0;
    while (same < least && now[same] == source[same]) ++same;
    if (same == now.size() && same == source.size()) return;
    same = std::min(same, least - 1);  // one paragraph stays to begin with
    while (sameAtEnd + same + 1 < least && now.rbegin()[sameAtEnd] == source.rbegin()[sameAtEnd]) ++sameAtEnd;
    const QTextBlock last = target.findBlockByNumber(static_cast<int>(now.size() - sameAtEnd - 1));
    change.cursor.setPosition(target.findBlockByNumber(static_cast<int>(same)).position());
    change.cursor.setPosition(last.position() + last.length() - 1, QTextCursor::KeepAnchor);
    change.cursor.removeSelectedText();
    InsertParagraphs(change.cursor, std::span(source).subspan(same, source.size() - same - sameAtEnd));
}

Tab TabOfCell(Alignment alignment, int left, int right) {
    if (alignment == Alignment::Right) return {right, TabKind::Right};
    if (alignment == Alignment::Center) return {(left + right) / 2, TabKind::Center};
    return {left, TabKind::Left};
}

Document ReadDocument(const QTextDocument& source) {
    Document result;
    for (QTextBlock block = source.begin(); block.isValid(); block = block.next()) {
        Paragraph& paragraph = result.emplace_back();
        paragraph.layout = ReadLayout(block.blockFormat());
        paragraph.format = ReadFormat(block.charFormat());
        int field = 0;
        for (auto each = block.begin(); !each.atEnd(); ++each) {
            const QTextCharFormat format = each.fragment().charFormat();
            if (format.isImageFormat())
                paragraph.pieces.push_back(ReadPicture(source, format.toImageFormat()));
            else
                ReadLetters(each.fragment(), field, paragraph.pieces);
            field = format.intProperty(kFieldNumber);
        }
    }
    return result;
}

}  // namespace richtext
