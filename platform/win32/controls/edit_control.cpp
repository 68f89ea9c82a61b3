#include "win32/controls/edit_control.h"

#include <QKeyEvent>
#include <algorithm>

#include "win32/controls/parent_colors.h"
#include "win32/core/qt_values.h"
#include "win32/gdi/qt_bridge.h"
#include "win32/left_out.h"
#include "win32/text_case.h"

namespace win32 {
namespace {

// The end of one among several lines is two bytes for the caller and one character for Qt.
int BytesOf(QChar character, bool severalLines) {
    if (severalLines && character == QLatin1Char('\n')) return 2;
    if (character.isHighSurrogate()) return 4;
    if (character.isLowSurrogate()) return 0;
    return character.unicode() < 0x80 ? 1 : character.unicode() < 0x800 ? 2 : 3;
}

int BytesBefore(const QString& text, int position, bool severalLines) {
    int bytes = 0;
    for (int i = 0; i < position && i < text.size(); ++i) bytes += BytesOf(text[i], severalLines);
    return bytes;
}

int PositionAt(const QString& text, std::intptr_t bytes, bool severalLines) {
    int position = 0;
    while (position < text.size() && bytes > 0) bytes -= BytesOf(text[position++], severalLines);
    return position;
}

QString InCase(QString text, DWORD style) {
    if (style & ES_UPPERCASE) return std::move(text).toUpper();
    return style & ES_LOWERCASE ? std::move(text).toLower() : text;
}

}  // namespace

QWidget* MakeEdit(const CREATESTRUCT& create, QWidget* parent) {
    if (create.style & ES_MULTILINE) return new EditText(create, parent);
    return new EditLine(create, parent);
}

// A field of one line has the ends of others as they were put in.
QString EditControl::content() const {
    return severalLines() ? text().remove(QLatin1Char('\r')) : text();
}

LRESULT EditControl::giveSelection(WPARAM from, LPARAM to) const {
    const QString content = this->content();
    const auto [first, last] = selection();
    const int begin = BytesBefore(content, first, severalLines());
    const int end = BytesBefore(content, last, severalLines());
    if (auto* target = reinterpret_cast<int*>(from)) *target = begin;
    if (auto* target = reinterpret_cast<int*>(to)) *target = end;
    return static_cast<LRESULT>(MAKELONG(static_cast<unsigned>(begin), static_cast<unsigned>(end)));
}

void EditControl::selectText(std::intptr_t from, std::intptr_t to) {
    const QString content = this->content();
    const int caret = selection().second;
    if (from == -1) return select(caret, caret);
    const int last = to == -1 ? static_cast<int>(content.size()) : PositionAt(content, to, severalLines());
    select(PositionAt(content, from, severalLines()), last);
}

std::optional<LRESULT> EditControl::answer(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case EM_GETSEL:
            return giveSelection(wParam, lParam);
        case EM_SETSEL:
            // Callers pass -1 as an int or as a whole word.
            selectText(static_cast<int>(wParam), static_cast<int>(lParam));
            return TRUE;
        case EM_SETRECT:
            placeText(*reinterpret_cast<const RECT*>(lParam));
            // It is part of another control, which leads the Tab key.
            isPart_ = true;
            ClientWidget(handle())->setFocusPolicy(Qt::ClickFocus);
            return 0;
        case EM_SCROLLCARET:
            showCaret();
            return TRUE;
        case EM_REPLACESEL:
            replaceSelection(TextIn(lParam).remove(QLatin1Char('\r')), wParam != 0);
            return TRUE;
        case EM_LIMITTEXT:
            limit(static_cast<int>(wParam));
            return TRUE;
        case EM_GETLIMITTEXT:
            return limit();
        case EM_GETLEFTOUT:
            return missing();
        case EM_SETLEFTOUT:
            leftOut_ = static_cast<int>(wParam);
            return TRUE;
        case EM_GETMODIFY:
            return isModifiedField();
        case EM_SETMODIFY:
            setModifiedField(wParam != 0);
            return 0;
        case EM_SETREADONLY:
            setReadOnlyField(wParam != 0);
            return TRUE;
        case EM_GETLINECOUNT:
            return lineCount();
        case EM_FMTLINES:
            setWrapMarks(wParam != 0);
            return static_cast<LRESULT>(wParam);
        case EM_CANUNDO:
            return canUndoField();
        case WM_GETDLGCODE:
            return DLGC_WANTCHARS | DLGC_WANTARROWS;
        case WM_COPY:
            copySelection();
            return TRUE;
        case WM_CUT:
            cutSelection();
            return TRUE;
        case WM_PASTE:
            pasteClipboard();
            return TRUE;
        case WM_CLEAR:
            replaceSelection({}, true);
            return TRUE;
        case WM_UNDO:
        case EM_UNDO:
            undoEdit();
            return TRUE;
        case EM_EMPTYUNDOBUFFER:
            forgetEdits();
            return 0;
        default:
            return std::nullopt;
    }
}

