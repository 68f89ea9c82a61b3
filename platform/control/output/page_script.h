// What makes a page with rows one that people type into, for objects that are HTML forms.
#pragma once

#include <map>
#include <optional>
#include <set>

#include "control/output/rows_format.h"

namespace control {

class PageScript {
  public:
    // The settings stay the caller's.
    PageScript(Report& report, const ZVE_HTMLSETTINGS& settings);

    bool isWanted() const { return isWanted_; }
    bool hearsClicks() const { return isWanted_ && tells_; }
    const std::string& name() const { return name_; }  // of the table
    std::string functions() const;                     // for the page's head

    bool takesEntries(const Placed& cell) const;
    std::string entry(const Placed& cell);  // the field to type into
    std::string mark(const Placed& cell);   // attributes of a cell that follows what is typed

    // Also when it is empty.
    bool needs(const Placed& cell) { return takesEntries(cell) || !mark(cell).empty(); }

    // Behind the table. False: the work was ended.
    bool write(std::string& out, const GoesOn& goesOn);

  private:
    struct Field {
        std::string value, format;
        int number;  // among the fields
    };
    long tabIndex(const Placed& cell) const;
    std::optional<Field> fieldOf(Item& item);
    std::string columns() const;
    std::string fields() const;

    Report& report_;
    const ZVE_HTMLSETTINGS& settings_;
    std::set<int> order_;  // in which the keyboard goes through a row
    std::string name_;
    bool isWanted_, validates_, computes_, formats_, tells_, isScriptable_;
    std::set<int> shown_;                                 // columns; of others the page tells nothing
    std::map<int, std::string> entered_;                  // columns that people type into, with their formats
    std::set<long> rows_;                                 // with such fields
    std::map<const Item*, std::optional<Field>> fields_;  // nothing: the page can't work them out
    int fieldCount_ = 0;
};

}  // namespace control
