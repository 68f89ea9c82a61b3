// What the right mouse button offers over a text.
#include "richtext/editor.h"
#include "win32/owned.h"

namespace richtext {
namespace {

struct MenuCommand {
    RTC_MESSAGE message;
    const char* text;  // empty: a separator
    bool (*enabled)(const Editor& editor);
};

bool CanWrite(const Editor& editor) {
    return !editor.isReadOnly();
}
bool HasSelection(const Editor& editor) {
    return editor.textCursor().hasSelection();
}
bool CanRemove(const Editor& editor) {
    return CanWrite(editor) && HasSelection(editor);
}

constexpr MenuCommand kMenu[] = {
    {RTCM_UNDO, "&Undo\tCtrl+Z", [](const Editor& editor) { return editor.canUndo(); }},
    {{}, "", nullptr},
    {RTCM_CUT, "Cu&t\tCtrl+X", CanRemove},
    {RTCM_COPY, "&Copy\tCtrl+C", HasSelection},
    {RTCM_PASTE, "&Paste\tCtrl+V",
     [](const Editor& editor) { return CanWrite(editor) && editor.canPaste(); }},
    {RTCM_DELETE, "&Delete\tDel", CanRemove},
    {{}, "", nullptr},
    {RTCM_SELECTALL, "Select &All\tCtrl+A", [](const Editor&) { return true; }},
};

}  // namespace

// At the pointer, or below the caret when a key asked for it.
void Editor::showMenu(LPARAM place) {
    if (!hasMenu_) return;
    QPoint point(GET_X_LPARAM(place), GET_Y_LPARAM(place));
    if (place == -1) point = viewport()->mapToGlobal(cursorRect().bottomLeft());
    const win32::Owned menu(CreatePopupMenu());
    for (const MenuCommand& command : kMenu) {
        const bool separates = !*command.text;
        const UINT state = separates ? MF_SEPARATOR : command.enabled(*this) ? MF_ENABLED : MF_GRAYED;
        AppendMenu(menu, state, command.message, command.text);
    }
    const HWND window = handle();
    const int chosen = TrackPopupMenu(menu, TPM_RIGHTBUTTON | TPM_RETURNCMD, point.x(), point.y(), window);
    if (chosen) SendMessage(window, static_cast<UINT>(chosen), 0, 0);
}

}  // namespace richtext
