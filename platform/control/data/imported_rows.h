// Rows that come in all together or not at all.
#pragma once

#include <map>
#include <optional>

#include "control/data/file_country.h"
#include "control/data/import.h"
#include "control/edit/untyped_cell.h"

namespace control {

class ImportedRows {
  public:
    explicit ImportedRows(Report& report);

    // By column; a missing text is null. False: one of them can't be a value of its column.
    using Texts = std::map<int, std::optional<std::string>>;
    bool add(const Texts& texts, long place);  // in the file
    bool add(const Texts& texts) { return add(texts, std::ssize(rows_) + 1); }
    bool takes(const Texts& texts) const;  // whether they could be added
    void readAs(const FileCountry& country) { country_ = country; }
    bool wereRefused() const { return !error_.empty(); }
    Imported finish();

  private:
    std::optional<zve::Value> read(int column, const std::string& text);  // nothing: it can't be one

    Report& report_;
    std::map<int, UntypedCell> cells_;  // of the columns that the object shows
    unsigned resets_;                   // of the report's rows, before the first came
    std::vector<zve::RowId> rows_;      // unseen
    std::string error_;                 // then nothing comes in
    Refusals refusals_;
    std::optional<FileCountry> country_;
};

}  // namespace control
