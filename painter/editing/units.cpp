#include "painter/editing/units.h"

#include <algorithm>
#include <span>

#include "painter/editing/edit.h"

namespace {

using zve::Element;
using zve::PropertyId;
using zve::Section;

constexpr PropertyId kWidths[] = {"x",
                                  "width",
                                  "x1",
                                  "x2",
                                  "font.width",
                                  "pen.width",
                                  "ellipsewidth",
                                  "print.margin.left",
                                  "print.margin.right",
                                  "print.columns.width",
                                  "label.width",
                                  "label.columns.spacing",
                                  "label.ellipse_width"};
constexpr PropertyId kHeights[] = {"y",
                                   "height",
                                   "y1",
                                   "y2",
                                   "ellipseheight",
                                   "header.height",
                                   "trailer.height",
                                   "print.margin.top",
                                   "print.margin.bottom",
                                   "label.height",
                                   "label.rows.spacing",
                                   "label.ellipse_height"};

// The width of a web page's table is its own.
bool HasMeasures(Section section) {
    return section <= Section::GROUPBOX && section != Section::TABLE;
}

bool IsOneOf(std::span<const PropertyId> properties, PropertyId property) {
    return std::ranges::find(properties, property) != properties.end();
}

using Conversion = int (*)(HWND surface, int measure);

void Convert(HWND surface, Element& element, Conversion across, Conversion down) {
    if (!HasMeasures(element.section)) return;
    for (zve::Attribute& attribute : element.attributes) {
        const int value = zve::numberIn(attribute.value);
        const bool isAcross =
            IsOneOf(kWidths, attribute.property) || attribute.name().ends_with("font.width");
        // Fonts below 0 are in points.
        const bool isDown =
            IsOneOf(kHeights, attribute.property) || (attribute.name().ends_with("font.height") && value > 0);
        if (isAcross || isDown) attribute.value = std::to_string((isAcross ? across : down)(surface, value));
    }
}

}  // namespace

void pzvConvertMeasures(const PZV_PAINTER& painter, Element& element, int from, int to) {
    if (from == to) return;
    const HWND surface = painter.surface;
    kxDrawSetUnits(surface, from);
    Convert(surface, element, kxDrawGetLXtoPX, kxDrawGetLYtoPY);
    kxDrawSetUnits(surface, to);
    Convert(surface, element, kxDrawGetPXtoLX, kxDrawGetPYtoLY);
    kxDrawSetUnits(surface, painter.object->units);
}

void pzvChangeUnits(PZV_PAINTER& painter, int units) {
    const int former = painter.object->units;
    if (units == former) return;
    std::vector<PZV_CONTROL*> controls;
    for (const auto& [id, control] : painter.controls)
        if (control->source) controls.push_back(control.get());
    pzvEdit(painter, PZVSTEP_CHANGE, pzvAllTargets(painter), [&] {
        PZV_SAVEDDESIGN design = pzvSaveDesign(painter);
        zve::Object& object = design.change();
        for (Element& element : object.elements) pzvConvertMeasures(painter, element, former, units);
        object.need(Section::OBJECT).set("units", std::to_string(units));
        kxDrawSetUnits(painter.surface, units);
        pzvPlaceDesign(painter, design);
        for (const PZV_CONTROL* control : controls) {
            auto source = std::make_shared<Element>(*control->source);
            pzvConvertMeasures(painter, *source, former, units);
            PZV_SAVEDCONTROL saved = pzvSaveControl(painter, *control);
            saved.record.source = std::move(source);
            pzvPlaceControl(painter, saved);
        }
    });
}
