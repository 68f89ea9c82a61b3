// An icon above a caption that can be chosen by a click or the space bar.
#include <utility>

#include "runtime/drawing/drawing.h"
#include "surface/surface.h"
#include "win32/owned.h"

namespace {

constexpr const char* kStateProperty = "PROPKXT";
constexpr int kIconSize = 32;
// The icon spans 2 to 34 and the focus frame 0 to 36, so the caption starts just below both.
constexpr int kCaptionTop = 37;

constexpr UINT kSetSelected = WM_USER + 1;
constexpr UINT kGetSelected = WM_USER + 2;
constexpr UINT kSetIcon = WM_USER + 3;

enum Notification : unsigned { Selected = 1, Down, Left, Right, Up, GotFocus, DoubleClicked };

// Hangs on the window as a property from WM_CREATE to WM_DESTROY. The font is the button's own,
// while the icon is borrowed: it is never destroyed here and has to outlive its use by the button.
struct KXDRAW_BUTTONSTATE {
    HICON icon = nullptr;
    win32::Owned<HFONT> font;
    bool selected = false;
    bool focused = false;
    bool disabled = false;
    std::string caption;
};

struct CaptionColors {
    COLORREF background;
    COLORREF text;
};

CaptionColors CaptionColorsOf(const KXDRAW_BUTTONSTATE& state) {
    const COLORREF face = GetSysColor(COLOR_BTNFACE);
    // Tested before selected, so a disabled button looks grey even while it is chosen.
    if (state.disabled) return {face, GetSysColor(COLOR_GRAYTEXT)};
    if (state.selected) return {GetSysColor(COLOR_ACTIVECAPTION), GetSysColor(COLOR_CAPTIONTEXT)};
    // Picks a caption that stands out from the face: 0xC0C0C0 gets black text, 0x404040 gets
    // white.
    return {face, face < 0x808080 ? RGB(255, 255, 255) : RGB(0, 0, 0)};
}

void Paint(HWND window, const KXDRAW_BUTTONSTATE& state) {
    const win32::Painting dc(window);
    RECT client;
    GetClientRect(window, &client);
    FillRect(dc, client, GetSysColorBrush(COLOR_BTNFACE));
    // In a client area 100 wide the middle is 50, the icon runs from 34 to 66 and the focus frame
    // from 32 to 68.
    const int middle = client.right / 2;
    if (state.icon) DrawIcon(dc, middle - kIconSize / 2, 2, state.icon);
    if (state.font) SelectObject(dc, state.font);
    const CaptionColors colors = CaptionColorsOf(state);
    SetBkColor(dc, colors.background);
    SetTextColor(dc, colors.text);
    RECT caption{0, kCaptionTop, client.right, client.bottom};
    DrawText(dc, state.caption, &caption, DT_CENTER | DT_WORDBREAK);
    if (state.focused)
        DrawFocusRect(dc, {middle - kIconSize / 2 - 2, 0, middle + kIconSize / 2 + 2, kIconSize + 4});
}

void TellOwner(HWND window, Notification code) {
    SendMessage(GetParent(window), WM_COMMAND, MAKEWPARAM(static_cast<unsigned>(GetDlgCtrlID(window)), code),
                reinterpret_cast<LPARAM>(window));
}

void Repaint(HWND window) {
    InvalidateRect(window, nullptr, false);
}

// Only ever switches on, and a button already chosen stays silent, so the owner hears Selected
// once until kSetSelected clears the state. The notification comes last: the owner then sees the
// new state, and the state is not touched after a handler that may destroy the window.
void Choose(HWND window, KXDRAW_BUTTONSTATE& state) {
    if (!state.selected) {
        state.selected = true;
        Repaint(window);
        TellOwner(window, Selected);
    }
}

void ReportArrow(HWND window, WPARAM key) {
    constexpr struct {
        int key;
        Notification code;
    } kArrows[] = {{VK_LEFT, Left}, {VK_UP, Up}, {VK_RIGHT, Right}, {VK_DOWN, Down}};
    for (const auto& arrow : kArrows) {
        if (arrow.key == static_cast<int>(key)) {
            TellOwner(window, arrow.code);
            return;
        }
    }
}

// The button keeps a font of its own, in the look and height of the one it is given.
void CopyFont(KXDRAW_BUTTONSTATE& state, HFONT font) {
    // Dropped first, so a null font, or one that cannot be described, leaves the button without a
    // font and Paint with the one the DC comes with.
    state.font = {};
    if (LOGFONT look; font && GetFontDescription(font, &look)) {
        // The weight is always normal, even when the font given is bold.
        look.lfWeight = 400;
        state.font = win32::Owned(kxvmFontCreate(look));
    }
}

void Create(HWND window, const CREATESTRUCT& creation) {
    auto* state = new KXDRAW_BUTTONSTATE;
    state->caption = creation.lpszName;
    SetProp(window, kStateProperty, state);
}

void Destroy(HWND window, KXDRAW_BUTTONSTATE* state) {
    // The property goes before the state does, so later messages to the dying window find nothing
    // and fall through to DefWindowProc.
    RemoveProp(window, kStateProperty);
    delete state;
}

// Answers what the message table says; nothing for a message that is not the button's own.
bool HandleMessage(HWND window, KXDRAW_BUTTONSTATE& state, UINT message, WPARAM wParam, LPARAM lParam,
                   LRESULT* answer) {
    *answer = 1;
    // The answer is already 1 here; cases that need another value set it themselves. On false the
    // answer is ignored and DefWindowProc supplies one.
    switch (message) {
        case WM_SETFOCUS:
            state.focused = true;
            Repaint(window);
            TellOwner(window, GotFocus);
            return true;
        case WM_KILLFOCUS:
            state.focused = false;
            Repaint(window);
            return true;
        case WM_ENABLE:
            state.disabled = !wParam;
            Repaint(window);
            *answer = 0;
            return true;
        case WM_SETTEXT:
            state.caption = reinterpret_cast<const char*>(lParam);
            // Keeps the window's own text in step with the caption that Paint uses, so that
            // GetWindowText answers the same.
            DefWindowProc(window, message, wParam, lParam);
            return true;
        case WM_PAINT:
            Paint(window, state);
            return true;
        case WM_ERASEBKGND:
            return true;
        case WM_MOUSEACTIVATE:
            // Taking the focus here sends GotFocus to the owner before the click itself arrives
            // and reports Selected. The answer 1 is MA_ACTIVATE, which lets that click through.
            SetFocus(window);
            return true;
        case WM_SETFONT:
            CopyFont(state, reinterpret_cast<HFONT>(wParam));
            return true;
        // Without this a dialog would use the arrow keys to move between its controls, and
        // ReportArrow would never see them.
        case WM_GETDLGCODE:
            *answer = DLGC_WANTARROWS | DLGC_WANTCHARS;
            return true;
        case WM_KEYDOWN:
            ReportArrow(window, wParam);
            return true;
        case WM_CHAR:
            if (wParam == ' ') Choose(window, state);
            return true;
        case WM_LBUTTONDOWN:
            Choose(window, state);
            return true;
        case WM_LBUTTONDBLCLK:
            TellOwner(window, DoubleClicked);
            return true;
        case kSetSelected:
            // Compares the old state with the new one and repaints only on a change. The owner is
            // not told, since a change by message is not a choice by the user.
            if (std::exchange(state.selected, wParam != 0) != (wParam != 0)) Repaint(window);
            return true;
        case kGetSelected:
            *answer = state.selected;
            return true;
        case kSetIcon:
            state.icon = reinterpret_cast<HICON>(wParam);
            return true;
        default:
            return false;
    }
}

}  // namespace

LRESULT kxDrawBtWinProc(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_CREATE) {
        Create(window, *reinterpret_cast<const CREATESTRUCT*>(lParam));
        return 1;
    }
    auto* state = static_cast<KXDRAW_BUTTONSTATE*>(GetProp(window, kStateProperty));
    // Handled apart from the other messages because the state is gone afterwards.
    if (message == WM_DESTROY && state) {
        Destroy(window, state);
        return 1;
    }
    LRESULT answer = 0;
    return state && HandleMessage(window, *state, message, wParam, lParam, &answer)
               ? answer
               : DefWindowProc(window, message, wParam, lParam);
}
