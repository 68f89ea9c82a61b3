// Groups begin wherever their values change: rows in another order split them.
#pragma once

#include <cstddef>

#include "painter/object/painter.h"

// Tells the person by which columns of a group, counted from 0, nothing sorts the rows.
void pzvTellUnsortedGroup(const PZV_PAINTER& painter, std::size_t group);
