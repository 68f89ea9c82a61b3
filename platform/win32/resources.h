// What a module brings along, found by number: texts, menus, dialogs, pictures. A module's handle is the
// address of its tables; the layer asks them and owns nothing in them.
#pragma once

#include <span>

#include "win32/types.h"

struct DialogTemplate;    // dialogs.h
struct MenuTemplate;      // menus.h
struct AcceleratorEntry;  // menus.h

// A picture as the text of an SVG document, or as the bytes of any format that the layer reads.
struct PictureResource {
    std::string_view data;
    // Size in pixels at 96 dpi; the layer draws it crisp at the screen's own.
    int width = 0;
    int height = 0;
    // Cursors: the pixel that points.
    POINT hotSpot;
};

class ResourceModule {
  public:
    virtual ~ResourceModule() = default;
    // Each answers null (an empty text, an empty table) for a number that the module doesn't have.
    virtual std::string_view text(unsigned id) const = 0;
    virtual const DialogTemplate* dialog(unsigned id) const = 0;
    virtual const MenuTemplate* menu(unsigned id) const = 0;
    virtual std::span<const AcceleratorEntry> accelerators(unsigned id) const = 0;
    virtual const PictureResource* bitmap(unsigned id) const = 0;
    virtual const PictureResource* icon(unsigned id) const = 0;
    virtual const PictureResource* cursor(unsigned id) const = 0;
};
using HINSTANCE = const ResourceModule*;

std::string LoadString(HINSTANCE module, unsigned id);
HBITMAP LoadBitmap(HINSTANCE module, unsigned id);
HICON LoadIcon(HINSTANCE module, unsigned id);
bool DestroyIcon(HICON icon);

// With a null module the number is one of the system's own cursors (IDC_…).
HCURSOR LoadCursor(HINSTANCE module, unsigned id);
bool DestroyCursor(HCURSOR cursor);
constexpr unsigned IDC_ARROW = 32512;
constexpr unsigned IDC_IBEAM = 32513;
constexpr unsigned IDC_WAIT = 32514;
constexpr unsigned IDC_CROSS = 32515;
constexpr unsigned IDC_SIZENWSE = 32642;
constexpr unsigned IDC_SIZENESW = 32643;
constexpr unsigned IDC_SIZEWE = 32644;
constexpr unsigned IDC_SIZENS = 32645;
constexpr unsigned IDC_SIZEALL = 32646;
constexpr unsigned IDC_NO = 32648;
constexpr unsigned IDC_HAND = 32649;
