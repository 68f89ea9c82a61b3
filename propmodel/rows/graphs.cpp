// Graphs. The three axes share one table, and so do the texts; a row above each chooses which one is shown.
#include <algorithm>

#include "ascii/ascii.h"
#include "dialogs/columns/expression.h"
#include "dialogs/presentation/graph_data.h"
#include "engine/format/display_format.h"
#include "engine/format/written_value.h"
#include "engine/property/letter_case.h"
#include "painter/editing/graph_data.h"
#include "painter/object/expressions.h"
#include "painter/object/messages.h"
#include "propmodel/graph_parts.h"
#include "propmodel/rows/descriptors.h"
#include "propmodel/rows/rows.h"
#include "resources/resources.h"
#include "resources/texts.h"

namespace {

// As the engine numbers them.
enum GraphType { kArea = 0, kBar = 1, kColumn = 6, kLine = 11, kPie = 12, kScatter = 13, kPie3D = 14 };

template <int... Types>
bool IsType(const PZV_ITEM& item) {
    const int type = pzvGraphOf(item).type;
    return ((type == Types) || ...);
}
bool HasAxes(const PZV_ITEM& item) {
    return !IsType<kPie, kPie3D>(item);
}
bool Is3D(const PZV_ITEM& item) {
    return zveGraphIs3D(pzvGraphOf(item));
}
// ---- The whole graph ----

bool HasLegend(const PZV_ITEM& item) {
    return !HasAxes(item) || zveGraphGetLegendItemCount(pzvGraphOf(item)) > 0;
}
bool HasSpacing(const PZV_ITEM& item) {
    return !IsType<kArea, kLine, kPie, kScatter>(item);
}

// Other types have other parts.
void FollowType(const PZV_ITEM& item) {
    const int format = item.chosen.exportFormat;
    item.chosen = {};
    item.chosen.exportFormat = format;
}

const PZV_PROPERTY kGraph[] = {
    {"Title", LINE("General", "Title") "\tOrder=1"},
    {"border", BORDER "\tHelp=911", {.exists = pzvIsOneOfMany}},
    {"Color", COLOR("General", "Text Color"), {.exists = pzvIsOneOfMany}},
    {"backcolor", COLOR("General", "BackColor")},
    {"Shadecolor", COLOR("General", "ShadeColor"), {.enabled = Is3D}},
    {"GraphType",
     CHOICE("General", "Graph Type",
            "Area (1)|Bar (2)|Bar3D (3)|Bar3DObj (4)|BarStacked (5)|BarStacked3DObj (6)|Col (7)|Col3D "
            "(8)|Col3DObj (9)|ColStacked (10)|ColStacked3DObj (11)|Line (12)|Pie (13)|Scatter "
            "(14)|Area3D (15)|Line3D (16)|Pie3D (17)",
            "1|2|3|4|5|6|7|8|9|10|11|12|13|14|15|16|17") "\tImages=104\tHelp=911",
     {.follow = FollowType}},
    {"Legend",
     CHOICE("General", "Legend", "None (0)|Left (1)|Right (2)|Top (3)|Bottom (4)", "0|1|2|3|4"),
     {.enabled = HasLegend}},
    {"Perspective", NUMBER("General", "Perspective") "\tUI=Slider\tMin=1\tMax=100", {.enabled = Is3D}},
    {"Elevation", NUMBER("General", "Elevation") "\tUI=Slider\tMin=1\tMax=100", {.enabled = Is3D}},
    {"Rotation", NUMBER("General", "Rotation") "\tUI=Slider\tMin=-90\tMax=90", {.enabled = Is3D}},
    {"OverlapPercent",
     NUMBER("General", "Overlap Percent") "\tUI=Spinner\tMin=0\tMax=100",
     {.enabled = IsType<kBar, kColumn>}},
    {"Spacing",
     NUMBER("General", "Spacing") "\tUI=Spinner\tMin=1\tMax=999\tIncrement=1",
     {.enabled = HasSpacing}},
    {"Depth", NUMBER("General", "Depth") "\tUI=Spinner\tMin=0\tMax=100", {.enabled = Is3D}},
    {"Sizetodisplay", GRAPH_FLAG("General", "Size To Display"), {.exists = pzvIsOneOfMany}},
};

// ---- What it shows ----

void ListColumns(const PZV_ITEM& item, IKX_ChoiceList& list) {
    for (const std::string& column : pzvGraphColumns(item.painter)) list.AddItem(column, false);
}

void ListValues(const PZV_ITEM& item, IKX_ChoiceList& list) {
    for (const std::string& value : pzvGraphValues(item.painter)) list.AddItem(value, false);
}

bool SetData(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    if (ascii::trimmed(value).empty()) return pzvRefuse(item, texts::kNoExpression);
    PZV_EXPRREQUEST request = pzvNewExpressionRequest(item.painter);
    std::string expressions = value;
    if (!pzvReadExpression(request, expressions, PZV_CHECK::LIST)) return pzvRefuseFor(item, request.error);
    pzvSetGraphData(item.painter, *item.control, row.property, expressions);
    return true;
}

bool HasSeries(const PZV_ITEM& item) {
    return item.chosen.withSeries || item.control->source->has("series");
}
std::string TellHasSeries(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return HasSeries(item) ? "1" : "0";
}
// The design has a series as soon as there is an expression for it.
bool SetHasSeries(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& value) {
    item.chosen.withSeries = value == "1";
    if (!item.chosen.withSeries && item.control->source->has("series"))
        pzvEditControls(item.painter, PZVSTEP_CHANGE, {item.control},
                        [](PZV_SAVEDCONTROL& control) { control.unset("series"); });
    return true;
}

const PZV_PROPERTY kData[] = {
    {"DataRows",
     CHOICE("Data", "Rows", "All|Page", "0|-1") "\tOrder=1",
     {.engineName = "range", .isForOne = true, .enabled = pzvIsOneOfMany, .choices = pzvListGroups}},
    {"DataCategory",
     "DataType=string\tGroup=Data\tOrder=2\tStyle=SingleChoice\tEdit=true\tLabel=Category",
     {.engineName = "category", .isForOne = true, .set = SetData, .choices = ListColumns}},
    {"DataValues",
     "DataType=string\tGroup=Data\tOrder=3\tStyle=SingleChoice\tEdit=true\tLabel=Value",
     {.engineName = "values", .isForOne = true, .set = SetData, .choices = ListValues}},
    {"DataSeriesOnOff",
     GRAPH_FLAG("Data", "Series") "\tOrder=4",
     {.isForOne = true, .tell = TellHasSeries, .set = SetHasSeries}},
    {"DataSeries",
     "DataType=string\tGroup=Data\tOrder=5\tStyle=SingleChoice\tEdit=true\tLabel=Series",
     {.engineName = "series",
      .isForOne = true,
      .set = SetData,
      .enabled = HasSeries,
      .choices = ListColumns}},
};

// ---- Axes ----

const ZVE_GRAPHAXIS& AxisOf(const PZV_ITEM& item) {
    return pzvGraphOf(item).axes[pzvChosenAxis(item)];
}
bool IsValuesAxis(const PZV_ITEM& item) {
    return pzvChosenAxis(item) == kValuesAxis;
}
// Categories and series are counted, not measured, but for points in a plane.
bool IsMeasured(const PZV_ITEM& item) {
    return IsValuesAxis(item) || IsType<kScatter>(item);
}
bool HasScale(const PZV_ITEM& item) {
    return IsValuesAxis(item) ? AxisOf(item).dataType == int(zve::Type::Number) : IsType<kScatter>(item);
}
bool HasRange(const PZV_ITEM& item) {
    return IsMeasured(item) && pzvChosenAxis(item) != kSeriesAxis;
}
bool IsRounded(const PZV_ITEM& item) {
    return HasRange(item) && AxisOf(item).autoScale;
}
bool HasLimits(const PZV_ITEM& item) {
    return HasRange(item) && !AxisOf(item).autoScale;
}
bool HasDropLines(const PZV_ITEM& item) {
    return pzvChosenAxis(item) != kSeriesAxis && IsType<kArea, kLine, kScatter>(item);
}

std::string TellAxis(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return item.chosen.axis;
}
bool SetAxis(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& value) {
    item.chosen.axis = zve::lowerCase(value);
    return true;
}
void ListAxes(const PZV_ITEM& item, IKX_ChoiceList& list) {
    if (item.control->source->has("series"))
        list.AddItem("Series", false);
    else
        list.RemoveItem("Series");
}

std::string TellDataType(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return pzvTypeName(AxisOf(item).dataType);
}

void ListUnits(const PZV_ITEM& item, IKX_ChoiceList& list) {
    constexpr const char* kUnits[] = {"Default (0)\t0", "Year (1)\t1",        "Months (2)\t2",
                                      "Days (3)\t3",    "Hours (4)\t4",       "Minutes (5)\t5",
                                      "Seconds (6)\t6", "Microseconds (7)\t7"};
    const KX_FORMATKIND kind = pzvFormatKindOf(AxisOf(item).dataType);
    const int first = kind == KXFK_TIME ? 4 : 0;
    const int last = kind == KXFK_DATETIME || kind == KXFK_TIME ? 7 : kind == KXFK_DATE ? 3 : 0;
    list.Clear();
    for (int unit = first; unit <= last; ++unit) list.AddItem(kUnits[unit], false);
}

std::string TellLimit(const PZV_ITEM& item, const PZV_PROPERTY& row) {
    return HasLimits(item) ? pzvStoredValue(item, row) : "";
}
int LimitType(const PZV_ITEM& item) {
    const int type = AxisOf(item).dataType;
    return pzvIsMoment(type) ? type : int(zve::Type::Decimal);
}
bool SetLimit(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    const zve::Value limit = zve::storedValue(value, static_cast<zve::Type>(LimitType(item)));
    if (!zve::isNull(limit)) return pzvStore(item, row, zve::plainText(limit));
    return pzvRefuseFor(item, pzvFormatFromId(texts::kNoValue, {value, "the axis"}));
}
void AskForLimit(const PZV_ITEM& item, IKX_ChoiceList& list) {
    pzvAskForValue(LimitType(item), list);
}

#define AXIS .part = PZV_GRAPHPART::AXIS
const PZV_PROPERTY kAxis[] = {
    {"Axis",
     CHOICE("Axis", "Axis", "Category|Value", "Category|Values") "\tOrder=1",
     {.isForOne = true, .tell = TellAxis, .set = SetAxis, .shown = HasAxes, .choices = ListAxes}},
    {"AxisType",
     LINE("Axis", "DataType") "\tOrder=5\tReadOnly=true",
     {.isForOne = true, .tell = TellDataType, .shown = HasAxes}},
    {"AutoScale",
     GRAPH_FLAG("Axis", "AutoScale") "\tOrder=6\tDivider=Scale",
     {AXIS, .enabled = IsMeasured, .shown = HasAxes}},
    {"DisplayEveryNLabels",
     NUMBER("Axis", "Display Every N Labels") "\tOrder=19\tMin=0\tMax=32767",
     {AXIS, .shown = HasAxes}},
    {"DropLines", LINES("Drop Lines") "\tOrder=18", {AXIS, .enabled = HasDropLines, .shown = HasAxes}},
    {"Frame", LINES("Frame") "\tOrder=28", {AXIS, .enabled = Is3D, .shown = HasAxes}},
    {"Label", LINE("Axis", "Label") "\tOrder=3\tDivider=", {AXIS, .shown = HasAxes}},
    {"MajorDivisions",
     NUMBER("Axis", "Major Divisions") "\tOrder=15\tMin=0\tMax=32767\tDivider=Major Divisions",
     {AXIS, .enabled = IsMeasured, .shown = HasAxes}},
    {"MajorGridLine", LINES("Major Grid Line") "\tOrder=17", {AXIS, .shown = HasAxes}},
    {"MajorTic", TICS("Major Tic") "\tOrder=16", {AXIS, .shown = HasAxes}},
    {"MaximumValue",
     LINE("Axis", "Maximum Value") "\tOrder=11",
     {AXIS, .tell = TellLimit, .set = SetLimit, .enabled = HasLimits, .shown = HasAxes,
      .choices = AskForLimit}},
    {"MinimumValue",
     LINE("Axis", "Minimum Value") "\tOrder=10",
     {AXIS, .tell = TellLimit, .set = SetLimit, .enabled = HasLimits, .shown = HasAxes,
      .choices = AskForLimit}},
    {"MinorDivisions",
     NUMBER("Axis", "Minor Divisions") "\tOrder=20\tMin=0\tMax=32767\tDivider=Minor Divisions",
     {AXIS, .enabled = IsMeasured, .shown = HasAxes}},
    {"MinorGridLine", LINES("Minor Grid Line") "\tOrder=22", {AXIS, .enabled = IsMeasured, .shown = HasAxes}},
    {"MinorTic", TICS("Minor Tic") "\tOrder=21", {AXIS, .enabled = IsMeasured, .shown = HasAxes}},
    {"OriginLine", LINES("Origin Line") "\tOrder=27", {AXIS, .enabled = IsMeasured, .shown = HasAxes}},
    {"PrimaryLine", LINES("Primary Line") "\tOrder=25\tDivider=Line Style", {AXIS, .shown = HasAxes}},
    {"RoundTo",
     "DataType=Number\tGroup=Axis\tOrder=8\tStyle=Number\tLabel=Round To",
     {AXIS, .enabled = IsRounded, .shown = HasAxes}},
    {"RoundToUnit",
     CHOICE("Axis", "Round To Unit", "Default (0)", "0") "\tOrder=9",
     {AXIS, .enabled = IsRounded, .shown = HasAxes, .choices = ListUnits}},
    {"ScaleType",
     CHOICE("Axis", "Scale Type", "Scale_Linear (1)|Scale_Log10 (2)|Scale_Loge (3)", "1|2|3") "\tOrder=12",
     {AXIS, .enabled = HasScale, .shown = HasAxes}},
    {"ScaleValue",
     CHOICE("Axis", "Scale Value",
            "Scale_Actual (1)|Scale_Cumulative (2)|Scale_Percentage (3)|Scale_CumPercent (4)",
            "1|2|3|4") "\tOrder=13",
     {AXIS, .shown = HasAxes}},
    {"SecondaryLine", LINES("Secondary Line") "\tOrder=26", {AXIS, .shown = HasAxes}},
    {"ShadeBackEdge",
     GRAPH_FLAG("Axis", "Shade Back Edge") "\tOrder=4",
     {AXIS, .enabled = Is3D, .shown = HasAxes}},
    {"Sort",
     CHOICE("Axis", "Sort", "Unsorted (0)|Ascending (1)|Descending (2)", "0|1|2") "\tOrder=30",
     {AXIS, .shown = HasAxes}},
};
#undef AXIS

// ---- Texts ----

std::string TellText(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return std::to_string(item.chosen.graphText);
}
bool SetText(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& value) {
    const int part = zve::numberIn(value);
    if (part <= kGraphGeneral || part >= kGraphPartCount) return false;
    item.chosen.graphText = part;
    return true;
}
void ListTexts(const PZV_ITEM& item, IKX_ChoiceList& list) {
    constexpr const char* kTexts[] = {"Category Axis Label\t3", "Category Axis Text\t6",
                                      "Value Axis Label\t4",    "Value Axis Text\t7",
                                      "Series Axis Label\t2",   "Series Axis Text\t5"};
    list.Clear();
    list.AddItem("Title\t1", false);
    list.AddItem("Legend\t8", false);
    if (!HasAxes(item)) return list.AddItem("Pie Graph Labels\t9", false);
    for (const char* text : kTexts) list.AddItem(text, false);
}

bool IsAxisText(const PZV_ITEM& item) {
    return item.chosen.graphText >= kGraphAxisTexts && item.chosen.graphText < kGraphAxisTexts + kAxisCount;
}
bool HasOwnAlignment(const PZV_ITEM& item) {
    return !IsAxisText(item);
}
bool HasOwnSize(const PZV_ITEM& item) {
    return !zveGraphGetDispAttr(pzvGraphOf(item), item.chosen.graphText).autosize;
}

bool SetDisplayExpression(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    const std::string problem =
        value.empty() ? "" : zveValidateExpression(*zveGraphGetExprContext(pzvGraphOf(item)), value);
    return problem.empty() ? pzvStore(item, row, value) : pzvRefuseFor(item, problem);
}

std::optional<std::string> EditDisplayExpression(const PZV_ITEM& item, HWND owner) {
    const ZVE_GRAPH graph = pzvGraphOf(item);
    return pzvExpressionDialog(item.painter, owner,
                               {.text = zveGraphGetDispAttr(graph, item.chosen.graphText).displayExpression,
                                .mayBeEmpty = true,
                                .graph = &graph});
}

void ListFormats(const PZV_ITEM& item, IKX_ChoiceList& list) {
    const auto axis = static_cast<std::size_t>(item.chosen.graphText - kGraphAxisTexts);
    pzvListFormats(IsAxisText(item) ? pzvGraphOf(item).axes[axis].dataType : int(zve::Type::String),
                   zveGraphGetDispAttr(pzvGraphOf(item), item.chosen.graphText).format, list);
}

#define TEXT .part = PZV_GRAPHPART::TEXT
const PZV_PROPERTY kText[] = {
    {"TextObject",
     CHOICE("Text", "Text Object", "Title", "1") "\tOrder=1",
     {.isForOne = true, .tell = TellText, .set = SetText, .choices = ListTexts}},
    {"Dispattr.Alignment",
     CHOICE("Text", "Alignment", "Left (0)|Right (1)|Center (2)", "0|1|2") "\tOrder=11\tImages=106\tHelp=911",
     {TEXT, .enabled = HasOwnAlignment}},
    {"Dispattr.Autosize", GRAPH_FLAG("Text", "Autosize") "\tOrder=6", {TEXT}},
    {"Dispattr.Backcolor", COLOR("Text", "Back Color") "\tOrder=13\tShowTransparent=true", {TEXT}},
    {"Dispattr.DisplayExpression",
     "DataType=string\tGroup=Text\tOrder=2\tStyle=EditDialog\tLabel=Display Expression\tDivider=",
     {TEXT, .set = SetDisplayExpression, .press = EditDisplayExpression}},
    {"Dispattr.Font.CharSet",
     CHOICE("Text", "CharSet", "ANSI (0)|Default (1)|Symbol (2)|Shift JIS (128)|OEM (255)",
            "0|1|2|128|255") "\tOrder=15",
     {TEXT}},
    {"Dispattr.Font.Escapement", FONT("Text", "10", "integer", "Escapement", "Escapement"), {TEXT}},
    {"Dispattr.Font.Face",
     FONT("Text", "4", "string", "FaceName", "FaceName") "\tPrinter=true\tScreen=true\tDivider=Font",
     {TEXT}},
    {"Dispattr.Font.Family",
     CHOICE("Text", "Family", "AnyFont (0)|Roman (1)|Swiss (2)|Modern (3)|Script (4)|Decorative (5)",
            "0|1|2|3|4|5") "\tOrder=17",
     {TEXT}},
    {"Dispattr.Font.Height", FONT("Text", "5", "integer", "textsize", "Size"), {TEXT, .enabled = HasOwnSize}},
    {"Dispattr.Font.Italic", FONT("Text", "8", "boolean", "italic", "Italic"), {TEXT}},
    {"Dispattr.Font.Orientation", LINE("Text", "Orientation") "\tOrder=12\tReadOnly=true", {TEXT}},
    {"Dispattr.Font.Pitch",
     CHOICE("Text", "Pitch", "Default (0)|Fixed (1)|Variable (2)", "0|1|2") "\tOrder=16",
     {TEXT}},
    {"Dispattr.Font.Strikethrough", FONT("Text", "6", "boolean", "strikeout", "Strikeout"), {TEXT}},
    {"Dispattr.Font.Underline", FONT("Text", "9", "boolean", "underline", "Underline"), {TEXT}},
    {"Dispattr.Font.Weight", FONT("Text", "7", "integer", "weight", "Bold"), {TEXT}},
    {"Dispattr.Font.Width", NUMBER("Text", "Font Width") "\tMin=0", {TEXT}},
    {"Dispattr.Format",
     "DataType=string\tGroup=Text\tOrder=3\tStyle=EditMenu\tReplaceSel=false\tLabel=Format",
     {TEXT, .choices = ListFormats}},
    {"Dispattr.TextColor", COLOR("Text", "Text Color") "\tOrder=12\tShowTransparent=true", {TEXT}},
};
#undef TEXT

// ---- Full names, such as "category.Label" or "title.Dispattr.Format" ----

// What the shared row would be with that axis or text chosen.
struct Named {
    std::string name;
    const PZV_PROPERTY* row;
    PZV_CHOSEN chosen;
};

std::vector<Named> NameAll() {
    std::vector<Named> all;
    for (const char* axis : {"category", "series", "values"})
        for (const PZV_PROPERTY& row : kAxis)
            if (row.more.part == PZV_GRAPHPART::AXIS)
                all.push_back({std::string(axis) + "." + std::string(row.name), &row, {.axis = axis}});
    for (int part = kGraphGeneral + 1; part < kGraphPartCount; ++part)
        for (const PZV_PROPERTY& row : kText)
            if (row.more.part == PZV_GRAPHPART::TEXT)
                all.push_back({pzvGraphTextPrefix(part) + std::string(row.name), &row, {.graphText = part}});
    return all;
}
const std::vector<Named>& AllNamed() {
    static const std::vector<Named> all = NameAll();
    return all;
}

template <class Act>
auto WithChosen(const PZV_ITEM& item, const PZV_PROPERTY& row, const Act& act) {
    const Named& named = *std::ranges::find(AllNamed(), row.name, &Named::name);
    PZV_CHOSEN chosen = named.chosen;
    return act(PZV_ITEM{item.painter, chosen, item.control, item.band}, *named.row);
}
std::string TellNamed(const PZV_ITEM& item, const PZV_PROPERTY& row) {
    return WithChosen(item, row, pzvTellValue);
}
bool SetNamed(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    return WithChosen(item, row, [&value](const PZV_ITEM& chosen, const PZV_PROPERTY& shared) {
        return pzvSetValue(chosen, shared, value);
    });
}

}  // namespace

PZV_PROPERTIES pzvGraphProperties() {
    return kGraph;
}
PZV_PROPERTIES pzvGraphDataProperties() {
    return kData;
}
PZV_PROPERTIES pzvAxisProperties() {
    return kAxis;
}
PZV_PROPERTIES pzvGraphTextProperties() {
    return kText;
}
PZV_PROPERTIES pzvNamedGraphProperties() {
    static const std::vector<PZV_PROPERTY> rows = [] {
        std::vector<PZV_PROPERTY> made;
        for (const Named& named : AllNamed())
            made.push_back({named.name, "", {.tell = TellNamed, .set = SetNamed}});
        return made;
    }();
    return rows;
}
