// The object made flat for showing rows: for each band its controls in drawing order, each with its look and
// with an evaluator for every property that has an expression. Made anew after the object was changed.
#pragma once

#include <map>
#include <optional>
#include <set>
#include <span>
#include <unordered_map>

#include "control/layout/codes.h"
#include "control/layout/control_look.h"
#include "control/layout/cuts.h"
#include "control/layout/graph_points.h"
#include "engine/expression/expression.h"
#include "engine/format/edit_mask.h"

namespace control {

enum class SlideUp { No, AllAbove, DirectlyAbove };

class TextBreaker;

// One control of the object.
class Item {
  public:
    Item(const ZVE_CONTROL& control, const FormReader& reader);

    // As it looks in that row. Good until the next call for this item.
    const Form& in(long row);
    const Form& usual() const { return form_; }  // without its expressions
    template <class Each>
    void eachExpression(const Each& each) {
        for (Changing& changing : changing_) each(*changing.evaluator);
    }

    const ZVE_CONTROL& control() const { return *control_; }
    int shownWidth() const;         // usually, on paper: without the empty end of a text
    bool holdsText() const;         // and no picture or box to tick
    bool stretches() const;         // lines, frames and the like, which may end anywhere
    bool showsOnlyLetters() const;  // a text or caption that never changes, without frame and ground
    // From its left edge, when it looks like that and is so wide.
    Span lettersOf(const looks::Look& look, int width, HDC dc, TextBreaker& breaker) const;

    ZVE_CONTROLKIND kind;
    std::string name;
    zve::Type type = zve::Type::None;  // of its values
    // Columns
    int column = 0;  // of the table, from 1
    int rowInDetail = 1;
    int tabSequence = 0;  // 0: nobody enters it
    std::uint32_t editStyle = 0;
    bool showsPicture = false;  // the cell names a file
    bool hidesRepeats = false;
    const Codes* codes = nullptr;
    bool showsCodes = false;                    // the text that belongs to the value
    bool hidesText = false;                     // a password
    std::unique_ptr<const zve::EditMask> mask;  // through which it shows its value
    // Computed fields
    zve::Evaluator* value = nullptr;
    std::unique_ptr<Graph> graph;

    bool beginsPage = false;         // reports
    bool footerAtFoot = false;       // of the page, and not behind the report's last row
    bool fillsDisplay = false;       // the window, or what is printed of a page
    bool onlyInFirstColumn = false;  // of a page with newspaper columns
    bool endsWithColumn = false;     // there, too: a field that is wider than what it mostly shows
    int printedRight = 0;            // without the empty end of a text
    bool isTitle = false;            // a text above or below several columns
    Span letters;                    // of a title, from its left edge
    bool headsColumns = false;       // several of a crosstab, from the first to the last one below it
    bool hasFixedPlace = true;       // no expression moves it
    bool isStill = false;            // it looks the same in each row, and neither grows nor slides
    bool grows = false;
    bool slidesLeft = false;
    // By the mouse, while the object runs. The columns of a grid have their own ways.
    bool canMove = false;
    bool canResize = false;
    SlideUp slidesUp = SlideUp::No;

  private:
    friend class PlanMaker;
    struct Changing {
        std::size_t attribute;  // among those of the control
        std::unique_ptr<zve::Evaluator> evaluator;
    };
    const ZVE_CONTROL* control_;
    const FormReader* reader_;
    Form form_;
    std::vector<Changing> changing_;
    std::unordered_map<std::string, Form> changed_;  // by the values of what changes
};

struct Band {
    ZVE_BANDKIND kind = ZVE_BANDKIND::DETAIL;
    int level = 0;  // of the group that a header or trailer belongs to, from 1
    int designedHeight = 0;
    int height = 0;
    bool fits = false;   // grows and shrinks with what it holds
    bool grows = false;  // only grows, with its texts
    bool flows = false;  // something in it grows or slides
    bool slides = false;
    int stillBottom = 0;      // how far what is still reaches down
    bool beginsPage = false;  // a group's header: each but the first
    bool isForm = false;      // with fields in frames, whose texts keep to one line with all others
    DWORD color = COLORNUMBER_TRANSPARENT;
    std::unique_ptr<zve::Evaluator> colorExpression;
    std::string pointer;
    std::unique_ptr<zve::Evaluator> pointerExpression;
    std::vector<Item> items;
    // Between the columns of a grid, in layout pixels.
    std::vector<int> gridLines;
    bool hasLinesOnScreen = false;
    bool hasLinesOnPaper = false;

