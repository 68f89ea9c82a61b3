// List views, which dialogs and views fill alike.
#pragma once

#include <string>
#include <vector>

#include "win32/win32.h"

namespace forms {

// Behind the columns that are there.
void AddColumn(HWND list, int column, int width, const std::string& title);
// Behind the rows that are there, with a text for each column.
void AddRow(HWND list, int row, const std::vector<std::string>& texts, int image = -1);
// 16 pixels wide, of icons of zvResources. The caller destroys them.
HIMAGELIST MakePictures(const std::vector<unsigned>& icons);

}  // namespace forms
