// The screen, to measure texts on where nothing is drawn. How texts are broken into lines: text_breaking.h.
#pragma once

#include "win32/owned.h"

namespace control {

using Measuring = win32::WindowDC;

constexpr int kUnzoomed = 100;

}  // namespace control
