#include "control/data/records.h"

#include <algorithm>

#include "engine/source/saved_rows.h"

namespace control {

ArrivingRecords::ArrivingRecords(Report& report, Text text)
    : report_(report),
      rows_(report),
      text_(std::move(text)),
      filled_(zve::filledColumns(report.object->object)),
      columns_(filled_) {}

// Takes the names for the order of the cells. False: they are values.
bool ArrivingRecords::takeHeadings(const Record& record) {
    std::vector<int> named;
    for (const auto& cell : record) {
        const int column = cell ? static_cast<int>(report_.object->object.columnNumber(*cell)) : 0;
        named.push_back(std::ranges::find(filled_, column) == filled_.end() ? kNone : column);
    }
    const auto known = std::ranges::count_if(named, [](int column) { return column != kNone; });
    if (2 * known <= static_cast<long>(record.size())) return false;
    columns_ = std::move(named);
    return true;
}

bool ArrivingRecords::add(const Record& record) {
    if (std::exchange(isFirst_, false) && takeHeadings(record)) return true;
    const bool isBlankLine = record.empty() || (record.size() == 1 && !record[0] && columns_.size() > 1);
    if (isBlankLine) return true;
    ArrivingRows::Texts texts;
    for (std::size_t i = 0; i < std::min(record.size(), columns_.size()); ++i) {
        if (columns_[i] == kNone) continue;
        std::optional<std::string>& text = texts[columns_[i]] = record[i];
        if (text && text_) text = text_(std::move(*text), report_.rows->column(columns_[i]).type());
    }
    return rows_.add(texts);
}

}  // namespace control
