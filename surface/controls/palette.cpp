// One row of colours to pick from: the left button picks the foreground, the right one the background.
#include <algorithm>
#include <array>
#include <utility>

#include "runtime/runtime.h"
#include "surface/surface.h"
#include "win32/owned.h"

namespace {

// The set messages take the colour in lParam, and the get messages return it as their result;
// wParam plays no part.
constexpr UINT kGetForeground = WM_USER + 1;
constexpr UINT kSetForeground = WM_USER + 2;
constexpr UINT kGetBackground = WM_USER + 3;
constexpr UINT kSetBackground = WM_USER + 4;
constexpr UINT kWithoutTransparent = WM_USER + 5;

// Set in the colour sent to the owner when the background was picked, since the WM_COMMAND has no
// other sign of which of the two changed.
constexpr DWORD kBackgroundPick = 0x80000000;
constexpr DWORD kTransparentWhite = COLORNUMBER_TRANSPARENT | 0xFFFFFF;

// Cells 0 to 18 are fixed, 19 to 22 hold the user colours and 23 is the transparent one. It has to
// stay last, because it is taken away by lowering the number of cells.
constexpr int kCellCount = 24;
constexpr int kSwatchCells = 2;  // room at the left end
constexpr int kFirstUserCell = 19;
constexpr int kUserCells = 4;
// These index Palette::colors just past the cells, so a swatch can be read, set and reported like
// a cell.
constexpr int kForeground = 24;
constexpr int kBackground = 25;

constexpr std::array<DWORD, kFirstUserCell> kFixedCells{0x000000,
                                                        0xFFFFFF,
                                                        0x0000FF,
                                                        0xFF00FF,
                                                        0x00FF00,
                                                        0x00FFFF,
                                                        0xFF0000,
                                                        0xFFFF00,
                                                        0x000080,
                                                        0x800080,
                                                        0x008000,
                                                        0x008080,
                                                        0x800000,
                                                        0x808000,
                                                        0x808080,
                                                        0xC0C0C0,
                                                        COLORNUMBER_WINDOW,
                                                        COLORNUMBER_WINDOWTEXT,
                                                        COLORNUMBER_APPWORKSPACE};

// One is allocated for each window on WM_CREATE, kept in its extra bytes at offset 0 and deleted
// on WM_DESTROY.
struct Palette {
    int cells = kCellCount;
    std::array<DWORD, kCellCount + 2> colors{};  // the last two: foreground and background
    SIZE size;

    // Divides by all 26 places even when the transparent cell is gone, so the other cells stay
    // where they are. A width of 530 gives 20 per cell with 10 pixels left over; a width below 26
    // gives 0.
    int cellWidth() const { return size.cx / (kCellCount + kSwatchCells); }
};

struct Sign {
    DWORD marker;
    const char* text;
};
// The first marker found in a colour decides its sign, so the order counts for a colour that
// carries more than one.
constexpr Sign kSigns[] = {{COLORNUMBER_WINDOW, "w"},
                           {COLORNUMBER_APPWORKSPACE, "a"},
                           {COLORNUMBER_TRANSPARENT, "t"},
                           {COLORNUMBER_WINDOWTEXT, "wt"},
                           {COLORNUMBER_USER, "c"}};

// A special number carries the colour that it stands for now beside its marker.
DWORD Resolved(DWORD color) {
    constexpr DWORD kMarkers =
        COLORNUMBER_WINDOW | COLORNUMBER_APPWORKSPACE | COLORNUMBER_WINDOWTEXT | COLORNUMBER_BTNFACE;
    // Checked first, so a transparent colour becomes white whatever else it carries. The markers
    // tested below stay in the result, which lets drawSign recognise the colour and the owner get
    // the special number back.
    if (color & COLORNUMBER_TRANSPARENT) return kTransparentWhite;
    return color & kMarkers ? kxvmColorTranslate(color) | (color & kMarkers) : color;
}

// Overwrites whatever the user cells held, so a caller that still needs an old value must copy it
// first.
void ReadUserColors(Palette& palette) {
    for (int i = 0; i < kUserCells; ++i)
        palette.colors[kFirstUserCell + i] = kxvmGetCustomColor(i) | COLORNUMBER_USER;
}

void Create(HWND window, const CREATESTRUCT& creation) {
    auto* palette = new Palette;
    std::ranges::transform(kFixedCells, palette->colors.begin(), Resolved);
    ReadUserColors(*palette);
    palette->colors[kCellCount - 1] = kTransparentWhite;
    // The control starts with black on white, the first two fixed cells.
    palette->colors[kForeground] = palette->colors[0];
    palette->colors[kBackground] = palette->colors[1];
    palette->size = {creation.cx, creation.cy};
    SetWindowLong(window, 0, reinterpret_cast<std::intptr_t>(palette));
}

// ---- Painting ----

class Brushwork {
  public:
    explicit Brushwork(HDC dc) : dc_(dc) {
        // Signs are drawn over cells that are already filled, so the text must not bring a
        // background of its own.
        SetBkMode(dc, TRANSPARENT);
        SelectObject(dc, GetStockObject(StockPen::Black));
        SelectObject(dc, GetStockObject(StockBrush::Null));
    }

