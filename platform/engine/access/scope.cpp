#include "engine/access/scope.h"

#include <algorithm>

#include "engine/access/path.h"
#include "engine/expression/lexer.h"
#include "engine/iterator/lists.h"
#include "engine/object/column_type.h"
#include "engine/property/letter_case.h"

namespace zve {

std::string_view ObjectScope::expressionOf(const Element& computed) const {
    const auto supposed = supposed_.find(&computed);
    if (supposed != supposed_.end()) return supposed->second;
    return computed.value(computed.section == Section::COMPUTE ? PropertyId("expression")
                                                               : PropertyId("compute"));
}

void ObjectScope::suppose(const Element& computed, std::string expression) {
    supposed_[&computed] = std::move(expression);
    types_.clear();
}

std::optional<Reference> ObjectScope::findColumn(int number) const {
    const Element* column = object_.tableColumn(number);
    if (!column) return std::nullopt;
    const std::string_view expression = expressionOf(*column);
    if (expression.empty())
        return Reference{Reference::Kind::Column, number, columnType(column->value("type")).type};
    const Typed computed = typed(expression);
    if (computed.state == State::Circle) return std::nullopt;
    return Reference{Reference::Kind::Column, number, computed.type};
}

std::optional<Reference> ObjectScope::findName(std::string_view name) const {
    const Element* control = object_.control(name);
    if (control && control->section == Section::COLUMN) return findColumn(int(control->number("id")));
    if (const long number = object_.columnNumber(name)) return findColumn(int(number));
    if (!control || control->section != Section::COMPUTE) return findArgument(name);
    const Typed field = typed(expressionOf(*control));
    if (field.state >= State::Known && field.type == Type::None) return std::nullopt;
    return Reference{Reference::Kind::Computed, int(control - object_.elements.data()), field.type, false,
                     field.subtotalOf};
}

std::string ObjectScope::problemWith(std::string_view name) const {
    const Item item = findItem(object_, std::string(name) + ".");
    const Element* computed = item.element;
    if (computed && computed->section == Section::COLUMN)
        computed = object_.tableColumn(computed->number("id"));
    if (!computed || expressionOf(*computed).empty()) return {};
    const bool isCircle = typed(expressionOf(*computed)).state == State::Circle;
    return quotedForMessage(name) +
           (isCircle ? " is computed from itself." : " has an expression that is not valid.");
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
    return typed(expression).type;
}

ObjectScope::Typed ObjectScope::typed(std::string_view expression) const {
    Types::value_type& entry = *types_.try_emplace(std::string(expression)).first;
    if (entry.second.state >= State::Known) return entry.second;
    if (resolving_)
        wanted_.push_back(&entry);
    else
        resolve(entry);
    return entry.second;
}

// Computed fields may build on each other in long chains. So none is looked into from within another: what an
// expression lacks is resolved first, and then the expression again.
void ObjectScope::resolve(Types::value_type& expression) const {
    std::vector<Types::value_type*> open{&expression};
    resolving_ = true;
    while (!open.empty()) {
        auto& [text, typed] = *open.back();
        if (typed.state >= State::Known) {
            open.pop_back();
            continue;
        }
        typed.state = State::Begun;
        wanted_.clear();
        std::string error;
        const std::optional<Expression> compiled = Expression::compile(text, *this, error);
        if (wanted_.empty())
            typed = compiled ? Typed{State::Known, compiled->type(), compiled->subtotalOf()}
                             : Typed{State::Known};
        for (Types::value_type* wanted : wanted_) {
            if (wanted->second.state != State::Begun) {
                open.push_back(wanted);
                continue;
            }
            for (auto member = std::ranges::find(open, wanted); member != open.end(); ++member)
                if ((*member)->second.state == State::Begun) (*member)->second.state = State::Circle;
        }
    }
    resolving_ = false;
}

}  // namespace zve
