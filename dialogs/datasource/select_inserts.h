// What people insert into the text of a SELECT instead of typing it.
#pragma once

#include <string>
#include <vector>

#include "engine/expression/request.h"
#include "win32/types.h"

// What every database knows, with the part to type over.
std::vector<std::string> pzvFunctionInserts();
std::vector<std::string> pzvArgumentInserts(const PZV_ARGLIST& arguments);
// In a list box, by their names.
void pzvOfferSelectInserts(HWND dialog, int list, const std::vector<std::string>& inserts);
