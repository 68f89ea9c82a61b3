// The runtime's drawing services: colour numbers, fonts, pictures, and the small parts that controls are
// drawn from.
#pragma once

#include <memory>

#include "win32/win32.h"

// ---- Colour numbers ----
// A colour number is an RGB value or one of these markers, whose low 24 bits then don't count. A theme
// change shows at the next drawing, because numbers are kept and translated late.
constexpr DWORD COLORNUMBER_USER = 0x01000000;
constexpr DWORD COLORNUMBER_WINDOWTEXT = 0x02000000;
constexpr DWORD COLORNUMBER_BTNFACE = 0x04000000;
constexpr DWORD COLORNUMBER_SYSTEM = 0x08000000;  // plus the index of a system colour
constexpr DWORD COLORNUMBER_APPWORKSPACE = 0x10000000;
constexpr DWORD COLORNUMBER_TRANSPARENT = 0x20000000;
constexpr DWORD COLORNUMBER_WINDOW = 0x40000000;
COLORREF kxvmColorTranslate(DWORD colorNumber);

// The user's own sixteen colours, kept from run to run.
COLORREF kxvmGetCustomColor(int index);
void kxvmSetCustomColor(int index, COLORREF color);

// False when the person cancelled; the record is then unchanged.
bool kxvmChooseColor(CHOOSECOLOR* request);

// Lists of colours: combo boxes that their parent has drawn, with texts. Setting fills the list at first, and
// adds a colour that it lacks.
void kxvmColorListSet(HWND list, DWORD colorNumber);
DWORD kxvmColorListGet(HWND list);
void kxvmColorListDraw(const DRAWITEMSTRUCT& item);  // for WM_DRAWITEM

// ---- Fonts and text ----
HFONT kxvmFontCreate(const LOGFONT& font);
// Breaks the text into lines as wide as the rectangle and spreads their words from edge to edge; the last
// line of a paragraph keeps its natural width. Takes the flags of DrawText.
void kxvmDrawTextJustified(HDC dc, std::string_view text, const RECT& rect, UINT format);

// ---- Mouse pointers ----
// As objects name them: "Arrow!", "Beam!", "Cross!", "HourGlass!", "Hand!". Null for any other name.
HCURSOR kxvmPointerCalled(std::string_view name);

// ---- Pictures ----
struct KXVM_PICTURE {
    HBITMAP bitmap = nullptr;
    int width = 0;
    int height = 0;
};
struct KXVM_PICTUREREQUEST {
    std::string file;
    // Size to draw at, in pixels; 0 and 0: the picture's own.
    int width = 0;
    int height = 0;
    bool keepsShape = false;  // and may be smaller then
    bool isForPaper = false;
};
void kxvmPictureFree(KXVM_PICTURE* picture);
struct PictureDeleter {
    void operator()(KXVM_PICTURE* picture) const { kxvmPictureFree(picture); }
};
using PictureOwner = std::unique_ptr<KXVM_PICTURE, PictureDeleter>;
// Where the file is that an object in the folder calls so: from there, or from where the program was started.
// What has moved with the object lies beside it, or in folders that lie there.
std::string kxvmPictureBeside(const std::string& folder, const std::string& name);
// Null when there is no such file or it isn't a picture.
PictureOwner kxvmPictureLoad(const KXVM_PICTUREREQUEST& request);
bool kxvmPictureIsThere(const std::string& file);  // sooner than by loading it
// A module's bitmap, drawn anew to fit the size and centred in it; its shape stays.
PictureOwner kxvmPictureFromModule(HINSTANCE module, unsigned id, int width, int height);
void kxvmPictureDrawAt(const KXVM_PICTURE& picture, HDC dc, int x, int y);

void kxvmDrawBitmap(HDC dc, HBITMAP bitmap, int x, int y);

// ---- Parts of controls ----
enum class ControlMark { CheckBox = 2, RadioButton = 4 };
int kxvmCheckBoxSize();
// An empty mark, with a sunken edge or a plain one.
void kxvmMarkDraw(HDC dc, ControlMark mark, const RECT& box, COLORREF fill, bool sunken);
void kxvmTickDraw(HDC dc, const RECT& box, COLORREF color);
// Greys what is already drawn there.
void kxvmDrawDisabled(HDC dc, const RECT& rect);
// An up and a down button that share the rectangle.
void kxvmSpinDraw(const RECT& rect, HDC dc);
