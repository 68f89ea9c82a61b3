// A column's edit style, as the catalogue and the dialogs keep it, in the column's control.
#pragma once

#include "engine/iterator/iterator.h"
#include "engine/property/table.h"
#include "runtime/catalogue/catalogue.h"

// In place of the one that is there. Its code table is the table's matter, but for a check box.
void pzvWriteEditStyle(const PZV_EDITSTYLE& style, zve::Element& control);
// With what an object needn't say, too, such as each option that is off: for a control that runs with other
// ones.
void pzvWriteWholeEditStyle(const PZV_EDITSTYLE& style, zve::Element& control);
bool pzvIsOfEditStyle(zve::PropertyId property);
// The reverse, with the code table of the column that the control shows. One without a style has that of a
// plain field.
PZV_EDITSTYLE pzvReadEditStyle(const zve::Element& control, const ZVE_COLUMN* column);
