#include "richtext/editor.h"

#include <QClipboard>
#include <QFile>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QMimeData>
#include <QTextBlock>
#include <QTextDocumentFragment>
#include <QtMath>

#include "richtext/qt_document.h"
#include "win32/gdi/qt_bridge.h"

namespace richtext {
namespace {

// Of the letter that begins there
QTextCharFormat formatAt(const QTextDocument& document, int position) {
    QTextCursor cursor(document.findBlock(std::max(position, 0)));
    cursor.setPosition(std::clamp(position + 1, 0, document.characterCount() - 1));
    return cursor.charFormat();
}

QString fieldAt(const QTextDocument& document, int position) {
    if (position < 0 || position >= document.characterCount() - 1) return {};
    return formatAt(document, position).stringProperty(kFieldName);
}

}  // namespace

Editor::Editor(const CREATESTRUCT& create, QWidget* parent) : QTextEdit(parent) {
    setFrameShape(create.style & WS_BORDER ? StyledPanel : NoFrame);
    setTabChangesFocus(false);
    setReadOnly(create.style & ES_READONLY);
    document()->setDocumentMargin(8);
    QObject::connect(this, &QTextEdit::textChanged, this, [this] {
        markFields();
        reportCommand(EN_CHANGE);
    });
}

void Editor::created() {
    win32::WatchPart(handle(), viewport());
}

void Editor::setText(const QString& text) {
    show(ReadPlain(text.toStdString()));
}

void Editor::show(const Document& document) {
    const QSignalBlocker quiet(this);
    FillDocument(*this->document(), document);
    markFields();
}

void Editor::focusChanged(bool gained) {
    reportCommand(gained ? EN_SETFOCUS : EN_KILLFOCUS);
}

std::optional<LRESULT> Editor::answer(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case RTCM_INSERTFILE:
            return insertFile(wParam == 3, reinterpret_cast<const char*>(lParam));
        case RTCM_DELETE:
            return removeSelection(), 0;
        case RTCM_COPY:
            return copy(), 0;
        case RTCM_CUT:
            if (textCursor().hasSelection()) copy();
            return removeSelection(), 0;
        case RTCM_PASTE:
            return paste(), 0;
        case RTCM_CANUNDO:
            return document()->isUndoAvailable();
        case RTCM_UNDO:
            return undo(), 0;
        case RTCM_CANCOPY:
            return textCursor().hasSelection();
        case RTCM_CANPASTE:
            return !isReadOnly() && canPaste();
        case RTCM_SETOPTION:
            return setOption(wParam, lParam), 0;
        case RTCM_FIND:
            return AskToFind(handle(), *this), 0;
        case RTCM_FINDNEXT:
            return findNext();
        case RTCM_FINDPREVIOUS:
            return findNext(true);
        case RTCM_REPLACE:
            return AskToReplace(handle(), *this), 0;
        case EM_SETREADONLY:
            return setReadOnly(wParam != 0), TRUE;
        case WM_GETDLGCODE:
            return DLGC_WANTALLKEYS;
        default:
            return std::nullopt;
    }
}

bool Editor::insertFile(bool isRich, const char* path) {
    QFile file(QString::fromUtf8(path));
    if (isReadOnly() || !file.open(QIODevice::ReadOnly)) return false;
    const std::string content = file.readAll().toStdString();
    QTextDocument read;
    FillDocument(read, isRich ? ReadRtf(content) : ReadPlain(content));
    if (!leaveField()) return false;
    textCursor().insertFragment(QTextDocumentFragment(&read));
    return true;
}

void Editor::setOption(WPARAM option, LPARAM value) {
    const auto color = static_cast<DWORD>(value);
    if (option == RTCO_WORDWRAP) setLineWrapMode(value ? WidgetWidth : NoWrap);
    if (option == RTCO_BACKCOLOR) {
        QPalette colors = palette();
        colors.setColor(QPalette::Base, win32::ToQColor(color));
        colors.setColor(QPalette::Text, Qt::black);
        setPalette(colors);
    }
    if (option == RTCO_INPUTFIELDBACKCOLOR) {
        fieldColor_ = win32::ToQColor(color);
        markFields();
    }
}

// The colour isn't part of the text: it only shows what a field is.
void Editor::markFields() {
    QList<ExtraSelection> marks;
    if (fieldColor_.isValid())
        for (QTextBlock block = document()->begin(); block.isValid(); block = block.next())
            for (auto each = block.begin(); !each.atEnd(); ++each) {
                const QTextFragment letters = each.fragment();
                if (!letters.charFormat().hasProperty(kFieldName)) continue;
                ExtraSelection& mark = marks.emplace_back();
                mark.cursor = QTextCursor(document());
                mark.cursor.setPosition(letters.position());
                mark.cursor.setPosition(letters.position() + letters.length(), QTextCursor::KeepAnchor);
                mark.format.setBackground(fieldColor_);
            }
    setExtraSelections(marks);
}

// ---- Fields: a locked one is one letter to whoever edits around it

