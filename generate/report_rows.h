// The rows that a report takes along into its file.
#pragma once

#include "painter/object/compiled.h"
#include "painter/object/painter.h"

// Gives the object the rows of the preview, or else those that it had already, or else what the database has
// for it now. A report that asks for arguments stays without. Nothing, or why the rows can't be had.
std::string pzvTakeRows(const PZV_PAINTER& painter, ZVE_OBJECT& object);
