// Drawing: device contexts on windows, bitmaps and printer pages, and the objects selected into them.
// A window keeps its picture between paints, so it can be read, inverted and put back exactly.
#pragma once

#include <span>
#include <vector>

#include "win32/types.h"

// ---- Device contexts ----
struct PAINTSTRUCT {
    HDC hdc = nullptr;
    bool fErase = false;
    RECT rcPaint;
};
HDC BeginPaint(HWND window, PAINTSTRUCT* paint);
bool EndPaint(HWND window, const PAINTSTRUCT* paint);
// A null window stands for the screen: good for measuring.
HDC GetDC(HWND window);
int ReleaseDC(HWND window, HDC dc);
HDC CreateCompatibleDC(HDC dc);
bool DeleteDC(HDC dc);

constexpr int HORZRES = 8;
constexpr int VERTRES = 10;
constexpr int BITSPIXEL = 12;
constexpr int PLANES = 14;
constexpr int RASTERCAPS = 38;
constexpr int LOGPIXELSX = 88;
constexpr int LOGPIXELSY = 90;
constexpr int PHYSICALWIDTH = 110;
constexpr int PHYSICALHEIGHT = 111;
constexpr int PHYSICALOFFSETX = 112;
constexpr int PHYSICALOFFSETY = 113;
int GetDeviceCaps(HDC dc, int index);

// ---- Objects ----
bool DeleteObject(HGDIOBJ object);
HPEN SelectObject(HDC dc, HPEN pen);
HBRUSH SelectObject(HDC dc, HBRUSH brush);
HFONT SelectObject(HDC dc, HFONT font);
HBITMAP SelectObject(HDC dc, HBITMAP bitmap);  // memory contexts only

constexpr int PS_SOLID = 0;
constexpr int PS_DASH = 1;
constexpr int PS_DOT = 2;
constexpr int PS_DASHDOT = 3;
constexpr int PS_DASHDOTDOT = 4;
constexpr int PS_NULL = 5;
constexpr int PS_INSIDEFRAME = 6;
HPEN CreatePen(int style, int width, COLORREF color);

constexpr int HS_HORIZONTAL = 0;
constexpr int HS_VERTICAL = 1;
constexpr int HS_FDIAGONAL = 2;
constexpr int HS_BDIAGONAL = 3;
constexpr int HS_CROSS = 4;
constexpr int HS_DIAGCROSS = 5;
HBRUSH CreateSolidBrush(COLORREF color);
HBRUSH CreateHatchBrush(int hatch, COLORREF color);

enum class StockPen { White = 6, Black = 7, Null = 8 };
enum class StockBrush { White = 0, LightGray = 1, Gray = 2, DarkGray = 3, Black = 4, Null = 5 };
enum class StockFont { SystemFixed = 16, AnsiVariable = 12, DefaultGui = 17 };
// Stock objects and system colour brushes need no deleting; DeleteObject leaves them alone.
HPEN GetStockObject(StockPen pen);
HBRUSH GetStockObject(StockBrush brush);
HFONT GetStockObject(StockFont font);

// ---- Fonts and text ----
struct LOGFONT {
    // Negative: the height of the letters; positive: of the line. In pixels.
    int lfHeight = 0;
    // The same before it was rounded, for displays with finer pixels; 0: it wasn't.
    double lfExactHeight = 0;
    int lfWidth = 0;
    int lfEscapement = 0;
    int lfOrientation = 0;
    int lfWeight = 400;
    BYTE lfItalic = 0;
    BYTE lfUnderline = 0;
    BYTE lfStrikeOut = 0;
    BYTE lfCharSet = 0;
    BYTE lfOutPrecision = 0;
    BYTE lfClipPrecision = 0;
    BYTE lfQuality = 0;
    BYTE lfPitchAndFamily = 0;
    std::string lfFaceName;
    bool operator==(const LOGFONT&) const = default;
};
HFONT CreateFontIndirect(const LOGFONT& font);
bool GetFontDescription(HFONT font, LOGFONT* description);

