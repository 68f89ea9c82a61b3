// Keeps the host's toolbars, menus and status bar in step with the selection and with what new controls get.
#pragma once

#include "painter/object/painter.h"

// ---- What new controls get ----
void pzvResetNewControlDefaults(PZV_PAINTER& painter);
// Sets the colours that new controls get, and shows them on the toolbars.
void pzvSetKindColors(PZV_PAINTER& painter, int colorGroup, DWORD background, DWORD text);
void pzvSetKindBorder(PZV_PAINTER& painter, int borderGroup, int borderStyle);

// ---- The selection ----
// Names the selection on the status bar and tells where it stands.
void pzvShowSelectionStatus(PZV_PAINTER& painter);
// Tells where the selected control would stand.
void pzvShowPlaceStatus(const PZV_PAINTER& painter, const KXDRAW_PLACE& place);
// Shows the control's text, font, colours, border and layout on the toolbars, of several those of the first
// one. Null: the colours of the band or the layout, in a rich text of the caret's place, and what new
// controls get.
void pzvShowControlAttributes(PZV_PAINTER& painter, HGOB gob);
// Font and alignment of the first selected control that has a font; without a selection those of new
// controls.
PZV_TEXTSTYLE pzvShownTextStyle(const PZV_PAINTER& painter);
PZV_TEXTSTYLE pzvTextStyleOf(const PZV_RICHTEXTDESIGN& richText);  // where the caret stands

// Offers each group in the Delete Group and Edit Group menus of the document.
void pzvListGroupsInMenus(const PZV_PAINTER& painter);

// The status bar's layout for a window of that width: the left half is the host's; four panes share the rest.
PZV_STATUSLAYOUT pzvStatusLayout(int width);
