// Countries and programs put narrow blanks, raised strokes, long minus signs and marks of direction where
// people type plain signs or nothing: here they become what people type.
#pragma once

#include <string>
#include <string_view>

namespace zve {

std::string withPlainSigns(std::string_view text);

}  // namespace zve
