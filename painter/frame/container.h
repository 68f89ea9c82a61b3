// An object that a document of another program holds, with the painter as its editor: how that program brings
// it and takes it back. The window is the painter's document window; each call fails without a painter.
#pragma once

#include <functional>
#include <string>

#include "win32/win32.h"

struct KX_LIBOBJECT;

// From here on the callback hears what the painter wants: 0 to have the object saved.
bool PZV_ole_create(HWND window, std::function<int(unsigned code)> callback);
bool PZV_ole_destroy(HWND window);
int PZV_ole_notify(HWND window, unsigned code);

// With its rows, and the data of its OLE controls. What a storage holds that can't be read isn't shown.
bool PZV_ole_loadfromstorage(HWND window, const KX_LIBOBJECT& storage);
bool PZV_ole_savetostorage(HWND window, KX_LIBOBJECT& storage);

bool PZV_ole_sethostnames(HWND window, const std::string& objectName);
