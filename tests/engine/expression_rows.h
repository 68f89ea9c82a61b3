#pragma once
// Five employees in two groups, for tests of expressions.

#include <array>
#include <map>
#include <string>

#include "engine/expression/expression.h"

namespace expression_test {

using namespace zve;

class Employees : public Scope, public RowSource {
  public:
    std::optional<Reference> findName(std::string_view name) const override {
        constexpr std::array<std::string_view, 7> kNames = {"id",   "name", "salary", "hired",
                                                            "dept", "rate", "größe"};
        for (int i = 0; i < 7; ++i)
            if (kNames[static_cast<std::size_t>(i)] == name) return findColumn(i + 1);
        if (name == "min_salary") return Reference{Reference::Kind::Argument, 0, Type::Number};
        if (name == "wanted") return Reference{Reference::Kind::Argument, 1, Type::Number, true};
        return std::nullopt;
    }
    std::optional<Reference> findColumn(int number) const override {
        constexpr std::array kTypes = {Type::Long, Type::String, Type::Decimal, Type::Date,
                                       Type::Long, Type::Number, Type::Long};
        if (number < 1 || number > 7) return std::nullopt;
        return Reference{Reference::Kind::Column, number, kTypes[static_cast<std::size_t>(number) - 1]};
    }
    int groupCount() const override { return 1; }

    long rowCount() const override { return 5; }
    Value value(const Reference& reference, long row) const override {
        if (reference.kind == Reference::Kind::Argument) {
            if (!reference.isList) return 2000.0;
            return std::make_shared<const ValueList>(ValueList{{std::int64_t{2}, std::int64_t{5}}});
        }
        const auto i = static_cast<std::size_t>(row) - 1;
        switch (reference.index) {
            case 1:
            case 7:
                return std::int64_t{row};
            case 2:
                return std::array{"Ann", "Bob", "Zoë", "Dan", "Eve"}[i];
            case 3:
                return row == 4 ? Value()
                                : Value(Decimal{std::array{100010, 200020, 300030, 0, 100010}[i], 2});
            case 4:
                return Date{2024, 2, static_cast<std::uint8_t>(25 + row - 1)};
            case 5:
                return std::int64_t{row <= 2 ? 1 : 2};
            default:
                return 0.1 * static_cast<double>(row);
        }
    }
    RowRange groupRows(int, long row) const override { return row <= 2 ? RowRange{1, 2} : RowRange{3, 5}; }
    RowRange pageRows(long row) const override { return row <= 3 ? RowRange{1, 3} : RowRange{4, 5}; }
    PagePosition pagePosition(long row) const override { return {row <= 3 ? 1 : 2, 2, 1, 1}; }
    std::string editText() const override { return "12.5"; }
};

}  // namespace expression_test
