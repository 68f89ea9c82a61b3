// For work on which it depends what people mean by what they type.
#pragma once

#include <functional>
#include <optional>

#include "win32/types.h"

// While it lives people can type and click on in a field, and end the work with Escape. What else they press
// and click in the window around, and all that follows, waits, and comes in its order afterwards.
class KeptInput {
  public:
    // `typed`: the field's place on the screen; nothing as long as nobody has typed there.
    KeptInput(HWND window, std::function<std::optional<RECT>()> typed);
    ~KeptInput();
    KeptInput(const KeptInput&) = delete;
    KeptInput& operator=(const KeptInput&) = delete;

    static void forget();  // what waits: it was meant for another end of the work
};
