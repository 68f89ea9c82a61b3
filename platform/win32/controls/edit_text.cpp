#include <QApplication>
#include <QInputMethodEvent>
#include <QKeyEvent>
#include <QMimeData>
#include <QMouseEvent>
#include <QScrollBar>
#include <QTextBlock>
#include <QTextLayout>
#include <QWheelEvent>
#include <algorithm>

#include "scope/raised.h"
#include "win32/controls/edit_control.h"
#include "win32/controls/size_hints.h"

namespace win32 {
namespace {

// What stands in the document, letter by letter: its own plain text has usual blanks for those that don't
// break, and new lines for all separators.
QString WithNewLines(QString raw) {
    return raw.replace(QChar::ParagraphSeparator, QLatin1Char('\n'));
}

bool HasLongWord(const QString& text) {
    constexpr int kLong = 4096;
    int length = 0;
    return std::ranges::any_of(text, [&](QChar letter) {
        length = letter.isSpace() ? 0 : length + 1;
        return length > kLong;
    });
}

// For each line that a word takes Qt looks for its end, which takes longer than anybody waits.
void PartLongWords(QPlainTextEdit& field, const QString& arriving) {
    if (HasLongWord(arriving)) field.setWordWrapMode(QTextOption::WrapAnywhere);
}

}  // namespace

EditText::EditText(const CREATESTRUCT& create, QWidget* parent)
    : QPlainTextEdit(parent), EditControl(create.style) {
    auto* const document = new QTextDocument(this);
    document->setDefaultFont(font());
    document->setDocumentLayout(lines_ = new DrawnLines(document, *viewport()));
    setDocument(document);
    setPlainText(QString::fromStdString(create.lpszName));
    setTabChangesFocus(true);
    setReadOnly(hasStyle(ES_READONLY));
    if (hasStyle(ES_AUTOHSCROLL))
        setLineWrapMode(NoWrap);
    else {
        // Qt counts the caret behind a full line, and would take a whole line's room for that or move the
        // text.
        setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
        QScrollBar* const across = horizontalScrollBar();
        QObject::connect(across, &QScrollBar::rangeChanged, across, [across] { across->setRange(0, 0); });
    }
    setVerticalScrollBarPolicy(hasStyle(WS_VSCROLL) ? Qt::ScrollBarAsNeeded : Qt::ScrollBarAlwaysOff);
    // Its lines are higher than drawn ones by parts of a pixel: what all but fits stands still.
    QScrollBar* const down = verticalScrollBar();
    QObject::connect(down, &QScrollBar::rangeChanged, this, [this, down] {
        const int line = qRound(QFontMetricsF(font()).lineSpacing());
        const bool isNear = down->maximum() == 1;  // long texts take a while to count
        if (isNear && lineCount() * line <= viewport()->height()) down->setRange(0, 0);
    });
    if (!hasStyle(WS_BORDER) && !(create.dwExStyle & WS_EX_CLIENTEDGE)) setFrameShape(NoFrame);
    QObject::connect(this, &QPlainTextEdit::textChanged, this, [this] {
        if (!isProgramAtWork_) reportChange();
    });
}

void EditText::created() {
    WatchPart(handle(), viewport());
}

QSize EditText::sizeHint() const {
    return ListSizeHint(*this);
}

QString EditText::text() const {
    if (!wrapMarks_)
        return WithNewLines(document()->toRawText()).replace(QLatin1Char('\n'), QLatin1String("\r\n"));
    QString marked;
    for (QTextBlock block = document()->begin(); block.isValid(); block = block.next()) {
        if (block != document()->begin()) marked += QLatin1String("\r\n");
        const QTextLayout& layout = *block.layout();
        for (int line = 0; line < std::max(layout.lineCount(), 1); ++line) {
            if (line > 0) marked += QLatin1String("\r\r\n");
            marked += layout.lineCount() == 0 ? block.text()
                                              : block.text().mid(layout.lineAt(line).textStart(),
                                                                 layout.lineAt(line).textLength());
        }
    }
    return marked;
}

void EditText::setText(const QString& text) {
    const scope::Raised atWork(isProgramAtWork_);
    PartLongWords(*this, text);
    setPlainText(QString(text).remove(QLatin1Char('\r')));
    if (!HasLongWord(text)) setWordWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
}

// For Qt another font is another text.
void EditText::changeEvent(QEvent* event) {
    const scope::Raised atWork(isProgramAtWork_);
    QPlainTextEdit::changeEvent(event);
}

std::optional<LRESULT> EditText::answer(UINT message, WPARAM wParam, LPARAM lParam) {
    // Enter presses the dialog's default button unless the style keeps it for the text.
    if (message == WM_GETDLGCODE && wParam == VK_RETURN && hasStyle(ES_WANTRETURN)) return DLGC_WANTALLKEYS;
    return EditControl::answer(message, wParam, lParam);
}

std::pair<int, int> EditText::selection() const {
    return {textCursor().selectionStart(), textCursor().selectionEnd()};
}

void EditText::select(int from, int to) {
    QTextCursor cursor = textCursor();
    const int top = verticalScrollBar()->value();
    cursor.setPosition(from);
    cursor.setPosition(to, QTextCursor::KeepAnchor);
    setTextCursor(cursor);
    // Who selects everything goes on seeing what he saw.
    if (from == 0 && to == document()->characterCount() - 1) verticalScrollBar()->setValue(top);
}

void EditText::replaceSelection(const QString& text, bool) {
    PartLongWords(*this, text);
    textCursor().insertText(text);
}

int EditText::lineCount() const {
    int lines = 0;
    for (QTextBlock block = document()->begin(); block.isValid(); block = block.next())
        lines += std::max(block.layout()->lineCount(), 1);
    return lines;
}

int EditText::room() const {
    if (limit_ <= 0) return std::numeric_limits<int>::max();
    const auto [from, to] = selection();
    const int length = document()->characterCount() - 1;
    return std::max(limit_ - length + (to - from), 0);
}

bool EditText::event(QEvent* event) {
    return takesRedo(*event) || (!leavesToOwner(*event) && QPlainTextEdit::event(event));
}

void EditText::paintEvent(QPaintEvent* event) {
    useColors(*this, isReadOnly());
    QPlainTextEdit::paintEvent(event);
}

void EditText::placeText(const RECT& place) {
    const scope::Raised atWork(isProgramAtWork_);
    document()->setDocumentMargin(0);
    if (hasStyle(WS_VSCROLL) && !isVisible()) {
        setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
        untilBar_.start(GetKeyState(VK_LBUTTON) < 0 ? QApplication::doubleClickInterval() : 0, this);
    }
    if (!hasStyle(ES_AUTOHSCROLL)) lines_->beginFor(handle());
    // Lines that just fit do so also where they begin lower.
    const int lower = HigherThanDrawn(*this);
    setViewportMargins(place.left, place.top + lower, width() - place.right, -lower);
}

void EditText::keyPressEvent(QKeyEvent* event) {
    if (sendsClipboardKey(*event)) return;
    const bool enter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    const bool hasLetters = !enter && types(*event);
    if ((enter || hasLetters) && room() == 0) return isReadOnly() ? void() : leaveOut(event->text());
    const QString cased = hasLetters ? admitted(event->text(), room()) : QString();
    if (enter && !isReadOnly())
        textCursor().insertText(QStringLiteral("\n"));
    else if (!isReadOnly() && !cased.isEmpty() && cased != event->text())
        textCursor().insertText(cased);
    else
        QPlainTextEdit::keyPressEvent(event);
}

void EditText::inputMethodEvent(QInputMethodEvent* event) {
    const QString typed = event->commitString(), taken = admitted(typed, room());
    event->setCommitString(taken, event->replacementStart(), event->replacementLength());
    QPlainTextEdit::inputMethodEvent(event);
    leaveOut(typed.mid(taken.size()));
}

void EditText::pasteClipboard() {
    if (!isReadOnly()) paste();
}

// Whoever reads a long text to its end stays there.
void EditText::wheelEvent(QWheelEvent* event) {
    QPlainTextEdit::wheelEvent(event);
    if (verticalScrollBar()->maximum() > 0) event->accept();
}

// The bar makes the lines narrower, and so comes only for a text that doesn't fit without it. Whoever pressed
// the button on the drawn text, which brought the field, means the letters as they stand there, also by a
// second press and while he drags.
void EditText::showBar() {
    if (GetKeyState(VK_LBUTTON) < 0) return;  // the timer goes on
    untilBar_.stop();
    const bool seesCaret = viewport()->rect().intersects(cursorRect());
    setVerticalScrollBarPolicy(Qt::ScrollBarAsNeeded);
    if (seesCaret) ensureCursorVisible();
}

void EditText::timerEvent(QTimerEvent* event) {
    if (event->timerId() == untilBar_.timerId()) return showBar();
    if (!EndMissedDrag(*this)) QPlainTextEdit::timerEvent(event);
}

void EditText::contextMenuEvent(QContextMenuEvent* event) {
    QMenu* menu = createStandardContextMenu(event->pos());
    sendFromMenu(*menu);
    menu->setAttribute(Qt::WA_DeleteOnClose);
    menu->popup(event->globalPos());
}

QMimeData* EditText::createMimeDataFromSelection() const {
    auto* data = new QMimeData;
    data->setText(WithNewLines(textCursor().selectedText()));
    return data;
}

void EditText::insertFromMimeData(const QMimeData* source) {
    const QString text = source->text().remove(QLatin1Char('\r'));
    const QString taken = admitted(text, room());
    PartLongWords(*this, taken);
    if (!text.isEmpty()) textCursor().insertText(taken);
    ensureCursorVisible();
    if (!taken.isEmpty() && taken.size() < text.size()) reportCut();
}

}  // namespace win32
