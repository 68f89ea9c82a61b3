// What long work asks again and again. It may let messages through, so that anything may have changed
// afterwards; false ends the work.
#pragma once

#include <functional>

namespace control {

using MayGoOn = std::function<bool()>;
using GoesOn = std::function<bool(long part, long whole)>;  // of the rows, or of the bytes of a file

}  // namespace control
