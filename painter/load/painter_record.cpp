#include "painter/load/painter_record.h"

#include "host/database_session.h"
#include "painter/object/messages.h"
#include "painter/toolbars/toolbars.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "win32/owned.h"

namespace {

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
    const win32::WindowDC dc(painter.designWindow);
    const win32::Selected measured(dc, kxDrawGetFontHandle(painter.surface, font));
    TEXTMETRIC metrics;
    GetTextMetrics(dc, &metrics);
    painter.characterHeight = metrics.tmHeight;
    painter.dpiX = GetDeviceCaps(dc, LOGPIXELSX);
    painter.dpiY = GetDeviceCaps(dc, LOGPIXELSY);
}

void ReadPreferences(PZV_PAINTER& painter) {
    const PZV_GRIDOPTIONS options = pzvReadGridOptions(painter.app);
    pzvUseGridOptions(painter.surface, options);
    painter.rulers = options.rulers;
}

void ConnectToDatabase(PZV_PAINTER& painter) {
    if (painter.app->transaction) return;
    pzvStatusMessage(painter, texts::kConnectingToDatabase);
    painter.connected.needQuietly(painter.app);
    pzvStatusMessage(painter, texts::kReady);
}

// What a record needs before an object can be loaded into it.
std::unique_ptr<PZV_PAINTER> NewRecord(KX_APPRECORD* app, std::shared_ptr<KXServiceRegistry> services,
                                       HWND designWindow, DWORD visible) {
    auto painter = std::make_unique<PZV_PAINTER>(app, std::move(services));
    painter->designWindow = designWindow;
    painter->companionMode = app->companionTool;
    painter->title = LoadString(zvResources(), texts::kProduct);
    painter->surface = CreateSurface(designWindow, visible);
    MeasureFont(*painter);
    return painter;
}

}  // namespace

void pzvUseGridOptions(HWND surface, const PZV_GRIDOPTIONS& options) {
    kxDrawSetGridXY(surface, options.x, options.y);
    kxDrawShowGrid(surface, options.isShown);
    kxDrawSnapGrid(surface, options.snaps);
    kxDrawOutline(surface, options.outlines);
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
    for (const HWND window : {designWindow, documentWindow}) pzvBindPainter(window, painter.get());
    ReadPreferences(*painter);
    pzvResetNewControlDefaults(*painter);
    ConnectToDatabase(*painter);
    return painter;
}

bool pzvConnect(PZV_PAINTER& painter) {
    return painter.connected.need(painter.app, painter.title, painter.designWindow);
}

std::unique_ptr<PZV_PAINTER> pzvCreatePrintRecord(KX_APPRECORD* app) {
    return NewRecord(app, pzvCreateServices(app), app->frameWindow, 0);
}
