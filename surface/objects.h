// Gobs whose contents others draw: graphs and OLE objects.
#pragma once

#include <functional>
#include <memory>

#include "surface/surface.h"

struct ZVE_GRAPH;
namespace looks {
class Canvas;
}

// ---- OLE objects are drawn by the painter ----
// False while the object has nothing to show: then a text says what it is.
using KXDRAW_OLEDRAWER = std::function<bool(void* control, looks::Canvas& canvas, const RECT& rect)>;
void kxDrawSetOleDrawer(KXDRAW_OLEDRAWER drawer);

// ---- Graphs ----
// Takes the graph over; null makes a gob without one.
HGOB kxDrawGraphCopy(HWND window, HSECTION section, KXUSERDATA data, int x1, int y1, int x2, int y2,
                     std::shared_ptr<ZVE_GRAPH> graph, int border);
// Null for a gob without a graph. Call kxDrawGraphRepaint after a change.
ZVE_GRAPH* kxDrawGraphGetHandle(HWND window, HGOB gob);
void kxDrawGraphRepaint(HWND window, HGOB gob);

// ---- OLE objects ----
HGOB kxDrawOle(HWND window, HSECTION section, KXUSERDATA data, int x1, int y1, int x2, int y2, int border);
// The control stays its owner's.
void kxDrawSetOleControl(HWND window, HGOB gob, void* control);

// ---- Only hosts call these ----
HGOB kxDrawGraph(HWND window, HSECTION section, KXUSERDATA data, int x1, int y1, int x2, int y2, int type,
                 DWORD color, DWORD backColor, int border);
void kxDrawGraphType(HWND window, HGOB gob, int type);
void kxDrawGraphColor(HWND window, HGOB gob, DWORD color, DWORD backColor);
bool kxDrawGraphIs3D(HWND window, HGOB gob);
// The part of the graph under the mouse; 0 outside.
int kxDrawGraphMousePos(HWND window, HGOB gob);
// While the object is active in its place the surface draws nothing there and drags nothing.
void kxDrawSetOleIPActiveOn(HWND window, HGOB gob);
void kxDrawSetOleIPActiveOff(HWND window, HGOB gob);
