// Stored procedures that save an object's rows in place of generated statements.
#pragma once

#include <functional>

#include "engine/iterator/iterator.h"
#include "painter/object/painter.h"

// The numbers of its controls.
namespace update_procedures {
enum Id { kProcedure = 111, kName, kArguments, kReset };
}  // namespace update_procedures

struct PZV_UPDATEMETHODS {
    ZVE_UPDATEMETHOD update, insert, remove;
    bool operator==(const PZV_UPDATEMETHODS&) const = default;
};

// `connect` answers the program's database, or null. False when the person cancelled.
bool pzvUpdateProceduresSheet(const PZV_PAINTER& painter, HWND owner, PZV_UPDATEMETHODS& methods,
                              const std::function<KX_TRANSACTION*()>& connect);
