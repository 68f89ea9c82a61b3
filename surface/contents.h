#pragma once

#include "surface/objects.h"

namespace surface {

// Lets the painter draw what an OLE control holds; false when nothing was drawn.
bool DrawOleContent(void* control, looks::Canvas& canvas, const RECT& rect);

}  // namespace surface
