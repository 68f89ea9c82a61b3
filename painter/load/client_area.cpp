#include "painter/load/client_area.h"

#include "painter/editing/rich_text_design.h"
#include "painter/selection/selection.h"
#include "painter/toolbars/toolbars.h"

SIZE pzvRulerSize(const PZV_PAINTER& painter) {
    // Texts are laid out by the rulers of their editor.
    if (!painter.rulers || painter.style() == PZV_STYLE::RICHTEXT) return {};
    const auto width = [](int dpi) { return dpi / 4 * 12 / 16; };
    return {width(painter.dpiX), width(painter.dpiY)};
}

void pzvResizeSurface(PZV_PAINTER& painter, int width, int height, WPARAM sizeType) {
    painter.clientWidth = width;
    painter.clientHeight = height;
    if (width == 0 && height == 0) return;
    // The surface's own border lies just outside.
    const SIZE ruler = pzvRulerSize(painter);
    MoveWindow(painter.surface, ruler.cx - 1, ruler.cy - 1, width - ruler.cx + 2, height - ruler.cy + 2,
               true);
    painter.maximized = sizeType == SIZE_MAXIMIZED;
    if (painter.object && painter.object->richText) painter.object->richText->layOut();
    if (pzvIsWholeObject(painter, painter.current)) pzvShowSelectionStatus(painter);
}
