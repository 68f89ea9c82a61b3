// Moving and sizing the selected controls by hand. The surface asks before each step, then does it; what the
// style of the object allows, and which band a control is in afterwards, is decided here.
#pragma once

#include <span>

#include "painter/object/painter.h"

// ---- The surface's two notifications ----
// Asked before each step: true refuses it.
bool pzvBeforeMove(PZV_PAINTER& painter);
void pzvAfterMove(PZV_PAINTER& painter);
// Where the step that is being asked about leads the selected control; nothing when there are several.
std::optional<KXDRAW_PLACE> pzvPlaceAfterStep(const PZV_PAINTER& painter);

// ---- What they reckon with ----
// Whether the style lets the control take the step; `deltas` as kxDrawGetMoveRect tells them.
bool pzvCheckControlMove(const PZV_PAINTER& painter, const PZV_CONTROL& control, const int deltas[4]);
// Whether a control of that kind may have that rectangle, or a line these ends.
bool pzvFitsOnSurface(PZV_KIND kind, const RECT& rect, bool inBand);

// What is dropped onto the bar of a band without height belongs there; keys go past it.
enum class PZV_MOVED { SIDEWAYS, UP, DOWN, DROPPED };
// The control's place counted from the band that it has come to lie in. One that would be hidden under a bar
// comes out at the bar's nearer side.
KXDRAW_PLACE pzvPlaceInBand(std::span<const KXDRAW_BANDPLACE> bands, const KXDRAW_PLACE& place,
                            PZV_MOVED direction, bool keepsBand);
