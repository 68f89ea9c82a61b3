// Pictures within web pages.
#pragma once

#include <string>

// An address that holds the picture, so that it shows wherever the page is: sharp at this width where
// browsers need another form of it. Empty when the file is no picture.
std::string kxvmPictureAddress(const std::string& file, int width);
