// What code that knows only a painter's document window sends there.
#pragma once

#include <string>

#include "win32/win32.h"

struct PZV_PAINTER;

constexpr UINT PZVM_REFRESHNESTED = 1224;  // an object was saved: KX_APPRECORD::savedObject
constexpr WPARAM kObjectSaved = 2;         // what KXFM_OBJECTSAVED tells
// The window in which the design ran has changed it: const ZVE_OBJECT*, in lParam.
constexpr UINT PZVM_OBJECTRETURNED = WM_USER + 38;
constexpr UINT PZVM_RUNWINDOWGONE = WM_USER + 39;  // that window has closed
constexpr UINT PZVM_SHOWDESIGNVIEW = 3200;
// An object was loaded or saved: PZV_OBJECTNAMED, in lParam.
constexpr UINT PZVM_OBJECTNAMED = 3201;
struct PZV_OBJECTNAMED {
    std::string title;
    std::string objectName;
    PZV_PAINTER* painter = nullptr;
};
constexpr UINT PZVM_OBJECTCHANGED = 3202;  // by a property dialog; lParam is passed on with PZVE_HOSTCHANGE
constexpr UINT PZVM_UNDOVIEWGONE = 3234;
constexpr UINT PZVM_SETSTATUSTEXT = 5555;    // lParam: const char*
constexpr UINT PZVM_WRITELAYOUTINFO = 9999;  // by test programs; wParam: PZV_LAYOUTINFO
// Of an open painter: does it hold the object of the PZV_OPENREQUEST in lParam? It then comes to front and
// answers with the window that carries its caption.
constexpr UINT PZVM_QUERYHOLDS = WM_USER + 56;
constexpr UINT PZVM_DESCRIBEOBJECT = WM_USER + 55;  // fills the PZV_OPENREQUEST in lParam; answers 1

// ---- What the host may ask any document; each pair of numbers asks the same ----
// To save what was changed. 1: the person wants to go on with it.
constexpr UINT PZVM_SETTLECHANGES[] = {WM_USER + 58, WM_USER + 59};
constexpr UINT PZVM_ISPAINTER[] = {WM_USER + 60, WM_USER + 61};  // answers 1
// Both write the address of the application's record to the place in lParam.
constexpr UINT PZVM_MAYCLOSE = WM_USER + 71;  // answers 1 when it may
constexpr UINT PZVM_GETAPP = WM_USER + 72;
