// Nested reports.
#include "control/control.h"
#include "looks/codes.h"
#include "painter/object/shown_objects.h"
#include "painter/parts/design.h"
#include "painter/parts/drawing.h"

namespace {

bool FillsItsRoom(const ZVE_OBJECT& object) {
    const PZV_STYLE style = pzvGetObjectStyle(&object);
    return style == PZV_STYLE::GRAPH || style == PZV_STYLE::OLE;
}

}  // namespace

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

SIZE pzvSizeAsReport(const ZVE_OBJECT& object) {
    constexpr int kHeight = 30, kGraph = 180;
    if (FillsItsRoom(object)) return {kGraph, kGraph};
    return {pzvWidthAsReport(object), kHeight};
}

int pzvWidthAsReport(const ZVE_OBJECT& object) {
    constexpr int kFrame = 8;
    return zveGetObjectWidth(&object) + kFrame;
}

void pzvArrangeAsReport(const ZVE_OBJECT& object, zve::Element& report) {
    const PZV_STYLE style = pzvGetObjectStyle(&object);
    if (!FillsItsRoom(object)) report.set("height.autosize", "yes");
    if (style == PZV_STYLE::GRID || style == PZV_STYLE::CROSSTAB) report.set("slideleft", "yes");
    report.set("slideup", "directlyabove");
    report.set("trail_footer", "yes");
}

PZV_ARGLIST pzvArgumentsOfEntry(const PZV_PAINTER& painter, std::string_view entry) {
    const PZV_COMPILED object(zveCreateFromLibrary(pzvLibrariesFor(painter), entry));
    return object ? zveGetObjectHeader(object.get()).arguments : PZV_ARGLIST{};
}
