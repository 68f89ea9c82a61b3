// What all gestures of the mouse share: capture, timers, and the way out.
#include <utility>

#include "surface/geometry.h"
#include "surface/input.h"

namespace surface {
namespace {

// A bar or separator that is being dragged has moved already, though nothing follows it before the drop.
void PutBack(KXDRAW_CONTEXT& context) {
    if (context.hotSection && context.hotSectionOrigin >= 0) {
        context.hotSection->boundary = context.hotSectionOrigin;
        InvalidateAll(context);
    }
    if (context.hotColumn && context.hotColumnOrigin >= 0) {
        context.hotColumn->separator = context.hotColumnOrigin;
        InvalidateAll(context);
    }
    context.hotSection = nullptr;
    context.hotSectionOrigin = -1;
    context.hotColumn = nullptr;
    context.hotColumnOrigin = -1;
}

}  // namespace

void CaptureMouse(KXDRAW_CONTEXT& context) {
    context.captured = true;
    SetCapture(context.window);
}

void ReleaseMouse(KXDRAW_CONTEXT& context) {
    if (std::exchange(context.captured, false)) ReleaseCapture();
}

void StopTimer(const KXDRAW_CONTEXT& context, std::uintptr_t& timer) {
    if (timer) KillTimer(context.window, std::exchange(timer, 0));
}

void CancelGesture(KXDRAW_CONTEXT& context) {
    if (context.lassoTimer)
        context.lassoMode = false;
    else if (!context.buttonDown)
        return;
    StopTimer(context, context.lassoTimer);
    StopTimer(context, context.dragTimer);
    context.buttonDown = false;
    context.dragged = nullptr;
    context.outlineShown = false;
    context.acceptedDeltas = {};
    PutBack(context);
    ReleaseMouse(context);
    UpdateGesture(context);
}

void GiveUpGesture(KXDRAW_CONTEXT& context) {
    const bool moves = context.acceptedDeltas.any();
    CancelGesture(context);
    if (moves) NotifyOwner(context, KXDN_NOTMOVED);
}

}  // namespace surface
