// How much room a text takes on the surface, whatever its zoom: the size of a gob must not depend on that.
#pragma once

#include "surface/context.h"

namespace surface {

// Lines end at line breaks only; "&" marks the next letter and takes no room.
SIZE MeasureText(KXDRAW_CONTEXT& context, KXDRAW_ATTR& font, std::string_view text);
// How high it is when it is broken into lines of that width.
int BrokenTextHeight(KXDRAW_CONTEXT& context, KXDRAW_ATTR& font, std::string_view text, int width);
// The width of a text as it stands, on one line.
int TextWidth(KXDRAW_CONTEXT& context, KXDRAW_ATTR& font, std::string_view text);

}  // namespace surface
