// The compiled form of an object, which loads in a fraction of the time that its source takes. Only the
// engine that stored it can load it: others find that it isn't theirs and go back to the source.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/object/model.h"

namespace zve {

std::string storeCompiled(const Object& object);
bool isCompiledHere(std::string_view bytes);
// Loads what storeCompiled has made. False for damaged bytes.
bool loadCompiled(std::string_view bytes, Object& object);

}  // namespace zve
