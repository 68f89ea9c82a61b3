#include "engine/access/scope.h"

#include <algorithm>

#include "engine/iterator/lists.h"
#include "engine/object/column_type.h"
#include "engine/property/letter_case.h"

namespace zve {
namespace {

// Computed fields may use each other. Beyond this depth they are taken for a circle.
constexpr int DEEPEST_FIELD = 50;

}  // namespace

std::optional<Reference> ObjectScope::findColumn(int number) const {
    const Element* column = object_.tableColumn(number);
    if (!column) return std::nullopt;
    const Type type =
        column->has("compute") ? typeOf(column->value("compute")) : columnType(column->value("type")).type;
    return Reference{Reference::Kind::Column, number, type};
}

std::optional<Reference> ObjectScope::findName(std::string_view name) const {
    const Element* control = object_.control(name);
    if (control && control->section == Section::COLUMN) return findColumn(int(control->number("id")));
    if (control && control->section == Section::COMPUTE) {
        const Type type = typeOf(control->value("expression"));
        if (type == Type::None) return std::nullopt;
        return Reference{Reference::Kind::Computed, int(control - object_.elements.data()), type};
    }
    if (const long number = object_.columnNumber(name)) return findColumn(int(number));
    return findArgument(name);
}

std::optional<Reference> ObjectScope::findArgument(std::string_view name) const {
    const Element* table = object_.first(Section::TABLE);
    if (!table || !table->has("arguments")) return std::nullopt;
    const PZV_ARGLIST arguments = parseArguments(table->value("arguments"));
    for (std::size_t i = 0; i < arguments.entries.size(); ++i) {
        const PZV_ARGLIST::Entry& entry = arguments.entries[i];
        if (entry.type != 0 && lowerCase(entry.name) == name) return argumentReference(entry.type, int(i));
    }
    return std::nullopt;
}

int ObjectScope::groupCount() const {
    return int(std::count_if(object_.elements.begin(), object_.elements.end(),
                             [](const Element& element) { return element.section == Section::GROUP; }));
}

Type ObjectScope::typeOf(std::string_view expression) const {
    const auto [known, isNew] = types_.try_emplace(std::string(expression), Type::None);
    if (!isNew || depth_ >= DEEPEST_FIELD) return known->second;
    Type& type = known->second;
    ++depth_;
    std::string error;
    if (const std::optional<Expression> compiled = Expression::compile(expression, *this, error))
        type = compiled->type();
    --depth_;
    return type;
}

}  // namespace zve
