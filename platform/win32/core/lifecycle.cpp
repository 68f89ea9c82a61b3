// Window classes, and how windows come and go.
#include <QWidget>
#include <algorithm>
#include <map>

#include "ascii/ascii.h"
#include "win32/core/application.h"
#include "win32/core/input.h"
#include "win32/core/placement.h"
#include "win32/core/plain_surface.h"
#include "win32/core/timers.h"
#include "win32/core/window_object.h"
#include "win32/mdi/mdi_client.h"

using namespace win32;

namespace {

using Classes = std::map<std::string, std::shared_ptr<const WindowClass>, std::less<>>;
Classes& AllClasses() {
    static Classes classes;
    return classes;
}

std::string Folded(std::string_view name) {
    std::string folded(name);
    std::ranges::transform(folded, folded.begin(), ascii::toLower);
    return folded;
}

bool AddClass(const WNDCLASS& description, WidgetFactory makeWidget) {
    if (description.lpszClassName.empty() || !description.lpfnWndProc) return false;
    auto windowClass = std::make_shared<const WindowClass>(WindowClass{description, makeWidget});
    return AllClasses().emplace(Folded(description.lpszClassName), std::move(windowClass)).second;
}

QRect InitialPlace(const CREATESTRUCT& create, const QWidget& frame) {
    const bool isDocument = create.dwExStyle & WS_EX_MDICHILD;
    const QRect usual =
        isDocument ? NextDocumentPlace(create.hwndParent) : QRect(frame.pos(), QSize(960, 640));
    const bool isPlaced = create.x != CW_USEDEFAULT && create.y != CW_USEDEFAULT;
    const bool isSized = create.cx != CW_USEDEFAULT && create.cy != CW_USEDEFAULT;
    return QRect(isPlaced ? QPoint(create.x, create.y) : usual.topLeft(),
                 isSized ? QSize(std::max(create.cx, 0), std::max(create.cy, 0)) : usual.size());
}

void PlaceFirst(const CREATESTRUCT& create, QWidget& frame) {
    const QRect place = InitialPlace(create, frame);
    // Only where no place is asked for does the desktop find one that shows the whole caption.
    if (frame.isWindow() && create.x == CW_USEDEFAULT)
        frame.resize(place.size());
    else
        frame.setGeometry(place);
}

void SendDestroy(HWND window) {
    WindowObject* object = FindWindowObject(window);
    if (!object) return;
    object->destroying = true;
    SendMessage(window, WM_DESTROY, 0, 0);
    object = FindWindowObject(window);
    if (!object) return;
    for (const HWND child : std::vector<HWND>(object->children)) SendDestroy(child);
}

void Bury(HWND window) {
    WindowObject* object = FindWindowObject(window);
    if (!object) return;
    for (const HWND child : std::vector<HWND>(object->children)) Bury(child);
    SendMessage(window, WM_NCDESTROY, 0, 0);
    KillTimersOf(window);
    ForgetInputOf(window);
    ForgetWindow(window);
}

void DestroyOwned(HWND owner) {
    for (const HWND window : AllWindows()) {
        const WindowObject* object = FindWindowObject(window);
        if (object && object->owner == owner) DestroyWindow(window);
    }
}

}  // namespace

bool RegisterClass(const WNDCLASS& windowClass) {
    return AddClass(windowClass, nullptr);
}

bool win32::RegisterWidgetClass(const WNDCLASS& windowClass, WidgetFactory makeWidget) {
    return AddClass(windowClass, makeWidget);
}

HWND CreateWindowEx(DWORD exStyle, std::string_view className, std::string_view title, DWORD style, int x,
                    int y, int width, int height, HWND parent, HMENU menu, HINSTANCE module,
                    void* parameter) {
    const auto found = AllClasses().find(Folded(className));
    const bool child = (style & WS_CHILD) != 0;
    if (found == AllClasses().end() || (parent && !IsWindow(parent)) || (child && !parent)) return nullptr;

    CREATESTRUCT create;
    create.lpCreateParams = parameter;
    create.hInstance = module;
    create.hMenu = menu;
    // A window on the top level belongs to the top-level window of the one it was made for.
    create.hwndParent = child ? parent : TopLevelOf(parent);
    create.x = x;
    create.y = y;
    create.cx = width;
    create.cy = height;
    create.style = style;
    create.dwExStyle = exStyle;
    create.lpszName = title;
    create.lpszClass = className;

    // The frame owns the object, whose handle is all that is kept.
    auto* object = new WindowObject(found->second, create);
    const HWND window = object->handle;
    if (child) {
        FindWindowObject(parent)->children.push_back(window);
        object->frame->lower();
    }
    if (object->hasCaption()) object->frame->setWindowTitle(QString::fromStdString(create.lpszName));
    if ((style & WS_DISABLED) && !object->isPlain()) object->frame->setEnabled(false);
    PlaceFirst(create, *object->frame);
    if (object->isPlain()) object->surface->layOut();

    if (SendMessage(window, WM_CREATE, 0, reinterpret_cast<LPARAM>(&create)) == -1) {
        DestroyWindow(window);
        return nullptr;
    }
    TellPlacement(window, true);
    if (style & WS_VISIBLE)
        ShowWindow(window, (style & WS_MAXIMIZE)   ? SW_MAXIMIZE
                           : (style & WS_MINIMIZE) ? SW_SHOWMINIMIZED
                                                   : SW_SHOW);
    return IsWindow(window) ? window : nullptr;
}

bool DestroyWindow(HWND window) {
    WindowObject* object = FindWindowObject(window);
    if (!object || object->destroying) return false;
    object->destroying = true;
    DestroyOwned(window);
    ShowWindow(window, SW_HIDE);
    SendDestroy(window);
    object = FindWindowObject(window);
    if (!object) return true;
    QWidget* frame = object->frame;
    const HWND parent = object->parent;
    Bury(window);
    if (WindowObject* around = FindWindowObject(parent)) std::erase(around->children, window);
    DeleteAfterEvents(frame);
    return true;
}

bool IsWindow(HWND window) {
    return FindWindowObject(window) != nullptr;
}
