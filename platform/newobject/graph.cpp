#include <algorithm>

#include "newobject/newobject.h"
#include "newobject/styles.h"

namespace newobject {

using zve::Element;
using zve::Section;

namespace {

// ---- What a graph shows first ----

struct Chart {
    std::string category;
    zve::Type categoryType = zve::Type::None;
    std::string categoryLabel;
    std::string values;
    std::string valuesLabel;
};

// A table's first text names its rows; what they have in common comes later.
const Column* CategoryOf(const Draft& draft) {
    const Column* found = nullptr;
    int texts = 0;
    for (const Column& column : draft.columns()) {
        if (!column.isShown || column.isKey || IsNumber(column) || IsLong(column)) continue;
        found = &column;
        if (++texts == 2) break;
    }
    return found;
}

// What a SELECT has counted itself stands behind what it counted by.
bool IsCounted(const Column& column) {
    return IsNumber(column) && !column.isStored && !column.isReckoned &&
           column.dbName.find('.') == std::string::npos;
}

// Some databases have years as decimals, too.
bool IsReckonedWhole(const Column& column) {
    return column.isReckoned && column.type == zve::Type::Decimal && !column.decimals;
}

const Column* AmountOf(const Draft& draft, const Column* category) {
    const std::vector<Column>& columns = draft.columns();
    const auto find = [&](auto from, auto end, const auto& isAmount) -> const Column* {
        const auto found = std::find_if(from, end, [&](const Column& column) {
            return &column != category && !IsReckonedWhole(column) && isAmount(column);
        });
        return found == end ? nullptr : &*found;
    };
    for (const auto& isAmount : {IsTotalled, IsAmount})
        if (const Column* found = find(columns.begin(), columns.end(), isAmount)) return found;
    return find(columns.rbegin(), columns.rend(), IsCounted);
}

Chart ChartOf(const Draft& draft) {
    Chart chart;
    if (draft.columns().empty()) return chart;
    const Column* category = CategoryOf(draft);
    if (!category) category = &draft.columns()[0];
    chart.category = category->name;
    chart.categoryType = category->type;
    chart.categoryLabel = category->label;
    const Column* amount = AmountOf(draft, category);
    // Counting the category itself would leave out the rows that have none.
    chart.values = amount ? "sum(" + amount->name + " for graph)" : "count(1 for graph)";
    chart.valuesLabel = amount ? amount->label : "Number";
    return chart;
}

struct Setting {
    std::string_view name;
    std::string_view value;
};

constexpr Setting kAxis[] = {
    {"autoscale", "1"},  {"displayeverynlabels", "0"}, {"droplines", "0"},
    {"frame", "1"},      {"majordivisions", "0"},      {"majorgridline", "0"},
    {"majortic", "3"},   {"minordivisions", "0"},      {"minorgridline", "0"},
    {"minortic", "1"},   {"originline", "1"},          {"primaryline", "1"},
    {"roundto", "0"},    {"roundtounit", "0"},         {"scaletype", "1"},
    {"scalevalue", "1"}, {"secondaryline", "0"},       {"shadebackedge", "0"},
};

constexpr Setting kText[] = {
    {"backcolor", kTransparent}, {"alignment", "0"},          {"autosize", "1"},
    {"font.escapement", "0"},    {"font.italic", "0"},        {"font.orientation", "0"},
    {"font.underline", "0"},     {"font.strikethrough", "0"}, {"format", "[general]"},
};

void Set(Element& graph, const std::string& name, std::string value) {
    graph.set(zve::findProperty(name), std::move(value));
}

// Each text of a graph has display attributes of its own.
void SetLook(Element& graph, const Element& look, const std::string& text, std::string_view height,
             std::string_view weight) {
    const std::string prefix = text + "dispattr.";
    for (const char* name : {"font.face", "font.family", "font.pitch", "font.charset"})
        Set(graph, prefix + name, std::string(look.value(zve::findProperty(name))));
    Set(graph, prefix + "font.height", std::string(height));
    Set(graph, prefix + "font.weight", std::string(weight));
    Set(graph, prefix + "textcolor", std::string(look.value("color")));
    for (const Setting& setting : kText)
        Set(graph, prefix + std::string(setting.name), std::string(setting.value));
}

void SetAxis(Element& graph, const Element& look, const std::string& axis) {
    for (const Setting& setting : kAxis)
        Set(graph, axis + '.' + std::string(setting.name), std::string(setting.value));
    const std::string_view height = look.value("font.height");
    SetLook(graph, look, axis + '.', height, "400");
    SetLook(graph, look, axis + ".label", height, kBold);
    Set(graph, axis + ".labeldispattr.alignment", "2");
}

}  // namespace

void LayGraph(Draft& draft) {
    const Chart chart = ChartOf(draft);
    Element& graph = draft.control(Section::GRAPH, "background", "gr_1", kWhole);
    zveDressGraph(graph, draft.textLook());
    graph.set("sizetodisplay", "1");
    graph.set("category", chart.category);
    graph.set("values", chart.values);
    const std::string title = draft.title();
    graph.set("title", title.empty() ? chart.valuesLabel + " by " + chart.categoryLabel : title);
    if (!chart.categoryLabel.empty()) graph.set("category.label", chart.categoryLabel);
    if (!chart.valuesLabel.empty()) graph.set("values.label", chart.valuesLabel);
    zveSayAxisEnds(graph, "category", int(chart.categoryType));
    zveSayAxisEnds(graph, "values", int(zve::Type::Number));
    LayNoBands(draft);
    SetProcessing(draft, Processing::Graph);
}

}  // namespace newobject

