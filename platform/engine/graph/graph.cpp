#include "engine/graph/graph.h"

#include <algorithm>

#include "engine/format/calendar.h"
#include "engine/format/date_reading.h"
#include "engine/format/display_format.h"
#include "engine/format/written_value.h"

namespace {

bool inRange(int part) {
    return part >= 0 && part < kGraphPartCount;
}

bool showsDates(const ZVE_GRAPHAXIS& axis) {
    return axis.dataType >= int(zve::Type::DateTime) && axis.dataType <= int(zve::Type::Time);
}

std::string endText(const ZVE_GRAPHAXIS& axis, double number, const std::optional<zve::DateTime>& moment) {
    if (!showsDates(axis)) return zve::plainText(number);
    if (!moment) return {};
    if (axis.dataType == int(zve::Type::Date)) return zve::plainText(moment->date);
    if (axis.dataType == int(zve::Type::Time)) return zve::plainText(moment->time);
    return zve::plainText(*moment);
}

// One end of an axis, read from what the user typed.
struct End {
    double number = 0;
    std::optional<zve::DateTime> moment;
};

std::optional<End> readEnd(const ZVE_GRAPHAXIS& axis, std::string_view text) {
    End end;
    if (text.empty()) return end;
    if (!showsDates(axis)) {
        const std::optional<double> number = zve::toDouble(zve::parseNumber(text));
        if (!number) return std::nullopt;
        end.number = *number;
        return end;
    }
    using enum zve::DateTimeKind;
    const zve::DateTimeKind kind = axis.dataType == int(zve::Type::Date)   ? Date
                                   : axis.dataType == int(zve::Type::Time) ? Time
                                                                           : DateTime;
    if (zve::parseDateTime(text, kind, end.moment.emplace()) != zve::DateTimeError::None) return std::nullopt;
    return end;
}

}  // namespace

std::unique_ptr<ZVE_GRAPH> zveGraphCreate(int type) {
    auto graph = std::make_unique<ZVE_GRAPH>();
    graph->type = type;
    constexpr int kUpwards = 900;
    graph->texts[kGraphAxisLabels + kValuesAxis].font.escapement = kUpwards;
    return graph;
}

std::unique_ptr<ZVE_GRAPH> zveGraphCopy(const ZVE_GRAPH& graph) {
    return std::make_unique<ZVE_GRAPH>(graph);
}

bool zveGraphIs3D(const ZVE_GRAPH& graph) {
    constexpr int kTypes[] = {2, 3, 5, 7, 8, 10, 14, 15, 16};
    return std::ranges::find(kTypes, graph.type) != std::end(kTypes);
}

int zveGraphGetLegendItemCount(const ZVE_GRAPH& graph) {
    const int values = static_cast<int>(graph.values.size());
    return graph.useSeries ? std::max(values, 1) : values > 1 ? values : 0;
}

const ZVE_DISPATTR& zveGraphGetDispAttr(const ZVE_GRAPH& graph, int part) {
    return graph.texts[inRange(part) ? part : kGraphGeneral];
}

void zveGraphSetDispAttr(ZVE_GRAPH& graph, int part, ZVE_DISPATTR attributes) {
    if (inRange(part)) graph.texts[part] = std::move(attributes);
}

std::string zveGraphGetAxisMinText(const ZVE_GRAPH& graph, ZVE_AXIS axis) {
    const ZVE_GRAPHAXIS& of = graph.axes[axis];
    return endText(of, of.minimumValue, of.minValDateTime);
}

std::string zveGraphGetAxisMaxText(const ZVE_GRAPH& graph, ZVE_AXIS axis) {
    const ZVE_GRAPHAXIS& of = graph.axes[axis];
    return endText(of, of.maximumValue, of.maxValDateTime);
}

bool zveGraphSetAxisRange(ZVE_GRAPH& graph, ZVE_AXIS axis, std::string_view minimum,
                          std::string_view maximum) {
    ZVE_GRAPHAXIS& of = graph.axes[axis];
    const std::optional<End> low = readEnd(of, minimum);
    const std::optional<End> high = readEnd(of, maximum);
    if (!low || !high) return false;
    of.minimumValue = low->number;
    of.minValDateTime = low->moment;
    of.maximumValue = high->number;
    of.maxValDateTime = high->moment;
    return true;
}
