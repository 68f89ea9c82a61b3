// Columns beside each other, with their labels above.
#pragma once

#include "newobject/draft.h"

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

// What a page has room for between margins of half an inch, on A4 and on Letter.
constexpr int kPortrait = 698;

// Side by side from the margin on. What fits its page turns to landscape first, then its texts shrink
// together; so does every report. `blocks`: how often the whole is repeated beside itself, with a gap of
// kBlockGap.
constexpr int kBlockGap = 30;
std::vector<Stand> PlaceColumns(Draft& draft, const std::vector<std::size_t>& columns, const Spread& spread,
                                int blocks = 1);
int RightOf(const std::vector<Stand>& stands);

// Labels stand at the bottom of their lines, `top` pixels below the band's top; answers where they end.
int LayLabels(Draft& draft, const std::vector<Stand>& stands, int top);

}  // namespace newobject
