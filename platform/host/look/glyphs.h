// Pictures of module resources as Qt icons, and the host's own small ones.
#pragma once

#include "win32/gdi/qt_bridge.h"

namespace host {

using win32::CommandIcon;

enum class Glyph { Close, New, Open, Library, Object, Error, Warning, Help };
QIcon GlyphIcon(Glyph glyph);

}  // namespace host
