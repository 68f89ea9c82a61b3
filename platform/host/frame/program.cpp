#include "host/frame/program.h"

#include <QWidget>
#include <algorithm>
#include <ranges>
#include <utility>

#include "host/frame/control_defaults.h"
#include "host/frame/database_session.h"
#include "host/frame/frame_place.h"
#include "host/frame/host_menus.h"
#include "host/frame/status_bar.h"
#include "host/frame/toolbars.h"
#include "host/look/glyphs.h"
#include "runtime/runtime.h"
#include "win32/core/window_object.h"

namespace host {
namespace {

std::unique_ptr<Program> program;

void LayOutFrame(HWND frame) {
    if (!program || !program->statusBar) return;
    RECT room;
    GetClientRect(frame, &room);
    const int top = ToolbarsHeight(room.right);
    const int bottom = room.bottom - StatusBarHeight();
    MoveWindow(program->toolbars, 0, 0, room.right, top, true);
    MoveWindow(program->app.mdiClient, 0, top, room.right, std::max(0, bottom - top), true);
    MoveWindow(program->statusBar, 0, bottom, room.right, room.bottom - bottom, true);
    if (const DocumentPointer document = ActiveDocument())
        SendMessage(document->window, KXFM_STATUSWIDTH, static_cast<WPARAM>(RoomForPanes()), 0);
}

// The session may end when no document refuses; documents answer the other way round.
bool MayEndSession() {
    return SettleDocuments(
        [](HWND document) { return SendMessage(document, WM_QUERYENDSESSION, 0, 0) == 0; });
}

LRESULT FrameProcedure(HWND frame, UINT message, WPARAM wParam, LPARAM lParam) {
    const DocumentPointer document = program ? ActiveDocument() : nullptr;
    switch (program ? message : WM_NULL) {
        case WM_SIZE:
            LayOutFrame(frame);
            return 0;
        case WM_INITMENU:
            return document ? SendMessage(document->window, message, wParam, lParam) : 0;
        case WM_INITMENUPOPUP:
            FillHostPopup(reinterpret_cast<HMENU>(wParam));
            return document ? SendMessage(document->window, message, wParam, lParam) : 0;
        case WM_MENUSELECT:
            kxsysExplainMenuItem(&program->app, {});
            return document ? SendMessage(document->window, message, wParam, lParam) : 0;
        case WM_COMMAND:
            if (IsHostCommand(LOWORD(wParam)))
                RunHostCommand(LOWORD(wParam));
            else if (document)
                SendMessage(document->window, message, wParam, lParam);
            ScheduleToolbarRefresh();
            return 0;
        case WM_SETFOCUS:
            if (document) SetFocus(document->child);
            return 0;
        case WM_HELP:  // from a dialog that knows only the topic
            kxsysShowHelpTopic(&program->app, static_cast<unsigned>(lParam));
            return 1;
        case WM_CLOSE:
            KeepFramePlace(frame);
            if (CloseAllDocuments()) PostQuitMessage(0);
            return 0;
        case WM_QUERYENDSESSION:
            return MayEndSession();
        default:
            return DefWindowProc(frame, message, wParam, lParam);
    }
}

void MakeFrame() {
    static const bool registered = [] {
        WNDCLASS description;
        description.lpfnWndProc = FrameProcedure;
        description.lpszClassName = "KXFRAME";
        return RegisterClass(description);
    }();
    if (!registered) return;
    KX_APPRECORD& app = program->app;
    const QSize size = FrameSize();
    app.frameWindow =
        CreateWindowEx(0, "KXFRAME", "Zevoform", WS_OVERLAPPEDWINDOW, CW_USEDEFAULT, CW_USEDEFAULT,
                       size.width(), size.height(), nullptr, nullptr, app.resources, nullptr);
    win32::ClientWidget(app.frameWindow)->window()->setWindowIcon(GlyphIcon(Glyph::Object));
    RestoreFramePlace(app.frameWindow);
    app.mdiClient = CreateWindowEx(0, "MDICLIENT", "", WS_CHILD | WS_VISIBLE, 0, 0, 0, 0, app.frameWindow,
                                   nullptr, nullptr, nullptr);
    SetWindowText(app.mdiClient, "Press Ctrl+O to open an object, or Ctrl+N for a new one.");
    program->toolbars = CreateToolbars(app.frameWindow);
    program->statusBar = CreateStatusBar(app.frameWindow);
}

}  // namespace

Program* TheProgram() {
    return program.get();
}

DocumentPointer ActiveDocument() {
    return program ? program->active.lock() : nullptr;
}

DocumentPointer DocumentOf(HWND window) {
    if (!program) return nullptr;
    for (const DocumentPointer& document : program->documents)
        if (window == document->child || window == document->window || IsChild(document->child, window))
            return document;
    return nullptr;
}

bool SettleDocuments(const std::function<bool(HWND document)>& settle) {
    const std::vector<DocumentPointer> documents = program->documents;
    for (const DocumentPointer& document : documents) document->isUnsettled = true;
    for (std::size_t turn = 0; turn <= documents.size(); ++turn)
        for (const DocumentPointer& document : std::views::reverse(documents))
            if (std::exchange(document->isUnsettled, false) && !settle(document->window)) return false;
    return true;
}

bool CloseAllDocuments() {
    // Nothing closes before all agree: who changes his mind at the last question finds everything as it was.
    if (!MayEndSession()) return false;
    const std::vector<DocumentPointer> documents = program->documents;
    for (const DocumentPointer& document : documents) DestroyWindow(document->child);
    return true;
}

void ShowActiveDocument() {
    const DocumentPointer document = ActiveDocument();
    const HWND frame = program->app.frameWindow;
    SetMenu(frame, document ? document->menu : program->emptyMenu);
    SetAccelerators(frame, document ? document->accelerators : program->emptyAccelerators);
    ShowToolbarsOf(document);
    ShowStatusOf(document);
    LayOutFrame(frame);
}

}  // namespace host

using namespace host;

KX_APPRECORD* kxsysStartFrame(HINSTANCE hostResources, KXOpenPainter openPainter, KX_PAINTERDIALOGS dialogs) {
    program = std::make_unique<Program>();
    program->openPainter = std::move(openPainter);
    program->dialogs = std::move(dialogs);
    program->app.serviceRegistry = std::make_shared<KXServiceRegistry>();
    program->app.resources = hostResources;
    program->app.newControlDefaults = UsualControlDefaults();
    MakeFrame();
    program->emptyMenu = MakeFrameMenu(nullptr, 0);
    program->emptyAccelerators = MakeFrameAccelerators(nullptr, 0);
    ShowActiveDocument();
    ShowWindow(program->app.frameWindow, SW_SHOW);
    return &program->app;
}

void kxsysEndFrame() {
    if (!program) return;
    EndConnection(&program->app);
    DestroyWindow(program->app.frameWindow);
    DestroyAcceleratorTable(program->emptyAccelerators);
    DestroyMenu(program->emptyMenu);
    program.reset();
}

void kxsysAddFrameCommand(KX_APPRECORD*, std::string text, std::function<void()> run) {
    program->added = {std::move(text), std::move(run)};
    const HMENU former = std::exchange(program->emptyMenu, MakeFrameMenu(nullptr, 0));
    ShowActiveDocument();
    DestroyMenu(former);
}

KX_APPRECORD* kxsysGetApp() {
    return program ? &program->app : nullptr;
}
