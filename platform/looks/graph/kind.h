// What the types of graphs have in common, and what not.
#pragma once

namespace looks::graph {

struct Kind {
    enum Form { Area, Bars, Lines, Points, Pie };
    Form form = Bars;
    bool isLying = false;
    bool isStacked = false;
    bool isSolid = false;  // its bars are boxes side by side
    bool isDeep = false;   // its series stand behind each other

    // Whether its values are as high as they are large.
    bool hasBase() const { return form == Bars || form == Area; }
};
Kind KindOf(int type);

}  // namespace looks::graph
