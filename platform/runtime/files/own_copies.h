// Files that come with the program and that a person may change: he works on copies of his own.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

// Copies the files into the folder, and again when newer ones come, but only as long as he has changed none
// of them: they belong together. False, and the reason, when there are none to work on.
bool kxvmKeepOwnCopies(const std::vector<std::filesystem::path>& originals,
                       const std::filesystem::path& folder, std::string* reason = nullptr);
