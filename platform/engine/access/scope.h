// Which names the expressions of an object may use, and of what type each is: its columns first, then its
// computed fields, then its arguments.
#pragma once

#include <unordered_map>

#include "engine/expression/expression.h"
#include "engine/object/model.h"

namespace zve {

// The index of a reference is the number of the table's column from 1, the place of the argument from 0, or
// the place of the computed field among the elements.
class ObjectScope : public Scope {
  public:
    explicit ObjectScope(const ZVE_OBJECT& object) : object_(object.object) {}

    std::optional<Reference> findName(std::string_view name) const override;
    std::optional<Reference> findColumn(int number) const override;
    int groupCount() const override;
    std::string problemWith(std::string_view name) const override;

    // None when the text is no valid expression.
    Type typeOf(std::string_view expression) const;

    // From now on the scope answers as if a computed field or column had this expression.
    void suppose(const Element& computed, std::string expression);

  private:
    enum class State { New, Begun, Known, Circle };
    struct Typed {
        State state = State::New;
        Type type = Type::None;
        int subtotalOf = 0;
    };
    using Types = std::unordered_map<std::string, Typed>;

    std::string_view expressionOf(const Element& computed) const;
    Typed typed(std::string_view expression) const;
    void resolve(Types::value_type& expression) const;
    std::optional<Reference> findArgument(std::string_view name) const;

    const Object& object_;
    std::unordered_map<const Element*, std::string> supposed_;
    mutable Types types_;
    mutable bool resolving_ = false;
    mutable std::vector<Types::value_type*> wanted_;  // what the expression being resolved builds on
};

}  // namespace zve
