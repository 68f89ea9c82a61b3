// What the colours of a graph stand for.
#pragma once

#include "looks/graph/space.h"

namespace looks::graph {

// Takes what it needs away from the room.
void PlaceLegend(const ZVE_GRAPH& graph, std::span<const std::string> names, Box& room, Texts& texts,
                 std::vector<Shape>& shapes);

}  // namespace looks::graph
