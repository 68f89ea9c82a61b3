// How changed rows come back into the database.
#pragma once

#include <string>
#include <vector>

#include "database/database.h"
#include "win32/types.h"

// The numbers of its controls.
namespace update_properties {
enum Id {
    kAllow = 111,
    kTable,
    kUpdated,
    kKeys,
    kPrimaryKey,
    kByKeys,
    kByUpdatable,
    kByModified,
    kInPlace,
    kAnew,
    kHelp,
    kIdentity
};
}  // namespace update_properties

struct PZV_UPDATECOLUMN {
    int number = 0;  // in the object's table
    std::string name;
    std::string dbName;  // often with its table
    int place = -1;      // among `shown`; -1: not there
    bool isUpdated = false;
    bool isKey = false;
    bool isIdentity = false;
    bool operator==(const PZV_UPDATECOLUMN&) const = default;
};
struct PZV_UPDATEPROPERTIES {
    bool isAllowed = false;
    std::string table;  // "owner.name" for somebody else's
    int where = 0;      // as the object's table counts it
    bool keyInPlace = false;
    std::vector<PZV_UPDATECOLUMN> columns;  // that can be saved
    std::vector<std::string> shown;         // the database names of all that the SELECT gives
    bool operator==(const PZV_UPDATEPROPERTIES&) const = default;
};

// The tables of the object's SELECT are offered; without one the person types the name. The caption is that
// of messages. False, and nothing changed, when it was cancelled.
bool pzvUpdatePropertiesDialog(HWND owner, KX_TRANSACTION& transaction, const std::string& select,
                               const std::string& caption, PZV_UPDATEPROPERTIES& properties);
