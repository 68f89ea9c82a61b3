#include "painter/editing/change_text.h"

#include "painter/parts/saved.h"
#include "runtime/runtime.h"

void pzvRetype(PZV_PAINTER& painter, const PZV_CONTROL& control, const std::string& text) {
    const bool isGraph = control.kind == PZV_KIND::GRAPH, isPicture = control.kind == PZV_KIND::BITMAP;
    const std::string shown = isPicture ? kxvmPictureBeside(painter.folder, text) : text;
    if (!isGraph) kxDrawSetTextString(painter.surface, control.gob, shown.c_str(), true);
    PZV_SAVEDCONTROL saved = pzvSaveControl(painter, control);
    saved.set(isGraph     ? zve::PropertyId("title")
              : isPicture ? zve::PropertyId("filename")
                          : zve::PropertyId("text"),
              text);
    pzvPlaceControl(painter, saved);
}

void pzvFitToText(const PZV_PAINTER& painter, const PZV_CONTROL& control) {
    if (control.kind == PZV_KIND::TEXT) kxDrawTextResize(painter.surface, control.gob);
    if (control.kind == PZV_KIND::GROUPBOX) kxDrawGroupBoxTextResize(painter.surface, control.gob);
    if (control.kind == PZV_KIND::BUTTON) kxDrawButtonTextResize(painter.surface, control.gob);
}
