// List views, which dialogs and views fill alike.
#pragma once

#include <string>
#include <vector>

#include "win32/owned.h"
#include "win32/win32.h"

namespace forms {

// Adds a column behind those that are there, as wide as it says for texts of the usual size.
void AddColumn(HWND list, int column, int width, const std::string& title);
// Adds a row behind those that are there, with a text for each column.
void AddRow(HWND list, int row, const std::vector<std::string>& texts, int image = -1);
// Makes a list of pictures, 16 pixels wide, from icons of zvResources.
win32::Owned<HIMAGELIST> MakePictures(const std::vector<unsigned>& icons);

}  // namespace forms