bool EditControl::types(const QKeyEvent& event) {
    const auto held = event.modifiers() & (Qt::ControlModifier | Qt::AltModifier);
    if (held == Qt::ControlModifier) return false;  // a command; many of these keys have a text nevertheless
    const QList<uint> letters = event.text().toUcs4();
    return !letters.isEmpty() && QChar::isPrint(letters[0]);
}

bool EditControl::sendsClipboardKey(const QKeyEvent& event) const {
    const UINT message = event.matches(QKeySequence::Copy)    ? WM_COPY
                         : event.matches(QKeySequence::Cut)   ? WM_CUT
                         : event.matches(QKeySequence::Paste) ? WM_PASTE
                                                              : 0;
    if (message) SendMessage(handle(), message, 0, 0);
    return message != 0;
}

void EditControl::sendFromMenu(const QMenu& menu) const {
    constexpr std::pair<const char*, UINT> kItems[] = {
        {"edit-copy", WM_COPY}, {"edit-cut", WM_CUT}, {"edit-paste", WM_PASTE}, {"edit-delete", WM_CLEAR}};
    for (const auto& [name, message] : kItems)
        if (auto* item = menu.findChild<QAction*>(QLatin1String(name))) {
            QObject::disconnect(item, &QAction::triggered, nullptr, nullptr);
            QObject::connect(item, &QAction::triggered, item,
                             [this, message = message] { SendMessage(handle(), message, 0, 0); });
        }
}

bool EditControl::leavesToOwner(const QEvent& event) const {
    if (event.type() != QEvent::ShortcutOverride && event.type() != QEvent::KeyPress) return false;
    const auto& key = static_cast<const QKeyEvent&>(event);
    // Alt and a letter mean a command, also where there is none.
    if (event.type() == QEvent::KeyPress)
        return (key.modifiers() & ~Qt::ShiftModifier) == Qt::AltModifier && types(key);
    const bool isOwners = hasStyle(ES_OWNERUNDO);
    return (key.matches(QKeySequence::Undo) && (isOwners || !canUndoField())) ||
           (key.matches(QKeySequence::Redo) && (isOwners || !canRedoField()));
}

bool EditControl::takesRedo(QEvent& event) {
    if (event.type() != QEvent::ShortcutOverride && event.type() != QEvent::KeyPress) return false;
    const auto& key = static_cast<const QKeyEvent&>(event);
    const bool isRedo = key.modifiers() == Qt::ControlModifier && key.key() == Qt::Key_Y;
    if (!isRedo || hasStyle(ES_OWNERUNDO) || !canRedoField()) return false;
    event.accept();
    if (event.type() == QEvent::KeyPress) redoEdit();
    return true;
}

QString EditControl::admitted(QString text, int room) const {
    text = InCase(std::move(text), style_);
    // Half of a letter beyond the first plane is none.
    if (room > 0 && room < text.size() && text[room - 1].isHighSurrogate()) --room;
    return text.left(std::max(room, 0));
}

// A press in the control that it is part of leaves the focus here until that hears of it. In dialogs nobody
// else takes it, and Qt would change the order for the Tab key.
void EditControl::focusChanged(bool gained) {
    QWidget* const whole = isPart_ ? ClientWidget(GetParent(handle())) : nullptr;
    if (whole && whole->focusPolicy() == Qt::NoFocus)
        whole->setFocusProxy(gained ? ClientWidget(handle()) : nullptr);
    reportCommand(gained ? EN_SETFOCUS : EN_KILLFOCUS);
}

void EditControl::reportChange() {
    // Who begins anew, takes back what he typed or mends what stands further in front has seen it.
    const int length = static_cast<int>(content().size());
    if (leftOut_ && (length <= 1 || canRedoField() || selection().first < length)) leftOut_ = 0;
    if (handle()) SendCommand(handle(), EN_CHANGE);
}

// Neither a blank behind the text nor a key that was pressed twice for a code of one letter is a loss.
void EditControl::leaveOut(const QString& typed) {
    if (!typed.trimmed().isEmpty() && InCase(typed, style_) != content())
        leftOut_ += static_cast<int>(typed.size());
}

// Whoever makes room has seen what he typed. But who only takes back what had no room doesn't look: the
// field has lost as many of the letters before.
int EditControl::missing() const {
    if (!leftOut_) return 0;
    const int room = limit() - static_cast<int>(content().size());
    return room <= 0 || room == leftOut_ ? leftOut_ : 0;
}

void EditControl::reportCut() const {
    if (handle()) SendCommand(handle(), EN_MAXTEXT);
}

void EditControl::useColors(QWidget& field, bool readOnly) const {
    ParentColors colors =
        AskParentColors(handle(), readOnly || !field.isEnabled() ? WM_CTLCOLORSTATIC : WM_CTLCOLOREDIT);
    if (readOnly && !colors.background) colors.background = ToQColor(GetSysColor(COLOR_BTNFACE));
    ApplyParentColors(field, colors);
}

}  // namespace win32

std::string GetTextInCase(std::string_view text, DWORD style) {
    return win32::InCase(win32::ToQString(text), style).toStdString();
}