struct TEXTMETRIC {
    int tmHeight = 0;
    int tmAscent = 0;
    int tmDescent = 0;
    int tmInternalLeading = 0;
    int tmExternalLeading = 0;
    int tmAveCharWidth = 0;
    int tmMaxCharWidth = 0;
    int tmWeight = 0;
};
bool GetTextMetrics(HDC dc, TEXTMETRIC* metrics);
std::string GetTextFace(HDC dc);
SIZE GetTextExtent(HDC dc, std::string_view text);
bool TextOut(HDC dc, int x, int y, std::string_view text);

constexpr UINT DT_LEFT = 0x0000;
constexpr UINT DT_CENTER = 0x0001;
constexpr UINT DT_RIGHT = 0x0002;
constexpr UINT DT_VCENTER = 0x0004;
constexpr UINT DT_BOTTOM = 0x0008;
constexpr UINT DT_WORDBREAK = 0x0010;
constexpr UINT DT_SINGLELINE = 0x0020;
constexpr UINT DT_NOCLIP = 0x0100;
constexpr UINT DT_CALCRECT = 0x0400;
constexpr UINT DT_NOPREFIX = 0x0800;
constexpr UINT DT_END_ELLIPSIS = 0x8000;
constexpr UINT DT_RTLREADING = 0x20000;
// Answers the height of the text. "&" marks the next letter unless DT_NOPREFIX.
int DrawText(HDC dc, std::string_view text, RECT* rect, UINT format);
// The lines into which DrawText breaks the text, without the marks of letters.
std::vector<std::string> BreakText(HDC dc, std::string_view text, int width, UINT format);

// One line, from edge to edge. Letters stand between pixels, as on paper; what is left or missing goes
// between them where it is little, and between words where it is much.
void DrawSpreadLine(HDC dc, std::string_view line, const RECT& rect);

constexpr int TRANSPARENT = 1;
constexpr int OPAQUE = 2;
int SetBkMode(HDC dc, int mode);
COLORREF SetBkColor(HDC dc, COLORREF color);
COLORREF SetTextColor(HDC dc, COLORREF color);
COLORREF GetTextColor(HDC dc);

// ---- Shapes: outlined with the pen, filled with the brush; right and bottom edges stay free ----
constexpr int R2_BLACK = 1;
constexpr int R2_NOT = 6;
constexpr int R2_XORPEN = 7;
constexpr int R2_COPYPEN = 13;
// NOT and XOR drawn twice leave every pixel as it was.
int SetROP2(HDC dc, int operation);
bool Rectangle(HDC dc, int left, int top, int right, int bottom);
bool RoundRect(HDC dc, int left, int top, int right, int bottom, int cornerWidth, int cornerHeight);
bool Ellipse(HDC dc, int left, int top, int right, int bottom);
bool Arc(HDC dc, int left, int top, int right, int bottom, int xStart, int yStart, int xEnd, int yEnd);
bool Chord(HDC dc, int left, int top, int right, int bottom, int xStart, int yStart, int xEnd, int yEnd);
bool Pie(HDC dc, int left, int top, int right, int bottom, int xStart, int yStart, int xEnd, int yEnd);
bool Polygon(HDC dc, const POINT* points, int count);
bool MoveToEx(HDC dc, int x, int y, POINT* previous);
// The last pixel is not drawn.
bool LineTo(HDC dc, int x, int y);
COLORREF SetPixel(HDC dc, int x, int y, COLORREF color);
COLORREF GetPixel(HDC dc, int x, int y);
bool FillRect(HDC dc, const RECT& rect, HBRUSH brush);
bool FrameRect(HDC dc, const RECT& rect, HBRUSH brush);
bool InvertRect(HDC dc, const RECT& rect);
bool DrawFocusRect(HDC dc, const RECT& rect);  // drawn by XOR
bool DrawIcon(HDC dc, int x, int y, HICON icon);

// ---- Smooth shapes: without pen and brush, and slanted edges show no steps ----
// Places may lie between pixels: x and y are the edges of pixels, not their middles.
struct POINTF {
    double x = 0;
    double y = 0;
    bool operator==(const POINTF&) const = default;
};
bool FillSmooth(HDC dc, std::span<const POINTF> corners, COLORREF color, double opacity = 1);
// The points are the line's middle; one that runs along the pixels covers whole ones. Styles are those of
// pens.
bool StrokeSmooth(HDC dc, std::span<const POINTF> points, double width, COLORREF color, int style = PS_SOLID);

