// Sorting and filtering by expressions.
#pragma once

#include "control/data/may_go_on.h"
#include "control/report.h"

namespace control {

// Whether the object can be sorted or filtered by the text.
bool IsSort(const Report& report, std::string_view text);
bool IsFilter(const Report& report, std::string_view text);
// Sorts the rows by the keys, and then the groups by what they say themselves. False: one of them is no valid
// expression. When the work is ended, nothing has moved.
bool SortRows(Report& report, const std::vector<ZVE_SORTKEY>& keys, const MayGoOn& goesOn);
// Moves the parts of each group to where its oldest row stands, down to that level. The columns make the
// groups.
void JoinGroups(Report& report, const std::vector<int>& columns, int deepest, const MayGoOn& goesOn);
// Shows the rows for which the condition holds; an empty one shows all. False: it isn't valid.
bool FilterRows(Report& report, std::string_view condition, const MayGoOn& goesOn);
void ArrangeRows(Report& report, const MayGoOn& goesOn);  // as its object says
void ArrangeAsArrived(zve::Rows& rows);

// How rows show now, for whoever cancels what comes next, or takes it back later.
class ShownRows {
  public:
    explicit ShownRows(std::shared_ptr<zve::Rows> rows);
    bool areOf(const std::shared_ptr<zve::Rows>& rows) const { return rows == rows_; }
    bool showAgain() const;  // with those that came since behind them; false: they aren't the same ones

  private:
    std::shared_ptr<zve::Rows> rows_;
    unsigned resets_;
    std::string unarranged_;
    std::vector<zve::RowId> shown_, hidden_, deleted_;
};

}  // namespace control
