// What code that knows only a painter's document window sends there. An object's new name: see rebuild.h.
#pragma once

#include "win32/win32.h"

constexpr UINT PZVM_SHOWDESIGNVIEW = 3200;
constexpr UINT PZVM_OBJECTCHANGED = 3202;  // by a property dialog; lParam is passed on with PZVE_HOSTCHANGE
constexpr UINT PZVM_UNDOVIEWGONE = 3234;
constexpr UINT PZVM_SETSTATUSTEXT = 5555;  // lParam: const char*
// Of an open painter: does it hold the object of the PZV_OPENREQUEST in lParam? It then comes to front and
// answers with the window that carries its caption.
constexpr UINT PZVM_QUERYHOLDS = WM_USER + 56;
constexpr UINT PZVM_DESCRIBEOBJECT = WM_USER + 55;  // fills the PZV_OPENREQUEST in lParam; answers 1
