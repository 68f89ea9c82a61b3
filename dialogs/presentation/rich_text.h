// What a person says of a rich text as a whole, and of a field in it.
#pragma once

#include <span>
#include <string>

#include "engine/property/table.h"
#include "painter/object/painter.h"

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
    DWORD backColor = 0;
    DWORD fieldColor = 0;
};
struct PZV_RTOPTION {
    zve::PropertyId property;
    bool PZV_RTDEFINITION::*member;
};
std::span<const PZV_RTOPTION> pzvRichTextOptions();

// Both: false when the person cancelled.
bool pzvRichTextDefinitionDialog(HWND owner, PZV_RTDEFINITION& definition);

struct PZV_INPUTFIELD {
    std::string name;
    bool isComputed = false;
    std::string expression;
    std::string format;
    bool hasWidth = false;
    int width = 0;  // in the object's units
    int alignment = 0;
    bool isVisible = true;
    bool removesLine = false;
    bool hasLines = false;
};
bool pzvInputFieldDialog(const PZV_PAINTER& painter, HWND owner, PZV_INPUTFIELD& field);
