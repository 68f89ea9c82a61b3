// How the property view shows and edits a property, as its row says it: keys and values, separated by TABs.
// What several rows say alike has a name here.
#pragma once

#include "painter/object/borders.h"

#define SWITCH(GROUP, LABEL, YES, NO) \
    "DataType=boolean\tGroup=" GROUP "\tStyle=Boolean\ttrue=" YES "\tfalse=" NO "\tLabel=" LABEL
#define EDIT_FLAG(LABEL) SWITCH("Edit", LABEL, "yes", "no")
#define PRINT_FLAG(LABEL) SWITCH("Print Specifications", LABEL, "yes", "no")
#define HTML_FLAG(GROUP, LABEL) SWITCH(GROUP, LABEL, "yes", "no") "\tExpression=true"
#define EXPORT_FLAG(LABEL) SWITCH("Data Export", LABEL, "1", "0") "\tHelp=911\tExpression=true"
#define LINE(GROUP, LABEL) "DataType=string\tGroup=" GROUP "\tStyle=EditText\tLabel=" LABEL
#define NUMBER(GROUP, LABEL) "DataType=long\tGroup=" GROUP "\tStyle=Number\tLabel=" LABEL
#define MEASURE(GROUP, LABEL) "DataType=Long\tGroup=" GROUP "\tStyle=EditText\tMin=0\tLabel=" LABEL
#define CHOICE(GROUP, LABEL, ITEMS, VALUES) \
    "DataType=string\tGroup=" GROUP "\tStyle=SingleChoice\tLabel=" LABEL "\tItems=" ITEMS "\tValues=" VALUES
#define COLOR(GROUP, LABEL) "DataType=long\tGroup=" GROUP "\tStyle=Color\tLabel=" LABEL
#define DIALOG(GROUP, LABEL)                                 \
    "DataType=string\tGroup=" GROUP                          \
    "\tStyle=EditDialog\tMultiLine=true\tLines=4\tReadOnly=" \
    "true\tLabel=" LABEL

#define POINTER(GROUP)                                                                 \
    "DataType=string\tGroup=" GROUP                                                    \
    "\tStyle=Picture\tLabel=Pointer\tHelp=Pointer to display when cursor passes over " \
    "object\tUI=C\tVisibleList=true"
#define ALIGNMENT \
    CHOICE("General", "Alignment", "Left (0)|Right (1)|Center (2)|Justify (3)", "0|1|2|3") "\tImages=106|16"
#define BORDER                                                     \
    CHOICE("General", "Border", PZV_BORDERITEMS, PZV_BORDERVALUES) \
    "\tImages=105|16\tExpression=true"
#define PEN_STYLE                                                                                          \
    CHOICE(                                                                                                \
        "General", "Pen Style",                                                                            \
        "Solid (0)|Dash (1)|Dotted (2)|Dash-dot Pattern (3)|Dash-dot-dot Pattern (4)|No Visible Line (5)", \
        "0|1|2|3|4|5")                                                                                     \
    "\tImages=102|24|0|1|4|2|3|-1\tExpression=true"
#define LETTER_CASE CHOICE("Edit", "Case", "Any (0)|Upper (1)|Lower (2)", "0|1|2") "\tOrder=4"
#define CODE_TABLE                                                                                         \
    "DataType=string\tGroup=Edit\tStyle=Grid\tStyles=EditText|EditText\tValues=EditMask\tHeaders=Display " \
    "Value|Data Value\tLabel=Code Table\t0=Max0\tMax0=255\t1=Max1\tMax1=255"
#define DISPLAY_FORMAT \
    "DataType=string\tGroup=Format\tStyle=EditMenu\tReplaceSel=false\tLabel=Format\tExpression=true"
#define SAMPLE "DataType=string\tGroup=Format\tStyle=StaticText\tLabel=Sample"
#define LINES(LABEL) \
    CHOICE("Axis", LABEL, "None (0)|Solid (1)|Dash (2)|Dot (3)|DashDot (4)|DashDotDot (5)", "0|1|2|3|4|5")
#define TICS(LABEL) CHOICE("Axis", LABEL, "None (1)|Inside (2)|Outside (3)|Straddle (4)", "1|2|3|4")
#define FONT(GROUP, ORDER, TYPE, PART, LABEL) \
    "Datatype=" TYPE "\tGroup=" GROUP "\tOrder=" ORDER "\tStyle=Font\tFontProperty=" PART "\tLabel=" LABEL
#define GRAPH_FLAG(GROUP, LABEL) SWITCH(GROUP, LABEL, "1", "0")
#define CONTENTS CHOICE("Options", "Contents", "Embedded (0)|Linked (1)|Any (2)", "0|1|2") "\tHelp=911"
#define JAVASCRIPT(LABEL)                                                                       \
    "DataType=String\tGroup=JavaScript Generation\tStyle=SingleChoice\tEdit=true\tLabel=" LABEL \
    "\tHelp=911\tExpression=true"
