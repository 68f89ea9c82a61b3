#include "painter/load/left_design.h"

#include <utility>

#include "generate/save.h"
#include "painter/load/open_object.h"
#include "painter/parts/design.h"

namespace {

void HandOn(PZV_PAINTER& from, PZV_PAINTER& to) {
    static_cast<PZV_WHEREABOUTS&>(to) = from;
    to.connectedHere = std::exchange(from.connectedHere, false) || to.connectedHere;
}

}  // namespace

PZV_LEFTDESIGN::PZV_LEFTDESIGN(PZV_PAINTER& painter)
    : object_(pzvWrittenObject(painter)), record_(painter.app, painter.registry) {
    HandOn(painter, record_);
    record_.modified = pzvHasChanges(painter);
    // These stay the document's.
    record_.undoStack.reset();
    record_.registry.reset();
}

void PZV_LEFTDESIGN::giveTo(PZV_PAINTER& painter) {
    pzvOpenCompiled(painter, object_.get(), PZV_ORIGIN::EDITED);
    HandOn(record_, painter);
    if (!painter.modified) painter.undoStack->MarkSaved();
}
