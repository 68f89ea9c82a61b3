// Finds a row by what one of its columns holds.
#pragma once

#include <string>

#include "win32/types.h"

// The numbers of its controls.
namespace finding {
enum Id { kHelp = 210, kColumn, kText, kDirection, kMatchCase };
}  // namespace finding

// What a person looked for last, so that it can be looked for again.
struct PZVT_FINDREQUEST {
    std::string column;
    std::string text;
    bool matchCase = false;
    std::string expression;  // empty: nothing yet
    int columnId = 0;
};
enum class PZVT_FIND { ASK = 1, NEXT, PREVIOUS };

// The cell that is found becomes the current one. False: none was, or the person cancelled.
bool zvFindIt(HWND owner, HWND control, PZVT_FINDREQUEST& request, PZVT_FIND mode);

// The condition for rows whose column holds the text. A text that the person has put between quotes is taken
// as it stands.
std::string pzvtFindCondition(const std::string& column, bool holdsTexts, const std::string& text,
                              bool matchCase);
