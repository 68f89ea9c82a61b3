// Drawing gobs, one function for each kind.
#pragma once

#include "surface/painting/canvas.h"

namespace surface {

// Draws the gob unless nothing of it would show.
void DrawGob(Canvas& canvas, KXDRAW_GOB& gob);

void DrawShape(Canvas& canvas, KXDRAW_GOB& gob);  // arc, chord, ellipse, pie, rectangle, round rectangle
void DrawLine(Canvas& canvas, KXDRAW_GOB& gob);
void DrawGroup(Canvas& canvas, KXDRAW_GOB& gob);
void DrawTextGob(Canvas& canvas, KXDRAW_GOB& gob);
void DrawGroupBox(Canvas& canvas, KXDRAW_GOB& gob);
void DrawButton(Canvas& canvas, KXDRAW_GOB& gob);
void DrawCheckbox(Canvas& canvas, KXDRAW_GOB& gob);
void DrawRadioButtons(Canvas& canvas, KXDRAW_GOB& gob);
void DrawPicture(Canvas& canvas, KXDRAW_GOB& gob);
void DrawGraph(Canvas& canvas, KXDRAW_GOB& gob);
void DrawOle(Canvas& canvas, KXDRAW_GOB& gob);
void DrawReport(Canvas& canvas, KXDRAW_GOB& gob);

// ---- For the functions above ----
// The gob's rectangle on the device, its edges in order.
RECT DeviceRect(const Canvas& canvas, const KXDRAW_GOB& gob);
// A stand-in for contents that nobody draws here.
void DrawLabel(Canvas& canvas, const RECT& rect, std::string_view text, COLORREF color);

}  // namespace surface
