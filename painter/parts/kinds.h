// The kinds of controls: a row for each.
#pragma once

#include "painter/object/names.h"
#include "painter/parts/drawing.h"

// Kinds that share the border and the colours that new controls get. -1: the kind's border has none.
struct PZV_KINDGROUPS {
    int border;
    int color;
};

struct PZV_KINDROW {
    PZV_KIND kind;
    zve::Section section;  // in the source
    PZV_NAMEKIND name;
    PZV_KINDGROUPS groups;
    HGOB (*draw)(const PZV_DRAWING& drawing);
};

// Null for a selection, and for sections that are no controls.
const PZV_KINDROW* pzvFindKind(PZV_KIND kind);
const PZV_KINDROW* pzvFindKind(zve::Section section);
// The groups that a kind belongs to; those of the surface itself for what is no control.
PZV_KINDGROUPS pzvControlKindGroups(PZV_KIND kind);
