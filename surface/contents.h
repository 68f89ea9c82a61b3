#pragma once

#include "surface/objects.h"

namespace surface {

// By the drawer that was set; false when nothing was drawn.
bool DrawOleContent(void* control, looks::Canvas& canvas, const RECT& rect);

}  // namespace surface
