// Dialogs in which the person chooses a file.
#pragma once

#include <optional>

#include "painter/object/painter.h"

// The path of a report or source file to open, or to save into, which may be an XML file too.
std::optional<std::string> pzvChooseReportFile(const PZV_PAINTER& painter, bool saves);
// Lets the person choose a picture; answers its path.
std::optional<std::string> pzvChoosePicture(HWND owner);
// Lets the person choose a text to put into a rich text; answers its path.
std::optional<std::string> pzvChooseInsertFile(HWND owner);
