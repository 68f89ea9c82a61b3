// The frames around things.
#pragma once

#include "looks/canvas.h"

namespace looks {

enum Border {
    kNoBorder,
    kShadowBox,
    kBox,
    kResizeBorder,
    kUnderline,
    kLowered,
    kRaised,  // the last that an object can ask for
    kDropDown,
    kWideDropDown,
    kDropDownWithoutButton,
    kSpinButtons,
    kButtonEdge
};

// How far a border reaches outside its rectangle, in device pixels.
struct BorderMargins {
    int left = 0;
    int top = 0;
    int right = 0;
    int bottom = 0;
};
BorderMargins MarginsOf(const Canvas& canvas, int border);
// What the button of a border leaves of the rectangle for the text.
RECT BesideButton(const Canvas& canvas, RECT rect, int border);
RECT Widened(const RECT& rect, const BorderMargins& margins);

// A measure of the unzoomed window on the device; at least one pixel.
int DeviceLength(const Canvas& canvas, int pixels);
// The width of thin lines. They stay thin on a zoomed window, but paper's pixels are too small to be seen.
int LineWidth(const Canvas& canvas);
RECT Grown(RECT rect, int by);
// The outermost pixels of a rectangle, without those that the exclusion covers.
void FillRing(Canvas& canvas, const RECT& ring, int width, const RECT& exclusion, COLORREF color);

// Whether it stands on all sides.
bool IsFrame(int border);

// What a border needs to know of the thing that it surrounds.
struct BorderPlace {
    RECT rect;  // device pixels; its right edge moves in front of a button that the border draws
    bool groupBox = false;
    RECT caption{};                           // of a group box: interrupts the frame
    const KXDRAW_ATTR* background = nullptr;  // null: transparent
    bool active = false;                      // typed into, or pressed
};
void DrawBorder(Canvas& canvas, BorderPlace& place, int border);
// The simpler forms on paper of the styles that are made of light and shade.
void PrintFrame(Canvas& canvas, BorderPlace& place, int border);
void PrintResizeBorder(Canvas& canvas, BorderPlace& place, int border);
void PrintDropDown(Canvas& canvas, BorderPlace& place, int border);
void PrintButtonEdge(Canvas& canvas, BorderPlace& place, int border);

// The thin frame that shows the place of something in outline mode, whatever its border.
void DrawOutlineFrame(Canvas& canvas, const BorderPlace& place);

}  // namespace looks
