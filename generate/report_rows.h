// The rows that a report takes along into its file.
#pragma once

#include "painter/object/compiled.h"
#include "painter/object/painter.h"

// Whether the preview shows rows that the design doesn't keep, or fetches some.
bool pzvShowsOtherRows(const PZV_PAINTER& painter);
// What an object has then. Missing: the rows can't be had, and why; without a reason the person cancelled.
enum class PZV_ROWS { ITS_OWN, OTHERS, MISSING };
// Gives the object the rows of the preview, or else those that it had already, or else what the database has
// for it now, by the arguments that the person is asked for.
PZV_ROWS pzvKeepShownRows(const PZV_PAINTER& painter, ZVE_OBJECT& object, std::string& reason);
// The same for another object than the painter's, which no preview shows.
PZV_ROWS pzvRetrieveRows(const PZV_PAINTER& painter, ZVE_OBJECT& object, std::string& reason);
