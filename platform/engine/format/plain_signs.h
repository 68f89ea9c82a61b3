// Countries and programs put narrow blanks, raised strokes, long minus signs and marks of direction where
// people type plain signs or nothing: here they become what people type. Keyboards of many scripts have
// digits of their own, and two signs for what the user's point and separator are in numbers.
#pragma once

#include <string>
#include <string_view>

namespace zve {

std::string withPlainSigns(std::string_view text);
// Of a digit, or a sign within numbers; what is neither stays.
char32_t plainInNumber(char32_t character);

}  // namespace zve
