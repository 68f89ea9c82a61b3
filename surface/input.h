// What the surface's window does with the mouse, the keys, its timers and its scroll bars.
#pragma once

#include "surface/context.h"

namespace surface {

void DrawSurfaceLButtonDown(KXDRAW_CONTEXT& context, POINT clientPoint);
void DrawSurfaceMouseMove(KXDRAW_CONTEXT& context, POINT clientPoint, WPARAM keys);
void DrawSurfaceLButtonUp(KXDRAW_CONTEXT& context);
void DrawSurfaceDblClk(KXDRAW_CONTEXT& context);
void DrawSurfaceRButtonDown(KXDRAW_CONTEXT& context, POINT clientPoint);

void DrawSurfaceLassoBegin(KXDRAW_CONTEXT& context, POINT clientPoint);
void DrawSurfaceLassoMove(KXDRAW_CONTEXT& context, POINT clientPoint);
void DrawSurfaceLassoEnd(KXDRAW_CONTEXT& context);

// Moves what is being dragged to the pointer. False without a drag.
bool ContinueDrag(KXDRAW_CONTEXT& context, POINT clientPoint);
// Ends whatever gesture is under way as if it had never begun.
void CancelGesture(KXDRAW_CONTEXT& context);
// The same where nobody but the surface knows of it: the owner hears that nothing has moved.
void GiveUpGesture(KXDRAW_CONTEXT& context);

void DrawSurfaceKeyDown(KXDRAW_CONTEXT& context, int key, int repeatCount);

// Scrolls while the pointer is held beyond an edge.
void DrawSurfaceScrollTimer(KXDRAW_CONTEXT& context);
void DrawSurfaceHScroll(KXDRAW_CONTEXT& context, WPARAM request);
void DrawSurfaceVScroll(KXDRAW_CONTEXT& context, WPARAM request);
// Makes a point of the zoomed layout the window's top left, as far as scrolling reaches. Repaints nothing.
void ShowFrom(KXDRAW_CONTEXT& context, POINT position);
void DrawSurfaceSize(KXDRAW_CONTEXT& context, SIZE client);

constexpr std::uintptr_t kLassoTimer = 2;
constexpr std::uintptr_t kDragTimer = 3;
constexpr UINT kScrollInterval = 100;
void StopTimer(const KXDRAW_CONTEXT& context, std::uintptr_t& timer);
void CaptureMouse(KXDRAW_CONTEXT& context);
void ReleaseMouse(KXDRAW_CONTEXT& context);
// While an object inside the surface is active, the mouse belongs to it.
bool ActiveObjectHasMouse(const KXDRAW_CONTEXT& context);
// Then the owner only hears of clicks beside it.
void TellClickOutside(KXDRAW_CONTEXT& context, POINT clientPoint);

}  // namespace surface
