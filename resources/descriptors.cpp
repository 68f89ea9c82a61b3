// How the property view shows and edits each property: keys and values, separated by TABs.
#include <algorithm>

#include "resources/tables.h"

namespace {

// Looks up, by number, the text that describes one property of a graph, control, edit style, band
// or whole object. The macros below build these texts from string literals, the preprocessor and
// compiler join the pieces, and a constant table pairs each result with its number. A compile-time
// check holds the table in ascending order, because resourceDescriptor finds an entry by binary
// search. Nothing is built or changed at run time, so a lookup depends only on its argument. A new
// entry therefore needs the right place in the table as well as the right text.
struct Descriptor {
    // Search key of the table. The numbers run in blocks with gaps between them, for instance 4382
    // is followed by 4400, so a number cannot serve as an index into the array.
    unsigned id;
    // View of a string literal, which lives as long as the program, so nobody owns or frees it. A
    // TAB ends one pair and starts the next, so no key or value may contain one. A value may be
    // empty, as in "Divider=" of entry 4304, and the order of the pairs differs between entries:
    // Order comes before Style in 4315 but at the end in 4316.
    std::string_view text;
};

// Yes-or-no property. YES and NO are the texts that stand for the two states, and they differ
// between properties: "yes" and "no" for some, "1" and "0" for others, so check which pair a
// property uses before moving it to another macro. The arguments must be string literals, since
// they are joined to their neighbours simply by standing next to them. LABEL comes last, so
// whatever an entry appends must begin with a TAB or it would become part of the label. Entries
// 4633, 5905 and 5906 are spelled out because they carry neither true= nor false=.
#define SWITCH(GROUP, LABEL, YES, NO) \
    "DataType=boolean\tGroup=" GROUP "\tStyle=Boolean\ttrue=" YES "\tfalse=" NO "\tLabel=" LABEL
// Switch in the Edit group with the values yes and no. EDIT_FLAG("Password") becomes
// "DataType=boolean", "Group=Edit", "Style=Boolean", "true=yes", "false=no" and "Label=Password",
// with TABs between them. The same label may occur under several numbers, as "Required" does for
// different edit styles, so the number tells them apart and the label does not.
#define EDIT_FLAG(LABEL) SWITCH("Edit", LABEL, "yes", "no")
// The group name here must stay the same as the one that the paper and margin entries, such as
// 5955 to 5962, write out themselves, or the print switches would end up in a group of their own.
#define PRINT_FLAG(LABEL) SWITCH("Print Specifications", LABEL, "yes", "no")
// Takes the group as an argument because its entries are spread over "HTML Table" and "HTML
// Generation". It already ends in Expression=true, so an entry that uses it must not append that
// pair again.
#define HTML_FLAG(GROUP, LABEL) SWITCH(GROUP, LABEL, "yes", "no") "\tExpression=true"
// Uses 1 and 0 where the neighbouring switches use yes and no, and brings its Help and Expression
// pairs along. The import switch 8358 is written with SWITCH directly, since it belongs to another
// group, takes yes and no, and has no Expression pair.
#define EXPORT_FLAG(LABEL) SWITCH("Data Export", LABEL, "1", "0") "\tHelp=911\tExpression=true"
// Plain text field. It sets no limit and does not mark the field as read-only, so an entry that
// needs either appends it: 4853 adds ReadOnly=true, 4879 adds Min=0 and Max=255, and 4406 adds
// MultiLine=true.
#define LINE(GROUP, LABEL) "DataType=string\tGroup=" GROUP "\tStyle=EditText\tLabel=" LABEL
// Whole number without a range of its own; entries append Min and Max as they need them. Entry
// 4373 allows -90 to 90, 5901 gives only a lower bound of 0, and 5969 gives none. An entry may
// also add a UI pair, as 4371 does with Slider and 4374 with Spinner. Properties with
// DataType=Decimal, such as 5993, are written out because the type is fixed here.
#define NUMBER(GROUP, LABEL) "DataType=long\tGroup=" GROUP "\tStyle=Number\tLabel=" LABEL
// Position, size or margin. Unlike NUMBER it uses the EditText style and already contains Min=0,
// so an entry must not append a second Min. Some labels exist twice on purpose of their pairs: X
// is 4420 with Expression=true and 4429 without it.
#define MEASURE(GROUP, LABEL) "DataType=Long\tGroup=" GROUP "\tStyle=EditText\tMin=0\tLabel=" LABEL
// Choice from a fixed list. ITEMS holds the texts shown and VALUES the texts that stand for them,
// both separated by "|" and matched by position, so the two lists need the same length and order.
// In 4360 "All|Page" goes with "0|-1", which makes Page -1. The number in brackets after an item
// is only part of its text; the value comes from VALUES. Neither the compiler nor the check below
// the table compares the lists. Values need not be consecutive: 5962 goes from 11 to 14, and 4570
// lists 1, 4, 16, 2, 32, 8.
#define CHOICE(GROUP, LABEL, ITEMS, VALUES) \
    "DataType=string\tGroup=" GROUP "\tStyle=SingleChoice\tLabel=" LABEL "\tItems=" ITEMS "\tValues=" VALUES
// Colour held as a long. Whether transparent is offered is left to the entry, which appends
// ShowTransparent=true: 4441 has it, 4366 to 4368 do not. Colours that belong to the font group,
// such as 4486 and 4487, go through FONT instead.
#define COLOR(GROUP, LABEL) "DataType=long\tGroup=" GROUP "\tStyle=Color\tLabel=" LABEL
// Multi-line text that is marked read-only and has the EditDialog style. ReadOnly=true is fixed,
// which is why the compute expression 4544, with ReadOnly=false, writes out its whole text rather
// than using this macro. The literal is broken between "ReadOnly=" and "true"; the compiler joins
// the halves, so no TAB or space may be put at the break.
#define DIALOG(GROUP, LABEL)                                 \
    "DataType=string\tGroup=" GROUP                          \
    "\tStyle=EditDialog\tMultiLine=true\tLines=4\tReadOnly=" \
    "true\tLabel=" LABEL

// The help here is a sentence, whereas other entries have a number after Help=, so code that reads
// this key has to cope with both. The sentence is split after "over ", and that trailing space
// keeps the words apart once the pieces are joined. Expression=true is left out because entry 5954
// goes without it, while 4404 and 5907 append it.
#define POINTER(GROUP)                                                                 \
    "DataType=string\tGroup=" GROUP                                                    \
    "\tStyle=Picture\tLabel=Pointer\tHelp=Pointer to display when cursor passes over " \
    "object\tUI=C\tVisibleList=true"
// Shared by texts, computed fields and columns (4461, 4540, 4561), so a change here reaches all
// three. The graph text 4340 has its own list, which lacks Justify and ends at 2. Because the
// macro ends with the Images pair, 4561 can append its Help pair directly.
#define ALIGNMENT \
    CHOICE("General", "Alignment", "Left (0)|Right (1)|Center (2)|Justify (3)", "0|1|2|3") "\tImages=106|16"
// Full list of seven borders, numbered 0 to 6 in the order of the items. A group box, entry 4520,
// offers only Box, Lowered and Raised and so keeps a separate list with the values 2, 5 and 6;
// renumbering a border here means changing that entry too. Expression=true is already included,
// and entries add at most a Help pair.
#define BORDER                                                                                         \
    CHOICE("General", "Border",                                                                        \
           "NoBorder (0)|ShadowBox (1)|Box (2)|ResizeBorder (3)|Underline (4)|Lowered (5)|Raised (6)", \
           "0|1|2|3|4|5|6")                                                                            \
    "\tImages=105|16\tExpression=true"
// Used for shapes (4445) and for lines (5927). Its numbers must not be mixed up with those of
// LINES below: both run from 0 to 5, but 0 is Solid here and None there, and 5 is No Visible Line
// here and DashDotDot there. A change to the items has to keep Items, Values and the Images list
// in step.
#define PEN_STYLE                                                                                          \
    CHOICE(                                                                                                \
        "General", "Pen Style",                                                                            \
        "Solid (0)|Dash (1)|Dotted (2)|Dash-dot Pattern (3)|Dash-dot-dot Pattern (4)|No Visible Line (5)", \
        "0|1|2|3|4|5")                                                                                     \
    "\tImages=102|24|0|1|4|2|3|-1\tExpression=true"
// Serves three edit styles (4771, 4790 and 4818). Order=4 is built in, so the entries use it bare;
// appending another Order would put the same key into the text twice.
#define LETTER_CASE CHOICE("Edit", "Case", "Any (0)|Upper (1)|Lower (2)", "0|1|2") "\tOrder=4"
// Two-column grid for the pairs of display value and data value. Styles and Headers hold one part
// per column, separated by "|", so a further column needs a part in both. Settings for a single
// column go through a second key: "0=Max0" names the key Max0 for the first column, and "Max0=255"
// gives its limit. Columns count from 0, as 5953 also shows, where "1=Items1" leads to the choices
// of its second column, Type. The header "Display Value" is split across two literals, and the
// space before the break belongs to it.
#define CODE_TABLE                                                                                         \
    "DataType=string\tGroup=Edit\tStyle=Grid\tStyles=EditText|EditText\tValues=EditMask\tHeaders=Display " \
    "Value|Data Value\tLabel=Code Table\t0=Max0\tMax0=255\t1=Max1\tMax1=255"
// Shared by computed fields (4543) and columns (4571). The graph text has its own version, 4356,
// since that one sits in the Text group, has an Order and carries no Expression pair.
#define FORMAT \
    "DataType=string\tGroup=Format\tStyle=EditMenu\tReplaceSel=false\tLabel=Format\tExpression=true"
// Has the StaticText style and no Expression pair. It names the same group as FORMAT, and the two
// are used side by side, as 4543 with 4545 and 4571 with 4572; renaming the group in one macro
// alone would separate them.
#define SAMPLE "DataType=string\tGroup=Format\tStyle=StaticText\tLabel=Sample"
// Line style for the parts of an axis, where 0 means that there is no line. Only the label varies,
// and each entry that uses it appends its own Order: 4302 becomes a choice labelled Drop Lines
// with Order=18. The group is fixed to Axis, so this macro does not suit a line elsewhere.
#define LINES(LABEL) \
    CHOICE("Axis", LABEL, "None (0)|Solid (1)|Dash (2)|Dot (3)|DashDot (4)|DashDotDot (5)", "0|1|2|3|4|5")
// Counts from 1, so None is 1 here although it is 0 in LINES. A value of 0 matches no item of this
// list. Both the major and the minor marks, 4307 and 4312, take their choices from here.
#define TICS(LABEL) CHOICE("Axis", LABEL, "None (1)|Inside (2)|Outside (3)|Straddle (4)", "1|2|3|4")
// One part of a font, named by PART, such as "weight" or "italic". ORDER is a string literal like
// the other arguments: "4" joins to "Order=4", while a bare 4 between literals would not compile.
// TYPE changes with the part, so the macro cannot add values for true and false; the boolean parts
// 4483 to 4485 append true=1 and false=0 themselves. The same macro also serves single colours
// outside a font group, such as the band colour 5900 with Order=0.
#define FONT(GROUP, ORDER, TYPE, PART, LABEL) \
    "Datatype=" TYPE "\tGroup=" GROUP "\tOrder=" ORDER "\tStyle=Font\tFontProperty=" PART "\tLabel=" LABEL
// Graph switches take 1 and 0, not the yes and no of EDIT_FLAG. With this macro, 4300 becomes
// "Group=Axis", "true=1", "false=0" and "Label=AutoScale", followed by the appended Order=6 and
// Divider=Scale.
#define GRAPH_FLAG(GROUP, LABEL) SWITCH(GROUP, LABEL, "1", "0")
// Ends with its Help pair and is complete as it stands, so 4653 uses it without a suffix. The
// position rule of CHOICE applies: Embedded is 0, Linked is 1 and Any is 2.
#define CONTENTS CHOICE("Options", "Contents", "Embedded (0)|Linked (1)|Any (2)", "0|1|2") "\tHelp=911"
// A choice that can also be typed into, because of Edit=true, and that names no Items, since this
// text has no fixed list to give. The command 8321 belongs to the same group but is written out,
// as its type and style differ; the group name has to match in both places.
#define JAVASCRIPT(LABEL)                                                                       \
    "DataType=String\tGroup=JavaScript Generation\tStyle=SingleChoice\tEdit=true\tLabel=" LABEL \
    "\tHelp=911\tExpression=true"

// In order of their numbers.
constexpr Descriptor descriptors[] = {
    // The axes of a graph
    {4300, GRAPH_FLAG("Axis", "AutoScale") "\tOrder=6\tDivider=Scale"},
    {4301, NUMBER("Axis", "Display Every N Labels") "\tOrder=19\tMin=0\tMax=32767"},
    {4302, LINES("Drop Lines") "\tOrder=18"},
    {4303, LINES("Frame") "\tOrder=28"},
    {4304, LINE("Axis", "Label") "\tOrder=3\tDivider="},
    {4305, NUMBER("Axis", "Major Divisions") "\tOrder=15\tMin=0\tMax=32767\tDivider=Major Divisions"},
    {4306, LINES("Major Grid Line") "\tOrder=17"},
    {4307, TICS("Major Tic") "\tOrder=16"},
    {4308, LINE("Axis", "Maximum Value") "\tOrder=11"},
    {4309, LINE("Axis", "Minimum Value") "\tOrder=10"},
    {4310, NUMBER("Axis", "Minor Divisions") "\tOrder=20\tMin=0\tMax=32767\tDivider=Minor Divisions"},
    {4311, LINES("Minor Grid Line") "\tOrder=22"},
    {4312, TICS("Minor Tic") "\tOrder=21"},
    {4313, LINES("Origin Line") "\tOrder=27"},
    {4314, LINES("Primary Line") "\tOrder=25\tDivider=Line Style"},
    {4315, "DataType=Number\tGroup=Axis\tOrder=8\tStyle=Number\tLabel=Round To"},
    {4316, CHOICE("Axis", "Round To Unit", "Default (0)", "0") "\tOrder=9"},
    {4317,
     CHOICE("Axis", "Scale Type", "Scale_Linear (1)|Scale_Log10 (2)|Scale_Loge (3)", "1|2|3") "\tOrder=12"},
    {4318, CHOICE("Axis", "Scale Value",
                  "Scale_Actual (1)|Scale_Cumulative (2)|Scale_Percentage (3)|Scale_CumPercent (4)",
                  "1|2|3|4") "\tOrder=13"},
    {4319, LINES("Secondary Line") "\tOrder=26"},
    {4320, GRAPH_FLAG("Axis", "Shade Back Edge") "\tOrder=4"},
    {4321, CHOICE("Axis", "Sort", "Unsorted (0)|Ascending (1)|Descending (2)", "0|1|2") "\tOrder=30"},

    // The texts of a graph
    {4340, CHOICE("Text", "Alignment", "Left (0)|Right (1)|Center (2)",
                  "0|1|2") "\tOrder=11\tImages=106\tHelp=911"},
    {4341, GRAPH_FLAG("Text", "Autosize") "\tOrder=6"},
    {4342, COLOR("Text", "Back Color") "\tOrder=13\tShowTransparent=true"},
    {4343, "DataType=string\tGroup=Text\tOrder=2\tStyle=EditDialog\tLabel=Display Expression\tDivider="},
    {4344, CHOICE("Text", "CharSet", "ANSI (0)|Default (1)|Symbol (2)|Shift JIS (128)|OEM (255)",
                  "0|1|2|128|255") "\tOrder=15"},
    {4345, FONT("Text", "10", "integer", "Escapement", "Escapement")},
    {4346, FONT("Text", "4", "string", "FaceName", "FaceName") "\tPrinter=true\tScreen=true\tDivider=Font"},
    {4347, CHOICE("Text", "Family", "AnyFont (0)|Roman (1)|Swiss (2)|Modern (3)|Script (4)|Decorative (5)",
                  "0|1|2|3|4|5") "\tOrder=17"},
    {4348, FONT("Text", "5", "integer", "textsize", "Size")},
    {4349, FONT("Text", "8", "boolean", "italic", "Italic")},
    {4350, LINE("Text", "Orientation") "\tOrder=12\tReadOnly=true"},
    {4351, CHOICE("Text", "Pitch", "Default (0)|Fixed (1)|Variable (2)", "0|1|2") "\tOrder=16"},
    {4352, FONT("Text", "6", "boolean", "strikeout", "Strikeout")},
    {4353, FONT("Text", "9", "boolean", "underline", "Underline")},
    {4354, FONT("Text", "7", "integer", "weight", "Bold")},
    {4355, NUMBER("Text", "Font Width") "\tMin=0"},
    {4356, "DataType=string\tGroup=Text\tOrder=3\tStyle=EditMenu\tReplaceSel=false\tLabel=Format"},
    {4357, COLOR("Text", "Text Color") "\tOrder=12\tShowTransparent=true"},

    // What a graph shows, and how
    {4360, CHOICE("Data", "Rows", "All|Page", "0|-1") "\tOrder=1"},
    {4361, "DataType=string\tGroup=Data\tOrder=2\tStyle=SingleChoice\tEdit=true\tLabel=Category"},
    {4362, "DataType=string\tGroup=Data\tOrder=3\tStyle=SingleChoice\tEdit=true\tLabel=Value"},
    {4363, GRAPH_FLAG("Data", "Series") "\tOrder=4"},
    {4364, "DataType=string\tGroup=Data\tOrder=5\tStyle=SingleChoice\tEdit=true\tLabel=Series"},
    {4365, BORDER "\tHelp=911"},
    {4366, COLOR("General", "Text Color")},
    {4367, COLOR("General", "BackColor")},
    {4368, COLOR("General", "ShadeColor")},
    {4369, CHOICE("General", "Graph Type",
                  "Area (1)|Bar (2)|Bar3D (3)|Bar3DObj (4)|BarStacked (5)|BarStacked3DObj (6)|Col (7)|Col3D "
                  "(8)|Col3DObj (9)|ColStacked (10)|ColStacked3DObj (11)|Line (12)|Pie (13)|Scatter "
                  "(14)|Area3D (15)|Line3D (16)|Pie3D (17)",
                  "1|2|3|4|5|6|7|8|9|10|11|12|13|14|15|16|17") "\tImages=104\tHelp=911"},
    {4370, CHOICE("General", "Legend", "None (0)|Left (1)|Right (2)|Top (3)|Bottom (4)", "0|1|2|3|4")},
    {4371, NUMBER("General", "Perspective") "\tUI=Slider\tMin=1\tMax=100"},
    {4372, NUMBER("General", "Elevation") "\tUI=Slider\tMin=1\tMax=100"},
    {4373, NUMBER("General", "Rotation") "\tUI=Slider\tMin=-90\tMax=90"},
    {4374, NUMBER("General", "Overlap Percent") "\tUI=Spinner\tMin=0\tMax=100"},
    {4375, NUMBER("General", "Spacing") "\tUI=Spinner\tMin=1\tMax=999\tIncrement=1"},
    {4376, NUMBER("General", "Depth") "\tUI=Spinner\tMin=0\tMax=100"},
    {4377, GRAPH_FLAG("General", "Size To Display")},
    {4378, CHOICE("Axis", "Axis", "Category|Value", "Category|Values") "\tOrder=1"},
    {4380, CHOICE("Text", "Text Object", "Title", "1") "\tOrder=1"},
    {4381, LINE("General", "Title") "\tOrder=1"},
    {4382, LINE("Axis", "DataType") "\tOrder=5\tReadOnly=true"},

    // Every control
    {4400, LINE("General", "Name")},
    {4401, LINE("General", "Tag")},
    {4402, SWITCH("General", "HideSnaked", "yes", "no")},
    {4403, SWITCH("General", "Visible", "1", "0") "\tExpression=true"},
    {4404, POINTER("Pointer") "\tExpression=true"},
    {4405, LINE("HTML", "Link") "\tExpression=true"},
    {4406, LINE("HTML", "Link Arguments") "\tMultiLine=true"},
    {4407, LINE("HTML", "Link Target") "\tExpression=true"},
    {4411, SWITCH("HTML", "Value Is HTML", "yes", "no") "\tExpression=true"},
    {4420, MEASURE("Position", "X") "\tExpression=true"},
    {4421, MEASURE("Position", "Y") "\tExpression=true"},
    {4422, MEASURE("Position", "Width") "\tExpression=true"},
    {4423, MEASURE("Position", "Height") "\tExpression=true"},
    {4424, CHOICE("Position", "Layer", "Band|Background|Foreground", "0|1|2")},
    {4425, CHOICE("Position", "Slide Up", "None|All Above|Directly Above", "No|AllAbove|DirectlyAbove")},
    {4426, SWITCH("Position", "Slide Left", "yes", "no")},
    {4427, SWITCH("Position", "Moveable", "1", "0")},
    {4428, SWITCH("Position", "Resizable", "1", "0")},
    {4429, MEASURE("Position", "X")},
    {4430, MEASURE("Position", "Y")},
    {4431, MEASURE("Position", "Width") "\tReadOnly=true"},

    // Shapes
    {4441, COLOR("General", "Background Color") "\tShowTransparent=true\tExpression=true"},
    {4442, COLOR("General", "Brush Color") "\tShowTransparent=true\tExpression=true"},
    {4443, CHOICE("General", "Brush Hatch",
                  "Horizontal (0)|Bdiagonal (1)|Vertical (2)|Cross (3)|Fdiagonal (4)|DiagCross (5)|Solid "
                  "(6)|Transparent (7)",
                  "0|1|2|3|4|5|6|7") "\tImages=103|24|3|0|6|5|2|1|4|-1\tExpression=true"},
    {4444, COLOR("General", "Pen Color") "\tShowTransparent=true\tExpression=true"},
    {4445, PEN_STYLE},
    {4446, NUMBER("General", "Pen Width") "\tMin=1\tExpression=true"},

    // Texts and the font that all controls with a text have
    {4460, BORDER},
    {4461, ALIGNMENT},
    {4462, LINE("General", "Text") "\tMultiLine=true\tExpression=true"},
    {4463, SWITCH("Position", "Autosize Height", "yes", "no")},
    {4480, FONT("Font", "1", "string", "facename", "FaceName")},
    {4481, FONT("Font", "2", "integer", "textsize", "Size") "\tExpression=true"},
    {4482, FONT("Font", "3", "integer", "weight", "Bold") "\tExpression=true"},
    {4483, FONT("Font", "4", "boolean", "italic", "Italic") "\ttrue=1\tfalse=0\tExpression=true"},
    {4484, FONT("Font", "5", "boolean", "underline", "Underline") "\ttrue=1\tfalse=0\tExpression=true"},
    {4485, FONT("Font", "6", "boolean", "strikeout", "Strikeout") "\ttrue=1\tfalse=0\tExpression=true"},
    {4486, FONT("Font", "7", "long", "textcolor", "Text Color") "\tExpression=true"},
    {4487,
     FONT("Font", "8", "long", "backcolor", "Background Color") "\tShowTransparent=true\tExpression=true"},
    {4488, FONT("Font", "9", "FontCharSet", "fontcharset", "CharSet")},
    {4489, FONT("Font", "10", "FontPitch", "fontpitch", "Pitch")},
    {4490, FONT("Font", "11", "FontFamily", "fontfamily", "Family")},
    {4491, LINE("Font", "Escapement") "\tOrder=12\tReadOnly=true\tExpression=true"},

    // Group boxes and computed fields
    {4520, CHOICE("General", "Border", "Box (2)|Lowered (5)|Raised (6)",
                  "2|5|6") "\tImages=105|16|2|5|6\tExpression=true"},
    {4521, LINE("General", "Text")},
    {4525, SWITCH("General", "Right to Left", "1", "0")},
    {4540, ALIGNMENT},
    {4541, SWITCH("Position", "Autosize Height", "yes", "no")},
    {4542, BORDER},
    {4543, FORMAT},
    {4544,
     "DataType=string\tGroup=General\tStyle=EditDialog\tLabel=Compute "
     "Expression\tReadOnly=false\tMultiLine=true\tLines=4"},
    {4545, SAMPLE},

    // Columns
    {4560, "DataType=character\tMax=1\tGroup=Edit\tStyle=\tLabel=Accelerator"},
    {4561, ALIGNMENT "\tHelp=911"},
    {4562, SWITCH("Position", "Autosize Height", "yes", "no")},
    {4563, BORDER "\tHelp=911"},
    {4564, SWITCH("General", "Display As Picture", "yes", "no")},
    {4565, LINE("General", "Protect") "\tReadOnly=true\tExpression=true"},
    {4566, SWITCH("General", "Override Edit", "yes", "no")},
    {4567, SWITCH("General", "Equality Required", "yes", "no")},
    {4568, SWITCH("General", "RightToLeft", "1", "0")},
    {4569, "DataType=string\tGroup=Edit\tOrder=1\tSort=true\tStyle=SingleChoice\tLabel=Style Name"},
    {4570, CHOICE("Edit", "Style Type", "Edit|CheckBox|DropDownZV|DropDownListBox|EditMask|RadioButtons",
                  "1|4|16|2|32|8") "\tOrder=2\tHelp=911"},
    {4571, FORMAT},
    {4572, SAMPLE},
    {4573, SWITCH("Format", "Use Format", "yes", "no") "\tHelp=911"},

    // Buttons
    {4590, SWITCH("General", "Suppress Event", "yes", "no")},
    {4591, LINE("General", "Text")},
    {4592,
     CHOICE("General", "Horizontal Alignment", "Center (0)|Left (1)|Right (2)", "0|1|2") "\tExpression=true"},
    {4593, CHOICE("General", "Vertical Alignment", "Center (0)|Top (1)|Bottom (2)|MultiLine (3)",
                  "0|1|2|3") "\tExpression=true"},
    {4594, CHOICE("General", "Action",
                  "User Defined (0)|Retrieve (Yield) (1)|Retrieve (2)|Cancel (3)|PageNext (4)|PagePrior "
                  "(5)|PageFirst (6)|PageLast (7)|Sort (8)|Filter (9)|DeleteRow (10)|AppendRow "
                  "(11)|InsertRow (12)|Update (13)|SaveRowsAs (14)|Print (15)|Preview (16)|PreviewWithRulers "
                  "(17)|QueryMode (18)|QuerySort (19)|QueryClear (20)",
                  "0|1|2|3|4|5|6|7|8|9|10|11|12|13|14|15|16|17|18|19|20") "\tExpression=true"},
    {4595, SWITCH("General", "Action Default Picture", "yes", "no")},
    {4596, "DataType=string\tGroup=General\tStyle=File\tUI=Bitmap\tLabel=&Picture File\tExpression=true"},

    // Large objects of the database
    {4610, BORDER "\tHelp=911"},
    {4611, LINE("Definition", "Client Class") "\tHelp=911"},
    {4612, LINE("Definition", "Client Name") "\tHelp=911"},
    {4613, LINE("Definition", "Key Clause") "\tHelp=911"},
    {4614, "DataType=String\tGroup=Definition\tStyle=File\tLabel=File Template\tHelp=911"},
    {4615, LINE("Definition", "Client Name Expression")},
    {4616, "DataType=string\tGroup=Definition\tStyle=SingleChoice\tLabel=Table"},
    {4617, "DataType=string\tGroup=Definition\tStyle=SingleChoice\tLabel=Large Binary/Text Col"},
    {4618, "DataType=String\tGroup=Definition\tStyle=SingleChoice\tEdit=true\tLabel=OLE Class Desc"},
    {4625, NUMBER("General", "Ellipse Height") "\tMin=-2147483648\tMax=2147483647"},
    {4626, NUMBER("General", "Ellipse Width") "\tMin=-2147483648\tMax=2147483647"},

    // Nested reports
    {4630, BORDER "\tHelp=911"},
    {4631, DIALOG("Criteria", "Criteria") "\tHelp=911"},
    {4632, "DataType=String\tGroup=General\tStyle=KXObject\tSystemType=zevoform\tLabel=Report\tHelp=911"},
    {4633, "DataType=boolean\tGroup=Position\tStyle=Boolean\tLabel=Autosize Height"},
    {4634, SWITCH("General", "New Page", "yes", "no")},
    {4635, SWITCH("General", "Trail Footer", "yes", "no") "\tHelp=911"},
    {4636,
     "DataType=String\tGroup=General\tStyle=Grid\tUI=NoSelectRow\tStyles=StaticText|StaticText|"
     "EditDialog\tHeaders=Name|Type|Expression - Click Button For "
     "Dialog\tValues=pipe\tLabel=Arguments\tHelp=911"},
    {4637, "DataType=Boolean\tGroup=General\tStyle=Command\tLabel=Clear Arguments"},

    // OLE objects
    {4650, BORDER "\tHelp=911"},
    {4651, LINE("Options", "Client Name") "\tHelp=911"},
    {4652, CHOICE("Options", "Activation", "Manual (0)|Double Click (1)", "0|1") "\tHelp=911"},
    {4653, CONTENTS},
    {4654, CHOICE("Options", "Display Type", "Icon (0)|Content (1)", "0|1") "\tHelp=911"},
    {4655, CHOICE("Options", "Link Update", "Automatic (0)|Manual (1)", "0|1") "\tHelp=911"},
    {4656, SWITCH("General", "Size to Display", "1", "0")},
    {4657, DIALOG("Data", "Group By")},
    {4658, DIALOG("Data", "Target Data")},
    {4659, CHOICE("Data", "Rows", "Current Row (-2)|Page (-1)|All (0)", "-2|-1|0") "\tHelp=911"},

    // Edit styles: edit
    {4770, EDIT_FLAG("Auto Selection")},
    {4771, LETTER_CASE},
    {4772, EDIT_FLAG("Display Only")},
    {4773, EDIT_FLAG("Show Focus Rectangle")},
    {4774, LINE("Edit", "Format") "\tOrder=3"},
    {4775, NUMBER("Edit", "Limit") "\tOrder=5\tMin=0\tMax=32767"},
    {4776, EDIT_FLAG("Empty String is NULL")},
    {4777, EDIT_FLAG("Password")},
    {4778, EDIT_FLAG("Required")},
    {4779, EDIT_FLAG("Auto Horz Scroll")},
    {4780, EDIT_FLAG("Auto Vert Scroll")},
    {4781, EDIT_FLAG("Horz Scroll Bar")},
    {4782, EDIT_FLAG("Vert Scroll Bar")},
    {4783, EDIT_FLAG("Use Code Table")},
    {4784, EDIT_FLAG("Validate")},
    {4785, CODE_TABLE},

    // A drop-down list with the rows of another object
    {4790, LETTER_CASE},
    {4791, EDIT_FLAG("Allow Editing")},
    {4793, EDIT_FLAG("Empty String is NULL")},
    {4794, EDIT_FLAG("Required")},
    {4795, EDIT_FLAG("Always Show List")},
    {4796, EDIT_FLAG("Always Show Arrow")},
    {4797, EDIT_FLAG("H ScrollBar")},
    {4798, EDIT_FLAG("V ScrollBar")},
    {4799, EDIT_FLAG("Split Horz Scroll Bar")},
    {4800, EDIT_FLAG("Auto Horz Scroll")},
    {4801, NUMBER("Edit", "Limit") "\tMin=0\tMax=32767"},
    {4802, NUMBER("Edit", "Lines In DropDown") "\tMin=0\tMax=32767"},
    {4803, NUMBER("Edit", "Width of DropDown(%)") "\tMin=0\tMax=999999"},
    {4804, "DataType=String\tGroup=Edit\tStyle=KXObject\tSystemType=zevoform\tLabel=Zevoform\tHelp=911"},
    {4805, "DataType=string\tGroup=Edit\tStyle=SingleChoice\tLabel=Display Column"},
    {4806, "DataType=string\tGroup=Edit\tStyle=SingleChoice\tLabel=Data Column"},

    // Drop-down list
    {4815, EDIT_FLAG("Allow Editing")},
    {4816, EDIT_FLAG("Auto Horz Scroll")},
    {4817, EDIT_FLAG("Sorted")},
    {4818, LETTER_CASE},
    {4819, EDIT_FLAG("Empty String is NULL")},
    {4820, EDIT_FLAG("Required")},
    {4821, EDIT_FLAG("Always Show List")},
    {4822, EDIT_FLAG("Always Show Arrow")},
    {4823, EDIT_FLAG("V ScrollBar")},
    {4824, NUMBER("Edit", "Limit") "\tMin=0\tMax=32767"},
    {4825, CODE_TABLE},

    // Edit mask
    {4850, EDIT_FLAG("AutoSkip")},
    {4851, EDIT_FLAG("Show Focus Rectangle")},
    {4852, "DataType=string\tGroup=Edit\tOrder=2\tStyle=EditMenu\tLabel=Mask\tHelp=911"},
    {4853, LINE("Edit", "Type") "\tReadOnly=true"},
    {4854, EDIT_FLAG("Read Only")},
    {4855, EDIT_FLAG("Required")},
    {4856, EDIT_FLAG("Use Format") "\tHelp=911"},
    {4857, EDIT_FLAG("Code Table")},
    {4858, CODE_TABLE},
    {4859, EDIT_FLAG("Spin Control")},
    {4860, NUMBER("Edit", "Spin Increment") "\tHelp=911\tMin=0\tMax=2147483647"},
    {4862, LINE("Edit", "Spin Min") "\tHelp=911"},
    {4863, LINE("Edit", "Spin Max") "\tHelp=911"},

    // Check box and radio buttons
    {4875, EDIT_FLAG("3D Look")},
    {4876, EDIT_FLAG("3 States")},
    {4877, EDIT_FLAG("Left Text")},
    {4878, EDIT_FLAG("Scale")},
    {4879, LINE("Edit", "Text") "\tMin=0\tMax=255"},
    {4880, LINE("Edit", "Data Value for On") "\tMin=0\tMax=255"},
    {4881, LINE("Edit", "Data Value for Off") "\tMin=0\tMax=255"},
    {4882, LINE("Edit", "Other State") "\tMin=0\tMax=255"},
    {4890, EDIT_FLAG("3D Look")},
    {4891, EDIT_FLAG("Left Text")},
    {4892, EDIT_FLAG("Scale Circles")},
    {4893, NUMBER("Edit", "Columns Across") "\tHelp=911\tMin=1\tMax=99"},
    {4894, CODE_TABLE},

    // Bands
    {5900, FONT("General", "0", "long", "backcolor", "Color") "\tShowTransparent=true\tExpression=true"},
    {5901, NUMBER("General", "Height") "\tMin=0"},
    {5902, SWITCH("General", "Autosize Height", "yes", "no")},
    {5903, DIALOG("General", "Group Definition")},
    {5904, DIALOG("General", "Group Sort")},
    {5905, "DataType=boolean\tGroup=General\tStyle=Boolean\tLabel=Reset Page Count"},
    {5906, "DataType=boolean\tGroup=General\tStyle=Boolean\tLabel=New Page on Group Break"},
    {5907, POINTER("Pointer") "\tExpression=true"},

    // Lines and pictures
    {5920, MEASURE("Position", "X1") "\tHelp=911\tExpression=true"},
    {5921, MEASURE("Position", "Y1") "\tHelp=911\tExpression=true"},
    {5922, MEASURE("Position", "X2") "\tHelp=911\tExpression=true"},
    {5923, MEASURE("Position", "Y2") "\tHelp=911\tExpression=true"},
    {5925, COLOR("General", "Background Color") "\tShowTransparent=true\tHelp=911"},
    {5926, COLOR("General", "Pen Color") "\tShowTransparent=true\tExpression=true"},
    {5927, PEN_STYLE "\tHelp=911"},
    {5928, NUMBER("General", "Pen Width") "\tMin=1\tExpression=true"},
    {5935, SWITCH("General", "Invert Image", "1", "0")},
    {5936, BORDER},
    {5937,
     "DataType=string\tGroup=General\tStyle=File\tUI=Picture\tLabel=File "
     "Name\tItems=Bitmap|GIF|JPG|RunLengthEncode|Windows "
     "Metafile\tValues=*.bmp|*.gif|*.jpg;*.jpeg|*.rle|*.wmf"},

    // The object
    {5950, CHOICE("General", "Units", "Korvex (0)|Pixels (1)|1/1000 Inch (2)|1/1000 Centimeter (3)",
                  "0|1|2|3") "\tOrder=1"},
    {5951, NUMBER("General", "Timer Interval") "\tOrder=2\tMin=0"},
    {5952, FONT("General", "3", "long", "backcolor", "Color")},
    {5953,
     "DataType=string\tDivider=Composite\tGroup=General\tOrder=4\tStyle=Grid\tStyles=EditText|"
     "SingleChoice\tLabel=Retrieval "
     "Arguments\tvalues=pipe\tHeaders=Name|Type\t1=Items1\tItems1=string|number|date|time|datetime"},
    {5954, POINTER("Pointer")},
    {5955, LINE("Print Specifications", "Document Name")},
    {5956, MEASURE("Print Specifications", "Left Margin")},
    {5957, MEASURE("Print Specifications", "Right Margin")},
    {5958, MEASURE("Print Specifications", "Top Margin")},
    {5959, MEASURE("Print Specifications", "Bottom Margin")},
    {5960,
     CHOICE("Print Specifications", "Paper Orientation", "Default (0)|Landscape (1)|Portrait (2)", "0|1|2")},
    {5961, "DataType=string\tGroup=Print Specifications\tStyle=SingleChoice\tLabel=Paper Size"},
    {5962, CHOICE("Print Specifications", "Paper Source",
                  "Default (0)|Upper (1)|Lower (2)|Middle (3)|Manual (4)|Envelope (5)|Envelope manual "
                  "(6)|Auto (7)|Tractor (8)|Smallfmt (9)|Largefmt (10)|Large Capacity (11)|Cassette (14)",
                  "0|1|2|3|4|5|6|7|8|9|10|11|14")},
    {5963, PRINT_FLAG("Prompt Before Printing")},
    {5964, PRINT_FLAG("Display Buttons - Print Preview")},
    {5965, PRINT_FLAG("Display Buttons - Print")},
    {5966, NUMBER("Print Specifications", "Newspaper Columns Across") "\tMin=1"},
    {5967, MEASURE("Print Specifications", "Newspaper Columns Width")},
    {5968, SWITCH("General", "HTML Zevoform", "yes", "no")},
    {5969, NUMBER("HTML Table", "Border") "\tExpression=true"},
    {5970, NUMBER("HTML Table", "Cell Spacing") "\tExpression=true"},
    {5971, NUMBER("HTML Table", "Cell Padding") "\tExpression=true"},
    {5972, NUMBER("HTML Table", "Width") "\tExpression=true"},
    {5973, HTML_FLAG("HTML Table", "No Wrap")},
    {5974, HTML_FLAG("HTML Table", "Generate CSS")},
    {5976, NUMBER("HTML Generation", "Rows Per Page") "\tExpression=true"},
    {5977, HTML_FLAG("HTML Generation", "Generate JavaScript")},
    {5978, HTML_FLAG("HTML Generation", "Client Events")},
    {5979, HTML_FLAG("HTML Generation", "Client Validation")},
    {5980, HTML_FLAG("HTML Generation", "Client Computed Fields")},
    {5981, HTML_FLAG("HTML Generation", "Client Formatting")},
    {5982, HTML_FLAG("HTML Generation", "Client Scriptable")},
    {5983,
     "DataType=String\tGroup=HTML Generation\tStyle=SingleChoice\tLabel=Browser\tItems=Mozilla/3.x () : "
     "Netscape 3.x|Mozilla/4.x (): Netscape 4.x|Mozilla/2.0 (compatible; MSIE 3.x;) : Microsoft Internet "
     "Explorer 3.0|Mozilla/4.0 (compatible; MSIE 4.x;) : Microsoft Internet Explorer 4.0|Mozilla/4.0 "
     "(compatible; MSIE 5.x;) : Microsoft Internet Explorer 5.0\tedit=true\tHelp=911\tExpression=true"},
    {5984, LINE("HTML Generation", "HTML Version") "\tHelp=911\tExpression=true"},
    {5985, LINE("HTML Generation", "Object Name") "\tHelp=911\tExpression=true"},
    {5986, LINE("HTML Generation", "Self Link") "\tHelp=911\tExpression=true"},
    {5987, LINE("HTML Generation", "Self Link Arguments") "\tMultiLine=true\tHelp=911"},
    {5988, CHOICE("General", "Display", "On (0)|Off (1)|Display Only (2)|Print Only (3)",
                  "0|1|2|3") "\tDivider=Crosstab"},
    {5989, CHOICE("General", "Display", "On (0)|Off (1)|Display Only (2)|Print Only (3)",
                  "0|1|2|3") "\tDivider=Grid"},
    {5990, SWITCH("General", "Column Moving", "yes", "no")},
    {5991, SWITCH("General", "Mouse Selection", "yes", "no")},
    {5992, SWITCH("General", "Row Resize", "1", "0")},
    {5993,
     "DataType=Decimal\tDivider= "
     "Label\tGroup=General\tOrder=6\tStyle=EditText\tLabel=Height\tMin=0\tMax=32767"},
    {5994, "DataType=Decimal\tGroup=General\tOrder=7\tStyle=EditText\tLabel=Width\tMin=0\tMax=32767"},
    {5995, NUMBER("General", "Labels Across") "\tOrder=8\tMin=1\tMax=32767"},
    {5996, NUMBER("General", "Labels Down") "\tOrder=9\tMin=1\tMax=32767"},
    {5997, CHOICE("General", "Paper", "Sheet fed (yes)|Continuous (no)",
                  "yes|no") "\tDivider=Arrangement\tOrder=10"},
    {5998, CHOICE("General", "Arrange", "Top To Bottom (yes)|Left To Right (no)", "yes|no") "\tOrder=11"},
    {5999,
     "DataType=Decimal\tGroup=General\tOrder=16\tStyle=EditText\tLabel=Between Columns\tMin=0\tMax=32767"},
    {6000, "DataType=Decimal\tGroup=General\tOrder=17\tStyle=EditText\tLabel=Between Rows\tMin=0\tMax=32767"},
    {6008,
     "DataType=String\tDivider=Label ZV\tGroup=General\tOrder=5\tStyle=SingleChoice\tLabel=Predefined Label"},
    {6010, HTML_FLAG("HTML Generation", "Use Layers for Netscape")},
    {6011, NUMBER("HTML Generation", "TabIndex Base") "\tExpression=true"},
    {6012, HTML_FLAG("HTML Generation", "Encode Self Link Arguments")},
    {8316, JAVASCRIPT("Resource Base")},
    {8317, JAVASCRIPT("Common Class Filename")},
    {8318, JAVASCRIPT("DateTime Management Filename")},
    {8319, JAVASCRIPT("Number Format Filename")},
    {8320, JAVASCRIPT("String Format Filename")},
    {8321, "DataType=Boolean\tGroup=JavaScript Generation\tStyle=Command\tLabel=Generate File"},
    {8322, LINE("HTML", "Append HTML Syntax") "\tMultiLine=true"},
    {8323, EDIT_FLAG("AutoRetrieve")},
    {8328, JAVASCRIPT("User Class Filename")},
    {8331, SWITCH("General", "Hide Gray Line on page break", "yes", "no")},
    {8332, CHOICE("Data Export", "Format to configure", "XML|PDF", "0|1") "\tHelp=911"},
    {8333,
     "DataType=String\tGroup=Data Export\tStyle=SingleChoice\tLabel=Use Template\tHelp=911\tExpression=true"},
    {8334, CHOICE("Data Export", "Meta Data Type", "XMLNone!|XMLSchema!|XMLDTD!", "0|1|2") "\tHelp=911"},
    {8335,
     CHOICE("Data Export", "Save Meta Data", "MetaDataInternal!|MetaDataExternal!", "0|1") "\tHelp=911"},
    {8336, CHOICE("Data Import", "Format to configure", "XML", "0") "\tHelp=911"},
    {8337,
     "DataType=String\tGroup=Data Import\tStyle=SingleChoice\tLabel=Use Template\tHelp=911\tExpression=true"},
    {8353, LINE("Print Specifications", "Printer Name")},
    {8354, PRINT_FLAG("Clip Text")},
    {8355, PRINT_FLAG("Override Print Job")},
    {8356, PRINT_FLAG("Collate Copies")},
    {8357, EXPORT_FLAG("Iterate Header for Groups")},
    {8358, SWITCH("Data Import", "Trace XML Import", "yes", "no") "\tHelp=911"},
    {8359, LINE("Data Import", "Trace File Name") "\tHelp=911"},
    {8360, SWITCH("General", "Enabled", "yes", "no")},
    {8361, EXPORT_FLAG("Include Whitespace")},
    {8362, PRINT_FLAG("Can Use Default Printer")},
    {8363, CHOICE("Data Export", "Method", "Distill!|XSLFOP!", "0|1") "\tHelp=911"},
    {8364, EXPORT_FLAG("Distill Custom PostScript")},
    {8365, EXPORT_FLAG("Print Using XSLFOP")},
};
// Stops the build when an entry is out of place, for instance if 4301 stood before 4300; without
// it the binary search could miss entries that are present. It compares only the numbers, through
// the projection to id. Equal neighbours still count as sorted, so a number used twice would
// compile, and the lookup would then return the first of the two. Check that a new number is free
// before adding it.
static_assert(std::ranges::is_sorted(descriptors, {}, &Descriptor::id));

}  // namespace

// Returns the text for a number, or an empty view if the table has no such number. No entry has an
// empty text, so an empty result means that the number is unknown. The view points into constant
// data and stays valid until the program ends; a caller may keep it without copying. The search
// halves the range at each step, so a few hundred entries take about nine comparisons.
std::string_view resourceDescriptor(unsigned id) {
    // Gives the first entry whose number is not below id, which need not be id itself. The
    // projection lets a plain number be compared with the entries, so no Descriptor has to be made
    // for the search.
    const auto found = std::ranges::lower_bound(descriptors, id, {}, &Descriptor::id);
    // Both tests are needed, and in this order. For 8366, above the last number, the search yields
    // the end, which must not be read, and && skips the second test. For 4792, which falls in a
    // gap, it yields 4793; the numbers differ, so the result is empty and not the text of a
    // neighbour. For 4793 both tests hold and its text is returned.
    return found != std::end(descriptors) && found->id == id ? found->text : std::string_view();
}
