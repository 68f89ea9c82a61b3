// The text that a person types into a cell of a view's control: it is taken when he goes elsewhere, but waits
// while the control has a window of its own open.
#pragma once

#include <utility>

#include "control/control.h"

namespace views {

class TypedText {
  public:
    // Hears what the control reports. True: the text is to be taken now.
    bool isLeft(unsigned notification) {
        if (notification == ZVEN_OWN_DIALOG) waits_ = true;
        if (notification == ZVEN_EDIT_TYPED) waits_ = false;  // nobody has refused this
        return notification == ZVEN_FOCUS_LOST && !std::exchange(waits_, false);
    }

  private:
    bool waits_ = false;
};

}  // namespace views
