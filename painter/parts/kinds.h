// The kinds of controls: a row for each.
#pragma once

#include "painter/object/names.h"
#include "painter/parts/drawing.h"

struct PZV_KINDROW {
    PZV_KIND kind;
    zve::Section section;  // in the source
    PZV_NAMEKIND name;
    HGOB (*draw)(const PZV_DRAWING& drawing);
};

// Null for a selection, and for sections that are no controls.
const PZV_KINDROW* pzvFindKind(PZV_KIND kind);
const PZV_KINDROW* pzvFindKind(zve::Section section);
