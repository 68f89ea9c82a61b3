#pragma once

#include "engine/iterator/iterator.h"

namespace zve {

ZVE_XMLTEMPLATE readTemplate(const Element& item);

}  // namespace zve
