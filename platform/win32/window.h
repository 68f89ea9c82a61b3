// Windows and their messages. One thread; SendMessage is a direct call, PostMessage a queue in order.
// Messages that carry text: WM_SETTEXT and its like take a `const char*`, WM_GETTEXT and its like a
// `std::string*` that receives the whole text; both answer its length in bytes.
#pragma once

#include <functional>

#include "win32/resources.h"
#include "win32/types.h"

using WNDPROC = LRESULT (*)(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

// Starts the layer and ends it. A program makes one, first of all; without a display set
// QT_QPA_PLATFORM=offscreen.
class Win32Session {
  public:
    Win32Session(int& argumentCount, char** arguments);
    ~Win32Session();
    Win32Session(const Win32Session&) = delete;
    Win32Session& operator=(const Win32Session&) = delete;
};

// ---- Window classes ----
constexpr UINT CS_VREDRAW = 0x0001;
constexpr UINT CS_HREDRAW = 0x0002;
constexpr UINT CS_DBLCLKS = 0x0008;
constexpr UINT CS_GLOBALCLASS = 0x4000;

struct WNDCLASS {
    UINT style = 0;
    WNDPROC lpfnWndProc = nullptr;
    // Number of pointer-sized window words, not of bytes.
    int windowWords = 0;
    HINSTANCE hInstance = nullptr;
    HICON hIcon = nullptr;
    HCURSOR hCursor = nullptr;
    // A brush, or GetSysColorBrush(COLOR_…).
    HBRUSH hbrBackground = nullptr;
    std::string lpszClassName;
};
// Names are compared without case. False when the name is taken.
bool RegisterClass(const WNDCLASS& windowClass);

// ---- Making and ending windows ----
constexpr DWORD WS_POPUP = 0x80000000;
constexpr DWORD WS_CHILD = 0x40000000;
constexpr DWORD WS_MINIMIZE = 0x20000000;
constexpr DWORD WS_VISIBLE = 0x10000000;
constexpr DWORD WS_DISABLED = 0x08000000;
constexpr DWORD WS_CLIPSIBLINGS = 0x04000000;
constexpr DWORD WS_CLIPCHILDREN = 0x02000000;
constexpr DWORD WS_MAXIMIZE = 0x01000000;
constexpr DWORD WS_CAPTION = 0x00C00000;
constexpr DWORD WS_BORDER = 0x00800000;
constexpr DWORD WS_VSCROLL = 0x00200000;
constexpr DWORD WS_HSCROLL = 0x00100000;
constexpr DWORD WS_SYSMENU = 0x00080000;
constexpr DWORD WS_THICKFRAME = 0x00040000;
constexpr DWORD WS_GROUP = 0x00020000;
constexpr DWORD WS_TABSTOP = 0x00010000;
constexpr DWORD WS_MINIMIZEBOX = 0x00020000;
constexpr DWORD WS_MAXIMIZEBOX = 0x00010000;
constexpr DWORD WS_OVERLAPPEDWINDOW =
    WS_CAPTION | WS_SYSMENU | WS_THICKFRAME | WS_MINIMIZEBOX | WS_MAXIMIZEBOX;
constexpr DWORD WS_EX_CLIENTEDGE = 0x00000200;
constexpr DWORD WS_EX_MDICHILD = 0x00000040;
constexpr DWORD WS_EX_NOACTIVATE = 0x08000000;  // a list that drops down: the focus stays where it is
constexpr int CW_USEDEFAULT = static_cast<int>(0x80000000);

// WM_CREATE's lParam points to it.
struct CREATESTRUCT {
    void* lpCreateParams = nullptr;
    HINSTANCE hInstance = nullptr;
    // Child windows: the control id.
    HMENU hMenu = nullptr;
    HWND hwndParent = nullptr;
    int cy = 0;
    int cx = 0;
    int y = 0;
    int x = 0;
    DWORD style = 0;
    std::string lpszName;
    std::string lpszClass;
    DWORD dwExStyle = 0;
};
// For a child `menu` is its control id: see ChildId. Null when the class is unknown or WM_CREATE answers -1.
HWND CreateWindowEx(DWORD exStyle, std::string_view className, std::string_view title, DWORD style, int x,
                    int y, int width, int height, HWND parent, HMENU menu, HINSTANCE module, void* parameter);
inline HMENU ChildId(int id) {
    return reinterpret_cast<HMENU>(static_cast<std::intptr_t>(id));
}
// WM_DESTROY goes to the window, then to its children; WM_NCDESTROY last. Allowed inside any handler.
bool DestroyWindow(HWND window);
bool IsWindow(HWND window);

// ---- Words, properties, names ----
// Indexes from 0 are the class's own words, one handle or address each.
constexpr int GWL_WNDPROC = -4;
constexpr int GWL_HINSTANCE = -6;
constexpr int GWL_HWNDPARENT = -8;
constexpr int GWL_ID = -12;
constexpr int GWL_STYLE = -16;
constexpr int GWL_EXSTYLE = -20;
constexpr int GWL_USERDATA = -21;
// Dialogs: the answer to a notification.
constexpr int DWL_MSGRESULT = 0;
std::intptr_t GetWindowLong(HWND window, int index);
std::intptr_t SetWindowLong(HWND window, int index, std::intptr_t value);  // the old value
void* GetProp(HWND window, std::string_view name);
bool SetProp(HWND window, std::string_view name, void* value);
void* RemoveProp(HWND window, std::string_view name);
std::string GetWindowText(HWND window);
bool SetWindowText(HWND window, std::string_view text);
std::string GetClassName(HWND window);
int GetDlgCtrlID(HWND window);

// ---- Family ----
constexpr UINT GW_HWNDFIRST = 0;
constexpr UINT GW_HWNDLAST = 1;
constexpr UINT GW_HWNDNEXT = 2;
constexpr UINT GW_HWNDPREV = 3;
constexpr UINT GW_OWNER = 4;
constexpr UINT GW_CHILD = 5;
HWND GetWindow(HWND window, UINT relation);
HWND GetParent(HWND window);
HWND SetParent(HWND window, HWND parent);
bool IsChild(HWND parent, HWND window);
HWND GetDlgItem(HWND parent, int id);
HWND WindowFromPoint(POINT screenPoint);

// ---- Place, size, state ----
constexpr UINT SWP_NOSIZE = 0x0001;
constexpr UINT SWP_NOMOVE = 0x0002;
constexpr UINT SWP_NOZORDER = 0x0004;
constexpr UINT SWP_NOREDRAW = 0x0008;
constexpr UINT SWP_NOACTIVATE = 0x0010;
constexpr UINT SWP_FRAMECHANGED = 0x0020;
constexpr UINT SWP_SHOWWINDOW = 0x0040;
constexpr UINT SWP_HIDEWINDOW = 0x0080;
inline const HWND HWND_TOP = nullptr;
inline const HWND HWND_BOTTOM = reinterpret_cast<HWND>(std::intptr_t{1});
constexpr int SW_HIDE = 0;
constexpr int SW_SHOWNORMAL = 1;
constexpr int SW_SHOWMINIMIZED = 2;
constexpr int SW_MAXIMIZE = 3;
constexpr int SW_SHOWNOACTIVATE = 4;
constexpr int SW_SHOW = 5;
constexpr int SW_RESTORE = 9;
bool SetWindowPos(HWND window, HWND insertAfter, int x, int y, int width, int height, UINT flags);
bool MoveWindow(HWND window, int x, int y, int width, int height, bool repaint);
bool BringWindowToTop(HWND window);
bool ShowWindow(HWND window, int command);  // whether it was visible
bool IsWindowVisible(HWND window);
bool EnableWindow(HWND window, bool enable);  // whether it was disabled
bool IsWindowEnabled(HWND window);
bool IsIconic(HWND window);
bool IsZoomed(HWND window);
bool GetClientRect(HWND window, RECT* rect);
bool GetWindowRect(HWND window, RECT* screenRect);
bool ClientToScreen(HWND window, POINT* point);
bool ScreenToClient(HWND window, POINT* point);
int MapWindowPoints(HWND from, HWND to, POINT* points, unsigned count);

// ---- Messages ----
constexpr UINT WM_NULL = 0x0000;
constexpr UINT WM_CREATE = 0x0001;
constexpr UINT WM_DESTROY = 0x0002;
constexpr UINT WM_MOVE = 0x0003;
constexpr UINT WM_SIZE = 0x0005;
constexpr UINT WM_ACTIVATE = 0x0006;
constexpr UINT WM_SETFOCUS = 0x0007;
constexpr UINT WM_KILLFOCUS = 0x0008;
constexpr UINT WM_ENABLE = 0x000A;
constexpr UINT WM_SETREDRAW = 0x000B;
constexpr UINT WM_SETTEXT = 0x000C;
constexpr UINT WM_GETTEXT = 0x000D;
constexpr UINT WM_GETTEXTLENGTH = 0x000E;
constexpr UINT WM_PAINT = 0x000F;
constexpr UINT WM_CLOSE = 0x0010;
constexpr UINT WM_QUERYENDSESSION = 0x0011;
constexpr UINT WM_ERASEBKGND = 0x0014;
constexpr UINT WM_SHOWWINDOW = 0x0018;
constexpr UINT WM_SETCURSOR = 0x0020;
constexpr UINT WM_MOUSEACTIVATE = 0x0021;
constexpr UINT WM_DRAWITEM = 0x002B;
constexpr UINT WM_MEASUREITEM = 0x002C;
constexpr UINT WM_SETFONT = 0x0030;
constexpr UINT WM_GETFONT = 0x0031;
constexpr UINT WM_NOTIFY = 0x004E;
constexpr UINT WM_HELP = 0x0053;  // F1 in a dialog, innermost first; answers whether there was help
constexpr UINT WM_CONTEXTMENU = 0x007B;
constexpr UINT WM_STYLECHANGED = 0x007D;
constexpr UINT WM_SETICON = 0x0080;  // lParam: an icon for the caption
constexpr UINT WM_NCDESTROY = 0x0082;
constexpr UINT WM_GETDLGCODE = 0x0087;
constexpr UINT WM_KEYDOWN = 0x0100;
constexpr UINT WM_KEYUP = 0x0101;
constexpr UINT WM_CHAR = 0x0102;
constexpr UINT WM_SYSKEYDOWN = 0x0104;
constexpr UINT WM_INITDIALOG = 0x0110;
constexpr UINT WM_COMMAND = 0x0111;
constexpr UINT WM_TIMER = 0x0113;
constexpr UINT WM_HSCROLL = 0x0114;
constexpr UINT WM_VSCROLL = 0x0115;
constexpr UINT WM_INITMENU = 0x0116;
constexpr UINT WM_INITMENUPOPUP = 0x0117;
constexpr UINT WM_MENUSELECT = 0x011F;
constexpr UINT WM_CTLCOLOREDIT = 0x0133;
constexpr UINT WM_CTLCOLORSTATIC = 0x0138;
constexpr UINT WM_MOUSEMOVE = 0x0200;
constexpr UINT WM_LBUTTONDOWN = 0x0201;
constexpr UINT WM_LBUTTONUP = 0x0202;
constexpr UINT WM_LBUTTONDBLCLK = 0x0203;
constexpr UINT WM_RBUTTONDOWN = 0x0204;
constexpr UINT WM_RBUTTONUP = 0x0205;
constexpr UINT WM_RBUTTONDBLCLK = 0x0206;
constexpr UINT WM_MBUTTONDOWN = 0x0207;
constexpr UINT WM_MBUTTONUP = 0x0208;
constexpr UINT WM_MOUSEWHEEL = 0x020A;
constexpr UINT WM_CAPTURECHANGED = 0x0215;
constexpr UINT WM_MDIACTIVATE = 0x0222;
constexpr UINT WM_MOUSELEAVE = 0x02A3;
constexpr UINT WM_CUT = 0x0300;
constexpr UINT WM_COPY = 0x0301;
constexpr UINT WM_PASTE = 0x0302;
constexpr UINT WM_CLEAR = 0x0303;
constexpr UINT WM_UNDO = 0x0304;
constexpr UINT WM_QUERYNEWPALETTE = 0x030F;
constexpr UINT WM_PALETTECHANGED = 0x0311;
constexpr UINT WM_USER = 0x0400;

// WM_SIZE types
constexpr WPARAM SIZE_RESTORED = 0;
constexpr WPARAM SIZE_MINIMIZED = 1;
constexpr WPARAM SIZE_MAXIMIZED = 2;
// WM_SETCURSOR hit code and WM_MOUSEACTIVATE answers
constexpr int HTCLIENT = 1;
constexpr int MA_ACTIVATE = 1;
// WM_GETDLGCODE answers
constexpr int DLGC_WANTARROWS = 0x0001;
constexpr int DLGC_WANTTAB = 0x0002;
constexpr int DLGC_WANTALLKEYS = 0x0004;
constexpr int DLGC_WANTCHARS = 0x0080;

LRESULT SendMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
// Posted messages to a window that is gone are dropped.
bool PostMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
LRESULT DefWindowProc(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
LRESULT CallWindowProc(WNDPROC procedure, HWND window, UINT message, WPARAM wParam, LPARAM lParam);
// Runs the program until PostQuitMessage; answers the exit code.
int RunMessageLoop();
void PostQuitMessage(int exitCode);
// Handles all that waits, then returns: for page loops, retrievals and tests.
void PumpMessages();
// Runs the loop until `done` answers true; modal dialogs and drags stand on it.
void PumpMessagesUntil(const std::function<bool()>& done);

// ---- Timers ----
using TIMERPROC = void (*)(HWND window, UINT message, std::uintptr_t id, DWORD time);
std::uintptr_t SetTimer(HWND window, std::uintptr_t id, UINT milliseconds, TIMERPROC procedure);
bool KillTimer(HWND window, std::uintptr_t id);
DWORD GetTickCount();

// ---- Mouse and keys ----
constexpr WPARAM MK_LBUTTON = 0x0001;
constexpr WPARAM MK_RBUTTON = 0x0002;
constexpr WPARAM MK_SHIFT = 0x0004;
constexpr WPARAM MK_CONTROL = 0x0008;
constexpr int VK_LBUTTON = 0x01;
constexpr int VK_RBUTTON = 0x02;
constexpr int VK_BACK = 0x08;
constexpr int VK_TAB = 0x09;
constexpr int VK_RETURN = 0x0D;
constexpr int VK_SHIFT = 0x10;
constexpr int VK_CONTROL = 0x11;
constexpr int VK_MENU = 0x12;
constexpr int VK_ESCAPE = 0x1B;
constexpr int VK_SPACE = 0x20;
constexpr int VK_PRIOR = 0x21;
constexpr int VK_NEXT = 0x22;
constexpr int VK_END = 0x23;
constexpr int VK_HOME = 0x24;
constexpr int VK_LEFT = 0x25;
constexpr int VK_UP = 0x26;
constexpr int VK_RIGHT = 0x27;
constexpr int VK_DOWN = 0x28;
constexpr int VK_INSERT = 0x2D;
constexpr int VK_DELETE = 0x2E;
constexpr int VK_F1 = 0x70;  // … VK_F12 = 0x7B; letters and digits are their ASCII capitals
constexpr int VK_F4 = 0x73;
constexpr int VK_F6 = 0x75;
constexpr int VK_F12 = 0x7B;
// Negative while the key is down.
short GetKeyState(int virtualKey);
HWND SetCapture(HWND window);
bool ReleaseCapture();
HWND GetCapture();
HWND SetFocus(HWND window);
HWND GetFocus();
HWND GetActiveWindow();
bool SetForegroundWindow(HWND window);
bool GetCursorPos(POINT* screenPoint);
bool SetCursorPos(int x, int y);
HCURSOR SetCursor(HCURSOR cursor);

// ---- Repainting ----
constexpr UINT RDW_INVALIDATE = 0x0001;
constexpr UINT RDW_ERASE = 0x0004;
constexpr UINT RDW_ALLCHILDREN = 0x0080;
constexpr UINT RDW_UPDATENOW = 0x0100;
bool InvalidateRect(HWND window, const RECT* rect, bool erase);
bool UpdateWindow(HWND window);
bool RedrawWindow(HWND window, const RECT* rect, HRGN region, UINT flags);
// Moves what the window shows and invalidates the strip that appears.
bool ScrollWindow(HWND window, int dx, int dy, const RECT* scroll, const RECT* clip);

// ---- Scroll bars ----
constexpr int SB_HORZ = 0;
constexpr int SB_VERT = 1;
constexpr int SB_CTL = 2;
constexpr int SB_LINEUP = 0;
constexpr int SB_LINEDOWN = 1;
constexpr int SB_PAGEUP = 2;
constexpr int SB_PAGEDOWN = 3;
constexpr int SB_THUMBPOSITION = 4;
constexpr int SB_THUMBTRACK = 5;
constexpr int SB_TOP = 6;
constexpr int SB_BOTTOM = 7;
constexpr int SB_ENDSCROLL = 8;
bool SetScrollRange(HWND window, int bar, int minimum, int maximum, bool redraw);
bool GetScrollRange(HWND window, int bar, int* minimum, int* maximum);
int SetScrollPos(HWND window, int bar, int position, bool redraw);
int GetScrollPos(HWND window, int bar);
// Length of the thumb, in the range's own unit; 0 lets the layer choose.
void SetScrollPage(HWND window, int bar, int page);
bool ShowScrollBar(HWND window, int bar, bool show);
