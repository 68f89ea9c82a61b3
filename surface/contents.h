// What an OLE control holds, as it shows on the surface: the painter draws it, by the function that
// objects.h takes.
#pragma once

#include "surface/objects.h"

namespace surface {

// False when nothing was drawn.
bool DrawOleContent(void* control, looks::Canvas& canvas, const RECT& rect);

}  // namespace surface
