// An object's templates for XML, as its source keeps them. What they make of the rows: control/output/xml.h.
#pragma once

#include "engine/iterator/iterator.h"

namespace zve {

ZVE_XMLTEMPLATE readTemplate(const Element& item);

}  // namespace zve
