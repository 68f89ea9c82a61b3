// What a graph shows is asked for when it is made.
#pragma once

#include "painter/parts/saved.h"

// Asks for a graph's data, and answers the graph with it. Nothing: the person cancelled.
std::optional<PZV_SAVEDCONTROL> pzvWithGraphData(const PZV_PAINTER& painter, PZV_SAVEDCONTROL graph);
void pzvAskGraphData(PZV_PAINTER& painter, HGOB graph);
