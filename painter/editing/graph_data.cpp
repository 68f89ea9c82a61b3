#include "painter/editing/graph_data.h"

#include <cstdlib>
#include <set>

#include "dialogs/presentation/graph_data.h"
#include "dialogs/presentation/graph_look.h"
#include "dialogs/presentation/graph_samples.h"
#include "engine/access/scope.h"
#include "looks/graph/graph.h"
#include "newobject/newobject.h"
#include "painter/editing/edit.h"

namespace {

// The label of the column from which the data is worked out, as a new graph says it. What comes from several
// columns is called as people have written it.
std::string LabelOf(const PZV_PAINTER& painter, std::string_view data) {
    if (data.starts_with("count(") && data.ends_with(" for graph)")) return "Number";
    const ZVE_OBJECT& design = *painter.object->source;
    std::string error;
    const auto expression = zve::Expression::compile(data, zve::ObjectScope(design), error);
    std::set<int> columns;
    for (const zve::Reference& name : expression ? expression->references() : std::vector<zve::Reference>())
        if (name.kind == zve::Reference::Kind::Column) columns.insert(name.index);
    if (columns.size() != 1) return std::string(data);
    const zve::Element& table = *design.object.first(zve::Section::TABLE);
    return zveLabelsOf(table)[static_cast<std::size_t>(*columns.begin() - 1)];
}

PZV_GRAPHDATA DataOf(const PZV_CONTROL& graph) {
    return {graph.number("graphtype"), graph.number("range"), std::string(graph.value("category")),
            std::string(graph.value("values")), std::string(graph.value("series"))};
}

// The texts that named the former data name the new one; all others stay.
void NameData(const PZV_PAINTER& painter, PZV_SAVEDCONTROL& graph, const PZV_GRAPHDATA& before) {
    struct Labels {
        std::string category, values;
        std::string title() const { return values + " by " + category; }
    };
    const PZV_GRAPHDATA data = DataOf(graph.record);
    const Labels former{LabelOf(painter, before.category), LabelOf(painter, before.values)};
    const Labels now{LabelOf(painter, data.category), LabelOf(painter, data.values)};
    const auto rename = [&](zve::PropertyId property, const std::string& from, const std::string& to) {
        if (!from.empty() && graph.record.value(property) == from) graph.set(property, to);
    };
    rename("title", former.title(), now.title());
    rename("category.label", former.category, now.category);
    rename("values.label", former.values, now.values);
}

void SayAxisEnds(const PZV_PAINTER& painter, PZV_SAVEDCONTROL& graph) {
    const ZVE_GRAPHATTRS attributes = zveGetGraphAttrs(painter.object->source.get(), *graph.record.source);
    auto complete = std::make_shared<ZVE_CONTROL>(*graph.record.source);
    zveSayAxisEnds(*complete, "series", attributes.seriesAxis.dataType);
    zveSayAxisEnds(*complete, "category", attributes.categoryAxis.dataType);
    zveSayAxisEnds(*complete, "values", attributes.valuesAxis.dataType);
    graph.record.source = std::move(complete);
}

// Otherwise nothing would tell one series from the other.
void NeedLegend(PZV_SAVEDCONTROL& graph) {
    if (!graph.record.value("series").empty() && !graph.record.number("legend"))
        graph.set("legend", std::to_string(kLegendBelow));
}

void SetData(const PZV_PAINTER& painter, PZV_SAVEDCONTROL& graph, const PZV_GRAPHDATA& data) {
    graph.set("graphtype", std::to_string(data.type));
    graph.set("range", std::to_string(data.range));
    graph.set("category", data.category);
    graph.set("values", data.values);
    if (data.series.empty())
        graph.unset("series");
    else
        graph.set("series", data.series);
    NeedLegend(graph);
    SayAxisEnds(painter, graph);
}

// What the dialogs change, as the source says it.
struct Look {
    zve::PropertyId property;
    std::string (*said)(const ZVE_GRAPH& graph);
};
constexpr Look kLooks[] = {
    {"title", [](const ZVE_GRAPH& graph) { return graph.title; }},
    {"graphtype", [](const ZVE_GRAPH& graph) { return std::to_string(pzvGraphTypeCode(graph.type)); }},
    {"legend", [](const ZVE_GRAPH& graph) { return std::to_string(graph.legend); }},
    {"category.label", [](const ZVE_GRAPH& graph) { return graph.axes[kCategoryAxis].label; }},
    {"values.label", [](const ZVE_GRAPH& graph) { return graph.axes[kValuesAxis].label; }},
    {"perspective", [](const ZVE_GRAPH& graph) { return std::to_string(graph.perspective); }},
    {"elevation", [](const ZVE_GRAPH& graph) { return std::to_string(graph.elevation); }},
    {"rotation", [](const ZVE_GRAPH& graph) { return std::to_string(graph.rotation); }},
    {"depth", [](const ZVE_GRAPH& graph) { return std::to_string(graph.depth); }},
};

void GiveLook(HWND surface, HGOB gob, const ZVE_GRAPH& before, const ZVE_GRAPH& after) {
    PZV_PAINTER* painter = pzvPainterOf(GetParent(surface));
    PZV_CONTROL* control = painter ? pzvControlOf(*painter, gob) : nullptr;
    if (!control) {
        *kxDrawGraphGetHandle(surface, gob) = after;
        return;
    }
    pzvEditControls(*painter, PZVSTEP_CHANGE, {control}, [&](PZV_SAVEDCONTROL& graph) {
        for (const auto& [property, said] : kLooks)
            if (said(before) != said(after)) graph.set(property, said(after));
    });
}

using Dialog = bool (*)(HWND owner, SIZE size, ZVE_GRAPH& graph);

bool Ask(HWND surface, HGOB gob, const RECT& rect, const Dialog& dialog, ZVE_GRAPH& graph) {
    const ZVE_GRAPH before = *kxDrawGraphGetHandle(surface, gob);
    const SIZE size{std::abs(rect.right - rect.left), std::abs(rect.bottom - rect.top)};
    // It can go while the dialog waits.
    if (!dialog(surface, size, graph) || !kxDrawGraphGetHandle(surface, gob)) return false;
    if (graph != before) GiveLook(surface, gob, before, graph);
    return true;
}

}  // namespace

