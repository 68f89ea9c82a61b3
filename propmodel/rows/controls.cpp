// What all controls have: a name, a place, links for the web, and a font if they show a text.
#include "engine/property/letter_case.h"
#include "painter/editing/rename.h"
#include "painter/object/band_places.h"
#include "painter/object/messages.h"
#include "painter/object/modify.h"
#include "painter/object/names.h"
#include "painter/parts/columns.h"
#include "propmodel/rows/rows.h"
#include "resources/texts.h"
#include "runtime/runtime.h"

namespace {

template <PZV_STYLE Style>
bool IsStyle(const PZV_ITEM& item) {
    return item.painter.style() == Style;
}
template <PZV_STYLE Style>
bool IsOtherStyle(const PZV_ITEM& item) {
    return item.painter.style() != Style;
}

// ---- Name ----

// The column goes by the name of the control that shows it.
void RenameColumn(const PZV_ITEM& item, const std::string& name) {
    const int number = item.control->number("id");
    if (!item.painter.object->source->object.tableColumn(number)) return;
    pzvEditDesign(item.painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
        object.first(zve::Section::TABLE)->children[static_cast<std::size_t>(number - 1)].set("name", name);
    });
}

bool TakeName(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& value) {
    if (!pzvValidateName(item.painter, value, true)) return pzvRefuse(item, texts::kNameNotValid, value);
    const std::string before = item.control->name;
    const std::string name = zve::lowerCase(value);
    pzvEditControls(item.painter, PZVSTEP_CHANGE, {item.control},
                    [&](PZV_SAVEDCONTROL& control) { control.rename(name); });
    RenameColumn(item, name);
    pzvRenameReferences(item.painter, before, name);
    return true;
}

// Where the source has none, the painter has found one.
std::string TellName(const PZV_ITEM& item, const PZV_PROPERTY& row) {
    const std::string said = pzvStoredValue(item, row);
    return said.empty() ? item.control->name : said;
}

// ---- Links ----

bool IsLinked(const PZV_ITEM& item) {
    const PZV_KIND kind = item.control->kind;
    return item.painter.app->htmlPreviewPossible && (kind == PZV_KIND::TEXT || kind == PZV_KIND::COLUMN ||
                                                     kind == PZV_KIND::BITMAP || kind == PZV_KIND::COMPUTE);
}
bool ShowsValue(const PZV_ITEM& item) {
    return IsLinked(item) && item.control->kind != PZV_KIND::BITMAP;
}

const PZV_PROPERTY kCommon[] = {
    {"Name", 4400, {.tell = TellName, .take = TakeName}},
    {"Tag", 4401},
    {"HideSnaked", 4402},
    {"Visible", 4403, {.exists = IsOtherStyle<PZV_STYLE::LABEL>}},
    {"Pointer", 4404},
    {"HTML.Link", 4405, {.exists = IsLinked}},
    {"HTML.LinkTarget", 4407, {.exists = IsLinked}},
    {"HTML.LinkArgs", 4406, {.exists = IsLinked, .take = pzvTakeLinkArguments}},
    {"HTML.ValueIsHTML", 4411, {.exists = ShowsValue}},
    {"HTML.AppendedHTML", 8322, {.exists = IsLinked}},
};

// ---- Place ----

bool IsBox(const PZV_ITEM& item) {
    return item.control->kind != PZV_KIND::LINE;
}
template <PZV_STYLE Style>
bool IsBoxInStyle(const PZV_ITEM& item) {
    return IsBox(item) && IsStyle<Style>(item);
}
template <PZV_STYLE Style>
bool IsBoxElsewhere(const PZV_ITEM& item) {
    return IsBox(item) && !IsStyle<Style>(item);
}
bool IsNoReport(const PZV_ITEM& item) {
    return item.control->kind != PZV_KIND::REPORT;
}

std::string TellLayer(const PZV_ITEM& item, const PZV_PROPERTY&) {
    const HSECTION section = kxDrawGetSection(item.painter.surface, item.control->gob);
    return section == SECTION_BACKGROUND ? "1" : section == SECTION_FOREGROUND ? "2" : "0";
}

