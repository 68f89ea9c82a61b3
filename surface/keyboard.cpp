// Moving and sizing the selection with the keys.
#include "surface/bands.h"
#include "surface/geometry.h"
#include "surface/input.h"

namespace surface {
namespace {

bool IsArrow(int key) {
    return key >= VK_LEFT && key <= VK_DOWN;
}

// How far the edges go towards the origin.
POINT ArrowStep(const KXDRAW_CONTEXT& context, int key, int repeatCount) {
    const int x = context.snap ? context.grid.cx * repeatCount : repeatCount;
    const int y = context.snap ? context.grid.cy * repeatCount : repeatCount;
    return {key == VK_LEFT ? x : key == VK_RIGHT ? -x : 0, key == VK_UP ? y : key == VK_DOWN ? -y : 0};
}

void SizeColumnOfSelection(KXDRAW_CONTEXT& context, int narrowing) {
    KXDRAW_COLUMN* column = context.columns.back();
    for (KXDRAW_COLUMN* candidate : context.columns) {
        if (candidate->separator >= context.selection->rect.left) {
            column = candidate;
            break;
        }
    }
    SizeColumn(context, *column, column->separator - narrowing);
}

void MoveSelection(KXDRAW_CONTEXT& context, const Deltas& step) {
    context.pendingDeltas = step;
    const bool refused = NotifyOwner(context, KXDN_BEFOREMOVE) != 0;
    if (!refused && context.selection) {
        InvalidateGob(context, *context.selection);
        MoveGob(context, *context.selection, step);
        InvalidateGob(context, *context.selection);
        NotifyOwner(context, KXDN_MOVED);
        UpdateWindow(context.window);
    }
    context.pendingDeltas = {};
}

void PressArrow(KXDRAW_CONTEXT& context, int key, int repeatCount) {
    const POINT step = ArrowStep(context, key, repeatCount);
    const bool sizes = GetKeyState(VK_SHIFT) < 0;
    if (sizes && step.x && !context.columns.empty() && context.hotColumnOrigin < 0 &&
        context.selection->section) {
        SizeColumnOfSelection(context, step.x);
        return;
    }
    MoveSelection(context, sizes ? StretchStep(*context.selection, step.x, step.y)
                                 : Deltas{step.x, step.y, step.x, step.y});
}

void ReportKey(KXDRAW_CONTEXT& context, int key) {
    context.reportedKey = key;
    NotifyOwner(context, KXDN_KEY);
    context.reportedKey = 0;
}

}  // namespace

void DrawSurfaceKeyDown(KXDRAW_CONTEXT& context, int key, int repeatCount) {
    context.reportedKey = 0;
    if (GetKeyState(VK_CONTROL) < 0) return;
    if (key == VK_ESCAPE && context.captured) {
        const bool sizesBand = context.buttonDown && context.hotSection;
        GiveUpGesture(context);
        if (sizesBand) NotifyOwner(context, KXDN_SECTIONSIZED);  // as it was
    } else if (key == VK_TAB)
        NotifyOwner(context, GetKeyState(VK_SHIFT) < 0 ? KXDN_BACKTAB : KXDN_TAB);
    else if (key == VK_RETURN)
        NotifyOwner(context, KXDN_ENTER);
    else if (!context.selection)
        return;
    else if (key == VK_DELETE)
        NotifyOwner(context, KXDN_DELETE);
    else if (context.buttonDown)
        return;
    else if (IsArrow(key))
        PressArrow(context, key, repeatCount);
    else
        ReportKey(context, key);
}

}  // namespace surface
