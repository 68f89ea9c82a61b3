// The reports of a new composite.
#pragma once

#include <string>
#include <vector>

// Where they stand, for the new object's style text: side by side as far as the page reaches, then below.
std::string pzvPlaceCompositeReports(const std::vector<std::string>& entries);
