// Texts and group boxes.
#include "propmodel/rows/descriptors.h"
#include "propmodel/rows/rows.h"

namespace {

const PZV_PROPERTY kText[] = {
    {"border", BORDER},
    {"Alignment", ALIGNMENT},
    {"Text", LINE("General", "Text") "\tMultiLine=true\tExpression=true", {.set = pzvSetText}},
    {"Height.AutoSize", SWITCH("Position", "Autosize Height", "yes", "no")},
};

const PZV_PROPERTY kGroupBox[] = {
    {"border",
     CHOICE("General", "Border", "Box (2)|Lowered (5)|Raised (6)",
            "2|5|6") "\tImages=105|16|2|5|6\tExpression=true",
     {.takes = BORDER}},
    {"Text", LINE("General", "Text"), {.set = pzvSetText}},
    {"RightToLeft", SWITCH("General", "Right to Left", "1", "0")},
};

}  // namespace

PZV_PROPERTIES pzvTextProperties() {
    return kText;
}
PZV_PROPERTIES pzvGroupBoxProperties() {
    return kGroupBox;
}
