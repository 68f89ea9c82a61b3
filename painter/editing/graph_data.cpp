#include "painter/editing/graph_data.h"

#include "dialogs/presentation/graph_data.h"
#include "looks/graph/graph.h"
#include "painter/editing/edit.h"

std::optional<PZV_SAVEDCONTROL> pzvWithGraphData(const PZV_PAINTER& painter, PZV_SAVEDCONTROL graph) {
    constexpr const char* kBelow = "4";
    const PZV_CONTROL& record = graph.record;
    const ZVE_GRAPH look =
        looks::graph::ReadGraph(*painter.object->source, *record.source, {painter.dpiX, painter.dpiY});
    const PZV_GRAPHDATA before{record.number("graphtype"), record.number("range"),
                               std::string(record.value("category")), std::string(record.value("values")),
                               std::string(record.value("series"))};
    const std::optional<PZV_GRAPHDATA> data = pzvGraphDataDialog(painter, look, before);
    if (!data) return std::nullopt;
    graph.set("graphtype", std::to_string(data->type));
    graph.set("range", std::to_string(data->range));
    graph.set("category", data->category);
    graph.set("values", data->values);
    if (data->series.empty()) {
        graph.unset("series");
    } else {
        graph.set("series", data->series);
        // Otherwise nothing would tell one from the other.
        if (!record.number("legend")) graph.set("legend", kBelow);
    }
    return graph;
}

void pzvAskGraphData(PZV_PAINTER& painter, HGOB graph) {
    const auto changed = pzvWithGraphData(painter, pzvSaveControl(painter, *pzvControlOf(painter, graph)));
    PZV_CONTROL* control = pzvControlOf(painter, graph);
    if (changed && control)
        pzvEditControls(painter, PZVSTEP_CHANGE, {control},
                        [&](PZV_SAVEDCONTROL& saved) { saved.record.source = changed->record.source; });
}
