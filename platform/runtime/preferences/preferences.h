// The host's preferences: texts by section and key, kept from run to run.
#pragma once

#include <string>
#include <string_view>

std::string kxvmProfileReadString(std::string_view section, std::string_view key,
                                  std::string_view defaultText);
// False when the preference could not be kept.
bool kxvmProfileSetString(std::string_view section, std::string_view key, std::string_view text);

// Where the files lie that come with the program.
std::string kxvmProgramFolder();
