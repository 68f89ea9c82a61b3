// Graphs, OLE objects and nested reports.
#include "surface/contents.h"
#include "engine/graph/graph.h"
#include "surface/painting/gobs.h"

namespace surface {

namespace {

constexpr COLORREF kBlack = RGB(0, 0, 0);

void drawBox(Canvas& canvas, const RECT& rect, COLORREF fill) {
    canvas.fill(rect, fill);
    canvas.frame(rect, kBlack);
}

void drawGraphTitle(Canvas& canvas, const ZVE_GRAPH& graph, const RECT& rect) {
    canvas.fill(rect, kxvmColorTranslate(graph.backColor));
    canvas.frame(rect, GetSysColor(COLOR_BTNSHADOW));
    DrawLabel(canvas, rect, graph.title.empty() ? "Graph" : graph.title, kxvmColorTranslate(graph.color));
}

}  // namespace

void DrawGraph(Canvas& canvas, KXDRAW_GOB& gob) {
    BorderPlace place{.rect = DeviceRect(canvas, gob)};
    if (!ShowsWith(canvas, place.rect, gob.border)) {
        return;
    }
    if (gob.graph && Contents().drawGraph) {
        const double scale = static_cast<double>(canvas.y().numerator) / canvas.y().denominator;
        canvas.lend([&] { Contents().drawGraph(*gob.graph, canvas.dc(), place.rect, scale); });
    } else if (gob.graph) {
        drawGraphTitle(canvas, *gob.graph, place.rect);
    }
    DrawBorder(canvas, place, gob.border);
}

void DrawOle(Canvas& canvas, KXDRAW_GOB& gob) {
    BorderPlace place{.rect = DeviceRect(canvas, gob)};
    if (&gob == canvas.context().activeOle || !ShowsWith(canvas, place.rect, gob.border)) {
        return;
    }
    DrawBorder(canvas, place, gob.border);
    drawBox(canvas, place.rect, RGB(255, 255, 255));
    if (gob.oleControl && Contents().drawOle) {
        const KXDRAW_CONTEXT& context = canvas.context();
        canvas.lend([&] {
            return Contents().drawOle(gob.oleControl, canvas.dc(), place.rect, context.owner, context.window);
        });
    } else if (gob.oleControl) {
        DrawLabel(canvas, place.rect, "OLE object", GetSysColor(COLOR_GRAYTEXT));
    }
}

void DrawReport(Canvas& canvas, KXDRAW_GOB& gob) {
    BorderPlace place{.rect = DeviceRect(canvas, gob)};
    if (!ShowsWith(canvas, place.rect, gob.border)) {
        return;
    }
    if (canvas.printing()) {
        canvas.frame(place.rect, kBlack);
    } else {
        DrawBorder(canvas, place, gob.border);
        drawBox(canvas, place.rect, RGB(255, 255, 255));
    }
    if (!gob.text.empty()) {
        canvas.useFont(*gob.font);
        canvas.useTextColor(kBlack);
        canvas.drawText(gob.text, place.rect, DT_CENTER | DT_VCENTER | DT_SINGLELINE);
    }
}

}  // namespace surface
