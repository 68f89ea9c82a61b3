// Graphs, nested reports and OLE objects.
#include "looks/graph/graph.h"
#include "surface/painting/gobs.h"

namespace surface {

namespace {

constexpr COLORREF kBlack = RGB(0, 0, 0);

void DrawBox(Canvas& canvas, const RECT& rect, COLORREF fill) {
    canvas.fill(rect, fill);
    canvas.frame(rect, kBlack);
}

}  // namespace

void DrawGraph(Canvas& canvas, KXDRAW_GOB& gob) {
    BorderPlace place{.rect = DeviceRect(canvas, gob)};
    if (!ShowsWith(canvas, place.rect, gob.border)) return;
    if (gob.graph) {
        const SIZE size{canvas.x().layoutAt(place.rect.right) - canvas.x().layoutAt(place.rect.left),
                        canvas.y().layoutAt(place.rect.bottom) - canvas.y().layoutAt(place.rect.top)};
        const auto drawing = looks::graph::LayOut(*gob.graph, looks::graph::ExamplePoints(*gob.graph), size);
        looks::graph::Draw(canvas, drawing, {place.rect.left, place.rect.top});
    }
    DrawBorder(canvas, place, gob.border);
}

void DrawOle(Canvas& canvas, KXDRAW_GOB& gob) {
    BorderPlace place{.rect = DeviceRect(canvas, gob)};
    if (&gob == canvas.context().activeOle || !ShowsWith(canvas, place.rect, gob.border)) return;
    DrawEmbedded(canvas, gob, place.rect);
    const bool isShown = gob.oleDrawer && gob.oleDrawer(gob.oleControl, canvas, place.rect);
    if (gob.oleControl && !isShown) DrawLabel(canvas, place.rect, "OLE object", GetSysColor(COLOR_GRAYTEXT));
}

void DrawReport(Canvas& canvas, KXDRAW_GOB& gob) {
    BorderPlace place{.rect = DeviceRect(canvas, gob)};
    if (!ShowsWith(canvas, place.rect, gob.border)) return;
    if (canvas.printing()) {
        canvas.frame(place.rect, kBlack);
    } else {
        DrawBorder(canvas, place, gob.border);
        DrawBox(canvas, place.rect, RGB(255, 255, 255));
    }
    if (!gob.text.empty()) {
        canvas.useFont(*gob.font);
        canvas.useTextColor(kBlack);
        canvas.drawText(gob.text, place.rect, DT_CENTER | DT_VCENTER | DT_SINGLELINE);
    }
}

}  // namespace surface
