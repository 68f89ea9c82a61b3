#pragma once

#include "painter/rebuild.h"

void ReadObjectSettings(const ZVE_OBJECT* object, PZV_OBJECTDEF& definition);
