// How the layout follows when a band or a grid column changes.
#pragma once

#include "surface/context.h"

namespace surface {

KXDRAW_SECTION* SectionOf(const KXDRAW_CONTEXT& context, HSECTION handle);

// Gives the band its boundary and repaints its bar at both places.
void SetBoundary(KXDRAW_CONTEXT& context, KXDRAW_SECTION& section, int boundary);
// Moves the bands below this one with all that lies in them.
void ShiftBelow(KXDRAW_CONTEXT& context, const KXDRAW_SECTION& section, int distance);
// Moves the hot band's boundary to the pointer; refused when it would reach into a bar above.
void DragSectionTo(KXDRAW_CONTEXT& context, POINT layoutPoint);
// Lets the layout follow the drag. Answers whether the band changed enough to be reported.
bool DrawSurfaceEndSectionDrag(KXDRAW_CONTEXT& context);

// Why a column's separator was moved.
enum class ColumnChange { Made, Sized, Deleted };
// The column's separator has left `origin`: lets gobs and columns follow and tells the owner. False, and the
// separator back in place, when a gob would vanish.
bool RelayColumns(KXDRAW_CONTEXT& context, KXDRAW_COLUMN& column, int origin, ColumnChange change);
// As the person sizes it: the owner hears of it before.
void SizeColumn(KXDRAW_CONTEXT& context, KXDRAW_COLUMN& column, int separator);

}  // namespace surface