// What is about to be deleted takes locked fields whole.
void Editor::wholeFields(bool backward) {
    QTextCursor cursor = textCursor();
    int from = cursor.selectionStart(), to = cursor.selectionEnd();
    if (from == to) (backward ? from : to) += backward ? -1 : 1;
    const auto isLocked = [&](int position) {
        return !fieldAt(*document(), position).isEmpty() &&
               formatAt(*document(), position).boolProperty(kLocked);
    };
    if (!isLocked(from) && !isLocked(to - 1)) return;
    while (isLocked(from) && fieldAt(*document(), from - 1) == fieldAt(*document(), from)) --from;
    while (isLocked(to - 1) && fieldAt(*document(), to) == fieldAt(*document(), to - 1)) ++to;
    cursor.setPosition(from);
    cursor.setPosition(to, QTextCursor::KeepAnchor);
    setTextCursor(cursor);
}

bool Editor::leaveField() {
    if (textCursor().hasSelection()) {
        wholeFields(false);
        return true;
    }
    QTextCharFormat format = currentCharFormat();
    if (!format.boolProperty(kLocked)) return true;
    const int position = textCursor().position();
    if (fieldAt(*document(), position) == format.stringProperty(kFieldName)) return false;
    format.clearProperty(kFieldName);
    format.clearProperty(kLocked);
    setCurrentCharFormat(format);
    return true;
}

void Editor::removeSelection() {
    if (isReadOnly() || !textCursor().hasSelection()) return;
    wholeFields(false);
    textCursor().removeSelectedText();
}

void Editor::keyPressEvent(QKeyEvent* event) {
    if (!isReadOnly()) {
        const int key = event->key();
        const bool types = !event->text().isEmpty() && event->text().front().isPrint();
        if (key == Qt::Key_Backspace || key == Qt::Key_Delete)
            wholeFields(key == Qt::Key_Backspace);
        else if ((types || key == Qt::Key_Return || key == Qt::Key_Enter) && !leaveField())
            return;
    }
    QTextEdit::keyPressEvent(event);
}

void Editor::inputMethodEvent(QInputMethodEvent* event) {
    if (leaveField()) QTextEdit::inputMethodEvent(event);
}

void Editor::insertFromMimeData(const QMimeData* source) {
    if (leaveField()) QTextEdit::insertFromMimeData(source);
}

// ---- Looking for texts

void Editor::searchFor(const QString& text, bool matchesCase) {
    searched_ = text;
    matchesCase_ = matchesCase;
}

bool Editor::findNext(bool backward) {
    if (searched_.isEmpty()) return false;
    QTextDocument::FindFlags flags;
    flags.setFlag(QTextDocument::FindBackward, backward);
    flags.setFlag(QTextDocument::FindCaseSensitively, matchesCase_);
    if (find(searched_, flags)) return true;
    QTextCursor end(document());
    if (backward) end.movePosition(QTextCursor::End);
    const QTextCursor found = document()->find(searched_, end, flags);
    if (!found.isNull()) setTextCursor(found);
    return !found.isNull();
}

bool Editor::isFound() const {
    const Qt::CaseSensitivity letters = matchesCase_ ? Qt::CaseSensitive : Qt::CaseInsensitive;
    return !searched_.isEmpty() && textCursor().selectedText().compare(searched_, letters) == 0;
}

bool Editor::replaceFound(const QString& by) {
    if (!isReadOnly() && isFound()) textCursor().insertText(by);
    return findNext();
}

int Editor::replaceAll(const QString& by) {
    if (isReadOnly() || searched_.isEmpty()) return 0;
    QTextDocument::FindFlags flags;
    flags.setFlag(QTextDocument::FindCaseSensitively, matchesCase_);
    int replaced = 0;
    QTextCursor edit(document());
    edit.beginEditBlock();
    for (QTextCursor at(document()); !(at = document()->find(searched_, at, flags)).isNull(); ++replaced)
        at.insertText(by);
    edit.endEditBlock();
    return replaced;
}

namespace {

Editor* editorOf(HWND window) {
    return dynamic_cast<Editor*>(win32::ClientWidget(window));
}

}  // namespace

void SetDocument(HWND window, const Document& document) {
    if (Editor* editor = editorOf(window)) editor->show(document);
}

Document GetDocument(HWND window) {
    const Editor* editor = editorOf(window);
    return editor ? ReadDocument(*editor->document()) : Document(1);
}

int GetTextHeight(HWND window) {
    const Editor* editor = editorOf(window);
    return editor ? qCeil(editor->document()->size().height()) + 2 * editor->frameWidth() : 0;
}

}  // namespace richtext

bool InitRichText() {
    WNDCLASS description;
    description.lpszClassName = "KXRTC80";
    description.lpfnWndProc = win32::Control::procedure;
    description.style = CS_GLOBALCLASS | CS_DBLCLKS;
    static const bool registered =
        win32::RegisterWidgetClass(description, win32::MakeControl<richtext::Editor>);
    return registered;
}
