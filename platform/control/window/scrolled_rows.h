// The rows as far as they are scrolled, between headers and a footer, as "print_preview.h" has the pages. All
// in layout pixels.
#pragma once

#include "control/layout/placement.h"

namespace control {

class ControlWindow;

class ScrolledRows {
  public:
    explicit ScrolledRows(ControlWindow& control) : control_(control) {}

    // Headers and footers for which a window has no room beside its rows scroll with them.
    struct Room {
        int top = 0;
        int bottom = 0;
        int headers = 0;  // how high those stand above the first row
        int footer = 0;   // and below the last one
        int height() const { return bottom - top; }
    };
    Room room() const;
    int headersTop() const;
    int footerTop(HDC dc) const;

    long firstRow() const;  // that shows; where only the summary does, the last one
    long lastRow() const;
    std::vector<Placed> visible(HDC dc);
    bool reachFarDown() const;  // a few pages below what shows are ready for whoever scrolls

    // Heights above may become exact without anything moving: so the place is a slot, not a pixel.
    struct Place {
        long slot = 0;
        int offset = 0;  // of its upper end above the room
        bool operator==(const Place&) const = default;
    };
    const Place& place() const { return place_; }
    void goTo(const Place& place) { place_ = place; }
    bool areAtBeginning() const;
    void scrollBy(int pixels);
    void scrollSlots(long slots);
    void scrollTo(int step);  // of kBarSteps
    void show(long row);      // scrolls as little as it takes
    // The same row is uppermost after heights have changed, also where it is lower than it was.
    void stay(bool atBeginning);
    void updateBar() const;

  private:
    struct Reached {
        long slot;   // the first that doesn't show
        int height;  // down to it, from the room's upper end
    };
    Reached reach(HDC dc) const;
    void settle(HDC dc);

    ControlWindow& control_;
    Place place_;
};

}  // namespace control
