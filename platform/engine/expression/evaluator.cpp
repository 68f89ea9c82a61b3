#include <algorithm>
#include <cmath>

#include "engine/expression/aggregate.h"
#include "engine/expression/expression.h"
#include "engine/expression/program.h"
#include "engine/expression/text_functions.h"
#include "engine/format/calendar.h"
#include "engine/format/display_format.h"
#include "engine/format/written_value.h"

namespace zve {
namespace {

// Computed fields may use each other, and aggregates may nest; a chain longer than this has no use but to
// exhaust the stack.
constexpr int kLongestChain = 2000;
thread_local int chainLength = 0;

struct ChainLink {
    ChainLink() { ++chainLength; }
    ~ChainLink() { --chainLength; }
    ChainLink(const ChainLink&) = delete;
    ChainLink& operator=(const ChainLink&) = delete;
};

bool accepts(char letter, const Value& value) {
    switch (letter) {
        case 's':
            return std::holds_alternative<std::string>(value);
        case 'n':
            return toDouble(value).has_value();
        case 'd':
            return std::holds_alternative<Date>(value) || std::holds_alternative<DateTime>(value);
        case 't':
            return std::holds_alternative<Time>(value) || std::holds_alternative<DateTime>(value);
        default:
            return true;
    }
}

// A source may hand out a value of another type than it declared; such a call gives null.
bool accepts(const Function& function, std::span<const Value> arguments) {
    std::size_t given = 0;
    for (char letter : function.arguments) {
        if (letter == '?') continue;
        if (given == arguments.size()) break;
        const Value& value = arguments[given++];
        if (isNull(value) ? function.traits != Function::TakesNull : !accepts(letter, value)) return false;
    }
    return true;
}

Value moveDays(const Value& value, const Value& days) {
    const double distance = std::trunc(toDouble(days).value_or(NAN));
    if (!(std::fabs(distance) < 1e7)) return {};
    const auto* both = std::get_if<DateTime>(&value);
    const auto moved =
        dateFromDayNumber(dayNumber(both ? both->date : std::get<Date>(value)) + static_cast<long>(distance));
    if (!moved) return {};
    return both ? Value(DateTime{*moved, both->time}) : Value(*moved);
}

bool isMoment(const Value& value) {
    return accepts('d', value);
}

Value joinedTexts(const Value& left, const Value& right) {
    std::string result = displayText(left) + displayText(right);
    return result.size() > kLongestText ? Value() : Value(std::move(result));
}

// Who has no first name is still called by his last one. What only stands beside a missing value goes with
// it: no "Tel. " without a number, and no blank before a name. Words may have been about what follows, too: a
// fax number that stands alone reads as that of a telephone, so there is none.
Value join(const Value& left, const Value& right, std::uint32_t sides) {
    if (isNull(left) && isNull(right)) return {};
    if (isNull(left) && sides & (kRightIsFixed | kLeftSaysWords)) return {};
    if (isNull(right) && sides & kLeftIsFixed) return {};
    return joinedTexts(left, right);
}

Value plus(const Value& left, const Value& right) {
    if (isNull(left) || isNull(right)) return {};
    if (std::holds_alternative<std::string>(left) || std::holds_alternative<std::string>(right))
        return joinedTexts(left, right);
    if (isMoment(left)) return moveDays(left, right);
    if (isMoment(right)) return moveDays(right, left);
    return add(left, right);
}

Value minus(const Value& left, const Value& right) {
    if (!isMoment(left)) return subtract(left, right);
    if (!isMoment(right)) return moveDays(left, negate(right));
    const auto day = [](const Value& value) {
        const auto* both = std::get_if<DateTime>(&value);
        return dayNumber(both ? both->date : std::get<Date>(value));
    };
    return std::int64_t{day(left) - day(right)};
}

Value power(const Value& left, const Value& right) {
    const auto base = toDouble(left);
    const auto exponent = toDouble(right);
    const double result = base && exponent ? std::pow(*base, *exponent) : NAN;
    return std::isfinite(result) ? Value(result) : Value();
}

Value compared(Op op, const Value& left, const Value& right) {
    const auto order = compareResults(left, right);
    if (!order) return {};
    switch (op) {
        case Op::Equal:
            return *order == 0;
        case Op::NotEqual:
            return *order != 0;
        case Op::Less:
            return *order < 0;
        case Op::LessEqual:
            return *order <= 0;
        case Op::Greater:
            return *order > 0;
        default:
            return *order >= 0;
    }
}

Value like(const Value& left, const Value& right) {
    const auto* text = std::get_if<std::string>(&left);
    const auto* pattern = std::get_if<std::string>(&right);
    return text && pattern ? Value(isLike(*text, *pattern)) : Value();
}

Value isAmong(const Value& value, std::span<const Value> items) {
    if (isNull(value)) return {};
    const auto matches = [&](const Value& item) {
        return compareResults(value, item) == std::strong_ordering::equal;
    };
    return std::any_of(items.begin(), items.end(), [&](const Value& item) {
        const auto* list = std::get_if<List>(&item);
        if (!list) return matches(item);
        return *list && std::any_of((*list)->items.begin(), (*list)->items.end(), matches);
    });
}

bool is(const Value& value, bool wanted) {
    const auto* flag = std::get_if<bool>(&value);
    return flag && *flag == wanted;
}

Value calculate(Op op, const Value& left, const Value& right) {
    switch (op) {
        case Op::Plus:
            return plus(left, right);
        case Op::Minus:
            return minus(left, right);
        case Op::Multiply:
            return multiply(left, right);
        case Op::Divide:
            return divide(left, right);
        case Op::Power:
            return power(left, right);
        case Op::Like:
            return like(left, right);
        case Op::And:  // the left side is true or null
            return is(right, false) || is(left, true) ? right : Value();
        case Op::Or:  // the left side is false or null
            return is(right, true) || is(left, false) ? right : Value();
        default:
            return compared(op, left, right);
    }
}

// Whether what is added up of a row stays the same when rows arrive behind it: it looks at nothing but the
// row.
bool staysWithRow(const Program& program, const AggregateCall& call) {
    return std::all_of(
        program.code.begin() + call.begin, program.code.begin() + call.end, [&](const Instruction& step) {
            if (step.op == Op::Aggregate) return false;
            if (step.op == Op::Call) return step.b > 0;
            return step.op != Op::Reference || program.references[step.a].kind != Reference::Kind::Computed;
        });
}

}  // namespace

// What an aggregate has gathered from the first row of its range on.
struct Evaluator::Total {
    explicit Total(AggregateKind kind) : accumulator(kind) {}
    Accumulator accumulator;
    std::optional<long> last;  // the row that it took last
    Value result;
};

struct Evaluator::Run {
    Evaluator& self;
    const Program& program;
    std::vector<Value>& stack;

