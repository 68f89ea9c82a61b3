#include "painter/editing/erase.h"

#include <algorithm>
#include <set>

#include "painter/editing/column_map.h"
#include "painter/editing/suppressed.h"
#include "painter/editing/template_references.h"
#include "painter/object/messages.h"
#include "painter/object/names.h"
#include "painter/selection/selection.h"
#include "resources/texts.h"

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

struct Going {
    std::vector<PZV_CONTROLID> controls;
    std::set<std::string> names;
    zve::ColumnChanges unknown;  // names that expressions won't know any more
    bool hasGridColumns = false;
};

Going WhatGoes(const PZV_PAINTER& painter) {
    Going going;
    for (const PZV_CONTROL* control : pzvSelectedControls(painter)) {
        if (pzvIsWholeObject(painter, control->gob)) continue;
        going.controls.push_back(control->id);
        going.names.insert(control->name);
        going.hasGridColumns = going.hasGridColumns || control->gridColumn;
        if (control->kind == PZV_KIND::COMPUTE && !pzvIsColumnName(painter, control->name))
            going.unknown.names.emplace(control->name, "");
    }
    return going;
}

void Erase(PZV_PAINTER& painter, const Going& going) {
    pzvClearSelection(painter);
    for (const PZV_CONTROLID id : going.controls) pzvDeleteControl(painter, id);
    using enum zve::Section;
    SetIfOther(painter, SPARSE, "names", pzvKnownNames(painter, ValueOf(painter, SPARSE, "names")));
    ForgetInTemplates(painter, going.names);
}

// Of several that are selected together each one.
std::vector<const PZV_CONTROL*> ControlsIn(const PZV_PAINTER& painter, HGOB gob) {
    if (pzvKindOf(painter, gob) != PZV_KIND::SELECTION) return {pzvControlOf(painter, gob)};
    std::vector<const PZV_CONTROL*> controls;
    for (HGOB one = kxDrawGetGroupFirst(painter.surface, gob); one;
         one = kxDrawGetGroupNext(painter.surface, one))
        controls.push_back(pzvControlOf(painter, one));
    return controls;
}

// The column that shows a crosstab's result, where it is the only one.
bool IsNeeded(const PZV_PAINTER& painter, const PZV_CONTROL& control,
              const std::vector<const PZV_CONTROL*>& going) {
    const auto showsResult = [&](const PZV_CONTROL& other) {
        return other.kind == PZV_KIND::COLUMN && other.flag("crosstab.repeat") &&
               other.number("id") == control.number("id");
    };
    return showsResult(control) && std::ranges::none_of(painter.controls, [&](const auto& entry) {
               return showsResult(*entry.second) &&
                      std::ranges::find(going, entry.second.get()) == going.end();
           });
}

}  // namespace

bool pzvCanDeleteControl(const PZV_PAINTER& painter, HGOB gob) {
    if (!pzvControlOf(painter, gob)) return false;
    const std::vector<const PZV_CONTROL*> going = ControlsIn(painter, gob);
    const auto isNeeded = [&](const PZV_CONTROL* control) { return IsNeeded(painter, *control, going); };
    if (painter.style() != PZV_STYLE::CROSSTAB || std::ranges::none_of(going, isNeeded)) return true;
    pzvMessageFromId(painter, nullptr, MB_OK, texts::kCannotDeleteResultColumn);
    return false;
}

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
    const Going going = WhatGoes(painter);
    if (going.controls.empty()) return;
    const auto erase = [&] { Erase(painter, going); };
    std::vector<PZV_PLACEDCOLUMN> columns = ColumnsWithout(painter, going.controls);
    if (columns.size() < painter.object->source->object.tableColumnCount()) {
        pzvEdit(painter, PZVSTEP_DELETE, pzvAllTargets(painter), [&] {
            pzvChangeNames(painter, PZVSTEP_DELETE, going.unknown, erase);
            pzvSetTableColumns(painter, PZVSTEP_DELETE, std::move(columns));
        });
    } else if (going.hasGridColumns || !going.unknown.names.empty()) {
        // A grid's column takes others with it, and those beside it move up.
        pzvChangeNames(painter, PZVSTEP_DELETE, going.unknown, erase);
    } else {
        std::vector<PZV_TARGET> targets{PZV_DESIGN{}};
        targets.insert(targets.end(), going.controls.begin(), going.controls.end());
        pzvEdit(painter, PZVSTEP_DELETE, std::move(targets), erase);
    }
}
