// A report whose rows are those of another source, summed up for each combination of some of their values.
// Once it is made it is a report like any other.
#pragma once

#include "control/crosstab/repeated_columns.h"
#include "control/layout/grid.h"
#include "control/report.h"

namespace control {

class Crosstab {
  public:
    // The crosstab that an object says; null when it is none, or says too little to be made.
    static std::unique_ptr<Crosstab> of(const ZVE_OBJECT& object);

    // Gives the report what the rows of the source come to. False, and the report stays as it was, when
    // `goOn` ended the work, see Cross, or when it would be too large: then `refusal` says so.
    bool make(Report& report, const std::function<bool()>& goOn, std::string& refusal);

    // The columns of the made report as a table without layout has them, under the values that they belong
    // to.
    std::vector<ShownColumn> shownColumns(const ZVE_OBJECT& made) const;

    // A person gave a column of the report another width, or place: so it is after the next retrieval.
    // Columns that come with the rows have their place by them.
    void resizeColumn(const GridColumn& shown, int width);
    void moveColumn(std::size_t from, std::size_t to);

    // Another crosstab over the same rows, yet to be made. Null, and why, when the base makes none; otherwise
    // what of this one has lost its columns.
    std::unique_ptr<Crosstab> redefined(const ZVE_OBJECT& base, std::string& told) const;

    // The object with the columns that it has for these rows, to keep them. Null without rows, or when `goOn`
    // ended the work.
    Report::Object withFixedColumns(const std::function<bool()>& goOn) const;

    std::shared_ptr<zve::Rows> source;  // whoever retrieves fills it
    ZVE_OBJECT described;               // its columns, and the object's arguments
    std::vector<int> sourceColumns() const;
    bool hasFixedColumns() const { return fixed_.has_value(); }
    long rowsWithoutColumn() const { return rowsWithoutColumn_; }  // no total of the made report has them
    // The source's rows as an object kept them.
    void addSavedRows(std::string rows, const std::function<bool()>& goesOn);
    // Without rows; changes of the report that should outlast the next retrieval are made here too.
    Report::Object design;

  private:
    Crosstab() = default;
    bool read(const ZVE_OBJECT& object);
    Report::Object objectFor(const std::vector<Combination>& across, std::vector<std::size_t>& origins) const;
    Report::Object fixedFor(const std::vector<Combination>& across) const;
    std::shared_ptr<zve::Rows> rowsOf(Crossed& crossed, const zve::Object& object,
                                      const std::function<bool()>& goOn) const;

    CrosstabExpressions expressions_;
    ResultColumns results_;
    std::vector<Combination> across_;   // of the report that was made last
    std::vector<std::size_t> origins_;  // for each element of the report, where it is in the design
    std::optional<std::vector<Combination>> fixed_;  // the columns stay the same whatever rows come
    long rowsWithoutColumn_ = 0;
    bool fixesColumns_ = false;  // those that it gets the first time
};

}  // namespace control