void zveDressGraph(zve::Element& graph, const zve::Element& text) {
    using namespace newobject;
    constexpr std::string_view kTitleHeight = "-14";
    const std::string_view height = text.value("font.height");
    graph.set("graphtype", "7");
    graph.set("color", std::string(text.value("color")));
    graph.set("backcolor", "16777215");
    graph.set("shadecolor", "14077640");
    graph.set("spacing", "100");
    graph.set("depth", "100");
    graph.set("elevation", "20");
    graph.set("perspective", "2");
    graph.set("rotation", "-20");
    graph.set("legend", "0");
    SetLook(graph, text, "title.", kTitleHeight, kBold);
    graph.set("title.dispattr.alignment", "2");
    SetLook(graph, text, "legend.", height, "400");
    for (const char* axis : {"series", "category", "values"}) SetAxis(graph, text, axis);
    graph.set("series.sort", "0");
    graph.set("category.sort", "1");
    graph.set("values.majorgridline", "3");
    graph.set("values.labeldispattr.font.escapement", "900");
    graph.set("values.labeldispattr.font.orientation", "900");
}

void zveDressPieLabels(zve::Element& graph) {
    constexpr long kPies[] = {13, 17};
    constexpr std::string_view kLegend = "legend.dispattr.";
    if (std::ranges::find(kPies, graph.number("graphtype")) == std::end(kPies)) return;
    for (const zve::Attribute& said : std::vector(graph.attributes)) {
        if (!said.name().starts_with(kLegend)) continue;
        const zve::PropertyId label =
            zve::findProperty("pie.dispattr." + std::string(said.name().substr(kLegend.size())));
        if (!graph.has(label)) graph.set(label, said.value, said.expression);
    }
}

void zveSayAxisEnds(zve::Element& graph, const std::string& axis, int type) {
    using enum zve::Type;
    const auto shown = static_cast<zve::Type>(type);
    const bool isMoment = shown == Date || shown == Time || shown == DateTime;
    const auto say = [&](const char* end, bool isItsEnd, const char* usual) {
        const zve::PropertyId property = zve::findProperty(axis + '.' + end);
        if (!isItsEnd)
            graph.unset(property);
        else if (!graph.has(property))
            graph.set(property, usual);
    };
    for (const char* end : {"maximumvalue", "minimumvalue"}) say(end, zve::isNumeric(shown), "0");
    for (const char* end : {"maxvaldatetime", "minvaldatetime"}) say(end, isMoment, "");
}
