// Rows that come as plain cells, one beside the other.
#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "control/data/imported_rows.h"

namespace control {

using Record = std::vector<std::optional<std::string>>;  // nothing: the cell is null
// Several cells without a value are no row: spreadsheets write them, too. A single one may be a null.
void ClearIfEmpty(Record& record);

class ArrivingRecords {
  public:
    // What a cell of the record says for a column of that type.
    using Text = std::function<std::string(std::string text, zve::Type type, std::size_t cell)>;
    ArrivingRecords(Report& report, Answer answer, Text text = {});

    // Sees the first records before all else: where no headings stand, only they tell whether a key is there
    // that the database numbers. False: it needn't see more.
    bool look(const Record& record);
    void haveSeenAs(const ArrivingRecords& other);  // of the same file

    // Whether it matters which country wrote the file. Then it hears of all records before they are added.
    bool asksForCountry() const;
    void hear(const Record& record, FileCountry& country);
    void readAs(const FileCountry& country);

    // The first one may say what stands where. False: no more are wanted. `place` is the number that
    // spreadsheets show beside it, `line` the one of text editors.
    bool add(const Record& record, long place, long line);
    Imported finish();

  private:
    bool readHeadings(const Record& record);
    void weigh(const Record& record);
    bool countsRows() const;
    bool lacksKeys() const;
    std::vector<int> inOrder(const std::vector<int>& named, const Record& headings) const;
    std::string questionOfStrangers(const Record& record, const std::vector<int>& named) const;
    ImportedRows::Texts textsOf(const Record& record, const std::vector<int>& columns);
    bool isBlank(const Record& record) const;
    void noteLost(const Record& record, long line);
    void noteNumbers(const Record& record);
    bool beginsWithHeading() const;
    bool isRefusedAtOnce() const;
    bool hasToAsk() const;

    const Report& report_;
    const Answer answer_;
    ImportedRows rows_;
    Text text_;
    std::vector<int> filled_;
    std::vector<int> given_;    // the same without keys that the database numbers
    std::vector<int> unnamed_;  // what cells without headings stand for
    std::vector<int> columns_;
    struct {
        std::vector<int> with, without;  // what the cells may stand for
        std::size_t cells = 0;           // in the longest record
        long records = 0;
        bool fitWith = true, fitWithout = true;
        long keys = 0, possible = 0;      // cells for keys, and those that can be some
        bool hasEmptyKey = false;         // a cell for one, with nothing in it
        std::set<std::string> differing;  // of them
        long last = 0;
        bool countUp = true;  // row by row
    } seen_;                  // to know whether the file has the drawn keys
    bool hasHeadings_ = false;
    bool isFirst_ = true;
    std::vector<int> inOrder_;       // what Yes would make of the columns, until the second record tries it
    bool mayBeHeading_ = false;      // that one fits there
    Record words_;                   // the first one, if it has nothing else and names no columns
    bool namesSome_ = false;         // though too few to be sure
    std::vector<bool> haveNumbers_;  // the columns of the file, in all others
    long others_ = 0;
    std::string question_;               // for which the rest waits, if Yes can be the answer
    std::string strangers_;              // headings that no column has
    std::string repeated_;               // that stand there again
    long lostLine_ = 0, lostLines_ = 0;  // that had a cell for no column
};

}  // namespace control
