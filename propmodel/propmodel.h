// What the host's property view shows. There are no property types yet, so nothing is published and nothing is
// kept to be released.
#pragma once

#include "painter/painter.h"

// The control, or all members of a selection; null shows none.
inline void pzvPublishSelection(PZV_PAINTER&, HGOB) {}
inline void pzvPublishBandSelection(PZV_PAINTER&, HSECTION) {}
inline void pzvPublishObjectSelection(PZV_PAINTER&) {}
// What is kept for a control, or for the object as a whole, that is about to go or to change.
inline void pzvReleaseControlType(PZV_PAINTER&, HGOB) {}
inline void pzvReleaseObjectType(PZV_PAINTER&) {}
