// What the owner reads back and sets while it handles a notification.
#include "surface/geometry.h"
#include "surface/input.h"

using namespace surface;

namespace {

void ToUnits(const KXDRAW_CONTEXT& context, const Deltas& pixels, int units[4]) {
    units[0] = PixelsToUnitsX(context, pixels.left);
    units[1] = PixelsToUnitsY(context, pixels.top);
    units[2] = PixelsToUnitsX(context, pixels.right);
    units[3] = PixelsToUnitsY(context, pixels.bottom);
}

}  // namespace

void kxDrawClearModified(HWND window) {
    if (const ContextRef context(window); context) context->modified = false;
}

bool kxDrawIsModified(HWND window) {
    const ContextRef context(window);
    return context && context->modified;
}

HGOB kxDrawGetGob(HWND window) {
    const ContextRef context(window);
    return context ? HandleOf(context->lastHit) : nullptr;
}

void kxDrawSetGob(HWND window, HGOB gob) {
    if (const ContextRef context(window); context) context->lastHit = context->gobs.find(gob);
}

int kxDrawGetChar(HWND window) {
    const ContextRef context(window);
    return context && GetKeyState(VK_CONTROL) >= 0 ? context->reportedKey : 0;
}

int kxDrawGetKeydown(HWND) {
    return 0;
}

void kxDrawGetMousePos(HWND window, int* x, int* y) {
    if (const ContextRef context(window); context) {
        *x = PixelsToUnitsX(*context, context->anchor.x);
        *y = PixelsToUnitsY(*context, context->anchor.y);
    }
}

void kxDrawGetMoveRect(HWND window, int deltas[4]) {
    if (const ContextRef context(window); context) ToUnits(*context, context->pendingDeltas, deltas);
}

void kxDrawGetMoveDeltas(HWND window, int deltas[4]) {
    if (const ContextRef context(window); context) ToUnits(*context, context->acceptedDeltas, deltas);
}

int kxDrawReleaseCapture(HWND window) {
    if (const ContextRef context(window); context) CancelGesture(*context);
    return 0;
}

bool kxDrawGetScrollPositions(HWND window, int* horizontal, int* vertical) {
    const ContextRef context(window);
    if (!context || !horizontal || !vertical) return false;
    *horizontal = context->scroll.x;
    *vertical = context->scroll.y;
    return true;
}

DWORD kxDrawGetBkColor(HWND window) {
    const ContextRef context(window);
    return context ? context->backgroundColor : COLORNUMBER_WINDOW;
}

void kxDrawSetBkColor(HWND window, DWORD color) {
    if (const ContextRef context(window); context) {
        context->backgroundColor = color;
        InvalidateAll(*context);
    }
}

void kxDrawHilite(HWND window, HGOB gob) {
    const ContextRef context(window);
    if (KXDRAW_GOB* selection = context ? context->gobs.find(gob) : nullptr;
        context && selection != context->selection) {
        if (context->dragged) CancelGesture(*context);
        context->selection = selection;
        UpdateHandles(*context);
    }
}

void kxDrawOutline(HWND window, bool on) {
    if (const ContextRef context(window); context) {
        context->outlineMode = on;
        InvalidateAll(*context, false);
    }
}

bool kxDrawOutlineState(HWND window) {
    const ContextRef context(window);
    return context && context->outlineMode;
}
