#include "painter/object/painter.h"

#include "engine/property/letter_case.h"
#include "host/database_session.h"
#include "painter/object/names.h"

namespace {

constexpr const char* kPainterProperty = "PROPPZV";

}  // namespace

PZV_PAINTER::~PZV_PAINTER() {
    // Its steps change this record. One that only tells a dialog what an object has is never edited.
    if (undoStack) undoStack->Clear();
    connected.end();
    for (const HWND window : {designWindow, documentWindow})
        if (pzvPainterOf(window) == this) pzvBindPainter(window, nullptr);
}

PZV_PAINTER* pzvPainterOf(HWND window) {
    return static_cast<PZV_PAINTER*>(GetProp(window, kPainterProperty));
}

void pzvBindPainter(HWND window, PZV_PAINTER* painter) {
    if (painter)
        SetProp(window, kPainterProperty, painter);
    else
        RemoveProp(window, kPainterProperty);
}

PZV_CONTROL& pzvNewControl(PZV_PAINTER& painter, PZV_KIND kind) {
    const PZV_CONTROLID id = ++painter.lastControlId;
    PZV_CONTROL& control = *painter.controls.emplace(id, std::make_unique<PZV_CONTROL>()).first->second;
    control.kind = kind;
    control.id = id;
    return control;
}

void pzvFreeControl(PZV_PAINTER& painter, PZV_CONTROL& control) {
    pzvRemoveName(painter, control.name);
    painter.controls.erase(control.id);
}

PZV_CONTROL* pzvFindControl(PZV_PAINTER& painter, PZV_CONTROLID id) {
    const auto found = painter.controls.find(id);
    return found == painter.controls.end() ? nullptr : found->second.get();
}

PZV_CONTROL* pzvControlOf(const PZV_PAINTER& painter, HGOB gob) {
    return static_cast<PZV_CONTROL*>(kxDrawGetUserData(painter.surface, gob));
}

PZV_KIND pzvKindOf(const PZV_PAINTER& painter, HGOB gob) {
    const PZV_CONTROL* control = pzvControlOf(painter, gob);
    return control ? control->kind : PZV_KIND::NONE;
}

IKX_Publisher& pzvPublisherOf(const PZV_PAINTER& painter) {
    return *painter.registry->QueryService<IKX_Publisher>();
}

void pzvDesignChanged(PZV_PAINTER& painter, unsigned event) {
    pzvPublisherOf(painter).Publish(nullptr, event, 0, 0);
}

PZV_SLIDEUP PZV_CONTROL::slidesUp() const {
    const std::string_view slides = value("slideup");
    return zve::sameName(slides, "allabove")        ? PZV_SLIDEUP::ALLABOVE
           : zve::sameName(slides, "directlyabove") ? PZV_SLIDEUP::DIRECTLYABOVE
                                                    : PZV_SLIDEUP::NO;
}
