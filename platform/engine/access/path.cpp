#include "engine/access/path.h"

#include <algorithm>
#include <charconv>
#include <iterator>

#include "engine/property/letter_case.h"

namespace zve {
namespace {

constexpr std::string_view kObjectPrefix = "zevoform.";
constexpr std::string_view kReservedNames[] = {"column", "zevoform", "data"};

struct SectionPath {
    std::string_view prefix;
    Section section;
};

constexpr SectionPath SECTION_PATHS[] = {
    {"table.", Section::TABLE},           {"detail.", Section::DETAIL},
    {"summary.", Section::SUMMARY},       {"footer.", Section::FOOTER},
    {"header.", Section::HEADER},         {"crosstab.", Section::CROSSTAB},
    {"htmltable.", Section::HTMLTABLE},   {"htmlgen.", Section::HTMLGEN},
    {"export.xml.", Section::EXPORT_XML}, {"import.xml.", Section::IMPORT_XML},
    {"export.pdf.", Section::EXPORT_PDF},
};

using Places = std::vector<Place>;

std::size_t indexOf(const Object& object, const Element& element) {
    return std::size_t(&element - object.elements.data());
}

Places at(const Object& object, const Element* element, Section section, PropertyId property) {
    if (!propertyRow(property, section)) return {};
    if (!element) return {{Place::Home::Missing, 0, section, property}};
    return {{Place::Home::Element, indexOf(object, *element), section, property}};
}

// "background.color": the layers behind and before all bands
Places layerPlaces(const Object& object, std::string_view path) {
    for (const Section layer : {Section::BACKGROUND, Section::FOREGROUND}) {
        const std::string_view name = keywordOf(layer);
        if (beginsWithName(path, name) && path.substr(name.size()).starts_with('.'))
            return at(object, object.first(layer), layer, findProperty(path.substr(name.size() + 1)));
    }
    return {};
}

// A number off the front of the text, with the character that must follow it; 0 without them.
int readLevel(std::string_view& text, char end) {
    int level = 0;
    const auto [next, problem] = std::from_chars(text.data(), text.data() + text.size(), level);
    if (problem != std::errc() || next == text.data() + text.size() || *next != end || level < 1) return 0;
    text.remove_prefix(std::size_t(next - text.data()) + 1);
    return level;
}

// "header[2].height" of several page headers
Places headerPlaces(const Object& object, std::string_view rest) {
    const int level = readLevel(rest, ']');
    const Element* band = object.band(Section::HEADER, level);
    if (level == 0 || !band || !rest.starts_with('.')) return {};
    return at(object, band, Section::HEADER, findProperty(rest.substr(1)));
}

// "header.2.color" and "trailer.2.color" are the bands of a group and stand in its section.
Places groupPlaces(const Object& object, std::string_view band, std::string_view rest) {
    const int level = readLevel(rest, '.');
    const Element* group = level ? object.group(level) : nullptr;
    if (!group) return {};
    return at(object, group, Section::GROUP, findProperty(std::string(band) + std::string(rest)));
}

Places objectPlaces(const Object& object, std::string_view rest) {
    const PropertyId property = findProperty(rest);
    if (propertyRow(property, Section::OBJECT))
        return at(object, object.first(Section::OBJECT), Section::OBJECT, property);
    if (propertyRow(property, Section::VIEW)) return {{Place::Home::View, 0, Section::VIEW, property}};
    if (sameName(rest, "sparse")) return at(object, object.first(Section::SPARSE), Section::SPARSE, "names");
    if (sameName(rest, "nest_arguments"))
        return at(object, object.first(Section::TABLE), Section::TABLE, "arguments");
    if (beginsWithName(rest, "header[")) return headerPlaces(object, rest.substr(7));
    for (std::string_view band : {"header.", "trailer."})
        if (beginsWithName(rest, band))
            if (Places places = groupPlaces(object, band, rest.substr(band.size())); !places.empty())
                return places;
    for (const SectionPath& path : SECTION_PATHS)
        if (beginsWithName(rest, path.prefix))
            return at(object, object.first(path.section), path.section,
                      findProperty(rest.substr(path.prefix.size())));
    return {};
}

Places columnPlaces(const Object& object, long number, PropertyId property) {
    if (!object.tableColumn(number) || !propertyRow(property, Section::TABLE_COLUMN)) return {};
    return {{Place::Home::TableColumn, std::size_t(number - 1), Section::TABLE_COLUMN, property}};
}

long numberOf(const Object& object, const Element& column) {
    return long(&column - object.first(Section::TABLE)->children.data()) + 1;
}

Places itemPlaces(const Object& object, const Element& item, PropertyId property) {
    if (item.section == Section::TABLE_COLUMN) return columnPlaces(object, numberOf(object, item), property);
    // A control without a name of its own goes by that of its column.
    const bool borrowsName = property == PropertyId("name") && !item.has("name");
    if (item.section == Section::COLUMN && (borrowsName || !propertyRow(property, Section::COLUMN)))
        return columnPlaces(object, item.number("id"), property);
    // All large objects share the client that the object names.
    const bool isClient =
        property == PropertyId("ole.client.class") || property == PropertyId("ole.client.name");
    if (item.section == Section::TABLEBLOB && isClient)
        return at(object, object.first(Section::OBJECT), Section::OBJECT, property);
    Places places = at(object, &item, item.section, property);
    // The column that brings a large object exists for its control alone, and goes by its name.
    if (item.section == Section::TABLEBLOB && property == PropertyId("name") && item.number("id") != 0)
        std::ranges::copy(columnPlaces(object, item.number("id"), property), std::back_inserter(places));
    return places;
}

}  // namespace

bool addressesObject(std::string_view path) {
    return beginsWithName(path, kObjectPrefix);
}

bool isReservedName(std::string_view name) {
    return std::ranges::any_of(kReservedNames,
                               [name](std::string_view reserved) { return sameName(reserved, name); });
}

Item findItem(const Object& object, std::string_view path) {
    const std::size_t dot = path.find('.');
    if (dot == std::string_view::npos) return {};
    const std::string_view name = path.substr(0, dot), rest = path.substr(dot + 1);
    if (name.starts_with('#')) {
        long number = 0;
        const auto [end, problem] = std::from_chars(name.data() + 1, name.data() + name.size(), number);
        if (problem != std::errc() || end != name.data() + name.size()) return {};
        const Element* control = object.columnControl(number);
        return {control ? control : object.tableColumn(number), rest};
    }
    if (const Element* control = object.control(name)) return {control, rest};
    return {object.tableColumn(object.columnNumber(name)), rest};
}

std::vector<Place> findPlaces(const Object& object, std::string_view path) {
    if (addressesObject(path)) return objectPlaces(object, path.substr(kObjectPrefix.size()));
    if (!path.starts_with("*.")) {
        const Item item = findItem(object, path);
        return item.element ? itemPlaces(object, *item.element, findProperty(item.rest))
                            : layerPlaces(object, path);
    }
    Places places;
    const PropertyId property = findProperty(path.substr(2));
    for (std::size_t i = 0; i < kSectionCount; ++i)
        if (isControl(Section(i)) && propertyRow(property, Section(i)))
            places.push_back({Place::Home::EachControl, 0, Section(i), property});
    return places;
}

const Element* elementAt(const Object& object, const Place& place) {
    switch (place.home) {
        case Place::Home::Element:
            return &object.elements[place.index];
        case Place::Home::TableColumn:
            return object.tableColumn(long(place.index) + 1);
        case Place::Home::View:
            return &object.view;
        case Place::Home::Missing:
        case Place::Home::EachControl:
            break;
    }
    return nullptr;
}

Element& needElementAt(Object& object, const Place& place) {
    switch (place.home) {
        case Place::Home::Element:
            return object.elements[place.index];
        case Place::Home::TableColumn:
            return object.first(Section::TABLE)->children[place.index];
        case Place::Home::View:
            return object.view;
        case Place::Home::Missing:
        case Place::Home::EachControl:
            break;
    }
    return object.need(place.section);
}

}  // namespace zve
