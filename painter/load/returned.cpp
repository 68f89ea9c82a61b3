#include "painter/load/returned.h"

#include <algorithm>

#include "engine/property/letter_case.h"
#include "painter/editing/edit.h"
#include "painter/parts/design.h"

namespace {

using zve::Attribute;
using zve::Element;

bool SaysTheSame(const Element& one, const Element& other) {
    const auto isSame = [](const Attribute& a, const Attribute& b) {
        return a.property == b.property && a.index == b.index && a.value == b.value &&
               a.expression == b.expression;
    };
    return one.section == other.section && std::ranges::equal(one.attributes, other.attributes, isSame) &&
           std::ranges::equal(one.children, other.children, SaysTheSame);
}

PZV_CONTROL* FindNamed(PZV_PAINTER& painter, std::string_view name) {
    const auto found = std::ranges::find_if(painter.controls, [name](const auto& entry) {
        return !name.empty() && zve::sameName(entry.second->name, name);
    });
    return found == painter.controls.end() ? nullptr : found->second.get();
}

PZV_SAVEDCONTROL ChangedBy(const PZV_PAINTER& painter, const PZV_CONTROL& control, const Element& returned) {
    PZV_SAVEDCONTROL changed = pzvSaveControl(painter, control);
    for (const Attribute& attribute : returned.attributes)
        if (attribute.property.known())
            changed.set(attribute.property, attribute.value, attribute.expression);
    changed.place.rect = pzvSaidPlace(painter, returned).rect;
    return changed;
}

// Nothing when anything else was changed.
std::optional<std::vector<PZV_SAVEDCONTROL>> ChangedControls(PZV_PAINTER& painter,
                                                             const zve::Object& returned) {
    const PZV_COMPILED design = pzvWrittenObject(painter);
    const std::vector<Element>& before = design->object.elements;
    if (before.size() != returned.elements.size()) return std::nullopt;
    std::vector<PZV_SAVEDCONTROL> changed;
    for (std::size_t i = 0; i < before.size(); ++i) {
        const Element& element = returned.elements[i];
        if (SaysTheSame(before[i], element)) continue;
        const bool isControl = zve::isControl(element.section) && element.section == before[i].section;
        const PZV_CONTROL* control =
            isControl ? FindNamed(painter, design->object.nameOfControl(before[i])) : nullptr;
        if (!control) return std::nullopt;
        changed.push_back(ChangedBy(painter, *control, element));
    }
    return changed;
}

// The lines between the columns of a grid go with the fields in the detail.
void Place(PZV_PAINTER& painter, const std::vector<PZV_SAVEDCONTROL>& changed) {
    std::vector<KXDRAW_COLUMNPLACE> columns = kxDrawGetColumns(painter.surface);
    for (const PZV_SAVEDCONTROL& control : changed) {
        const int right = kxDrawGetGobPlace(painter.surface, control.record.gob).rect.right;
        const auto column =
            std::ranges::find(columns, control.record.gridColumn, &KXDRAW_COLUMNPLACE::column);
        if (column != columns.end()) column->separator += control.place.rect.right - right;
        pzvPlaceControl(painter, control);
    }
    std::ranges::stable_sort(columns, {}, &KXDRAW_COLUMNPLACE::separator);
    kxDrawSetColumns(painter.surface, columns);
}

}  // namespace

bool pzvTakeReturnedControls(PZV_PAINTER& painter, const ZVE_OBJECT& object) {
    const auto changed = ChangedControls(painter, object.object);
    if (!changed) return false;
    std::vector<PZV_TARGET> targets{PZV_DESIGN{}};
    for (const PZV_SAVEDCONTROL& control : *changed) targets.emplace_back(control.record.id);
    pzvEdit(painter, PZVSTEP_CHANGE, std::move(targets), [&] { Place(painter, *changed); });
    return true;
}
