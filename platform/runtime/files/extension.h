#pragma once

#include <string_view>

// The extension is given with its dot; letter case doesn't count.
bool kxvmHasExtension(std::string_view path, std::string_view extension);
