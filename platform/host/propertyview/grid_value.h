// Tables that are the value of one property.
#pragma once

#include "host/propertyview/descriptor.h"

namespace host {

using GridRows = std::vector<std::vector<std::string>>;
GridRows ReadGrid(const Descriptor& field, const std::string& value);
std::string WriteGrid(const Descriptor& field, const GridRows& rows);

}  // namespace host
