#include "generate/save.h"

#include "painter/object/messages.h"

namespace {

// Until the painter writes its design as source text no save can succeed.
bool RefuseSave(const PZV_PAINTER& painter) {
    MessageBox(painter.documentWindow,
               "The changes can't be saved: this version doesn't write objects yet. The object stays open.",
               painter.title, MB_ICONEXCLAMATION);
    return false;
}

}  // namespace

bool pzvSaveToLibrary(PZV_PAINTER& painter, bool) {
    return RefuseSave(painter);
}

bool pzvSaveToFile(PZV_PAINTER& painter, bool) {
    return RefuseSave(painter);
}
