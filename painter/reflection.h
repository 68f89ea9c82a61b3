// What the person sees and reaches of the selection beside the surface itself: the toolbar's text box, the
// property view and the context menu.
#pragma once

#include "painter/painter.h"

// A text on one line: control characters and tildes become a tilde with a letter, or two tildes.
std::string pzvTextToBox(std::string_view text);
std::string pzvTextFromBox(std::string_view text);

// Gives what was typed there to the selected control.
void pzvApplyTextBoxText(PZV_PAINTER& painter, HWND textBox);

// Runs the menu for what is selected, or for the band or the empty space that was clicked.
void pzvShowContextMenu(PZV_PAINTER& painter);

// Brings the property view in line with the selection.
void pzvShowSelectionProperties(PZV_PAINTER& painter);
// After a change of the data source: of the graph given that it changed, else of what a null stands for, the
// band or the object.
void pzvFollowChange(PZV_PAINTER& painter, const HGOB* changed);
