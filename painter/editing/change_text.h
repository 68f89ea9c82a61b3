// What a control says: a text, a graph's title, a picture's file.
#pragma once

#include <string>

#include "painter/object/painter.h"

// A control that shows it becomes as large as that. To be called within an edit of the control.
void pzvRetype(PZV_PAINTER& painter, const PZV_CONTROL& control, const std::string& text);
// After another font: whatever shows a text of its own gets the room for it. To be called likewise.
void pzvFitToText(const PZV_PAINTER& painter, const PZV_CONTROL& control);
