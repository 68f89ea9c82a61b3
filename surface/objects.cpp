#include "surface/objects.h"

#include "looks/graph/graph.h"
#include "surface/attributes.h"
#include "surface/geometry.h"
#include "surface/gob_list.h"
#include "surface/input.h"

using namespace surface;

namespace {

KXDRAW_GRAPHDIALOG definitionDialog;
KXDRAW_GRAPHDIALOG view3DDialog;

ZVE_GRAPH* GraphOf(HWND window, HGOB handle) {
    const GobRef gob(window, handle, GobKind::Graph);
    return gob ? gob->graph.get() : nullptr;
}

HGOB MakeFramed(HWND window, GobKind kind, HSECTION section, KXUSERDATA data, const RECT& units, int border,
                std::shared_ptr<ZVE_GRAPH> graph) {
    const ContextRef context(window);
    if (!context) return nullptr;
    KXDRAW_GOB& gob = MakeGob(*context, kind, section, data);
    gob.border = border;
    gob.graph = std::move(graph);
    return PlaceGob(*context, gob, UnitsToPixels(*context, units.left, units.top, units.right, units.bottom));
}

bool RunGraphDialog(HWND window, HGOB handle, const KXDRAW_GRAPHDIALOG& dialog, std::string& text,
                    KXDRAW_GRAPHDLG request) {
    const GobRef gob(window, handle, GobKind::Graph);
    if (!gob || !gob->graph || !dialog) return false;
    request.text = text;
    request.rect = gob->rect;
    if (!dialog(window, handle, request)) return false;
    text = request.text;
    kxDrawGraphRepaint(window, handle);
    return true;
}

// The one object of a presentation fills the window, so there is nothing to scroll.
void PresentAlone(HWND window, HGOB handle, GobKind kind, KXDRAW_GOB* KXDRAW_CONTEXT::*only) {
    const ContextRef context(window);
    if (!context) return;
    KXDRAW_GOB* gob = context->gobs.find(handle);
    if (!gob || gob->kind == kind) (*context).*only = gob;
    for (const int bar : {SB_HORZ, SB_VERT})
        SetScrollRange(window, bar, 0, context->singleObject() ? 0 : 100, true);
    ShowFrom(*context, context->scroll);
    InvalidateAll(*context);
}

}  // namespace

void kxDrawSetGraphDialogs(KXDRAW_GRAPHDIALOG definition, KXDRAW_GRAPHDIALOG view3D) {
    definitionDialog = std::move(definition);
    view3DDialog = std::move(view3D);
}

// ---- Graphs ----

HGOB kxDrawGraph(HWND window, HSECTION section, KXUSERDATA data, int x1, int y1, int x2, int y2, int type,
                 DWORD color, DWORD backColor, int border) {
    std::shared_ptr<ZVE_GRAPH> graph = zveGraphCreate(type);
    zveGraphSetColor(*graph, color);
    zveGraphSetBackColor(*graph, backColor);
    return kxDrawGraphCopy(window, section, data, x1, y1, x2, y2, std::move(graph), border);
}

HGOB kxDrawGraphCopy(HWND window, HSECTION section, KXUSERDATA data, int x1, int y1, int x2, int y2,
                     std::shared_ptr<ZVE_GRAPH> graph, int border) {
    return MakeFramed(window, GobKind::Graph, section, data, {x1, y1, x2, y2}, border, std::move(graph));
}

ZVE_GRAPH* kxDrawGraphGetHandle(HWND window, HGOB gob) {
    return GraphOf(window, gob);
}

void kxDrawGraphType(HWND window, HGOB gob, int type) {
    if (ZVE_GRAPH* graph = GraphOf(window, gob)) {
        zveGraphSetType(*graph, type);
        kxDrawGraphRepaint(window, gob);
    }
}

void kxDrawGraphColor(HWND window, HGOB gob, DWORD color, DWORD backColor) {
    if (ZVE_GRAPH* graph = GraphOf(window, gob)) {
        zveGraphSetColor(*graph, color);
        zveGraphSetBackColor(*graph, backColor);
        kxDrawGraphRepaint(window, gob);
    }
}

