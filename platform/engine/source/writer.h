#pragma once

#include <functional>
#include <string>

#include "engine/object/model.h"

namespace zve {

// The object as source text that compiles into the same object again.
std::string writeObject(const Object& object);
// With other rows than its own: `writeRows` appends them where they belong, and may take away what is there.
void writeObject(const Object& object, std::string& out,
                 const std::function<void(std::string& out)>& writeRows);

}  // namespace zve
