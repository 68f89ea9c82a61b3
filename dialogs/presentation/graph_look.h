// What a graph is, and from where it is seen, apart from the data that it shows: for graphs of any owner.
#pragma once

#include "engine/graph/graph.h"
#include "win32/types.h"

// The numbers of its controls.
namespace graph_look {
enum Id { kSample = 110, kType, kTitle, kLegend, kCategory, kValues };
enum ViewId { kPerspective = 120, kElevation, kRotation, kDepth };
}  // namespace graph_look

// False, with the graph as it was, when the person cancelled. The size is the graph's, for a sample.
bool pzvGraphDefinitionDialog(HWND owner, SIZE size, ZVE_GRAPH& graph);
bool pzvGraph3DDialog(HWND owner, SIZE size, ZVE_GRAPH& graph);
