// The height at which rows of a freeform object wrap, as the user's country measures: inches or centimetres.
#pragma once

#include <string>
#include <string_view>
#include <vector>

bool pzvIsImperial();
std::vector<std::string> pzvWrapHeights();  // what is offered
// Thousandths of a centimetre; 0 is "None".
std::string pzvWrapHeightText(int height);
// Reads such a text. The former height stays when the text still says it: what is shown is rounded.
int pzvReadWrapHeight(std::string_view text, int former);
