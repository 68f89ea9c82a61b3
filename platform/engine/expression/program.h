// The compiled form of an expression: instructions for a small stack machine, which evaluator.cpp runs.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/expression/expression.h"
#include "engine/expression/functions.h"

namespace zve {

enum class Op : std::uint8_t {
    Constant,   // push constants[a], which the text has at b
    Reference,  // push the value of references[a]
    Call,       // functions()[a] with b arguments
    Aggregate,  // push aggregates[a] and go on behind its argument
    End,        // of an aggregate's argument or of the program
    Convert,    // the text that lies b below the top becomes a value of type a, where it is a text
    Negate,
    Not,
    Plus,
    Join,  // as texts; a: what the sides are
    Minus,
    Multiply,
    Divide,
    Power,
    Equal,
    NotEqual,
    Less,
    LessEqual,
    Greater,
    GreaterEqual,
    Like,
    In,           // is the value among the a values above it
    SkipIfFalse,  // "and": keeps a false and jumps to a
    SkipIfTrue,   // "or"
    And,
    Or,
    Jump,
    JumpUnlessTrue,  // drops the condition
    Duplicate,
    Drop,
};

struct Instruction {
    Op op;
    std::uint32_t a = 0;
    std::uint32_t b = 0;
};

// Of a text that is joined, in its instruction. Scripts of web pages know the numbers, too.
constexpr std::uint32_t kLeftIsFixed = 1, kRightIsFixed = 2, kLeftSaysWords = 4;

enum class AggregateKind : std::uint8_t {
    Average,
    Count,
    First,
    Last,
    Maximum,
    Median,
    Minimum,
    Mode,
    Deviation,
    PopulationDeviation,
    Sum,
    Variance,
    PopulationVariance
};
enum class AggregateRange : std::uint8_t { All, Page, Group };

struct AggregateCall {
    AggregateKind kind;
    AggregateRange range = AggregateRange::All;
    int group = 0;
    std::uint32_t begin = 0;  // the argument's instructions
    std::uint32_t end = 0;
    int subtotalOf = 0;  // the group, where the argument is nothing but its subtotal
};

// A text of the expression that is read as a value of another type.
struct ReadText {
    std::size_t begin = 0;
    Type type = Type::None;
};

// A date with a time that is compared with a day, where its time matters: places in the text.
struct TimedDay {
    std::size_t begin = 0, end = 0;
    std::size_t comparisonBegin = 0, comparisonEnd = 0;
};

struct Program {
    std::vector<Instruction> code;
    std::vector<ReadText> readTexts;
    std::vector<TimedDay> timedDays;
    std::vector<Value> constants;
    std::vector<Reference> references;
    std::vector<AggregateCall> aggregates;
    Type type = Type::None;
    int subtotalOf = 0;            // the group, where the program is nothing but its subtotal
    std::size_t callEnd = 0;       // of the outermost function that the program begins with
    bool changesByItself = false;  // uses the clock, the text being edited or the page being placed
    bool countsRows = false;
};

}  // namespace zve
