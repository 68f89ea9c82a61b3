// Lining controls up, making them equally large and spacing them: the first selected one is the model.
#pragma once

#include <optional>
#include <vector>

#include "painter/object/painter.h"

enum class PZV_ARRANGE { BEGINS, MIDDLES, ENDS, SIZES, GAPS };
enum class PZV_AXIS { ACROSS, DOWN };

// Arranges the selected controls, as one undo step. What would leave the surface or its band stays as it is.
void pzvArrangeSelected(PZV_PAINTER& painter, PZV_ARRANGE how, PZV_AXIS axis, std::optional<int> gap = {});
// Puts them level with the first one and, unless the gap is below 0, that many pixels behind each other.
void pzvLineUpSelected(PZV_PAINTER& painter, PZV_AXIS axis, int gap);

// From where to where controls reach along one axis.
struct PZV_EXTENT {
    int begin = 0;
    int end = 0;
    bool operator==(const PZV_EXTENT&) const = default;
};
// Without a gap of their own, GAPS takes that between the first two.
void pzvArrange(std::vector<PZV_EXTENT>& extents, PZV_ARRANGE how, std::optional<int> gap = {});
