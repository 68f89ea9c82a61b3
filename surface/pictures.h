// The files that pictures show.
#pragma once

#include "surface/context.h"

namespace surface {

// Null reads the present one anew. Resized, the gob becomes as large as the picture.
void SetPictureFile(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, const char* file, bool resize);

}  // namespace surface
