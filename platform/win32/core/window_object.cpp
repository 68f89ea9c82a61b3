#include "win32/core/window_object.h"

#include <QHash>
#include <QWidget>
#include <algorithm>

#include "win32/core/handle_table.h"
#include "win32/core/input.h"
#include "win32/core/plain_surface.h"
#include "win32/mdi/mdi_client.h"

namespace win32 {
namespace {

HandleTable<HWND, WindowObject, WindowObject*>& Windows() {
    static HandleTable<HWND, WindowObject, WindowObject*> windows;
    return windows;
}

QHash<const QObject*, HWND>& WindowsOfWidgets() {
    static QHash<const QObject*, HWND> windows;
    return windows;
}

}  // namespace

WindowObject::WindowObject(std::shared_ptr<const WindowClass> itsClass, const CREATESTRUCT& create)
    : handle(Windows().add(this)),
      windowClass(std::move(itsClass)),
      procedure(windowClass->description.lpfnWndProc),
      module(create.hInstance),
      style(create.style & ~WS_VISIBLE),
      exStyle(create.dwExStyle),
      words(static_cast<std::size_t>(std::max(windowClass->description.windowWords, 0))) {
    if (isChild()) {
        parent = create.hwndParent;
        id = reinterpret_cast<std::intptr_t>(create.hMenu);
    } else {
        owner = create.hwndParent;
    }
    QWidget* outer = ClientWidget(create.hwndParent);
    if (windowClass->makeWidget) {
        frame = client = windowClass->makeWidget(create, outer);
    } else {
        text = create.lpszName;
        surface = std::make_unique<PlainSurface>(*this, isChild() || !outer ? outer : outer->window());
        frame = surface->frame();
        client = surface->client();
    }
    if (isDocument()) frame = FrameDocument(handle, parent, frame);
    setParent(frame);
    WatchPart(handle, client);
    if (frame != client) WatchPart(handle, frame);
}

WindowObject::~WindowObject() {
    Windows().take(handle);
}

bool WindowObject::eventFilter(QObject* watched, QEvent* event) {
    return TranslateEvent(*this, static_cast<QWidget*>(watched), event);
}

WindowObject* FindWindowObject(HWND window) {
    return Windows().find(window);
}

void ForgetWindow(HWND window) {
    Windows().take(window);
}

QWidget* ClientWidget(HWND window) {
    const WindowObject* object = FindWindowObject(window);
    return object ? object->client : nullptr;
}

HWND WindowOfWidget(const QWidget* widget) {
    for (; widget; widget = widget->parentWidget()) {
        const HWND window = WindowsOfWidgets().value(widget);
        if (FindWindowObject(window)) return window;
    }
    return nullptr;
}

std::vector<HWND> AllWindows() {
    return Windows().all();
}

void WatchPart(HWND window, QWidget* part) {
    WindowObject* object = FindWindowObject(window);
    if (!object) return;
    WindowsOfWidgets().insert(part, window);
    QObject::connect(part, &QObject::destroyed, [](QObject* gone) { WindowsOfWidgets().remove(gone); });
    part->installEventFilter(object);
    part->setMouseTracking(true);
}

}  // namespace win32
