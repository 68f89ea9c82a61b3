// The properties of a column that have pages of their own, in one sheet. What the pages agree on is the
// draft; whoever opened the sheet applies it, as one step.
#pragma once

#include "dialogs/form/page.h"
#include "painter/object/painter.h"
#include "runtime/catalogue/catalogue.h"

struct PZV_COLUMNDRAFT {
    const PZV_PAINTER& painter;
    int type = 0;  // the engine's, of the column
    PZV_EDITSTYLE style{};
    std::string format{};
};

enum class PZV_COLUMNPAGE { EDITSTYLE, FORMAT };
// False when the person cancelled: then the draft is as it was.
bool pzvColumnSheet(HWND owner, PZV_COLUMNDRAFT& draft, PZV_COLUMNPAGE first);
