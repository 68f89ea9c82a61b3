// Brings menus and toolbars in line with what can be done now: greys them, and says what Undo would undo.
#pragma once

#include "painter/object/events.h"
#include "painter/object/painter.h"

// Greys and checks the items of one menu, with all its popups.
void pzvShowCommandStates(const PZV_PAINTER& painter, HMENU menu, std::string_view activeView = {});
// The same for the document's menu bar and toolbars; the views then say what their own commands can do.
void pzvShowAllCommandStates(const PZV_PAINTER& painter, HMENU menuBar, std::string_view activeView);
// Greys the popups in which, after that, nothing can be chosen.
void pzvShowPopupStates(HMENU menu);
// Takes over what a view says of its own commands, and of whole menus.
void pzvApplyMenuState(const PZV_PAINTER& painter, const PZV_MENUSTATE& state);
