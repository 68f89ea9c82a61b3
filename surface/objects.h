// Gobs whose contents others draw: graphs and OLE objects.
#pragma once

#include <functional>
#include <memory>

#include "surface/surface.h"

struct ZVE_GRAPH;
namespace looks {
class Canvas;
}

// ---- Who draws them ----
struct KXDRAW_GRAPHDLG {
    std::string text{};
    RECT rect{};  // layout pixels
    int values[3] = {};
};
// What is missing is shown by a box with the object's title.
struct KXDRAW_CONTENTS {
    std::function<bool(const ZVE_GRAPH& graph)> graphHasBorder;
    // True when confirmed.
    std::function<bool(HWND surface, ZVE_GRAPH& graph, KXDRAW_GRAPHDLG& request)> graphDefinitionDialog;
    std::function<bool(HWND surface, ZVE_GRAPH& graph, KXDRAW_GRAPHDLG& request)> graph3DDialog;
    // False while the object has nothing to show.
    std::function<bool(void* control, looks::Canvas& canvas, const RECT& rect)> drawOle;
    // Whether a point of the surface's parent lies inside the object while it is active in its place.
    std::function<bool(void* control, POINT parentPoint)> oleHolds;
};
void kxDrawSetContents(KXDRAW_CONTENTS contents);

// ---- Graphs ----
HGOB kxDrawGraph(HWND window, HSECTION section, KXUSERDATA data, int x1, int y1, int x2, int y2, int type,
                 DWORD color, DWORD backColor, int border);
// Takes the graph over; null makes a gob without one.
HGOB kxDrawGraphCopy(HWND window, HSECTION section, KXUSERDATA data, int x1, int y1, int x2, int y2,
                     std::shared_ptr<ZVE_GRAPH> graph, int border);
// Null for a gob without a graph. Call kxDrawGraphRepaint after a change.
ZVE_GRAPH* kxDrawGraphGetHandle(HWND window, HGOB gob);
void kxDrawGraphType(HWND window, HGOB gob, int type);
void kxDrawGraphColor(HWND window, HGOB gob, DWORD color, DWORD backColor);
bool kxDrawGraphIs3D(HWND window, HGOB gob);
bool kxDrawGraphIsBorder(HWND window, HGOB gob);
void kxDrawGraphRepaint(HWND window, HGOB gob);
// The part of the graph under the mouse; 0 outside.
int kxDrawGraphMousePos(HWND window, HGOB gob);
// True, and the text changed, when the person confirmed.
bool kxDrawGraphDefDlg(HWND window, HGOB gob, std::string* text, int value1, int value2, int value3);
bool kxDrawGraph3DDlg(HWND window, HGOB gob, std::string* text, int value1);

// ---- OLE objects ----
HGOB kxDrawOle(HWND window, HSECTION section, KXUSERDATA data, int x1, int y1, int x2, int y2, int border);
// The control stays its owner's.
void kxDrawSetOleControl(HWND window, HGOB gob, void* control);
// While the object is active in its place the surface draws nothing there and drags nothing.
void kxDrawSetOleIPActiveOn(HWND window, HGOB gob);
void kxDrawSetOleIPActiveOff(HWND window, HGOB gob);
