#include "propmodel/rows/descriptors.h"
#include "propmodel/rows/rows.h"

namespace {

const PZV_PROPERTY kBitmap[] = {
    {"Invert", SWITCH("General", "Invert Image", "1", "0")},
    {"border", BORDER},
    {"Filename",
     "DataType=string\tGroup=General\tStyle=File\tUI=Picture\tLabel=File "
     "Name\tItems=Bitmap|GIF|JPG|RunLengthEncode|Windows "
     "Metafile\tValues=*.bmp|*.gif|*.jpg;*.jpeg|*.rle|*.wmf",
     {.take = pzvTakeText}},
};

}  // namespace

PZV_PROPERTIES pzvBitmapProperties() {
    return kBitmap;
}
