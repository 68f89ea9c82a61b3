#include "surface/painting/gobs.h"

#include <algorithm>

#include "surface/geometry.h"

namespace surface {

namespace {

using Drawer = void (*)(Canvas& canvas, KXDRAW_GOB& gob);

// In the order of GobKind.
constexpr Drawer kDrawers[] = {DrawShape,  DrawPicture, DrawCheckbox, DrawShape,  DrawShape,        DrawGraph,
                               DrawGroup,  DrawLine,    DrawOle,      DrawShape,  DrawRadioButtons, DrawShape,
                               DrawReport, DrawShape,   DrawTextGob,  DrawButton, DrawGroupBox};
static_assert(std::size(kDrawers) == static_cast<std::size_t>(GobKind::GroupBox) + 1);

}  // namespace

void DrawGob(Canvas& canvas, KXDRAW_GOB& gob) {
    canvas.clipTo(gob.section);
    kDrawers[static_cast<int>(gob.kind)](canvas, gob);
}

RECT DeviceRect(const Canvas& canvas, const KXDRAW_GOB& gob) {
    return Ordered(canvas.toDevice(gob.rect));
}

bool ShowsWith(const Canvas& canvas, const RECT& rect, int border) {
    return canvas.visible(Widened(rect, MarginsOf(canvas, border)));
}

int LineHeight(const TEXTMETRIC& metrics) {
    return metrics.tmHeight + metrics.tmExternalLeading;
}

void DrawBorderOrOutline(Canvas& canvas, const KXDRAW_GOB& gob, BorderPlace& place) {
    if (gob.border) {
        DrawBorder(canvas, place, gob.border);
    } else if (canvas.context().outlineMode && gob.userData && !canvas.printing()) {
        DrawOutlineFrame(canvas, place);
    }
}

void DrawLabel(Canvas& canvas, const RECT& rect, std::string_view text, COLORREF color) {
    canvas.useFont(*canvas.context().defaultFont);
    canvas.useTextColor(color);
    canvas.drawText(text, rect, DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX);
}

// Members decide for themselves which layer they lie on; on paper they all appear with their group.
void DrawGroup(Canvas& canvas, KXDRAW_GOB& gob) {
    const bool placed = gob.section || gob.layer != Layer::Bands;
    if (canvas.context().outlineMode && placed && !canvas.printing()) {
        DrawOutlineFrame(canvas, {.rect = DeviceRect(canvas, gob)});
    }
    for (KXDRAW_GOB* member = gob.firstMember; member; member = member->next) {
        if (canvas.printing() || member->layer == canvas.pass) {
            DrawGob(canvas, *member);
        }
    }
}

}  // namespace surface
