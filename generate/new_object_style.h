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

// How the texts or the columns look: the section "text" or "column" of that text.
struct PZV_NEWLOOK {
    std::string color;
    int border = 0;
    bool isRaised = false;                 // it needs a face of its own
    const KX_FONTDEFAULT* font = nullptr;  // null: the engine's
};
std::string pzvLookText(std::string_view section, const PZV_NEWLOOK& look);

// False, and no text, when the person cancelled. A negative code asks for a report, which is only read; an
// unknown one makes a table.
bool pzvPreviewStyle(KX_APPRECORD* app, int styleCode, std::string& text, HWND owner);
