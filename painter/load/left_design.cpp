#include "painter/load/left_design.h"

#include <utility>

#include "generate/save.h"
#include "painter/load/open_object.h"
#include "painter/parts/design.h"

namespace {

void HandOn(PZV_PAINTER& from, PZV_PAINTER& to) {
    to.objectName = from.objectName;
    to.fileName = from.fileName;
    to.saveTarget = from.saveTarget;
    to.libraries = from.libraries;
    to.isNew = from.isNew;
    to.modified = from.modified;
    to.boundToFile = from.boundToFile;
    to.storedTime = from.storedTime;
    to.readFromSource = from.readFromSource;
    to.reportWithData = from.reportWithData;
    to.heldByContainer = from.heldByContainer;
    to.container = from.container;
    to.saveAsRefused = from.saveAsRefused;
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
