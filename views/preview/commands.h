// What a person can do with a running object. Preview and run window offer the same, under the numbers of the
// painter's menus.
#pragma once

#include <span>

#include "views/preview/running.h"

struct PZVT_COMMAND {
    unsigned id;
    void (*run)(PZVT_RUNWINDOW& run, unsigned command);
    bool (*enabled)(const PZVT_RUNWINDOW& run) = nullptr;  // null: always
    // Other views of a painter have the command, too: it is the active one's.
    bool isActiveViews = false;
    bool (*checked)(const PZVT_RUNWINDOW& run) = nullptr;  // null: it has no check mark
};

std::span<const PZVT_COMMAND> pzvtCommands();
const PZVT_COMMAND* pzvtFindCommand(unsigned id);
bool pzvtIsEnabled(const PZVT_RUNWINDOW& run, const PZVT_COMMAND& command);

// Adds a row behind the current one, where the person went on; false: no row may be added, or nobody could
// type into it.
bool pzvtInsertNextRow(PZVT_RUNWINDOW& run);
// Does what preview and run window both do when the control reports something. Nothing: each has its own way.
std::optional<LRESULT> pzvtNotified(PZVT_RUNWINDOW& run, const PZV_COMMANDRECORD& report);
