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

// By way of the surface's pixels, so that what is written says the same as what the surface tells.
void pzvChangeUnits(PZV_PAINTER& painter, int units) {
    if (units == painter.object->units) return;
    const HWND surface = painter.surface;
    std::vector<PZV_CONTROL*> controls;
    std::vector<std::shared_ptr<Element>> sources;
    for (const auto& [id, control] : painter.controls)
        if (control->source) {
            controls.push_back(control.get());
            sources.push_back(std::make_shared<Element>(*control->source));
            Convert(surface, *sources.back(), kxDrawGetLXtoPX, kxDrawGetLYtoPY);
        }
    pzvEdit(painter, PZVSTEP_CHANGE, pzvAllTargets(painter), [&] {
        PZV_SAVEDDESIGN design = pzvSaveDesign(painter);
        zve::Object& object = design.change();
        for (Element& element : object.elements) Convert(surface, element, kxDrawGetLXtoPX, kxDrawGetLYtoPY);
        kxDrawSetUnits(surface, units);
        for (Element& element : object.elements) Convert(surface, element, kxDrawGetPXtoLX, kxDrawGetPYtoLY);
        object.need(Section::OBJECT).set("units", std::to_string(units));
        pzvPlaceDesign(painter, design);
        for (std::size_t i = 0; i < controls.size(); ++i) {
            PZV_SAVEDCONTROL saved = pzvSaveControl(painter, *controls[i]);
            Convert(surface, *sources[i], kxDrawGetPXtoLX, kxDrawGetPYtoLY);
            saved.record.source = std::move(sources[i]);
            pzvPlaceControl(painter, saved);
        }
    });
}
