// The columns of a grid as programs and people change them: wider, narrower, in another order. What stands
// above and below a column goes with it.
#pragma once

#include "engine/engine.h"

namespace control {

struct GridColumn {
    std::size_t control = 0;  // among the object's elements
    int left = 0;             // in the object's own units
    int right = 0;
    bool operator==(const GridColumn&) const = default;
};

// Moves or sizes a control where it has that property.
void ShiftPlace(zve::Element& control, zve::PropertyId place, int by);

bool IsGrid(const ZVE_OBJECT& object);
// Between layout pixels and the object's own units.
int PixelsAcross(const ZVE_OBJECT& object, int units);
int UnitsAcross(const ZVE_OBJECT& object, int pixels);
// From left to right.
std::vector<GridColumn> GridColumns(const ZVE_OBJECT& object);
// What stands to the right keeps its distance.
void ResizeGridColumn(ZVE_OBJECT& object, const GridColumn& column, int width);
// The cells that reach into the lower half of a row grow and shrink with it. False: they can't.
bool ResizeGridRows(ZVE_OBJECT& object, int by);
// After somebody changed widths by name, of a header as of a cell: the column and all behind it follow,
// unless the places were changed with the widths.
class GridWidths {
  public:
    explicit GridWidths(const ZVE_OBJECT& object);
    void follow(ZVE_OBJECT& object) const;

  private:
    struct Place {
        int left;
        int width;
    };
    std::vector<Place> before_;  // by control; empty for any other object
};
// Places count from 0. The Tab key follows the new order.
void MoveGridColumn(ZVE_OBJECT& object, std::size_t from, std::size_t to);

}  // namespace control
