#include "newobject/styles.h"

namespace newobject {

void LayOle(Draft& draft) {
    draft.control(zve::Section::OLE, "background", "ole_1", kWhole).set("sizetodisplay", "1");
    LayNoBands(draft);
    SetProcessing(draft, Processing::Ole);
}

}  // namespace newobject
