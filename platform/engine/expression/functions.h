// The functions that people can use in expressions, and the aggregates, such as sum: each is a row in
// functions.cpp, with what it takes and gives.
#pragma once

#include <span>
#include <string_view>

#include "engine/expression/expression.h"

namespace zve {

enum class AggregateKind : std::uint8_t;

struct FunctionCall {
    const RowSource& rows;
    long row;
    std::span<const Value> arguments;
};

struct Function {
    std::string_view name;       // as it is shown; found in any letter case
    std::string_view arguments;  // a letter each: s text, n number, d date, t time, x anything; "?" before
                                 // the optional ones
    Type result;                 // None: that of the first argument
    std::string_view hint;       // names of the arguments for the list of functions
    Value (*call)(const FunctionCall&);
    enum Traits { Plain, TakesNull, ChangesByItself, CountsRows } traits = Plain;
};

std::span<const Function> functions();

struct AggregateFunction {
    std::string_view name;
    AggregateKind kind;
    bool numbersOnly;
};
std::span<const AggregateFunction> aggregateFunctions();

}  // namespace zve
