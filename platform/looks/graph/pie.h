// Graphs that show parts of a whole.
#pragma once

#include "looks/graph/space.h"
#include "looks/graph/table.h"

namespace looks::graph {

// The legend names the first categories, as many as are `named`.
void LayOutPie(const ZVE_GRAPH& graph, const Table& table, std::size_t named, const Box& room, Texts& texts,
               std::vector<Shape>& shapes);

}  // namespace looks::graph
