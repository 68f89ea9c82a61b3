// The sign beside a message: stop, question, warning or information.
#pragma once

#include <QImage>

#include "win32/types.h"

namespace win32 {

// Null when the flags ask for none.
QImage MessageIcon(UINT flags, int size);

}  // namespace win32
