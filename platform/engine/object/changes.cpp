#include "engine/object/changes.h"

#include <algorithm>

namespace zve {
namespace {

template <typename Given>
auto* find(Given& element, const Attribute& wanted) {
    const auto found = std::ranges::find_if(element.attributes, [&](const Attribute& attribute) {
        return attribute.property == wanted.property && attribute.index == wanted.index &&
               attribute.name() == wanted.name();
    });
    return found == element.attributes.end() ? nullptr : &*found;
}

bool says(const Element& element, const Attribute& attribute) {
    const Attribute* other = find(element, attribute);
    return other && other->value == attribute.value && other->expression == attribute.expression;
}

void remove(Element& element, std::size_t place) {
    element.attributes.erase(element.attributes.begin() + std::ptrdiff_t(place));
    for (Element& child : element.children)
        if (child.place > place) --child.place;
}

}  // namespace

Element withChanges(Element read, const Element& made, const Element& now) {
    for (const Attribute& gone : made.attributes) {
        if (find(now, gone)) continue;
        if (const Attribute* old = find(read, gone)) remove(read, std::size_t(old - read.attributes.data()));
    }
    for (const Attribute& attribute : now.attributes) {
        if (says(made, attribute)) continue;
        if (Attribute* old = find(read, attribute))
            *old = attribute;
        else
            read.attributes.push_back(attribute);
    }
    return read;
}

}  // namespace zve
