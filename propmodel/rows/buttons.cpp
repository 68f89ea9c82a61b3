#include "propmodel/rows/rows.h"

namespace {

// A button shows its action's picture or one from a file.
void DropPicture(const PZV_ITEM& item) {
    if (!item.control->value("filename").empty()) pzvStoreInControl(item, "filename", "");
}
bool HasOwnPicture(const PZV_ITEM& item) {
    return !item.control->flag("defaultpicture");
}

const PZV_PROPERTY kButton[] = {
    {"SupressEventProcessing", 4590},
    {"Enabled", 8360},
    {"Text", 4591, {.take = pzvTakeText}},
    {"HTextAlign", 4592},
    {"VTextAlign", 4593},
    {"Action", 4594},
    {"DefaultPicture", 4595, {.follow = DropPicture}},
    {"Filename", 4596, {.shown = HasOwnPicture}},
};

}  // namespace

PZV_PROPERTIES pzvButtonProperties() {
    return kButton;
}
