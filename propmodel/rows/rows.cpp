#include "propmodel/rows/rows.h"

#include <algorithm>

#include "engine/iterator/edit_style.h"
#include "painter/editing/change_text.h"
#include "painter/selection/selection.h"

namespace {

struct KindTables {
    PZV_KIND kind;
    const char* name;
    std::vector<PZV_PROPERTIES (*)()> tables;
};

const KindTables kKinds[] = {
    {PZV_KIND::TEXT, "Zevoform_text", {pzvTextProperties, pzvFontProperties, pzvEscapementProperties}},
    {PZV_KIND::GROUPBOX, "Zevoform_groupbox", {pzvGroupBoxProperties, pzvFontProperties}},
    {PZV_KIND::BUTTON, "Zevoform_button", {pzvButtonProperties, pzvFontProperties}},
    {PZV_KIND::BITMAP, "Zevoform_picture", {pzvBitmapProperties}},
    {PZV_KIND::COMPUTE,
     "Zevoform_computed",
     {pzvComputeProperties, pzvFontProperties, pzvEscapementProperties}},
    {PZV_KIND::COLUMN, "Zevoform_column", {pzvColumnProperties, pzvFontProperties, pzvEscapementProperties}},
    {PZV_KIND::RECTANGLE, "Zevoform_shapes", {pzvShapeProperties}},
    {PZV_KIND::ELLIPSE, "Zevoform_shapes", {pzvShapeProperties}},
    {PZV_KIND::ROUNDRECTANGLE, "Zevoform_shapes", {pzvShapeProperties, pzvCornerProperties}},
    {PZV_KIND::LINE, "Zevoform_line", {pzvLineProperties}},
    {PZV_KIND::GRAPH,
     "Zevoform_graph",
     {pzvGraphProperties, pzvGraphDataProperties, pzvAxisProperties, pzvGraphTextProperties,
      pzvNamedGraphProperties}},
    {PZV_KIND::REPORT, "Zevoform_report", {pzvReportProperties}},
    {PZV_KIND::OLE, "Zevoform_ole", {pzvOleProperties}},
    {PZV_KIND::TABLEBLOB, "Zevoform_dbblob", {pzvBlobProperties}},
};

std::vector<PZV_PROPERTIES> TablesOf(const PZV_ITEM& item) {
    if (item.band) return {pzvBandProperties()};
    if (!item.control) return {pzvObjectProperties(), pzvStyleProperties(item.painter.style())};
    std::vector<PZV_PROPERTIES> tables =
        pzvTablesOf(item.control->kind, zve::editStyleOf(*item.control->source));
    // It fills the object, and shares its place and its rows with it.
    if (!pzvIsOneOfMany(item)) {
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

std::string pzvTypeName(const PZV_ITEM& item) {
    if (item.band) return "Zevoform_band";
    if (!item.control) return "Zevoform_zv";
    return pzvTypeNameOf(item.control->kind, zve::editStyleOf(*item.control->source));
}

std::string pzvTypeNameOf(PZV_KIND kind, std::uint32_t editStyle) {
    if (kind != PZV_KIND::COLUMN) return std::ranges::find(kKinds, kind, &KindTables::kind)->name;
    switch (editStyle) {
        case kDropDownListStyle:
            return "Zevoform_esDDLB";
        case kDropDownChildStyle:
            return "Zevoform_esDDZV";
        case kCheckBoxStyle:
            return "Zevoform_esCheckbox";
        case kRadioButtonsStyle:
            return "Zevoform_esRadioButtons";
        case kEditMaskStyle:
            return "Zevoform_esMask";
        default:
            return "Zevoform_esEdit";
    }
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

bool pzvSetText(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& value) {
    pzvEdit(item.painter, PZVSTEP_CHANGE, {item.control->id},
            [&] { pzvRetype(item.painter, *item.control, value); });
    return true;
}

bool pzvIsOneOfMany(const PZV_ITEM& item) {
    return !pzvIsWholeObject(item.painter, item.control->gob);
}

void pzvListGroups(const PZV_ITEM& item, IKX_ChoiceList& list) {
    for (std::size_t i = 1; i <= item.painter.object->groups.size(); ++i)
        list.AddItem("Group " + std::to_string(i) + "\t" + std::to_string(i), false);
}
