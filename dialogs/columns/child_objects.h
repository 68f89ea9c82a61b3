// What a column's drop-down can show: an object of the libraries, and two of its columns.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "painter/object/painter.h"

// The names of the objects in the libraries, in the order of the alphabet.
std::vector<std::string> pzvObjectsOfLibraries(const std::vector<std::string>& libraries,
                                               std::string_view without = {});
// Fields first, in the order in which they stand, then columns that none of them shows. Empty without such an
// object.
std::vector<std::string> pzvChildColumns(const PZV_PAINTER& painter, const std::string& object);
