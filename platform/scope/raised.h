// Marks that something is under way, such as saving or printing, until the block that does it is left.
#pragma once

#include <utility>

namespace scope {

class Raised {
  public:
    explicit Raised(bool& flag) : flag_(flag), before_(std::exchange(flag, true)) {}
    ~Raised() { flag_ = before_; }
    Raised(const Raised&) = delete;
    Raised& operator=(const Raised&) = delete;

  private:
    bool& flag_;
    bool before_;
};

template <typename Work>
auto raisedDuring(bool& flag, const Work& work) {
    const Raised raised(flag);
    return work();
}

}  // namespace scope
