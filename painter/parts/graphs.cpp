#include "looks/codes.h"
#include "looks/graph/graph.h"
#include "painter/parts/drawing.h"
#include "surface/objects.h"

// Its design lives in the engine graph that the surface keeps.
HGOB pzvDrawGraph(const PZV_DRAWING& drawing) {
    const PZV_PAINTER& painter = drawing.painter;
    auto graph = std::make_shared<ZVE_GRAPH>(
        looks::graph::ReadGraph(*painter.object->source, drawing.source(), {painter.dpiX, painter.dpiY}));
    const RECT& place = drawing.place;
    return kxDrawGraphCopy(drawing.surface(), drawing.band, &drawing.control, place.left, place.top,
                           place.right, place.bottom, std::move(graph),
                           looks::BorderOfObject(drawing.control.number("border")));
}
