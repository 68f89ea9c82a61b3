/*
 * Decides when windows repaint and carries it out. Invalid areas gather on a plain window's
 * surface while its handle waits in one list; windows whose picture was drawn on wait in a second,
 * and both ask for the same pass. The pass sends WM_PAINT first, whose procedure takes the area
 * with BeginPaint, and then hands the touched pixels to Qt. Windows that are not plain leave their
 * painting to Qt, so here they are merely updated or drawn over. A message may destroy its window,
 * so handles are kept and looked up again.
 */
#include "win32/core/painting.h"

#include <QWidget>
#include <algorithm>
#include <vector>

#include "win32/core/drawn_over.h"
#include "win32/core/messages.h"
#include "win32/core/plain_surface.h"
#include "win32/core/qt_values.h"
#include "win32/gdi/device_context.h"
#include "win32/gdi/scaled_canvas.h"

namespace win32 {
namespace {

// AddInvalid is the one place that fills this list, and it enters a handle only if it isn't there
// yet.
std::vector<HWND>& InvalidWindows() {
    static std::vector<HWND> windows;
    return windows;
}

std::vector<HWND>& TouchedWindows() {
    static std::vector<HWND> windows;
    return windows;
}

WindowObject* FindPlain(HWND window) {
    WindowObject* object = FindWindowObject(window);
    return object && object->isPlain() ? object : nullptr;
}

// Taken from the picture and not from the widget, because layOut may cut the picture's height at
// its pixel limit.
QRect ClientArea(const WindowObject& window) {
    const SIZE size = window.surface->raster()->size();
    return QRect(0, 0, size.cx, size.cy);
}

void PaintNow(HWND window) {
    WindowObject* object = FindPlain(window);
    // A window that can't be drawn keeps its invalid area, though the pass has already dropped its
    // handle. ShowWindow invalidates everything again when a hidden window appears.
    if (!object || object->surface->invalid.isEmpty() || !IsDrawable(window)) return;
    object->surface->wasPainted = false;
    SendMessage(window, WM_PAINT, 0, 0);
    object = FindPlain(window);
    // A procedure that paints nothing would be asked for ever.
    if (object && !object->surface->wasPainted) object->surface->invalid = QRegion();
}

void ShowTouchedWindows() {
    // Taking the list out first lets a window that is drawn on meanwhile queue for the next pass.
    for (const HWND window : std::exchange(TouchedWindows(), {}))
        if (WindowObject* object = FindWindowObject(window)) {
            if (object->isPlain())
                object->surface->showTouched();
            else
                ShowDrawnOver(*object);
        }
}

void PaintFamily(HWND window) {
    PaintNow(window);
    const WindowObject* object = FindWindowObject(window);
    if (!object) return;
    // Copied, because a paint procedure may create or destroy children while the loop runs.
    for (const HWND child : std::vector<HWND>(object->children)) PaintFamily(child);
}

void Invalidate(WindowObject& window, const QRegion& region, UINT flags) {
    const bool erase = (flags & RDW_ERASE) != 0;
    if (window.isPlain()) {
        AddInvalid(window.handle, region, erase);
    } else {
        ForgetDrawnOver(window, region);
        window.client->update(region);
    }
    if (!(flags & RDW_ALLCHILDREN)) return;
    for (const HWND child : window.children) {
        WindowObject* object = FindWindowObject(child);
        if (!object) continue;
        // Turns the region into the child's coordinates: for a child at (10, 20), an area of 50 by
        // 50 at (0, 0) moves to (-10, -20), and 40 by 30 of it remain inside the child.
        const QPoint shift = object->client->mapTo(window.client, QPoint(0, 0));
        const QRegion common = region.translated(-shift) & object->client->rect();
        if (!common.isEmpty()) Invalidate(*object, common, flags);
    }
}

void MovePixels(PlainSurface& surface, const QRect& target, int dx, int dy) {
    Raster& raster = *surface.raster();
    // True when only the strip that slides out is lost: a picture of 100 by 80 moved by dy = -10
    // has a target of 100 by 70, so all of it can shift at once.
    if (target.width() == raster.size().cx - std::abs(dx) &&
        target.height() == raster.size().cy - std::abs(dy)) {
        // Touched pixels are recorded at their old places, so Qt must hear of them before they
        // move.
        surface.showTouched();
        raster.shift(raster.scale().at(dx), raster.scale().at(dy));
        if (raster.scale() == PixelScale())
            surface.client()->scroll(dx, dy, surface.client()->rect());
        else
            surface.client()->update();
        return;
    }
    // Qt would move the pictures of children, which stay, along with a part.
    const std::unique_ptr<Canvas> canvas = CanvasOn(surface.raster());
    // QRect's right and bottom are the last pixels inside, hence the + 1. The source corner lies
    // one shift back from the target.
    canvas->copy({target.left(), target.top(), target.right() + 1, target.bottom() + 1}, raster,
                 {target.left() - dx, target.top() - dy}, SRCCOPY);
}

HDC OpenContext(const RasterPointer& raster, const QRegion& region) {
    auto context = std::make_unique<DeviceContext>(DeviceContext::Kind::Window, CanvasOn(raster));
    context->setVisible(region);
    return AddContext(std::move(context));
}

// A window without a picture of its own gets a context on an empty raster, so the caller has a
// handle whose drawing lands nowhere.
HDC OpenWindowContext(WindowObject* window, const QRegion& region) {
    static const RasterPointer nowhere = std::make_shared<Raster>(0, 0);
    return OpenContext(window && window->isPlain() ? window->surface->raster() : nowhere, region);
}

}  // namespace

// Every window up to the first that is not a child must be visible and have redraw on; the state
// of an owner doesn't count. A handle that isn't found on the way gives false.
bool IsDrawable(HWND window) {
    while (const WindowObject* object = FindWindowObject(window)) {
        if (!object->redraw || !(object->style & WS_VISIBLE)) return false;
        if (!object->isChild()) return true;
        window = object->parent;
    }
    return false;
}

void AddInvalid(HWND window, const QRegion& region, bool erase) {
    WindowObject* object = FindPlain(window);
    if (!object) return;
    const QRegion common = region & ClientArea(*object);
    if (common.isEmpty()) return;
    PlainSurface& surface = *object->surface;
    // Once asked for, erasing stays due until BeginPaint, even if later calls don't want it.
    surface.erase = surface.erase || erase;
    surface.invalid |= common;
    if (std::ranges::find(InvalidWindows(), window) == InvalidWindows().end())
        InvalidWindows().push_back(window);
    SchedulePaintPass();
}

void ScheduleShow(HWND window) {
    TouchedWindows().push_back(window);
    SchedulePaintPass();
}

void PaintPass() {
    // Windows that become invalid during these messages enter a fresh list and wait for another
    // pass, so a procedure that invalidates itself can't keep this loop going.
    for (const HWND window : std::exchange(InvalidWindows(), {})) PaintNow(window);
    ShowTouchedWindows();
}

}  // namespace win32

