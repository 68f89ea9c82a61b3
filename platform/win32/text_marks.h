// "&" marks the letter behind it in the texts of labels, buttons and menus. Where none follows, as in
// "Save & close", it is one itself.
#pragma once

#include <string>
#include <string_view>

// The text as people read it: "Save && &close" is "Save & close".
std::string GetTextWithoutMarks(std::string_view text);
bool HasMarkedLetter(std::string_view text);
// The reverse, for a text in which nothing is marked.
std::string GetUnmarkedText(std::string_view plain);
