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

bool IsBlank(const std::optional<std::string>& cell) {
    return !cell || cell->empty();
}

// Also "Price 2025", but not "5a".
bool IsWord(const std::optional<std::string>& cell) {
    return !IsBlank(cell) && !ascii::isDigit(cell->front()) && !IsNumberOrCode(cell);
}

// Cells without a heading come from separators at the end of each line.
bool HasOnlyWords(const Record& record) {
    return std::ranges::count_if(record, IsWord) > 1 &&
           std::ranges::all_of(record, [](const auto& cell) { return IsBlank(cell) || IsWord(cell); });
}

std::string FirstOf(const Record& words) {
    return **std::ranges::find_if(words, IsWord);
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

// What names no column stands for the next one that nothing names.
std::vector<int> InOrder(const std::vector<int>& named, const std::vector<int>& filled) {
    std::vector<int> columns = named;
    auto next = filled.begin();
    for (int& column : columns) {
        if (column != kNone) continue;
        const auto isFree = [&](int other) { return std::ranges::find(named, other) == named.end(); };
        next = std::find_if(next, filled.end(), isFree);
        if (next == filled.end()) break;
        column = *next++;
    }
    return columns;
}

bool StandInOrder(std::vector<int> columns) {
    std::erase_if(columns, [](int column) { return column <= kNone; });
    return std::ranges::is_sorted(columns);
}

void AddName(std::string& list, std::string_view name) {
    list += (list.empty() ? "\"" : ", \"") + std::string(name) + '"';
}

}  // namespace

void ClearIfEmpty(Record& record) {
    const bool isEmpty = std::ranges::none_of(record, [](const auto& cell) { return cell.has_value(); });
    if (isEmpty && record.size() > 1) record.clear();
}

ArrivingRecords::ArrivingRecords(Report& report, Answer answer, Text text)
    : report_(report),
      answer_(answer),
      rows_(report),
      text_(std::move(text)),
      filled_(zve::filledColumns(report.object->object)),
      given_(filled_),
      unnamed_(filled_),
      columns_(filled_) {
    std::erase_if(given_, [&](int column) { return std::ranges::count(report.drawnKeys, column) > 0; });
}

bool ArrivingRecords::look(const Record& record) {
    constexpr long kEnough = 100;
    if (given_ == filled_) return false;
    if (isBlank(record)) return true;
    if (seen_.with.empty()) {
        std::vector<int> named = ColumnsUnder(HeadingsOf(report_.object->object, filled_), record);
        named.resize(std::max(named.size(), filled_.size()));
        seen_.with = InOrder(named, filled_);
        seen_.without = InOrder(named, given_);
    }
    // Words on top may be headings.
    if (seen_.records++ || !HasOnlyWords(record)) weigh(record);
    // Programs may leave out separators at the end of a line, though hardly in all lines.
    seen_.cells = std::max(seen_.cells, record.size());
    columns_ = unnamed_ = seen_.cells < filled_.size() && lacksKeys() ? given_ : filled_;
    return seen_.records < kEnough;
}

void ArrivingRecords::haveSeenAs(const ArrivingRecords& other) {
    seen_ = other.seen_;
    columns_ = unnamed_ = other.unnamed_;
}

void ArrivingRecords::weigh(const Record& record) {
    const ImportedRows::Texts with = textsOf(record, seen_.with);
    ImportedRows::Texts keys = with;
    std::erase_if(keys, [&](const auto& cell) {
        return !cell.second || std::ranges::count(report_.drawnKeys, cell.first) == 0;
    });
    seen_.fitWith = seen_.fitWith && rows_.takes(with);
    seen_.fitWithout = seen_.fitWithout && rows_.takes(textsOf(record, seen_.without));
    if (keys.empty()) {
        seen_.hasEmptyKey |=
            std::ranges::any_of(report_.drawnKeys, [&](int key) { return with.contains(key); });
        return;
    }
    seen_.possible += rows_.takes(keys);
    const std::string& key = *keys.begin()->second;
    const long before = std::exchange(seen_.last, std::atol(key.c_str()));
    seen_.countUp = seen_.countUp && (!seen_.keys || seen_.last == before + 1);
    ++seen_.keys;
    seen_.differing.insert(key);
}

