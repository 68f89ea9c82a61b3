// Texts and colours in HTML and what stands within it.
#pragma once

#include <string>
#include <string_view>

#include "win32/types.h"

namespace control {

std::string EscapedMarkup(std::string_view text);
std::string EscapedUrl(std::string_view part);  // a name or a value within an address
std::string MarkupColor(DWORD number);          // as "#336699"

}  // namespace control
