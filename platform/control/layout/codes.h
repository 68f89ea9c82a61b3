// The texts that stand for a column's values.
#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/format/code_table.h"
#include "engine/format/value.h"

namespace control {

// A code table made ready for the values of its column.
class Codes {
  public:
    Codes() = default;
    Codes(std::vector<zve::Code> entries, zve::Type type);
    const std::vector<zve::Code>& entries() const { return entries_; }
    int find(const zve::Value& value) const;  // -1: the value has no code

  private:
    std::vector<zve::Code> entries_;
    std::unordered_map<std::string, int> byData_;
};

}  // namespace control