// "1", "2", "3" are nobody's names.
bool ArrivingRecords::countsRows() const {
    const auto key = std::ranges::find_if(
        seen_.with, [&](int column) { return std::ranges::count(report_.drawnKeys, column) > 0; });
    const bool areNumbers = seen_.keys > 1 && seen_.possible == seen_.keys;
    if (!areNumbers || !seen_.countUp || key == seen_.with.end()) return false;
    const int other = seen_.without[static_cast<std::size_t>(key - seen_.with.begin())];
    return other > kNone && !FileCountry::matters(report_.rows->column(other).type());
}

// A number that people may give is there, unless no cell can be one. Some rows may have the same one by
// mistake, but not most of them.
bool ArrivingRecords::lacksKeys() const {
    const bool isLeftEmpty = !seen_.keys && seen_.hasEmptyKey;  // for the database to fill
    if (isLeftEmpty && seen_.fitWith) return false;
    if (!report_.mayKeysBeGiven) return !countsRows() && (seen_.fitWithout || !seen_.fitWith);
    const bool areDoubled = 2 * std::ssize(seen_.differing) <= seen_.keys;
    return seen_.keys && (!seen_.possible || (areDoubled && seen_.fitWithout));
}

// A file with fewer columns than the object lacks first of all the key that nobody gives, unless the names
// beside it show that it is there.
std::vector<int> ArrivingRecords::inOrder(const std::vector<int>& named, const Record& headings) const {
    std::vector<int> all = InOrder(named, filled_);
    const auto blankAtEnd = std::find_if_not(headings.rbegin(), headings.rend(), IsBlank) - headings.rbegin();
    if (std::ssize(headings) - blankAtEnd >= std::ssize(filled_) || !lacksKeys()) return all;
    std::vector<int> given = InOrder(named, given_);
    return StandInOrder(all) && !StandInOrder(given) ? all : given;
}

// Takes the names for the order of the cells. False: they are values.
bool ArrivingRecords::readHeadings(const Record& record) {
    std::vector<int> named;
    std::string strangers, repeated;
    long known = 0;
    bool hasWords = false;
    std::vector<int> under = ColumnsUnder(HeadingsOf(report_.object->object, filled_), record);
    if (answer_ == Answer::Yes) under = inOrder(under, record);
    if (answer_ == Answer::Wanted) inOrder_ = inOrder(under, record);
    for (std::size_t i = 0; i < record.size(); ++i) {
        const auto& cell = record[i];
        const int column = under[i];  // computed columns and fields are saved, but come by themselves
        const bool isRepeated = column > kNone && std::ranges::find(named, column) != named.end();
        if (cell && column == kNone) AddName(strangers, *cell);
        if (isRepeated) AddName(repeated, *cell);
        known += column != kNone;
        hasWords |= cell && column != kNone && cell->find_first_not_of("0123456789") != cell->npos;
        named.push_back(column > kNone && !isRepeated ? column : cell ? kKnownlyNone : kNone);
    }
    // Below "2025" and "2026" stand numbers that may look the same.
    namesSome_ = hasWords;
    // The file may be of a report with many more.
    const bool namesMost = hasWords && 2 * known > static_cast<long>(std::min(record.size(), filled_.size()));
    if (!namesMost && answer_ != Answer::Yes) return false;
    columns_ = std::move(named);
    hasHeadings_ = true;
    if (answer_ == Answer::Wanted) question_ = questionOfStrangers(record, under);
    strangers_ = std::move(strangers);
    repeated_ = std::move(repeated);
    return true;
}

// The file has its columns as the object has them, and calls some otherwise.
std::string ArrivingRecords::questionOfStrangers(const Record& record, const std::vector<int>& named) const {
    const std::vector<int> columns = inOrder(named, record);
    const auto areFirstOf = [&](const std::vector<int>& order) {
        const auto differing = std::ranges::mismatch(columns, order);
        return differing.in1 == columns.end() || differing.in2 == order.end();
    };
    if (!areFirstOf(filled_) && !areFirstOf(given_)) return {};
    const zve::Object& object = report_.object->object;
    std::string strangers, meant;
    for (std::size_t i = 0; i < record.size(); ++i) {
        if (!record[i] || named[i] != kNone || columns[i] == kNone) continue;
        AddName(strangers, *record[i]);
        AddName(meant, LabelOf(object, std::string(object.tableColumn(columns[i])->value("name"))));
    }
    if (meant.empty()) return {};
    return "There is no column for " + strangers + ". Should what stands below come into " + meant +
           "?\n\nOtherwise it is left out.";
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
    columns_ = unnamed_;
}

