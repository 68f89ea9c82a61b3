// What the host's property view shows. There are no property types yet, so nothing is published.
#pragma once

#include "painter/object/painter.h"

// The control, or all members of a selection; null shows none.
inline void pzvPublishSelection(PZV_PAINTER&, HGOB) {}
inline void pzvPublishBandSelection(PZV_PAINTER&, HSECTION) {}
inline void pzvPublishObjectSelection(PZV_PAINTER&) {}
