// The tables to which this program has saved rows, for whoever has read them before.
#pragma once

#include <set>
#include <string>
#include <string_view>

#include "database/dialect.h"

namespace control {

void NoteSaved(const std::string& updateTable);

// Whether rows were saved since it was made. Tables are known by their own names: one of the same name
// elsewhere costs no more than another read.
class SavedSince {
  public:
    SavedSince() = default;  // never
    // To any table among those from which the SELECT takes its rows.
    SavedSince(std::string_view select, KX_DBDIALECT dialect);
    bool any() const;

  private:
    std::set<std::string> tables_;
    long before_ = 0;
};

}  // namespace control
