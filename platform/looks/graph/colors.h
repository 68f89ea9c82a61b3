// The colours of a graph: of its series and slices, and of what stands around them.
#pragma once

#include "looks/graph/graph.h"

namespace looks::graph {

COLORREF SeriesColor(std::size_t series);
COLORREF Mixed(COLORREF color, COLORREF other, double share);

struct Colors {
    explicit Colors(const ZVE_GRAPH& graph);
    COLORREF ground;
    COLORREF line;   // of axes
    COLORREF faint;  // of grids
    COLORREF shade;  // of walls
};

}  // namespace looks::graph
