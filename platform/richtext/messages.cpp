// What the text's window answers.
#include <algorithm>

#include "richtext/editor.h"
#include "richtext/qt_document.h"
#include "runtime/drawing/drawing.h"
#include "win32/gdi/qt_bridge.h"

namespace richtext {
namespace {

struct Message {
    UINT number;
    LRESULT (*answer)(HWND window, Editor& editor, WPARAM wParam, LPARAM lParam);
};

template <QTextCursor::MoveOperation movement>
LRESULT Extend(HWND, Editor& editor, WPARAM, LPARAM) {
    editor.extend(movement);
    return 0;
}

LRESULT StyleOf(const Editor& editor) {
    const Format format = editor.format();
    return static_cast<LRESULT>((format.bold ? RTCS_BOLD : 0) | (format.underline ? RTCS_UNDERLINE : 0) |
                                (format.italic ? RTCS_ITALIC : 0) | (format.strikeOut ? RTCS_STRIKEOUT : 0));
}

LRESULT SetFormat(HWND, Editor& editor, WPARAM style, LPARAM points) {
    constexpr WPARAM kKeeps = 255;
    constexpr unsigned kAll = RTCS_BOLD | RTCS_UNDERLINE | RTCS_ITALIC | RTCS_STRIKEOUT;
    const unsigned changed = style == kKeeps ? 0 : HIWORD(style) ? HIWORD(style) : kAll;
    QTextCharFormat change;
    if (changed & RTCS_BOLD) change.setFontWeight(style & RTCS_BOLD ? QFont::Bold : QFont::Normal);
    if (changed & RTCS_UNDERLINE) change.setFontUnderline(style & RTCS_UNDERLINE);
    if (changed & RTCS_ITALIC) change.setFontItalic(style & RTCS_ITALIC);
    if (changed & RTCS_STRIKEOUT) change.setFontStrikeOut(style & RTCS_STRIKEOUT);
    if (points > 0) SetPointSize(change, static_cast<double>(points));
    editor.changeFormat(change);
    return 0;
}

constexpr Message kMessages[] = {
    {RTCM_INSERTFILE,
     [](HWND, Editor& editor, WPARAM kind, LPARAM path) -> LRESULT {
         return editor.insertFile(kind == 3, win32::TextIn(path));
     }},
    {RTCM_DELETE,
     [](HWND, Editor& editor, WPARAM, LPARAM) -> LRESULT { return editor.removeSelection(), 0; }},
    {RTCM_COPY, [](HWND, Editor& editor, WPARAM, LPARAM) -> LRESULT { return editor.copy(), 0; }},
    {RTCM_CUT, [](HWND, Editor& editor, WPARAM, LPARAM) -> LRESULT { return editor.cutSelection(), 0; }},
    {RTCM_INSERTFIELD,
     [](HWND, Editor& editor, WPARAM, LPARAM name) -> LRESULT {
         return editor.insertField(win32::TextIn(name));
     }},
    {RTCM_INSERTPICTURE,
     [](HWND, Editor& editor, WPARAM, LPARAM path) -> LRESULT {
         return editor.insertPicture(win32::TextIn(path));
     }},
    {RTCM_PASTE, [](HWND, Editor& editor, WPARAM, LPARAM) -> LRESULT { return editor.paste(), 0; }},
    {RTCM_SELECTALL, [](HWND, Editor& editor, WPARAM, LPARAM) -> LRESULT { return editor.selectAll(), 0; }},
    {RTCM_SELECTLINE, [](HWND, Editor& editor, WPARAM, LPARAM) -> LRESULT { return editor.selectLine(), 0; }},
    {RTCM_SELECTWORD, [](HWND, Editor& editor, WPARAM, LPARAM) -> LRESULT { return editor.selectWord(), 0; }},
    {RTCM_SELECTABOVE, Extend<QTextCursor::Up>},
    {RTCM_SELECTBELOW, Extend<QTextCursor::Down>},
    {RTCM_SELECTRIGHT, Extend<QTextCursor::Right>},
    {RTCM_SELECTLEFT, Extend<QTextCursor::Left>},
    {RTCM_SETCHARFORMAT, SetFormat},
    {RTCM_GETSTYLE, [](HWND, Editor& editor, WPARAM, LPARAM) -> LRESULT { return StyleOf(editor); }},
    {RTCM_SETFACENAME,
     [](HWND, Editor& editor, WPARAM, LPARAM face) -> LRESULT {
         QTextCharFormat change;
         change.setFontFamilies({win32::TextIn(face)});
         editor.changeFormat(change);
         return 0;
     }},
    {RTCM_SETALIGNMENT,
     [](HWND, Editor& editor, WPARAM alignment, LPARAM) -> LRESULT {
         editor.changeLayout([&](Layout& layout) {
             layout.alignment = static_cast<Alignment>(std::min<WPARAM>(alignment, 3));
         });
         return 0;
     }},
    {RTCM_SETPOINTER,
     [](HWND, Editor& editor, WPARAM, LPARAM name) -> LRESULT {
         const HCURSOR pointer = kxvmPointerCalled(reinterpret_cast<const char*>(name));
         editor.viewport()->setCursor(pointer ? win32::ToQCursor(pointer) : Qt::IBeamCursor);
         return 0;
     }},
    {RTCM_CANUNDO, [](HWND, Editor& editor, WPARAM, LPARAM) -> LRESULT { return editor.canUndo(); }},
    {RTCM_UNDO, [](HWND, Editor& editor, WPARAM, LPARAM) -> LRESULT { return editor.undo(), 0; }},
    {RTCM_CANCOPY,
     [](HWND, Editor& editor, WPARAM, LPARAM) -> LRESULT { return editor.textCursor().hasSelection(); }},
    {RTCM_CANPASTE,
     [](HWND, Editor& editor, WPARAM, LPARAM) -> LRESULT {
         return !editor.isReadOnly() && editor.canPaste();
     }},
    {RTCM_SETOPTION,
     [](HWND, Editor& editor, WPARAM option, LPARAM value) -> LRESULT {
         editor.setOption(option, value);
         return 0;
     }},
    {RTCM_FIND,
     [](HWND window, Editor& editor, WPARAM, LPARAM) -> LRESULT { return AskToFind(window, editor), 0; }},
    {RTCM_FINDNEXT, [](HWND, Editor& editor, WPARAM, LPARAM) -> LRESULT { return editor.findNext(); }},
    {RTCM_FINDPREVIOUS,
     [](HWND, Editor& editor, WPARAM, LPARAM) -> LRESULT { return editor.findNext(true); }},
    {RTCM_REPLACE,
     [](HWND window, Editor& editor, WPARAM, LPARAM) -> LRESULT { return AskToReplace(window, editor), 0; }},
    {EM_SETREADONLY,
     [](HWND, Editor& editor, WPARAM readOnly, LPARAM) -> LRESULT {
         editor.setReadOnly(readOnly != 0);
         return TRUE;
     }},
    {WM_GETDLGCODE, [](HWND, Editor&, WPARAM, LPARAM) -> LRESULT { return DLGC_WANTALLKEYS; }},
};

}  // namespace

std::optional<LRESULT> Editor::answer(UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_CONTEXTMENU) {
        showMenu(lParam);
        return 0;
    }
    const auto row = std::ranges::find(kMessages, message, &Message::number);
    if (row == std::end(kMessages)) return std::nullopt;
    return row->answer(handle(), *this, wParam, lParam);
}

}  // namespace richtext
