// OLE objects.
#include "control/control.h"
#include "looks/codes.h"
#include "painter/parts/drawing.h"
#include "surface/objects.h"

namespace {

bool DrawHeldObject(void* control, looks::Canvas& canvas, const RECT& rect) {
    return zveDrawEmbedded(canvas, rect, static_cast<const PZV_CONTROL*>(control)->source->embedded);
}

}  // namespace

HGOB pzvDrawOle(const PZV_DRAWING& drawing) {
    const RECT& place = drawing.place;
    const HGOB gob =
        kxDrawOle(drawing.surface(), drawing.band, &drawing.control, place.left, place.top, place.right,
                  place.bottom, looks::BorderOfObject(drawing.control.number("border")));
    if (drawing.source().embedded)
        kxDrawSetOleControl(drawing.surface(), gob, &drawing.control, DrawHeldObject);
    return gob;
}
