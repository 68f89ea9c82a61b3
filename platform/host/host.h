// The host that painters live in.
#pragma once

#include "host/database_session.h"
#include "host/frame.h"
#include "host/library_dialogs.h"
#include "host/propertyview.h"
#include "host/services.h"
