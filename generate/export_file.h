// The text of an object as a file that can be exchanged.
#pragma once

#include "painter/object/painter.h"

// With a header the file tells the object's name first. False, and why, when it could not be written whole; a
// file that was there then stays.
bool pzvWriteExportFile(const PZV_PAINTER& painter, const std::string& path, const std::string& text,
                        bool withHeader, std::string* reason = nullptr);
