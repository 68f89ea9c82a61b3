// A column's edit style, as the catalogue and the dialogs keep it, in the column's control.
#pragma once

#include "engine/object/model.h"
#include "runtime/catalogue/catalogue.h"

// In place of the one that is there. Its code table is the table's matter, but for a check box.
void pzvWriteEditStyle(const PZV_EDITSTYLE& style, zve::Element& control);
