// The room in which a graph's values stand. Its front is seen straight on, so that values can be compared;
// what lies behind it goes aside and up, as the graph is turned.
#pragma once

#include "looks/graph/texts.h"

namespace looks::graph {

// Shares of the room, from 0 to 1.
struct Spot {
    double category = 0;
    double value = 0;
    double depth = 0;  // 0: at the front
};

class Space {
  public:
    // Lying: the values run to the right, and the categories down. The depth is in pixels.
    Space(const ZVE_GRAPH& graph, const Box& room, bool isLying, double depth);

    POINTF at(const Spot& spot) const;
    POINTF at(double x, double y, double depth) const;  // to the right, up, and back
    const Box& front() const { return front_; }
    double categoryLength() const { return isLying_ ? front_.height() : front_.width(); }
    bool isFlat() const { return aside_ == 0 && up_ == 0; }
    bool goesRight() const { return aside_ >= 0; }  // with the depth
    // Where the marks to the left of everything stand.
    double leftDepth() const { return goesRight() ? 0 : 1; }

  private:
    Box front_;
    bool isLying_;
    double aside_ = 0;
    double up_ = 0;
    double shrink_ = 0;  // of the back, by the perspective
};

}  // namespace looks::graph
