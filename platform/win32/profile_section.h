// Several keys of a profile file that change together: each change of a file waits for the disk.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Each key with its text; all of them or none.
bool WritePrivateProfileStrings(std::string_view section,
                                const std::vector<std::pair<std::string, std::string>>& texts,
                                std::string_view file);
