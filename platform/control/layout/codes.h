// The texts that stand for a column's values.
#pragma once

#include <compare>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/format/code_table.h"
#include "engine/format/same_value.h"
#include "engine/iterator/iterator.h"

namespace control {

// The code table of a column, made ready to look for values. Copies share it, however long it is.
class Codes {
  public:
    Codes() = default;
    // `goesOn` is asked for each entry; false leaves out the rest.
    Codes(
        std::vector<zve::Code> entries, zve::Type type,
        const std::function<bool()>& goesOn = [] { return true; });
    const std::vector<zve::Code>& entries() const;
    int find(const zve::Value& value) const;  // -1: the value has no code
    // For a column of another type: where criteria are typed, that is a text.
    Codes as(zve::Type type, const std::function<bool()>& goesOn) const;

  private:
    struct Table {
        std::vector<zve::Code> entries;
        zve::Type type;
        std::unordered_map<zve::Value, int, zve::SameValue, zve::SameValue> byData;
    };
    std::shared_ptr<const Table> table_;
};

// The report that a control of a column drops down, with the two of its columns that say what a value means.
// Each control of the column may have another one.
struct ListSource {
    int column = 0;
    std::string report, display, data;
    auto operator<=>(const ListSource&) const = default;
};
ListSource ListSourceOf(const ZVE_COLUMNATTRS& column);
using ListCodes = std::map<ListSource, Codes>;

}  // namespace control
