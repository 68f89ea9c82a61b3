// Marks that something is under way, such as saving or printing, until the block that does it is left.
#pragma once

#include "scope/meanwhile.h"

namespace scope {

class Raised : public Meanwhile<bool> {
  public:
    explicit Raised(bool& flag) : Meanwhile(flag, true) {}
};

template <typename Work>
auto raisedDuring(bool& flag, const Work& work) {
    const Raised raised(flag);
    return work();
}

}  // namespace scope
