// Writes an object as source text that compiles into the same object again. Blanks and quotes are decided in
// spacing.h, the order of attributes in written_order.h.
#pragma once

#include <functional>
#include <string>

#include "engine/object/model.h"

namespace zve {

std::string writeObject(const Object& object);
// With other rows than its own: `writeRows` appends them where they belong, and may take away what is there.
void writeObject(const Object& object, std::string& out,
                 const std::function<void(std::string& out)>& writeRows);

}  // namespace zve
