// Objects of the program's own that the OLE controls of another one hold: how they come there, and the
// painters in which they are worked on. What is saved there becomes a step of the object around.
#pragma once

#include "painter/object/painter.h"

// Whether an OLE control holds an object that a painter can open.
bool pzvHoldsObject(const PZV_CONTROL& control);
void pzvClearHeldObject(PZV_PAINTER& painter, PZV_CONTROL& control);

// Asks for a new object, or for one of a library or file. A new one is opened at once.
void pzvInsertHeldObject(PZV_PAINTER& painter, PZV_CONTROL& control);
// Asks in the same way, and places a control for what was chosen; nothing without an answer.
void pzvPlaceHeldObject(PZV_PAINTER& painter, const RECT& drawn);
void pzvPasteHeldObject(PZV_PAINTER& painter, PZV_CONTROL& control);

// Opens the object in a painter; one that is open already comes to front.
void pzvOpenHeldObject(PZV_PAINTER& painter, const PZV_CONTROL& control);
// The titles of open ones say in which object they are, which has another name now.
void pzvNameHeldObjects(const PZV_PAINTER& painter);
// Closes all held objects before the painter around them goes. False: the person keeps one of them open.
bool pzvCloseHeldObjects(PZV_PAINTER& painter);
