// The reports within a control's rows. A retrieval brings all of them; those of groups and rows that come to
// be afterwards follow by themselves.
#pragma once

#include "control/data/nested.h"

namespace control {

class ControlWindow;

class ReportsWithin {
  public:
    explicit ReportsWithin(ControlWindow& control) : control_(control) {}

    void forget();  // before other rows come
    // The object keeps them, and reports within them.
    void keptByObject(bool are) { areKept_ = are; }
    void takeKept();  // as far as they lack
    // Another control's rows show from now on, or that one has retrieved them anew.
    void followRows();
    void rowsReordered();
    void needAll();  // that haven't come
    // For all rows. `asks`: the person, for arguments that nothing is said for. Answers which one stays
    // without a value.
    std::string fetch(bool asks);
    // They follow as soon as other work lets them, with the values that their rows have then.
    void need(NestedRetrieval::Since since);
    void fetchNeeded(bool asks = false);  // at once, if other work lets them
    // Those that nobody gave their arguments: the person is asked. False: some stay empty, which was told.
    bool complete();
    bool areNeeded() const { return needed_.has_value(); }
    std::string objection() const;  // why those that came can't stand for all; empty: they can

    long rowCount() const { return rowCount_; }  // of all of them

  private:
    using Answers = std::map<std::string, std::vector<zve::Value>>;  // by library and name of the object
    const std::vector<zve::Value>* answersFor(const std::string& name, const ZVE_OBJECT& object) const;
    // The former ones are offered.
    const std::vector<zve::Value>* askFor(const std::string& name, const ZVE_OBJECT& object,
                                          const Answers& former);

    ControlWindow& control_;
    Answers answers_;  // of the person
    bool areKept_ = true;
    bool haveCome_ = false;  // all of them, once
    std::optional<NestedRetrieval::Since> needed_;
    long rowCount_ = 0;
    unsigned resets_ = 0;  // of the rows to which they belong
};

}  // namespace control
