// What a program draws on a control by GetDC: it lies over what the control paints until the control is
// invalid.
#pragma once

#include <QRegion>

#include "win32/gdi/objects.h"

namespace win32 {

class WindowObject;

// The control's picture as it is now, to be read and drawn on.
RasterPointer PictureOfControl(WindowObject& control);
void ShowDrawnOver(WindowObject& control);
void ForgetDrawnOver(WindowObject& control, const QRegion& region);

}  // namespace win32
