// Lining controls up, making them equally large and spacing them: the first selected one is the model.
#pragma once

#include <vector>

#include "painter/object/painter.h"

enum class PZV_ARRANGE { BEGINS, MIDDLES, ENDS, SIZES, GAPS };
enum class PZV_AXIS { ACROSS, DOWN };

// Arranges the selected controls, as one undo step. What would leave the surface or its band stays as it is.
void pzvArrangeSelected(PZV_PAINTER& painter, PZV_ARRANGE how, PZV_AXIS axis);

// From where to where controls reach along one axis.
struct PZV_EXTENT {
    int begin = 0;
    int end = 0;
    bool operator==(const PZV_EXTENT&) const = default;
};
void pzvArrange(std::vector<PZV_EXTENT>& extents, PZV_ARRANGE how);
