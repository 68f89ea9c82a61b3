#include <algorithm>

#include "surface/geometry.h"
#include "surface/painting/bands.h"
#include "win32/owned.h"

namespace surface {
namespace {

// One line of dots, laid over what is already drawn.
class DotLine {
  public:
    DotLine(Canvas& canvas, int left, int right, int firstDot, int step)
        : canvas_(canvas),
          left_(left),
          width_(right - left),
          dc_(CreateCompatibleDC(canvas.dc())),
          bitmap_(dc_, win32::Owned(CreateCompatibleBitmap(canvas.dc(), width_, 1))) {
        PatBlt(dc_, 0, 0, width_, 1, PATCOPY);
        for (int x = firstDot; x < right; x += step) SetPixel(dc_, x - left, 0, RGB(0, 0, 0));
    }

    void drawAt(int y) const { BitBlt(canvas_.dc(), left_, y, width_, 1, dc_, 0, 0, SRCAND); }

  private:
    Canvas& canvas_;
    int left_;
    int width_;
    win32::Owned<HDC> dc_;
    win32::Selected<win32::Owned<HBITMAP>> bitmap_;
};

// The first multiple of the step, but not 0 itself, that is not below the value.
int FirstStep(int value, int step) {
    return std::max((value + step - 1) / step, 1) * step;
}

}  // namespace

void DrawGridDots(Canvas& canvas) {
    const KXDRAW_CONTEXT& context = canvas.context();
    RECT area = canvas.area();
    if (context.label) {
        area.right = std::min(area.right, canvas.x().position(context.label->width));
        area.bottom = std::min(area.bottom, canvas.y().position(context.label->height));
    }
    if (IsRectEmpty(area)) return;
    const POINT from = ToLayout(context, {area.left, area.top});
    const int firstDot = canvas.x().position(FirstStep(from.x, context.grid.cx));
    const DotLine dots(canvas, area.left, area.right, firstDot, context.grid.cx);
    int top = 0;
    for (const KXDRAW_SECTION* section : context.sections) {
        const int first = top + FirstStep(from.y - top, context.grid.cy);
        for (int y = first; y < section->boundary && canvas.y().position(y) < area.bottom;
             y += context.grid.cy)
            dots.drawAt(canvas.y().position(y));
        top = section->boundary + context.barHeight();
    }
}

}  // namespace surface
