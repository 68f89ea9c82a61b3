#include "propmodel/rows/rows.h"

#include <algorithm>

#include "engine/iterator/edit_style.h"
#include "painter/selection/selection.h"

namespace {

struct KindTables {
    PZV_KIND kind;
    std::vector<PZV_PROPERTIES (*)()> tables;
};

const KindTables kKinds[] = {
    {PZV_KIND::TEXT, {pzvTextProperties, pzvFontProperties, pzvEscapementProperties}},
    {PZV_KIND::GROUPBOX, {pzvGroupBoxProperties, pzvFontProperties}},
    {PZV_KIND::BUTTON, {pzvButtonProperties, pzvFontProperties}},
    {PZV_KIND::BITMAP, {pzvBitmapProperties}},
    {PZV_KIND::COMPUTE, {pzvComputeProperties, pzvFontProperties, pzvEscapementProperties}},
    {PZV_KIND::COLUMN, {pzvColumnProperties, pzvFontProperties, pzvEscapementProperties}},
    {PZV_KIND::RECTANGLE, {pzvShapeProperties}},
    {PZV_KIND::ELLIPSE, {pzvShapeProperties}},
    {PZV_KIND::ROUNDRECTANGLE, {pzvShapeProperties, pzvCornerProperties}},
    {PZV_KIND::LINE, {pzvLineProperties}},
    {PZV_KIND::GRAPH,
     {pzvGraphProperties, pzvGraphDataProperties, pzvAxisProperties, pzvGraphTextProperties}},
    {PZV_KIND::REPORT, {pzvReportProperties}},
    {PZV_KIND::OLE, {pzvOleProperties}},
    {PZV_KIND::TABLEBLOB, {pzvBlobProperties}},
};

std::vector<PZV_PROPERTIES> TablesOf(const PZV_ITEM& item) {
    if (item.band) return {pzvBandProperties()};
    if (!item.control) return {pzvObjectProperties(), pzvStyleProperties(item.painter.style())};
    std::vector<PZV_PROPERTIES> tables =
        pzvTablesOf(item.control->kind, zve::editStyleOf(*item.control->source));
    // It fills the object, and shares its place and its rows with it.
    if (pzvIsWholeObject(item.painter, item.control->gob)) {
        tables[0] = pzvCommonProperties().first(1);
        tables[1] = {};
    }
    return tables;
}

}  // namespace

std::vector<PZV_PROPERTIES> pzvTablesOf(PZV_KIND kind, std::uint32_t editStyle) {
    std::vector<PZV_PROPERTIES> tables = {pzvCommonProperties(), pzvPlaceProperties()};
    const auto row = std::ranges::find(kKinds, kind, &KindTables::kind);
    if (row != std::end(kKinds))
        for (const auto table : row->tables) tables.push_back(table());
    if (kind == PZV_KIND::COLUMN) tables.push_back(pzvEditStyleProperties(editStyle));
    return tables;
}

std::vector<const PZV_PROPERTY*> pzvPropertiesOf(const PZV_ITEM& item) {
    std::vector<const PZV_PROPERTY*> rows;
    rows.reserve(64);
    for (const PZV_PROPERTIES table : TablesOf(item))
        for (const PZV_PROPERTY& row : table)
            if (!row.more.exists || row.more.exists(item)) rows.push_back(&row);
    return rows;
}

bool pzvStandsFree(const PZV_ITEM& item) {
    const bool isField = item.control->kind == PZV_KIND::COLUMN || item.control->kind == PZV_KIND::COMPUTE ||
                         item.control->kind == PZV_KIND::TEXT;
    const PZV_STYLE style = item.painter.style();
    return !isField || (style != PZV_STYLE::GRID && style != PZV_STYLE::CROSSTAB);
}

bool pzvHasOwnWidth(const PZV_ITEM& item) {
    return pzvStandsFree(item) || item.painter.style() != PZV_STYLE::CROSSTAB;
}
