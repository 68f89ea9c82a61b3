// How far aside the contents are scrolled: as a whole, or in two halves that scroll apart. Each column shows
// in one half only, so a half that comes to where the other one is takes it along.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "looks/looks.h"

namespace control {

class ControlWindow;

class Aside {
  public:
    explicit Aside(ControlWindow& control);

    // The window or a half of it, in its pixels. `scroll`: how far what is there was moved to the left.
    struct Part {
        int left = 0;
        int right = 0;
        int scroll = 0;
    };
    std::vector<Part> parts() const;
    Part partAt(int x) const;       // of the window
    Part partOf(int layout) const;  // in which that layout pixel shows, or would
    int pages() const { return places_[kPages]; }
    int barHeight() const;  // of the bars that lie on the window's lower edge

    void update();  // after the contents, the window or the zoom changed
    void scrolled(WPARAM request, HWND bar);
    void scrollBy(int x, int pixels);  // the half at that pixel of the window
    void allowSplit(bool allowed) { isSplittable_ = allowed; }

    // Places are told and taken in the object's own units.
    std::optional<std::string> describe(std::string_view path) const;
    void useModified();

    // For the mouse: people drag the box between the bars to where the halves shall meet.
    bool pressed(POINT point, bool twice);  // false: it wasn't for the bars
    void moved(POINT point);
    void released();
    void cancel();
    void draw(HDC dc) const;

  private:
    enum Half { kLeft, kRight, kPages };  // kLeft is also the whole
    struct Range {
        int from;
        int to;
        int page;
    };
    RECT client() const;
    int split() const;  // of the layout; 0: there is only one half
    Range rangeOf(Half half) const;
    void moveTo(Half half, int place);
    void splitAt(int x);
    bool hasBar() const;
    bool hasOwnBars() const;
    int boxPlace() const;
    void placeBar(Half half, int left, int right);

    ControlWindow& control_;
    bool hasBar_;  // hidden while all fits
    bool isSplittable_;
    int places_[3]{};  // the first layout pixel that each half shows; of pages those of the window
    int cut_ = 0;      // the split when the places were last looked at
    HWND bars_[2]{};
    int dragged_ = -1;  // where the box is held; -1: nobody holds it
};

// Bars count in steps, so that any length fits into their messages.
constexpr int kBarSteps = 10'000;
void SetBar(HWND window, int bar, std::int64_t place, std::int64_t range, std::int64_t page);

}  // namespace control
