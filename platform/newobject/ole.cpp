#include "newobject/newobject.h"
#include "newobject/styles.h"

void zveDressOle(zve::Element& control) {
    constexpr const char* kOnDoubleClick = "1";
    constexpr const char* kItsContent = "1";
    constexpr const char* kEmbeddedOrLinked = "2";
    constexpr const char* kByItself = "0";
    control.set("clientname", "untitled");
    control.set("activation", kOnDoubleClick);
    control.set("displaytype", kItsContent);
    control.set("contentsallowed", kEmbeddedOrLinked);
    control.set("linkupdateoptions", kByItself);
}

namespace newobject {

void LayOle(Draft& draft) {
    zve::Element& control = draft.control(zve::Section::OLE, "background", "ole_1", kWhole);
    control.set("sizetodisplay", "1");
    zveDressOle(control);
    LayNoBands(draft);
    SetProcessing(draft, Processing::Ole);
}

}  // namespace newobject
