#pragma once

#include <string>

#include "engine/object/model.h"

namespace zve {

// The object as source text that compiles into the same object again.
std::string writeObject(const Object& object);

}  // namespace zve
