// Where things lie: units, the way from layout to window, and the areas of gobs and bands.
#pragma once

#include "surface/context.h"

namespace surface {

// ---- Report units and pixels ----
int UnitsToPixelsX(const KXDRAW_CONTEXT& context, int units);
int UnitsToPixelsY(const KXDRAW_CONTEXT& context, int units);
int PixelsToUnitsX(const KXDRAW_CONTEXT& context, int pixels);
int PixelsToUnitsY(const KXDRAW_CONTEXT& context, int pixels);
RECT UnitsToPixels(const KXDRAW_CONTEXT& context, int x1, int y1, int x2, int y2);

// ---- Layout and window ----
int WindowX(const KXDRAW_CONTEXT& context, int x);
int WindowY(const KXDRAW_CONTEXT& context, int y);
RECT ToWindow(const KXDRAW_CONTEXT& context, const RECT& layout);
POINT ToLayout(const KXDRAW_CONTEXT& context, POINT clientPoint);
RECT AreaToLayout(const KXDRAW_CONTEXT& context, const RECT& clientRect);
POINT Snapped(const KXDRAW_CONTEXT& context, POINT point);

// ---- Rectangles ----
// The bounds of a group without members: anything widens them.
constexpr RECT kEmptyBounds{std::numeric_limits<int>::max(), std::numeric_limits<int>::max(),
                            std::numeric_limits<int>::min(), std::numeric_limits<int>::min()};
// In order, and never empty; only an empty group's answer is {0, 0, 0, 0}.
RECT Normalized(RECT rect);
// Normalised, in client pixels; a line's is widened by its pen.
RECT GobWindowRect(const KXDRAW_CONTEXT& context, const KXDRAW_GOB& gob);
// The area that the gobs of one list cover, from the first on.
RECT BoundsOf(const KXDRAW_GOB* first);
// Cuts a client rectangle at the lower end of the band's area.
void ClipRectToSection(const KXDRAW_CONTEXT& context, RECT& rect, const KXDRAW_SECTION* section);

// ---- Changes ----
// The one way to give a gob another place: keeps the index right and drops a picture of the old size.
void SetGobRect(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, const RECT& rect);
// The same for a gob that is on the screen: shows the change and lets the layout grow with it.
void ResizeGob(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, const RECT& rect);
// Widens the extents, and with them the scroll ranges.
void GrowExtents(KXDRAW_CONTEXT& context, const RECT& rect);
void GrowExtents(KXDRAW_CONTEXT& context, POINT point);
void GrowExtentsX(KXDRAW_CONTEXT& context, int x);
void GrowExtentsY(KXDRAW_CONTEXT& context, int y);
void GrowGroup(KXDRAW_CONTEXT& context, KXDRAW_GOB& group, const RECT& rect);
// Fits a group's rectangle to its members.
void FitGroup(KXDRAW_CONTEXT& context, KXDRAW_GOB& group);
// Repaints what shows the area, with the margin that handles need.
void InvalidateLayout(KXDRAW_CONTEXT& context, const RECT& rect);
void InvalidateGob(KXDRAW_CONTEXT& context, const KXDRAW_GOB& gob);
void InvalidateAll(const KXDRAW_CONTEXT& context, bool erase = true);
// How far the window scrolls: as far as the layout reaches, at its zoom. A reduced layout keeps the room of
// the full size.
SIZE ScrollRangeOf(const KXDRAW_CONTEXT& context);
// Where a step takes the gob: a line's end points, or the edges that are seen.
RECT MovedRect(const KXDRAW_GOB& gob, const Deltas& deltas);
// Moves the right and the lower edge alone, or whichever ends of a line lie there.
Deltas StretchStep(const KXDRAW_GOB& gob, int dx, int dy);
// Nothing moves when an edge would be carried across the layout's left or top; a group's members each
// decide for themselves.
void MoveGob(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, const Deltas& deltas);

// ---- Bands and columns ----
// The band's bar in client pixels.
RECT SectionBarRect(const KXDRAW_CONTEXT& context, const KXDRAW_SECTION& section);
int SectionTop(const KXDRAW_CONTEXT& context, const KXDRAW_SECTION& section);
int ColumnLeft(const KXDRAW_CONTEXT& context, const KXDRAW_COLUMN& column);
// Client y where the lines between grid columns end.
int ColumnLineBottom(const KXDRAW_CONTEXT& context);

}  // namespace surface
