// The pictures that the system draws itself, found by number.
#pragma once

#include "win32/resources.h"

// Null for a number without a picture.
const PictureResource* BitmapPicture(unsigned id);
const PictureResource* CursorPicture(unsigned id);
