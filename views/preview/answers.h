// What a person answered to the object's retrieval arguments. Later retrievals take that again, until he asks
// for rows himself.
#pragma once

#include <utility>

#include "control/control.h"

namespace preview {

class Answers {
  public:
    void askAgain() { mustAsk_ = asksWithin_ = true; }
    void forget() {  // they were for other arguments
        values_ = {};
        mustAsk_ = true;
    }

    // False: he gave it up.
    bool need(HWND control, const PZV_ARGLIST& arguments) {
        const std::size_t needed = arguments.entries.size();
        if (needed == 0 || (!mustAsk_ && values_.values.size() == needed)) return true;
        mustAsk_ = !zveArgumentsDialog(control, arguments, values_);
        return !mustAsk_;
    }
    // What reports within the rows get from nobody is asked for once.
    PZVT_ARGVALUES forRetrieval() {
        PZVT_ARGVALUES values = values_;
        values.asksWithin = std::exchange(asksWithin_, false);
        return values;
    }

  private:
    PZVT_ARGVALUES values_;
    bool mustAsk_ = true;
    bool asksWithin_ = false;
};

}  // namespace preview