    Value take() {
        Value value = std::move(stack.back());
        stack.pop_back();
        return value;
    }

    Value execute(std::size_t at, long row) {
        while (true) {
            const Instruction& step = program.code[at++];
            switch (step.op) {
                case Op::Constant:
                    stack.push_back(program.constants[step.a]);
                    break;
                case Op::Reference: {
                    const Reference& reference = program.references[step.a];
                    Value value = self.rows_->value(reference, row);
                    const bool isColumn = reference.kind == Reference::Kind::Column;
                    stack.push_back(isColumn && isStray(value, reference.type) ? Value() : std::move(value));
                    break;
                }
                case Op::Call:
                    call(step, row);
                    break;
                case Op::Aggregate:
                    stack.push_back(aggregate(step.a, row));
                    at = program.aggregates[step.a].end;
                    break;
                case Op::End:
                    return take();
                case Op::Convert: {
                    Value& value = stack[stack.size() - 1 - step.b];
                    if (const auto* text = std::get_if<std::string>(&value))
                        value = parseValue(std::string(*text), static_cast<Type>(step.a));
                    break;
                }
                case Op::Join: {
                    const Value right = take();
                    stack.back() = join(stack.back(), right, step.a);
                    break;
                }
                case Op::Negate:
                    stack.back() = negate(stack.back());
                    break;
                case Op::Not:
                    if (const auto* flag = std::get_if<bool>(&stack.back())) stack.back() = !*flag;
                    break;
                case Op::In: {
                    const std::span items(stack.end() - step.a, stack.end());
                    Value found = isAmong(stack[stack.size() - step.a - 1], items);
                    stack.resize(stack.size() - step.a);
                    stack.back() = std::move(found);
                    break;
                }
                case Op::SkipIfFalse:
                    if (is(stack.back(), false)) at = step.a;
                    break;
                case Op::SkipIfTrue:
                    if (is(stack.back(), true)) at = step.a;
                    break;
                case Op::Jump:
                    at = step.a;
                    break;
                case Op::JumpUnlessTrue:
                    if (!self.rows_->isChosen(is(take(), true))) at = step.a;
                    break;
                case Op::Duplicate:
                    stack.push_back(Value(stack.back()));
                    break;
                case Op::Drop:
                    stack.pop_back();
                    break;
                default: {
                    const Value right = take();
                    stack.back() = calculate(step.op, stack.back(), right);
                }
            }
        }
    }

