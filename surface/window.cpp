// The surface's window: its class, its messages and its state.
#include "surface/geometry.h"
#include "surface/gob_list.h"
#include "surface/input.h"
#include "surface/painting.h"
#include "surface/tab_order.h"

namespace surface {
namespace {

constexpr UINT kSurfaceStyle = CS_GLOBALCLASS | CS_DBLCLKS | CS_HREDRAW | CS_VREDRAW;
constexpr UINT kTextBarStyle = CS_GLOBALCLASS | CS_HREDRAW | CS_VREDRAW;
constexpr unsigned kColumnCursor = 2;

HINSTANCE surfaceModule = nullptr;

POINT PointOf(LPARAM position) {
    return {GET_X_LPARAM(position), GET_Y_LPARAM(position)};
}

void DrawSurfaceCreate(HWND window, const CREATESTRUCT& creation) {
    static std::uint32_t surfacesMade = 0;
    const auto id = static_cast<int>(LOWORD(reinterpret_cast<std::uintptr_t>(creation.hMenu)));
    auto* context = new KXDRAW_CONTEXT(window, creation.hwndParent, id, ++surfacesMade);
    context->columnCursor = LoadCursor(surfaceModule, kColumnCursor);
    SetWindowLong(window, 0, reinterpret_cast<std::intptr_t>(context));
}

// The context goes with the last function that still uses it.
void DrawSurfaceDestroy(KXDRAW_CONTEXT& context) {
    StopTimer(context, context.lassoTimer);
    StopTimer(context, context.dragTimer);
    SetWindowLong(context.window, 0, 0);
    context.window = nullptr;
}

void DrawSurfaceSetCursor(const KXDRAW_CONTEXT& context, int hitCode) {
    const bool showsZone =
        context.zoneCursor && hitCode == HTCLIENT && !context.tabState && !context.zoomed();
    SetCursor(showsZone ? context.zoneCursor : LoadCursor(nullptr, IDC_ARROW));
}

void ReportChar(KXDRAW_CONTEXT& context, int character) {
    context.reportedKey = character;
    NotifyOwner(context, KXDN_CHAR);
    context.reportedKey = 0;
}

bool IsPress(UINT message) {
    return message == WM_LBUTTONDOWN || message == WM_LBUTTONDBLCLK || message == WM_RBUTTONDOWN;
}

bool IsInput(UINT message) {
    return IsPress(message) || message == WM_MOUSEMOVE || message == WM_LBUTTONUP || message == WM_KEYDOWN ||
           message == WM_CHAR;
}

void EditTabOrder(KXDRAW_CONTEXT& context, UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_KEYDOWN:
            TabOrderKey(context, static_cast<int>(wParam));
            break;
        case WM_CHAR:
            TabOrderChar(context, static_cast<int>(wParam));
            break;
        case WM_LBUTTONDOWN:
            TabOrderClick(context, PointOf(lParam));
            break;
        default:
            break;
    }
}

void Lasso(KXDRAW_CONTEXT& context, UINT message, WPARAM keys, LPARAM lParam) {
    const bool releaseMissed = message == WM_MOUSEMOVE && context.captured && !(keys & MK_LBUTTON);
    if (releaseMissed) {
        DrawSurfaceLassoEnd(context);
        return;
    }
    switch (message) {
        case WM_LBUTTONDOWN:
            DrawSurfaceLassoBegin(context, PointOf(lParam));
            break;
        case WM_MOUSEMOVE:
            DrawSurfaceLassoMove(context, PointOf(lParam));
            break;
        default:
            DrawSurfaceLassoEnd(context);
            break;
    }
}

void EditLayout(KXDRAW_CONTEXT& context, UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_KEYDOWN:
            DrawSurfaceKeyDown(context, static_cast<int>(wParam),
                               LOWORD(static_cast<std::uintptr_t>(lParam)));
            break;
        case WM_CHAR:
            ReportChar(context, static_cast<int>(wParam));
            break;
        case WM_LBUTTONDOWN:
            DrawSurfaceLButtonDown(context, PointOf(lParam));
            break;
        case WM_LBUTTONUP:
            if (ActiveObjectHasMouse(context))
                TellClickOutside(context, PointOf(lParam));
            else
                DrawSurfaceLButtonUp(context);
            break;
        case WM_MOUSEMOVE:
            DrawSurfaceMouseMove(context, PointOf(lParam), wParam);
            break;
        case WM_LBUTTONDBLCLK:
            DrawSurfaceDblClk(context);
            break;
        case WM_RBUTTONDOWN:
            DrawSurfaceRButtonDown(context, PointOf(lParam));
            break;
        default:
            break;
    }
}

