// What a new object is to be: its presentation style and where its rows come from.
#pragma once

#include "win32/types.h"

// The numbers of its controls.
namespace new_object {
enum Id {
    kQuickSelect = 110,
    kSqlSelect,
    kQuery,
    kExternal,
    kProcedure,
    kQuestion,
    kFirstStyle = 120,  // the style's code is added
};
}  // namespace new_object

enum class PZV_DATASOURCE { QUICK_SELECT, SQL_SELECT, QUERY, EXTERNAL, PROCEDURE, QUESTION };

struct PZV_NEWCHOICE {
    int source = static_cast<int>(PZV_DATASOURCE::QUICK_SELECT);
    int style = 11;  // as pzvPreviewStyle takes it
};

// Begins with the choice of the time before. False when the person cancelled.
bool pzvNewObjectDialog(HWND owner, PZV_NEWCHOICE& choice);
// A composite shows other objects and has no rows of its own.
constexpr int PZV_COMPOSITESTYLE = 1;
