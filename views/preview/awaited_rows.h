// The rows that are to come, and those that make room for them.
#pragma once

#include <utility>

namespace preview {

class AwaitedRows {
  public:
    void want(bool wanted = true) { areWanted_ = wanted; }
    bool areWanted() const { return areWanted_; }
    bool fetch() { return std::exchange(areWanted_, false); }

    // The person lets those go that show: until others are there, he isn't asked again.
    void letGo(bool may = true) { mayGo_ = may; }
    bool mayGo() const { return mayGo_; }
    void came() { mayGo_ = false; }

    // Once somebody has retrieved rows, each design shows some.
    void retrieved(bool anyShow) { hasRetrieved_ = anyShow; }
    bool hasRetrieved() const { return hasRetrieved_; }

  private:
    bool areWanted_ = false;
    bool mayGo_ = false;
    bool hasRetrieved_ = false;
};

}  // namespace preview
