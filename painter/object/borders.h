// The borders that a control can have, by the numbers that objects keep. How each is drawn is a row in
// platform/looks/border.cpp.
#pragma once

#include "host/commands.h"
#include "resources/texts.h"

struct PZV_BORDER {
    unsigned command;
    unsigned printedName;
};
constexpr PZV_BORDER PZV_BORDERS[] = {
    {IDM_BORDER_NONE, texts::kPrintedNone},
    {IDM_BORDER_SHADOW_BOX, texts::kShadowBoxBorder},
    {IDM_BORDER_BOX, texts::kBoxBorder},
    {IDM_BORDER_RESIZE, texts::kResizeBorder},
    {IDM_BORDER_UNDERLINE, texts::kUnderlineBorder},
    {IDM_BORDER_LOWERED, texts::kLoweredBorder},
    {IDM_BORDER_RAISED, texts::kRaisedBorder},
};
// As the property view lists them.
#define PZV_BORDERITEMS \
    "NoBorder (0)|ShadowBox (1)|Box (2)|ResizeBorder (3)|Underline (4)|Lowered (5)|Raised (6)"
