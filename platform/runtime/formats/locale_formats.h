// How the user's country writes dates, times, numbers and money.
#pragma once

#include <string_view>

// From here on the engine shows and reads values in this way; "" is the way of the person's desktop, else a
// name such as "de_DE". Call it once, before anything is shown.
void kxvmUseLocaleFormats(std::string_view locale = "");
