// What the program offers to whoever has a library that understands questions.
#pragma once

#include "host/frame.h"

// The numbers of its controls.
namespace questions {
enum Choice { kEditor = 111, kQuery };
}  // namespace questions

// Adds its command to the frame, where the preferences name such a library.
void PZV_OfferQuestions(KX_APPRECORD* app);
