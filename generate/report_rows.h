// The rows that a report takes along into its file.
#pragma once

#include "painter/object/compiled.h"
#include "painter/object/painter.h"

// Gives the object the rows of the preview, or else those that it had already, or else what the database has
// for it now, by the arguments that the person is asked for. False when the rows can't be had, and why;
// without a reason the person cancelled.
bool pzvTakeRows(const PZV_PAINTER& painter, ZVE_OBJECT& object, std::string& reason);
// The same for another object than the painter's, which no preview shows.
bool pzvRetrieveRows(const PZV_PAINTER& painter, ZVE_OBJECT& object, std::string& reason);
