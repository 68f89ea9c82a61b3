#include "painter/load/left_design.h"

#include <utility>

#include "generate/save.h"
#include "painter/load/open_object.h"
#include "painter/parts/design.h"

PZV_LEFTDESIGN::PZV_LEFTDESIGN(PZV_PAINTER& painter)
    : object_(pzvWrittenObject(painter)), whereabouts_(painter), connected_(std::move(painter.connected)) {
    whereabouts_.modified = pzvHasChanges(painter);
}

void PZV_LEFTDESIGN::giveTo(PZV_PAINTER& painter) {
    pzvOpenCompiled(painter, object_.get(), PZV_ORIGIN::EDITED);
    static_cast<PZV_WHEREABOUTS&>(painter) = whereabouts_;
    painter.connected.takeOver(connected_);
    if (!painter.modified) painter.undoStack->MarkSaved();
}
