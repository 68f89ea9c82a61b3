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

struct OfTheRows {
    zve::Section section;
    zve::PropertyId property;
};
// What a person chooses for the rows that he looks at, and not for the design.
constexpr OfTheRows kOfTheRows[] = {{zve::Section::OBJECT, "print.printername"},
                                    {zve::Section::OBJECT, "print.paper.size"},
                                    {zve::Section::OBJECT, "print.paper.source"},
                                    {zve::Section::OBJECT, "print.orientation"},
                                    {zve::Section::OBJECT, "print.collate"},
                                    {zve::Section::TABLE, "filter"},
                                    {zve::Section::TABLE, "sort"}};

void CopyFrom(const Element* design, Element& returned, zve::PropertyId property) {
    if (const Attribute* said = design ? design->attribute(property) : nullptr)
        returned.set(property, said->value, said->expression);
    else
        returned.unset(property);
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

struct Changed {
    std::vector<PZV_SAVEDCONTROL> controls;
    std::optional<int> detailHeight;  // in report units
};

// The rows of a grid have another height, and with them its detail. Nothing: it is different otherwise.
std::optional<int> HeightOfRows(const Element& before, const Element& returned) {
    constexpr zve::PropertyId kHeight = "height";
    if (before.section != zve::Section::DETAIL) return std::nullopt;
    Element lower = returned;
    CopyFrom(&before, lower, kHeight);
    return SaysTheSame(before, lower) ? std::optional(static_cast<int>(returned.number(kHeight)))
                                      : std::nullopt;
}

// Nothing when anything else was changed.
std::optional<Changed> ChangesIn(PZV_PAINTER& painter, const zve::Object& returned) {
    const PZV_COMPILED design = pzvWrittenObject(painter);
    const std::vector<Element>& before = design->object.elements;
    if (before.size() != returned.elements.size()) return std::nullopt;
    Changed changed;
    for (std::size_t i = 0; i < before.size(); ++i) {
        const Element& element = returned.elements[i];
        if (SaysTheSame(before[i], element)) continue;
        if (const auto height = HeightOfRows(before[i], element)) {
            changed.detailHeight = height;
            continue;
        }
        const bool isControl = zve::isControl(element.section) && element.section == before[i].section;
        const PZV_CONTROL* control =
            isControl ? FindNamed(painter, design->object.nameOfControl(before[i])) : nullptr;
        if (!control) return std::nullopt;
        changed.controls.push_back(ChangedBy(painter, *control, element));
    }
    return changed;
}

void PlaceDetail(PZV_PAINTER& painter, int height) {
    PZV_SAVEDDESIGN design = pzvSaveDesign(painter);
    const auto detail = std::ranges::find(design.bands, painter.object->detail);
    design.bandHeights.at(static_cast<std::size_t>(detail - design.bands.begin())) =
        kxDrawGetLYtoPY(painter.surface, height);
    pzvPlaceDesign(painter, design);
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

PZV_COMPILED pzvReturnedDesign(const PZV_PAINTER& painter, const ZVE_OBJECT& object) {
    PZV_COMPILED returned(zveCopyObject(&object));
    const zve::Object& design = painter.object->source->object;
    returned->object.savedRows = design.savedRows;
    for (const auto& [section, property] : kOfTheRows)
        if (Element* element = returned->object.first(section))
            CopyFrom(design.first(section), *element, property);
    return returned;
}

bool pzvLoadReturnedControls(PZV_PAINTER& painter, const ZVE_OBJECT& object) {
    const auto changed = ChangesIn(painter, object.object);
    if (!changed) return false;
    std::vector<PZV_TARGET> targets{PZV_DESIGN{}};
    for (const PZV_SAVEDCONTROL& control : changed->controls) targets.emplace_back(control.record.id);
    pzvEdit(painter, texts::kPreviewLayoutStep, std::move(targets), [&] {
        Place(painter, changed->controls);
        if (changed->detailHeight) PlaceDetail(painter, *changed->detailHeight);
    });
    return true;
}
