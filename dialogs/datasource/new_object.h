// What a new object is to be: its presentation style and where its rows come from.
#pragma once

#include "win32/types.h"

enum class PZV_DATASOURCE { QUICK_SELECT, SQL_SELECT, QUERY, EXTERNAL, PROCEDURE, QUESTION };

struct PZV_NEWCHOICE {
    int source = static_cast<int>(PZV_DATASOURCE::QUICK_SELECT);
    int style = 11;  // as pzvPreviewStyle takes it
};

// Begins with the choice of the time before. False when the person cancelled.
bool pzvNewObjectDialog(HWND owner, PZV_NEWCHOICE& choice);
// A composite shows other objects and has no rows of its own.
constexpr int PZV_COMPOSITESTYLE = 1;
