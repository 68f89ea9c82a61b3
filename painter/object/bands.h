// The texts and records of bands.
#pragma once

#include "painter/object/painter.h"

// Null for a band that is no header.
const PZV_HEADERBAND* pzvFindHeaderBand(const PZV_PAINTER& painter, HSECTION section);
// What the bar of a group's header or trailer says; groups count from 0.
std::string pzvGroupBandText(const PZV_GROUP& group, int index, bool header);
