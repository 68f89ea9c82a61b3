// The reports within a control's rows. A retrieval brings all of them; those of groups and rows that come to
// be afterwards follow by themselves.
#pragma once

#include "control/data/nested.h"

namespace control {

class ControlWindow;

// Who is asked for arguments that nothing is said for; anew: also for what he has answered before.
enum class Asks { Nobody, Person, PersonAnew };

class ReportsWithin {
  public:
    explicit ReportsWithin(ControlWindow& control) : control_(control) {}

    void forget();  // before other rows come
    // The object keeps them, and reports within them.
    void keptByObject(bool are) { areKept_ = are; }
    void restoreKept();  // as far as they lack
    // Another control's rows show from now on, or that one has retrieved them anew.
    void followRows();
    void rowsReordered();
    void followOrder(const NestedRetrieval::Questions& asked);  // before it
    void needAll();                                             // that haven't come
    void fetch(Asks asks);                                      // for all rows
    // They follow as soon as other work lets them, with the values that their rows have then.
    void need(NestedRetrieval::Since since);
    void fetchNeeded(Asks asks = Asks::Nobody);  // at once, if other work lets them
    // Before rows go where a person wants them: he is asked for what reports among them lack. False: he
    // cancelled it, and there is no message.
    bool ask();
    // Why one stays empty, or may have other rows than were meant. Empty: none does.
    const std::string& remark() const { return unanswered_.empty() ? doubt_ : unanswered_; }
    bool areNeeded() const { return needed_.has_value(); }
    std::string objection() const;  // why those that came can't stand for all; empty: they can

    long rowCount() const { return rowCount_; }  // of all of them

  private:
    bool haveCome() const;                              // all of them, once
    using Answers = std::map<std::string, zve::Value>;  // by library, object and argument
    // The former ones are offered. Who cancels a question is asked no other.
    void askFor(const std::string& name, const ZVE_OBJECT& object, const PZV_ARGLIST& open,
                const Answers& former);
    NestedRetrieval::Ask asking(Asks asks);

    ControlWindow& control_;
    Answers answers_;  // of the person
    bool isCancelled_ = false;
    std::string unanswered_, doubt_;  // about the second no question is open
    bool areKept_ = true;
    bool haveCome_ = false;  // by a retrieval
    std::optional<NestedRetrieval::Since> needed_;
    bool isFetchingNeeded_ = false;  // people may type the key of another row meanwhile
    long rowCount_ = 0;
    unsigned resets_ = 0;  // of the rows to which they belong
};

}  // namespace control
