// The sizes, character sets and other choices that rows for fonts offer.
#pragma once

#include "host/propertyview/descriptor.h"

namespace host {

// `name` is the part of the font, as descriptors call it.
void ReadFontField(std::string_view name, Descriptor& result);

}  // namespace host