    void call(const Instruction& step, long row) {
        const Function& function = functions()[step.a];
        const std::span<const Value> arguments(stack.end() - step.b, stack.end());
        Value result;
        if (accepts(function, arguments)) result = function.call({*self.rows_, row, arguments});
        stack.resize(stack.size() - step.b);
        stack.push_back(std::move(result));
    }

    RowRange rowsOf(const AggregateCall& call, long row) const {
        const long count = self.rows_->rowCount();
        RowRange range{1, count};
        if (call.range == AggregateRange::Group) range = self.rows_->groupRows(call.group, row);
        if (call.range == AggregateRange::Page) range = self.rows_->pageRows(row);
        return {std::max(range.first, 1L), std::min(range.last, count)};
    }

    Value aggregate(std::uint32_t index, long row) {
        const AggregateCall& call = program.aggregates[index];
        const RowRange range = rowsOf(call, row);
        Total& total = self.aggregates_[index].try_emplace(range.first, call.kind).first->second;
        if (total.last == range.last) return total.result;
        if (total.last > range.last) total = Total(call.kind);  // a page ends earlier than was thought
        if (chainLength >= kLongestChain) return {};
        const ChainLink link;
        const long next = total.last ? std::max(range.first, *total.last + 1) : range.first;
        const bool addsSubtotals = call.range != AggregateRange::Page && call.subtotalOf > call.group;
        const auto lastAlike = [&](long each) {
            return addsSubtotals ? std::max(each, self.rows_->groupRows(call.subtotalOf, each).last) : each;
        };
        for (long each = next; each <= range.last; each = lastAlike(each) + 1)
            total.accumulator.add(execute(call.begin, each));
        total.last = range.last;
        return total.result = total.accumulator.result();
    }
};

Evaluator::Evaluator(Expression expression, const RowSource& rows)
    : program_(std::move(expression.program_)), rows_(&rows), aggregates_(program_->aggregates.size()) {}

Evaluator::~Evaluator() = default;
Evaluator::Evaluator(Evaluator&&) noexcept = default;

Type Evaluator::type() const {
    return program_->type;
}

Value Evaluator::evaluate(long row) {
    if (lastRow_ == row) return lastValue_;
    if (busy_ || chainLength >= kLongestChain) return {};
    struct Guard {
        Evaluator& self;
        explicit Guard(Evaluator& evaluator) : self(evaluator) { self.busy_ = true; }
        ~Guard() {
            self.busy_ = false;
            self.stack_.clear();
        }
        ChainLink link;
    } guard(*this);
    Value value = Run{*this, *program_, stack_}.execute(0, row);
    if (!program_->changesByItself) {
        lastRow_ = row;
        lastValue_ = value;
    }
    return value;
}

bool Evaluator::isTrue(long row) {
    return is(evaluate(row), true);
}

void Evaluator::rowsAdded() {
    lastRow_.reset();
    for (std::size_t i = 0; i < aggregates_.size(); ++i)
        if (!staysWithRow(*program_, program_->aggregates[i])) aggregates_[i].clear();
}

void Evaluator::rowsChanged() {
    lastRow_.reset();
    for (auto& results : aggregates_) results.clear();
}

}  // namespace zve
