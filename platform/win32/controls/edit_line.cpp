#include <QApplication>
#include <QClipboard>
#include <QKeyEvent>
#include <QMenu>
#include <QMimeData>
#include <QSignalBlocker>
#include <QStyle>
#include <QStyleOptionFrame>
#include <algorithm>
#include <cmath>
#include <limits>

#include "win32/controls/edit_control.h"
#include "win32/controls/line_as_text.h"
#include "win32/one_value.h"

namespace win32 {
namespace {

constexpr int kUsualLimit = 32767;

// Copied rows and cells end with a line's end or a tab.
QString OneLine(QString text, bool staysApart) {
    const auto isSeparator = [](QChar c) { return c < u' ' || c == QChar::LineSeparator; };
    while (!text.isEmpty() && isSeparator(text.back())) text.chop(1);
    if (staysApart) return text;
    text.replace(QLatin1String("\r\n"), QLatin1String(" "));
    std::ranges::replace_if(text, isSeparator, u' ');
    return text;
}

// A text may have several lines, or tabs.
bool AreRowsOfCells(const QString& text) {
    const QString inner = OneLine(text, true);
    return inner.contains(u'\t') && (inner.contains(u'\n') || inner.contains(u'\r'));
}

}  // namespace

int HigherThanDrawn(const QWidget& field) {
    return static_cast<int>(std::ceil(QFontMetricsF(field.font()).ascent())) - field.fontMetrics().ascent();
}

void PlaceText(QLineEdit& line, const RECT& place) {
    QStyleOptionFrame panel;
    panel.initFrom(&line);
    panel.rect = line.contentsRect();
    panel.lineWidth =
        line.hasFrame() ? line.style()->pixelMetric(QStyle::PM_DefaultFrameWidth, &panel, &line) : 0;
    const QRect room = line.style()->subElementRect(QStyle::SE_LineEditContents, &panel, &line);
    constexpr int kBeside = 2, kAbove = 1;  // what Qt keeps free
    const int caret = line.alignment() & Qt::AlignRight ? 2 : 0;
    line.setAlignment((line.alignment() & Qt::AlignHorizontal_Mask) | Qt::AlignAbsolute | Qt::AlignTop);
    line.setTextMargins(place.left - room.x() - kBeside,
                        place.top - room.y() - kAbove + HigherThanDrawn(line),
                        room.x() + room.width() - place.right - kBeside - caret, 0);
}

EditLine::EditLine(const CREATESTRUCT& create, QWidget* parent)
    : QLineEdit(QString::fromStdString(create.lpszName), parent),
      EditControl(create.style),
      limit_(kUsualLimit) {
    if (hasStyle(ES_PASSWORD)) setEchoMode(Password);
    if (hasStyle(ES_RIGHT)) setAlignment(Qt::AlignRight);
    if (hasStyle(ES_CENTER)) setAlignment(Qt::AlignCenter);
    setReadOnly(hasStyle(ES_READONLY));
    setFrame(hasStyle(WS_BORDER) || (create.dwExStyle & WS_EX_CLIENTEDGE));
    QObject::connect(this, &QLineEdit::textChanged, this, [this] {
        left_.reset();
        reportChange();
    });
}

void EditLine::setText(const QString& text) {
    // The limit binds the person, not the program.
    setMaxLength(std::max(limit_, static_cast<int>(text.size())));
    QLineEdit::setText(text);
    select(0, 0);
}

void EditLine::limit(int characters) {
    limit_ = characters > 0 ? characters : std::numeric_limits<int>::max();
    setMaxLength(std::max(limit_, static_cast<int>(QLineEdit::text().size())));
}

std::pair<int, int> EditLine::selection() const {
    if (left_) return *left_;
    if (!hasSelectedText()) return {cursorPosition(), cursorPosition()};
    return {selectionStart(), selectionEnd()};
}

void EditLine::select(int from, int to) {
    left_.reset();
    if (from == to)
        setCursorPosition(to);
    else if (from == 0 && to == QLineEdit::text().size())
        setSelection(to, -to);  // from behind, so that a long text shows its beginning
    else
        setSelection(from, to - from);
}

void EditLine::selectAgain() {
    if (const auto left = left_) select(left->first, left->second);
}

void EditLine::copySelection() {
    selectAgain();
    copy();
}

void EditLine::cutSelection() {
    selectAgain();
    if (!isReadOnly()) cut();
}

void EditLine::replaceSelection(const QString& text, bool) {
    selectAgain();
    const bool readOnly = isReadOnly();
    setReadOnly(false);
    insert(text);
    setReadOnly(readOnly);
}

// Qt forgets them only with the text.
void EditLine::forgetEdits() {
    if (!isUndoAvailable() && !isRedoAvailable()) return;
    const auto [from, to] = selection();
    const QSignalBlocker silent(this);
    setText(QLineEdit::text());
    select(from, to);
}

bool EditLine::event(QEvent* event) {
    return takesRedo(*event) || (!leavesToOwner(*event) && QLineEdit::event(event));
}

// ---- Whatever a person puts in comes through here; what the program sets stays as it is.

QString EditLine::admitted(const QString& text) const {
    const QString line = OneLine(text, hasStyle(ES_ONEVALUE));
    const bool digits = std::ranges::all_of(line, [](QChar c) { return c >= u'0' && c <= u'9'; });
    if (hasStyle(ES_NUMBER) && !digits) return {};
    return EditControl::admitted(line, maxLength() - QLineEdit::text().size() + selectedText().size());
}

void EditLine::type(const QString& text) {
    if (isReadOnly()) return;
    if (!hasStyle(ES_ONEVALUE) && AreRowsOfCells(text) && SendCommand(handle(), EN_ROWS)) return;
    const QString line = OneLine(text, hasStyle(ES_ONEVALUE)), taken = admitted(text);
    if (taken.isEmpty()) return leaveOut(line);
    insert(taken);
    if (taken.size() < line.size()) reportCut();
}

void EditLine::pasteClipboard() {
    if (isReadOnly()) return;
    const QString text = QApplication::clipboard()->text();
    if (text.isEmpty()) return;  // a picture, or nothing any more
    selectAgain();
    if (admitted(text) == text) return paste();  // which is a step of its own to take back
    type(text);
}

void EditLine::keyPressEvent(QKeyEvent* event) {
    if (sendsClipboardKey(*event) || GoToEnd(*this, *event)) return;
    if (types(*event) && admitted(event->text()) != event->text())
        type(event->text());
    else
        QLineEdit::keyPressEvent(event);
}

void EditLine::inputMethodEvent(QInputMethodEvent* event) {
    const QString typed = event->commitString(), taken = typed.isEmpty() ? QString() : admitted(typed);
    event->setCommitString(taken, event->replacementStart(), event->replacementLength());
    QLineEdit::inputMethodEvent(event);
    leaveOut(typed.mid(taken.size()));
}

void EditLine::focusInEvent(QFocusEvent* event) {
    selectAgain();
    QLineEdit::focusInEvent(event);
}

void EditLine::focusOutEvent(QFocusEvent* event) {
    const std::pair<int, int> selected = selection();
    QLineEdit::focusOutEvent(event);
    if (selected.first != selected.second && !hasSelectedText()) left_ = selected;
}

void EditLine::mouseReleaseEvent(QMouseEvent* event) {
    const QClipboard& clipboard = *QApplication::clipboard();
    if (event->button() != Qt::MiddleButton || !clipboard.supportsSelection())
        return QLineEdit::mouseReleaseEvent(event);
    setCursorPosition(cursorPositionAt(event->position().toPoint()));
    type(clipboard.text(QClipboard::Selection));
}

void EditLine::dropEvent(QDropEvent* event) {
    if (event->source() == this) return QLineEdit::dropEvent(event);
    setCursorPosition(cursorPositionAt(event->position().toPoint()));
    type(event->mimeData()->text());
    event->acceptProposedAction();
}

void EditLine::contextMenuEvent(QContextMenuEvent* event) {
    QMenu* menu = createStandardContextMenu();
    sendFromMenu(*menu);
    menu->setAttribute(Qt::WA_DeleteOnClose);
    menu->popup(event->globalPos());
}

void EditLine::paintEvent(QPaintEvent* event) {
    useColors(*this, isReadOnly());
    QLineEdit::paintEvent(event);
}

}  // namespace win32
