// What sum, avg, median and the other aggregates make of the values of many rows, in one pass. Nulls are
// left out.
#pragma once

#include <vector>

#include "engine/expression/program.h"

namespace zve {

class Accumulator {
  public:
    explicit Accumulator(AggregateKind kind) : kind_(kind) {}
    void add(Value value);
    Value result();  // null when there was no value, except for a count

  private:
    void addUp(Value value);
    void addDistance(double number);
    Value sum() const;
    Value variance() const;
    Value median();
    Value mode();

    AggregateKind kind_;
    std::int64_t count_ = 0;
    Value kept_;          // the sum, or the one value that counts
    double lost_ = 0;     // what the sum of doubles had no digits for
    double largest_ = 0;  // that the sum ever was
    double mean_ = 0;
    double squares_ = 0;  // sum of the squared distances from the mean
    std::vector<Value> values_;
};

}  // namespace zve
