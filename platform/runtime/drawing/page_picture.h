// Pictures within web pages.
#pragma once

#include <string>

// An address that holds the picture: of one that browsers can't read in a form that they can, sharp at this
// width, and of one in a file that goes with this program. Empty of all others.
std::string kxvmPictureAddress(const std::string& file, int width);
