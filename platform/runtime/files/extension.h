// Whether a file's name ends in ".xml", ".srz" or the like, by which the program tells what is in it.
#pragma once

#include <string_view>

// The extension is given with its dot; letter case doesn't count.
bool kxvmHasExtension(std::string_view path, std::string_view extension);
