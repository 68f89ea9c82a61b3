// The SELECT of an object as a plain text. Only hosts show this dialog:
//
//     PZV_SELECTCHANGE change = pzvSelectChangeOf(painter);
//     DialogBoxIndirectParam(zvResources(), *zvResources()->dialog(PZV_MODIFYSELECTID), owner,
//                            PZV_ModifySelectDlgProc, reinterpret_cast<LPARAM>(&change));
#pragma once

#include <functional>
#include <string>

#include "engine/expression/request.h"
#include "win32/win32.h"

// The numbers of its controls.
namespace modify_select {
enum Id {
    kText = 110,
    kVerify,
    kFunctions,
    kPlus,
    kMinus,
    kOpen,
    kTimes,
    kDividedBy,
    kClose,
    kArguments,
    kArgumentList,
    kArgumentLabel,
    kHelp
};
}  // namespace modify_select

// What the dialog begins with and then holds. The object has it with OK.
struct PZV_SELECTCHANGE {
    std::string sql;
    PZV_ARGLIST arguments;
    // Tells over the dialog whether the database takes it.
    std::function<void(HWND dialog, const PZV_SELECTCHANGE& entered)> verify;
    // False after the person was told over the dialog why not.
    std::function<bool(HWND dialog, const PZV_SELECTCHANGE& entered)> apply;
};
constexpr unsigned PZV_MODIFYSELECTID = 3408;
std::intptr_t PZV_ModifySelectDlgProc(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam);
