#include "painter/object/painter.h"

#include "host/database_session.h"
#include "painter/object/names.h"

namespace {

constexpr const char* kPainterProperty = "PROPPZV";
decltype(PZV_CONTROL::part) NewPart(PZV_KIND kind) {
    switch (kind) {
        case PZV_KIND::TEXT:
            return PZV_TEXTPART{};
        case PZV_KIND::COLUMN:
            return PZV_COLUMNPART{};
        case PZV_KIND::COMPUTE:
            return PZV_COMPUTEPART{};
        case PZV_KIND::BUTTON:
            return PZV_BUTTONPART{};
        case PZV_KIND::GROUPBOX:
            return PZV_GROUPBOXPART{};
        case PZV_KIND::BITMAP:
            return PZV_BITMAPPART{};
        case PZV_KIND::TABLEBLOB:
            return PZV_TABLEBLOBPART{};
        case PZV_KIND::LINE:
        case PZV_KIND::RECTANGLE:
        case PZV_KIND::ELLIPSE:
        case PZV_KIND::ROUNDRECTANGLE:
            return PZV_SHAPEPART{};
        case PZV_KIND::GRAPH:
            return PZV_GRAPHPART{};
        case PZV_KIND::REPORT:
            return PZV_REPORTPART{};
        case PZV_KIND::OLE:
            return PZV_OLEPART{};
        default:
            return {};
    }
}

}  // namespace

PZV_PAINTER::~PZV_PAINTER() {
    // Its steps change this record.
    undoStack->Clear();
    if (connectedHere) kxdtsDisconnect(app);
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
    control.part = NewPart(kind);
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
    painter.previewRequest.reset();
    pzvPublisherOf(painter).Publish(nullptr, event, 0, 0);
}
