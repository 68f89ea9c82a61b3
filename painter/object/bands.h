// The texts and records of bands.
#pragma once

#include "painter/object/painter.h"

// Which header a band is: 0 the first one, n the n-th further one, -1 none.
int pzvFindHeaderBand(const PZV_PAINTER& painter, HSECTION section);
// The number of the group, from 1, whose header or trailer the band is; 0 for other bands.
int pzvGroupNumberOf(const PZV_PAINTER& painter, HSECTION section);
// What the band's bar says.
std::string pzvBandText(const PZV_OBJECTDEF& object, const ZVE_BAND& band);
// The same of a group's header or trailer; groups count from 0.
std::string pzvGroupBandText(const ZVE_GROUP& group, int index, bool header);
