#include "engine/source/written_order.h"

#include <algorithm>

#include "engine/iterator/edit_style.h"
#include "engine/property/table.h"

namespace zve {
namespace {

struct Key {
    std::string_view name;
    bool isAlways;
    std::string_view usual;
};
Key nextKey(std::string_view& keys) {
    const std::string_view key = keys.substr(0, keys.find(' '));
    keys.remove_prefix(key.size() + 1);
    const std::size_t mark = std::min(key.find('!'), key.size());
    const bool isAlways = mark < key.size();
    return {key.substr(0, mark), isAlways, key.substr(mark + isAlways)};
}

// Unknown attributes and those without a place of their own stand behind all others.
using Rank = std::pair<std::size_t, std::uint16_t>;
Rank rankOf(PropertyId property, std::string_view keys) {
    Rank rank{keys.size(), property.row};
    if (!property.known()) return rank;
    const std::string_view name = nameOf(property);
    for (std::string_view rest = keys; !rest.empty();) {
        const std::size_t place = keys.size() - rest.size();
        const Key key = nextKey(rest);
        if (key.name == name) return {place, property.row};
        if (key.name.ends_with('.') && name.starts_with(key.name)) rank.first = place;
    }
    return rank;
}

bool hasEditStyle(const Element& element, std::uint32_t style) {
    return std::ranges::any_of(element.attributes, [style](const Attribute& attribute) {
        return editStyleOf(attribute.property) == style;
    });
}

void addUsual(Element& element, std::string_view keys) {
    while (!keys.empty()) {
        const Key key = nextKey(keys);
        const PropertyId property = key.isAlways ? findProperty(key.name) : PropertyId();
        if (!property.known() || element.has(property)) continue;
        const std::uint32_t style = element.section == Section::COLUMN ? editStyleOf(property) : 0;
        if (style && !hasEditStyle(element, style)) continue;
        const std::string_view usual = key.usual.empty() ? element.value(property) : key.usual;
        const ValueKind kind = propertyRow(property, element.section)->kind;
        const bool needsValue = kind == ValueKind::WORD || kind == ValueKind::LIST;
        if (!usual.empty() || !needsValue) element.set(property, std::string(usual));
    }
}

}  // namespace

Attribute& addAttribute(Element& element, PropertyId property) {
    const std::string_view keys = writtenOrder(element.section);
    const Rank rank = rankOf(property, keys);
    std::size_t place = element.attributes.size();
    while (place > 0 && rankOf(element.attributes[place - 1].property, keys) > rank) --place;
    const bool isBeforeChildren = rank < rankOf("column", keys);
    for (Element& child : element.children) child.place += child.place + isBeforeChildren > place;
    Attribute& added = *element.attributes.emplace(element.attributes.begin() + std::ptrdiff_t(place));
    added.property = property;
    return added;
}

bool isAlwaysWritten(Section section, PropertyId property) {
    for (std::string_view keys = writtenOrder(section); !keys.empty();)
        if (const Key key = nextKey(keys); key.name == nameOf(property)) return key.isAlways;
    return false;
}

void addUsualAttributes(Element& element) {
    addUsual(element, writtenOrder(element.section));
}

void completeInRichText(Element& element) {
    const std::string_view keys = writtenOrderInRichText(element.section);
    addUsual(element, keys);
    std::ranges::stable_sort(element.attributes, {},
                             [keys](const Attribute& attribute) { return rankOf(attribute.property, keys); });
}

}  // namespace zve
