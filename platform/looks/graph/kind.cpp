/*
 * Translates the type number of a graph into the traits by which the layout chooses its steps.
 */
#include "looks/graph/kind.h"

#include <iterator>

namespace looks::graph {

Kind KindOf(int type) {
    using enum Kind::Form;
    // Names for the flags, which are given by position and so must keep the order of Kind's
    // members.
    constexpr bool kLying = true, kStacked = true, kSolid = true, kDeep = true;
    // The index is the type number, so entries must not be moved: 4 is lying stacked bars.
    constexpr Kind kKinds[] = {
        {Area},
        {Bars, kLying},
        {Bars, kLying, false, false, kDeep},
        {Bars, kLying, false, kSolid},
        {Bars, kLying, kStacked},
        {Bars, kLying, kStacked, kSolid},
        {Bars},
        {Bars, false, false, false, kDeep},
        {Bars, false, false, kSolid},
        {Bars, false, kStacked},
        {Bars, false, kStacked, kSolid},
        {Lines},
        {Pie},
        {Points},
        {Pie, false, false, kSolid},
        {Area, false, false, false, kDeep},
        {Lines, false, false, false, kDeep},
    };
    // Unknown numbers become plain upright bars.
    return type >= 0 && type < static_cast<int>(std::size(kKinds)) ? kKinds[type] : Kind();
}

}  // namespace looks::graph
