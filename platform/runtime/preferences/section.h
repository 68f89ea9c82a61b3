// Preferences of one section that change together.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Each key with its text. False when they could not be kept.
bool kxvmProfileSetStrings(std::string_view section,
                           const std::vector<std::pair<std::string, std::string>>& texts);
