#include "painter/painter.h"

#include "host/database_session.h"
#include "painter/load/library_entries.h"
#include "painter/messages.h"
#include "painter/names.h"
#include "painter/toolbars.h"
#include "resources/resources.h"

namespace {

constexpr const char* kPainterProperty = "PROPPZV";
constexpr const char* kPreferences = "zevo form";
constexpr int kSurfaceId = 1;

HWND CreateSurface(HWND designWindow, DWORD visible) {
    const DWORD style =
        WS_CHILD | visible | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | WS_BORDER | WS_VSCROLL | WS_HSCROLL;
    return CreateWindowEx(0, SURFACE_CLASS, "", style, 0, 0, 0, 0, designWindow, ChildId(kSurfaceId),
                          zvResources(), nullptr);
}

void MeasureFont(PZV_PAINTER& painter) {
    constexpr int kHeight = 13;
    constexpr int kWeight = 1000;
    const HATTR font = kxDrawFont(painter.surface, kxDrawGetPYtoLY(painter.surface, kHeight), 0, kWeight,
                                  false, false, false, 0, 2, 2, "MS Sans Serif", false);
    const HDC dc = GetDC(painter.designWindow);
    const auto former = SelectObject(dc, kxDrawGetFontHandle(painter.surface, font));
    TEXTMETRIC metrics;
    GetTextMetrics(dc, &metrics);
    painter.characterWidth = metrics.tmAveCharWidth;
    painter.characterHeight = metrics.tmHeight;
    painter.dpiX = GetDeviceCaps(dc, LOGPIXELSX);
    painter.dpiY = GetDeviceCaps(dc, LOGPIXELSY);
    SelectObject(dc, former);
    ReleaseDC(painter.designWindow, dc);
}

void ReadPreferences(PZV_PAINTER& painter) {
    const auto preference = [&](const char* key, int defaultValue) {
        return kxsysProfileGetInt(painter.app, kPreferences, key, defaultValue);
    };
    kxDrawSetGridXY(painter.surface, preference("GridX", 8), preference("GridY", 8));
    kxDrawShowGrid(painter.surface, preference("GridShow", 0) != 0);
    kxDrawSnapGrid(painter.surface, preference("GridOn", 0) != 0);
    kxDrawOutline(painter.surface, preference("outline_objects", 0) != 0);
    painter.rulers = preference("ruler", 0) != 0;
}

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

void ConnectToDatabase(PZV_PAINTER& painter) {
    constexpr unsigned kConnecting = 3781;
    if (painter.app->transaction) return;
    pzvStatusMessage(painter, kConnecting);
    painter.connectedHere = kxdtsConnectQuietly(painter.app);
    pzvStatusMessage(painter, PZVTEXT_READY);
}

// What a record needs before an object can be loaded into it.
std::unique_ptr<PZV_PAINTER> NewRecord(KX_APPRECORD* app, std::shared_ptr<KXServiceRegistry> services,
                                       HWND designWindow, DWORD visible) {
    ReadLibrariesForEngine();
    auto painter = std::make_unique<PZV_PAINTER>(app, std::move(services));
    painter->designWindow = designWindow;
    painter->companionMode = app->companionTool;
    painter->title = LoadString(zvResources(), 3602);
    painter->untitledText = LoadString(zvResources(), 3605);
    painter->surface = CreateSurface(designWindow, visible);
    MeasureFont(*painter);
    return painter;
}

}  // namespace

PZV_PAINTER::~PZV_PAINTER() {
    // Its steps change this record.
    undoStack->Clear();
    if (connectedHere) kxdtsDisconnect(app);
    for (const HWND window : {designWindow, documentWindow})
        if (pzvPainterOf(window) == this) pzvBindPainter(window, nullptr);
}

std::shared_ptr<KXServiceRegistry> pzvCreateServices(const KX_APPRECORD* app) {
    auto services = std::make_shared<KXServiceRegistry>(app->serviceRegistry);
    services->RegisterService(kxdevPublisherCreate());
    services->RegisterService(kxdevDropServiceCreate());
    services->RegisterService(kxdevUndoStackCreate());
    return services;
}

std::unique_ptr<PZV_PAINTER> pzvCreatePainterRecord(KX_APPRECORD* app,
                                                    std::shared_ptr<KXServiceRegistry> services,
                                                    HWND designWindow, HWND documentWindow) {
    auto painter = NewRecord(app, std::move(services), designWindow, WS_VISIBLE);
    painter->documentWindow = documentWindow;
    pzvBindPainter(designWindow, painter.get());
    ReadPreferences(*painter);
    pzvResetNewControlDefaults(*painter);
    ConnectToDatabase(*painter);
    return painter;
}

std::unique_ptr<PZV_PAINTER> pzvCreatePrintRecord(KX_APPRECORD* app) {
    return NewRecord(app, pzvCreateServices(app), app->frameWindow, 0);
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
