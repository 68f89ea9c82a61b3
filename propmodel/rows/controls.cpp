// What all controls have: a name, a place, and links for the web.
#include <utility>

#include "engine/property/letter_case.h"
#include "painter/editing/rename.h"
#include "painter/object/band_places.h"
#include "painter/object/expressions.h"
#include "painter/object/messages.h"
#include "painter/object/names.h"
#include "painter/parts/columns.h"
#include "propmodel/rows/descriptors.h"
#include "propmodel/rows/rows.h"
#include "resources/texts.h"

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
    const zve::Element* column = item.painter.object->source->object.tableColumn(number);
    if (!column) return;
    const std::string before(column->value("name"));
    pzvEditDesign(item.painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
        object.first(zve::Section::TABLE)->children[static_cast<std::size_t>(number - 1)].set("name", name);
    });
    pzvRenameReferences(item.painter, before, name);
}

bool SetName(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& value) {
    if (!pzvValidateName(item.painter, value, true, item.control->number("id")))
        return pzvRefuse(item, texts::kNameNotValid, value);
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
    return kind == PZV_KIND::TEXT || kind == PZV_KIND::COLUMN || kind == PZV_KIND::BITMAP ||
           kind == PZV_KIND::COMPUTE;
}
bool ShowsValue(const PZV_ITEM& item) {
    return IsLinked(item) && item.control->kind != PZV_KIND::BITMAP;
}

const PZV_PROPERTY kCommon[] = {
    {"Name", LINE("General", "Name"), {.tell = TellName, .set = SetName}},
    {"Tag", LINE("General", "Tag")},
    {"HideSnaked", SWITCH("General", "HideSnaked", "yes", "no")},
    {"Visible",
     SWITCH("General", "Visible", "1", "0") "\tExpression=true",
     {.exists = IsOtherStyle<PZV_STYLE::LABEL>}},
    {"Pointer", POINTER("Pointer") "\tExpression=true"},
    {"HTML.Link", LINE("HTML", "Link") "\tExpression=true", {.exists = IsLinked}},
    {"HTML.LinkTarget", LINE("HTML", "Link Target") "\tExpression=true", {.exists = IsLinked}},
    {"HTML.LinkArgs",
     LINE("HTML", "Link Arguments") "\tMultiLine=true",
     {.exists = IsLinked, .set = pzvSetLinkArguments}},
    {"HTML.ValueIsHTML",
     SWITCH("HTML", "Value Is HTML", "yes", "no") "\tExpression=true",
     {.exists = ShowsValue}},
    {"HTML.AppendedHTML", LINE("HTML", "Append HTML Syntax") "\tMultiLine=true", {.exists = IsLinked}},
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

// Only fields in the detail have a column of the grid. Nothing else moves when one comes or goes.
void FollowLayer(PZV_PAINTER& painter, PZV_CONTROL& control) {
    if (!pzvHasGrid(painter)) return;
    if (!pzvIsLayer(kxDrawGetSection(painter.surface, control.gob)))
        pzvRedrawControl(painter, control);
    else if (const HGRIDCOLUMN column = std::exchange(control.gridColumn, nullptr))
        kxDrawColumnDelete(painter.surface, column, false, nullptr);
}

// The control stays where it is seen.
bool SetLayer(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    if (value == TellLayer(item, row)) return true;
    const HWND surface = item.painter.surface;
    const auto topOf = [surface](HSECTION section) {
        return pzvIsLayer(section) ? 0 : kxDrawGetLYtoPY(surface, kxDrawGetSectionStart(surface, section));
    };
    const auto move = [&](PZV_SAVEDCONTROL& control) {
        RECT& rect = control.place.rect;
        const int top = topOf(control.place.section) + rect.top;
        control.place.section = value == "1"   ? SECTION_BACKGROUND
                                : value == "2" ? SECTION_FOREGROUND
                                               : pzvSectionAtY(item.painter, kxDrawGetPYtoLY(surface, top));
        OffsetRect(&rect, 0, top - topOf(control.place.section) - rect.top);
    };
    pzvEdit(item.painter, PZVSTEP_CHANGE, {PZV_DESIGN{}, item.control->id}, [&] {
        pzvEditControls(item.painter, PZVSTEP_CHANGE, {item.control}, move);
        FollowLayer(item.painter, *item.control);
    });
    return true;
}

const PZV_PROPERTY kPlace[] = {
    {"X",
     MEASURE("Position", "X") "\tExpression=true",
     {.exists = IsBoxElsewhere<PZV_STYLE::LABEL>,
      .tell = pzvTellMeasure,
      .set = pzvSetMeasure,
      .enabled = pzvStandsFree}},
    {"X",
     MEASURE("Position", "X"),
     {.exists = IsBoxInStyle<PZV_STYLE::LABEL>, .tell = pzvTellMeasure, .set = pzvSetMeasure}},
    {"Y",
     MEASURE("Position", "Y") "\tExpression=true",
     {.exists = IsBoxElsewhere<PZV_STYLE::LABEL>, .tell = pzvTellMeasure, .set = pzvSetMeasure}},
    {"Y",
     MEASURE("Position", "Y"),
     {.exists = IsBoxInStyle<PZV_STYLE::LABEL>, .tell = pzvTellMeasure, .set = pzvSetMeasure}},
    {"Width",
     MEASURE("Position", "Width") "\tExpression=true",
     {.exists = IsBoxElsewhere<PZV_STYLE::GRID>,
      .tell = pzvTellMeasure,
      .set = pzvSetMeasure,
      .enabled = pzvHasOwnWidth}},
    {"Width",
     MEASURE("Position", "Width") "\tReadOnly=true",
     {.exists = IsBoxInStyle<PZV_STYLE::GRID>, .tell = pzvTellMeasure, .set = pzvSetMeasure}},
    {"Height",
     MEASURE("Position", "Height") "\tExpression=true",
     {.exists = IsBox, .tell = pzvTellMeasure, .set = pzvSetMeasure}},
    {"Layer",
     CHOICE("Position", "Layer", "Band|Background|Foreground", "0|1|2"),
     {.exists = IsNoReport, .tell = TellLayer, .set = SetLayer}},
    {"Slideup", CHOICE("Position", "Slide Up", "None|All Above|Directly Above", "No|AllAbove|DirectlyAbove")},
    {"Slideleft", SWITCH("Position", "Slide Left", "yes", "no")},
    {"Moveable", SWITCH("Position", "Moveable", "1", "0"), {.exists = IsNoReport}},
    {"Resizeable", SWITCH("Position", "Resizable", "1", "0"), {.exists = IsNoReport}},
};

}  // namespace

bool pzvSetLinkArguments(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    std::string list = value;
    if (const auto reason = pzvReadNamedExpressionList(item.painter, list))
        return pzvRefuseFor(item, *reason);
    return pzvStore(item, row, list);
}

PZV_PROPERTIES pzvCommonProperties() {
    return kCommon;
}
PZV_PROPERTIES pzvPlaceProperties() {
    return kPlace;
}
