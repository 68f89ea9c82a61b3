// The rows that are to come, and those that make room for them.
#pragma once

#include <utility>

namespace preview {

class AwaitedRows {
  public:
    void want(bool wanted = true) { areWanted_ = wanted; }
    bool areWanted() const { return areWanted_ && !areShared_; }
    bool fetch() { return areWanted() && std::exchange(areWanted_, false); }

    // Those of the design have gone, and others come by themselves: nobody has asked for these.
    void standIn(bool stand) { standIn_ = stand; }
    bool doStandIn() const { return standIn_; }

    // While a person wants to see those of the data view, others wait. False: it is so already.
    bool share(bool shares) { return std::exchange(areShared_, shares) != shares; }
    bool areShared() const { return areShared_; }

    // The person lets those go that show: until others are there, he isn't asked again.
    void letGo(bool may = true) { mayGo_ = may; }
    bool mayGo() const { return mayGo_; }
    void came() { mayGo_ = false; }

  private:
    bool areWanted_ = false;
    bool standIn_ = false;
    bool areShared_ = false;
    bool mayGo_ = false;
};

}  // namespace preview
