/*
 * Turns shares of a graph's room into pixels, with a depth that leads aside and up. The
 * constructor first takes the space for the depth from the room, and what remains is the front.
 * Each spot is then set on that front and moved towards the back.
 */
#include "looks/graph/space.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace looks::graph {

Space::Space(const ZVE_GRAPH& graph, const Box& room, bool isLying, double depth)
    : front_(room), isLying_(isLying) {
    if (depth <= 0) return;
    constexpr double kDegree = std::numbers::pi / 180;
    constexpr double kMost = 0.4;  // of the room
    const double aside = -std::sin(std::clamp(graph.rotation, -90, 90) * kDegree) * depth;
    const double up = std::sin(std::clamp(graph.elevation, 0, 90) * kDegree) * depth;
    aside_ = std::clamp(aside, -kMost * room.width(), kMost * room.width());
    up_ = std::min(up, kMost * room.height());
    // Uses the room as it was given, not the front, which shrinks only below.
    shrink_ = std::clamp(graph.perspective, 0, 100) / 400.0 * depth / std::max(room.width(), depth);
    (goesRight() ? front_.right : front_.left) -= aside_;
    front_.top += up_;
}

POINTF Space::at(const Spot& spot) const {
    return isLying_ ? at(spot.value, 1 - spot.category, spot.depth)
                    : at(spot.category, spot.value, spot.depth);
}

POINTF Space::at(double x, double y, double depth) const {
    POINTF point{front_.left + x * front_.width(), front_.bottom - y * front_.height()};
    if (isFlat()) return point;
    // Equal steps into the depth look smaller and smaller.
    const double shrunk = 1 - shrink_;
    // Half the depth with a shrink of 0.25 becomes 0.5 / 0.875, or 0.57 of the way; 0 and 1 stay.
    depth /= depth + (1 - depth) * shrunk;
    const POINTF middle = front_.middle();
    point.x += depth * (aside_ - (point.x - middle.x) * shrink_);
    point.y -= depth * (up_ + (point.y - middle.y) * shrink_);
    return point;
}

}  // namespace looks::graph
