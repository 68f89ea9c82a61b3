// Graphs. The three axes share one table, and so do the texts; a row above each chooses which one is shown.
#include <algorithm>
#include <cstdlib>

#include "ascii/ascii.h"
#include "dialogs/columns/expression.h"
#include "dialogs/presentation/graph_data.h"
#include "engine/format/calendar.h"
#include "engine/property/letter_case.h"
#include "painter/object/messages.h"
#include "painter/object/modify.h"
#include "propmodel/graph_parts.h"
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
    {"Title", 4381},
    {"border", 4365, {.exists = pzvIsOneOfMany}},
    {"Color", 4366, {.exists = pzvIsOneOfMany}},
    {"backcolor", 4367},
    {"Shadecolor", 4368, {.enabled = Is3D}},
    {"GraphType", 4369, {.follow = FollowType}},
    {"Legend", 4370, {.enabled = HasLegend}},
    {"Perspective", 4371, {.enabled = Is3D}},
    {"Elevation", 4372, {.enabled = Is3D}},
    {"Rotation", 4373, {.enabled = Is3D}},
    {"OverlapPercent", 4374, {.enabled = IsType<kBar, kColumn>}},
    {"Spacing", 4375, {.enabled = HasSpacing}},
    {"Depth", 4376, {.enabled = Is3D}},
    {"Sizetodisplay", 4377, {.exists = pzvIsOneOfMany}},
};

// ---- What it shows ----

void ListColumns(const PZV_ITEM& item, IKX_ChoiceList& list) {
    for (const std::string& column : pzvGraphColumns(item.painter.object->table)) list.AddItem(column, false);
}

void ListValues(const PZV_ITEM& item, IKX_ChoiceList& list) {
    for (const std::string& value : pzvGraphValues(item.painter.object->table)) list.AddItem(value, false);
}

bool TakeData(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    if (ascii::trimmed(value).empty()) return pzvRefuse(item, texts::kNoExpression);
    PZV_EXPRREQUEST request = pzvNewExpressionRequest(item.painter);
    request.text = value;
    if (!zveParseExpressionList(request)) return pzvRefuseFor(item, request.error);
    return pzvStore(item, row, value);
}

bool HasSeries(const PZV_ITEM& item) {
    return item.chosen.withSeries || item.control->source->has("series");
}
std::string TellHasSeries(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return HasSeries(item) ? "1" : "0";
}
// The design has a series as soon as there is an expression for it.
bool TakeHasSeries(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& value) {
    item.chosen.withSeries = value == "1";
    if (!item.chosen.withSeries && item.control->source->has("series"))
        pzvEditControls(item.painter, PZVSTEP_CHANGE, {item.control},
                        [](PZV_SAVEDCONTROL& control) { control.unset("series"); });
    return true;
}

