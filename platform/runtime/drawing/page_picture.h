// Pictures within web pages.
#pragma once

#include <string>

// Of a picture that browsers can't read, an address that holds it in a form that they can, sharp at this
// width. Empty of all others.
std::string kxvmPictureAddress(const std::string& file, int width);
