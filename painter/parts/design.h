// What the object's source says beside its controls, and the whole of it again.
#pragma once

#include "painter/object/compiled.h"
#include "painter/object/painter.h"

PZV_STYLE pzvGetObjectStyle(const ZVE_OBJECT* object);
PZV_TABLEDEF pzvReadTableDefinition(const ZVE_OBJECT* object);
// For dialogs that only ask what an object has, such as one that runs: the record has no windows, and nobody
// edits it.
std::unique_ptr<PZV_PAINTER> pzvRecordOf(KX_APPRECORD* app, const std::string& title,
                                         const ZVE_OBJECT& object);
// Reads what follows from the source again. It has the bands that the surface has.
void pzvSetDesignSource(PZV_PAINTER& painter, PZV_DESIGNSOURCE source);

// The arguments that a nested report takes, as its entry is stored now; none when it can't be read.
PZV_ARGLIST pzvArgumentsOfEntry(const PZV_PAINTER& painter, std::string_view entry);

// The room that the object takes where it is shown as a report, in layout pixels: what it begins with, and
// the width of all that it shows.
SIZE pzvSizeAsReport(const ZVE_OBJECT& object);
int pzvWidthAsReport(const ZVE_OBJECT& object);
// How it stands there: it grows with its rows and closes up to what stands before it.
void pzvArrangeAsReport(const ZVE_OBJECT& object, zve::Element& report);

// The mode that goes with the colour of a control's background. One that an expression chooses always shows.
int pzvBackgroundMode(DWORD color, std::string_view expression);

// ---- As it would be written now: what nobody touched stays as it was read ----
zve::Element pzvWrittenControl(const PZV_PAINTER& painter, const PZV_CONTROL& control);
zve::Element pzvWrittenControl(const PZV_PAINTER& painter, const ZVE_CONTROL& source,
                               const KXDRAW_PLACE& stands);
// One measure of a control's place, in report units; nothing for other properties.
std::optional<int> pzvMeasureOf(const PZV_PAINTER& painter, const PZV_CONTROL& control,
                                zve::PropertyId property);
PZV_COMPILED pzvWrittenObject(const PZV_PAINTER& painter);
// The same with these controls only.
PZV_COMPILED pzvWrittenObject(const PZV_PAINTER& painter, const std::vector<const PZV_CONTROL*>& controls);

// ---- Bands and places, as the source says them ----
// From top to bottom, without the layers: the sections of the surface in their order.
std::vector<ZVE_BAND> pzvBandsOf(const ZVE_OBJECT* object);
// "header.1" is the header of the outermost group.
std::string pzvBandName(const PZV_PAINTER& painter, HSECTION section);
// Absurd places stay where the surface can still reckon with them.
int pzvSumWithin(int a, int b);
// As it would be written now, in report units.
int pzvBandHeight(const PZV_PAINTER& painter, HSECTION section);
// Says a band's colour in a copy of the design's source that is being changed.
void pzvSetBandColor(const PZV_PAINTER& painter, HSECTION section, zve::Object& object, DWORD color);
HSECTION pzvFindBand(const PZV_PAINTER& painter, std::string_view name);  // the detail for an unknown one
// The numbers as they stand in the element, whatever their unit.
RECT pzvRectIn(const zve::Element& control);
void pzvSetRectIn(zve::Element& control, const RECT& rect);
KXDRAW_PLACE pzvSaidPlace(const PZV_PAINTER& painter, const ZVE_CONTROL& control);
