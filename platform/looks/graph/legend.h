// What the colours of a graph stand for.
#pragma once

#include "looks/graph/space.h"

namespace looks::graph {

struct LegendName {
    std::string text;
    std::size_t color = 0;  // its number
    bool isLine = false;    // not an area
};

// Takes what it needs away from the room. How many of the names stand there, from the first one on.
std::size_t PlaceLegend(const ZVE_GRAPH& graph, std::span<const LegendName> names, Box& room, Texts& texts,
                        std::vector<Shape>& shapes);

}  // namespace looks::graph
