// The drawing surface: a window on which a person lays out bands and graphic objects (gobs). It knows
// nothing of what the objects stand for; it tells its owner window what the person did and asks it before
// a move.
//
// Coordinates are report units (see kxDrawSetUnits) unless a function says pixels. Right and bottom of a
// RECT are coordinates like the others here.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "win32/win32.h"

// Handles are numbers in pointer's clothing. One that is stale, or of another surface, names no object: a
// function then does nothing and answers as it would without one.
using HGOB = struct KxGobHandle*;
using HSECTION = struct KxSectionHandle*;
using HATTR = struct KxAttributeHandle*;
using HGRIDCOLUMN = struct KxGridColumnHandle*;

// Where a band is expected these two stand for the layers behind and in front of all bands.
inline const HSECTION SECTION_BACKGROUND = reinterpret_cast<HSECTION>(std::intptr_t{1});
inline const HSECTION SECTION_FOREGROUND = reinterpret_cast<HSECTION>(std::intptr_t{2});
// Answer of the setters and getters that have no band or attribute to give.
inline const HSECTION SECTION_NONE = reinterpret_cast<HSECTION>(std::intptr_t{-1});
inline const HATTR ATTR_NONE = reinterpret_cast<HATTR>(std::intptr_t{-1});
constexpr DWORD TEXTCOLOR_NONE = 0xFFFFFFFF;

// The owner's own word at a gob or band; null or 0 when it has none.
using KXUSERDATA = void*;

