// Keeps the host's toolbars, menus and status bar in step with the selection and with what new controls get.
#pragma once

#include "painter/object/painter.h"

// ---- Defaults of new controls ----
void pzvResetNewControlDefaults(PZV_PAINTER& painter);
void pzvShowTextStyle(const PZV_PAINTER& painter);
void pzvShowBorderChoice(const PZV_PAINTER& painter);
void pzvShowSlideAbove(const PZV_PAINTER& painter);
void pzvSetBorderChoice(PZV_PAINTER& painter, int borderStyle);
void pzvSetKindColors(PZV_PAINTER& painter, int colorGroup, DWORD background, DWORD text);
void pzvSetKindBorder(PZV_PAINTER& painter, int borderGroup, int borderStyle);

// ---- The selection ----
// Names the selection on the status bar and tells where it stands.
void pzvShowSelectionStatus(PZV_PAINTER& painter);
// Shows the control's text, font, colours, border and layout on the toolbars; null shows none.
void pzvShowControlAttributes(PZV_PAINTER& painter, HGOB gob);
// Makes the control's font the style toolbar's.
void pzvTakeTextFont(PZV_PAINTER& painter, HGOB gob);

// Offers each group in the Delete Group and Edit Group menus of the document.
void pzvListGroupsInMenus(const PZV_PAINTER& painter);

// ---- The design view's client area ----
// Fits the surface into it, beside the rulers; `sizeType` as in WM_SIZE.
void pzvResizeSurface(PZV_PAINTER& painter, int width, int height, WPARAM sizeType);
// Width of the left ruler and height of the top one; 0 without rulers.
SIZE pzvRulerSize(const PZV_PAINTER& painter);
