// Dialogs in which the person chooses a file.
#pragma once

#include <optional>

#include "painter/object/painter.h"

// Lets the person choose a report or a source file to open, or where the painter's object is saved; answers
// its path.
enum class PZV_FILEUSE { OPEN, SAVE };
std::optional<std::string> pzvChooseReportFile(const PZV_PAINTER& painter, PZV_FILEUSE use);
// Lets the person choose a picture; answers its path.
std::optional<std::string> pzvChoosePicture(HWND owner);
// Lets the person choose a text to put into a rich text; answers its path.
std::optional<std::string> pzvChooseInsertFile(HWND owner);
// Its form, as RTCM_INSERTFILE takes it.
WPARAM pzvFormOfText(const std::string& path);
