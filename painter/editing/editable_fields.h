// Whether people can type into the fields of a column.
#pragma once

#include <map>

#include "painter/object/painter.h"

// Part of an edit: lets people type into the fields of columns that can be saved from now on, and no longer
// into those of columns that can't. By the columns' numbers. `alsoToRead`: also into fields that say that
// they are only read, as they do where they were laid out for columns that couldn't be saved.
void pzvFollowUpdates(PZV_PAINTER& painter, const std::map<int, bool>& canBeSaved, bool alsoToRead = true);
