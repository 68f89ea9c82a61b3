// The files in which people have their pictures, as choosers list them.
#pragma once

constexpr const char* KXVM_PICTUREFILES = "Pictures\t*.bmp;*.gif;*.jpg;*.jpeg;*.png;*.svg;*.wmf;*.rle\t";
