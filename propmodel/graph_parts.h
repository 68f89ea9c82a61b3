// Which of a graph's attributes a shared row stands for.
#pragma once

#include "engine/graph/graph.h"
#include "propmodel/property.h"

const ZVE_GRAPH& pzvGraphOf(const PZV_ITEM& item);
ZVE_AXIS pzvChosenAxis(const PZV_ITEM& item);
const char* pzvGraphTextPrefix(int part);  // "title.", "series.label"
zve::PropertyId pzvPartProperty(const PZV_ITEM& item, const PZV_PROPERTY& row);

// Dates and times, which limits are kept apart for.
constexpr bool pzvIsMoment(int dataType) {
    return dataType >= int(zve::Type::DateTime) && dataType <= int(zve::Type::Time);
}
