// Pictures of module resources as Qt icons, and the host's own small ones.
#pragma once

#include <QIcon>

#include "win32/resources.h"

namespace host {

// Sharp at every size and screen density. Null for no picture.
QIcon MakeIcon(const PictureResource* picture);
// The module's picture of a command; null when it has none.
QIcon CommandIcon(HINSTANCE module, unsigned command);

enum class Glyph { Close, New, Open, Library, Object, Error, Warning, Help };
QIcon GlyphIcon(Glyph glyph);

}  // namespace host
