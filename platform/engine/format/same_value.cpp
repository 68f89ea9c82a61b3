#include "engine/format/same_value.h"

#include <functional>

namespace zve {

std::size_t SameValue::operator()(const Value& value) const {
    if (const auto* text = std::get_if<std::string>(&value)) return std::hash<std::string>()(*text);
    if (const auto number = toDouble(value)) return std::hash<double>()(*number);
    return std::hash<std::string>()(plainText(value));
}

bool SameValue::operator()(const Value& left, const Value& right) const {
    if (isNull(left) || isNull(right)) return isNull(left) && isNull(right);
    return compare(left, right) == std::strong_ordering::equal;
}

}  // namespace zve
