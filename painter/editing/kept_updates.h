// How changed rows come back into the database once their object reads another source: as from a new object
// on it, and as the person chose for columns that are still the same ones of the same table.
#pragma once

#include <vector>

#include "engine/object/model.h"

namespace refit {

// Gives an element the value that another one has, or none.
void copyValue(zve::Element& element, zve::PropertyId property, const zve::Element& from);

// A table, or a column, before and after.
struct Compared {
    const zve::Element* now;    // in the object; null for a new column
    const zve::Element* usual;  // as the former source brought it by itself; null: nobody knows
    const zve::Element* next;   // as a new object has it
};

class KeptUpdates {
  public:
    // What a SELECT reads.
    KeptUpdates(const Compared& table, const std::vector<Compared>& columns);
    // Of rows that come from elsewhere only the person knows where they go: all that was chosen stays while
    // there is a key.
    KeptUpdates(const zve::Element& table, const std::vector<Compared>& columns);

    void applyToTable(zve::Element& table) const;
    void applyToColumn(zve::Element& column, std::size_t place) const;
    bool wereAllowed() const { return wereAllowed_; }
    bool areAllowed() const { return table_.has("update"); }
    // People have to hear of it.
    bool areOthers() const { return areOthers_; }

  private:
    zve::Element table_;
    std::vector<zve::Element> columns_;
    bool wereAllowed_ = false;
    bool areOthers_ = false;
};

}  // namespace refit
