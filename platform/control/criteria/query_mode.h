// What the person asks of a control's rows: the criteria that the object prompts for, and query mode, in
// which an overlay lies over the rows whose cells take criteria or the order. Both hold until they are
// changed.
#pragma once

#include "control/criteria/query_object.h"

namespace control {

class Query {
  public:
    explicit Query(ControlWindow& control) : control_(control) {}

    // ---- Query mode
    void toggle(Asked asked);
    void clear();   // all rows again, from the next retrieval on
    void close();   // what the overlay says is forgotten
    bool finish();  // what it says holds; false: the person has to mend it
    bool isOpen() const { return IsWindow(overlay_); }
    HWND overlay() const { return overlay_; }
    void sized() const;
    void followDesign();  // what was asked holds as long as the columns are the same

    // ---- For a retrieval
    bool prompt(bool again);  // again: also for what was kept. False: it was cancelled
    std::vector<Criteria> criteria() const { return {prompted_, typed_}; }
    // Of the rows: the object's own one, unless the person has wanted another since it says that.
    std::vector<ZVE_SORTKEY> order() const;
    void forgetOrder() { order_.clear(); }

  private:
    void open(Asked asked);
    std::vector<ZVE_SORTKEY> ownOrder() const;

    ControlWindow& control_;
    HWND overlay_ = nullptr;
    Asked asked_ = Asked::Criteria;
    std::vector<AskedColumn> columns_;  // for which the person was asked last
    Criteria prompted_, typed_;
    bool isAnswered_ = false;
    bool isKept_ = false;  // by another design, which asks no more by itself
    std::vector<ZVE_SORTKEY> order_, insteadOf_;
};

}  // namespace control
