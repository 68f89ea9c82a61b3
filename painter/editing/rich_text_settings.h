// How a rich text as a whole is written, shown and printed: what the person chooses in its sheet
// (dialogs/presentation/rich_text_sheet.h) goes into the design.
#pragma once

#include "painter/object/painter.h"

void pzvEditRichTextSettings(PZV_PAINTER& painter);
