// What a graph shows, and what names it.
#pragma once

#include "painter/parts/saved.h"

// Asks for a graph's data, and answers the graph with it. Nothing: the person cancelled.
std::optional<PZV_SAVEDCONTROL> pzvWithGraphData(const PZV_PAINTER& painter, PZV_SAVEDCONTROL graph);
void pzvAskGraphData(PZV_PAINTER& painter, HGOB graph);
// Gives a graph another category, value or series. Titles that named the former one follow.
void pzvSetGraphData(PZV_PAINTER& painter, PZV_CONTROL& graph, zve::PropertyId property,
                     const std::string& expression);