// The control stays where it is seen.
bool TakeLayer(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    if (value == TellLayer(item, row)) return true;
    const HWND surface = item.painter.surface;
    const auto topOf = [surface](HSECTION section) {
        return pzvIsLayer(section) ? 0 : kxDrawGetLYtoPY(surface, kxDrawGetSectionStart(surface, section));
    };
    pzvEditControls(item.painter, PZVSTEP_CHANGE, {item.control}, [&](PZV_SAVEDCONTROL& control) {
        RECT& rect = control.place.rect;
        const int top = topOf(control.place.section) + rect.top;
        control.place.section = value == "1"   ? SECTION_BACKGROUND
                                : value == "2" ? SECTION_FOREGROUND
                                               : pzvSectionAtY(item.painter, kxDrawGetPYtoLY(surface, top));
        OffsetRect(&rect, 0, top - topOf(control.place.section) - rect.top);
    });
    return true;
}

const PZV_PROPERTY kPlace[] = {
    {"X",
     4420,
     {.exists = IsBoxElsewhere<PZV_STYLE::LABEL>,
      .tell = pzvTellMeasure,
      .take = pzvTakeMeasure,
      .enabled = pzvStandsFree}},
    {"X", 4429, {.exists = IsBoxInStyle<PZV_STYLE::LABEL>, .tell = pzvTellMeasure, .take = pzvTakeMeasure}},
    {"Y", 4421, {.exists = IsBoxElsewhere<PZV_STYLE::LABEL>, .tell = pzvTellMeasure, .take = pzvTakeMeasure}},
    {"Y", 4430, {.exists = IsBoxInStyle<PZV_STYLE::LABEL>, .tell = pzvTellMeasure, .take = pzvTakeMeasure}},
    {"Width",
     4422,
     {.exists = IsBoxElsewhere<PZV_STYLE::GRID>,
      .tell = pzvTellMeasure,
      .take = pzvTakeMeasure,
      .enabled = pzvHasOwnWidth}},
    {"Width",
     4431,
     {.exists = IsBoxInStyle<PZV_STYLE::GRID>, .tell = pzvTellMeasure, .take = pzvTakeMeasure}},
    {"Height", 4423, {.exists = IsBox, .tell = pzvTellMeasure, .take = pzvTakeMeasure}},
    {"Layer", 4424, {.exists = IsNoReport, .tell = TellLayer, .take = TakeLayer}},
    {"Slideup", 4425},
    {"Slideleft", 4426},
    {"Moveable", 4427, {.exists = IsNoReport}},
    {"Resizeable", 4428, {.exists = IsNoReport}},
};

// ---- Font and colours ----

const PZV_PROPERTY kFont[] = {
    {"Font.Face", 4480},
    {"Font.Height", 4481},
    {"Font.Weight", 4482},
    {"Font.Italic", 4483},
    {"Font.Underline", 4484},
    {"Font.Strikethrough", 4485},
    {"Color", 4486},
    {"background.color", 4487, {.tell = pzvTellBackground, .follow = pzvFollowBackground}},
    {"Font.CharSet", 4488},
    {"Font.Pitch", 4489},
    {"Font.Family", 4490},
};

std::string TellToUseButton(const PZV_ITEM&, const PZV_PROPERTY&) {
    return "Use Expression Button";
}
bool TakeNothing(const PZV_ITEM&, const PZV_PROPERTY&, const std::string&) {
    return false;
}
const PZV_PROPERTY kEscapement[] = {
    {"Font.Escapement", 4491, {.tell = TellToUseButton, .take = TakeNothing}}};

}  // namespace

// A transparent background keeps the colour that it had.
std::string pzvTellBackground(const PZV_ITEM& item, const PZV_PROPERTY& row) {
    constexpr int kTransparent = 1;
    return item.control->number("background.mode") == kTransparent ? std::to_string(COLORNUMBER_TRANSPARENT)
                                                                   : pzvStoredValue(item, row);
}

void pzvFollowBackground(const PZV_ITEM& item) {
    const bool isTransparent =
        item.control->expression("background.color").empty() &&
        static_cast<DWORD>(item.control->number("background.color")) & COLORNUMBER_TRANSPARENT;
    pzvStoreInControl(item, "background.mode", isTransparent ? "1" : "0");
}

bool pzvTakeLinkArguments(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    if (const auto reason = pzvCheckNamedExpressionList(item.painter, value))
        return pzvRefuseFor(item, *reason);
    return pzvStore(item, row, value);
}

PZV_PROPERTIES pzvCommonProperties() {
    return kCommon;
}
PZV_PROPERTIES pzvPlaceProperties() {
    return kPlace;
}
PZV_PROPERTIES pzvFontProperties() {
    return kFont;
}
PZV_PROPERTIES pzvEscapementProperties() {
    return kEscapement;
}
