// The lists behind columns whose values stand for rows of another report.
#pragma once

#include <set>

#include "control/data/may_go_on.h"
#include "control/data/saved_tables.h"
#include "control/report.h"
#include "database/cursor.h"

namespace control {

struct DropDown {
    ListSource source;
    std::shared_ptr<Report> list;
    KX_DBCURSOROWNER cursor;  // over its rows, not begun yet
    int display = 0;          // columns of the list
    int data = 0;
    std::string error;   // why there is no cursor, though there should be one
    SavedSince saved{};  // what the cursor's rows may lack
};

// Nothing when no control drops that down. Without a transaction, or when the list needs arguments, it has no
// cursor.
std::optional<DropDown> OpenDropDown(const ZVE_OBJECT& object, const ListSource& source,
                                     KX_TRANSACTION* transaction);
KX_DBFETCHED FetchDropDown(KX_DBCURSOR& cursor, Report& list, const MayGoOn& goesOn);
// What the list shows for the value in its column.
std::string TextInList(const Report& list, int column, const zve::Value& value);
// The texts that stand for the values in the cells.
Codes CodesOf(
    const DropDown& dropDown, zve::Type type, const MayGoOn& goesOn = [] { return true; });

using ListSources = std::set<ListSource>;
ListSources ListSourcesOf(const ZVE_OBJECT& object);

// Opens all lists that drop down. The reads go on without the transaction record.
std::vector<DropDown> OpenDropDowns(const ZVE_OBJECT& object, KX_TRANSACTION& transaction);
// Fetches the lists, and gives them to the report's plan. Answers the reason when one can't be read.
std::string FillDropDowns(Report& report, std::vector<DropDown>& dropDowns, const MayGoOn& goesOn);
// For a report that shows the same rows: the lists that both have, and its own from the database. Answers the
// reason when one can't be read.
std::string ShareDropDowns(const Report& from, Report& to, KX_TRANSACTION* transaction,
                           const MayGoOn& goesOn);

}  // namespace control
