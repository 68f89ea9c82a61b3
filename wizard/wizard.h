// What the host's wizards for new objects call. Their pages ask the person for a data source and a style, and
// get lists, texts and previews of both from here; at the end one of the openers makes the object.
#pragma once

#include <string_view>

#include "runtime/script/call.h"

namespace wizard {

// ---- Only hosts call these ----
// Runs the function of that name for a script. False, and nothing was done: there is none, or it takes other
// arguments.
bool Call(std::string_view function, KX_CALL& call);

// The host's own, among its services.
class Host {
  public:
    virtual ~Host() = default;
    // Once the person has put a SELECT together: the wizard's next page for the style, "k16_zvgrid/2".
    virtual void goOn(std::string_view page) = 0;
};

}  // namespace wizard
