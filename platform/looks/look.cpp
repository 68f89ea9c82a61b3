#include "looks/look.h"

namespace looks {

bool ShowsWith(const Canvas& canvas, const RECT& rect, int border) {
    return canvas.visible(Widened(rect, MarginsOf(canvas, border)));
}

int LineHeight(const TEXTMETRIC& metrics) {
    return metrics.tmHeight + metrics.tmExternalLeading;
}

}  // namespace looks
