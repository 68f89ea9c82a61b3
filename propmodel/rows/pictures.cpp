#include "propmodel/rows/rows.h"

namespace {

const PZV_PROPERTY kBitmap[] = {
    {"Invert", 5935},
    {"border", 5936},
    {"Filename", 5937, {.take = pzvTakeText}},
};

}  // namespace

PZV_PROPERTIES pzvBitmapProperties() {
    return kBitmap;
}
