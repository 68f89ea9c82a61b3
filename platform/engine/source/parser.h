// Reads an object's source text, and says what is wrong with it and in which line. Its words: scanner.h.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/object/model.h"

namespace zve {

struct SourceError {
    std::string text;
    int line = 0;  // from 1
};

// Reads the source of a whole object. False: it has none, and the error tells why.
bool parseObject(std::string_view source, Object& object, SourceError& error);

// Reads sections alone, as the text that asks for a new object has them.
bool parseSections(std::string_view source, std::vector<Element>& sections, SourceError& error);

// One entry of a list such as by=("a", "b") or arguments=(("name", string)).
struct ListEntry {
    std::string key;    // of key=value
    std::string value;  // unescaped; an inner list keeps its parentheses
    bool isList = false;
};

// The entries of one level, the outer parentheses taken off.
std::vector<ListEntry> listEntries(std::string_view list);

}  // namespace zve
