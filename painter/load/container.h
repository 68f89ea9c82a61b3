// An object that a document of another program holds, with the painter as its editor: how that program brings
// it and takes it back. The window is the painter's document window; each call fails without a painter.
// Only hosts call these.
#pragma once

#include <functional>
#include <string>

#include "win32/win32.h"

struct KX_LIBOBJECT;

// What the other program may show while the object isn't open, in the numbers of the clipboard: its picture,
// or its rows as text.
struct PZV_OLEFORMAT {
    UINT format = 0;
    DWORD aspect = 0;
    DWORD media = 0;  // one bit for each way in which it would take it
};
struct PZV_OLEDATA {
    HBITMAP picture = nullptr;  // the caller's
    std::string text{};
};

// From here on the callback hears what the painter wants: 0 to have the object saved. While it runs it isn't
// called again.
bool PZV_ole_create(HWND window, std::function<int(unsigned code)> callback);
bool PZV_ole_destroy(HWND window);
int PZV_ole_notify(HWND window, unsigned code);

// Shows what the other program has stored: the object with its rows and the data of its OLE controls. What
// can't be read isn't shown.
bool PZV_ole_loadfromstorage(HWND window, const KX_LIBOBJECT& storage);
bool PZV_ole_savetostorage(HWND window, KX_LIBOBJECT& storage);

// Begins a new object, which the person describes. False when it was cancelled.
bool PZV_ole_initnew(HWND window);

bool PZV_ole_getextent(HWND window, DWORD aspect, SIZE* extent);
bool PZV_ole_querygetdata(HWND window, const PZV_OLEFORMAT& format);
// Gives the object's picture or rows; nothing when it can't run.
bool PZV_ole_getdata(HWND window, const PZV_OLEFORMAT& format, SIZE size, PZV_OLEDATA* data);

bool PZV_ole_sethostnames(HWND window, const std::string& objectName);
