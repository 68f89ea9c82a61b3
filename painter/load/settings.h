#pragma once

#include "painter/load/rebuild.h"

void ReadObjectSettings(const ZVE_OBJECT* object, const ZVE_OBJECTSETTINGS& settings,
                        PZV_OBJECTDEF& definition);
