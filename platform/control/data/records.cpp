#include "control/data/records.h"

#include <algorithm>
#include <map>

#include "ascii/ascii.h"
#include "control/edit/tab_order.h"
#include "engine/property/letters.h"
#include "engine/source/saved_rows_refit.h"

namespace control {
namespace {

constexpr int kNone = 0, kKnownlyNone = -1;  // the person is told once

std::string AsHeading(std::string_view text) {
    std::string heading = zve::asLookedFor(text);
    std::erase_if(heading, [](char c) { return ascii::isBlank(c) || c == ':'; });
    return heading;
}

// The columns' own names come before what people see above them. A text above two means neither.
std::map<std::string, int> HeadingsOf(const zve::Object& object, const std::vector<int>& filled) {
    std::map<std::string, int> names, labels;
    const auto add = [&](std::string_view name, int column) {
        names.emplace(AsHeading(name), column);
        const auto [label, isNew] = labels.emplace(AsHeading(LabelOf(object, std::string(name))), column);
        if (!isNew) label->second = kNone;
    };
    for (int column = 1; column <= static_cast<int>(object.tableColumnCount()); ++column) {
        const bool isFilled = std::ranges::find(filled, column) != filled.end();
        add(object.tableColumn(column)->value("name"), isFilled ? column : kKnownlyNone);
    }
    for (const zve::Element& element : object.elements)
        if (element.section == zve::Section::COMPUTE) add(object.nameOfControl(element), kKnownlyNone);
    names.merge(labels);
    names.erase("");
    return names;
}

bool HasDigit(const std::optional<std::string>& cell) {
    return cell && std::ranges::any_of(*cell, ascii::isDigit);
}

// Not so "Station Road 5".
bool IsNumberOrCode(const std::optional<std::string>& cell) {
    const auto isOfWord = [](char c) {
        return (c >= 'a' && c <= 'z') || static_cast<unsigned char>(c) >= 0x80;
    };
    return HasDigit(cell) && std::ranges::none_of(*cell, isOfWord);
}

bool HasOnlyWords(const Record& record) {
    return record.size() > 1 && std::ranges::all_of(record, [](const std::optional<std::string>& cell) {
               return cell && !cell->empty() && !HasDigit(cell);
           });
}

// Few tables have accents in their names, but people's headings do. A column that another heading names as it
// is written stays with that one.
std::vector<int> ColumnsUnder(const std::map<std::string, int>& headings, const Record& record) {
    const auto columnOf = [&](const std::string& heading) {
        const auto found = headings.find(heading);
        return found == headings.end() ? kNone : found->second;
    };
    std::vector<int> written;
    for (const auto& cell : record) written.push_back(cell ? columnOf(AsHeading(*cell)) : kNone);
    std::vector<int> columns = written;
    for (std::size_t i = 0; i < record.size(); ++i) {
        if (!record[i] || written[i] != kNone) continue;
        const int column = columnOf(zve::withoutAccents(AsHeading(*record[i])));
        if (column < kNone || std::ranges::find(written, column) == written.end()) columns[i] = column;
    }
    return columns;
}

}  // namespace

void ClearIfEmpty(Record& record) {
    const bool isEmpty = std::ranges::none_of(record, [](const auto& cell) { return cell.has_value(); });
    if (isEmpty && record.size() > 1) record.clear();
}

ArrivingRecords::ArrivingRecords(Report& report, Text text)
    : report_(report),
      rows_(report),
      text_(std::move(text)),
      filled_(zve::filledColumns(report.object->object)),
      columns_(filled_) {}

// Takes the names for the order of the cells. False: they are values.
bool ArrivingRecords::readHeadings(const Record& record) {
    std::vector<int> named;
    std::string strangers, repeated;
    long known = 0;
    bool hasWords = false;
    const auto add = [](std::string& list, const std::string& name) {
        list += (list.empty() ? "\"" : ", \"") + name + '"';
    };
    const std::vector<int> under = ColumnsUnder(HeadingsOf(report_.object->object, filled_), record);
    for (std::size_t i = 0; i < record.size(); ++i) {
        const auto& cell = record[i];
        const int column = under[i];  // computed columns and fields are saved, but come by themselves
        const bool isRepeated = column > kNone && std::ranges::find(named, column) != named.end();
        if (cell && column == kNone) add(strangers, *cell);
        if (isRepeated) add(repeated, *cell);
        known += column != kNone;
        hasWords |= column != kNone && cell->find_first_not_of("0123456789") != cell->npos;
        named.push_back(column > kNone && !isRepeated ? column : cell ? kKnownlyNone : kNone);
    }
    // Below "2025" and "2026" stand numbers that may look the same.
    if (!hasWords) return false;
    // The file may be of a report with many more.
    if (2 * known <= static_cast<long>(std::min(record.size(), filled_.size()))) return false;
    columns_ = std::move(named);
    strangers_ = std::move(strangers);
    repeated_ = std::move(repeated);
    return true;
}

bool ArrivingRecords::asksForCountry() const {
    return std::ranges::any_of(
        filled_, [&](int column) { return FileCountry::matters(report_.rows->column(column).type()); });
}

void ArrivingRecords::hear(const Record& record, FileCountry& country) {
    if (isBlank(record) || (std::exchange(isFirst_, false) && readHeadings(record))) return;
    for (std::size_t i = 0; i < std::min(record.size(), columns_.size()); ++i)
        if (columns_[i] > kNone && record[i]) country.hear(*record[i], report_.rows->column(columns_[i]));
}

void ArrivingRecords::readAs(const FileCountry& country) {
    rows_.readAs(country);
    isFirst_ = true;
    columns_ = filled_;
}

void ArrivingRecords::noteLost(const Record& record, long line) {
    for (std::size_t i = 0; i < record.size(); ++i) {
        if (!record[i] || (i < columns_.size() && columns_[i] != kNone)) continue;
        if (!lostLines_++) lostLine_ = line;
        return;
    }
}

void ArrivingRecords::noteNumbers(const Record& record) {
    if (haveNumbers_.empty()) haveNumbers_.assign(words_.size(), true);
    for (std::size_t i = 0; i < haveNumbers_.size(); ++i)
        haveNumbers_[i] = haveNumbers_[i] && i < record.size() && IsNumberOrCode(record[i]);
}

// Nobody else can know: a word stands above codes.
bool ArrivingRecords::beginsWithHeading() const {
    return std::ranges::find(haveNumbers_, true) != haveNumbers_.end();
}

bool ArrivingRecords::isBlank(const Record& record) const {
    return record.empty() || (record.size() == 1 && !record[0] && columns_.size() > 1);
}

bool ArrivingRecords::add(const Record& record, long place, long line) {
    if (isBlank(record)) return true;
    if (std::exchange(isFirst_, false)) {
        if (readHeadings(record)) return true;
        if (HasOnlyWords(record)) words_ = record;
    } else if (!words_.empty()) {
        noteNumbers(record);
    }
    noteLost(record, line);
    ImportedRows::Texts texts;
    for (std::size_t i = 0; i < std::min(record.size(), columns_.size()); ++i) {
        if (columns_[i] <= kNone) continue;
        std::optional<std::string>& text = texts[columns_[i]] = record[i];
        if (text && text_) text = text_(std::move(*text), report_.rows->column(columns_[i]).type(), i);
    }
    return rows_.add(texts, place);
}

Imported ArrivingRecords::finish() {
    Imported imported = rows_.finish();
    if (!imported.error.empty()) {
        const bool isFirstLine = wereRefused() && !words_.empty() && haveNumbers_.empty();
        if (isFirstLine) imported.error += " If this line is a heading, it has to name the columns.";
        return imported;
    }
    if (beginsWithHeading())
        imported.add("The first line, which begins with \"" + *words_.front() +
                     "\", doesn't name the columns and came in as a row.");
    if (!strangers_.empty())
        imported.add("There is no column for " + strangers_ + ". What stands below was left out.");
    if (!repeated_.empty())
        imported.add("The file has more than one column " + repeated_ + ". Only the first one came in.");
    if (lostLines_ > 0) {
        std::string lost = "Line " + std::to_string(lostLine_) + " has more cells than there are columns";
        if (lostLines_ > 1) lost += ", and so have " + std::to_string(lostLines_ - 1) + " more";
        imported.add(lost + ". What is too much was left out.");
    }
    return imported;
}

}  // namespace control