const PZV_PROPERTY kData[] = {
    {"DataRows", 4360, {.engineName = "range", .enabled = pzvIsOneOfMany, .choices = pzvListGroups}},
    {"DataCategory", 4361, {.engineName = "category", .take = TakeData, .choices = ListColumns}},
    {"DataValues", 4362, {.engineName = "values", .take = TakeData, .choices = ListValues}},
    {"DataSeriesOnOff", 4363, {.tell = TellHasSeries, .take = TakeHasSeries}},
    {"DataSeries",
     4364,
     {.engineName = "series", .take = TakeData, .enabled = HasSeries, .choices = ListColumns}},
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
bool TakeAxis(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& value) {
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
bool IsMomentText(const std::string& text) {
    zve::DateTime moment;
    return std::ranges::any_of(
        std::initializer_list{zve::DateTimeKind::DateTime, zve::DateTimeKind::Date, zve::DateTimeKind::Time},
        [&](zve::DateTimeKind kind) {
            return zve::parseDateTime(text, kind, moment) == zve::DateTimeError::None;
        });
}
bool TakeLimit(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    char* end = nullptr;
    std::strtod(value.c_str(), &end);
    const bool isNumber = !value.empty() && *end == '\0';
    const bool fits = pzvIsMoment(AxisOf(item).dataType) ? IsMomentText(value) : isNumber;
    return fits && pzvStore(item, row, value);
}

#define AXIS .part = PZV_GRAPHPART::AXIS
const PZV_PROPERTY kAxis[] = {
    {"Axis", 4378, {.tell = TellAxis, .take = TakeAxis, .shown = HasAxes, .choices = ListAxes}},
    {"AxisType", 4382, {.tell = TellDataType, .shown = HasAxes}},
    {"AutoScale", 4300, {AXIS, .enabled = IsMeasured, .shown = HasAxes}},
    {"DisplayEveryNLabels", 4301, {AXIS, .shown = HasAxes}},
    {"DropLines", 4302, {AXIS, .enabled = HasDropLines, .shown = HasAxes}},
    {"Frame", 4303, {AXIS, .enabled = Is3D, .shown = HasAxes}},
    {"Label", 4304, {AXIS, .shown = HasAxes}},
    {"MajorDivisions", 4305, {AXIS, .enabled = IsMeasured, .shown = HasAxes}},
    {"MajorGridLine", 4306, {AXIS, .shown = HasAxes}},
    {"MajorTic", 4307, {AXIS, .shown = HasAxes}},
    {"MaximumValue",
     4308,
     {AXIS, .tell = TellLimit, .take = TakeLimit, .enabled = HasLimits, .shown = HasAxes}},
    {"MinimumValue",
     4309,
     {AXIS, .tell = TellLimit, .take = TakeLimit, .enabled = HasLimits, .shown = HasAxes}},
    {"MinorDivisions", 4310, {AXIS, .enabled = IsMeasured, .shown = HasAxes}},
    {"MinorGridLine", 4311, {AXIS, .enabled = IsMeasured, .shown = HasAxes}},
    {"MinorTic", 4312, {AXIS, .enabled = IsMeasured, .shown = HasAxes}},
    {"OriginLine", 4313, {AXIS, .enabled = IsMeasured, .shown = HasAxes}},
    {"PrimaryLine", 4314, {AXIS, .shown = HasAxes}},
    {"RoundTo", 4315, {AXIS, .enabled = IsRounded, .shown = HasAxes}},
    {"RoundToUnit", 4316, {AXIS, .enabled = IsRounded, .shown = HasAxes, .choices = ListUnits}},
    {"ScaleType", 4317, {AXIS, .enabled = HasScale, .shown = HasAxes}},
    {"ScaleValue", 4318, {AXIS, .shown = HasAxes}},
    {"SecondaryLine", 4319, {AXIS, .shown = HasAxes}},
    {"ShadeBackEdge", 4320, {AXIS, .enabled = Is3D, .shown = HasAxes}},
    {"Sort", 4321, {AXIS, .shown = HasAxes}},
};
#undef AXIS

// ---- Texts ----

std::string TellText(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return std::to_string(item.chosen.graphText);
}
bool TakeText(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& value) {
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

bool TakeDisplayExpression(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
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
    pzvListFormats(item, IsAxisText(item) ? pzvGraphOf(item).axes[axis].dataType : int(zve::Type::String),
                   zveGraphGetDispAttr(pzvGraphOf(item), item.chosen.graphText).format, list);
}

#define TEXT .part = PZV_GRAPHPART::TEXT
const PZV_PROPERTY kText[] = {
    {"TextObject", 4380, {.tell = TellText, .take = TakeText, .choices = ListTexts}},
    {"Dispattr.Alignment", 4340, {TEXT, .enabled = HasOwnAlignment}},
    {"Dispattr.Autosize", 4341, {TEXT}},
    {"Dispattr.Backcolor", 4342, {TEXT}},
    {"Dispattr.DisplayExpression",
     4343,
     {TEXT, .take = TakeDisplayExpression, .press = EditDisplayExpression}},
    {"Dispattr.Font.CharSet", 4344, {TEXT}},
    {"Dispattr.Font.Escapement", 4345, {TEXT}},
    {"Dispattr.Font.Face", 4346, {TEXT}},
    {"Dispattr.Font.Family", 4347, {TEXT}},
    {"Dispattr.Font.Height", 4348, {TEXT, .enabled = HasOwnSize}},
    {"Dispattr.Font.Italic", 4349, {TEXT}},
    {"Dispattr.Font.Orientation", 4350, {TEXT}},
    {"Dispattr.Font.Pitch", 4351, {TEXT}},
    {"Dispattr.Font.Strikethrough", 4352, {TEXT}},
    {"Dispattr.Font.Underline", 4353, {TEXT}},
    {"Dispattr.Font.Weight", 4354, {TEXT}},
    {"Dispattr.Font.Width", 4355, {TEXT}},
    {"Dispattr.Format", 4356, {TEXT, .choices = ListFormats}},
    {"Dispattr.TextColor", 4357, {TEXT}},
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
bool TakeNamed(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    return WithChosen(item, row, [&value](const PZV_ITEM& chosen, const PZV_PROPERTY& shared) {
        return pzvTakeValue(chosen, shared, value);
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
            made.push_back({named.name, 0, {.tell = TellNamed, .take = TakeNamed}});
        return made;
    }();
    return rows;
}
