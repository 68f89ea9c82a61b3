// A rounded box with a text, or a picture, that goes on and off with each click.
#include "runtime/drawing/drawing.h"
#include "surface/surface.h"
#include "win32/owned.h"

namespace {

constexpr UINT kSetOn = WM_USER + 2;
constexpr UINT kAddBitmap = WM_USER + 3;
constexpr unsigned kClicked = 1;

// The font and both bitmaps are borrowed and never deleted here. Once first is set the bar shows
// pictures instead of its text; second, if there is one, is the picture for the on state.
struct KXDRAW_TEXTBAR {
    HWND parent = nullptr;
    bool on = false;
    HFONT font = nullptr;
    HBITMAP first = nullptr;
    HBITMAP second = nullptr;
    int id = 0;
    SIZE size;
    std::string text;
};

void PaintText(HDC dc, const KXDRAW_TEXTBAR& bar) {
    const bool inverse = bar.on && !bar.second;
    SelectObject(dc, GetStockObject(inverse ? StockBrush::Black : StockBrush::White));
    // The corners are as wide and as high as a quarter of the bar's width: 20 by 20 for a width of
    // 80.
    RoundRect(dc, 0, 0, bar.size.cx, bar.size.cy, bar.size.cx / 4, bar.size.cx / 4);
    if (bar.font) SelectObject(dc, bar.font);
    SetBkMode(dc, TRANSPARENT);
    SetTextColor(dc, inverse ? RGB(255, 255, 255) : RGB(0, 0, 0));
    RECT rect{0, 0, bar.size.cx, bar.size.cy};
    // DT_NOPREFIX makes an ampersand show as itself instead of underlining the next character.
    DrawText(dc, bar.text, &rect, DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOCLIP | DT_NOPREFIX);
}

void PaintBitmap(HDC dc, const KXDRAW_TEXTBAR& bar) {
    // With a single bitmap the on state is shown by inverting it, so the inversion has to follow
    // the drawing.
    kxvmDrawBitmap(dc, bar.on && bar.second ? bar.second : bar.first, -1, -1);
    if (bar.on && !bar.second) InvertRect(dc, {0, 0, bar.size.cx, bar.size.cy});
}

// The temporary Painting lives to the end of the full statement, so the DC stays valid for the
// whole call.
void TextBarPaint(HWND window, const KXDRAW_TEXTBAR& bar) {
    (bar.first ? PaintBitmap : PaintText)(win32::Painting(window), bar);
}

void TextBarCreate(HWND window, const CREATESTRUCT& creation) {
    auto* bar = new KXDRAW_TEXTBAR;
    bar->parent = creation.hwndParent;
    // For a child window hMenu carries the control's id rather than a menu.
    bar->id = LOWORD(reinterpret_cast<std::uintptr_t>(creation.hMenu));
    bar->size = {creation.cx, creation.cy};
    bar->text = creation.lpszName;
    SetWindowLong(window, 0, reinterpret_cast<std::intptr_t>(bar));
}

void Repaint(HWND window) {
    // Asks for erasing, because a rounded box leaves the corners of the window unpainted.
    InvalidateRect(window, nullptr, true);
}

// Answers the state before the switch, which becomes the reply to kSetOn. Nothing is repainted
// when the state stays the same, and the owner is not told: only a click does that.
LRESULT SwitchTo(HWND window, KXDRAW_TEXTBAR& bar, bool on) {
    const bool before = bar.on;
    if (before != on) {
        bar.on = on;
        Repaint(window);
    }
    return before;
}

}  // namespace

LRESULT kxDrawTBWinProc(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_CREATE) {
        TextBarCreate(window, *reinterpret_cast<const CREATESTRUCT*>(lParam));
        return 0;
    }
    auto* bar = reinterpret_cast<KXDRAW_TEXTBAR*>(GetWindowLong(window, 0));
    if (!bar) return DefWindowProc(window, message, wParam, lParam);
    switch (message) {
        case WM_DESTROY:
            // Cleared before the delete, so that later messages find no bar and go to
            // DefWindowProc.
            SetWindowLong(window, 0, 0);
            delete bar;
            return DefWindowProc(window, message, wParam, lParam);
        case WM_SIZE:
            bar->size = {LOWORD(static_cast<std::uintptr_t>(lParam)),
                         HIWORD(static_cast<std::uintptr_t>(lParam))};
            return 0;
        case WM_SETTEXT:
            bar->text = reinterpret_cast<const char*>(lParam);
            // Lets the window store the text too, as GetWindowText reads it from there and not
            // from the bar's copy.
            DefWindowProc(window, message, wParam, lParam);
            Repaint(window);
            return 0;
        case WM_PAINT:
            TextBarPaint(window, *bar);
            return 0;
        case WM_SETFONT:
            bar->font = reinterpret_cast<HFONT>(wParam);
            // In WM_SETFONT lParam says whether the sender wants the control redrawn at once.
            if (lParam) Repaint(window);
            return 0;
        case WM_LBUTTONDOWN:
            // The switch comes before the message, so the owner hears of a click that has already
            // taken effect. The bar is not used once the message is sent, since the owner may
            // destroy the window while handling it.
            SwitchTo(window, *bar, !bar->on);
            SendMessage(bar->parent, WM_COMMAND, MAKEWPARAM(static_cast<unsigned>(bar->id), kClicked),
                        reinterpret_cast<LPARAM>(window));
            return 0;
        case kSetOn:
            return SwitchTo(window, *bar, wParam != 0);
        // The first bitmap becomes the normal picture; each later one lands in second and replaces
        // the one there.
        case kAddBitmap:
            (bar->first ? bar->second : bar->first) = reinterpret_cast<HBITMAP>(wParam);
            Repaint(window);
            return 0;
        default:
            return DefWindowProc(window, message, wParam, lParam);
    }
}
