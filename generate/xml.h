// An object as an XML document, for other programs to read.
#pragma once

#include "engine/object/model.h"

std::string pzvWriteXml(const zve::Object& object);