// ---- Window classes ----
constexpr const char* SURFACE_CLASS = "kxdraw90";
constexpr const char* PICTURE_BUTTON_CLASS = "kxdrawbt90";
constexpr const char* COLOR_PALETTE_CLASS = "kxdrawcolor90";
constexpr const char* TEXT_BAR_CLASS = "kxdrawtb90";
// Registers the four classes; once, before the first window.
int KXZVD_Init(HINSTANCE module);
LRESULT kxDrawWinProc(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
LRESULT kxDrawBtWinProc(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
LRESULT kxDrawColorWinProc(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
LRESULT kxDrawTBWinProc(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
// Opens the colour dialog with the user's own colours; 0 when cancelled.
int kxDrawColorDlg(HWND owner);

// ---- Notifications: WM_COMMAND to the owner, the code in the high word of wParam ----
// Details are read back while the message is handled. The owner may change anything then, even destroy
// the surface.
constexpr WORD KXDN_BUTTONDOWN = 0x01;
constexpr WORD KXDN_SELECTED = 0x02;
constexpr WORD KXDN_DBLCLK = 0x03;
constexpr WORD KXDN_SECTIONSIZED = 0x04;
constexpr WORD KXDN_BEFOREMOVE = 0x05;  // non-zero refuses the step: see kxDrawGetMoveRect
constexpr WORD KXDN_MOVED = 0x06;       // mouse: kxDrawGetMoveDeltas; keys: kxDrawGetMoveRect
constexpr WORD KXDN_SECTIONDRAGSTART = 0x07;
constexpr WORD KXDN_TAB = 0x08;
constexpr WORD KXDN_BACKTAB = 0x09;
constexpr WORD KXDN_ENTER = 0x0A;
constexpr WORD KXDN_COLUMNDRAGSTART = 0x0B;
constexpr WORD KXDN_SECTIONDRAGMOVE = 0x0C;
constexpr WORD KXDN_DELETE = 0x0D;
constexpr WORD KXDN_COORDCHANGED = 0x0E;
constexpr WORD KXDN_RBUTTONDOWN = 0x0F;
constexpr WORD KXDN_LASSODONE = 0x10;
constexpr WORD KXDN_VSCROLL = 0x11;
constexpr WORD KXDN_HSCROLL = 0x12;
constexpr WORD KXDN_QUERYLASSO = 0x13;       // non-zero starts a lasso
constexpr WORD KXDN_KEY = 0x14;              // kxDrawGetChar
constexpr WORD KXDN_CHAR = 0x15;             // kxDrawGetChar
constexpr WORD KXDN_CLICKOUTSIDEOLE = 0x16;  // while an OLE object is active in its place
constexpr WORD KXDN_RTFFIELDCLICK = 0x17;    // sent by others on the surface's behalf
constexpr WORD KXDN_COLUMNSIZING = 0x19;     // a column is about to be sized, and what stands there to follow
constexpr WORD KXDN_NOTMOVED = 0x1A;         // a drag is back where it began, or given up

// ---- State of the surface ----
// The gob that the last press hit.
HGOB kxDrawGetGob(HWND window);
void kxDrawSetGob(HWND window, HGOB gob);
// The key or character being reported; 0 while Ctrl is held.
int kxDrawGetChar(HWND window);
// How far the left, top, right and bottom edge would move towards the origin: the step being asked about.
void kxDrawGetMoveRect(HWND window, int deltas[4]);
// The same of the drag that was just applied.
void kxDrawGetMoveDeltas(HWND window, int deltas[4]);
int kxDrawReleaseCapture(HWND window);
// Pixels. False, and nothing written, when a pointer is null.
bool kxDrawGetScrollPositions(HWND window, int* horizontal, int* vertical);
DWORD kxDrawGetBkColor(HWND window);
void kxDrawSetBkColor(HWND window, DWORD color);
void kxDrawLasso(HWND window, bool on);
bool kxDrawLassoState(HWND window);
// Answers whether lasso mode is on; the rectangle is written only then.
bool kxDrawLassoRect(HWND window, RECT* rect);
// From the press to the pointer, in layout pixels; on the grid where that snaps.
RECT kxDrawLassoEnds(HWND window);
void kxDrawOutline(HWND window, bool on);
bool kxDrawOutlineState(HWND window);
// Makes the gob the selection; null selects nothing.
void kxDrawHilite(HWND window, HGOB gob);

// ---- Units, zoom, grid ----
// 0 the product's own unit, 1 pixels, 2 thousandths of an inch, 3 thousandths of a centimetre.
bool kxDrawSetUnits(HWND window, int units);
int kxDrawGetLXtoPX(HWND window, int units);
int kxDrawGetLYtoPY(HWND window, int units);
int kxDrawGetPXtoLX(HWND window, int pixels);
int kxDrawGetPYtoLY(HWND window, int pixels);
// Answers the zoom then in force; 0 only asks. A zoomed surface can only be looked at.
int kxDrawZoom(HWND window, int percent);
int kxDrawGetGridX(HWND window);  // pixels
int kxDrawGetGridY(HWND window);
void kxDrawSetGridXY(HWND window, int x, int y);
bool kxDrawGetGridShow(HWND window);
void kxDrawShowGrid(HWND window, bool show);
bool kxDrawGetGridSnap(HWND window);
void kxDrawSnapGrid(HWND window, bool snap);
// A point of the window's client area to layout pixels, in place.
void kxDrawWindowToPixels(HWND window, int* x, int* y);

// ---- Attributes: shared by all gobs that look alike, and kept as long as the surface ----
struct KXDRAW_BKINFO {
    int mode = 0;  // 1 transparent, 2 opaque
    DWORD color = 0;
    bool operator==(const KXDRAW_BKINFO&) const = default;
};
struct KXDRAW_BRUSHINFO {
    DWORD color = 0;
    int style = 0;  // 0 to 5 hatched, 6 solid, 7 transparent
};
struct KXDRAW_PENINFO {
    int style = 0;
    int width = 0;
    DWORD color = 0;
};
struct KXDRAW_FONTINFO {
    int height = 0;  // negative: points
    int width = 0;
    int weight = 0;
    BYTE italic = 0;
    BYTE underline = 0;
    BYTE strikeOut = 0;
    BYTE charSet = 0;
    int pitch = 0;   // 1 fixed, 2 variable, 0 default
    int family = 0;  // 1 roman, 2 swiss, 3 modern, 4 script, 5 decorative, 0 any
    std::string face;
    int lineHeight = 0;
    bool operator==(const KXDRAW_FONTINFO&) const = default;
};
HATTR kxDrawBkgrnd(HWND window, int mode, DWORD color);
HATTR kxDrawBrush(HWND window, int style, DWORD color);
HATTR kxDrawPen(HWND window, int style, int width, DWORD color);
// `zoomed`: the font grows with the zoom, as those of the layout do.
HATTR kxDrawFont(HWND window, int height, int width, int weight, bool italic, bool underline, bool strikeOut,
                 int charSet, int pitch, int family, std::string_view face, bool zoomed);
DWORD kxDrawGetBk(HWND window, HATTR background, KXDRAW_BKINFO* info);
void kxDrawGetBrush(HWND window, HATTR brush, KXDRAW_BRUSHINFO* info);
void kxDrawGetPen(HWND window, HATTR pen, KXDRAW_PENINFO* info);
HFONT kxDrawGetFontHandle(HWND window, HATTR font);

HATTR kxDrawGetGobPen(HWND window, HGOB gob);
HATTR kxDrawGetGobBrush(HWND window, HGOB gob);
HATTR kxDrawGetGobBk(HWND window, HGOB gob);
HATTR kxDrawGetTextFont(HWND window, HGOB gob);   // ATTR_NONE for a gob without text
DWORD kxDrawGetTextColor(HWND window, HGOB gob);  // TEXTCOLOR_NONE for a gob without text

// ---- Making gobs. Each goes into the open group, or in front of all others ----
HGOB kxDrawEllipse(HWND window, HSECTION section, KXUSERDATA data, HATTR pen, HATTR background, HATTR brush,
                   int x1, int y1, int x2, int y2);
HGOB kxDrawRect(HWND window, HSECTION section, KXUSERDATA data, HATTR pen, HATTR background, HATTR brush,
                int x1, int y1, int x2, int y2);
HGOB kxDrawRoundRect(HWND window, HSECTION section, KXUSERDATA data, HATTR pen, HATTR background, HATTR brush,
                     int x1, int y1, int x2, int y2, int cornerWidth, int cornerHeight);
HGOB kxDrawLine(HWND window, HSECTION section, KXUSERDATA data, HATTR pen, HATTR background, int x1, int y1,
                int x2, int y2);
HGOB kxDrawBitmap(HWND window, HSECTION section, KXUSERDATA data, const char* file, int x1, int y1, int x2,
                  int y2, bool invert, int border);
HGOB kxDrawCheckbox(HWND window, HSECTION section, KXUSERDATA data, HATTR font, HATTR background,
                    int boxStyle, std::string_view text, DWORD color, int border, int alignment,
                    bool textOnLeft, int x1, int y1, int x2, int y2);
HGOB kxDrawRadioButton(HWND window, HSECTION section, KXUSERDATA data, HATTR font, HATTR background,
                       int boxStyle, int itemCount, int columnsAcross, const char* const* items, DWORD color,
                       int border, bool textOnLeft, int x1, int y1, int x2, int y2);
HGOB kxDrawReport(HWND window, HSECTION section, KXUSERDATA data, HATTR font, int x1, int y1, int x2, int y2,
                  const char* name);
// alignmentAndBorder: low word the alignment, high word the border style (see kxDrawSetTextAccent).
HGOB kxDrawText(HWND window, HSECTION section, KXUSERDATA data, HATTR font, HATTR background,
                std::string_view text, DWORD color, DWORD alignmentAndBorder, int x1, int y1, int x2, int y2,
                bool autosize, int flags);
HGOB kxDrawGroupBox(HWND window, HSECTION section, KXUSERDATA data, HATTR font, HATTR background,
                    std::string_view caption, DWORD color, DWORD alignmentAndBorder, int x1, int y1, int x2,
                    int y2, bool rightToLeft);
struct KXDRAW_BUTTONLOOK {
    int action = 0;
    int horizontalAlignment = 0;
    int verticalAlignment = 0;
    const char* pictureFile = nullptr;
    bool defaultPicture = false;
    bool suppressEvents = false;
    bool enabled = true;
};
HGOB kxDrawButton(HWND window, HSECTION section, KXUSERDATA data, HATTR font, HATTR background,
                  std::string_view text, DWORD color, DWORD alignmentAndBorder, int x1, int y1, int x2,
                  int y2, const KXDRAW_BUTTONLOOK& look);

// ---- Gobs in their lists: back to front ----
HGOB kxDrawGetGobFirst(HWND window);
HGOB kxDrawGetGobLast(HWND window);
HGOB kxDrawGetGobNext(HWND window, HGOB gob);
HGOB kxDrawGetGobPrior(HWND window, HGOB gob);
// The gobs near a rectangle, back to front, without a look at all others: for a lasso. Some of them may lie a
// few pixels outside. Members of a multiple selection are among them, each at its own depth.
std::vector<HGOB> kxDrawGetGobsNear(HWND window, const RECT& rect);
int kxDrawGetGobMaxX(HWND window);
KXUSERDATA kxDrawGetUserData(HWND window, HGOB gob);
HSECTION kxDrawGetSection(HWND window, HGOB gob);
void kxDrawGobTop(HWND window, HGOB gob);
void kxDrawGobBottom(HWND window, HGOB gob);
// The gob's own number for its depth, also while it is in a multiple selection: higher ones lie in front.
// No two gobs share one; set only what was told before.
std::int64_t kxDrawGetGobOrder(HWND window, HGOB gob);
void kxDrawSetGobOrder(HWND window, HGOB gob, std::int64_t order);
// Answers the owner's word, for the owner to free what it stands for.
KXUSERDATA kxDrawGobDelete(HWND window, HGOB gob, bool repaint);
void kxDrawGobPurge(HWND window);
// A gob that was deleted and made again takes its former handle back, so that records which name it find
// it, and its former depth. False when `former` still names a gob.
bool kxDrawGobRestoreHandle(HWND window, HGOB gob, HGOB former);
// The gob becomes what `made` is, where that stands. It keeps its handle and depth and stays selected; `made`
// is gone.
void kxDrawGobRefill(HWND window, HGOB gob, HGOB made);

// Where a gob stands, exactly, for whoever puts it back there.
struct KXDRAW_PLACE {
    HSECTION section = nullptr;
    RECT rect;               // layout pixels from the band's top; a line's end points as given
    std::int64_t order = 0;  // higher ones lie in front
    bool operator==(const KXDRAW_PLACE&) const = default;
};
KXDRAW_PLACE kxDrawGetGobPlace(HWND window, HGOB gob);
// False, and the gob where it was, when the band is gone.
bool kxDrawSetGobPlace(HWND window, HGOB gob, const KXDRAW_PLACE& place);

// ---- Groups ----
// A multiple selection: its members keep their own handles, outlines and depth.
HGOB kxDrawGroup(HWND window, HSECTION section, KXUSERDATA data);
// One control made of several gobs: what is made until kxDrawGroupEnd belongs to it. An existing group is
// emptied and filled anew.
HGOB kxDrawGroupBegin(HWND window, HSECTION section, KXUSERDATA data, HGOB existing);
HGOB kxDrawGroupEnd(HWND window);
void kxDrawGroupAdd(HWND window, HGOB group, HGOB gob);
// Puts the members back among the others, where they stood. The group then only answers for its user data.
void kxDrawGroupDisolve(HWND window, HGOB group);
HGOB kxDrawGetGroupFirst(HWND window, HGOB group);
HGOB kxDrawGetGroupLast(HWND window, HGOB group);
HGOB kxDrawGetGroupNext(HWND window, HGOB member);

// ---- Places of gobs ----
// A line answers its end points, any other gob a rectangle that is never empty.
void kxDrawGetGobRect(HWND window, HGOB gob, RECT* rect);
void kxDrawGetGobWindowRect(HWND window, HGOB gob, RECT* clientPixels);
// Fits the group's rectangle to its members.
void kxDrawSetGroupCoord(HWND window, HGOB group);

// ---- Texts, buttons and pictures ----
bool kxDrawTextSize(HWND window, std::string_view text, HATTR font, int* height, int* width);
void kxDrawTextResize(HWND window, HGOB text);
void kxDrawGroupBoxTextResize(HWND window, HGOB groupBox);
void kxDrawButtonTextResize(HWND window, HGOB button);
// Null clears the text of a button or group box and leaves others as they are.
HGOB kxDrawSetTextString(HWND window, HGOB gob, const char* text, bool resize);
// Border styles: 0 none, 1 shadow box, 2 box, 3 resize border, 4 underline, 5 lowered, 6 raised, 7 to 10
// drop-down and spin buttons, 11 raised button edge.
HGOB kxDrawSetTextAccent(HWND window, HGOB gob, int border, int secondBorder);
HGOB kxDrawSetPicture(HWND window, HGOB gob, const char* file, bool load, bool reload);

// ---- Graphs, OLE objects and nested reports: see surface/objects.h ----
// The one object of a presentation that has no other; null ends it.
void kxDrawGraphOnly(HWND window, HGOB graph);
void kxDrawOleOnly(HWND window, HGOB ole);

// ---- Bands, top to bottom; each ends in a bar that shows its text ----
// kind 0: the boundary is a vertical line; any other: a horizontal one.
HSECTION kxDrawSection(HWND window, KXUSERDATA data, int kind, int boundary, std::string_view barText,
                       DWORD color, const char* pointer);
HSECTION kxDrawSectionInsert(HWND window, KXUSERDATA data, int kind, HSECTION after,
                             std::string_view barText);
// Null deletes all bands. The owner deletes the band's gobs first.
void kxDrawSectionDelete(HWND window, HSECTION section);
// As for gobs: a band that was deleted and made again takes its former handle back.
bool kxDrawSectionRestoreHandle(HWND window, HSECTION section, HSECTION former);
void kxDrawSectionSize(HWND window, HSECTION section, int deltaPixels);
void kxDrawSectionText(HWND window, HSECTION section, std::string_view text);
std::string kxDrawGetSectionText(HWND window, HSECTION section);
void kxDrawSetSectionPointer(HWND window, HSECTION section, const char* pointer);
void kxDrawSetSectionColor(HWND window, HSECTION section, DWORD color);
DWORD kxDrawGetSectionColor(HWND window, HSECTION section);  // 0xFFFFFFFF without a band
int kxDrawGetSectionPos(HWND window, HSECTION section);
int kxDrawGetSectionStart(HWND window, HSECTION section);
int kxDrawGetSectionHeight(HWND window, HSECTION section);
int kxDrawGetSectionBarHeight(HWND window);
// Where all bands lie, exactly: in layout pixels, from top to bottom.
struct KXDRAW_BANDPLACE {
    HSECTION section = nullptr;
    int top = 0;
    int end = 0;     // its bar begins
    int barEnd = 0;  // the next band begins
};
std::vector<KXDRAW_BANDPLACE> kxDrawGetSectionPlaces(HWND window);
int kxDrawGetSectionRect(HWND window, HSECTION section, RECT* barClientPixels);
HSECTION kxDrawGetSectionFirst(HWND window);
HSECTION kxDrawGetSectionNext(HWND window, HSECTION section);
// The band whose bar is under the pointer or being dragged.
HSECTION kxDrawGetSectionCurrent(HWND window);

// ---- Labels and rich-text bands ----
// mode 1 ellipse, 2 rectangle, 3 round rectangle; any other ends label repetition.
void kxDrawLabel(HWND window, int mode, int labelWidth, int labelHeight, int unused, int cornerSize);
void kxDrawLabelGetOffsets(HWND window, int* x, int* y);  // pixels
void kxDrawRTEDetail(HWND window, const RECT* clientPixels, std::string_view text);
void kxDrawRTEHeader(HWND window, const RECT* clientPixels, std::string_view text);
void kxDrawRTEFooter(HWND window, const RECT* clientPixels, std::string_view text);
void kxDrawRTECleanUp(HWND window);

// ---- Grid columns ----
HGRIDCOLUMN kxDrawColumn(HWND window, int previousX, int separatorX, int width);
// Called with each gob before it goes, to free what its user word stands for.
using GobRelease = std::function<void(HGOB)>;
// Null deletes all columns and leaves the gobs.
void kxDrawColumnDelete(HWND window, HGRIDCOLUMN column, bool deleteGobs, const GobRelease& release);
HGRIDCOLUMN kxDrawColumnGet(HWND window, int x);
bool kxDrawColumnPosition(HWND window, HGRIDCOLUMN column, int* left, int* width);
int kxDrawColumnSplit(HWND window, HGRIDCOLUMN column);
// All columns, exactly, for whoever puts them back. Deleted ones come back by their former handles; what
// stands in the columns stays where it is.
struct KXDRAW_COLUMNPLACE {
    HGRIDCOLUMN column = nullptr;
    int separator = 0;  // layout pixels
    bool operator==(const KXDRAW_COLUMNPLACE&) const = default;
};
std::vector<KXDRAW_COLUMNPLACE> kxDrawGetColumns(HWND window);
void kxDrawSetColumns(HWND window, const std::vector<KXDRAW_COLUMNPLACE>& columns);

// ---- Tab order ----
constexpr int TABORDER_NONE = 0xFFFF;
int kxDrawStartTab(HWND window, HSECTION section);  // null: all bands; answers the number of entries
void kxDrawStopTab(HWND window);
int kxDrawGetTabOrder(HWND window, HGOB gob);
void kxDrawSetTabOrder(HWND window, HGOB gob, int order);
int kxDrawGetTabRect(HWND window, HGOB gob, RECT* clientPixels);  // -1 without a gob
int kxDrawGetTabWindowRect(HWND window, HGOB gob, RECT* clientPixels);

// ---- Printing ----
// Prints the layout on a printer whose job the caller has opened. The callback draws the header of each page,
// and answers its height. 1 when printing stopped early.
int kxDrawPrint(HWND window, HDC printer, HWND abortDialog, const std::function<int()>& header);

// ---- Only hosts call these ----
void kxDrawClearModified(HWND window);
bool kxDrawIsModified(HWND window);
int kxDrawGetKeydown(HWND window);
// Where the last press went.
void kxDrawGetMousePos(HWND window, int* x, int* y);
void kxDrawGetFont(HWND window, HATTR font, KXDRAW_FONTINFO* info);
void kxDrawSetGobPen(HWND window, HGOB gob, HATTR pen);
void kxDrawSetGobBrush(HWND window, HGOB gob, HATTR brush);
void kxDrawSetGobBk(HWND window, HGOB gob, HATTR background);
HATTR kxDrawSetTextFont(HWND window, HGOB gob, HATTR font);  // the font before
DWORD kxDrawSetTextColor(HWND window, HGOB gob, DWORD color);
HGOB kxDrawArc(HWND window, HSECTION section, KXUSERDATA data, HATTR pen, HATTR background, int x1, int y1,
               int x2, int y2, int x3, int y3, int x4, int y4);
HGOB kxDrawChord(HWND window, HSECTION section, KXUSERDATA data, HATTR pen, HATTR background, HATTR brush,
                 int x1, int y1, int x2, int y2, int x3, int y3, int x4, int y4);
HGOB kxDrawPie(HWND window, HSECTION section, KXUSERDATA data, HATTR pen, HATTR background, HATTR brush,
               int x1, int y1, int x2, int y2, int x3, int y3, int x4, int y4);
void kxDrawSetUserData(HWND window, HGOB gob, KXUSERDATA data);
HSECTION kxDrawSetSection(HWND window, HGOB gob, HSECTION section);  // the band before
void kxDrawGroupRemove(HWND window, HGOB group, HGOB member);
void kxDrawGetGobRMBPos(HWND window, HGOB gob, POINT* screenPoint);
void kxDrawGetGobRoundRect(HWND window, HGOB gob, int corners[4]);
void kxDrawSetBitmapCoord(HWND window, HGOB gob, int x1, int y1, int x2, int y2);
void kxDrawSetButtonCoord(HWND window, HGOB gob, int x1, int y1, int x2, int y2);
void kxDrawSetEllipseCoord(HWND window, HGOB gob, int x1, int y1, int x2, int y2);
void kxDrawSetGraphCoord(HWND window, HGOB gob, int x1, int y1, int x2, int y2);
void kxDrawSetGroupBoxCoord(HWND window, HGOB gob, int x1, int y1, int x2, int y2);
void kxDrawSetLineCoord(HWND window, HGOB gob, int x1, int y1, int x2, int y2);
void kxDrawSetOleCoord(HWND window, HGOB gob, int x1, int y1, int x2, int y2);
void kxDrawSetRectCoord(HWND window, HGOB gob, int x1, int y1, int x2, int y2);
void kxDrawSetReportCoord(HWND window, HGOB gob, int x1, int y1, int x2, int y2);
void kxDrawSetReportRect(HWND window, HGOB gob, const RECT* rect);
void kxDrawSetTextCoord(HWND window, HGOB gob, int x1, int y1, int x2, int y2);
void kxDrawSetPieCoord(HWND window, HGOB gob, int x1, int y1, int x2, int y2, int x3, int y3, int x4, int y4);
void kxDrawSetRoundRectCoord(HWND window, HGOB gob, int x1, int y1, int x2, int y2, int cornerWidth,
                             int cornerHeight);
// The text; of a bitmap its picture file.
std::string kxDrawGetText(HWND window, HGOB gob);
HGOB kxDrawSetTextAlign(HWND window, HGOB gob, int alignment);  // 0 left, 1 right, 2 centre, 3 justified
int kxDrawGetTextAlign(HWND window, HGOB gob);
int kxDrawGetTextAccent(HWND window, HGOB gob);
void kxDrawSetGroupBoxRTOL(HWND window, HGOB gob, bool rightToLeft);
int kxDrawGetButtonAction(HWND window, HGOB gob);
void kxDrawSetButtonAction(HWND window, HGOB gob, int action);
int kxDrawGetButtonHTextAlign(HWND window, HGOB gob);
void kxDrawSetButtonHTextAlign(HWND window, HGOB gob, int alignment);
int kxDrawGetButtonVTextAlign(HWND window, HGOB gob);
void kxDrawSetButtonVTextAlign(HWND window, HGOB gob, int alignment);
std::string kxDrawGetButtonPictureFile(HWND window, HGOB gob);
void kxDrawSetButtonPictureFile(HWND window, HGOB gob, const char* file);
void kxDrawSetDefaultPicture(HWND window, HGOB gob, bool on);
HGOB kxDrawSetEnabled(HWND window, HGOB gob, bool on);
bool kxDrawGetBitmapInvert(HWND window, HGOB gob);
// What stands in the frame of a picture that can't be shown: the first of these that it holds whole.
void kxDrawSetBitmapTexts(HWND window, HGOB gob, HATTR font, std::vector<std::string> texts);
void kxDrawSetBitmapInvert(HWND window, HGOB gob, bool invert);
int kxDrawGetBitmapSize(HWND window, HGOB gob);
void kxDrawSetBitmapSize(HWND window, HGOB gob, int mode);
void kxDrawSetReportName(HWND window, HGOB gob, std::string_view name);
std::string kxDrawGetSectionPointer(HWND window, HSECTION section);
int kxDrawSetSectionPos(HWND window, HSECTION section, int boundary);  // the boundary before, or -1
KXUSERDATA kxDrawSectionGetUserdata(HWND window, HSECTION section);
int kxDrawGetRTEBandType(HWND window);  // under the last press: 1 detail, 2 header, 3 footer, 0 none
