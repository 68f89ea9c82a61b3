#include <QRegularExpression>

#include "richtext/editor.h"
#include "richtext/editor_fields.h"

namespace richtext {

void Editor::searchFor(const QString& text, bool matchesCase) {
    searched_ = text;
    matchesCase_ = matchesCase;
}

// Fields may end within what is looked for.
QTextCursor Editor::found(const QTextCursor& start, bool backward) const {
    QString pattern;
    for (const QChar letter : searched_) {
        if (!pattern.isEmpty() && !letter.isLowSurrogate()) pattern += FieldEndPattern();
        pattern += letter.isLowSurrogate() || letter.isHighSurrogate()
                       ? QString(letter)
                       : QRegularExpression::escape(QString(letter));
    }
    const QRegularExpression expression(pattern, matchesCase_ ? QRegularExpression::NoPatternOption
                                                              : QRegularExpression::CaseInsensitiveOption);
    return document()->find(expression, start,
                            backward ? QTextDocument::FindBackward : QTextDocument::FindFlags());
}

bool Editor::findNext(bool backward) {
    if (searched_.isEmpty()) return false;
    QTextCursor next = found(textCursor(), backward);
    if (next.isNull()) {
        QTextCursor end(document());
        if (backward) end.movePosition(QTextCursor::End);
        next = found(end, backward);
    }
    if (!next.isNull()) setTextCursor(next);
    return !next.isNull();
}

bool Editor::isFound() const {
    const Qt::CaseSensitivity letters = matchesCase_ ? Qt::CaseSensitive : Qt::CaseInsensitive;
    return !searched_.isEmpty() && WithoutEnds(textCursor().selectedText()).compare(searched_, letters) == 0;
}

bool Editor::replaceFound(const QString& by) {
    if (isFound() && !HoldsLocked(textCursor())) {
        const Replacement step(*this);
        if (prepareTyping()) textCursor().insertText(by);
    }
    return findNext();
}

int Editor::replaceAll(const QString& by) {
    if (isReadOnly() || searched_.isEmpty()) return 0;
    int replaced = 0;
    QTextCursor edit(document());
    edit.beginEditBlock();
    for (QTextCursor at(document()); !(at = found(at, false)).isNull();) {
        if (HoldsLocked(at)) continue;
        PrepareTyping(at);
        at.insertText(by);
        ++replaced;
    }
    edit.endEditBlock();
    return replaced;
}

namespace {

constexpr int kWhat = 10, kBy = 11, kCase = 12, kReplace = 20, kReplaceAll = 21;

constexpr DialogControl kFindControls[] = {
    dialog::label("Fi&nd what:").at(0, 0),
    dialog::edit(kWhat).at(0, 1).size(30),
    dialog::check(kCase, "Match &case").at(1, 1),
};
constexpr DialogControl kFindButtons[] = {dialog::ok("&Find Next"), dialog::cancel()};
constexpr DialogTemplate kFind{"Find", kFindControls, kFindButtons};

constexpr DialogControl kReplaceControls[] = {
    dialog::label("Fi&nd what:").at(0, 0),        dialog::edit(kWhat).at(0, 1).size(30),
    dialog::label("Re&place with:").at(1, 0),     dialog::edit(kBy).at(1, 1).size(30),
    dialog::check(kCase, "Match &case").at(2, 1),
};
constexpr DialogControl kReplaceButtons[] = {dialog::ok("&Find Next"), dialog::button(kReplace, "&Replace"),
                                             dialog::button(kReplaceAll, "Replace &All"),
                                             dialog::cancel("Close")};
constexpr DialogTemplate kReplaceDialog{"Replace", kReplaceControls, kReplaceButtons};

void TellNotFound(HWND dialog, const Editor& editor) {
    MessageBox(dialog, "\"" + editor.searched().toStdString() + "\" was not found.", GetWindowText(dialog),
               MB_ICONASTERISK | MB_OK);
}

std::intptr_t Procedure(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_INITDIALOG) {
        SetProp(dialog, "editor", reinterpret_cast<void*>(lParam));
        const auto& editor = *reinterpret_cast<const Editor*>(lParam);
        const QString selected = WithoutEnds(editor.textCursor().selectedText());
        SetDlgItemText(dialog, kWhat, (selected.isEmpty() ? editor.searched() : selected).toStdString());
        return 1;
    }
    if (message != WM_COMMAND || HIWORD(wParam)) return 0;
    const int command = LOWORD(wParam);
    if (command == IDCANCEL) return EndDialog(dialog, IDCANCEL);
    if (command != IDOK && command != kReplace && command != kReplaceAll) return 0;
    Editor& editor = *static_cast<Editor*>(GetProp(dialog, "editor"));
    editor.searchFor(QString::fromStdString(GetDlgItemText(dialog, kWhat)),
                     IsDlgButtonChecked(dialog, kCase));
    const QString by = QString::fromStdString(GetDlgItemText(dialog, kBy));
    const bool found = command == kReplace      ? editor.replaceFound(by)
                       : command == kReplaceAll ? editor.replaceAll(by) > 0
                                                : editor.findNext();
    if (!found) TellNotFound(dialog, editor);
    return 1;
}

}  // namespace

void AskToFind(HWND window, Editor& editor) {
    DialogBoxIndirectParam(nullptr, kFind, window, Procedure, reinterpret_cast<LPARAM>(&editor));
}

void AskToReplace(HWND window, Editor& editor) {
    DialogBoxIndirectParam(nullptr, kReplaceDialog, window, Procedure, reinterpret_cast<LPARAM>(&editor));
}

}  // namespace richtext
