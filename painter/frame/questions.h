// What the program offers to whoever has a library that understands questions.
#pragma once

#include "host/frame.h"

// Adds its command to the frame, where the preferences name such a library.
void PZV_OfferQuestions(KX_APPRECORD* app);
