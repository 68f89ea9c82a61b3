// A service that a host may offer: what people call that in which they work, such as an application of
// theirs.
#pragma once

#include <string>

class IKX_HostName {
  public:
    virtual ~IKX_HostName() = default;
    // Titles of documents say it. It may change between two calls.
    virtual std::string GetHostName() const = 0;
};
