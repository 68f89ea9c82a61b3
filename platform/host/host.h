// The host that painters live in.
#pragma once

#include "host/frame.h"
#include "host/library_dialogs.h"
#include "host/services.h"
