// For work on which it depends what people mean by what they type.
#pragma once

#include <functional>

#include "win32/types.h"

// While it lives people can type on in a field, and end the work with Escape. What else they press and click
// in the window around, and all that follows, waits, and comes in its order afterwards.
class KeptInput {
  public:
    // `isWanted`: whether something is typed yet.
    KeptInput(HWND field, std::function<bool()> isWanted);
    ~KeptInput();
    KeptInput(const KeptInput&) = delete;
    KeptInput& operator=(const KeptInput&) = delete;

    static void forget();  // what waits: it was meant for another end of the work
};
