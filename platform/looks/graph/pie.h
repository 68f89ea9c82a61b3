// Graphs that show parts of a whole.
#pragma once

#include "looks/graph/space.h"
#include "looks/graph/table.h"

namespace looks::graph {

void LayOutPie(const ZVE_GRAPH& graph, const Table& table, const Box& room, Texts& texts,
               std::vector<Shape>& shapes);

}  // namespace looks::graph
