// Rows as files that other programs read, cell by cell and without the layout.
#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "control/report.h"
#include "database/database.h"

namespace control {

class RowsFormat {
  public:
    virtual ~RowsFormat() = default;
    virtual void addRow(const std::vector<zve::Value>& cells) = 0;
    virtual std::string finish() = 0;  // the whole file
};

using Columns = std::vector<ZVE_COLUMN>;
// Null stays empty, an empty text is a pair of quotes. With headings the first row holds the columns' names.
std::unique_ptr<RowsFormat> SeparatedTexts(const Columns& columns, char separator, bool headings = true);
// A table and its rows, quoted for the database that is connected; without one, or once it is gone, as the
// standard has it.
std::unique_ptr<RowsFormat> SqlStatements(const Columns& columns, const std::string& table,
                                          KX_TRANSACTION* const& transaction);
std::unique_ptr<RowsFormat> Spreadsheet(const Columns& columns);

std::vector<zve::Value> CellsOf(const Report& report, const Columns& columns, long row);
// The rows that show. `goesOn` may let messages through, and the rows may change meanwhile. Nothing: it ended
// the work.
using GoesOn = std::function<bool(long row, long count)>;
std::optional<std::string> WriteRows(const Report& report, RowsFormat& format, const GoesOn& goesOn);

}  // namespace control
