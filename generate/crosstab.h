// Crosstabs: what they are made of is asked for, and the engine lays them out.
#pragma once

#include <span>

#include "newobject/newobject.h"
#include "painter/object/compiled.h"
#include "painter/object/painter.h"

// The rows that a crosstab is made of, as an object of their own with its definition; null when the database
// can't describe them, with its reason. It needs none where a person described them.
PZV_COMPILED pzvCrosstabBase(KX_TRANSACTION* transaction, const ZVE_OBJECT& crosstab, std::string& error);
// The same over another data source: what its definition makes of columns that are gone is gone, too.
// `described`: the columns where the database doesn't tell them.
PZV_COMPILED pzvOtherCrosstabBase(KX_TRANSACTION& transaction, const std::string& source,
                                  std::string_view arguments, std::span<const ZVE_NEWCOLUMN> described,
                                  const ZVE_OBJECT& before, std::string& error);

struct PZV_CROSSTABREQUEST {
    KX_APPRECORD* app;
    HWND owner;
    std::string title;  // of messages
    ZVE_OBJECT* base;
    const ZVE_OBJECT* before = nullptr;  // the crosstab that is changed
};
// Null when the person cancelled.
PZV_COMPILED pzvDefineCrosstab(const PZV_CROSSTABREQUEST& request);
// The same without a question, out of expressions as the crosstab's section lists them. Null after the person
// was told why not.
struct PZV_CROSSTABLISTS {
    std::string rows, values, columns;
};
PZV_COMPILED pzvBuildCrosstab(const PZV_CROSSTABREQUEST& request, const PZV_CROSSTABLISTS& lists);
