// The window in which people write rich text: class "KXRTC80".
#pragma once

#include "richtext/document.h"
#include "win32/win32.h"

// Once, before the first window is made.
bool InitRichText();

namespace richtext {
constexpr int kUsualTab = 720;  // from one tab to the next where nobody set any, in twentieths of a point

enum class Shows { Other, Same };  // the same text, as it is now: people go on reading where they are
void SetDocument(HWND window, const Document& document, Shows shows = Shows::Other);
Document GetDocument(HWND window);
int GetRevision(HWND window);  // another one after each change
// Which fields of pasted texts are fields here, and what they say here; without it all are, as they come.
void SetFields(HWND window, KnowsField knows, FillField fill = {});
// Where lines end unless the window is narrower and they wrap at its edge.
void SetPaperWidth(HWND window, int pixels);
int GetTextHeight(HWND window);  // in pixels
// The look of what is selected, or of what is typed next.
struct Look {
    Format format;
    Alignment alignment = Alignment::Left;
};
Look GetLook(HWND window);
void SetTextColor(HWND window, std::uint32_t color);
std::string GetField(HWND window);  // in which the caret stands; empty: none

// Bars to write with, above one text or several: class "KXRTCBARS80".
struct Bars {
    bool tool = false;
    bool tabs = false;
    bool ruler = false;
    bool isMetric = false;
    HINSTANCE pictures = nullptr;  // of the host's commands
};
HWND CreateBars(HWND parent, const Bars& bars);
// The text whose look they show and change from now on.
void FollowText(HWND bars, HWND text);
int GetBarsHeight(HWND bars, int width);
}  // namespace richtext

enum RTC_MESSAGE : UINT {
    RTCM_INSERTFILE = 3000,  // wParam 1: plain text, 3: rich text; lParam: path
    RTCM_DELETE = 3001,
    RTCM_COPY = 3002,
    RTCM_CUT = 3003,
    RTCM_INSERTFIELD = 3006,    // wParam: 32; lParam: its name, which it shows. Nobody may type into it
    RTCM_INSERTPICTURE = 3009,  // lParam: path
    RTCM_PASTE = 3011,
    RTCM_SELECTALL = 3023,
    RTCM_SELECTLINE = 3024,
    RTCM_SELECTWORD = 3025,
    RTCM_CANUNDO = 3038,
    RTCM_UNDO = 3041,
    RTCM_CANCOPY = 3053,
    RTCM_CANPASTE = 3054,
    RTCM_SETOPTION = 3070,      // wParam: RTC_OPTION, lParam: value
    RTCM_SETCHARFORMAT = 3090,  // wParam: RTCS_… bits, 255: as they are; lParam: points, -1: as it is. The
                                // upper half of wParam says which bits are meant, 0: all
    RTCM_SETFACENAME = 3092,    // lParam: the name
    RTCM_SETALIGNMENT = 3093,   // wParam: richtext::Alignment
    RTCM_SETPOINTER = 3094,     // lParam: the name of the mouse pointer over the text; empty: the usual one
    RTCM_SELECTABOVE = 3107,    // these go on with the selection
    RTCM_SELECTBELOW = 3108,
    RTCM_SELECTRIGHT = 3109,
    RTCM_SELECTLEFT = 3110,
    RTCM_GETSTYLE = 3116,
    RTCM_FIND = 3123,  // with a dialog
    RTCM_FINDNEXT = 3124,
    RTCM_FINDPREVIOUS = 3125,
    RTCM_REPLACE = 3126,  // with a dialog
};

constexpr unsigned RTCS_BOLD = 1, RTCS_UNDERLINE = 2, RTCS_ITALIC = 4, RTCS_STRIKEOUT = 8;

// Notifications, beside EN_CHANGE, EN_SETFOCUS and EN_KILLFOCUS
constexpr WORD RTCN_LOOK = 0x18;   // the caret stands in text of another look
constexpr WORD RTCN_PASTE = 0x19;  // before and after the person pastes something

enum RTC_OPTION : WPARAM {
    RTCO_WORDWRAP = 3072,  // at the edge of a window that is narrower than the paper
    RTCO_RETURNSVISIBLE = 3073,
    RTCO_SPACESVISIBLE = 3074,
    RTCO_TABSVISIBLE = 3075,
    RTCO_POPMENU = 3077,
    RTCO_PICTUREFRAME = 3078,
    RTCO_BACKCOLOR = 3082,
    RTCO_INPUTFIELDBACKCOLOR = 3083,
};
