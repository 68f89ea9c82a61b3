// Who draws graphs and OLE objects for the surface.
#pragma once

#include "surface/objects.h"

namespace surface {

const KXDRAW_CONTENTS& Contents();

}  // namespace surface
