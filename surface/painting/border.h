// The frames around gobs.
#pragma once

#include "surface/painting/canvas.h"

namespace surface {

enum Border {
    kNoBorder,
    kShadowBox,
    kBox,
    kResizeBorder,
    kUnderline,
    kLowered,
    kRaised,
    kDropDown,
    kWideDropDown,
    kDropDownWithoutButton,
    kSpinButtons,
    kButtonEdge
};

// How far a border reaches outside its gob, in device pixels.
struct BorderMargins {
    int left = 0;
    int top = 0;
    int right = 0;
    int bottom = 0;
};
BorderMargins MarginsOf(const Canvas& canvas, int border);
RECT Widened(const RECT& rect, const BorderMargins& margins);

// A measure of the unzoomed window on a zoomed one; at least one pixel.
int ZoomedLength(const Canvas& canvas, int pixels);

// What a border needs to know of its gob.
struct BorderPlace {
    RECT rect;  // device pixels; its right edge moves in front of a button that the border draws
    bool groupBox = false;
    RECT caption{};                           // of a group box: interrupts the frame
    const KXDRAW_ATTR* background = nullptr;  // null: transparent
};
// The simpler forms of the printer stand in border_print.cpp.
void DrawBorder(Canvas& canvas, BorderPlace& place, int border);
void PrintBorder(Canvas& canvas, const RECT& rect, int border);

// The thin frame that shows the place of a gob in outline mode, whatever its border.
void DrawOutlineFrame(Canvas& canvas, const BorderPlace& place);

}  // namespace surface
