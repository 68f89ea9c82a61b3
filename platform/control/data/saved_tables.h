// The tables to which this program has saved rows, for whoever has read them before.
#pragma once

#include <limits>
#include <optional>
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
    // To any table that the statement reads, wherever it names it. Views and procedures may read each.
    SavedSince(std::string_view statement, KX_DBDIALECT dialect);
    bool any(KX_TRANSACTION& transaction);

  private:
    bool isSaved(const std::string& name) const;

    std::set<std::string> names_;  // all in the statement, of whatever they are
    long before_ = std::numeric_limits<long>::max();
    std::optional<std::set<std::string>> indirect_;  // those of views and the like, once somebody had to know
};

}  // namespace control
