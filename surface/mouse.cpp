// Presses and releases of the mouse buttons.
#include <utility>

#include "surface/bands.h"
#include "surface/geometry.h"
#include "surface/hit_test.h"
#include "surface/input.h"

namespace surface {
namespace {

void SetAnchor(KXDRAW_CONTEXT& context, POINT layoutPoint) {
    context.anchor = context.snap ? Snapped(context, layoutPoint) : layoutPoint;
}

// Answers whether the press was taken for a lasso.
bool PressGob(KXDRAW_CONTEXT& context, POINT clientPoint) {
    if (!HitTest(context, clientPoint) && NotifyOwner(context, KXDN_QUERYLASSO)) {
        context.lassoMode = true;
        DrawSurfaceLassoBegin(context, clientPoint);
        return true;
    }
    NotifyOwner(context, KXDN_BUTTONDOWN);
    // The owner may have changed the layout.
    context.lastHit = HitTest(context, clientPoint);
    NotifyOwner(context, KXDN_SELECTED);
    return false;
}

void StartBarOrColumnDrag(KXDRAW_CONTEXT& context) {
    context.hotColumnOrigin = -1;
    context.hotSectionOrigin = -1;
    if (context.hotSection) {
        NotifyOwner(context, KXDN_SECTIONDRAGSTART);
        context.hotSectionOrigin = context.hotSection ? context.hotSection->boundary : -1;
    } else if (context.hotColumn) {
        context.hotColumnOrigin = context.hotColumn->separator;
        NotifyOwner(context, KXDN_COLUMNDRAGSTART);
    }
    UpdateGesture(context);
}

bool IsBarOrColumnDragged(const KXDRAW_CONTEXT& context) {
    return context.hotSectionOrigin >= 0 || context.hotColumnOrigin >= 0;
}

void FinishColumnDrag(KXDRAW_CONTEXT& context) {
    KXDRAW_COLUMN& column = *context.hotColumn;
    const int origin = std::exchange(context.hotColumnOrigin, -1);
    context.hotColumn = nullptr;
    UpdateGesture(context);
    if (origin >= 0 && column.separator != origin)
        SizeColumn(context, column, std::exchange(column.separator, origin));
    UpdateWindow(context.window);
}

void FinishSelectionDrag(KXDRAW_CONTEXT& context) {
    KXDRAW_GOB* gob = std::exchange(context.dragged, nullptr);
    context.outlineShown = false;
    UpdateGesture(context);
    if (context.acceptedDeltas.any()) {
        InvalidateGob(context, *gob);
        MoveGob(context, *gob, context.acceptedDeltas);
        InvalidateGob(context, *gob);
        NotifyOwner(context, KXDN_MOVED);
    }
    context.acceptedDeltas = {};
    UpdateWindow(context.window);
}

}  // namespace

bool ActiveObjectHasMouse(const KXDRAW_CONTEXT& context) {
    return context.activeOle && context.lastHit && context.lastHit->kind == GobKind::Ole;
}

void TellClickOutside(KXDRAW_CONTEXT& context, POINT clientPoint) {
    const KXDRAW_GOB& active = *context.activeOle;
    if (active.oleControl && !PtInRect(GobWindowRect(context, active), clientPoint))
        NotifyOwner(context, KXDN_CLICKOUTSIDEOLE);
}

void DrawSurfaceLButtonDown(KXDRAW_CONTEXT& context, POINT clientPoint) {
    if (ActiveObjectHasMouse(context)) return;
    CancelGesture(context);
    if (GetKeyState(VK_SHIFT) < 0) {
        context.lassoMode = true;
        DrawSurfaceLassoBegin(context, clientPoint);
        return;
    }
    CaptureMouse(context);
    const POINT point = ToLayout(context, clientPoint);
    SetAnchor(context, point);
    context.lastPoint = point;
    context.buttonDown = true;
    TestCursorZone(context, clientPoint);
    if (context.zone == CursorZone::None && PressGob(context, clientPoint)) return;
    // The owner may have taken the press for itself.
    if (!context.buttonDown || !context.window) return;
    StartBarOrColumnDrag(context);
    if (!context.buttonDown || !context.window) return;
    context.dragged = IsBarOrColumnDragged(context) ? nullptr : context.selection;
    if (context.selection || context.hotSectionOrigin >= 0)
        context.dragTimer = SetTimer(context.window, kDragTimer, kScrollInterval, nullptr);
}

void DrawSurfaceLButtonUp(KXDRAW_CONTEXT& context) {
    if (!context.buttonDown) return;
    context.buttonDown = false;
    ReleaseMouse(context);
    StopTimer(context, context.dragTimer);
    if (context.hotSection) {
        if (DrawSurfaceEndSectionDrag(context)) NotifyOwner(context, KXDN_SECTIONSIZED);
    } else if (context.hotColumn) {
        FinishColumnDrag(context);
    } else if (context.dragged) {
        FinishSelectionDrag(context);
    }
}

void DrawSurfaceDblClk(KXDRAW_CONTEXT& context) {
    NotifyOwner(context, KXDN_DBLCLK);
}

void DrawSurfaceRButtonDown(KXDRAW_CONTEXT& context, POINT clientPoint) {
    if (context.buttonDown) return;
    SetAnchor(context, ToLayout(context, clientPoint));
    TestCursorZone(context, clientPoint);
    if (context.zone == CursorZone::None) {
        context.lastHit = HitTest(context, clientPoint);
        NotifyOwner(context, KXDN_SELECTED);
    } else if (context.hotSection) {
        NotifyOwner(context, KXDN_SECTIONDRAGSTART);
    }
    NotifyOwner(context, KXDN_RBUTTONDOWN);
}

}  // namespace surface