void HandleInput(KXDRAW_CONTEXT& context, UINT message, WPARAM wParam, LPARAM lParam) {
    if (IsPress(message)) SetFocus(GetParent(context.window));
    if (context.zoomed()) return;
    const bool lassoMessage = message == WM_LBUTTONDOWN || message == WM_MOUSEMOVE || message == WM_LBUTTONUP;
    if (context.tabState)
        EditTabOrder(context, message, wParam, lParam);
    else if (context.lassoMode && lassoMessage)
        Lasso(context, message, wParam, lParam);
    else
        EditLayout(context, message, wParam, lParam);
}

LRESULT HandleMessage(KXDRAW_CONTEXT& context, UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_SIZE:
            DrawSurfaceSize(context, {LOWORD(static_cast<std::uintptr_t>(lParam)),
                                      HIWORD(static_cast<std::uintptr_t>(lParam))});
            return 0;
        case WM_PAINT:
            DrawSurfacePaint(context);
            return 0;
        case WM_ERASEBKGND:
            return 1;
        case WM_SETCURSOR:
            DrawSurfaceSetCursor(context, LOWORD(static_cast<std::uintptr_t>(lParam)));
            return 0;
        case WM_TIMER:
            DrawSurfaceScrollTimer(context);
            return 0;
        case WM_CAPTURECHANGED:
            // Not when we gave it up ourselves.
            if (context.captured) GiveUpGesture(context);
            return 0;
        case WM_COMMAND:  // the owner's windows on the surface report to him
            return SendMessage(context.owner, message, wParam, lParam);
        case WM_HSCROLL:
            DrawSurfaceHScroll(context, wParam);
            return 0;
        case WM_VSCROLL:
            DrawSurfaceVScroll(context, wParam);
            return 0;
        default:
            return DefWindowProc(context.window, message, wParam, lParam);
    }
}

}  // namespace

HINSTANCE SurfaceModule() {
    return surfaceModule;
}

}  // namespace surface

using namespace surface;

int KXZVD_Init(HINSTANCE module) {
    surfaceModule = module;
    const HCURSOR arrow = LoadCursor(nullptr, IDC_ARROW);
    const HBRUSH face = GetSysColorBrush(COLOR_BTNFACE);
    RegisterClass({kSurfaceStyle, kxDrawWinProc, 1, module, nullptr, arrow, GetSysColorBrush(COLOR_WINDOW),
                   SURFACE_CLASS});
    RegisterClass({kSurfaceStyle, kxDrawBtWinProc, 1, module, nullptr, arrow, face, PICTURE_BUTTON_CLASS});
    RegisterClass({kSurfaceStyle, kxDrawColorWinProc, 1, module, nullptr, arrow, face, COLOR_PALETTE_CLASS});
    RegisterClass({kTextBarStyle, kxDrawTBWinProc, 1, module, nullptr, arrow, face, TEXT_BAR_CLASS});
    return 1;
}

LRESULT kxDrawWinProc(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_CREATE) {
        DrawSurfaceCreate(window, *reinterpret_cast<const CREATESTRUCT*>(lParam));
        return 0;
    }
    const ContextRef context(window);
    if (!context) return DefWindowProc(window, message, wParam, lParam);
    if (message == WM_DESTROY) {
        DrawSurfaceDestroy(*context);
        return DefWindowProc(window, message, wParam, lParam);
    }
    if (IsInput(message)) {
        HandleInput(*context, message, wParam, lParam);
        return 0;
    }
    return HandleMessage(*context, message, wParam, lParam);
}
