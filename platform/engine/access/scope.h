#pragma once

#include <unordered_map>

#include "engine/expression/expression.h"
#include "engine/object/model.h"

namespace zve {

// The names that expressions of an object may use. The index of a reference is the number of the table's
// column from 1, the place of the argument from 0, or the place of the computed field among the elements.
class ObjectScope : public Scope {
  public:
    explicit ObjectScope(const ZVE_OBJECT& object) : object_(object.object) {}

    std::optional<Reference> findName(std::string_view name) const override;
    std::optional<Reference> findColumn(int number) const override;
    int groupCount() const override;

    // None when the text is no valid expression.
    Type typeOf(std::string_view expression) const;

  private:
    std::optional<Reference> findArgument(std::string_view name) const;

    const Object& object_;
    mutable std::unordered_map<std::string, Type> types_;
    mutable int depth_ = 0;
};

}  // namespace zve
