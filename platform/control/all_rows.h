// For whoever stands for all rows: most of them may still wait in the database, or something ended them.
#pragma once

#include <map>

#include "control/control.h"

// Bring those that still wait. False: some are missing, and zveLastMessage says why.
bool zveFetchRows(HWND control);
bool zveFetchAll(HWND control);  // with those of reports within
bool zveHasWaitingRows(HWND control);
bool zveLacksRows(HWND control);     // that nothing brings; also where a person stopped the retrieval
bool zveSplitsGroups(HWND control);  // by their order, on paper
// A row that was typed where its group isn't goes there, as a retrieval would bring it. Groups that the order
// of the rows splits stay so, unless the caller knows that they came sorted by columns that make the outer
// groups: by those. 0: no row has moved.
long zveJoinGroups(HWND control, const std::vector<int>& columnsOfGroups);
// What a person has chosen in query mode holds in the place of the object's own.
std::vector<ZVE_SORTKEY> zveOrderOfRows(HWND control);
// Whether it shows all that the database gave, as it was given. Brings nothing.
bool zveIsAsRetrieved(HWND control);
// Lets all rows show as they do now. It answers false where others have come since, or some are gone: then
// they have to be put in order.
std::function<bool()> zveWayBack(HWND control);
// Tells how the rows stand later: their numbers of now, in the order of then.
std::function<std::vector<long>()> zveFollowOrder(HWND control);
// Puts the rows with these numbers in this order, above all others.
void zveArrangeRows(HWND control, const std::vector<long>& numbers);
// A new row as it stands, to make it again once it is gone.
struct ZVE_NEWROW {
    std::vector<zve::Value> values;  // of its columns
    std::vector<int> given;          // those in which somebody put what stands there, which may be nothing
    bool cameWhole = false;          // out of a file, and waits to be saved whatever is taken back
};
ZVE_NEWROW zveNewRowAt(HWND control, long row);
// Such as came whole, by the ascending numbers that they get.
void zveInsertRows(HWND control, const std::map<long, ZVE_NEWROW>& rows);

// As without a reason. One says that nobody wanted it: then what came doesn't stand for all rows.
void zveEndRetrieve(HWND control, std::string why);

// Answers ZVEM_SORT, ZVEM_FILTER, zveFind and zveJoinGroups: the person cancelled it, and all is as before.
constexpr long ZVE_CANCELLED = -2;
