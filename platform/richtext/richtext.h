// The window in which people write rich text: class "KXRTC80".
#pragma once

#include "richtext/document.h"
#include "win32/win32.h"

// Once, before the first window is made.
bool InitRichText();

namespace richtext {
void SetDocument(HWND window, const Document& document);
Document GetDocument(HWND window);
int GetTextHeight(HWND window);  // in pixels
}  // namespace richtext

enum RTC_MESSAGE : UINT {
    RTCM_INSERTFILE = 3000,  // wParam 1: plain text, 3: rich text; lParam: path
    RTCM_DELETE = 3001,
    RTCM_COPY = 3002,
    RTCM_CUT = 3003,
    RTCM_PASTE = 3011,
    RTCM_CANUNDO = 3038,
    RTCM_UNDO = 3041,
    RTCM_CANCOPY = 3053,
    RTCM_CANPASTE = 3054,
    RTCM_SETOPTION = 3070,  // wParam: RTC_OPTION, lParam: value
    RTCM_FIND = 3123,       // with a dialog
    RTCM_FINDNEXT = 3124,
    RTCM_FINDPREVIOUS = 3125,
    RTCM_REPLACE = 3126,  // with a dialog
};

enum RTC_OPTION : WPARAM {
    RTCO_WORDWRAP = 3072,
    RTCO_BACKCOLOR = 3082,
    RTCO_INPUTFIELDBACKCOLOR = 3083,
};
