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

Chart ChartOf(const Draft& draft) {
    Chart chart;
    if (draft.columns().empty()) return chart;
    const Column* category = CategoryOf(draft);
    if (!category) category = &draft.columns()[0];
    chart.category = category->name;
    chart.categoryLabel = category->label;
    auto amount = std::ranges::find_if(draft.columns(), IsTotalled);
    if (amount == draft.columns().end()) amount = std::ranges::find_if(draft.columns(), IsAmount);
    const bool isSum = amount != draft.columns().end();
    chart.values = isSum ? "sum(" + amount->name + " for graph)" : "count(" + category->name + " for graph)";
    chart.valuesLabel = isSum ? amount->label : "Number";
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
    Set(graph, prefix + "autosize", "1");
    Set(graph, prefix + "backcolor", std::string(kTransparent));
    Set(graph, prefix + "textcolor", std::string(look.value("color")));
    Set(graph, prefix + "format", "[general]");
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
    SetLook(graph, text, "pie.", height, "400");
    for (const char* axis : {"series", "category", "values"}) SetAxis(graph, text, axis);
    graph.set("category.sort", "1");
    graph.set("values.majorgridline", "3");
    graph.set("values.labeldispattr.font.escapement", "900");
    graph.set("values.labeldispattr.font.orientation", "900");
}
