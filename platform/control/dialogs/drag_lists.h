// Controls that stand in a dialog as lists of texts.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "win32/win32.h"

namespace control {

// To the neighbour in the order of Tab; from the last control of a page to its sheet's buttons.
void LeaveList(HWND list, bool forward);

// Lists between which a person drags rows. Each runs "typ(crosstab)" or an object like it: its first column
// is what a row says, and r1 to r3 mark where a row would land. Rows count from 1.
class DragLists {
  public:
    struct Rules {
        int source = 0;            // keeps its rows
        std::vector<int> targets;  // what is dragged away from one of these leaves it
        // What a row becomes in another list; empty: it can't stand there. Without this it stays the same.
        std::function<std::string(int from, int to, const std::string& text)> rowFor{};
        // After each drag: where the row stands now; list 0: nowhere.
        std::function<void(int list, long row)> dropped{};
    };

    void open(HWND dialog, Rules rules);
    // All that the dialog hears, commands too. True: it was for the lists.
    bool handle(UINT message, WPARAM wParam, LPARAM lParam);

    HWND list(int id) const { return GetDlgItem(dialog_, id); }
    long count(int list) const;
    long current(int list) const;  // 0: none
    void goTo(int list, long row) const;
    long clicked(int list) const;  // 0: the last press met no row
    std::string text(int list, long row) const;
    std::vector<std::string> texts(int list) const;
    void setText(int list, long row, const std::string& text) const;
    long insert(int list, long before, const std::string& text) const;  // before 0: at the end
    void remove(int list, long row) const;
    void move(int list, long row, long before) const;
    void markCurrent(int list) const;  // the row on which keys and buttons act

  private:
    struct Target {
        int list = 0;
        long before = 0;
        int boundary = 0;  // among the rows that show
        bool operator==(const Target&) const = default;
    };
    bool isTarget(int id) const;
    bool notified(int id, unsigned notification);
    bool begin(int from);
    void end(const Target& over);
    void putBack();
    void drop(long row, const Target& over);
    Target targetAt(LPARAM cursor) const;
    void showMarker(const Target& over);

    HWND dialog_ = nullptr;
    Rules rules_;
    int from_ = 0;      // the list from which something is dragged
    long dragged_ = 0;  // its row; 0: nothing is
    Target shown_;
};

}  // namespace control
