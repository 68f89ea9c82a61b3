// Retrieves the reports within a report, in the order of its rows.
#pragma once

#include "control/criteria/criteria.h"
#include "control/report.h"
#include "database/database.h"

namespace control {

// Otherwise nobody has to look at a million rows.
bool HoldsReports(Plan& plan);

class NestedRetrieval {
  public:
    // The transaction is looked at before each read: it may have gone meanwhile. `goOn` may let messages
    // through; when it ends the work, `whyStopped` tells why, as for MissingSince. `rows` grows with each row
    // that arrives.
    NestedRetrieval(KX_TRANSACTION* const& transaction, long& rows, const std::string& whyStopped,
                    std::function<bool()> goOn)
        : transaction_(transaction), rows_(rows), whyStopped_(whyStopped), goOn_(std::move(goOn)) {}

    void fill(Report& outer);
    // Groups with other values, new rows with their keys, and rows that a filter had left out may have come
    // to be since. What can't come now is fetched by the next call.
    enum class Since { NewGroups, AllRows };
    void fillMissing(Report& outer, Since since);
    // Before the report around gets another design: those that came, by control and row, with what each was
    // asked for. Afterwards those stay that it would ask for the same.
    using Came = std::map<std::pair<std::string, long>, std::pair<std::string, std::unique_ptr<Report>>>;
    static Came releaseAll(Report& outer);
    static void keepSame(Report& outer, Came came);
    // Those of a group or of all rows were asked for with the values of one row, in whose place another one
    // may stand once the rows are in order.
    using Questions = std::map<Report*, std::string>;
    static Questions questionsOfMany(Report& outer);
    static bool findOutdated(Report& outer, const Questions& before);  // false: none
    // For the arguments of a report that get no value from the one around it; nothing: it stays empty.
    using Ask = std::function<std::optional<std::vector<zve::Value>>(
        const std::string& name, const ZVE_OBJECT& object, const PZV_ARGLIST& open)>;
    Ask ask;
    const std::string& error() const { return error_; }      // the first one
    const std::string& missing() const { return missing_; }  // which argument first had no value
    const std::string& doubt() const { return doubt_; }  // which first had one that may be meant for another

  private:
    struct Wanted {
        std::optional<zve::RowId> row;  // none: there are no rows, and it belongs to all of them
        std::string control;
        std::string object;
        std::vector<std::optional<zve::Value>> arguments;  // nothing where none is said
        std::string criteria;
    };
    using IsWanted = std::function<bool(const std::string& control, long row)>;
    static std::vector<Wanted> wantedBy(Report& outer, const IsWanted& isWanted);
    static std::string questionOf(const Wanted& wanted, const Criteria& criteria);
    static std::string questionOf(const Wanted& wanted, Report& outer, const ZVE_OBJECT& object);
    static void dropFormer(Report& outer, const Wanted& wanted);
    // What a stop leaves away is missing in the report around.
    bool goesOn(Report& outer);
    enum class Keeps { WhatCame, OnlyWhole };
    void fetch(Report& outer, const std::vector<Wanted>& all, Keeps keeps);
    const ZVE_OBJECT* find(const Report& outer, const std::string& name);
    // Null: there is none, or it would never end.
    Report::Object objectOf(const Report& outer, const std::string& name);
    std::optional<std::vector<zve::Value>> argumentsFor(const ZVE_OBJECT& object, const Wanted& wanted);
    // Nothing when they can't be read.
    std::optional<Criteria> criteriaFor(const ZVE_OBJECT& object, Report& outer, const Wanted& wanted);
    std::unique_ptr<Report> retrieve(const std::string& name, Report::Object object,
                                     const std::vector<zve::Value>& arguments, const Criteria& criteria);
    void fillLists(const std::string& name, Report& report);

    KX_TRANSACTION* const& transaction_;
    long& rows_;
    const std::string& whyStopped_;
    std::function<bool()> goOn_;
    std::map<std::string, Report::Object> objects_;            // by name, to be copied for each row
    std::map<std::string, bool> endless_;                      // whether it shows itself
    std::map<std::string, ListCodes> lists_;                   // that the columns of each object drop down
    std::map<std::string, std::vector<KX_DBCOLUMN>> columns_;  // that the SELECT of each object gives
    int depth_ = 0;
    std::string error_, missing_, doubt_;
};

}  // namespace control
