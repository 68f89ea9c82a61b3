// The borders that a control can have, by the numbers that objects keep. How each is drawn is a row in
// platform/looks/border.cpp; in which order people choose among them stands in host/commands.h.
#pragma once

#include "host/commands.h"
#include "resources/texts.h"

struct PZV_BORDER {
    unsigned command;
    const char* title;        // in menus
    const char* explanation;  // in the status bar
    unsigned printedName;
};
constexpr PZV_BORDER PZV_BORDERS[] = {
    {IDM_BORDER_NONE, "None", "Object should have no border", texts::kPrintedNone},
    {IDM_BORDER_SHADOW_BOX, "Shadow Box", "Object should have shadow box border", texts::kShadowBoxBorder},
    {IDM_BORDER_BOX, "Box", "Object should be box border", texts::kBoxBorder},
    {IDM_BORDER_RESIZE, "Resize", "Object should have resize border", texts::kResizeBorder},
    {IDM_BORDER_UNDERLINE, "Underline", "Object should be underlined", texts::kUnderlineBorder},
    {IDM_BORDER_LOWERED, "3D Lowered", "Object should have 3d lowered border", texts::kLoweredBorder},
    {IDM_BORDER_RAISED, "3D Raised", "Object should have 3d raised border", texts::kRaisedBorder},
};
// As the property view lists them.
#define PZV_BORDERITEMS \
    "NoBorder (0)|ShadowBox (1)|Box (2)|ResizeBorder (3)|Underline (4)|Lowered (5)|Raised (6)"
#define PZV_BORDERVALUES "0|1|2|3|4|5|6"
