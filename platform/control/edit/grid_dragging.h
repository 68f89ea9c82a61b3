// People make the columns of a grid wider and put them into another order, by the headers. They make rows
// higher by the edges between them.
#pragma once

#include "control/layout/grid.h"
#include "looks/looks.h"

namespace control {

class ControlWindow;

class GridDragging {
  public:
    explicit GridDragging(ControlWindow& control) : control_(control) {}

    bool pressed(POINT point);  // true: it was for an edge, and for nothing else
    void moved(POINT point);
    void released();
    void cancel();                           // the dragged thing stays as it is
    void draw(looks::Canvas& canvas) const;  // where it will go

  private:
    enum class Drag { None, Edge, Column, Row };
    struct Column {
        std::size_t number = 0;  // from 0
        GridColumn place{};
        int left = 0;  // of what shows of it, in pixels of the window
        int right = 0;
        int edge = 0;  // the line behind it, which people drag
        bool canResize = false;
        bool canMove = false;
    };
    struct RowEdge {
        long row = 0;
        int y = 0;
    };
    std::vector<Column> columns() const;
    std::vector<RowEdge> rowEdges() const;
    bool isOnHeader(POINT point) const;
    std::optional<Column> edgeAt(POINT point) const;
    std::optional<RowEdge> rowEdgeAt(POINT point) const;
    void begin(Drag drag, const Column& column);
    void showMark(int at);
    bool dropColumn(Drag drag, int mark) const;
    bool dropRow(int mark) const;

    ControlWindow& control_;
    // What is dragged may scroll or go meanwhile, and is looked for again where it is dropped.
    Drag drag_ = Drag::None;
    Column column_;
    long row_ = 0;
    std::size_t target_ = 0;  // of a moved column: how many would stand before it
    int from_ = 0;            // where a column was taken; beside its edge, how far from that
    int mark_ = -1;           // -1: none
};

}  // namespace control
