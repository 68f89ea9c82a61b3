// Large objects that a database keeps: where one is found, and which program is to show it.
#pragma once

#include "database/database.h"
#include "painter/object/painter.h"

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

// The user's own tables first; those of others are shown with their owner.
std::vector<KX_DBTABLE> pzvTablesByOwner(const PZV_PAINTER& painter);
std::string pzvShownTableName(const KX_DBTABLE& table);
std::vector<KX_DBCOLUMN> pzvColumnsOfShownTable(const PZV_PAINTER& painter, std::string_view shownName);
std::string pzvColumnTypeText(const KX_DBCOLUMN& column);  // "text(20)"
