// Drawing a rectangle around gobs. Which of them it selects is for the painter to say (selection.cpp there).
#include <algorithm>

#include "surface/geometry.h"
#include "surface/input.h"

namespace surface {
namespace {

void ShowArrow() {
    SetCursor(LoadCursor(nullptr, IDC_ARROW));
}

}  // namespace

void DrawSurfaceLassoBegin(KXDRAW_CONTEXT& context, POINT clientPoint) {
    ShowArrow();
    context.buttonDown = false;
    CaptureMouse(context);
    const POINT start = ToLayout(context, clientPoint);
    context.lasso = {start.x, start.y, start.x, start.y};
    context.lassoTimer = SetTimer(context.window, kLassoTimer, kScrollInterval, nullptr);
    NotifyOwner(context, KXDN_BUTTONDOWN);
    UpdateGesture(context);
}

void DrawSurfaceLassoMove(KXDRAW_CONTEXT& context, POINT clientPoint) {
    ShowArrow();
    if (context.captured) {
        const POINT corner = ToLayout(context, clientPoint);
        context.lasso.right = corner.x;
        context.lasso.bottom = corner.y;
        UpdateGesture(context);
    }
}

void DrawSurfaceLassoEnd(KXDRAW_CONTEXT& context) {
    ShowArrow();
    StopTimer(context, context.lassoTimer);
    UpdateGesture(context);
    if (context.captured) {
        ReleaseMouse(context);
        NotifyOwner(context, KXDN_LASSODONE);
    }
}

}  // namespace surface

using namespace surface;

void kxDrawLasso(HWND window, bool on) {
    if (const ContextRef context(window); context) {
        if (!on && context->lassoTimer) CancelGesture(*context);
        context->lassoMode = on;
    }
}

bool kxDrawLassoState(HWND window) {
    const ContextRef context(window);
    return context && context->lassoMode;
}

bool kxDrawLassoRect(HWND window, RECT* rect) {
    const ContextRef context(window);
    if (!context || !context->lassoMode) return false;
    const auto [left, right] = std::minmax(context->lasso.left, context->lasso.right);
    const auto [top, bottom] = std::minmax(context->lasso.top, context->lasso.bottom);
    *rect = {PixelsToUnitsX(*context, left), PixelsToUnitsY(*context, top), PixelsToUnitsX(*context, right),
             PixelsToUnitsY(*context, bottom)};
    return true;
}

RECT kxDrawLassoEnds(HWND window) {
    const ContextRef context(window);
    if (!context) return {};
    const auto onGrid = [&](POINT point) { return context->snap ? Snapped(*context, point) : point; };
    const POINT from = onGrid({context->lasso.left, context->lasso.top});
    const POINT to = onGrid({context->lasso.right, context->lasso.bottom});
    return {from.x, from.y, to.x, to.y};
}
