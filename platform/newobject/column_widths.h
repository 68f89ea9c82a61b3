// How wide columns are that stand beside each other, with their labels above.
#pragma once

#include "newobject/styles.h"

namespace newobject {

struct Stand {
    std::size_t column;
    int x;
    int width;
    std::string label;  // in one line or in two
};

struct Spread {
    int margin;  // before the first column
    int gap;     // between two
    bool fitsPage = true;
};
constexpr Spread kTabular{kMargin, 14};

// What a page has room for between margins of half an inch, on A4 and on Letter.
constexpr int kPortrait = 698;
constexpr int kLandscape = 960;

// Side by side from the margin on. What fits its page turns to landscape first, then its texts shrink
// together, or share the room that is left; so does every report. `blocks`: how often the whole is repeated
// beside itself, with a gap of kBlockGap.
constexpr int kBlockGap = 30;
std::vector<Stand> PlaceColumns(Draft& draft, const std::vector<std::size_t>& columns, const Spread& spread,
                                int blocks = 1);
int RightOf(const std::vector<Stand>& stands);

}  // namespace newobject
