// A value that holds while a block runs: when it is left, in whichever way, the one before comes back.
#pragma once

#include <type_traits>
#include <utility>

namespace scope {

template <class T>
class Meanwhile {
  public:
    Meanwhile(T& place, std::type_identity_t<T> value)
        : place_(place), before_(std::exchange(place, std::move(value))) {}
    ~Meanwhile() { place_ = std::move(before_); }
    Meanwhile(const Meanwhile&) = delete;
    Meanwhile& operator=(const Meanwhile&) = delete;

  private:
    T& place_;
    T before_;
};

}  // namespace scope
