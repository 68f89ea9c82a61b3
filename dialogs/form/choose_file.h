// Dialogs in which the person chooses a file.
#pragma once

#include <optional>

#include "painter/object/painter.h"

// Lets the person choose a picture; answers its path.
std::optional<std::string> pzvChoosePicture(HWND owner);
// Lets the person choose a text to put into a rich text; answers its path.
std::optional<std::string> pzvChooseInsertFile(HWND owner);
// Its form, as RTCM_INSERTFILE takes it.
WPARAM pzvFormOfText(const std::string& path);
