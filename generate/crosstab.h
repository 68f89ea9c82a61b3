// Crosstabs: what they are made of is asked for, and the engine lays them out.
#pragma once

#include "painter/object/compiled.h"
#include "painter/object/painter.h"

// The rows that a crosstab over this data source is made of, as an object of their own; null when the
// database can't describe them. That of a crosstab which is there already has its definition, too.
PZV_COMPILED pzvCrosstabBase(KX_TRANSACTION& transaction, const std::string& select,
                             std::string_view arguments, const ZVE_OBJECT* before = nullptr);
// The same over another data source than that of the crosstab: what its definition makes of columns that are
// gone is gone, too.
PZV_COMPILED pzvOtherCrosstabBase(KX_TRANSACTION& transaction, const std::string& select,
                                  std::string_view arguments, const ZVE_OBJECT& before);

struct PZV_CROSSTABREQUEST {
    KX_APPRECORD* app;
    HWND owner;
    std::string title;  // of messages
    ZVE_OBJECT* base;
    const ZVE_OBJECT* before = nullptr;  // the crosstab that is changed
};
// Null when the person cancelled.
PZV_COMPILED pzvDefineCrosstab(const PZV_CROSSTABREQUEST& request);
