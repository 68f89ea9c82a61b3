#include "painter/parts/edit_style.h"

#include "engine/access/check_box.h"
#include "engine/iterator/edit_options.h"
#include "engine/iterator/edit_style.h"
#include "engine/source/written_order.h"

namespace {

// Whether the engine takes the control for the same without it.
bool IsNeedless(const zve::Attribute& attribute, const zve::Element& control) {
    if (attribute.property == zve::PropertyId("checkbox.threestates") &&
        !control.value("checkbox.other").empty())
        return false;  // which would make a third state
    const zve::PropertyRow* row = zve::propertyRow(attribute.property, control.section);
    return row && attribute.value == row->fallback && attribute.expression.empty() &&
           !zve::isAlwaysWritten(control.section, attribute.property);
}

}  // namespace

bool pzvIsOfEditStyle(zve::PropertyId property) {
    return zve::editStyleOf(property) || property == zve::PropertyId("edit.name") ||
           property == zve::PropertyId("accelerator");
}

void pzvWriteEditStyle(const PZV_EDITSTYLE& style, zve::Element& control) {
    pzvWriteWholeEditStyle(style, control);
    constexpr zve::PropertyId kNames[] = {"ddzv.name", "ddzv.displaycolumn", "ddzv.datacolumn"};
    for (const zve::PropertyId name : kNames)
        if (control.has(name) && control.value(name).empty()) control.set(name, "none");
    const zve::Element whole = control;
    std::erase_if(control.attributes, [&](const zve::Attribute& attribute) {
        return pzvIsOfEditStyle(attribute.property) && IsNeedless(attribute, whole);
    });
}

void pzvWriteWholeEditStyle(const PZV_EDITSTYLE& style, zve::Element& control) {
    ZVE_COLUMNATTRS attributes{};
    zve::readEditStyle(control, attributes);
    const int imeMode = attributes.imeMode;
    attributes = {};
    attributes.editStyle = style.style;
    attributes.childObjectName = style.childObject;
    attributes.displayColumn = style.displayColumn;
    attributes.dataColumn = style.dataColumn;
    attributes.spinRange = style.spinRange;
    attributes.editFormat = style.format;
    attributes.limit = style.limit;
    attributes.childWidthPercent = style.percentWidth;
    attributes.childLines = style.lines;
    attributes.focusRectangle = style.focusRectangle;
    attributes.imeMode = imeMode;
    zve::writeEditStyle(attributes, control);
    control.set("edit.name", style.name);
    control.set("accelerator", style.accelerator);
    if (style.style & kCheckBoxStyle) zve::readCodeTable(style.values, control);
}

PZV_EDITSTYLE pzvReadEditStyle(const zve::Element& control, const ZVE_COLUMN* column) {
    ZVE_COLUMNATTRS attributes{};
    zve::readEditStyle(control, attributes);
    PZV_EDITSTYLE style{.style = attributes.editStyle ? attributes.editStyle : kEditStyle,
                        .childObject = std::string(attributes.childObjectName),
                        .displayColumn = std::string(attributes.displayColumn),
                        .dataColumn = std::string(attributes.dataColumn),
                        .format = std::string(attributes.editFormat),
                        .spinRange = std::string(attributes.spinRange),
                        .name = std::string(control.value("edit.name")),
                        .focusRectangle = attributes.focusRectangle,
                        .percentWidth = attributes.childWidthPercent,
                        .limit = attributes.limit,
                        .accelerator = std::string(control.value("accelerator")),
                        .type = column ? column->type : static_cast<int>(zve::Type::String),
                        .lines = attributes.childLines};
    if (style.style & kCheckBoxStyle)
        style.values = zve::checkBoxValues(zve::withStates(control, column ? column->values : ""));
    else if (column)
        style.values = column->values;
    return style;
}
