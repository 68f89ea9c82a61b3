#include <algorithm>
#include <utility>

#include "surface/geometry.h"
#include "surface/painting.h"
#include "surface/painting/bands.h"
#include "surface/painting/gobs.h"
#include "surface/tab_order.h"
#include "win32/owned.h"

namespace surface {
namespace {

// A group of gobs from several places shows on every layer, each time with the members that lie there.
bool BelongsTo(const KXDRAW_GOB& gob, Layer layer) {
    return gob.layer == layer || (gob.kind == GobKind::Group && !gob.section && gob.layer == Layer::Bands);
}

void DrawLayer(Canvas& canvas, const std::vector<KXDRAW_GOB*>& gobs, Layer layer) {
    if (!canvas.context().gobsOnLayer[static_cast<int>(layer)]) return;
    canvas.pass = layer;
    for (KXDRAW_GOB* gob : gobs)
        if (BelongsTo(*gob, layer)) DrawGob(canvas, *gob);
    canvas.clipTo(nullptr);
}

void DrawLayout(Canvas& canvas) {
    KXDRAW_CONTEXT& context = canvas.context();
    // The one object of a presentation leaves no room for bands, but others may lie before it.
    const bool hasBands = !context.singleObject();
    const std::vector<KXDRAW_GOB*> gobs = context.index.find(canvas.layoutArea());
    DrawLayer(canvas, gobs, Layer::Background);
    if (!context.label && hasBands) DrawBandAreas(canvas, canvas.area().left, canvas.area().right);
    if (context.gridShown && !context.zoomed() && hasBands) DrawGridDots(canvas);
    DrawLayer(canvas, gobs, Layer::Bands);
    DrawColumnLines(canvas);
    if (context.label)
        DrawLabelFrame(canvas);
    else if (hasBands)
        DrawBandBars(canvas);
    DrawLayer(canvas, gobs, Layer::Foreground);
}

void FillWindow(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob) {
    const RECT whole = AreaToLayout(context, RECT{0, 0, context.client.cx, context.client.cy});
    if (gob.rect != whole) SetGobRect(context, gob, whole);
}

void DrawContents(Canvas& canvas) {
    KXDRAW_CONTEXT& context = canvas.context();
    canvas.fill(canvas.area(), kxvmColorTranslate(context.backgroundColor));
    if (context.richTextBands) return DrawRichTextBars(canvas);
    if (context.singleObject())
        FillWindow(context, context.graphOnly ? *context.graphOnly : *context.oleOnly);
    DrawLayout(canvas);
}

// A bar or a column's line takes the layout along only when it is dropped.
struct DraggedEdge {
    int* place = nullptr;  // null: none is dragged
    int origin = 0;
};
DraggedEdge DraggedEdgeOf(KXDRAW_CONTEXT& context) {
    if (context.hotSection && context.hotSectionOrigin >= 0)
        return {&context.hotSection->boundary, context.hotSectionOrigin};
    if (context.hotColumn && context.hotColumnOrigin >= 0)
        return {&context.hotColumn->separator, context.hotColumnOrigin};
    return {};
}

void DrawUndragged(Canvas& canvas) {
    const auto [place, origin] = DraggedEdgeOf(canvas.context());
    if (!place) return DrawContents(canvas);
    const int dragged = std::exchange(*place, origin);
    DrawContents(canvas);
    *place = dragged;
}

}  // namespace

// The window layer shows a paint only when it has ended, so nothing flickers without a bitmap of our own.
void DrawSurfacePaint(KXDRAW_CONTEXT& context) {
    InvalidateStaleMarks(context);
    const win32::Painting dc(context.window);
    if (!IsRectEmpty(dc.place())) {
        const std::unique_ptr<Canvas> canvas = ScreenCanvas(context, dc, dc.place());
        DrawUndragged(*canvas);
    }
    if (!context.richTextBands) {
        DrawMarks(context, dc, dc.place());
        if (context.tabState) DrawTabNumbers(context, dc);
    }
}

}  // namespace surface
