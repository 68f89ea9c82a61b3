#include "painter/editing/units.h"

#include <algorithm>
#include <cmath>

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

struct Scale {
    double x, y;  // units to the inch
};
Scale ScaleOf(const PZV_PAINTER& painter, int units) {
    switch (units) {
        case 0:
            return {3072.0 / 7, 384};
        case 1:
            return {double(painter.dpiX), double(painter.dpiY)};
        case 2:
            return {1000, 1000};
        default:
            return {2540, 2540};
    }
}

// The width of a web page's table is its own.
bool HasMeasures(Section section) {
    return section <= Section::GROUPBOX && section != Section::TABLE;
}

void Convert(Element& element, const Scale& factor) {
    if (!HasMeasures(element.section)) return;
    const auto scale = [](zve::Attribute& attribute, double by) {
        attribute.value = std::to_string(std::lround(zve::numberIn(attribute.value) * by));
    };
    for (zve::Attribute& attribute : element.attributes)
        if (std::ranges::find(kWidths, attribute.property) != std::end(kWidths))
            scale(attribute, factor.x);
        else if (std::ranges::find(kHeights, attribute.property) != std::end(kHeights))
            scale(attribute, factor.y);
        // Others are in points.
        else if (attribute.name().ends_with("font.height") && zve::numberIn(attribute.value) > 0)
            scale(attribute, factor.y);
}

}  // namespace

void pzvChangeUnits(PZV_PAINTER& painter, int units) {
    if (units == painter.object->units) return;
    const Scale from = ScaleOf(painter, painter.object->units), to = ScaleOf(painter, units);
    const Scale factor{to.x / from.x, to.y / from.y};
    std::vector<PZV_CONTROL*> controls;
    for (const auto& [id, control] : painter.controls)
        if (control->source) controls.push_back(control.get());
    pzvEdit(painter, PZVSTEP_CHANGE, {}, [&] {
        pzvEditDesign(painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
            for (Element& element : object.elements) Convert(element, factor);
            object.need(Section::OBJECT).set("units", std::to_string(units));
        });
        pzvEditControls(painter, PZVSTEP_CHANGE, controls, [&](PZV_SAVEDCONTROL& control) {
            auto converted = std::make_shared<Element>(*control.record.source);
            Convert(*converted, factor);
            control.record.source = std::move(converted);
        });
    });
}
