// What a graph shows, and what names it.
#pragma once

#include "generate/new_object.h"
#include "painter/parts/saved.h"
#include "surface/objects.h"

// Asks for a graph's data, and answers the graph with it. Nothing: the person cancelled.
std::optional<PZV_SAVEDCONTROL> pzvWithGraphData(const PZV_PAINTER& painter, PZV_SAVEDCONTROL graph);
// For the graph that a new object is: what it shows at first is a guess, and so are the texts that name it.
void pzvAskNewGraphData(PZV_PAINTER& painter, HGOB graph);
// Gives a graph another category, value or series. What named the former one follows, and a first series gets
// a legend.
void pzvSetGraphData(PZV_PAINTER& painter, PZV_CONTROL& graph, zve::PropertyId property,
                     const std::string& expression);
// Shows in a new object's graph what the request says of it.
void pzvApplyGraphData(PZV_PAINTER& painter, HGOB graph, const PZV_WIZARDREQUEST& request);

// The dialogs of any surface's graphs, for kxDrawSetGraphDialogs. A painter's graph is changed in its design.
bool pzvAskGraphDefinition(HWND surface, HGOB gob, KXDRAW_GRAPHDLG& request);
bool pzvAskGraph3DView(HWND surface, HGOB gob, KXDRAW_GRAPHDLG& request);