    void useHeight(int height) {
        LOGFONT look;
        look.lfHeight = std::min(height, 13);
        look.lfWeight = 1000;
        look.lfQuality = 1;
        look.lfPitchAndFamily = 0x22;
        look.lfFaceName = "MS Sans Serif";
        win32::Owned font(kxvmFontCreate(look));
        // The new font goes into the DC before the move below releases the one before it: GDI does
        // not delete a font properly while it is selected.
        SelectObject(dc_, font);
        font_ = std::move(font);
    }
    // The body runs before font_ is destroyed, so the font is out of the DC by the time it is
    // released.
    ~Brushwork() { SelectObject(dc_, GetStockObject(StockFont::DefaultGui)); }
    Brushwork(const Brushwork&) = delete;
    Brushwork& operator=(const Brushwork&) = delete;

    void drawCell(const RECT& cell, DWORD color, COLORREF outline, bool marksUserColors) {
        const win32::Selected pen(dc_, win32::Owned(CreatePen(PS_SOLID, 1, outline)));
        // Only the low 24 bits are the RGB value; the markers above them must not reach GDI, which
        // gives the high byte of a COLORREF a meaning of its own.
        const win32::Selected brush(dc_, win32::Owned(CreateSolidBrush(color & 0xFFFFFF)));
        Rectangle(dc_, cell.left, cell.top, cell.right, cell.bottom);
        drawSign(cell, color, marksUserColors);
    }

  private:
    void drawSign(const RECT& cell, DWORD color, bool marksUserColors) {
        // User colours get their sign in the row but not in the swatches, which pass false for
        // marksUserColors.
        const auto sign = std::ranges::find_if(kSigns, [&](const Sign& candidate) {
            return (color & candidate.marker) && (candidate.marker != COLORNUMBER_USER || marksUserColors);
        });
        if (sign == std::end(kSigns)) return;
        const COLORREF text = GetSysColor(COLOR_WINDOWTEXT);
        // A window-text cell is filled with the very colour that signs are written in, so its sign
        // takes the complement: black 0x000000 turns into white 0xFFFFFF.
        SetTextColor(dc_, sign->marker == COLORNUMBER_WINDOWTEXT ? ~text & 0xFFFFFF : text);
        RECT place{cell.left + 2, cell.top, cell.right, cell.bottom};
        // DT_BOTTOM has an effect only together with DT_SINGLELINE.
        DrawText(dc_, sign->text, &place, DT_SINGLELINE | DT_BOTTOM);
    }