void ArrivingRecords::noteLost(const Record& record, long line) {
    for (std::size_t i = 0; i < record.size(); ++i) {
        if (!record[i] || (i < columns_.size() && columns_[i] != kNone)) continue;
        if (!lostLines_++) lostLine_ = line;
        return;
    }
}

void ArrivingRecords::noteNumbers(const Record& record) {
    if (!others_++)
        for (const auto& word : words_) haveNumbers_.push_back(!IsBlank(word));
    for (std::size_t i = 0; i < haveNumbers_.size(); ++i)
        haveNumbers_[i] = haveNumbers_[i] && i < record.size() && IsNumberOrCode(record[i]);
}

// Nobody else can know: a word stands above codes.
bool ArrivingRecords::beginsWithHeading() const {
    return std::ranges::find(haveNumbers_, true) != haveNumbers_.end();
}

bool ArrivingRecords::isRefusedAtOnce() const {
    return rows_.wereRefused() && !words_.empty() && !others_;
}

bool ArrivingRecords::hasToAsk() const {
    if (!mayBeHeading_ || words_.empty()) return false;
    return namesSome_ || isRefusedAtOnce() || (!rows_.wereRefused() && beginsWithHeading());
}

bool ArrivingRecords::isBlank(const Record& record) const {
    return record.empty() || (record.size() == 1 && !record[0] && columns_.size() > 1);
}

ImportedRows::Texts ArrivingRecords::textsOf(const Record& record, const std::vector<int>& columns) {
    ImportedRows::Texts texts;
    // Spreadsheets write no empty cells behind the last one, though there is a heading above them.
    const std::size_t cells = hasHeadings_ ? columns.size() : std::min(record.size(), columns.size());
    for (std::size_t i = 0; i < cells; ++i) {
        if (columns[i] <= kNone) continue;
        std::optional<std::string>& text = texts[columns[i]];
        if (i < record.size()) text = record[i];
        if (text && text_) text = text_(std::move(*text), report_.rows->column(columns[i]).type(), i);
    }
    return texts;
}

// Nobody is asked where after Yes the second record would be refused: "Bob" below "Ann" can't be a number,
// either.
bool ArrivingRecords::add(const Record& record, long place, long line) {
    if (isBlank(record)) return true;
    if (std::exchange(isFirst_, false)) {
        if (readHeadings(record)) return true;
        if (answer_ != Answer::No && HasOnlyWords(record)) words_ = record;
    } else {
        if (!inOrder_.empty()) mayBeHeading_ = rows_.takes(textsOf(record, std::exchange(inOrder_, {})));
        if (rows_.wereRefused() || (mayBeHeading_ && !question_.empty())) return false;
        if (!words_.empty()) noteNumbers(record);
    }
    noteLost(record, line);
    if (!rows_.add(textsOf(record, columns_), place)) return !inOrder_.empty() && !words_.empty();
    constexpr long kEnough = 20;  // who waits for the question needn't wait for the rest
    const bool isSure = namesSome_ || others_ >= kEnough;
    return !(isSure && hasToAsk());
}

Imported ArrivingRecords::finish() {
    if (hasToAsk()) {
        const std::string filled = namesSome_ ? "the columns that it doesn't name" : "the columns";
        question_ = "Is the first line a heading? It begins with \"" + FirstOf(words_) +
                    "\".\n\nIf it is one, it is left out, and " + filled + " are filled in their order.";
    }
    if (mayBeHeading_ && !question_.empty()) {
        Imported nothing;
        nothing.question = question_;
        return nothing;
    }
    Imported imported = rows_.finish();
    if (!imported.error.empty()) {
        if (isRefusedAtOnce()) imported.error += " If this line is a heading, it has to name the columns.";
        return imported;
    }
    if (beginsWithHeading())
        imported.add("The first line, which begins with \"" + FirstOf(words_) +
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
