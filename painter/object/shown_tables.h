// The tables of the connected database and their columns, as people choose among them.
#pragma once

#include "database/database.h"
#include "painter/object/painter.h"

// The user's own tables first; those of others are shown with their owner.
std::vector<KX_DBTABLE> pzvTablesByOwner(const PZV_PAINTER& painter);
std::string pzvShownTableName(const KX_DBTABLE& table);
std::vector<KX_DBCOLUMN> pzvColumnsOfShownTable(const PZV_PAINTER& painter, std::string_view shownName);
std::string pzvColumnTypeText(const KX_DBCOLUMN& column);  // "text(20)"
