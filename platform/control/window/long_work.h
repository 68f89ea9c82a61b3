// Long work with all rows lets messages through. Whoever comes meanwhile finds out here what has to wait.
#pragma once

#include <algorithm>

#include "scope/meanwhile.h"

namespace control {

class LongWork {
    enum class Kept { Nothing, Rows, Places, Values };  // each with those before it

  public:
    // The work goes on until what it began with is gone.
    using Lasting = scope::Meanwhile<Kept>;
    [[nodiscard]] Lasting begin() { return keep(Kept::Rows); }                 // no other long work meanwhile
    [[nodiscard]] Lasting beginKeepingPlaces() { return keep(Kept::Places); }  // nor does a row come or go
    [[nodiscard]] Lasting beginKeepingValues() { return keep(Kept::Values); }  // nor does a cell change

    bool isUnderWay() const { return kept_ >= Kept::Rows; }
    bool keepsPlaces() const { return kept_ >= Kept::Places; }
    bool keepsValues() const { return kept_ >= Kept::Values; }

  private:
    // What begins within other work takes nothing from it.
    Lasting keep(Kept kept) { return Lasting(kept_, std::max(kept_, kept)); }

    Kept kept_ = Kept::Nothing;
};

}  // namespace control