    HDC dc_;
    win32::Owned<HFONT> font_;
};

void DrawSwatches(Brushwork& brushwork, const Palette& palette) {
    const int width = palette.cellWidth();
    const int half = palette.size.cy / 2;
    const auto draw = [&](const RECT& rect, DWORD color) {
        // The outline has the colour of the fill, so a swatch shows no frame.
        brushwork.drawCell(rect, color, color & 0xFFFFFF, false);
    };
    brushwork.useHeight(half);
    // The background goes first because the foreground lies on top of it. With cells 20 wide and a
    // height of 30, half is 15: the background covers 0 to 40 by 0 to 30, the foreground 10 to 30
    // by 7 to 22.
    draw({0, 0, kSwatchCells * width, 2 * half}, palette.colors[kBackground]);
    draw({width / 2, half / 2, width / 2 + width, half / 2 + half}, palette.colors[kForeground]);
}

void Paint(HWND window, const Palette& palette) {
    const win32::Painting dc(window);
    // The window procedure leaves WM_ERASEBKGND undone, so the face colour has to be laid down
    // here.
    FillRect(dc, dc.place(), GetSysColorBrush(COLOR_BTNFACE));
    Brushwork brushwork(dc);
    brushwork.useHeight(palette.size.cy);
    const int width = palette.cellWidth();
    for (int cell = 0; cell < palette.cells; ++cell) {
        const int left = width * (cell + kSwatchCells);
        // Rectangle leaves out its right edge, so the extra pixel puts the right border of one
        // cell on the left border of the next, and neighbours share a single black line.
        brushwork.drawCell({left, 0, left + width + 1, palette.size.cy}, palette.colors[cell], RGB(0, 0, 0),
                           true);
    }
    // Frames what remains at the right: the remainder of the width division and, once the
    // transparent cell is taken away, its place as well.
    Rectangle(dc, width * (palette.cells + kSwatchCells), 0, palette.size.cx, palette.size.cy);
    DrawSwatches(brushwork, palette);
}

// ---- Picking ----

DWORD HandedOut(DWORD color) {
    // The user marker serves only the control's own drawing and bookkeeping; the other markers go
    // out with the colour.
    return color & ~COLORNUMBER_USER;
}

void TellOwner(HWND window, const Palette& palette, int entry) {
    const DWORD color = HandedOut(palette.colors[entry]) | (entry == kBackground ? kBackgroundPick : 0);
    // The id is sign-extended from 16 bits, so 0xFFFF arrives as -1. Here wParam carries no
    // notification code and lParam holds the colour instead of the window handle.
    const auto id = static_cast<std::int16_t>(GetDlgCtrlID(window));
    SendMessage(GetParent(window), WM_COMMAND, static_cast<WPARAM>(static_cast<std::intptr_t>(id)),
                static_cast<LPARAM>(color));
}

// The cell under a point, or -1 over the swatches and outside the cells.
int CellAt(const Palette& palette, int x) {
    const int width = palette.cellWidth();
    // The width is tested before the division below. With cells 20 wide, x = 40 still belongs to
    // the swatches, 41 gives cell 0 and 60 gives cell 1.
    if (width == 0 || x <= kSwatchCells * width) return -1;
    const int cell = x / width - kSwatchCells;
    return cell < palette.cells ? cell : -1;
}

void SetEntry(HWND window, Palette& palette, int entry, DWORD color) {
    palette.colors[entry] = color;
    InvalidateRect(window, nullptr, false);
}

void Pick(HWND window, Palette& palette, int x, int entry) {
    const int cell = CellAt(palette, x);
    if (cell >= 0) {
        SetEntry(window, palette, entry, palette.colors[cell]);
        // Comes after the entry is stored, so an owner that asks for the colour while handling the
        // message gets the new one. The palette is not touched afterwards, as the owner may
        // destroy the control in its handler.
        TellOwner(window, palette, entry);
    }
}

// A user colour that the control holds differently from the preferences becomes the preference.
void KeepUserColor(HWND window, Palette& palette, int x, int entry) {
    const int cell = CellAt(palette, x);
    const bool overSwatches = x <= kSwatchCells * palette.cellWidth();
    if (cell < 0 && !overSwatches) return;
    const int clicked = overSwatches ? entry : cell;
    // Has to be taken before ReadUserColors replaces the user cells with the preferences.
    const DWORD held = palette.colors[clicked];
    ReadUserColors(palette);
    InvalidateRect(window, nullptr, false);
    // Reading the preferences changes only entries 19 to 22, so this holds for user cells alone
    // and the index below runs from 0 to 3. A double click on another cell or on the swatches just
    // refreshes the user colours.
    if (palette.colors[clicked] != held) {
        kxvmSetCustomColor(clicked - kFirstUserCell, held);
        palette.colors[clicked] = held;
        palette.colors[entry] = held;
        TellOwner(window, palette, entry);
    }
}

bool IsRight(UINT message) {
    return message == WM_RBUTTONDOWN || message == WM_RBUTTONDBLCLK;
}

}  // namespace

LRESULT kxDrawColorWinProc(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_CREATE) {
        Create(window, *reinterpret_cast<const CREATESTRUCT*>(lParam));
        return 1;
    }
    auto* palette = reinterpret_cast<Palette*>(GetWindowLong(window, 0));
    // There is no palette before WM_CREATE or after WM_DESTROY, yet windows receive messages at
    // both times.
    if (!palette) return DefWindowProc(window, message, wParam, lParam);
    // Worked out for every message but used only by the mouse cases.
    const int entry = IsRight(message) ? kBackground : kForeground;
    switch (message) {
        case WM_DESTROY:
            // Cleared before the delete, so that messages which follow WM_DESTROY find no palette.
            SetWindowLong(window, 0, 0);
            delete palette;
            return 1;
        case WM_SIZE:
            palette->size = {LOWORD(static_cast<std::uintptr_t>(lParam)),
                             HIWORD(static_cast<std::uintptr_t>(lParam))};
            return 1;
        case WM_ERASEBKGND:
            // Claims the erasing as done; Paint covers the whole background itself, which avoids
            // flicker.
            return 1;
        case WM_PAINT:
            Paint(window, *palette);
            return 1;
        case WM_LBUTTONDOWN:
        case WM_RBUTTONDOWN:
            Pick(window, *palette, GET_X_LPARAM(lParam), entry);
            return 1;
        case WM_LBUTTONDBLCLK:
        case WM_RBUTTONDBLCLK:
            KeepUserColor(window, *palette, GET_X_LPARAM(lParam), entry);
            return 1;
        case kGetForeground:
            return HandedOut(palette->colors[kForeground]);
        case kSetForeground:
            SetEntry(window, *palette, kForeground, Resolved(static_cast<DWORD>(lParam)));
            return 1;
        case kGetBackground:
            return HandedOut(palette->colors[kBackground]);
        case kSetBackground:
            SetEntry(window, *palette, kBackground, Resolved(static_cast<DWORD>(lParam)));
            return 1;
        case kWithoutTransparent:
            // Painting and hit testing both stop at this count, so cell 23 is neither drawn nor
            // picked. No message here brings it back.
            palette->cells = kCellCount - 1;
            InvalidateRect(window, nullptr, true);
            return 1;
        default:
            return DefWindowProc(window, message, wParam, lParam);
    }
}

int kxDrawColorDlg(HWND) {
    CHOOSECOLOR request;
    request.rgbResult = kxvmGetCustomColor(0);
    return kxvmChooseColor(&request);
}
