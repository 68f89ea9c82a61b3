// A window's words, properties and relatives.
#include <QApplication>
#include <QWidget>
#include <algorithm>

#include "win32/core/plain_surface.h"
#include "win32/core/window_object.h"

using namespace win32;

std::intptr_t GetWindowLong(HWND window, int index) {
    const WindowObject* object = FindWindowObject(window);
    if (!object) return 0;
    switch (index) {
        case GWL_WNDPROC:
            return reinterpret_cast<std::intptr_t>(object->procedure);
        case GWL_HINSTANCE:
            return reinterpret_cast<std::intptr_t>(object->module);
        case GWL_HWNDPARENT:
            return reinterpret_cast<std::intptr_t>(GetParent(window));
        case GWL_ID:
            return object->id;
        case GWL_STYLE:
            return static_cast<std::intptr_t>(object->style);
        case GWL_EXSTYLE:
            return static_cast<std::intptr_t>(object->exStyle);
        case GWL_USERDATA:
            return object->userData;
        default:
            return index >= 0 && index < static_cast<int>(object->words.size()) ? object->words[index] : 0;
    }
}

std::intptr_t SetWindowLong(HWND window, int index, std::intptr_t value) {
    WindowObject* object = FindWindowObject(window);
    if (!object) return 0;
    const std::intptr_t previous = GetWindowLong(window, index);
    // Seen and usable change by ShowWindow and EnableWindow alone.
    constexpr DWORD kOwnBits = WS_VISIBLE | WS_DISABLED;
    switch (index) {
        case GWL_WNDPROC:
            if (value) object->procedure = reinterpret_cast<WNDPROC>(value);
            break;
        case GWL_HINSTANCE:
            object->module = reinterpret_cast<HINSTANCE>(value);
            break;
        case GWL_HWNDPARENT:
            if (object->isChild())
                SetParent(window, reinterpret_cast<HWND>(value));
            else
                object->owner = reinterpret_cast<HWND>(value);
            break;
        case GWL_ID:
            object->id = value;
            break;
        case GWL_STYLE:
            object->style = (static_cast<DWORD>(value) & ~kOwnBits) | (object->style & kOwnBits);
            SendMessage(window, WM_STYLECHANGED, static_cast<WPARAM>(GWL_STYLE), 0);
            break;
        case GWL_EXSTYLE:
            object->exStyle = static_cast<DWORD>(value);
            break;
        case GWL_USERDATA:
            object->userData = value;
            break;
        default:
            if (index >= 0 && index < static_cast<int>(object->words.size())) object->words[index] = value;
    }
    return previous;
}

void* GetProp(HWND window, std::string_view name) {
    const WindowObject* object = FindWindowObject(window);
    if (!object) return nullptr;
    const auto found = object->properties.find(name);
    return found == object->properties.end() ? nullptr : found->second;
}

bool SetProp(HWND window, std::string_view name, void* value) {
    WindowObject* object = FindWindowObject(window);
    if (object) object->properties.insert_or_assign(std::string(name), value);
    return object != nullptr;
}

void* RemoveProp(HWND window, std::string_view name) {
    void* value = GetProp(window, name);
    if (WindowObject* object = FindWindowObject(window)) object->properties.erase(std::string(name));
    return value;
}

std::string GetWindowText(HWND window) {
    std::string text;
    SendMessage(window, WM_GETTEXT, 0, reinterpret_cast<LPARAM>(&text));
    return text;
}

bool SetWindowText(HWND window, std::string_view text) {
    const std::string content(text);
    SendMessage(window, WM_SETTEXT, 0, reinterpret_cast<LPARAM>(content.c_str()));
    return IsWindow(window);
}

std::string GetClassName(HWND window) {
    const WindowObject* object = FindWindowObject(window);
    return object ? object->windowClass->description.lpszClassName : std::string();
}

int GetDlgCtrlID(HWND window) {
    return static_cast<int>(GetWindowLong(window, GWL_ID));
}

HWND GetWindow(HWND window, UINT relation) {
    const WindowObject* object = FindWindowObject(window);
    if (!object) return nullptr;
    if (relation == GW_OWNER) return object->owner;
    if (relation == GW_CHILD) return object->children.empty() ? nullptr : object->children.front();
    const WindowObject* parent = FindWindowObject(object->parent);
    if (!parent) return nullptr;
    const std::vector<HWND>& siblings = parent->children;
    const auto self = std::ranges::find(siblings, window);
    switch (relation) {
        case GW_HWNDFIRST:
            return siblings.front();
        case GW_HWNDLAST:
            return siblings.back();
        case GW_HWNDNEXT:
            return self + 1 < siblings.end() ? self[1] : nullptr;
        case GW_HWNDPREV:
            return self > siblings.begin() ? self[-1] : nullptr;
        default:
            return nullptr;
    }
}

HWND GetParent(HWND window) {
    const WindowObject* object = FindWindowObject(window);
    if (!object) return nullptr;
    return object->isChild() ? object->parent : object->owner;
}

HWND SetParent(HWND window, HWND parent) {
    WindowObject* object = FindWindowObject(window);
    WindowObject* around = FindWindowObject(parent);
    if (!object || !around || window == parent || IsChild(window, parent)) return nullptr;
    const HWND previous = object->parent;
    if (WindowObject* left = FindWindowObject(previous)) std::erase(left->children, window);
    const QPoint place = object->frame->pos();
    object->parent = parent;
    object->style |= WS_CHILD;
    around->children.insert(around->children.begin(), window);
    object->frame->setParent(around->client);
    object->frame->move(place);
    if (object->style & WS_VISIBLE) object->frame->show();
    return previous;
}

bool IsChild(HWND parent, HWND window) {
    const WindowObject* object = FindWindowObject(window);
    while (object && object->isChild()) {
        if (object->parent == parent) return true;
        object = FindWindowObject(object->parent);
    }
    return false;
}

HWND GetDlgItem(HWND parent, int id) {
    const WindowObject* object = FindWindowObject(parent);
    if (!object) return nullptr;
    for (const HWND child : object->children)
        if (GetDlgCtrlID(child) == id) return child;
    return nullptr;
}

HWND WindowFromPoint(POINT screenPoint) {
    return WindowOfWidget(QApplication::widgetAt(screenPoint.x, screenPoint.y));
}

HWND win32::TopLevelOf(HWND window) {
    while (const WindowObject* object = FindWindowObject(window)) {
        if (!object->isChild()) return window;
        window = object->parent;
    }
    return nullptr;
}

void win32::SetTopBar(HWND window, QWidget* bar) {
    WindowObject* object = FindWindowObject(window);
    if (!object || !object->isPlain()) return;
    object->surface->setTopBar(bar);
    SetWindowPos(window, nullptr, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOZORDER | SWP_FRAMECHANGED);
}
