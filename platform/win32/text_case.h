// The letters that fields for capitals, or for small letters only, make of what is typed into them.
#pragma once

#include <string>
#include <string_view>

#include "win32/types.h"

std::string GetTextInCase(std::string_view text, DWORD style);  // ES_UPPERCASE, ES_LOWERCASE or neither
