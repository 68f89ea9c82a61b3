#include "propmodel/graph_parts.h"

#include "surface/objects.h"

const ZVE_GRAPH& pzvGraphOf(const PZV_ITEM& item) {
    return *kxDrawGraphGetHandle(item.painter.surface, item.control->gob);
}

ZVE_AXIS pzvChosenAxis(const PZV_ITEM& item) {
    return item.chosen.axis == "series"     ? kSeriesAxis
           : item.chosen.axis == "category" ? kCategoryAxis
                                            : kValuesAxis;
}

const char* pzvGraphTextPrefix(int part) {
    constexpr const char* kTexts[kGraphPartCount] = {
        "",        "title.",    "series.label", "category.label", "values.label",
        "series.", "category.", "values.",      "legend.",        "pie."};
    return kTexts[part];
}

zve::PropertyId pzvPartProperty(const PZV_ITEM& item, const PZV_PROPERTY& row) {
    const std::string name(row.name);
    if (row.more.part == PZV_GRAPHPART::TEXT)
        return zve::findProperty(pzvGraphTextPrefix(item.chosen.graphText) + name);
    const ZVE_AXIS axis = pzvChosenAxis(item);
    const std::string prefix = item.chosen.axis + ".";
    // Values stand in the order of their categories.
    if (name == "Sort" && axis == kValuesAxis) return "category.sort";
    if (pzvIsMoment(pzvGraphOf(item).axes[axis].dataType)) {
        if (name == "MaximumValue") return zve::findProperty(prefix + "maxvaldatetime");
        if (name == "MinimumValue") return zve::findProperty(prefix + "minvaldatetime");
    }
    return zve::findProperty(prefix + name);
}
