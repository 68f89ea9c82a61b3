// How much room the paper that an object is printed on leaves it.
#pragma once

#include "engine/engine.h"

int zvePaperWidth(const ZVE_OBJECT& object);  // between its margins, in layout pixels