using namespace win32;

HDC BeginPaint(HWND window, PAINTSTRUCT* paint) {
    WindowObject* object = FindWindowObject(window);
    *paint = {};
    if (!object) return nullptr;
    if (!object->isPlain()) return paint->hdc = OpenWindowContext(object, {});
    object->surface->wasPainted = true;
    // Emptied before the procedure draws, so that whatever it invalidates while painting stays for
    // the next WM_PAINT.
    const QRegion region = std::exchange(object->surface->invalid, QRegion());
    const QRect box = region.boundingRect();
    paint->rcPaint = {box.left(), box.top(), box.left() + box.width(), box.top() + box.height()};
    paint->hdc = OpenWindowContext(object, region);
    // The background is drawn through the same context and so is clipped to the invalid region. An
    // answer of 0 means that the procedure didn't erase, which fErase passes on.
    if (std::exchange(object->surface->erase, false))
        paint->fErase = SendMessage(window, WM_ERASEBKGND, reinterpret_cast<WPARAM>(paint->hdc), 0) == 0;
    return paint->hdc;
}

bool EndPaint(HWND, const PAINTSTRUCT* paint) {
    return RemoveContext(paint->hdc);
}

HDC GetDC(HWND window) {
    WindowObject* object = FindWindowObject(window);
    if (window && !object) return nullptr;
    // No window at all, or a plain one that can't be drawn, still gets a context, but with nothing
    // visible in it.
    const bool draws = object && IsDrawable(window);
    if (draws && !object->isPlain()) return OpenContext(PictureOfControl(*object), object->client->rect());
    return OpenWindowContext(object, draws ? QRegion(ClientArea(*object)) : QRegion());
}

