// What a document's toolbars show. Each document keeps its own; the one in front is seen.
#pragma once

#include <map>
#include <string>

#include "win32/win32.h"

namespace host {

struct ToolbarState {
    // Once the document has told what can be done; until then nothing can.
    bool isKnown = false;
    bool hasSelection = false;
    std::map<unsigned, unsigned> commands;  // KXCMD_… as the document set them
    std::map<unsigned, unsigned> swapped;   // shows another command's button in its place
    std::map<unsigned, unsigned> choices;   // of drop-downs
    std::map<unsigned, COLORREF> colors;
    LOGFONT font;
    std::string text;
    bool textEnabled = false;
};

}  // namespace host
