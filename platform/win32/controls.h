// The standard controls: class names, styles, messages and notifications.
#pragma once

#include "win32/types.h"
#include "win32/window.h"
