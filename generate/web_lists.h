// The script files and base addresses that a person's web pages use. Each is known once for all objects.
#pragma once

#include <string>
#include <string_view>
#include <vector>

std::vector<std::string> pzvRegEnumJSFiles();
std::vector<std::string> pzvRegEnumResourceBases();

// False when it can't be kept. Of a file the name without its folders counts; an address stays whole.
bool pzvRegAddJSFile(std::string_view file);
bool pzvRegAddResourceBase(std::string_view address);
