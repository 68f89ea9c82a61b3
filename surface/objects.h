// Gobs whose contents others draw: graphs, OLE objects and nested reports.
#pragma once

#include <memory>

#include "surface/surface.h"

struct ZVE_GRAPH;
