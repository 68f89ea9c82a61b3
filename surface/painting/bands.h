// What stands around the gobs: band areas and bars, grid dots, column lines and the label's outline.
#pragma once

#include "surface/painting/canvas.h"

namespace surface {

// Left and right are device positions.
void DrawBandAreas(Canvas& canvas, int left, int right);
void DrawBandBars(Canvas& canvas);
void PrintBandBars(Canvas& canvas, int left, int right);
void DrawRichTextBars(Canvas& canvas);
void DrawGridDots(Canvas& canvas);
void DrawColumnLines(Canvas& canvas);
void DrawLabelFrame(Canvas& canvas);

}  // namespace surface
