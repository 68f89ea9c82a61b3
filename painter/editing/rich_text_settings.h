#pragma once

#include "painter/object/painter.h"

// Lets the person say how a rich text as a whole is written, shown and printed.
void pzvEditRichTextSettings(PZV_PAINTER& painter);
