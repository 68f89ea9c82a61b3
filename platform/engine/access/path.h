// What "emp_name.x", "#2.x" or "zevoform.table.filter" means: which property, and of which control, band or
// column.
#pragma once

#include <string_view>
#include <vector>

#include "engine/object/model.h"

namespace zve {

// Where a property of an object has its home.
struct Place {
    enum class Home : std::uint8_t {
        Element,      // the element at the index
        TableColumn,  // the index counts the columns from 0
        Missing,      // a section that the object doesn't have yet
        View,
        EachControl,  // of the section
    };
    Home home = Home::Element;
    std::size_t index = 0;
    Section section = Section::UNKNOWN;  // of the element
    PropertyId property;

    bool operator==(const Place&) const = default;
    const PropertyRow& row() const { return *propertyRow(property, section); }
};

// An element of an object and the part of a path that is left over for it.
struct Item {
    const Element* element = nullptr;  // null: nothing has this name
    std::string_view rest;
};

// "emp_name.x" and "#2.x", where a column of the table answers when no control has the name.
Item findItem(const Object& object, std::string_view path);

bool addressesObject(std::string_view path);  // "zevoform.…"
bool isReservedName(std::string_view name);   // means something else than a control

// The places that a path means: none when it is invalid, and mostly one. "*.property" has one for each kind
// of control, and the name of a large object stands with its column too.
std::vector<Place> findPlaces(const Object& object, std::string_view path);

const Element* elementAt(const Object& object, const Place& place);
Element& needElementAt(Object& object, const Place& place);

}  // namespace zve
