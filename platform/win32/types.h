// Handles, words and rectangles that all of the window layer shares.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

using BYTE = std::uint8_t;
using WORD = std::uint16_t;
using DWORD = std::uint32_t;
using UINT = unsigned int;
using BOOL = int;
constexpr BOOL FALSE = 0;
constexpr BOOL TRUE = 1;

// Words that can carry a handle or an address are as wide as one.
using WPARAM = std::uintptr_t;
using LPARAM = std::intptr_t;
using LRESULT = std::intptr_t;

// Handles are numbers in pointer's clothing, never addresses: a stale one is recognised, not followed.
using HWND = struct WindowHandle*;
using HMENU = struct MenuHandle*;
using HACCEL = struct AcceleratorHandle*;
using HCURSOR = struct CursorHandle*;
using HICON = struct IconHandle*;
using HDC = struct DeviceContextHandle*;

// Drawing objects. Each kind converts to HGDIOBJ, and SelectObject gives back the kind that it took.
struct GdiObject {};
struct GdiPen : GdiObject {};
struct GdiBrush : GdiObject {};
struct GdiFont : GdiObject {};
struct GdiBitmap : GdiObject {};
struct GdiRegion : GdiObject {};
using HGDIOBJ = GdiObject*;
using HPEN = GdiPen*;
using HBRUSH = GdiBrush*;
using HFONT = GdiFont*;
using HBITMAP = GdiBitmap*;
using HRGN = GdiRegion*;

struct POINT {
    int x = 0;
    int y = 0;
    bool operator==(const POINT&) const = default;
};
struct SIZE {
    int cx = 0;
    int cy = 0;
    bool operator==(const SIZE&) const = default;
};
// Right and bottom lie one pixel outside.
struct RECT {
    int left = 0;
    int top = 0;
    int right = 0;
    int bottom = 0;
    bool operator==(const RECT&) const = default;
};

constexpr WORD LOWORD(std::uintptr_t word) {
    return static_cast<WORD>(word & 0xFFFF);
}
constexpr WORD HIWORD(std::uintptr_t word) {
    return static_cast<WORD>((word >> 16) & 0xFFFF);
}
constexpr std::uintptr_t MAKELONG(unsigned low, unsigned high) {
    return (static_cast<std::uintptr_t>(high & 0xFFFF) << 16) | (low & 0xFFFF);
}
constexpr WPARAM MAKEWPARAM(unsigned low, unsigned high) {
    return MAKELONG(low, high);
}
constexpr LPARAM MAKELPARAM(unsigned low, unsigned high) {
    return static_cast<LPARAM>(MAKELONG(low, high));
}
// Signed halves of a mouse position.
constexpr int GET_X_LPARAM(LPARAM position) {
    return static_cast<std::int16_t>(LOWORD(static_cast<std::uintptr_t>(position)));
}
constexpr int GET_Y_LPARAM(LPARAM position) {
    return static_cast<std::int16_t>(HIWORD(static_cast<std::uintptr_t>(position)));
}

// 0x00BBGGRR
using COLORREF = std::uint32_t;
constexpr COLORREF RGB(unsigned red, unsigned green, unsigned blue) {
    return (red & 0xFF) | ((green & 0xFF) << 8) | ((blue & 0xFF) << 16);
}
constexpr BYTE GetRValue(COLORREF color) {
    return static_cast<BYTE>(color);
}
constexpr BYTE GetGValue(COLORREF color) {
    return static_cast<BYTE>(color >> 8);
}
constexpr BYTE GetBValue(COLORREF color) {
    return static_cast<BYTE>(color >> 16);
}

constexpr void SetRect(RECT* rect, int left, int top, int right, int bottom) {
    *rect = {left, top, right, bottom};
}
constexpr void OffsetRect(RECT* rect, int dx, int dy) {
    *rect = {rect->left + dx, rect->top + dy, rect->right + dx, rect->bottom + dy};
}
constexpr void InflateRect(RECT* rect, int dx, int dy) {
    *rect = {rect->left - dx, rect->top - dy, rect->right + dx, rect->bottom + dy};
}
constexpr bool IsRectEmpty(const RECT& rect) {
    return rect.left >= rect.right || rect.top >= rect.bottom;
}
constexpr bool PtInRect(const RECT& rect, POINT point) {
    return point.x >= rect.left && point.x < rect.right && point.y >= rect.top && point.y < rect.bottom;
}
// The rectangle with its corners in their order.
RECT OrderedRect(const RECT& rect);
// False, and an empty result, when the two have no pixel in common.
bool IntersectRect(RECT* common, const RECT& a, const RECT& b);
// An empty rectangle adds nothing.
bool UnionRect(RECT* both, const RECT& a, const RECT& b);

// number * numerator / denominator, rounded half away from zero, without overflow between; -1 for a zero
// denominator.
int MulDiv(int number, int numerator, int denominator);
