// Moving the mouse: dragging the selection, a band's bar or a column's separator.
#include <array>
#include <utility>

#include "surface/bands.h"
#include "surface/geometry.h"
#include "surface/hit_test.h"
#include "surface/input.h"

namespace surface {
namespace {

// Which edges follow the pointer in a zone, and which corner of the selection lands on the grid.
struct DragRule {
    bool left;
    bool top;
    bool right;
    bool bottom;
    bool snapsRight;
    bool snapsBottom;
};
// In the order of CursorZone.
constexpr std::array<DragRule, 14> kDragRules{{
    {true, true, true, true, false, false},      // none: the whole selection moves
    {true, true, false, false, false, false},    // top left
    {false, true, true, false, true, false},     // top right
    {false, true, false, false, true, false},    // top
    {true, false, false, true, false, true},     // bottom left
    {false, false, true, true, true, true},      // bottom right
    {false, false, false, true, true, true},     // bottom
    {true, false, false, false, false, true},    // left
    {false, false, true, false, true, true},     // right
    {false, false, false, false, false, false},  // bar along x
    {false, false, false, false, false, false},  // bar along y
    {true, true, false, false, false, false},    // line start
    {false, false, true, true, true, true},      // line end
    {false, false, false, false, false, false},  // column separator
}};

// The step from the press to the point; the edges that move land on the grid.
Deltas StepTo(const KXDRAW_CONTEXT& context, POINT point) {
    const DragRule& rule = kDragRules[static_cast<std::size_t>(context.zone)];
    int dx = context.anchor.x - point.x;
    int dy = context.anchor.y - point.y;
    if (context.snap) {
        const RECT rect = MovedRect(*context.dragged, {});
        const POINT corner{rule.snapsRight ? rect.right : rect.left,
                           rule.snapsBottom ? rect.bottom : rect.top};
        const POINT snapped = Snapped(context, corner);
        // A direction in which the pointer stays in its grid cell is left alone.
        dx += dx ? corner.x - snapped.x : 0;
        dy += dy ? corner.y - snapped.y : 0;
    }
    return {rule.left ? dx : 0, rule.top ? dy : 0, rule.right ? dx : 0, rule.bottom ? dy : 0};
}

bool OwnerAccepts(KXDRAW_CONTEXT& context, const Deltas& step) {
    context.pendingDeltas = step;
    const bool accepted = NotifyOwner(context, KXDN_BEFOREMOVE) == 0 && context.dragged;
    if (accepted) context.acceptedDeltas = step;
    context.pendingDeltas = {};
    return accepted;
}

// After a refusal: keeps the vertical place and tries to slide along, then puts the pointer back where the
// selection is.
void Slide(KXDRAW_CONTEXT& context, const Deltas& refused, POINT point) {
    if (!context.lastPoint || !context.dragged) return;
    const Deltas& accepted = context.acceptedDeltas;
    const Deltas horizontal{refused.left, accepted.top, refused.right, accepted.bottom};
    if ((horizontal.left || horizontal.right) && OwnerAccepts(context, horizontal) && context.lastPoint)
        context.lastPoint->x = point.x;
    if (context.lastPoint && context.window) {
        POINT pointer{WindowX(context, context.lastPoint->x), WindowY(context, context.lastPoint->y)};
        ClientToScreen(context.window, &pointer);
        SetCursorPos(pointer.x, pointer.y);
    }
}

void DragSelection(KXDRAW_CONTEXT& context, POINT point) {
    const Deltas step = StepTo(context, point);
    if (!step.any()) {
        const bool wasElsewhere = std::exchange(context.acceptedDeltas, {}).any();
        context.lastPoint = point;
        if (wasElsewhere) NotifyOwner(context, KXDN_NOTMOVED);
    } else if (step != context.acceptedDeltas) {
        if (OwnerAccepts(context, step))
            context.lastPoint = point;
        else
            Slide(context, step, point);
    }
    context.outlineShown = context.dragged != nullptr;
    UpdateGesture(context);
}

}  // namespace

bool ContinueDrag(KXDRAW_CONTEXT& context, POINT clientPoint) {
    if (!context.buttonDown) return false;
    const POINT exact = ToLayout(context, {std::max(0, clientPoint.x), std::max(0, clientPoint.y)});
    const POINT point = context.snap ? Snapped(context, exact) : exact;
    if (context.hotSectionOrigin >= 0) {
        DragSectionTo(context, point);
        NotifyOwner(context, KXDN_SECTIONDRAGMOVE);
    } else if (context.hotColumnOrigin >= 0) {
        context.hotColumn->separator = point.x;
        UpdateGesture(context);
    } else if (context.dragged) {
        DragSelection(context, point);
    } else {
        return false;
    }
    return true;
}

void DrawSurfaceMouseMove(KXDRAW_CONTEXT& context, POINT clientPoint, WPARAM keys) {
    if (ActiveObjectHasMouse(context)) return;
    if (context.buttonDown && !(keys & MK_LBUTTON)) {
        DrawSurfaceLButtonUp(context);
        return;
    }
    if (GetKeyState(VK_CONTROL) < 0) return;
    if (!ContinueDrag(context, clientPoint))
        TestCursorZone(context, {std::max(0, clientPoint.x), std::max(0, clientPoint.y)});
}

}  // namespace surface
