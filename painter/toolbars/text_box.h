// The toolbar's text box, which shows and takes the text of the selected control.
#pragma once

#include <optional>

#include "painter/object/painter.h"

// A text on one line: control characters and tildes become a tilde with a letter, or two tildes.
std::string pzvTextToBox(std::string_view text);
std::string pzvTextFromBox(std::string_view text);

// Nothing of a control without a text.
std::optional<std::string> pzvTextForBox(const PZV_CONTROL& control);

// Gives what was typed there to the selected control.
void pzvApplyTextBoxText(PZV_PAINTER& painter, HWND textBox);
