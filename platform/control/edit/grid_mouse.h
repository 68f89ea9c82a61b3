// People make the columns of a grid wider and put them into another order, by the headers.
#pragma once

#include "looks/looks.h"

namespace control {

class ControlWindow;

class GridMouse {
  public:
    explicit GridMouse(ControlWindow& control) : control_(control) {}

    bool pressed(POINT point);  // true: it was for an edge between columns, and for nothing else
    void moved(POINT point);
    void released(POINT point);
    void draw(looks::Canvas& canvas) const;  // where the dragged thing will go

  private:
    enum class Drag { None, Edge, Column };
    struct Column {
        std::size_t place = 0;
        int left = 0;  // in pixels of the window
        int right = 0;
        bool canResize = false;
        bool canMove = false;
    };
    std::vector<Column> columns() const;
    bool isOnHeader(POINT point) const;
    std::optional<Column> edgeAt(POINT point) const;
    void resize(int right) const;
    void showMark(int x);

    ControlWindow& control_;
    Drag drag_ = Drag::None;
    Column dragged_;
    int begin_ = 0;
    int mark_ = -1;  // of the window; -1: none
};

// As wide as what they show. The first column is 1.
void FitGridColumns(ControlWindow& control, int first, int last);

}  // namespace control
