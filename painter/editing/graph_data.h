// What a graph shows, and what names it.
#pragma once

#include "painter/parts/saved.h"

// Asks for a graph's data, and answers the graph with it. Nothing: the person cancelled.
std::optional<PZV_SAVEDCONTROL> pzvWithGraphData(const PZV_PAINTER& painter, PZV_SAVEDCONTROL graph);
// For the graph that a new object is: what it shows at first is a guess, and so are the texts that name it.
void pzvAskNewGraphData(PZV_PAINTER& painter, HGOB graph);
