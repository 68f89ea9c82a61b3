// The pictures that the system draws itself, found by number.
#pragma once

#include "win32/resources.h"

// Null for a number without a picture.
const PictureResource* bitmapPicture(unsigned id);
const PictureResource* cursorPicture(unsigned id);
