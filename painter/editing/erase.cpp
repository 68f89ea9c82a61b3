#include "painter/editing/erase.h"

#include <algorithm>
#include <set>

#include "engine/property/letter_case.h"
#include "painter/editing/column_map.h"
#include "painter/editing/suppressed.h"
#include "painter/editing/template_references.h"
#include "painter/selection/selection.h"

namespace {

void SetIfOther(PZV_PAINTER& painter, zve::Section section, zve::PropertyId property,
                const std::string& value) {
    const zve::Element* element = painter.object->source->object.first(section);
    if (!element || element->value(property) == value) return;
    PZV_SAVEDDESIGN saved = pzvSaveDesign(painter);
    saved.change().first(section)->set(property, value);
    pzvPlaceDesign(painter, saved);
}

std::string_view ValueOf(const PZV_PAINTER& painter, zve::Section section, zve::PropertyId property) {
    const zve::Element* element = painter.object->source->object.first(section);
    return element ? element->value(property) : std::string_view();
}

// A name that the table has, too, still says something there.
void ForgetInTemplates(PZV_PAINTER& painter, const std::set<std::string>& gone) {
    const zve::Object& object = painter.object->source->object;
    const zve::Element* present = object.first(zve::Section::EXPORT_XML);
    if (!present) return;
    zve::Element section = *present;
    const auto forget = [&](const std::string& text, const zve::Use&) {
        return gone.contains(text) && !object.columnNumber(text) ? zve::commentedOut(text) : text;
    };
    if (!pzvRewriteTemplates(painter, section, forget)) return;
    pzvEditDesign(painter, PZVSTEP_DELETE,
                  [&](zve::Object& changed) { *changed.first(zve::Section::EXPORT_XML) = section; });
}

bool IsColumn(const PZV_PAINTER& painter, std::string_view name) {
    return std::ranges::any_of(painter.object->table.columns, [&](const PZV_TABLECOLUMN& column) {
        return zve::sameName(column.name, name);
    });
}

// The column that brings a large object is there for its control alone.
std::vector<PZV_PLACEDCOLUMN> ColumnsWithout(const PZV_PAINTER& painter,
                                             const std::vector<PZV_CONTROLID>& gone) {
    std::set<int> brought, shown;
    for (const auto& [id, control] : painter.controls)
        if (control->kind == PZV_KIND::TABLEBLOB)
            (std::ranges::find(gone, id) == gone.end() ? shown : brought).insert(control->number("id"));
    std::vector<PZV_PLACEDCOLUMN> columns = pzvTableColumns(painter);
    std::erase_if(columns, [&](const PZV_PLACEDCOLUMN& column) {
        return brought.contains(column.former) && !shown.contains(column.former) &&
               column.element.value("type") == "blob";
    });
    return columns;
}

}  // namespace

void pzvDeleteControl(PZV_PAINTER& painter, PZV_CONTROLID id) {
    const PZV_CONTROL* control = pzvFindControl(painter, id);
    if (!control) return;
    const HGRIDCOLUMN column = control->gridColumn;
    pzvDropControl(painter, id);
    if (!column) return;
    kxDrawColumnDelete(painter.surface, column, true, [&painter](HGOB gone) {
        if (PZV_CONTROL* other = pzvControlOf(painter, gone)) pzvFreeControl(painter, *other);
    });
}

void pzvDeleteSelected(PZV_PAINTER& painter) {
    std::vector<PZV_CONTROLID> controls;
    std::set<std::string> names;
    zve::ColumnChanges unknown;  // names that expressions know
    bool hasColumns = false;
    for (const PZV_CONTROL* control : pzvSelectedControls(painter)) {
        if (pzvIsWholeObject(painter, control->gob)) continue;
        controls.push_back(control->id);
        names.insert(control->name);
        hasColumns = hasColumns || control->gridColumn;
        if (control->kind == PZV_KIND::COMPUTE && !IsColumn(painter, control->name))
            unknown.names.emplace(control->name, "");
    }
    if (controls.empty()) return;
    const auto erase = [&] {
        pzvClearSelection(painter);
        for (const PZV_CONTROLID id : controls) pzvDeleteControl(painter, id);
        using enum zve::Section;
        SetIfOther(painter, SPARSE, "names", pzvKnownNames(painter, ValueOf(painter, SPARSE, "names")));
        ForgetInTemplates(painter, names);
    };
    std::vector<PZV_PLACEDCOLUMN> columns = ColumnsWithout(painter, controls);
    const bool losesColumns = columns.size() < painter.object->source->object.tableColumnCount();
    // A grid's column takes others with it, and those beside it move up.
    if (!losesColumns && (hasColumns || !unknown.names.empty()))
        return pzvChangeNames(painter, PZVSTEP_DELETE, unknown, erase);
    std::vector<PZV_TARGET> targets{PZV_DESIGN{}};
    targets.insert(targets.end(), controls.begin(), controls.end());
    pzvEdit(painter, PZVSTEP_DELETE, losesColumns ? pzvAllTargets(painter) : std::move(targets), [&] {
        if (!losesColumns) return erase();
        pzvChangeNames(painter, PZVSTEP_DELETE, unknown, erase);
        pzvSetTableColumns(painter, PZVSTEP_DELETE, std::move(columns));
    });
}
