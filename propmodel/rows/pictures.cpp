#include "painter/object/messages.h"
#include "propmodel/rows/descriptors.h"
#include "propmodel/rows/rows.h"
#include "resources/texts.h"
#include "runtime/runtime.h"

namespace {

// The file may still come, or lie where the object will run.
bool SetFile(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    if (!value.empty() && !kxvmPictureLoad({kxvmPictureBeside(item.painter.folder, value)}))
        pzvTellWithEdit(item.painter, pzvFormatFromId(texts::kCannotReadPicture, {value}));
    return pzvSetText(item, row, value);
}

const PZV_PROPERTY kBitmap[] = {
    {"Invert", SWITCH("General", "Invert Image", "1", "0")},
    {"border", BORDER},
    {"Filename",
     "DataType=string\tGroup=General\tStyle=File\tUI=Picture\tLabel=File "
     "Name\tItems=Bitmap|GIF|JPG|RunLengthEncode|Windows "
     "Metafile\tValues=*.bmp|*.gif|*.jpg;*.jpeg|*.rle|*.wmf",
     {.set = SetFile}},
};

}  // namespace

PZV_PROPERTIES pzvBitmapProperties() {
    return kBitmap;
}
