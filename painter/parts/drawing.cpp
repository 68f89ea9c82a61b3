#include "painter/parts/drawing.h"

#include "looks/codes.h"
#include "painter/object/band_places.h"
#include "runtime/runtime.h"

HATTR FontOf(const PZV_DRAWING& drawing, const ZVE_FONT& font) {
    return kxDrawFont(drawing.surface(), font.height.number(), font.width.number(),
                      font.weight.number(kNormalWeight), font.italic.number() != 0,
                      font.underline.number() != 0, font.strikethrough.number() != 0, font.charset.number(),
                      font.pitch.number(), font.family.number(), font.face.value, true);
}

HATTR BackgroundOf(const PZV_DRAWING& drawing, const ZVE_BACKGROUND& background) {
    return kxDrawBkgrnd(drawing.surface(), background.mode.number(),
                        static_cast<DWORD>(background.color.number(COLORNUMBER_TRANSPARENT)));
}

HATTR PlaceholderFont(const PZV_PAINTER& painter) {
    constexpr int kVariablePitch = 2;
    return kxDrawFont(painter.surface, kxDrawGetPYtoLY(painter.surface, painter.characterHeight), 0,
                      kNormalWeight, false, true, false, 0, kVariablePitch, 0, "MS Sans Serif", true);
}

DWORD AlignmentAndBorder(int alignment, const ZVE_ATTR& border) {
    return static_cast<DWORD>(MAKELONG(static_cast<unsigned>(alignment),
                                       static_cast<unsigned>(looks::BorderOfObject(border.number()))));
}

void StandInGrid(const PZV_DRAWING& drawing) {
    const PZV_OBJECTDEF& object = *drawing.painter.object;
    if (!pzvHasGrid(drawing.painter) || drawing.band != object.detail) return;
    HGRIDCOLUMN& column = drawing.control.gridColumn;
    int left = 0;
    int width = 0;
    // An undone deletion finds it gone.
    if (!kxDrawColumnPosition(drawing.surface(), column, &left, &width))
        column = kxDrawColumn(drawing.surface(), drawing.place.left, drawing.place.right, 0);
}
