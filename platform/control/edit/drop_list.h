// The list under a cell: a control of its own in a window that never takes the focus. Typing goes on in the
// cell's field and filters it.
#pragma once

#include "control/edit/cell_editor.h"
#include "control/report.h"

namespace control {

class ControlWindow;

class DropList {
  public:
    struct Source {
        HWND list = nullptr;
        int display = 0;  // columns of the list
        int data = 0;
        int code = 0;        // what those type who know it
        bool isOwn = false;  // made for this one time
        int width = 0;       // that its texts need, in layout pixels
        // Other values than its own may be typed: a number is one.
        bool takesOthers = false;
        zve::Value present{};  // the cell's own entry
        Codes codes{};
    };
    struct Picked {
        std::string text;
        zve::Value value;
    };

    ~DropList() { close(); }

    // Under the cell, or above it where the screen ends. `width` is the least.
    void open(const Source& source, const RECT& cell, int width, int lines);
    void close();
    bool isOpen() const { return source_.list != nullptr; }
    // Also when the press that is under way has closed it already, by way of the owner.
    bool wasOpen() const;

    // Only the rows that what is typed may mean; the best of them is marked. A key leads to it
    // first where it is marked no more.
    void filter(const std::string& typed);
    void markMeant(const std::string& typed);  // the same row among all
    void mark(const std::string& text, const zve::Value& value);
    void markNone() const;                 // until a key chooses
    bool move(int key);                    // false: it is no key of the list
    std::optional<Picked> marked() const;  // nothing when no row is meant
    bool isEmpty() const;
    bool isFiltered() const { return all_ != nullptr; }

  private:
    std::shared_ptr<ControlWindow> list() const;
    std::string textOf(const ControlWindow& list, long row) const;
    struct Meant {
        std::vector<zve::RowId> rows;
        std::optional<zve::RowId> best;
    };
    Meant meantBy(const std::string& typed, const zve::Rows& rows) const;
    void markBest(ControlWindow& list, const Meant& meant);
    static void markRow(ControlWindow& list, long row);  // 0: none
    void place(ControlWindow& list) const;

    Source source_;
    std::shared_ptr<zve::Rows> all_;  // while a filter shows a copy
    std::optional<zve::RowId> best_;  // of what is typed, also while no row is marked
    RECT cell_{};                     // on the screen
    int width_ = 0;
    int lines_ = 0;
    bool isAbove_ = false;
    DWORD closedAt_ = 0;
};

// Shows the object in a window that can drop down under the control's cells.
HWND MakeListWindow(HWND control, Report::Object object, DWORD bars);

// A list of the entries of a code table, in the font of the cell.
DropList::Source MakeCodeList(HWND control, const Codes& codes, const looks::FontLook& font, bool sorted);

}  // namespace control
