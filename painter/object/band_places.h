// Which bands places fall into.
#pragma once

#include <span>

#include "painter/object/painter.h"

// Whether a section is one of the two layers, which lie behind and in front of all bands.
inline bool pzvIsLayer(HSECTION section) {
    return section == SECTION_BACKGROUND || section == SECTION_FOREGROUND;
}
// In a grid the fields of the detail stand in columns that the person sizes.
inline bool pzvHasGrid(const PZV_PAINTER& painter) {
    return painter.style() == PZV_STYLE::GRID || painter.style() == PZV_STYLE::CROSSTAB;
}

// The band that a height belongs to, its bar included.
HSECTION pzvSectionAtY(const PZV_PAINTER& painter, int y);
// The next band below; the band itself when it is the last one or a layer.
HSECTION pzvBandBelow(const PZV_PAINTER& painter, HSECTION band);
// Cuts the rectangle at the end of the gob's band. True, and nothing changed, when it lies wholly below.
bool pzvClipToBand(const PZV_PAINTER& painter, HGOB gob, RECT* rect);
// The band that a height in layout pixels falls into; the last one for what lies below all. There must be a
// band.
const KXDRAW_BANDPLACE& pzvBandAtPixel(std::span<const KXDRAW_BANDPLACE> bands, int y);
