#include <algorithm>

#include "engine/iterator/iterator.h"
#include "engine/object/model.h"

namespace {

using namespace zve;

// How many units an inch has, for each units code. The object's own unit is 7/32 of a pixel wide.
constexpr double kUnitsOfAnInch[] = {96 * 32 / 7.0, 96, 1000, 2540};

}  // namespace

int zveGetObjectWidth(const ZVE_OBJECT* object) {
    long right = 0;
    for (const Element& element : object->object.elements) {
        if (element.section == Section::LINE)
            right = std::max({right, element.number("x1"), element.number("x2")});
        else if (isControl(element.section))
            right = std::max(right, element.number("x") + element.number("width"));
    }
    const Element* header = object->object.first(Section::OBJECT);
    const long units = header->number("units");
    const bool isKnown = units >= 0 && units < long(std::size(kUnitsOfAnInch));
    return int(std::min(right * 96 / kUnitsOfAnInch[isKnown ? units : 0] + 0.5, 1e9));
}
