// Files that are written whole or not at all.
#pragma once

#include <string>
#include <string_view>

// The file has the new content, on the disk, or is as it was, and the reason tells why. A link still leads to
// the file afterwards, whose permissions stay.
bool kxvmWriteWholeFile(const std::string& path, std::string_view content, std::string* reason = nullptr);