bool kxDrawGraphIs3D(HWND window, HGOB gob) {
    const ZVE_GRAPH* graph = GraphOf(window, gob);
    return graph && zveGraphIs3D(*graph);
}

bool kxDrawGraphIsBorder(HWND window, HGOB handle) {
    const GobRef gob(window, handle, GobKind::Graph);
    return gob && gob->graph && gob->border != 0;
}

void kxDrawGraphRepaint(HWND window, HGOB handle) {
    const GobRef gob(window, handle, GobKind::Graph);
    if (gob) InvalidateGob(*gob.context, *gob.gob);
}

int kxDrawGraphMousePos(HWND window, HGOB handle) {
    const GobRef gob(window, handle, GobKind::Graph);
    POINT mouse;
    if (!gob || !gob->graph || !GetCursorPos(&mouse) || !ScreenToClient(window, &mouse)) return 0;
    const RECT rect = GobWindowRect(*gob.context, *gob.gob);
    if (!PtInRect(rect, mouse)) return 0;
    const double zoom = gob.context->zoom ? gob.context->zoom / 100.0 : 1;
    const SIZE size{gob->rect.right - gob->rect.left, gob->rect.bottom - gob->rect.top};
    const auto drawing = looks::graph::LayOut(*gob->graph, looks::graph::ExamplePoints(*gob->graph), size);
    return looks::graph::PartAt(drawing, {(mouse.x - rect.left) / zoom, (mouse.y - rect.top) / zoom});
}

bool kxDrawGraphDefDlg(HWND window, HGOB gob, std::string* text, int value1, int value2, int value3) {
    return RunGraphDialog(window, gob, definitionDialog, *text, {.values = {value1, value2, value3}});
}

bool kxDrawGraph3DDlg(HWND window, HGOB gob, std::string* text, int value1) {
    return RunGraphDialog(window, gob, view3DDialog, *text, {.values = {value1}});
}

void kxDrawGraphOnly(HWND window, HGOB graph) {
    PresentAlone(window, graph, GobKind::Graph, &KXDRAW_CONTEXT::graphOnly);
}

// ---- OLE objects and nested reports ----

HGOB kxDrawOle(HWND window, HSECTION section, KXUSERDATA data, int x1, int y1, int x2, int y2, int border) {
    return MakeFramed(window, GobKind::Ole, section, data, {x1, y1, x2, y2}, border, nullptr);
}

void kxDrawOleOnly(HWND window, HGOB ole) {
    PresentAlone(window, ole, GobKind::Ole, &KXDRAW_CONTEXT::oleOnly);
}

void kxDrawSetOleControl(HWND window, HGOB handle, void* control, KXDRAW_OLEDRAWER drawer) {
    const GobRef gob(window, handle, GobKind::Ole);
    if (!gob) return;
    gob->oleControl = control;
    gob->oleDrawer = drawer;
}

void kxDrawSetOleIPActiveOn(HWND window, HGOB handle) {
    const GobRef gob(window, handle, GobKind::Ole);
    if (!gob) return;
    KXDRAW_CONTEXT& context = *gob.context;
    context.activeOle = gob.gob;
    CancelGesture(context);
    kxDrawHilite(window, nullptr);
}

void kxDrawSetOleIPActiveOff(HWND window, HGOB handle) {
    const GobRef gob(window, handle, GobKind::Ole);
    if (gob && gob.gob == gob.context->activeOle) gob.context->activeOle = nullptr;
}

HGOB kxDrawReport(HWND window, HSECTION section, KXUSERDATA data, HATTR font, int x1, int y1, int x2, int y2,
                  const char* name) {
    const ContextRef context(window);
    KXDRAW_ATTR* fontRecord = context ? AttributeOf(*context, font, AttributeKind::Font) : nullptr;
    if (!fontRecord) return nullptr;
    KXDRAW_GOB& gob = MakeGob(*context, GobKind::Report, section, data);
    gob.font = fontRecord;
    gob.text = name ? name : "";
    return PlaceGob(*context, gob, UnitsToPixels(*context, x1, y1, x2, y2));
}

void kxDrawSetReportName(HWND window, HGOB handle, std::string_view name) {
    const GobRef gob(window, handle, GobKind::Report);
    if (gob) gob->text = name;
}
