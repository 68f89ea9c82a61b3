#include "engine/object/model.h"
#include "engine/property/letter_case.h"

namespace zve {
namespace {

template <typename Elements, typename Wanted>
auto* find(Elements& elements, Wanted wanted) {
    for (auto& element : elements)
        if (wanted(element)) return &element;
    return decltype(&elements.front())(nullptr);
}

}  // namespace

const Element* Object::first(Section section) const {
    return find(elements, [&](const Element& element) { return element.section == section; });
}

Element* Object::first(Section section) {
    return find(elements, [&](const Element& element) { return element.section == section; });
}

Element& Object::need(Section section) {
    if (Element* found = first(section)) return *found;
    return elements.emplace_back(section);
}

const Element* Object::band(Section section, int level) const {
    return find(elements,
                [&](const Element& element) { return element.section == section && element.level == level; });
}

const Element* Object::group(int level) const {
    return find(elements, [&](const Element& element) {
        return element.section == Section::GROUP && element.number("level") == level;
    });
}

const Element* Object::tableColumn(long number) const {
    const Element* table = first(Section::TABLE);
    return table && number >= 1 && std::size_t(number) <= table->children.size()
               ? &table->children[number - 1]
               : nullptr;
}

std::size_t Object::tableColumnCount() const {
    const Element* table = first(Section::TABLE);
    return table ? table->children.size() : 0;
}

const Element* Object::control(std::string_view name) const {
    indexNames();
    const auto found = byName_.find(lowerCase(name));
    return found == byName_.end() ? nullptr : &elements[found->second];
}

const Element* Object::columnControl(long number) const {
    indexNames();
    const auto found = byColumn_.find(number);
    return found == byColumn_.end() ? nullptr : &elements[found->second];
}

void Object::indexNames() const {
    if (indexed_) return;
    byName_.clear();
    byColumn_.clear();
    for (std::size_t i = 0; i < elements.size(); ++i) {
        const Element& element = elements[i];
        if (!isControl(element.section)) continue;
        std::string_view name = element.value("name");
        if (element.section == Section::COLUMN) {
            const long number = element.number("id");
            byColumn_.emplace(number, i);
            const Element* column = tableColumn(number);
            if (name.empty() && column) name = column->value("name");
        }
        if (!name.empty()) byName_.emplace(lowerCase(name), i);
    }
    indexed_ = true;
}

}  // namespace zve
