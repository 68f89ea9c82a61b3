// Dialogs, property sheets and message boxes.
#pragma once

#include <span>
#include <string>

#include "win32/dialog_template.h"
#include "win32/resources.h"
#include "win32/types.h"
#include "win32/window.h"

constexpr int IDOK = 1;
constexpr int IDCANCEL = 2;
constexpr int IDABORT = 3;
constexpr int IDRETRY = 4;
constexpr int IDIGNORE = 5;
constexpr int IDYES = 6;
constexpr int IDNO = 7;

// ---- Dialogs ----
// Answers whether it handled the message. WM_INITDIALOG: wParam the control that gets the focus, lParam the
// parameter; a true answer leaves the focus there, unless the procedure moved it itself. Enter comes as the
// default button's command, Escape and the close button as IDCANCEL. Notifications are answered by
// DWL_MSGRESULT.
using DLGPROC = std::intptr_t (*)(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam);

// Runs until EndDialog and answers its result; 0 when the dialog or its owner was destroyed before, -1 when
// the module has no such template. Posted messages and timers run on.
std::intptr_t DialogBoxIndirectParam(HINSTANCE module, const DialogTemplate& dialogTemplate, HWND owner,
                                     DLGPROC procedure, LPARAM parameter);
bool EndDialog(HWND dialog, std::intptr_t result);
// Modeless; DestroyWindow ends it. Its keys work without any loop of the caller's. A template with WS_CHILD
// makes a pane inside its owner.
HWND CreateDialogIndirectParam(HINSTANCE module, const DialogTemplate& dialogTemplate, HWND owner,
                               DLGPROC procedure, LPARAM parameter);
// Shows a hidden dialog that takes all input from the other windows until it goes, without waiting for that.
void ShowAlone(HWND dialog);

// Gives a window that the procedure made the cell of a control, which is hidden. The window keeps up with
// the dialog's font and size like any other.
bool PlaceInDialog(HWND dialog, int placeholder, HWND window);
// A control that is moved or sized by SetWindowPos or MoveWindow, or a dialog that is sized so, ends the
// dialog's own layout: from then on everything stays where it is put.

std::string GetDlgItemText(HWND dialog, int id);
bool SetDlgItemText(HWND dialog, int id, std::string_view text);
// `translated` (or null) tells whether the text was a number in range.
UINT GetDlgItemInt(HWND dialog, int id, bool* translated, bool isSigned);
bool SetDlgItemInt(HWND dialog, int id, UINT value, bool isSigned);
LRESULT SendDlgItemMessage(HWND dialog, int id, UINT message, WPARAM wParam, LPARAM lParam);
bool CheckDlgButton(HWND dialog, int id, WPARAM state);
WPARAM IsDlgButtonChecked(HWND dialog, int id);
bool CheckRadioButton(HWND dialog, int first, int last, int checked);
constexpr UINT DM_GETDEFID = WM_USER + 0;
constexpr UINT DM_SETDEFID = WM_USER + 1;
constexpr int DC_HASDEFID = 0x534B;

// ---- Property sheets ----
constexpr DWORD PSP_USETITLE = 0x08;
constexpr DWORD PSP_HASHELP = 0x20;
// WM_INITDIALOG's lParam points to it.
struct PROPSHEETPAGE {
    DWORD dwFlags = 0;
    HINSTANCE hInstance = nullptr;
    unsigned pszTemplate = 0;
    // With PSP_USETITLE; else the template's title names the tab.
    std::string pszTitle;
    DLGPROC pfnDlgProc = nullptr;
    LPARAM lParam = 0;
};
constexpr DWORD PSH_PROPSHEETPAGE = 0x0008;
constexpr DWORD PSH_NOAPPLYNOW = 0x0080;
struct PROPSHEETHEADER {
    DWORD dwFlags = PSH_PROPSHEETPAGE;
    HWND hwndParent = nullptr;
    HINSTANCE hInstance = nullptr;
    std::string pszCaption;
    int nStartPage = 0;
    // The caller's; they outlive the sheet.
    std::span<const PROPSHEETPAGE> ppsp;
};
// Positive when the person confirmed or applied anything, 0 when not, -1 when a page could not be made.
std::intptr_t PropertySheet(const PROPSHEETHEADER& header);

// To the page, by WM_NOTIFY with an NMHDR from the sheet; the page answers by DWL_MSGRESULT.
constexpr UINT PSN_SETACTIVE = NotifyCode(-200);
constexpr UINT PSN_KILLACTIVE = NotifyCode(-201);  // TRUE keeps the page in front
constexpr UINT PSN_APPLY = NotifyCode(-202);
constexpr UINT PSN_RESET = NotifyCode(-203);
constexpr UINT PSN_HELP = NotifyCode(-205);
constexpr std::intptr_t PSNRET_NOERROR = 0;
constexpr std::intptr_t PSNRET_INVALID =
    1;  // to PSN_APPLY: nothing is confirmed, and the page comes to front
// To the sheet, the page's parent.
constexpr UINT PSM_SETCURSEL = WM_USER + 101;  // wParam: the page's number
constexpr UINT PSM_CHANGED = WM_USER + 104;    // wParam: the page
constexpr UINT PSM_UNCHANGED = WM_USER + 109;
constexpr UINT PSM_APPLY = WM_USER + 110;        // answers whether all pages agreed
constexpr UINT PSM_PRESSBUTTON = WM_USER + 113;  // wParam: PSBTN_…
constexpr WPARAM PSBTN_OK = 3;
constexpr WPARAM PSBTN_APPLYNOW = 4;
constexpr WPARAM PSBTN_CANCEL = 5;
constexpr WPARAM PSBTN_HELP = 6;

// ---- Message boxes ----
constexpr UINT MB_OK = 0x00;
constexpr UINT MB_OKCANCEL = 0x01;
constexpr UINT MB_ABORTRETRYIGNORE = 0x02;
constexpr UINT MB_YESNOCANCEL = 0x03;
constexpr UINT MB_YESNO = 0x04;
constexpr UINT MB_RETRYCANCEL = 0x05;
constexpr UINT MB_ICONHAND = 0x10;
constexpr UINT MB_ICONQUESTION = 0x20;
constexpr UINT MB_ICONEXCLAMATION = 0x30;
constexpr UINT MB_ICONASTERISK = 0x40;
constexpr UINT MB_DEFBUTTON2 = 0x100;
// Answers the pressed button's id. Waits like a modal dialog.
int MessageBox(HWND owner, std::string_view text, std::string_view caption, UINT flags);
