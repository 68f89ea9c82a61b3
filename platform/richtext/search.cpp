#include "richtext/editor.h"

namespace richtext {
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

void tellNotFound(HWND dialog, const Editor& editor) {
    MessageBox(dialog, "\"" + editor.searched().toStdString() + "\" was not found.", GetWindowText(dialog),
               MB_ICONASTERISK | MB_OK);
}

std::intptr_t procedure(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_INITDIALOG) {
        SetProp(dialog, "editor", reinterpret_cast<void*>(lParam));
        const auto& editor = *reinterpret_cast<const Editor*>(lParam);
        const QString selected = editor.textCursor().selectedText();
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
    if (!found) tellNotFound(dialog, editor);
    return 1;
}

}  // namespace

void AskToFind(HWND window, Editor& editor) {
    DialogBoxIndirectParam(nullptr, kFind, window, procedure, reinterpret_cast<LPARAM>(&editor));
}

void AskToReplace(HWND window, Editor& editor) {
    DialogBoxIndirectParam(nullptr, kReplaceDialog, window, procedure, reinterpret_cast<LPARAM>(&editor));
}

}  // namespace richtext
