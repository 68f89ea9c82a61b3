// Large objects that a database keeps: where one is found, and which program is to show it.
#pragma once

#include "painter/object/painter.h"

// The numbers of its controls.
namespace large_object {
enum Id {
    kTable = 110,
    kColumn,
    kKeyClause,
    kTemplate = 114,
    kClientExpression,
    kOleClass,
    kClientClass,
    kClientName,
    kBrowse,
    kHelp,
};
}  // namespace large_object

struct PZV_LARGEOBJECT {
    std::string table;
    std::string column;
    std::string keyClause;  // finds the row
    std::string fileTemplate;
    std::string oleClass;
    std::string clientNameExpression;
    // The same for all large objects of the design
    std::string clientClass;
    std::string clientName;
};
// False when the person cancelled.
bool pzvBlobColumnDialog(const PZV_PAINTER& painter, HWND owner, PZV_LARGEOBJECT& object);
