// The reports that controls of columns drop down. All rows share one; it gets a window when a caller asks for
// it or when it drops down.
#pragma once

#include "control/data/drop_down.h"
#include "control/edit/drop_list.h"

namespace control {

class Lists {
  public:
    explicit Lists(ControlWindow& control);
    ~Lists();

    // After a retrieval. A list whose rows don't come from the database stays as its callers left it.
    void keep(std::vector<DropDown> retrieved);
    // Null when the column has none. The child is a control like any other, in a window that nobody sees.
    HWND child(int column);
    // What drops down under a cell of the column, with its rows; without a list when there is none. The rows
    // may still have to come: messages are let through meanwhile, and Escape ends it.
    DropList::Source sourceOf(const ListSource& source);
    bool isFetching() const { return fetching_; }
    void stopFetching() { fetching_ = false; }
    // Whoever stopped it types on without the list until he asks for it, or comes to another cell.
    void askAgain() { isGivenUp_ = false; }
    void forget(const ListSource& source);  // another one takes its place
    void refresh();                         // the texts of the cells, after the rows of a list were changed
    void connect(const KX_TRANSACTION* before, KX_TRANSACTION* now);
    void gone();  // the control's window

  private:
    class List;
    List* find(const ListSource& source);
    void fetch(const ListSource& source);

    ControlWindow& control_;
    std::map<ListSource, std::unique_ptr<List>> lists_;
    bool fetching_ = false;
    bool isGivenUp_ = false;
};

}  // namespace control
