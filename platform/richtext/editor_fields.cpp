#include "richtext/editor_fields.h"

#include <QAbstractTextDocumentLayout>
#include <QFontMetricsF>
#include <QTextBlock>
#include <algorithm>
#include <cstring>
#include <optional>

#include "richtext/qt_document.h"

namespace richtext {
namespace {

constexpr QChar kEnd(0x2060);  // takes no room, and lets no line end at it
constexpr QChar kRoom = QChar::ObjectReplacementCharacter;
constexpr int kRoomObject = QTextFormat::UserObject + 1;
// Of the room beside a field's letters
constexpr int kFieldWidth = QTextFormat::UserProperty + 3;  // in pixels; 0: as wide as its letters
constexpr int kShare = QTextFormat::UserProperty + 4;       // of what the letters leave
constexpr int kIsBefore = QTextFormat::UserProperty + 5;

QString NameOf(const QTextCharFormat& format) {
    return format.stringProperty(kFieldName);
}

int NumberOf(const QTextFormat& format) {
    return format.intProperty(kFieldNumber);
}

// 0: none
int NumberAt(const QTextDocument& document, int position) {
    if (position < 0 || document.characterAt(position) == QChar::ParagraphSeparator) return 0;
    return NumberOf(FormatAt(document, position));
}

// ---- Widths

double WidthOf(const QTextFragment& letters, QPaintDevice* device) {
    const QString text = WithoutEnds(letters.text());
    const QFont font = letters.charFormat().font();
    const QFontMetricsF metrics = device ? QFontMetricsF(font, device) : QFontMetricsF(font);
    return metrics.horizontalAdvance(text);
}

// Of the letters between this room and the field's other end.
double WidthOfLetters(const QTextDocument& document, int room, const QTextFormat& format) {
    const int field = NumberOf(format);
    QPaintDevice* device = document.documentLayout()->paintDevice();
    double width = 0;
    bool isCounting = !format.boolProperty(kIsBefore);
    const QTextBlock block = document.findBlock(room);
    for (auto each = block.begin(); !each.atEnd(); ++each) {
        const QTextFragment letters = each.fragment();
        const bool isRoom = letters.charFormat().objectType() == kRoomObject;
        if (letters.contains(room)) {
            if (isCounting) return width;
            isCounting = true;
            width = 0;
        } else if (isRoom || NumberOf(letters.charFormat()) != field) {
            if (letters.position() > room) return width;
            width = 0;
        } else {
            width += WidthOf(letters, device);
        }
    }
    return width;
}

// Qt finds the interface by its name; this is all that its own compiler would write.
class FieldRooms final : public QObject, public QTextObjectInterface {
  public:
    using QObject::QObject;

    void* qt_metacast(const char* name) override {
        if (std::strcmp(name, qobject_interface_iid<QTextObjectInterface*>()) == 0)
            return static_cast<QTextObjectInterface*>(this);
        return QObject::qt_metacast(name);
    }

    QSizeF intrinsicSize(QTextDocument* document, int position, const QTextFormat& format) override {
        const double letters = WidthOfLetters(*document, position, format);
        // There must be something to click at.
        const double least = letters > 0 || format.boolProperty(kLocked)
                                 ? 0
                                 : QFontMetricsF(format.toCharFormat().font()).averageCharWidth() * 2;
        const double left = format.doubleProperty(kFieldWidth) - letters;
        return {std::max(left * format.doubleProperty(kShare), least), 1};
    }

