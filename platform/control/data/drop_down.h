// The lists behind columns whose values stand for rows of another report.
#pragma once

#include <array>
#include <map>

#include "control/data/may_go_on.h"
#include "control/report.h"
#include "database/cursor.h"

namespace control {

struct DropDown {
    std::string name;
    int column = 0;  // of the object whose cells it explains
    std::shared_ptr<Report> list;
    KX_DBCURSOROWNER cursor;  // over its rows, not begun yet
    int display = 0;          // columns of the list
    int data = 0;
    std::string error;  // why there is no cursor, though there should be one
};

// Opens the list behind a column; nothing when it has none. Without a transaction, or when the list needs
// arguments, it has no cursor.
std::optional<DropDown> OpenDropDown(const ZVE_OBJECT& object, const ZVE_COLUMNATTRS& column,
                                     KX_TRANSACTION* transaction);
KX_DBFETCHED FetchDropDown(KX_DBCURSOR& cursor, Report& list, const MayGoOn& goesOn);
// The texts that stand for the values in the cells.
Codes CodesOf(
    const DropDown& dropDown, zve::Type type, const MayGoOn& goesOn = [] { return true; });

// By the columns that drop a list down, the report behind it with the two columns that they use.
using ListSources = std::map<int, std::array<std::string, 3>>;
ListSources ListSourcesOf(const ZVE_OBJECT& object);

// Opens the lists of all columns that have one. The reads go on without the transaction record.
std::vector<DropDown> OpenDropDowns(const ZVE_OBJECT& object, KX_TRANSACTION& transaction);
// Fetches the lists, and gives them to the report's plan. Answers the reason when one can't be read.
std::string FillDropDowns(Report& report, std::vector<DropDown>& dropDowns, const MayGoOn& goesOn);
// For a report that shows the same rows: the lists that both have, and its own from the database.
void ShareDropDowns(const Report& from, Report& to, KX_TRANSACTION* transaction, const MayGoOn& goesOn);

}  // namespace control
