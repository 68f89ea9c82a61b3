// How things look on screen and on paper: the design view and the running control draw with the same code.
#pragma once

#include "looks/attribute.h"
#include "looks/attribute_set.h"
#include "looks/border.h"
#include "looks/canvas.h"
#include "looks/codes.h"
#include "looks/look.h"
#include "looks/units.h"
