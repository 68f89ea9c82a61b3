#include "painter/parts/edit_style.h"

#include "engine/access/check_box.h"
#include "engine/iterator/edit_options.h"
#include "engine/iterator/edit_style.h"

void pzvWriteEditStyle(const PZV_EDITSTYLE& style, zve::Element& control) {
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
