// What an object's SELECT shows beside the values that are saved: columns of joined tables, such as an
// article's price, and what it computes. These follow what is saved, and are read once it is.
#pragma once

#include "control/data/table_rows.h"

namespace control {

class ShownBeside {
  public:
    // Without what the SELECT makes of several rows.
    ShownBeside(const Report& report, KX_TRANSACTION& transaction, const TableRows& table);

    bool isEmpty() const { return columns_.empty(); }
    std::string reading(zve::RowId row, KX_DBROW& values) const;  // empty: nothing tells the row apart
    std::vector<std::pair<int, zve::Value>> cells(const KX_DBROW& found) const;  // by their columns' numbers

  private:
    TableRows table_;  // with its columns as the SELECT calls them
    std::vector<TableRows::Column> columns_;
    std::string sql_;  // up to the row's condition
    KX_DBROW values_;
};

}  // namespace control
