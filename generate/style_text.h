// What a new object is to look like, as the engine reads it: from the preferences, the host's defaults for
// new controls, and what some styles ask for.
#pragma once

#include <string>

#include "host/host.h"

enum class PZV_NEWSTYLE {
    NESTED = 1,
    CROSSTAB,
    FREEFORM,
    GRAPH,
    GRID,
    GROUP,
    LABEL,
    N_UP,
    OLE,
    RICHTEXT,
    TABULAR
};

// False, and no text, when the person cancelled. A negative code asks for a report, which is only read; an
// unknown one makes a table.
bool pzvPreviewStyle(KX_APPRECORD* app, int styleCode, std::string& text, HWND owner);
