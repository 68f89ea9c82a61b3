/*
 * Measures the extents of a layout, sets up a context with its screen resolution and default font,
 * and governs how long it lives. The context's address is read from the window's extra bytes at
 * offset 0, and each ContextRef counts as one hold on it. The last ContextRef to go frees a
 * context whose window member is null. NotifyOwner reads the context again after the owner has
 * replied, so its caller must hold a ContextRef across the call.
 */
#include "surface/context.h"

#include <algorithm>

#include "surface/attributes.h"
#include "win32/owned.h"

namespace surface {
namespace {

// From the layout's origin, or scrolling could not reach what lies below an empty beginning.
int SpanOf(int minimum, int maximum) {
    // Empty extents give 0: the minimum INT_MAX counts as 0, and the 64-bit difference INT_MIN is
    // clamped. From 100 to 300 gives 300, from -50 to 300 gives 350.
    const std::int64_t span = static_cast<std::int64_t>(maximum) - std::min(minimum, 0);
    return static_cast<int>(std::clamp<std::int64_t>(span, 0, std::numeric_limits<int>::max()));
}

}  // namespace

int Extents::width() const {
    return SpanOf(minX, maxX);
}

int Extents::height() const {
    return SpanOf(minY, maxY);
}

KXDRAW_CONTEXT::KXDRAW_CONTEXT(HWND surfaceWindow, HWND ownerWindow, int id, std::uint32_t number)
    : window(surfaceWindow),
      owner(ownerWindow),
      controlId(id),
      gobs(number),
      attributes(number),
      sectionTable(number),
      columnTable(number) {
    handleSize = HandleSize();
    const win32::WindowDC screen(window);
    dpiX = GetDeviceCaps(screen, LOGPIXELSX);
    dpiY = GetDeviceCaps(screen, LOGPIXELSY);
    defaultFont = &InternFont(
        *this, {.height = -7, .weight = 1000, .pitchAndFamily = 2, .face = "Arial", .zoomed = true});
}

KXDRAW_CONTEXT::~KXDRAW_CONTEXT() {
    if (columnCursor) DestroyCursor(columnCursor);
}

ContextRef::ContextRef(HWND window)
    : context_(window ? reinterpret_cast<KXDRAW_CONTEXT*>(GetWindowLong(window, 0)) : nullptr) {
    if (context_) ++context_->holds;
}

ContextRef::~ContextRef() {
    if (context_ && --context_->holds == 0 && !context_->window) delete context_;
}

LRESULT NotifyOwner(KXDRAW_CONTEXT& context, WORD code) {
    if (!context.window) return 0;
    const LRESULT reply =
        SendMessage(context.owner, WM_COMMAND, MAKEWPARAM(static_cast<unsigned>(context.controlId), code),
                    reinterpret_cast<LPARAM>(context.window));
    return context.window ? reply : 0;
}

}  // namespace surface
