// An object with its rows, without a window. A nested report or a drop-down's list is one more of these.
#pragma once

#include <map>
#include <memory>

#include "control/layout/pages.h"
#include "engine/object/model.h"

namespace control {

class RichText;

std::shared_ptr<zve::Rows> EmptyRows(const zve::Object& object);  // of its columns

// Its name is what stands above it in a table without layout.
struct ShownColumn : ZVE_COLUMN {
    std::string field{};   // the computed one that it shows
    std::string across{};  // the values of a crosstab that it belongs to
};

class Report final : public InnerReport {
  public:
    struct Destroy {
        void operator()(ZVE_OBJECT* object) const { zveDestroyObject(object); }
    };
    using Object = std::unique_ptr<ZVE_OBJECT, Destroy>;

    explicit Report(Object made);
    Report(const Report&) = delete;
    Report& operator=(const Report&) = delete;

    void addSavedRows(const std::function<bool()>& goesOn);  // of the object, behind the others
    // After the object was changed. Whatever was placed before is gone.
    void planAnew();
    void richTextWritten();                       // its texts may be higher or lower now
    bool canShow(const zve::Rows& others) const;  // they have its columns
    void share(std::shared_ptr<zve::Rows> others);
    // Shows another object from now on, over the rows that it brings or over others.
    void become(Object made);
    void become(Object made, std::shared_ptr<zve::Rows> others);

    // All of it, without pages.
    bool fillsItsRoom() const override { return plan.isOneGraph; }
    int height(HDC dc, SIZE room) override;
    void place(HDC dc, POINT at, const Reach& reach, std::vector<Placed>& placed) override;
    int printedWidth() const override { return plan.printedWidth; }
    const Band* footer() const override { return &plan.footer; }

    // A composite report has no rows of its own: one stands for the whole.
    bool isComposite() const;
    // As a table without layout has them. Behind those of the object's table come, with the number 0, the
    // computed fields that people see in each row.
    std::vector<ShownColumn> shownColumns() const;
    void nest(long row, const std::string& control, std::unique_ptr<Report> inner);
    Report* nestedIn(long row, const std::string& control) const;  // null: there is none
    std::unique_ptr<Report> releaseNested(long row, const std::string& control);
    bool isOfGroup(const std::string& control) const;  // it stands in a group's band
    bool isOfMany(const std::string& control) const;   // or belongs to all rows
    void eachNested(
        const std::function<void(long row, const std::string& control, const Report& inner)>& each) const;
    void forgetNested() { nested_.clear(), missingReports = {}; }
    void nestedArrived();  // all of them
    // Why the reports within it can't stand for all of them, or the whole for all its rows; empty: they can.
    std::string objectionWithin() const;
    std::string objection() const;
    // A report that stands on each page with fewer rows than it has; empty: none.
    std::string reportCutShort() const;
    // Fonts and pens, with those of the reports within: after another zoom, and around printing.
    void dropObjects(void (looks::AttributeSet::*drop)());

    Object object;
    std::shared_ptr<zve::Rows> rows;
    // Of a crosstab, named by the values that they belong to; empty: it is none.
    std::vector<ShownColumn> crosstabColumns;
    zve::Missing missingReports;         // of those within it
    std::map<int, zve::Value> newBoxes;  // with which the check boxes of new rows begin, by column
    std::vector<int> drawnKeys;          // that the database numbers; known while a person's file comes in
    bool mayKeysBeGiven = false;         // it does so only where people don't
    bool takesLengths = false;           // of time, as MariaDB's columns do; known while a file comes in
    bool isOutdated = false;             // the one around asks for another now
    std::string askedFor;                // by the one around; empty: nobody knows
    Plan plan;
    Placement placement;
    Pages pages;
    std::shared_ptr<RichText> richText;  // of a rich text object; whoever calls out keeps it

  private:
    void planFor(const std::string& control, Report& inner);
    InnerReport* inner(const Item& item, long row);
    void fitPageBands();
    int headersHeight() const;
    // What a report within belongs to, and stays with while rows are sorted, come, go and change.
    struct Place {
        std::string control;
        std::string group;  // its values; empty: it belongs to the row, or to all rows
        zve::RowId row = 0;
        auto operator<=>(const Place&) const = default;
    };
    Place placeOf(long row, const std::string& control) const;

    using Nested = std::map<Place, std::unique_ptr<Report>>;
    Nested::const_iterator findNested(long row, const std::string& control) const;

    std::string cutShort_;  // the control of its own that is
    Nested nested_;
};

}  // namespace control