int ReleaseDC(HWND, HDC dc) {
    return RemoveContext(dc) ? 1 : 0;
}

bool InvalidateRect(HWND window, const RECT* rect, bool erase) {
    return RedrawWindow(window, rect, nullptr, RDW_INVALIDATE | (erase ? RDW_ERASE : 0));
}

// Paints this window alone and at once; its children keep waiting for the pass.
bool UpdateWindow(HWND window) {
    if (!IsWindow(window)) return false;
    PaintNow(window);
    return true;
}

bool RedrawWindow(HWND window, const RECT* rect, HRGN region, UINT flags) {
    WindowObject* object = FindWindowObject(window);
    if (!object) return false;
    if (flags & RDW_INVALIDATE) {
        const QRegion* shape = FindObject<QRegion>(region);
        const QRegion all(object->client->rect());
        // A region wins over a rectangle, and with neither the whole client area is meant.
        Invalidate(*object, shape ? *shape : rect ? QRegion(ToQRect(*rect)) : all, flags);
    }
    if (flags & RDW_UPDATENOW) {
        if (flags & RDW_ALLCHILDREN)
            PaintFamily(window);
        else
            PaintNow(window);
    }
    return true;
}

bool ScrollWindow(HWND window, int dx, int dy, const RECT* scroll, const RECT* clip) {
    WindowObject* object = FindPlain(window);
    if (!object) return false;
    const QRect client = ClientArea(*object);
    const QRect source = scroll ? client & ToQRect(*scroll) : client;
    const QRect limit = clip ? client & ToQRect(*clip) : client;
    PlainSurface& surface = *object->surface;
    // Half a pixel of the display can't be moved: all is painted anew.
    const PixelScale scale = surface.raster()->scale();
    const bool movable = scale.keepsWhole(dx) && scale.keepsWhole(dy);
    const QRect moved = movable ? source.translated(dx, dy) & limit : QRect();

    if (!moved.isEmpty() && IsDrawable(window)) {
        MovePixels(surface, moved, dx, dy);
    }
    // What waited for painting moves along.
    const QRegion waiting = (surface.invalid & source).translated(dx, dy) & moved;
    // For a client of 100 by 80 and dy = -10, moved is rows 0 to 69 and rows 70 to 79 appear. An
    // area that waited at rows 40 to 59 now waits at 30 to 49, and its old place is struck out
    // below.
    const QRegion appeared = QRegion(source & limit) - moved;
    surface.invalid -= moved;
    AddInvalid(window, waiting | appeared, true);

    // Children move only when no part was named to scroll. The list is copied because SetWindowPos
    // sends messages that may change it.
    if (!scroll)
        for (const HWND child : std::vector<HWND>(object->children))
            if (const WindowObject* inner = FindWindowObject(child)) {
                const QPoint place = inner->frame->pos() + QPoint(dx, dy);
                SetWindowPos(child, nullptr, place.x(), place.y(), 0, 0,
                             SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
            }
    return true;
}
