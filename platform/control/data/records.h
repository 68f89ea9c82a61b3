// Rows that come as plain cells, one beside the other.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "control/data/arriving_rows.h"

namespace control {

using Record = std::vector<std::optional<std::string>>;  // nothing: the cell is null

class ArrivingRecords {
  public:
    // What a cell of the file says for a column of that type.
    using Text = std::function<std::string(std::string text, zve::Type type)>;
    explicit ArrivingRecords(Report& report, Text text = {});

    // The first one may say what stands where. False: a value was refused.
    bool add(const Record& record);
    bool wereRefused() const { return rows_.wereRefused(); }
    Imported finish() { return rows_.finish(); }

  private:
    bool takeHeadings(const Record& record);

    static constexpr int kNone = 0;
    const Report& report_;
    ArrivingRows rows_;
    Text text_;
    std::vector<int> filled_, columns_;
    bool isFirst_ = true;
};

}  // namespace control
