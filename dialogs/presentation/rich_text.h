// How a rich text is written: the settings of a new one, and the page of one that is there, which has more.
#pragma once

#include <span>
#include <string>

#include "dialogs/form/page.h"
#include "engine/property/table.h"

// The numbers of its controls.
namespace rich_text {
enum Id {
    kWordWrap = 2806,
    kReturns,
    kSpaces,
    kTabs,
    kHeaderFooter,
    kFieldColor = 2814,
    kBackColor,
    kPopMenu,
    kToolBar = 2819,
    kTabBar,
    kRulerBar,
    kDisplayOnly,
    kPictureFrame,
    kFieldNames,
    kFields,
};
}  // namespace rich_text

struct PZV_RTDEFINITION {
    bool headerFooter = true;
    bool wordWrap = false;
    bool popMenu = true;
    bool displayOnly = false;
    bool returnsVisible = false;
    bool tabsVisible = false;
    bool spacesVisible = false;
    bool toolBar = false;
    bool tabBar = false;
    bool rulerBar = false;
    bool pictureFrame = false;
    bool fieldNamesVisible = false;
    bool fieldsVisible = false;
    DWORD backColor = 0;
    DWORD fieldColor = 0;
};
struct PZV_RTOPTION {
    zve::PropertyId property;
    bool PZV_RTDEFINITION::*member;
};
std::span<const PZV_RTOPTION> pzvRichTextOptions();

// False when the person cancelled.
bool pzvRichTextDefinitionDialog(HWND owner, PZV_RTDEFINITION& definition);

constexpr unsigned PZV_RICHTEXTPAGE = 8373;
std::intptr_t pzvRichTextPage(HWND page, UINT message, WPARAM wParam, LPARAM lParam);
