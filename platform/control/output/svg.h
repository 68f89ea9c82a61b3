// Graphs in HTML pages: sharp at any size.
#pragma once

#include <iosfwd>

#include "looks/graph/graph.h"

namespace control {

void WriteSvg(std::ostream& out, const looks::graph::Drawing& drawing, SIZE size);

}  // namespace control
