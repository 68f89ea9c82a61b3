// The fonts and colours of what shows a text.
#include "painter/parts/design.h"
#include "propmodel/rows/descriptors.h"
#include "propmodel/rows/rows.h"
#include "runtime/runtime.h"

namespace {

const PZV_PROPERTY kFont[] = {
    {"Font.Face", FONT("Font", "1", "string", "facename", "FaceName")},
    {"Font.Height", FONT("Font", "2", "integer", "textsize", "Size") "\tExpression=true"},
    {"Font.Weight", FONT("Font", "3", "integer", "weight", "Bold") "\tExpression=true"},
    {"Font.Italic", FONT("Font", "4", "boolean", "italic", "Italic") "\ttrue=1\tfalse=0\tExpression=true"},
    {"Font.Underline",
     FONT("Font", "5", "boolean", "underline", "Underline") "\ttrue=1\tfalse=0\tExpression=true"},
    {"Font.Strikethrough",
     FONT("Font", "6", "boolean", "strikeout", "Strikeout") "\ttrue=1\tfalse=0\tExpression=true"},
    {"Color", FONT("Font", "7", "long", "textcolor", "Text Color") "\tExpression=true"},
    {"background.color",
     FONT("Font", "8", "long", "backcolor", "Background Color") "\tShowTransparent=true\tExpression=true",
     {.tell = pzvTellBackground, .follow = pzvFollowBackground}},
    {"Font.CharSet", FONT("Font", "9", "FontCharSet", "fontcharset", "CharSet")},
    {"Font.Pitch", FONT("Font", "10", "FontPitch", "fontpitch", "Pitch")},
    {"Font.Family", FONT("Font", "11", "FontFamily", "fontfamily", "Family")},
};

std::string TellToUseButton(const PZV_ITEM&, const PZV_PROPERTY&) {
    return "Use Expression Button";
}
bool SetNothing(const PZV_ITEM&, const PZV_PROPERTY&, const std::string&) {
    return false;
}
const PZV_PROPERTY kEscapement[] = {{"Font.Escapement",
                                     LINE("Font", "Escapement") "\tOrder=12\tReadOnly=true\tExpression=true",
                                     {.tell = TellToUseButton, .set = SetNothing}}};

}  // namespace

// A transparent background keeps the colour that it had.
std::string pzvTellBackground(const PZV_ITEM& item, const PZV_PROPERTY& row) {
    return item.control->number("background.mode") == TRANSPARENT ? std::to_string(COLORNUMBER_TRANSPARENT)
                                                                  : pzvStoredValue(item, row);
}

void pzvFollowBackground(const PZV_ITEM& item) {
    const int mode = pzvBackgroundMode(static_cast<DWORD>(item.control->number("background.color")),
                                       item.control->expression("background.color"));
    pzvStoreInControl(item, "background.mode", std::to_string(mode));
}

PZV_PROPERTIES pzvFontProperties() {
    return kFont;
}
PZV_PROPERTIES pzvEscapementProperties() {
    return kEscapement;
}
