// How controls come onto the surface: each kind is drawn from what its source says.
#pragma once

#include "painter/object/painter.h"

struct PZV_DRAWING {
    PZV_PAINTER& painter;
    PZV_CONTROL& control;
    HSECTION band;
    RECT place;  // report units of the surface

    HWND surface() const { return painter.surface; }
    const ZVE_CONTROL& source() const { return *control.source; }
};

// Each answers a new gob whose user data is the control.
HGOB pzvDrawText(const PZV_DRAWING& drawing);
HGOB pzvDrawColumn(const PZV_DRAWING& drawing);
HGOB pzvDrawCompute(const PZV_DRAWING& drawing);
HGOB pzvDrawButton(const PZV_DRAWING& drawing);
HGOB pzvDrawGroupBox(const PZV_DRAWING& drawing);
HGOB pzvDrawTableBlob(const PZV_DRAWING& drawing);
HGOB pzvDrawBitmap(const PZV_DRAWING& drawing);
HGOB pzvDrawLine(const PZV_DRAWING& drawing);
HGOB pzvDrawRectangle(const PZV_DRAWING& drawing);
HGOB pzvDrawEllipse(const PZV_DRAWING& drawing);
HGOB pzvDrawRoundRectangle(const PZV_DRAWING& drawing);
HGOB pzvDrawGraph(const PZV_DRAWING& drawing);
HGOB pzvDrawReport(const PZV_DRAWING& drawing);
HGOB pzvDrawOle(const PZV_DRAWING& drawing);

// ---- What they share ----
constexpr int kNormalWeight = 400;  // of a font that states none

HATTR FontOf(const PZV_DRAWING& drawing, const ZVE_FONT& font);
HATTR BackgroundOf(const PZV_DRAWING& drawing, const ZVE_BACKGROUND& background);
// The font of texts that stand for what can't be shown here.
HATTR PlaceholderFont(const PZV_PAINTER& painter);
DWORD AlignmentAndBorder(int alignment, const ZVE_ATTR& border);
// A field in the detail of a grid or crosstab has a column of the surface's.
void StandInGrid(const PZV_DRAWING& drawing);
