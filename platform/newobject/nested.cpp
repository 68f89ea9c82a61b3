// Reports below each other in one object.
#include <algorithm>

#include "newobject/styles.h"

namespace newobject {

using zve::Element;
using zve::Section;

// What is asked for says how each of them stands, in pixels.
void LayNested(Draft& draft) {
    int end = 0;
    for (const Element* asked : draft.allAsked(Section::REPORT)) {
        const auto pixels = [asked](zve::PropertyId measure) {
            return static_cast<int>(asked->number(measure));
        };
        const Box box{pixels("x"), pixels("y"), pixels("width"), pixels("height")};
        Element& report = draft.control(Section::REPORT, "detail", std::string(asked->value("name")), box);
        for (const zve::Attribute& attribute : asked->attributes)
            if (!report.has(attribute.property)) report.set(attribute.property, attribute.value);
        end = std::max(end, box.y + box.height);
    }
    draft.band(Section::HEADER, 0);
    draft.band(Section::SUMMARY, 0);
    draft.band(Section::FOOTER, 0);
    draft.band(Section::DETAIL, end).set("height.autosize", "yes");
    SetProcessing(draft, Processing::Composite);
}

}  // namespace newobject
