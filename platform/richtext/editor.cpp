#include "richtext/editor.h"

#include <QBuffer>
#include <QClipboard>
#include <QFile>
#include <QFileInfo>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QMimeData>
#include <QPainter>
#include <QScrollBar>
#include <QTextBlock>
#include <QTextDocumentFragment>
#include <QtMath>
#include <algorithm>
#include <map>

#include "richtext/editor_fields.h"
#include "richtext/fields.h"
#include "richtext/qt_document.h"
#include "runtime/xml/encoding.h"
#include "win32/gdi/qt_bridge.h"

namespace richtext {
namespace {

constexpr int kMargin = 8;

}  // namespace

Editor::Editor(const CREATESTRUCT& create, QWidget* parent) : QTextEdit(parent) {
    setFrameShape(create.style & WS_BORDER ? StyledPanel : NoFrame);
    setTabChangesFocus(false);
    setTabStopDistance(kUsualTab / kTwipsPerPixel);
    setReadOnly(create.style & ES_READONLY);
    document()->setDocumentMargin(kMargin);
    KeepFieldWidths(*document());
    // Letters are as wide as on paper, so that lines end where they end there.
    document()->setUseDesignMetrics(true);
    QFont letters = document()->defaultFont();
    letters.setHintingPreference(QFont::PreferNoHinting);
    letters.setKerning(false);
    letters.setLetterSpacing(QFont::PercentageSpacing, 100);  // single ones, as on paper
    letters.setStyleStrategy(QFont::PreferNoShaping);
    document()->setDefaultFont(letters);
    FillDocument(*document(), Document(1));  // an empty text has a font, too
    QObject::connect(document(), &QTextDocument::contentsChange, this,
                     [this](int from, int, int added) { joinLetters(from, from + added); });
    QObject::connect(this, &QTextEdit::textChanged, this, [this] { reportCommand(EN_CHANGE); });
    const auto reportLook = [this] { reportCommand(RTCN_LOOK); };
    QObject::connect(this, &QTextEdit::cursorPositionChanged, this, reportLook);
    QObject::connect(this, &QTextEdit::currentCharFormatChanged, this, reportLook);
    if (create.style & ES_OWNERUNDO) setUndoRedoEnabled(false);
}

// From the first one on all are shaped.
void Editor::joinLetters(int from, int to) {
    QFont letters = document()->defaultFont();
    if (!(letters.styleStrategy() & QFont::PreferNoShaping)) return;
    for (QTextBlock block = document()->findBlock(from); block.isValid() && block.position() <= to;
         block = block.next())
        if (!win32::IsOfSingleLetters(block.text())) {
            letters.setStyleStrategy(QFont::PreferDefault);
            return document()->setDefaultFont(letters);
        }
}

void Editor::created() {
    win32::WatchPart(handle(), viewport());
}

QString Editor::text() const {
    return WithoutEnds(toPlainText());
}

void Editor::setText(const QString& text) {
    show(ReadPlain(text.toStdString()));
}

namespace {

// Who was behind what changed stays there, so that what he types next lands where he left off.
int PlaceInChanged(int position, const QString& before, const QString& after) {
    const auto same = std::ranges::mismatch(before, after).in1 - before.begin();
    if (position < same || position == 0) return position;
    const auto room = std::min(before.size(), after.size()) - same;
    const auto end = std::mismatch(before.rbegin(), before.rbegin() + room, after.rbegin()).first;
    const qsizetype sameAtEnd = end - before.rbegin(), behind = before.size() - position;
    const auto place =
        behind <= sameAtEnd ? after.size() - behind : std::min<qsizetype>(position, after.size() - sameAtEnd);
    return static_cast<int>(place);
}

}  // namespace

void Editor::show(const Document& document, Shows shows) {
    copied_.clear();
    const int anchor = textCursor().anchor(), position = textCursor().position();
    const QString before = this->document()->toRawText();
    const int scrolled = verticalScrollBar()->value();
    {
        const QSignalBlocker quiet(this);
        ChangeDocument(*this->document(), document);
    }
    const QString after = this->document()->toRawText();
    // Who takes back how some words look still has them selected, and reads on there.
    const bool hasSameWords = before == after;
    const int place = PlaceInChanged(position, before, after);
    QTextCursor cursor(this->document());
    cursor.setPosition(hasSameWords ? anchor : place);
    cursor.setPosition(place, QTextCursor::KeepAnchor);
    setTextCursor(cursor);
    if (shows == Shows::Same || hasSameWords)
        verticalScrollBar()->setValue(scrolled);
    else
        showBeginning();
}

// In a window that was too low for a line, the text was scrolled to show the cursor's.
void Editor::showBeginning() {
    if (textCursor().atStart()) verticalScrollBar()->setValue(0);
}

void Editor::resizeEvent(QResizeEvent* event) {
    wrap();
    QTextEdit::resizeEvent(event);
    showBeginning();
}

void Editor::focusChanged(bool gained) {
    reportCommand(gained ? EN_SETFOCUS : EN_KILLFOCUS);
}

// ---- Formats

// Of a selection its first letter's: the caret may stand in another line behind it.
Format Editor::format() const {
    const QTextCursor cursor = textCursor();
    return ReadFormat(cursor.hasSelection() ? FormatAt(*document(), cursor.selectionStart())
                                            : currentCharFormat());
}

Layout Editor::layout() const {
    return ReadLayout(document()->findBlock(textCursor().selectionStart()).blockFormat());
}

void Editor::changeFormat(const QTextCharFormat& change) {
    if (isReadOnly()) return;
    QTextCursor fields = textCursor();
    SelectFields(fields);
    fields.beginEditBlock();
    if (fields.hasSelection()) fields.mergeCharFormat(change);
    mergeCurrentCharFormat(change);
    fields.endEditBlock();
    reportCommand(RTCN_LOOK);
}

// A marked line ends where the next one begins. Where several are marked, so is an empty last one.
int Editor::lastMarked() const {
    const QTextCursor cursor = textCursor();
    const int begin = cursor.selectionStart(), end = cursor.selectionEnd();
    const bool isOneLine = document()->findBlock(begin).next() == document()->findBlock(end);
    const bool isToEnd = end == document()->characterCount() - 1;
    return isToEnd && !isOneLine ? end : std::max(end - 1, begin);
}

void Editor::changeLayout(const std::function<void(Layout& layout)>& change) {
    if (isReadOnly()) return;
    QTextCursor cursor = textCursor();
    const int last = lastMarked();
    cursor.setPosition(cursor.selectionStart());
    cursor.beginEditBlock();
    for (QTextBlock block = cursor.block(); block.isValid() && block.position() <= last;
         block = block.next()) {
        Layout layout = ReadLayout(block.blockFormat());
        change(layout);
        cursor.setPosition(block.position());
        cursor.mergeBlockFormat(BlockFormat(layout));
    }
    cursor.endEditBlock();
}

std::pair<int, int> Editor::lineEnds() const {
    const int left = kMargin - horizontalScrollBar()->value();
    const int width = lineWrapMode() == FixedPixelWidth ? lineWrapColumnOrWidth() : viewport()->width();
    return {left, left + width - 2 * kMargin};
}

// ---- What the messages ask for

namespace {

// Nothing for what isn't there, and for pipes and devices, which may never end.
std::optional<QByteArray> ContentOf(const QString& path) {
    QFile file(path);
    if (!QFileInfo(path).isFile() || !file.open(QIODevice::ReadOnly)) return std::nullopt;
    return file.readAll();
}

// Fields say what they say here, and those that the text has already the same as there.
Document WithFieldsOf(const Fields& own, const FillField& fill, Document inserted) {
    for (Paragraph& paragraph : inserted)
        for (Piece& piece : paragraph.pieces) {
            if (piece.field.empty()) continue;
            if (fill) fill(piece);
            const auto known = own.find(piece.field);
            if (known == own.end()) continue;
            piece.text = known->second.text;
            piece.hiddenLineEnds = known->second.hiddenLineEnds;
            piece.locked = known->second.locked;
        }
    return inserted;
}

}  // namespace

// What somebody typed into a field and cut out with it comes back with it.
Fields Editor::fields() const {
    Fields fields;
    for (const Paragraph& paragraph : ReadDocument(*document()))
        for (const Piece& piece : paragraph.pieces)
            if (!piece.field.empty()) fields.try_emplace(piece.field, piece);
    fields.insert(copied_.begin(), copied_.end());
    return fields;
}

bool Editor::insertFile(bool isRich, const QString& path) {
    const std::optional<QByteArray> bytes = ContentOf(path);
    if (!bytes) return false;
    const Fields own = fields();
    const Replacement step(*this);
    if (!prepareInsertion()) return false;
    const std::string text = bytes->toStdString();
    insert(isRich ? WithFieldsOf(own, fill_, ReadRtf(text, knows_)) : ReadPlain(kxxml::decoded(text)));
    return true;
}

int Editor::room() const {
    const auto [left, right] = lineEnds();
    return qRound((right - left) * kTwipsPerPixel);
}

// Lines elsewhere may be longer.
void Editor::insert(Document document) {
    for (Paragraph& paragraph : document)
        for (Tab& tab : paragraph.layout.tabs) tab.position = std::min(tab.position, room());
    QTextDocument read;
    FillDocument(read, document);
    textCursor().insertFragment(QTextDocumentFragment(&read));
    ensureCursorVisible();
}

bool Editor::insertField(const QString& name) {
    const Replacement step(*this);
    if (!prepareInsertion()) return false;
    Piece field;
    field.field = name.toStdString();
    ShowFieldName(field);
    QTextCursor cursor = textCursor();
    InsertField(cursor, field, cursor.charFormat());
    return true;
}

bool Editor::insertPicture(const QString& path) {
    return insertPicture(MakePicture(ContentOf(path).value_or(QByteArray())));
}

bool Editor::insertPicture(Piece piece) {
    const Replacement step(*this);
    if (piece.picture.empty() || !prepareInsertion()) return false;
    if (const int widest = room(); piece.width > widest) {
        piece.height = MulDiv(piece.height, widest, piece.width);
        piece.width = widest;
    }
    piece.format = format();
    QTextCursor cursor = textCursor();
    InsertPicture(cursor, piece);
    ensureCursorVisible();
    return true;
}

void Editor::extend(QTextCursor::MoveOperation movement) {
    moveCursor(movement, QTextCursor::KeepAnchor);
}

void Editor::selectLine() {
    QTextCursor cursor = textCursor();
    cursor.select(QTextCursor::LineUnderCursor);
    setTextCursor(cursor);
}

void Editor::selectWord() {
    QTextCursor cursor = textCursor();
    SelectWord(cursor);
    setTextCursor(cursor);
}

void Editor::setOption(WPARAM option, LPARAM value) {
    const auto color = static_cast<DWORD>(value);
    switch (option) {
        case RTCO_WORDWRAP:
            wrapsAtWindow_ = value != 0;
            return wrap();
        case RTCO_RETURNSVISIBLE:
            marks_.returns = value != 0;
            return viewport()->update();
        case RTCO_SPACESVISIBLE:
            marks_.spaces = value != 0;
            return viewport()->update();
        case RTCO_TABSVISIBLE:
            marks_.tabs = value != 0;
            return viewport()->update();
        case RTCO_PICTUREFRAME:
            marks_.frames = value != 0;
            return viewport()->update();
        case RTCO_POPMENU:
            hasMenu_ = value != 0;
            return;
        case RTCO_BACKCOLOR: {
            QPalette colors = palette();
            colors.setColor(QPalette::Base, win32::ToQColor(color));
            colors.setColor(QPalette::Text, Qt::black);
            return setPalette(colors);
        }
        case RTCO_INPUTFIELDBACKCOLOR:
            fieldColor_ = win32::ToQColor(color);
            return viewport()->update();
        default:
            return;
    }
}

void Editor::setPaperWidth(int pixels) {
    paperWidth_ = pixels;
    wrap();
}

// Lines end where they end on paper, so that an indent from there is the same on both; or before that, at the
// window's edge.
void Editor::wrap() {
    const int paper = paperWidth_ + 2 * kMargin;
    const bool usesPaper = paperWidth_ > 0 && (!wrapsAtWindow_ || viewport()->width() > paper);
    if (usesPaper && lineWrapColumnOrWidth() != paper) setLineWrapColumnOrWidth(paper);
    setLineWrapMode(usesPaper ? FixedPixelWidth : wrapsAtWindow_ ? WidgetWidth : NoWrap);
}

void Editor::selectWhole() {
    QTextCursor cursor = textCursor();
    if (isReadOnly() || !cursor.hasSelection()) return;
    SelectWhole(cursor);
    const int scrolled = verticalScrollBar()->value();
    setTextCursor(cursor);
    verticalScrollBar()->setValue(scrolled);
}

void Editor::cutSelection() {
    selectWhole();
    copy();
    removeSelection();
}

void Editor::removeSelection() {
    if (!isReadOnly() && textCursor().hasSelection()) remove(QTextCursor::NextCharacter);
}

void Editor::remove(QTextCursor::MoveOperation way) {
    QTextCursor cursor = textCursor();
    Remove(cursor, way);
    setTextCursor(cursor);
}

// ---- Painting, keys and the clipboard

void Editor::paintEvent(QPaintEvent* event) {
    if (fieldColor_.isValid()) {
        QPainter ground(viewport());
        PaintFieldGrounds(ground, *this, event->rect(), fieldColor_);
    }
    QTextEdit::paintEvent(event);
    QPainter painter(viewport());
    marks_.paint(painter, *this, event->rect());
}

// The menu is about what lies under the pointer. Without one, whoever holds the text may have a menu.
void Editor::mousePressEvent(QMouseEvent* event) {
    const QTextCursor selected = textCursor();
    QTextEdit::mousePressEvent(event);
    // Who drags it away takes what he would cut.
    const bool isHeld = selected.anchor() == textCursor().anchor() && selected == textCursor();
    if (isHeld && event->button() == Qt::LeftButton) selectWhole();
    if (event->button() != Qt::RightButton || !hasMenu_) return;
    const QTextCursor pointed = cursorForPosition(event->position().toPoint());
    const QTextCursor now = textCursor();
    const int place = pointed.position();
    if (place < now.selectionStart() || place > now.selectionEnd()) setTextCursor(pointed);
    event->accept();
}

// Before the letter under the pointer, where Qt knows the nearest place between two.
QTextCursor Editor::letterAt(QPoint point) const {
    const QTextCursor nearest = cursorForPosition(point);
    QTextCursor letter = nearest, line = nearest;
    line.movePosition(QTextCursor::StartOfLine);
    const int end = cursorRect(nearest).left();
    int begin = end;
    while (begin == end && letter.position() > line.position()) {
        letter.movePosition(QTextCursor::PreviousCharacter);
        begin = cursorRect(letter).left();
    }
    return std::min(begin, end) <= point.x() && point.x() < std::max(begin, end) ? letter : nearest;
}

void Editor::selectWordAt(QPoint point) {
    setTextCursor(letterAt(point));
    selectWord();
}

void Editor::mouseDoubleClickEvent(QMouseEvent* event) {
    QTextEdit::mouseDoubleClickEvent(event);
    clickedWord_ = textCursor();
    if (event->button() == Qt::LeftButton && clickedWord_.hasSelection())
        selectWordAt(event->position().toPoint());
}

void Editor::mouseMoveEvent(QMouseEvent* event) {
    QTextEdit::mouseMoveEvent(event);
    const bool isWord = clickedWord_.hasSelection() && textCursor() == clickedWord_ &&
                        textCursor().anchor() == clickedWord_.anchor();
    if (isWord && event->buttons() & Qt::LeftButton) selectWordAt(event->position().toPoint());
}

void Editor::timerEvent(QTimerEvent* event) {
    if (!win32::EndMissedDrag(*this)) QTextEdit::timerEvent(event);
}

bool Editor::prepareTyping() {
    QTextCursor cursor = textCursor();
    if (isReadOnly() || !PrepareTyping(cursor)) return false;
    setTextCursor(cursor);
    return true;
}

bool Editor::prepareInsertion() {
    if (isReadOnly()) return false;
    QTextCursor cursor = textCursor();
    PrepareInsertion(cursor);
    setTextCursor(cursor);
    return true;
}

namespace {

using Looks = void (*)(QTextCharFormat& change, const Format& now);

// Null: the key has no look of its own.
Looks LooksOf(const QKeyEvent& event) {
    if (event.modifiers() != Qt::ControlModifier) return nullptr;
    switch (event.key()) {
        case Qt::Key_B:
            return
                [](auto& change, auto& now) { change.setFontWeight(now.bold ? QFont::Normal : QFont::Bold); };
        case Qt::Key_I:
            return [](auto& change, auto& now) { change.setFontItalic(!now.italic); };
        case Qt::Key_U:
            return [](auto& change, auto& now) { change.setFontUnderline(!now.underline); };
        default:
            return nullptr;
    }
}

// Qt knows only the other key that people press for it.
bool IsRedo(const QKeyEvent& event) {
    return event.modifiers() == Qt::ControlModifier && event.key() == Qt::Key_Y;
}

// No movement: it removes nothing.
QTextCursor::MoveOperation WayOf(const QKeyEvent& event) {
    constexpr std::pair<QKeySequence::StandardKey, QTextCursor::MoveOperation> kWays[] = {
        {QKeySequence::Delete, QTextCursor::NextCharacter},
        {QKeySequence::DeleteStartOfWord, QTextCursor::PreviousWord},
        {QKeySequence::DeleteEndOfWord, QTextCursor::NextWord},
        {QKeySequence::DeleteEndOfLine, QTextCursor::EndOfBlock},
    };
    for (const auto& [key, way] : kWays)
        if (event.matches(key)) return way;
    const bool isBackspace =
        event.key() == Qt::Key_Backspace && !(event.modifiers() & (Qt::ControlModifier | Qt::AltModifier));
    return isBackspace ? QTextCursor::PreviousCharacter : QTextCursor::NoMove;
}

// With Ctrl digits and signs are commands, too. AltGr types.
bool Types(const QKeyEvent& event) {
    const bool isCommand =
        (event.modifiers() & (Qt::ControlModifier | Qt::AltModifier)) == Qt::ControlModifier;
    const QString text = event.text();
    return !isCommand && (event.key() == Qt::Key_Tab || (!text.isEmpty() && text.front().isPrint()));
}

bool IsInField(const QTextCursor& cursor) {
    return cursor.charFormat().hasProperty(kFieldName);
}

// It means nothing that lies beneath the text.
bool IsClickOnFrame(const QEvent& event, const QTextEdit& editor) {
    const bool isClick = event.type() == QEvent::MouseButtonPress ||
                         event.type() == QEvent::MouseButtonRelease ||
                         event.type() == QEvent::MouseButtonDblClick;
    return isClick && !editor.viewport()->geometry().contains(
                          static_cast<const QMouseEvent&>(event).position().toPoint());
}

}  // namespace

bool Editor::event(QEvent* event) {
    if (event->type() == QEvent::ShortcutOverride) {
        const auto& key = static_cast<const QKeyEvent&>(*event);
        if (!isReadOnly() && (LooksOf(key) || (document()->isRedoAvailable() && IsRedo(key)))) {
            event->accept();
            return true;
        }
        // Without steps in this text they mean the owner's.
        if ((key.matches(QKeySequence::Undo) && !document()->isUndoAvailable()) ||
            (key.matches(QKeySequence::Redo) && !document()->isRedoAvailable())) {
            event->ignore();
            return true;
        }
    }
    return IsClickOnFrame(*event, *this) || QTextEdit::event(event);
}

void Editor::keyPressEvent(QKeyEvent* event) {
    if (const Looks look = LooksOf(*event)) {
        QTextCharFormat change;
        look(change, format());
        return changeFormat(change);
    }
    const bool isEnter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    if (isReadOnly()) return QTextEdit::keyPressEvent(event);
    if (IsRedo(*event)) return redo();
    if (event->matches(QKeySequence::Cut)) return cutSelection();
    if (const QTextCursor::MoveOperation way = WayOf(*event)) {
        if (!LeadsBack(way) || !removePageBreak()) remove(way);
        return;
    }
    if (!isEnter && !Types(*event)) return QTextEdit::keyPressEvent(event);
    const Replacement step(*this);
    if (!prepareTyping()) return;
    if (!isEnter || event->modifiers() & Qt::ShiftModifier) return QTextEdit::keyPressEvent(event);
    if (!IsInField(textCursor())) return beginParagraph(event->modifiers() & Qt::ControlModifier);
    if (textCursor().charFormat().boolProperty(kHasLines))
        textCursor().insertText(QString(QChar::LineSeparator));
}

void Editor::beginParagraph(bool onNewPage) {
    QTextCursor cursor = textCursor();
    cursor.beginEditBlock();
    cursor.insertBlock();
    QTextBlockFormat format = cursor.blockFormat();
    format.setPageBreakPolicy(onNewPage ? QTextFormat::PageBreak_AlwaysBefore : QTextFormat::PageBreak_Auto);
    cursor.setBlockFormat(format);
    cursor.endEditBlock();
    setTextCursor(cursor);
    ensureCursorVisible();
}

bool Editor::removePageBreak() {
    QTextCursor cursor = textCursor();
    QTextBlockFormat format = cursor.blockFormat();
    const bool hasBreak = format.pageBreakPolicy() & QTextFormat::PageBreak_AlwaysBefore;
    if (!hasBreak || cursor.hasSelection() || !cursor.atBlockStart()) return false;
    format.setPageBreakPolicy(QTextFormat::PageBreak_Auto);
    cursor.setBlockFormat(format);
    return true;
}

void Editor::inputMethodEvent(QInputMethodEvent* event) {
    // Others only tell how a composed text looks, or that there is none.
    const bool types = !event->commitString().isEmpty() || !event->preeditString().isEmpty();
    const bool hasGone = composedOver_ == document()->revision();
    const bool replaces = hasGone || (types && textCursor().hasSelection());
    const Replacement step(*this, hasGone);
    if (types && !prepareTyping()) return;
    // Qt would forget whose letters went, and what comes for a field's value would stand beside the field.
    if (QTextCursor cursor = textCursor(); types && cursor.hasSelection()) {
        const QTextCharFormat format = cursor.charFormat();
        cursor.removeSelectedText();
        cursor.setCharFormat(format);
        setTextCursor(cursor);
    }
    QTextEdit::inputMethodEvent(event);
    composedOver_.reset();
    if (replaces && event->commitString().isEmpty()) composedOver_ = document()->revision();
}

namespace {

constexpr char kRtf[] = "text/rtf";

// Of a field that stays behind with the rest of its value only letters go.
Document WithoutParts(Document copied, QTextCursor selection) {
    SelectWhole(selection);
    const auto isPart = [&](int end) { return IsWithinValue(*selection.document(), end); };
    std::vector<Piece>&first = copied.front().pieces, &last = copied.back().pieces;
    if (isPart(selection.selectionStart()) && !first.empty()) first.front().field.clear();
    if (isPart(selection.selectionEnd()) && !last.empty()) last.back().field.clear();
    return copied;
}

}  // namespace

// Other programs take the text with its formats in one of two ways; only the first one knows fields.
QMimeData* Editor::createMimeDataFromSelection() const {
    copied_ = fields();
    QTextDocument selected;
    QTextCursor(&selected).insertFragment(textCursor().selection());
    auto* data = new QMimeData;
    data->setData(kRtf,
                  QByteArray::fromStdString(WriteRtf(WithoutParts(ReadDocument(selected), textCursor()))));
    data->setText(WithoutEnds(selected.toPlainText()));
    NamePicturesByBytes(selected);
    data->setHtml(WithoutEnds(selected.toHtml()));
    return data;
}

namespace {

// From the screen or a browser. Its page names an address, and nothing is fetched from there.
bool IsPictureAlone(const QMimeData& source) {
    if (!source.hasImage() || source.hasFormat(kRtf)) return false;
    if (!source.hasHtml()) return source.text().isEmpty();
    const auto isNothing = [](const Piece& piece) { return piece.text.empty() && piece.picture.empty(); };
    return std::ranges::all_of(ReadHtml(source.html().toStdString()), [&](const Paragraph& paragraph) {
        return std::ranges::all_of(paragraph.pieces, isNothing);
    });
}

Piece PictureIn(const QMimeData& source) {
    QBuffer bytes;
    qvariant_cast<QImage>(source.imageData()).save(&bytes, "PNG");
    return MakePicture(bytes.data());
}

}  // namespace

bool Editor::canInsertFromMimeData(const QMimeData* source) const {
    return source->hasImage() || QTextEdit::canInsertFromMimeData(source);
}

// What comes into a field is a value, and has no formats.
void Editor::insertValue(QString text) {
    if (text.isEmpty()) return;
    const bool hasLines = textCursor().charFormat().boolProperty(kHasLines);
    text.remove(QLatin1Char('\r')).replace(QLatin1Char('\n'), hasLines ? QChar(QChar::LineSeparator) : u' ');
    textCursor().insertText(text);
}

namespace {

bool IsNothing(const QMimeData& source) {
    return !source.hasImage() && !source.hasFormat(kRtf) && !source.hasHtml() && source.text().isEmpty();
}

}  // namespace

void Editor::insertFromMimeData(const QMimeData* source) {
    if (!isReadOnly() && !IsNothing(*source)) pasteStep([&] { insertData(*source); });
}

// Whoever keeps steps of his own makes one of it.
void Editor::pasteStep(const std::function<void()>& paste) {
    reportCommand(RTCN_PASTE);
    paste();
    reportCommand(RTCN_PASTE);
    ensureCursorVisible();
}

bool Editor::mayDrop(const QDropEvent& event) const {
    QTextCursor place = cursorForPosition(event.position().toPoint());
    return !isReadOnly() && PrepareTyping(place);
}

void Editor::dragMoveEvent(QDragMoveEvent* event) {
    QTextEdit::dragMoveEvent(event);
    if (!mayDrop(*event)) event->ignore();
}

void Editor::dropEvent(QDropEvent* event) {
    QDragLeaveEvent leaves;
    dragLeaveEvent(&leaves);  // Qt shows no longer where it would come to stand
    const QTextCursor place = cursorForPosition(event->position().toPoint()), selected = textCursor();
    const bool isMoved = event->source() == viewport() && event->dropAction() == Qt::MoveAction;
    const bool isThere =
        place.position() >= selected.selectionStart() && place.position() <= selected.selectionEnd();
    if ((isMoved && isThere) || !mayDrop(*event) || IsNothing(*event->mimeData())) return event->ignore();
    pasteStep([&] {
        const Replacement step(*this);
        if (isMoved) removeSelection();
        setTextCursor(place);
        insertData(*event->mimeData());
    });
    event->acceptProposedAction();
}

void Editor::insertData(const QMimeData& source) {
    const bool isPicture = IsPictureAlone(source);
    const Fields own = fields();
    const Replacement step(*this);
    if (!prepareTyping()) return;
    const bool isValue = IsInField(textCursor());
    if (isValue)
        insertValue(isPicture ? QString() : source.text());
    else if (isPicture)
        insertPicture(PictureIn(source));
    else if (source.hasFormat(kRtf))
        insert(WithFieldsOf(own, fill_, ReadRtf(source.data(kRtf).toStdString(), knows_)));
    else if (source.hasHtml())
        insert(ReadHtml(source.html().toStdString()));
    else
        textCursor().insertText(source.text());
}

QVariant Editor::loadResource(int, const QUrl& name) {
    return FindPicture(*document(), name.toString());
}

namespace {

Editor* EditorOf(HWND window) {
    return dynamic_cast<Editor*>(win32::ClientWidget(window));
}

}  // namespace

void SetDocument(HWND window, const Document& document, Shows shows) {
    if (Editor* editor = EditorOf(window)) editor->show(document, shows);
}

Document GetDocument(HWND window) {
    const Editor* editor = EditorOf(window);
    return editor ? ReadDocument(*editor->document()) : Document(1);
}

int GetRevision(HWND window) {
    const Editor* editor = EditorOf(window);
    return editor ? editor->document()->revision() : 0;
}

void SetFields(HWND window, KnowsField knows, FillField fill) {
    if (Editor* editor = EditorOf(window)) editor->setFields(std::move(knows), std::move(fill));
}

void SetPaperWidth(HWND window, int pixels) {
    if (Editor* editor = EditorOf(window)) editor->setPaperWidth(pixels);
}

Look GetLook(HWND window) {
    const Editor* editor = EditorOf(window);
    return editor ? Look{editor->format(), editor->layout().alignment} : Look();
}

void SetTextColor(HWND window, std::uint32_t color) {
    QTextCharFormat change;
    change.setForeground(win32::ToQColor(color));
    if (Editor* editor = EditorOf(window)) editor->changeFormat(change);
}

std::string GetField(HWND window) {
    const Editor* editor = EditorOf(window);
    if (!editor) return {};
    const int position = editor->textCursor().selectionStart();
    const QString behind = FieldAt(*editor->document(), position);
    return (behind.isEmpty() ? FieldAt(*editor->document(), position - 1) : behind).toStdString();
}

int GetTextHeight(HWND window) {
    const Editor* editor = EditorOf(window);
    return editor ? qCeil(editor->document()->size().height()) + 2 * editor->frameWidth() : 0;
}

}  // namespace richtext