std::optional<PZV_SAVEDCONTROL> pzvWithGraphData(const PZV_PAINTER& painter, PZV_SAVEDCONTROL graph) {
    const PZV_CONTROL& record = graph.record;
    const ZVE_GRAPH look =
        looks::graph::ReadGraph(*painter.object->source, *record.source, {painter.dpiX, painter.dpiY});
    const std::optional<PZV_GRAPHDATA> data = pzvGraphDataDialog(painter, look, DataOf(record));
    if (!data) return std::nullopt;
    SetData(painter, graph, *data);
    return graph;
}

void pzvSetGraphData(PZV_PAINTER& painter, PZV_CONTROL& graph, zve::PropertyId property,
                     const std::string& expression) {
    pzvEditControls(painter, PZVSTEP_CHANGE, {&graph}, [&](PZV_SAVEDCONTROL& changed) {
        const PZV_GRAPHDATA before = DataOf(changed.record);
        changed.set(property, expression);
        if (before.series.empty()) NeedLegend(changed);
        NameData(painter, changed, before);
    });
}

void pzvApplyGraphData(PZV_PAINTER& painter, HGOB gob, const PZV_WIZARDREQUEST& request) {
    PZV_SAVEDCONTROL graph = pzvSaveControl(painter, *pzvControlOf(painter, gob));
    const PZV_GRAPHDATA before = DataOf(graph.record);
    PZV_GRAPHDATA data = before;
    if (request.graphType) data.type = request.graphType;
    if (!request.graphCategory.empty()) data.category = request.graphCategory;
    if (!request.graphValues.empty()) data.values = request.graphValues;
    if (!request.graphSeries.empty()) data.series = request.graphSeries;
    SetData(painter, graph, data);
    NameData(painter, graph, before);
    if (!request.graphTitle.empty()) graph.set("title", request.graphTitle);
    pzvPlaceControl(painter, graph);
}

void pzvAskNewGraphData(PZV_PAINTER& painter, HGOB graph) {
    const PZV_SAVEDCONTROL before = pzvSaveControl(painter, *pzvControlOf(painter, graph));
    auto changed = pzvWithGraphData(painter, before);
    PZV_CONTROL* control = pzvControlOf(painter, graph);
    if (!changed || !control) return;
    NameData(painter, *changed, DataOf(before.record));
    pzvEditControls(painter, PZVSTEP_CHANGE, {control},
                    [&](PZV_SAVEDCONTROL& saved) { saved.record.source = changed->record.source; });
}

bool pzvAskGraphDefinition(HWND surface, HGOB gob, KXDRAW_GRAPHDLG& request) {
    ZVE_GRAPH graph = *kxDrawGraphGetHandle(surface, gob);
    if (!request.text.empty()) graph.title = request.text;
    if (!Ask(surface, gob, request.rect, pzvGraphDefinitionDialog, graph)) return false;
    request.text = graph.title;
    return true;
}

bool pzvAskGraph3DView(HWND surface, HGOB gob, KXDRAW_GRAPHDLG& request) {
    ZVE_GRAPH graph = *kxDrawGraphGetHandle(surface, gob);
    return Ask(surface, gob, request.rect, pzvGraph3DDialog, graph);
}
