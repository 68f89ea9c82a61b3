// A layout that is wider than the paper goes on on other sheets beside the first one. Each sheet of a
// crosstab begins with what tells its rows apart, and says what its columns stand under:
//
//     layout      | kind | Bern | Köln | Rome | Ulm |
//     1st sheet   | kind | Bern | Köln |                 begins with 0, ends where Rome begins
//     2nd sheet   | kind | Rome | Ulm |                  begins there; repeatedWidth is that of "kind"
//
// So does one that stands within another report, as far as it goes on there. Places are layout pixels.
#pragma once

#include <limits>
#include <optional>
#include <vector>

namespace control {

class Item;
struct Placed;
struct Plan;
struct Span;

// What stands out by less than that may do so on the last sheet: it is worth none of its own.
constexpr int kHair = 8;

struct Sheet {
    int begin = 0;  // of the part of the layout that only this sheet shows
    int end = std::numeric_limits<int>::max();
    int lastWholeEnd = std::numeric_limits<int>::max();  // of what stands whole in that part
    int shownBefore = 0;    // up to there the sheet before shows what begins on it or earlier
    int repeatedWidth = 0;  // of the layout's beginning, which stands before that part once more
    int width = 0;          // of the paper between its margins
    int firstEnd = std::numeric_limits<int>::max() / 2;  // up to there the first sheet shows the layout

    bool isPart() const { return begin || end != std::numeric_limits<int>::max(); }  // not all of the layout
    bool shows(int left, int right) const;
    // Of a band's ground, which isn't moved itself: its lines are counted from its beginning.
    Span placeOf(const Placed& ground) const;
    std::optional<int> lineAt(const Placed& ground, int line) const;
    // Moves what stands where the layout would, with the margin before it, to its place. The rest is gone.
    void take(std::vector<Placed>& placed, int margin) const;

  private:
    int headingsOf(const Placed& one) const;
    int at(int x, int headings) const;
    bool isReachedBy(const Span& across) const;
    bool holdsBeginOf(const Span& across) const;
    bool showsTitle(const Item& title, const Span& across) const;
    bool canTake(const Placed& one, int margin) const;
    void move(Placed& one, int margin) const;
};

// What stands side by side, and is not to be cut.
std::vector<Span> SpansAcross(Plan& plan);
std::vector<Sheet> SheetsOf(Plan& plan, int width);
// From its left margin: the last sheet may show a hair more than there is room.
int ShownWidth(const Sheet& sheet, const Plan& plan);

}  // namespace control
