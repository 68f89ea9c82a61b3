// Colours and fonts that new controls have until the person chooses others.
#pragma once

#include "host/frame.h"

namespace host {

KX_NEWCONTROLDEFAULTS UsualControlDefaults();

}  // namespace host
