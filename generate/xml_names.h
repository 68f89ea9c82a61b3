// What sections, keys and codes of the object language are called in XML.
#pragma once

#include <string_view>

#include "engine/property/table.h"

namespace xml_names {

// A rich text's bands and fields have names of their own.
std::string_view elementOf(zve::Section section, bool isRichText);

// Keys with such a beginning stand in an element of their own, without it. Null: the key stands by itself.
struct Family {
    std::string_view prefix;
    std::string_view element;
};
const Family* familyOf(std::string_view key);
// Likewise "edit." and its like, of which a column has one.
std::string_view editStyleOf(std::string_view key);

// The word for a code of a graph, by the last part of its key; empty for a plain number.
std::string_view graphWord(std::string_view key, std::string_view code);

}  // namespace xml_names
