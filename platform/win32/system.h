// The clipboard, the user's profile files, sounds and the machine.
#pragma once

#include "win32/types.h"
