// Where the rows of a report stand: one slot for each row, and one for the end. A slot holds the trailers of
// the groups that ended before the row, the headers of those that begin with it, and the row itself: so a row
// that arrives changes nothing that stood before. The last slot holds the last trailers and the summary. An
// object with several rows in its detail has as many in each slot.
#pragma once

#include <functional>
#include <limits>

#include "control/layout/height_index.h"
#include "control/layout/pages_across.h"
#include "control/layout/plan.h"
#include "control/layout/text_breaking.h"
#include "engine/rows/rows.h"

namespace control {

class Pages;
struct Placed;

// What is wanted of a report within another: one of many rows shows only some of them on a page.
struct Reach {
    int top = std::numeric_limits<int>::min() / 2;
    int bottom = std::numeric_limits<int>::max() / 2;
    // To see where a page may end: bands up to that height stay whole, so nobody asks what they hold.
    int whole = 0;
    std::optional<Span> page{};  // the rows that begin there are those on the page that is being placed
    int firstSheetEnd = Sheet().firstEnd;  // from where the report begins
};

// A report within a control of this one.
class InnerReport {
  public:
    virtual ~InnerReport() = default;
    virtual bool fillsItsRoom() const { return false; }  // it has no height of its own
    virtual int height(HDC dc, SIZE room) = 0;           // the room is what the control was drawn with
    virtual void place(HDC dc, POINT at, const Reach& reach, std::vector<Placed>& placed) = 0;
    virtual int printedWidth() const = 0;
    virtual const Band* footer() const { return nullptr; }
};

// A control in one row, or the ground of a band. Places are layout pixels.
struct Placed {
    const Band* band = nullptr;
    Item* item = nullptr;  // null: the band's ground, in the colour of its look's text
    long row = 0;          // that it speaks of; 0: there is none
    RECT rect;             // of a line its two ends
    looks::Look look{};    // with what it says
    std::shared_ptr<const looks::graph::Drawing> graph{};
    InnerReport* inner = nullptr;
    int needed = 0;  // height of the inner report
    int firstSheetEnd = Sheet().firstEnd;
    const Plan* plan = nullptr;  // of its report; null: a rich text has none
    int reportLeft = 0;          // where that begins in the one that is shown
    bool isWithin = false;       // a report that stands in the one that is shown
    bool isAgain = false;        // and stands on the first sheet too

    bool fillsDisplay() const;    // and not just the room of its report
    RECT entry() const;           // where people type: an empty text that may grow takes no room
    Sheet sheet{};                // where the lines of a band's ground stand
    std::optional<RECT> label{};  // that holds it: what reaches over its edge is cut off
};

// Which rows stand in which slots, and how high these are.
struct Slots {
    long slotOf(long row) const;
    long firstRow(long slot) const;  // behind the last row for the last slot
    long rowCount() const { return taken_; }

  protected:
    bool isEnd(long slot) const { return slot >= heights_.count() - 1; }

    HeightIndex heights_;
    std::vector<bool> settled_;
    std::vector<std::uint8_t> levels_;               // by slot; only kept when there are groups
    std::vector<std::vector<long>> starts_;          // of the groups, level by level
    std::vector<long> firstRows_;                    // by slot; only kept when slots hold several rows
    std::unordered_map<long, int> trailersHeights_;  // by slot, of trailers that fit what they hold
    long taken_ = 0;
};

class Placement final : public zve::RowSource, public zve::RowsListener, private Slots {
  public:
    explicit Placement(Plan& plan);
    ~Placement() override;
    Placement(const Placement&) = delete;
    Placement& operator=(const Placement&) = delete;

    void show(std::shared_ptr<zve::Rows> rows);

    // ---- What happens to the rows
    void rowsAdded() override;  // takes up what arrived, without looking at what was there
    void rowsReordered() override;
    void cellChanged(long row, int column) override;
    void rowInserted(long row) override;
    void rowRemoved(long row) override;

    // While it lives, many rows are taken up in slices. What is called between them may let messages through.
    class InSlices {
      public:
        InSlices(Placement& placement, std::function<void()> between) : placement_(placement) {
            placement.between_ = std::move(between);
        }
        ~InSlices() { placement_.between_ = nullptr; }
        InSlices(const InSlices&) = delete;
        InSlices& operator=(const InSlices&) = delete;

      private:
        Placement& placement_;
    };

