#include "painter/editing/erase.h"

#include <algorithm>
#include <set>

#include "engine/iterator/lists.h"
#include "engine/property/letter_case.h"
#include "painter/editing/edit.h"
#include "painter/editing/suppressed.h"
#include "painter/editing/template_references.h"
#include "painter/selection/selection.h"

namespace {

// Computed fields can be sorted by, under their names.
std::string SortWithout(std::string_view sort, const std::vector<std::string>& gone) {
    std::vector<ZVE_SORTKEY> keys = zve::parseSort(sort);
    const auto isGone = [&](const ZVE_SORTKEY& key) {
        return std::ranges::any_of(
            gone, [&](const std::string& name) { return zve::sameName(name, key.expression); });
    };
    return std::erase_if(keys, isGone) ? zve::sortText(keys) : std::string(sort);
}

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
    std::vector<std::string> computes;
    std::set<std::string> names;
    bool hasColumns = false;
    for (const PZV_CONTROL* control : pzvSelectedControls(painter)) {
        if (pzvIsWholeObject(painter, control->gob)) continue;
        controls.push_back(control->id);
        names.insert(control->name);
        hasColumns = hasColumns || control->gridColumn;
        if (control->kind == PZV_KIND::COMPUTE) computes.push_back(control->name);
    }
    if (controls.empty()) return;
    // A column takes others with it, and those beside it move up.
    std::vector<PZV_TARGET> targets{PZV_DESIGN{}};
    targets.insert(targets.end(), controls.begin(), controls.end());
    pzvEdit(painter, PZVSTEP_DELETE, hasColumns ? pzvAllTargets(painter) : std::move(targets), [&] {
        pzvClearSelection(painter);
        for (const PZV_CONTROLID id : controls) pzvDeleteControl(painter, id);
        using enum zve::Section;
        SetIfOther(painter, TABLE, "sort", SortWithout(ValueOf(painter, TABLE, "sort"), computes));
        SetIfOther(painter, SPARSE, "names", pzvKnownNames(painter, ValueOf(painter, SPARSE, "names")));
        ForgetInTemplates(painter, names);
    });
}
