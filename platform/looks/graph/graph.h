// Graphs: from what a graph's record says, its points and a size to shapes and texts, and these onto a
// canvas. The design view, the running control and paper show the same drawing.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/engine.h"
#include "looks/canvas.h"

namespace looks::graph {

// How the object's source describes a graph. Measures of the source are in its units.
ZVE_GRAPH ReadGraph(const ZVE_OBJECT& object, const ZVE_CONTROL& control, SIZE dpi);

// One thing to show. Without series all points belong to one.
struct DataPoint {
    zve::Value series;
    zve::Value category;
    zve::Value value;
    bool isOverlay = false;  // of a line over all series
};
// What a graph shows as long as there are no rows: made up to suit its axes.
std::vector<DataPoint> ExamplePoints(const ZVE_GRAPH& graph);

struct Shape {
    std::vector<POINTF> points;
    COLORREF color = 0;
    double width = 0;  // of a line; 0: the points enclose an area
    int style = PS_SOLID;
    double opacity = 1;  // of an area
};

struct Text {
    std::string text;
    int part = kGraphGeneral;  // of the graph, as its record numbers them
    POINTF middle;
    SIZE size;  // before it is turned
    LOGFONT font;
    DWORD color = 0;
    DWORD ground = COLORNUMBER_TRANSPARENT;
};

// From back to front, in layout pixels from the upper left corner; the texts lie before all shapes.
struct Drawing {
    std::vector<Shape> shapes;
    std::vector<Text> texts;
};

// Graphs of several groups show some of the same series each, or categories in a pie. Given all names, each
// has its colour in all of them.
Drawing LayOut(const ZVE_GRAPH& graph, std::span<const DataPoint> points, SIZE size,
               std::span<const zve::Value> allNames = {});
// The corner is the device's.
void Draw(Canvas& canvas, const Drawing& drawing, POINT corner);
// The part whose text lies there; 0: none.
int PartAt(const Drawing& drawing, POINTF place);

}  // namespace looks::graph
