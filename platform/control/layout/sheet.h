// Where the rows of a report stand: one slot for each row, and one for the end. A slot holds the trailers of
// the groups that ended before the row, the headers of those that begin with it, and the row itself: so a row
// that arrives changes nothing that stood before. The last slot holds the last trailers and the summary. An
// object with several rows in its detail has as many in each slot.
#pragma once

#include "control/layout/heights.h"
#include "control/layout/plan.h"
#include "control/layout/ruler.h"
#include "engine/rows/rows.h"

namespace control {

// A control in one row, or the ground of a band. Places are layout pixels.
struct Placed {
    const Band* band = nullptr;
    const Item* item = nullptr;  // null: the band's ground, in the colour of its look's text
    long row = 0;                // that it speaks of; 0: there is none
    RECT rect;                   // of a line its two ends
    looks::Look look;            // with what it says
};

class Sheet final : public zve::RowSource, public zve::RowsListener {
  public:
    explicit Sheet(Plan& plan);
    ~Sheet() override;
    Sheet(const Sheet&) = delete;
    Sheet& operator=(const Sheet&) = delete;

    void show(std::shared_ptr<zve::Rows> rows);

    // ---- What happens to the rows
    void rowsAdded() override;  // takes up what arrived, without looking at what was there
    void rowsReordered() override;
    void cellChanged(long row, int column) override;
    void rowInserted(long row) override;
    void rowRemoved(long row) override;

    // ---- Slots, from 0
    const Heights& heights() const { return heights_; }
    // Makes the slot's height exact, and answers it; the others are guessed until then.
    int settle(HDC dc, long slot);
    // Adds what the slot shows with its upper end at `top`. The first slot that shows repeats what it would
    // leave out.
    void place(HDC dc, long slot, int top, std::vector<Placed>& placed, bool first = false);
    // One band alone, speaking of that row: headers, footers and layers stand outside the slots.
    int placeBand(HDC dc, Band& band, long row, int top, std::vector<Placed>& placed);
    long slotOf(long row) const;
    long firstRow(long slot) const;  // behind the last row for the last slot

    // ---- What expressions ask for
    std::vector<zve::Value> arguments;
    std::string typedText;  // in the cell that is being validated
    long rowCount() const override { return taken_; }
    zve::Value value(const zve::Reference& reference, long row) const override;
    zve::RowRange groupRows(int level, long row) const override;
    std::string editText() const override { return typedText; }

  private:
    int levelAt(
        long row) const;  // of the outermost group that begins there, from 0; beyond the last one: none
    bool differs(const Group::Key& key, long row) const;
    void takeRow(long row);
    void finishSlots();
    int designedHeight(long slot, std::size_t level, bool isEnd) const;
    long lastRow(long slot) const;
    template <class Each>
    void bands(long slot, const Each& each);
    int arrange(HDC dc, Band& band, zve::RowRange rows, int top, std::vector<Placed>* placed);
    void say(const Item& item, const Form& form, long row, Placed& placed) const;
    void sayColumn(const Item& item, const Form& form, long row, Placed& placed) const;
    bool repeats(const Item& item, long row) const;

    std::shared_ptr<zve::Rows> rows_;
    Plan& plan_;
    Ruler ruler_;
    Heights heights_;
    std::vector<bool> settled_;
    std::vector<std::uint8_t> levels_;       // by slot; only kept when there are groups
    std::vector<std::vector<long>> starts_;  // of the groups, level by level
    std::vector<long> firstRows_;            // by slot; only kept when slots hold several rows
    long taken_ = 0;
    bool showsRepeats_ = false;
};

}  // namespace control