    void drawObject(QPainter*, const QRectF&, QTextDocument*, int, const QTextFormat&) override {}
};

void InsertRoom(QTextCursor& cursor, const Piece& piece, QTextCharFormat format, bool isBefore) {
    format.setObjectType(kRoomObject);
    format.setProperty(kFieldWidth, piece.width / kTwipsPerPixel);
    format.setProperty(kShare, piece.alignment == Alignment::Center ? 0.5 : 1.0);
    format.setProperty(kIsBefore, isBefore);
    cursor.insertText(QString(kRoom), format);
}

void InsertLetters(QTextCursor& cursor, const Piece& field, const QTextCharFormat& format) {
    const std::string_view text = field.text;
    std::size_t begin = 0;
    int number = 0;
    for (const std::size_t end : field.hiddenLineEnds) {
        cursor.insertText(ShownText(text.substr(begin, end - begin)), format);
        QTextCharFormat lineEnd = format;
        lineEnd.setProperty(kHiddenLineEnd, ++number);
        cursor.insertText(QStringLiteral(" "), lineEnd);
        begin = end + 1;
    }
    cursor.insertText(ShownText(text.substr(begin)), format);
}

// ---- Places

// A letter that only belongs to a field's end, and goes with what is in the field.
bool IsEnd(const QTextDocument& document, int position) {
    if (position < 0) return false;
    const QChar letter = document.characterAt(position);
    if (letter != kEnd && letter != kRoom) return false;
    const QTextCharFormat format = FormatAt(document, position);
    return !NameOf(format).isEmpty() && !format.boolProperty(kLocked);
}

bool IsLocked(const QTextDocument& document, int position) {
    return position >= 0 && !FieldAt(document, position).isEmpty() &&
           FormatAt(document, position).boolProperty(kLocked);
}

struct Range {
    int from;
    int to;
};

// The ends that lie around a place, one beside the other.
Range EndsAround(const QTextDocument& document, int position) {
    Range ends{position, position};
    while (IsEnd(document, ends.from - 1)) --ends.from;
    while (IsEnd(document, ends.to)) ++ends.to;
    return ends;
}

// The ends of the field beside a place that has nothing in it.
std::optional<Range> EmptyFieldAt(const QTextDocument& document, int position) {
    for (const int beside : {position - 1, position}) {
        if (!IsEnd(document, beside)) continue;
        const int field = NumberAt(document, beside);
        Range ends{beside, beside + 1};
        const auto isMore = [&](int at) { return IsEnd(document, at) && NumberAt(document, at) == field; };
        while (isMore(ends.from - 1)) --ends.from;
        while (isMore(ends.to)) ++ends.to;
        if (NumberAt(document, ends.from - 1) != field && NumberAt(document, ends.to) != field) return ends;
    }
    return std::nullopt;
}

void Select(QTextCursor& cursor, const Range& range) {
    cursor.setPosition(range.from);
    cursor.setPosition(range.to, QTextCursor::KeepAnchor);
}

// Neither a word nor the rest of a value goes on in the next field.
void KeepWithinField(QTextCursor& word, int field) {
    const QTextDocument& document = *word.document();
    const int step = word.position() < word.anchor() ? -1 : 1;
    int end = word.anchor();
    while (end != word.position() && NumberAt(document, step < 0 ? end - 1 : end) == field) end += step;
    word.setPosition(end, QTextCursor::KeepAnchor);
}

}  // namespace

void InsertField(QTextCursor& cursor, const Piece& piece, QTextCharFormat format) {
    static int made = 0;
    format.setProperty(kFieldName, QString::fromStdString(piece.field));
    format.setProperty(kFieldNumber, ++made);
    if (piece.locked) format.setProperty(kLocked, true);
    if (piece.hasLines) format.setProperty(kHasLines, true);
    const bool hasRoomBefore = piece.width && piece.alignment != Alignment::Left;
    const bool hasRoomBehind =
        piece.width ? piece.alignment != Alignment::Right : piece.text.empty() && !piece.locked;
    if (hasRoomBefore) {
        InsertRoom(cursor, piece, format, true);
        cursor.insertText(QString(kEnd), format);
    }
    InsertLetters(cursor, piece, format);
    if (hasRoomBehind) {
        cursor.insertText(QString(kEnd), format);
        InsertRoom(cursor, piece, format, false);
    }
    const bool isNothing = piece.text.empty() && !hasRoomBefore && !hasRoomBehind;
    if (!piece.locked || isNothing) cursor.insertText(QString(kEnd), format);
}

QString WithoutEnds(QString text) {
    return text.remove(kEnd).remove(kRoom);
}

QString FieldEndPattern() {
    return QLatin1Char('[') + kEnd + kRoom + QLatin1String("]*");
}

void KeepFieldWidths(QTextDocument& document) {
    document.documentLayout()->registerHandler(kRoomObject, new FieldRooms(&document));
}

QTextCharFormat FormatAt(const QTextDocument& document, int position) {
    QTextCursor cursor(document.findBlock(std::max(position, 0)));
    cursor.setPosition(std::clamp(position + 1, 0, document.characterCount() - 1));
    return cursor.charFormat();
}

QString FieldAt(const QTextDocument& document, int position) {
    if (position < 0 || document.characterAt(position) == QChar::ParagraphSeparator) return {};
    return NameOf(FormatAt(document, position));
}

bool HoldsLocked(const QTextCursor& selection) {
    for (int at = selection.selectionStart(); at < selection.selectionEnd(); ++at)
        if (IsLocked(*selection.document(), at)) return true;
    return false;
}

bool IsWithinValue(const QTextDocument& document, int position) {
    const int field = NumberAt(document, position);
    return field && field == NumberAt(document, position - 1) && !IsLocked(document, position);
}

void SelectWhole(QTextCursor& cursor) {
    const QTextDocument& document = *cursor.document();
    Range range{cursor.selectionStart(), cursor.selectionEnd()};
    while (IsLocked(document, range.from) &&
           NumberAt(document, range.from - 1) == NumberAt(document, range.from))
        --range.from;
    while (IsLocked(document, range.to - 1) &&
           NumberAt(document, range.to) == NumberAt(document, range.to - 1))
        ++range.to;
    if (const int field = NumberAt(document, range.from);
        field && field == NumberAt(document, range.to - 1)) {
        Range letters = range;
        while (letters.from < letters.to && IsEnd(document, letters.from)) ++letters.from;
        while (letters.from < letters.to && IsEnd(document, letters.to - 1)) --letters.to;
        return Select(cursor, letters.from < letters.to ? letters : range);
    }
    while (IsEnd(document, range.from - 1) && IsWithinValue(document, range.from)) --range.from;
    while (IsEnd(document, range.to) && IsWithinValue(document, range.to)) ++range.to;
    Select(cursor, range);
}

void SelectFields(QTextCursor& cursor) {
    const QTextDocument& document = *cursor.document();
    Range range{cursor.selectionStart(), cursor.selectionEnd()};
    const auto isWithin = [&](int position) {
        const int field = NumberAt(document, position);
        return field && NumberAt(document, position - 1) == field;
    };
    while (isWithin(range.from)) --range.from;
    while (isWithin(range.to)) ++range.to;
    if (range.from < range.to) Select(cursor, range);
}

void SelectWord(QTextCursor& cursor) {
    const QTextDocument& document = *cursor.document();
    const int place = cursor.position();
    cursor.select(QTextCursor::WordUnderCursor);
    if (!cursor.hasSelection()) return;
    const Range word{cursor.selectionStart(), cursor.selectionEnd()};
    const int letter = std::clamp(place, word.from, word.to - 1), field = NumberAt(document, letter);
    Range part{letter, letter + 1};
    while (part.from > word.from && NumberAt(document, part.from - 1) == field) --part.from;
    while (part.to < word.to && NumberAt(document, part.to) == field) ++part.to;
    Select(cursor, part);
}

bool LeadsBack(QTextCursor::MoveOperation way) {
    return way == QTextCursor::PreviousCharacter || way == QTextCursor::PreviousWord;
}

namespace {

// Of one letter only the place behind or before it: Qt knows how much of it goes. False: there is nothing.
bool FindRemoved(QTextCursor& cursor, QTextCursor::MoveOperation way) {
    const QTextDocument& document = *cursor.document();
    if (cursor.hasSelection()) return SelectWhole(cursor), true;
    if (const auto empty = EmptyFieldAt(document, cursor.position())) return Select(cursor, *empty), true;
    const Range ends = EndsAround(document, cursor.position());
    const int from = LeadsBack(way) ? ends.from : ends.to, first = LeadsBack(way) ? from - 1 : from;
    QTextCursor removed = cursor;
    removed.setPosition(from);
    if (!removed.movePosition(way, QTextCursor::KeepAnchor)) return false;
    cursor = removed;
    const bool isLetter = way == QTextCursor::PreviousCharacter || way == QTextCursor::NextCharacter;
    if (isLetter && !IsLocked(document, first)) return cursor.setPosition(from), true;
    const int field = NumberAt(document, first);
    const bool isWithin = field && field == NumberAt(document, from - 1);
    if (isWithin || way != QTextCursor::EndOfBlock) KeepWithinField(cursor, field);
    return SelectWhole(cursor), true;
}

}  // namespace

void Remove(QTextCursor& cursor, QTextCursor::MoveOperation way) {
    const QTextDocument& document = *cursor.document();
    if (!FindRemoved(cursor, way)) return;
    const bool isBefore = LeadsBack(way) && !cursor.hasSelection();
    const int removed = cursor.selectionStart() - isBefore, field = NumberAt(document, removed);
    const QTextCharFormat format = FormatAt(document, removed);
    if (isBefore)
        cursor.deletePreviousChar();
    else
        cursor.deleteChar();
    // What people type for a value's first letter is the value's, too.
    if (field && field == NumberAt(document, cursor.position())) cursor.setCharFormat(format);
}

namespace {

void LeaveField(QTextCursor& cursor, QTextCharFormat format) {
    for (const int property : {kFieldName, kFieldNumber, kLocked, kHasLines, kHiddenLineEnd})
        format.clearProperty(property);
    format.clearProperty(QTextFormat::ObjectType);
    cursor.setCharFormat(format);
}

}  // namespace

void PrepareInsertion(QTextCursor& cursor) {
    const QTextDocument& document = *cursor.document();
    QTextCharFormat format = cursor.charFormat();
    if (cursor.hasSelection()) {
        SelectWhole(cursor);
        format = FormatAt(document, cursor.selectionStart());
        cursor.removeSelectedText();
    }
    const int field = NumberAt(document, cursor.position() - 1);
    int end = cursor.position();
    while (field && NumberAt(document, end) == field) ++end;
    cursor.setPosition(end);
    LeaveField(cursor, format);
}

bool PrepareTyping(QTextCursor& cursor) {
    const QTextDocument& document = *cursor.document();
    if (cursor.hasSelection()) {
        SelectWhole(cursor);
        // Only what replaces letters within a field is part of one.
        const int field = NumberOf(cursor.charFormat());
        const bool isWithin = field == NumberAt(document, cursor.selectionStart());
        if (!HoldsLocked(cursor) && (!field || isWithin)) return true;
        const QTextCharFormat format = FormatAt(document, cursor.selectionStart());
        cursor.removeSelectedText();
        LeaveField(cursor, format);
        return true;
    }
    const int position = cursor.position();
    if (const auto ends = EmptyFieldAt(document, position)) {
        QTextCharFormat format = FormatAt(document, ends->from);
        format.clearProperty(QTextFormat::ObjectType);
        cursor.setPosition(ends->to - 1);
        cursor.setCharFormat(format);
        return true;
    }
    QTextCharFormat format = cursor.charFormat();
    const int field = NumberOf(format);
    if (!field) return true;
    const bool isInside = NumberAt(document, position) == field, isLocked = format.boolProperty(kLocked);
    if (isInside && isLocked && NumberAt(document, position - 1) == field) return false;
    const bool isBeside = isLocked || (!isInside && document.characterAt(position - 1) == kEnd);
    if (isBeside) LeaveField(cursor, format);
    return true;
}

}  // namespace richtext
