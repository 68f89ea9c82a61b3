// The runtime's one face.
#pragma once

#include "runtime/drawing/drawing.h"
#include "runtime/preferences/preferences.h"