// ---- Bitmaps ----
struct BITMAP {
    int bmWidth = 0;
    int bmHeight = 0;
    int bmBitsPixel = 0;
};
constexpr DWORD SRCCOPY = 0x00CC0020;
constexpr DWORD SRCPAINT = 0x00EE0086;
constexpr DWORD SRCAND = 0x008800C6;
constexpr DWORD SRCINVERT = 0x00660046;
constexpr DWORD PATCOPY = 0x00F00021;
constexpr DWORD PATINVERT = 0x005A0049;
constexpr DWORD DSTINVERT = 0x00550009;
HBITMAP CreateCompatibleBitmap(HDC dc, int width, int height);
bool GetBitmapSize(HBITMAP bitmap, BITMAP* description);
bool BitBlt(HDC target, int x, int y, int width, int height, HDC source, int xSource, int ySource,
            DWORD operation);
bool PatBlt(HDC dc, int x, int y, int width, int height, DWORD operation);
// Draws with the bitmap's own transparency.
bool DrawBitmap(HDC dc, int x, int y, int width, int height, HBITMAP bitmap);
// Any picture format that the layer reads, from a file or from bytes in memory; null when unreadable.
HBITMAP LoadPictureFile(std::string_view path);
HBITMAP LoadPictureData(std::string_view bytes);
bool SavePictureFile(HBITMAP bitmap, std::string_view path);

// ---- Regions and clipping ----
constexpr int RGN_AND = 1;
constexpr int RGN_OR = 2;
constexpr int RGN_DIFF = 4;
HRGN CreateRectRgn(int left, int top, int right, int bottom);
int CombineRgn(HRGN result, HRGN a, HRGN b, int mode);
// The context keeps a copy; a null region ends all clipping.
int SelectClipRgn(HDC dc, HRGN region);
int IntersectClipRect(HDC dc, int left, int top, int right, int bottom);
bool RectVisible(HDC dc, const RECT& rect);
int SaveDC(HDC dc);
bool RestoreDC(HDC dc, int saved);

// ---- The user's colours and measures ----
constexpr int COLOR_SCROLLBAR = 0;
constexpr int COLOR_BACKGROUND = 1;
constexpr int COLOR_ACTIVECAPTION = 2;
constexpr int COLOR_MENU = 4;
constexpr int COLOR_WINDOW = 5;
constexpr int COLOR_WINDOWFRAME = 6;
constexpr int COLOR_MENUTEXT = 7;
constexpr int COLOR_WINDOWTEXT = 8;
constexpr int COLOR_CAPTIONTEXT = 9;
constexpr int COLOR_ACTIVEBORDER = 10;
constexpr int COLOR_APPWORKSPACE = 12;
constexpr int COLOR_HIGHLIGHT = 13;
constexpr int COLOR_HIGHLIGHTTEXT = 14;
constexpr int COLOR_BTNFACE = 15;
constexpr int COLOR_BTNSHADOW = 16;
constexpr int COLOR_GRAYTEXT = 17;
constexpr int COLOR_BTNTEXT = 18;
constexpr int COLOR_BTNHIGHLIGHT = 20;
constexpr int COLOR_3DDKSHADOW = 21;
constexpr int COLOR_3DLIGHT = 22;
COLORREF GetSysColor(int index);
HBRUSH GetSysColorBrush(int index);

constexpr int SM_CXSCREEN = 0;
constexpr int SM_CYSCREEN = 1;
constexpr int SM_CXVSCROLL = 2;
constexpr int SM_CYHSCROLL = 3;
constexpr int SM_CYCAPTION = 4;
constexpr int SM_CXBORDER = 5;
constexpr int SM_CYBORDER = 6;
constexpr int SM_CXSIZE = 30;
constexpr int SM_CYSIZE = 31;
constexpr int SM_CXFRAME = 32;
constexpr int SM_CYFRAME = 33;
int GetSystemMetrics(int index);
