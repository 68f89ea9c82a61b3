// Which way people read a text.
#pragma once

#include <string_view>

namespace richtext {

// As its first letter is read, also where the window to write in shows it.
bool ReadsFromRight(std::string_view paragraph);

}  // namespace richtext
