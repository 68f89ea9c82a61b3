// Commands on the text in which a person types: a property's value, a cell, a name in a tree, a rich text.
#pragma once

#include "richtext/richtext.h"

struct PZV_TEXTCOMMAND {
    unsigned command;
    RTC_MESSAGE toRichText;
    UINT toLine = 0;  // 0: only rich texts have it
};
// Null: the command isn't about texts.
const PZV_TEXTCOMMAND* pzvFindTextCommand(unsigned command);

// Whether the window has a line in which a person types now.
bool pzvIsTypedIn(HWND window);
// False without a window, or when the command means no line.
bool pzvEditLine(HWND window, unsigned command);
