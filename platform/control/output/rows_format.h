// Rows as files that other programs read, cell by cell and without the layout.
#pragma once

#include <memory>

#include "control/data/may_go_on.h"
#include "control/report.h"
#include "database/database.h"

namespace control {

// Appends each part of the file to the text. Whoever is asked to go on may take away what it has so far.
class RowsFormat {
  public:
    virtual ~RowsFormat() = default;
    virtual void begin(std::string&) {}
    virtual void addRow(std::string& out, const std::vector<zve::Value>& cells) = 0;
    virtual void finish(std::string&) {}
};

using Columns = std::vector<ShownColumn>;
// Null stays empty, an empty text is a pair of quotes. With headings the first row holds the columns' names.
std::unique_ptr<RowsFormat> SeparatedTexts(const Columns& columns, char separator, bool headings = true);
// A table and its rows, quoted for the database that is connected; without one, or once it is gone, as the
// standard has it.
std::unique_ptr<RowsFormat> SqlStatements(const Columns& columns, const std::string& table,
                                          KX_TRANSACTION* const& transaction);
// Values look there as people see them in the rows.
std::unique_ptr<RowsFormat> Spreadsheet(const Columns& columns, const Report& report);

// What the rows have in those columns.
class RowCells {
  public:
    RowCells(const Report& report, const Columns& columns);
    std::vector<zve::Value> of(long row) const;

  private:
    struct Source {
        zve::Reference reference;
        bool isReckoned;  // and not stored by somebody
    };
    const Report& report_;
    std::vector<Source> sources_;
};

// The rows that show. False: the work was ended.
bool WriteRows(const Report& report, const Columns& columns, RowsFormat& format, std::string& out,
               const GoesOn& goesOn);

}  // namespace control
