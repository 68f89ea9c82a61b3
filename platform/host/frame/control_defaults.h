#pragma once

#include "host/frame.h"

namespace host {

// Colours and fonts that new controls have until the person chooses others.
KX_NEWCONTROLDEFAULTS UsualControlDefaults();

}  // namespace host
