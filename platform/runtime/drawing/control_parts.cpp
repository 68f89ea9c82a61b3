#include <algorithm>
#include <map>

#include "runtime/drawing/drawing.h"
#include "win32/owned.h"

namespace {

constexpr int kCheckBoxSizeAt96Dpi = 13;

// A pen and a brush for the length of one drawing.
class Tools {
  public:
    Tools(HDC dc, COLORREF pen, COLORREF brush)
        : pen_(dc, win32::Owned(CreatePen(PS_SOLID, 1, pen))),
          brush_(dc, win32::Owned(CreateSolidBrush(brush))) {}

  private:
    win32::Selected<win32::Owned<HPEN>> pen_;
    win32::Selected<win32::Owned<HBRUSH>> brush_;
};

void Fill(HDC dc, const RECT& rect, int color) {
    FillRect(dc, rect, GetSysColorBrush(color));
}

constexpr int kCorner = 3;

// A sunken mark lies a little in its own shadow.
void DrawCheckBox(HDC dc, const RECT& box, COLORREF fill, bool sunken) {
    Tools tools(dc, GetSysColor(COLOR_BTNSHADOW), fill);
    RoundRect(dc, box.left, box.top, box.right, box.bottom, kCorner, kCorner);
    if (sunken) Fill(dc, {box.left + 1, box.top + 1, box.right - 1, box.top + 2}, COLOR_3DLIGHT);
}

void DrawRadioButton(HDC dc, const RECT& box, COLORREF fill, bool sunken) {
    {
        Tools tools(dc, GetSysColor(COLOR_BTNSHADOW), fill);
        Ellipse(dc, box.left, box.top, box.right, box.bottom);
    }
    if (!sunken) return;
    Tools tools(dc, GetSysColor(COLOR_3DLIGHT), 0);
    Arc(dc, box.left + 1, box.top + 1, box.right - 1, box.bottom - 1, box.right, box.top, box.left, box.top);
}

HBITMAP VeilBitmap(COLORREF color) {
    static std::map<COLORREF, HBITMAP> veils;
    HBITMAP& veil = veils[color];
    if (!veil) {
        std::string rgb = std::to_string(GetRValue(color)) + ',' + std::to_string(GetGValue(color)) + ',' +
                          std::to_string(GetBValue(color));
        veil = LoadPictureData(
            "<svg xmlns='http://www.w3.org/2000/svg' width='8' height='8'>"
            "<rect width='8' height='8' fill='rgb(" +
            rgb + ")' fill-opacity='0.6'/></svg>");
    }
    return veil;
}

void DrawSpinButton(HDC dc, const RECT& button, bool up) {
    if (IsRectEmpty(button)) return;
    Fill(dc, button, COLOR_BTNFACE);
    Fill(dc, {button.left, button.top, button.left + 1, button.bottom}, COLOR_3DLIGHT);
    if (!up) Fill(dc, {button.left, button.top, button.right, button.top + 1}, COLOR_3DLIGHT);

    int rows = std::min((button.right - button.left) / 4, (button.bottom - button.top) / 2);
    int center = (button.left + button.right - 1) / 2;
    int top = (button.top + button.bottom - rows) / 2;
    for (int row = 0; row < rows; ++row) {
        int half = up ? row : rows - 1 - row;
        Fill(dc, {center - half, top + row, center + half + 1, top + row + 1}, COLOR_3DDKSHADOW);
    }
}

}  // namespace

int kxvmCheckBoxSize() {
    return MulDiv(kCheckBoxSizeAt96Dpi, GetDeviceCaps(win32::WindowDC(), LOGPIXELSY), 96);
}

void kxvmMarkDraw(HDC dc, ControlMark mark, const RECT& box, COLORREF fill, bool sunken) {
    (mark == ControlMark::CheckBox ? DrawCheckBox : DrawRadioButton)(dc, box, fill, sunken);
}

void kxvmTickDraw(HDC dc, const RECT& box, COLORREF color) {
    const double size = box.right - box.left;
    const auto at = [&](double x, double y) { return POINTF{box.left + x * size, box.top + y * size}; };
    const POINTF tick[] = {at(.2, .49), at(.3, .39), at(.43, .54), at(.72, .18), at(.84, .27), at(.44, .78)};
    FillSmooth(dc, tick, color, 1);
}

void kxvmDrawDisabled(HDC dc, const RECT& rect) {
    if (IsRectEmpty(rect)) return;
    DrawBitmap(dc, rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top,
               VeilBitmap(GetSysColor(COLOR_BTNFACE)));
}

void kxvmSpinDraw(const RECT& rect, HDC dc) {
    int middle = (rect.top + rect.bottom) / 2;
    DrawSpinButton(dc, {rect.left, rect.top, rect.right, middle}, true);
    DrawSpinButton(dc, {rect.left, middle, rect.right, rect.bottom}, false);
}
