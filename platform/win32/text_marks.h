// "&" marks the letter behind it in the texts of labels, buttons and menus.
#pragma once

#include <string>
#include <string_view>

// The text as people read it: "Save && &close" is "Save & close".
std::string GetTextWithoutMarks(std::string_view text);
// The reverse, for a text in which nothing is marked.
std::string GetUnmarkedText(std::string_view plain);