    bool isOnEachPage() const { return kind == ZVE_BANDKIND::HEADER || kind == ZVE_BANDKIND::FOOTER; }
    bool hasOwnHeights() const { return flows && (fits || grows); }  // from row to row
    DWORD colorIn(long row) const;
    std::string pointerIn(long row) const;
};

struct Group {
    struct Key {
        int column = 0;  // of the table; 0: an expression
        zve::Evaluator* expression = nullptr;
    };
    std::vector<Key> by;
    bool resetPageCount = false;
    Band header;
    Band trailer;
};

struct Plan {
    Plan() = default;
    Plan(const Plan&) = delete;
    Plan& operator=(const Plan&) = delete;

    // The rows are those that the expressions will be asked about.
    void make(const ZVE_OBJECT& object, const zve::RowSource& rows);
    bool breaksPages() const;  // also where it stands within another report
    void rowsChanged();        // all that was added up is forgotten
    void rowsAdded();          // behind the last one
    template <class Each>
    void eachBand(const Each& each);
    void countPrinted(const Band& band, Item& item, int right);  // it shows up to there

    int rowsPerDetail = 1;
    int width = 0;              // of the layout
    int printedWidth = 0;       // without the empty ends of its texts
    int columnWidth = 0;        // of it, rows and what stands around them in each newspaper column
    bool breaksInside = false;  // something in a band begins a page
    bool isRichText = false;    // each row begins a text of its own
    bool hasPointers = false;   // the mouse's changes over some of it
    bool hasMovable = false;    // people move or size something in it
    bool isOneGraph = false;    // the rows show nowhere else
    bool isCrosstab = false;
    std::string folder;                               // of the object
    std::set<Span> innerSpans;                        // of what stands in reports within, from left to right
    int rowHeadings = 0;                              // of a crosstab: up to there a row says what it is
    std::set<std::pair<int, int>> rowHeadingsWithin;  // of crosstabs within, each with its end
    Band ground;  // holds nothing: the object's own colour and pointer, where no other band has any
    Band background, foreground;
    std::vector<Band> headers;
    Band detail, summary, footer;
    std::vector<Group> groups;  // from the outermost
    // Of the reports that don't stand in a row, by their controls: the level of their group, 0 for all rows.
    std::unordered_map<std::string, int> reportLevels;

    // For the row source: computed fields by the place of their element, and computed columns by number.
    std::unordered_map<int, std::unique_ptr<zve::Evaluator>> fields;
    std::unordered_map<int, std::unique_ptr<zve::Evaluator>> columns;
    std::vector<std::unique_ptr<zve::Evaluator>> groupKeys;
    std::map<int, Codes> codes;  // by column
    ListCodes reportCodes;       // from whoever retrieves the reports that drop down
    std::span<const zve::Code> codesOf(int column) const;  // what people see of its values
    looks::AttributeSet attributes;

  private:
    friend class PlanMaker;
    std::optional<FormReader> reader_;
    ZVE_CONTROL richText_{zve::Section::REPORT};
};

template <class Each>
void Plan::eachBand(const Each& each) {
    each(ground);
    each(background);
    for (Band& band : headers) each(band);
    for (Group& group : groups) each(group.header);
    each(detail);
    for (Group& group : groups) each(group.trailer);
    each(summary);
    each(footer);
    each(foreground);
}

}  // namespace control
