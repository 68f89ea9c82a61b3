// The texts and records of bands.
#pragma once

#include "painter/object/painter.h"

// 0 for the header, n for the n-th further one; -1 for a band that is no header.
int pzvFindHeaderBand(const PZV_PAINTER& painter, HSECTION section);
// Of the group whose header or trailer it is, from 1; 0 for other bands.
int pzvGroupNumberOf(const PZV_PAINTER& painter, HSECTION section);
// What the bar of a group's header or trailer says; groups count from 0.
std::string pzvGroupBandText(const ZVE_GROUP& group, int index, bool header);
