// The runtime's one face.
#pragma once

#include "runtime/drawing/drawing.h"
