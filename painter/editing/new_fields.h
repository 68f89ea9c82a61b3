// Fields for columns that come with another data source. All are parts of an edit.
#pragma once

#include <map>
#include <vector>

#include "painter/editing/heading_lines.h"
#include "painter/object/painter.h"

namespace refit {

// The detail's fields stand below each other, and not in one line.
bool isForm(const PZV_PAINTER& painter);
// The field of the detail whose looks new ones get, and beside which they stand; null without one.
const PZV_CONTROL* lastField(const PZV_PAINTER& painter);

class HeadingModel;

// Makes fields as a new object on the source has them.
class NewFields {
  public:
    NewFields(PZV_PAINTER& painter, const zve::Object& described);

    // Beside the fields that are there, where the object has room for any; without one as in a new object,
    // right of what stays, or below it where the paper ends. On labels below them. For rows side by side the
    // person is told to do it.
    void place(const std::vector<int>& numbers) const;
    // Before columns went people could type into none of the fields.
    bool areOnlyRead() const { return areOnlyRead_; }
    // The column's values are of another kind now.
    void showOtherKind(int number) const;

  private:
    // How far all that stands in a band is moved.
    using Shifts = std::map<HSECTION, POINT>;
    // What new fields follow: the last one with the headings of all, or else how far they are moved.
    struct Neighbours {
        const PZV_CONTROL* like;
        const HeadingModel& headings;
        Shifts shifts;
    };
    void place(int number, const Neighbours& neighbours) const;
    int widthOfHeading(int number, const Neighbours& neighbours) const;
    Shifts shiftsOf(const std::vector<int>& numbers) const;
    RECT rectOf(const RECT& said, const PZV_CONTROL* like, bool hasOwnHeight) const;
    RECT onPaper(const RECT& rect, int number, const HeadingModel& headings) const;
    void addHeading(const PZV_CONTROL& field, int number, const Neighbours& neighbours) const;
    std::string headingOf(int number) const;
    std::string labelOf(int number) const;
    std::string tabSequenceOf(const zve::Element& laid, const std::string& next) const;

    PZV_PAINTER& painter_;
    const zve::Object& described_;
    const bool areOnlyRead_;
    const HeadingLines lines_;
    const std::vector<RECT> former_;  // where fields stood in the detail before columns went
};

}  // namespace refit
