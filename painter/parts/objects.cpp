// Nested reports and OLE objects.
#include "surface/objects.h"
#include "control/control.h"
#include "looks/codes.h"
#include "painter/parts/design.h"
#include "painter/parts/drawing.h"
#include "runtime/library/library.h"

HGOB pzvDrawReport(const PZV_DRAWING& drawing) {
    const ZVE_REPORTATTRS attributes = zveGetReportAttrs(drawing.source());
    const std::string name(attributes.dataObject);
    const RECT& place = drawing.place;
    const HGOB gob =
        kxDrawReport(drawing.surface(), drawing.band, &drawing.control, PlaceholderFont(drawing.painter),
                     place.left, place.top, place.right, place.bottom, name.c_str());
    kxDrawSetTextAccent(drawing.surface(), gob, looks::BorderOfObject(attributes.border.number()), 0);
    return gob;
}

HGOB pzvDrawOle(const PZV_DRAWING& drawing) {
    const RECT& place = drawing.place;
    const HGOB gob =
        kxDrawOle(drawing.surface(), drawing.band, &drawing.control, place.left, place.top, place.right,
                  place.bottom, looks::BorderOfObject(drawing.control.number("border")));
    if (drawing.source().embedded) kxDrawSetOleControl(drawing.surface(), gob, &drawing.control);
    return gob;
}

bool pzvDrawHeldObject(void* control, looks::Canvas& canvas, const RECT& rect) {
    return zveDrawEmbedded(canvas, rect, static_cast<const PZV_CONTROL*>(control)->source->embedded);
}

PZV_ARGLIST pzvArgumentsOfEntry(std::string_view entry) {
    const PZV_COMPILED object(zveCreateFromLibrary(kxvmLibListGet(), entry));
    return object ? zveGetObjectHeader(object.get()).arguments : PZV_ARGLIST{};
}