    // ---- Slots, from 0
    const HeightIndex& heights() const { return heights_; }
    // Makes the slot's height exact, and answers it; the others are guessed until then.
    int settle(HDC dc, long slot);
    int settleAll(HDC dc);  // answers the height of all
    // Those that begin there, where the first slot has its upper end at 0.
    zve::RowRange rowsBegunIn(HDC dc, const Span& part);
    // Adds what the slot shows with its upper end at `top`. The first slot that shows repeats what it would
    // leave out.
    void place(HDC dc, long slot, int top, std::vector<Placed>& placed, bool first = false);
    // For pages: a row with the headers above it and the trailers below. The last block is the summary.
    int blockHeight(HDC dc, long block);
    void placeBlock(HDC dc, long block, int top, std::vector<Placed>& placed, bool first);
    void breakText(HDC dc, Placed& one);
    bool hasRoomForText(HDC dc, const Placed& one);  // unzoomed
    std::size_t levelOf(long slot) const;            // of the outermost group that begins there, from 0
    // One band alone, speaking of that row, or of the summary behind the last one: headers, footers and
    // layers stand outside the slots.
    int placeBand(HDC dc, Band& band, long row, int top, std::vector<Placed>& placed);
    int heightOf(HDC dc, Band& band, long row);
    using Slots::firstRow;
    using Slots::slotOf;
    // Which groups up to that level the row belongs to, wherever they stand.
    std::string groupValues(int level, long row) const;
    // The outermost level whose groups stand in several places, from 1; 0: all rows of each stand together.
    int splitLevel() const;

    // ---- On paper and in files, rows that only began by themselves are missing, unless there are no others.
    // Who makes those says so by FilledRows; the numbers of the others are smaller there.
    bool leaveOutBegun();  // false: all are there, or they are left out already
    void takeInBegun();
    const Slots& onPaper() const;
    long numberOnPaper(long row) const;
    long fromPaper(long row) const;

    Reach reach;                 // of the reports within this one, in the places that the caller gives
    std::optional<Sheet> sheet;  // nobody asks for what stands on others
    std::optional<SIZE> label;   // that holds the row: texts end with it
    SIZE display;                // layout pixels that a window or page shows, for what fills them

    void standIn(const Placement& around, long row) { around_ = {&around, row}; }  // a row of another report
    // null: the control holds none
    std::function<InnerReport*(const Item& item, long row)> inner;
    // Each control for a report, with the row that it speaks of, from the first to the last.
    void eachReport(const std::function<void(const Item& item, long row)>& each);

    // ---- What expressions ask for
    std::vector<zve::Value> arguments;
    std::string typedText;                       // in the cell that is being validated
    Pages* pages = nullptr;                      // forgotten with every change of rows
    std::optional<zve::PagePosition> page;       // while one is being placed
    std::optional<zve::RowRange> rowsOnPage;     // likewise; that of a summary alone has none
    std::function<Span(long block)> partOnPage;  // likewise, from the block's upper end
    long rowCount() const override { return taken_; }
    zve::RowId rowId(long row) const { return rows_->id(row); }
    long rowOf(zve::RowId id) const { return rows_->rowOf(id); }
    unsigned resets() const { return rows_->resets(); }
    // As long as there are no others, a row says the same.
    unsigned changes() const { return 2 * changes_ + isFilled_; }
    zve::Value value(const zve::Reference& reference, long row) const override;
    zve::RowRange groupRows(int level, long row) const override;
    zve::RowRange pageRows(long row) const override;
    zve::PagePosition pagePosition(long row) const override;
    std::string editText() const override { return typedText; }

  private:
    void exchangeFilled();
    bool leavesOut() const;
    void changed();  // anything may show something else
    // Of the outermost group that begins there, from 0; beyond the last one: none does.
    int levelAt(long row) const;
    bool differs(const Group::Key& key, long row) const;
    void addRowsUpTo(long last);
    void addRow(long row);
    void finishSlots();
    int designedHeight(long slot, std::size_t level, bool isEnd) const;
    long lastRow(long slot) const;
    int heightOf(HDC dc, Band& band, zve::RowRange rows);
    int trailersHeight(HDC dc, long slot);
    long firstRowFrom(HDC dc, int y);
    template <class Each>
    void trailers(long slot, const Each& each);
    template <class Each>
    void body(long slot, const Each& each);
    int arrangeWithSummary(HDC dc, Band& band, int top, std::vector<Placed>& placed);
    int arrange(HDC dc, Band& band, zve::RowRange rows, int top, std::vector<Placed>& placed);
    bool endAtLabel(HDC dc, Placed& text);  // false: it stands outside
    void say(const Item& item, const Form& form, long row, Placed& placed) const;
    void sayColumn(const Item& item, const Form& form, long row, Placed& placed) const;
    void drawGraph(Placed& one) const;
    void placeInner(HDC dc, const Placed& report, std::vector<Placed>& placed);
    bool repeats(const Item& item, long row) const;
    bool isElsewhere(const Item& item) const;
    int firstSheetEnd() const;

    struct Around {
        const Placement* placement = nullptr;
        long row = 0;
    };
    Around around_;
    std::function<void()> between_;
    std::shared_ptr<zve::Rows> rows_;
    Plan& plan_;
    TextBreaker breaker_;
    unsigned changes_ = 0;
    struct Filled {
        unsigned changes;
        std::vector<long> begun;       // the rows that are left out
        std::vector<zve::RowId> rows;  // the others, or all while these are left out
        Slots places;                  // likewise
    };
    std::optional<Filled> filled_;  // once they were asked for
    bool isFilled_ = false;
    bool showsRepeats_ = false;
    bool isMeasuring_ = false;  // nobody asks for what can't change a band's height
};

}  // namespace control
