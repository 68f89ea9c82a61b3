// Rows out of files: texts between commas, semicolons or tabs, spreadsheets, and XML documents. Texts are
// UTF-8 by now.
#pragma once

#include <map>
#include <set>

#include "control/data/may_go_on.h"
#include "control/report.h"

namespace control {

// Rows that came in with what nobody could type. They are known by their places in the file, which stay when
// the rows are sorted.
class Refusals {
  public:
    void nextRow(long place) { places_.push_back(place); }
    void add(const std::string& why) { add(std::ssize(places_), why); }  // for the latest row
    void add(long row, const std::string& why);                          // counted from 1
    std::string told() const;                                            // empty: there are none

  private:
    static constexpr std::size_t kMostTold = 12;  // what fits on any screen
    std::vector<long> places_;
    std::set<long> rows_;
    std::map<long, std::string> whys_;  // of the first rows
};

struct Imported {
    long rows = 0;
    std::string error;  // then nothing came in
    std::string remark;
    Refusals refusals{};
    std::string question{};  // about headings that don't name the columns; then nothing came in, either

    void add(const std::string& sentence) { remark += (remark.empty() ? "" : " ") + sentence; }
};

// What a person says to such a question.
enum class Answer {
    None,  // nobody is there: a remark tells what was done
    Wanted,
    Yes,
    No,
};

// Behind the other rows, as new ones; none when the work is ended. A first line with the columns' names says
// what stands where; without it the cells are in the object's order.
Imported ImportTexts(Report& report, std::string_view text, Answer answer, const GoesOn& goesOn);
// The same, of an office workbook's first sheet.
Imported ImportWorkbook(Report& report, std::string_view file, Answer answer, const GoesOn& goesOn);
// Shaped as the object's import template says, or else with elements named like the columns.
// Tells in a trace file what it found, if the object wants one; a relative name is in the folder of `path`.
Imported ImportXml(Report& report, std::string_view document, const std::string& path, const GoesOn& goesOn);

}  // namespace control
