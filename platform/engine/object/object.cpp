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

// Asked for with every column control, so it must not be searched each time.
const Element* Object::table() const {
    if (tablePlace_ < elements.size() && elements[tablePlace_].section == Section::TABLE)
        return &elements[tablePlace_];
    if (withoutTable_ == elements.size()) return nullptr;
    const Element* table = first(Section::TABLE);
    if (table)
        tablePlace_ = std::size_t(table - elements.data());
    else
        withoutTable_ = elements.size();
    return table;
}

const Element* Object::tableColumn(long number) const {
    const Element* table = this->table();
    return table && number >= 1 && std::size_t(number) <= table->children.size()
               ? &table->children[number - 1]
               : nullptr;
}

std::size_t Object::tableColumnCount() const {
    const Element* table = this->table();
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

long Object::columnNumber(std::string_view name) const {
    indexNames();
    const auto found = columnNumbers_.find(lowerCase(name));
    return found == columnNumbers_.end() ? 0 : found->second;
}

std::string_view Object::nameOfControl(const Element& control) const {
    const std::string_view name = control.value("name");
    if (!name.empty() || control.section != Section::COLUMN) return name;
    const Element* column = tableColumn(control.number("id"));
    return column ? column->value("name") : name;
}

void Object::indexNames() const {
    if (indexed_) return;
    byName_.clear();
    byColumn_.clear();
    columnNumbers_.clear();
    for (std::size_t i = 0; i < elements.size(); ++i) {
        const Element& element = elements[i];
        if (!isControl(element.section)) continue;
        if (element.section == Section::COLUMN) byColumn_.emplace(element.number("id"), i);
        const std::string_view name = nameOfControl(element);
        if (!name.empty()) byName_.emplace(lowerCase(name), i);
    }
    for (std::size_t number = 1; number <= tableColumnCount(); ++number) {
        const std::string_view name = tableColumn(long(number))->value("name");
        if (!name.empty()) columnNumbers_.emplace(lowerCase(name), long(number));
    }
    indexBaseNames();
    indexed_ = true;
}

// With several rows side by side a column has a control for each, such as pay_1 and pay_2. It is also called
// by what they have in common.
void Object::indexBaseNames() const {
    const Element* header = first(Section::OBJECT);
    if (!header || header->number("rows_per_detail") < 2) return;
    for (const Element& element : elements) {
        if (element.section != Section::COLUMN) continue;
        const std::string_view name = nameOfControl(element);
        const std::size_t last = name.find_last_not_of("0123456789");
        if (last != std::string_view::npos && last > 0 && last + 1 < name.size())
            columnNumbers_.emplace(lowerCase(name.substr(0, last)), element.number("id"));
    }
}

}  // namespace zve
