#pragma once

#include <string>
#include <string_view>

namespace zve {

// Countries and programs put narrow blanks, raised strokes, long minus signs and marks of direction where
// people type plain signs or nothing.
std::string withPlainSigns(std::string_view text);

}  // namespace zve
