// Gobs whose contents others draw: graphs and OLE objects.
#pragma once

#include <functional>
#include <memory>

#include "surface/surface.h"

struct ZVE_GRAPH;
namespace looks {
class Canvas;
}

// ---- The dialogs of a graph are the painter's ----
struct KXDRAW_GRAPHDLG {
    std::string text{};
    RECT rect{};         // of the graph, in layout pixels
    int values[3] = {};  // the caller's, handed on
};
// True when confirmed: the graph is changed then, and the text is what it has become.
using KXDRAW_GRAPHDIALOG = std::function<bool(HWND surface, HGOB graph, KXDRAW_GRAPHDLG& request)>;
void kxDrawSetGraphDialogs(KXDRAW_GRAPHDIALOG definition, KXDRAW_GRAPHDIALOG view3D);

// ---- Graphs ----
// Takes the graph over; null makes a gob without one.
HGOB kxDrawGraphCopy(HWND window, HSECTION section, KXUSERDATA data, int x1, int y1, int x2, int y2,
                     std::shared_ptr<ZVE_GRAPH> graph, int border);
// Null for a gob without a graph. Call kxDrawGraphRepaint after a change.
ZVE_GRAPH* kxDrawGraphGetHandle(HWND window, HGOB gob);
void kxDrawGraphRepaint(HWND window, HGOB gob);

// ---- OLE objects ----
HGOB kxDrawOle(HWND window, HSECTION section, KXUSERDATA data, int x1, int y1, int x2, int y2, int border);
// Draws what the control has to show. False when that is nothing: then a text says what it is.
using KXDRAW_OLEDRAWER = bool (*)(void* control, looks::Canvas& canvas, const RECT& rect);
// The control stays its owner's, who alone knows how it is drawn; without a drawer it counts as empty.
void kxDrawSetOleControl(HWND window, HGOB gob, void* control, KXDRAW_OLEDRAWER drawer = nullptr);

// ---- Only hosts call these ----
HGOB kxDrawGraph(HWND window, HSECTION section, KXUSERDATA data, int x1, int y1, int x2, int y2, int type,
                 DWORD color, DWORD backColor, int border);
void kxDrawGraphType(HWND window, HGOB gob, int type);
void kxDrawGraphColor(HWND window, HGOB gob, DWORD color, DWORD backColor);
bool kxDrawGraphIs3D(HWND window, HGOB gob);
bool kxDrawGraphIsBorder(HWND window, HGOB gob);
// The part of the graph under the mouse; 0 outside.
int kxDrawGraphMousePos(HWND window, HGOB gob);
// Lets the person change what the graph is, with the text as its title, and from where it is seen. False,
// with all as it was, when the person cancelled or there is no graph.
bool kxDrawGraphDefDlg(HWND window, HGOB gob, std::string* text, int value1, int value2, int value3);
bool kxDrawGraph3DDlg(HWND window, HGOB gob, std::string* text, int value1);
// While the object is active in its place the surface draws nothing there and drags nothing. Clicks beside it
// are told by KXDN_CLICKOUTSIDEOLE when it has a control.
void kxDrawSetOleIPActiveOn(HWND window, HGOB gob);
void kxDrawSetOleIPActiveOff(HWND window, HGOB gob);
