// What the object as a whole is made of, beside its controls. A rebuild replaces all of it at once.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "painter/object/control.h"

enum class PZV_STYLE : int { FORM, GRID, LABEL, GRAPH, CROSSTAB, COMPOSITE, OLE, RICHTEXT };

// All that the object's source says, apart from the controls that have a record. Never changed, like
// PZV_SOURCE.
using PZV_DESIGNSOURCE = std::shared_ptr<const ZVE_OBJECT>;

// ---- The table ----
// An unnamed one is called "number=what it shows".
using PZV_TABLECOLUMN = ZVE_COLUMN;

struct PZV_TABLEDEF : ZVE_OBJECTHEADER {
    std::vector<PZV_TABLECOLUMN> columns;
    bool operator==(const PZV_TABLEDEF&) const = default;
};

// ---- Bands ----
struct PZV_GROUP : ZVE_GROUP {
    HSECTION header = nullptr;
    HSECTION trailer = nullptr;
};

class PZV_RICHTEXTDESIGN;

struct PZV_OBJECTDEF {
    PZV_DESIGNSOURCE source;

    // What follows from the source: see pzvSetDesignSource.
    PZV_STYLE style = PZV_STYLE::FORM;
    int units = 0;  // see kxDrawSetUnits
    int rowsPerDetail = 1;
    PZV_TABLEDEF table;

    // Which sections of the surface the bands are.
    std::vector<HSECTION> headers;
    HSECTION detail = nullptr;
    HSECTION summary = nullptr;
    HSECTION footer = nullptr;
    std::vector<PZV_GROUP> groups;  // from the outermost one

    std::shared_ptr<PZV_RICHTEXTDESIGN> richText;  // the windows in which a rich text is laid out
    // The one object of a graph or OLE presentation.
    HGOB graphOnly = nullptr;
    HGOB oleOnly = nullptr;
    bool isWhole(HGOB gob) const { return gob && (gob == graphOnly || gob == oleOnly); }
};
