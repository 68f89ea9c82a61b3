#include "engine/expression/parser.h"

#include <algorithm>
#include <array>
#include <span>

#include "ascii/ascii.h"
#include "ascii/utf8.h"
#include "engine/property/letter_case.h"
#include "engine/property/letters.h"

namespace zve {
namespace {

constexpr int kDeepest = 200;

struct Binary {
    std::string_view symbol;
    int strength;
    Op op;
};

constexpr int kNotStrength = 3;
constexpr int kComparison = 4;
constexpr int kPower = 7;
constexpr Binary kBinaries[] = {
    {"or", 1, Op::Or},
    {"and", 2, Op::And},
    {"=", kComparison, Op::Equal},
    {"<>", kComparison, Op::NotEqual},
    {"<", kComparison, Op::Less},
    {"<=", kComparison, Op::LessEqual},
    {">", kComparison, Op::Greater},
    {">=", kComparison, Op::GreaterEqual},
    {"like", kComparison, Op::Like},
    {"in", kComparison, Op::In},
    {"not", kComparison, Op::Not},  // "not in" and "not like"
    {"+", 5, Op::Plus},
    {"-", 5, Op::Minus},
    {"*", 6, Op::Multiply},
    {"/", 6, Op::Divide},
    {"^", kPower, Op::Power},
};

const Binary* findBinary(const Token& token) {
    const auto found = std::find_if(std::begin(kBinaries), std::end(kBinaries),
                                    [&](const Binary& b) { return token.is(b.symbol); });
    return found == std::end(kBinaries) ? nullptr : found;
}

bool isReserved(std::string_view word) {
    constexpr std::array<std::string_view, 5> kWords = {"and", "or", "not", "like", "in"};
    return std::find(kWords.begin(), kWords.end(), word) != kWords.end();
}

bool isMoment(Type type) {
    return type == Type::Date || type == Type::DateTime;
}
bool isDateOrTime(Type type) {
    return isMoment(type) || type == Type::Time;
}
bool isUnknown(Type type) {
    return type == Type::None;
}
bool isText(Type type) {
    return type == Type::String;
}

bool accepts(char letter, Type type) {
    if (isUnknown(type) || letter == 'x') return true;
    if (letter == 's') return isText(type);
    if (letter == 'n') return isNumeric(type);
    if (letter == 'd') return isMoment(type);
    return type == Type::Time || type == Type::DateTime;
}

bool accepts(const Function& function, const std::vector<Type>& types) {
    std::size_t given = 0;
    bool optional = false;
    for (char letter : function.arguments) {
        if (letter == '?') {
            optional = true;
        } else if (given == types.size()) {
            return optional;
        } else if (!accepts(letter, types[given++])) {
            return false;
        }
    }
    return given == types.size();
}

Type arithmeticType(Op op, Type left, Type right) {
    const auto both = [&](auto test) { return test(left) && test(right); };
    const auto isWhole = [](Type type) { return type == Type::Long || type == Type::UnsignedLong; };
    const auto isExact = [&](Type type) { return isWhole(type) || type == Type::Decimal; };
    if (both(isWhole) && op != Op::Divide) return Type::Long;
    if (both(isExact) && !both(isWhole)) return Type::Decimal;
    return Type::Number;
}

Type resultType(Op op, Type left, Type right) {
    if (op == Op::Plus && (isText(left) || isText(right))) return Type::String;
    if (isMoment(left) && isMoment(right)) return Type::Long;
    if (isMoment(left) || isMoment(right)) return isMoment(left) ? left : right;
    if (isUnknown(left) || isUnknown(right))
        return op == Op::Plus || op == Op::Minus ? Type::None : Type::Number;
    return op == Op::Power ? Type::Number : arithmeticType(op, left, right);
}

bool hasWords(std::string_view text) {
    while (!text.empty())
        if (const char32_t character = ascii::readCharacter(text);
            isLetter(character) || digitOf(character) >= 0)
            return true;
    return false;
}

}  // namespace

std::string_view typeName(Type type) {
    if (isNumeric(type)) return "a number";
    switch (type) {
        case Type::String:
            return "a text";
        case Type::Date:
            return "a date";
        case Type::Time:
            return "a time";
        case Type::DateTime:
            return "a date and time";
        case Type::Boolean:
            return "a condition";
        default:
            return "a value";
    }
}

Program Parser::parse() {
    if (lexer_.current().kind == Token::Kind::End) throw ExpressionError{"An expression is missing."};
    program_.type = parseBinary(1);
    program_.subtotalOf = groupOfSubtotal(0);
    emit(Op::End);
    return std::move(program_);
}

bool Parser::take(std::string_view word) {
    if (!lexer_.current().is(word)) return false;
    lexer_.next();
    return true;
}

void Parser::expect(std::string_view symbol) {
    if (take(symbol)) return;
    lexer_.refuseDecimalComma();
    const Token& token = lexer_.current();
    const std::string wanted = "'" + std::string(symbol) + "' is missing";
    if (token.kind == Token::Kind::End) throw ExpressionError{wanted + " at the end."};
    throw ExpressionError{wanted + " before " +
                          quotedForMessage(lexer_.text().substr(token.begin, token.end - token.begin)) + "."};
}

std::uint32_t Parser::emit(Op op, std::size_t a, std::size_t b) {
    program_.code.push_back({op, static_cast<std::uint32_t>(a), static_cast<std::uint32_t>(b)});
    if (op == Op::Reference || op == Op::Aggregate) varyingEnd_ = program_.code.size();
    return static_cast<std::uint32_t>(program_.code.size() - 1);
}

void Parser::expectCondition(Type type, std::string_view where) const {
    if (type == Type::Boolean || isUnknown(type)) return;
    throw ExpressionError{"A condition must stand " + std::string(where) + ", not " +
                          std::string(typeName(type)) + "."};
}

Type Parser::commonType(Type left, Type right, std::string_view where) const {
    if (left == right || isUnknown(right)) return left;
    if (isUnknown(left)) return right;
    if (isNumeric(left) && isNumeric(right)) return arithmeticType(Op::Plus, left, right);
    throw ExpressionError{"The results of " + std::string(where) + " must be alike, not " +
                          std::string(typeName(left)) + " and " + std::string(typeName(right)) + "."};
}

Type Parser::parseBinary(int lowest) {
    if (++depth_ > kDeepest) throw ExpressionError{"The expression is nested too deeply."};
    const std::size_t begin = program_.code.size(), textBegin = lexer_.current().begin;
    Type left = parseUnary();
    bool leftSaysWords = saysWords(operandFrom(begin, left));
    for (const Binary* binary = findBinary(lexer_.current()); binary && binary->strength >= lowest;
         binary = findBinary(lexer_.current())) {
        const std::string symbol = lexer_.current().text;
        const std::size_t leftEnd = lexer_.current().begin;
        lexer_.next();
        if (binary->op == Op::And || binary->op == Op::Or) {
            left = parseLogic(left, binary->op == Op::And, binary->strength);
            continue;
        }
        const bool negated = binary->op == Op::Not;
        if (binary->op == Op::In || (negated && take("in"))) {
            left = parseIn(left, negated);
            continue;
        }
        if (negated) expect("like");
        const Op op = negated ? Op::Like : binary->op;
        const Operand before = operandFrom(begin, left);
        const bool leftIsFixed = isFixedFrom(begin);
        const std::size_t rightBegin = lexer_.current().begin;
        const Type right = parseBinary(binary->strength + 1);
        const Operand behind = operandFrom(before.end, right);
        noteTimedDay(op, {left, textBegin, leftEnd}, {right, rightBegin, lexer_.current().begin});
        checkBinary(negated ? "like" : symbol, left, right);
        if (binary->strength == kComparison && op != Op::Like) makeComparable(before, behind);
        left = binary->strength == kComparison ? Type::Boolean : resultType(op, left, right);
        if (op == Op::Plus && isText(left)) {
            emit(Op::Join, (leftIsFixed ? kLeftIsFixed : 0) |
                               (isFixedFrom(behind.begin) ? kRightIsFixed : 0) |
                               (leftSaysWords ? kLeftSaysWords : 0));
            leftSaysWords = leftSaysWords || saysWords(behind);
        } else {
            emit(op);
        }
        if (negated) emit(Op::Not);
    }
    --depth_;
    return left;
}

// More than what only separates values, such as a comma or the end of a line.
bool Parser::saysWords(const Operand& operand) const {
    if (!isFixedFrom(operand.begin)) return false;
    const std::span steps(program_.code.begin() + static_cast<std::ptrdiff_t>(operand.begin),
                          operand.end - operand.begin);
    return std::ranges::any_of(steps, [&](const Instruction& step) {
        const auto* text =
            step.op == Op::Constant ? std::get_if<std::string>(&program_.constants[step.a]) : nullptr;
        return text && hasWords(*text);
    });
}

void Parser::checkBinary(const std::string& symbol, Type left, Type right) const {
    const auto fits = [&] {
        if (isUnknown(left) || isUnknown(right)) return true;
        if (symbol == "like") return isText(left) && isText(right);
        if (std::string_view("=<>").find(symbol[0]) != std::string_view::npos) {
            if (left == right || (isNumeric(left) && isNumeric(right)) || (isMoment(left) && isMoment(right)))
                return true;
            return (isText(left) && isDateOrTime(right)) || (isText(right) && isDateOrTime(left));
        }
        if (isNumeric(left) && isNumeric(right)) return true;
        if (symbol == "+")
            return isText(left) || isText(right) || (isMoment(left) && isNumeric(right)) ||
                   (isNumeric(left) && isMoment(right));
        return symbol == "-" && isMoment(left) && (isNumeric(right) || isMoment(right));
    };
    if (fits()) return;
    throw ExpressionError{"'" + symbol + "' cannot join " + std::string(typeName(left)) + " and " +
                          std::string(typeName(right)) + "."};
}

// A text compared with a date or time is read as one.
void Parser::makeComparable(const Operand& left, const Operand& right) {
    convert(left, right.type, 1);
    convert(right, left.type, 0);
}

void Parser::convert(const Operand& text, Type type, std::size_t below) {
    if (!isText(text.type) || isText(type) || isUnknown(type)) return;
    noteReadText(text, type);
    emit(Op::Convert, static_cast<std::size_t>(type), below);
}

void Parser::noteReadText(const Operand& text, Type type) {
    const Instruction& first = program_.code[text.begin];
    if (first.op == Op::Constant && text.end == text.begin + 1) program_.readTexts.push_back({first.b, type});
}

// From the day's midnight on "<" and ">=" mean the same with times and without.
void Parser::noteTimedDay(Op op, const Compared& left, const Compared& right) {
    const bool isLeft = left.type == Type::DateTime && right.type == Type::Date;
    const bool isRight = left.type == Type::Date && right.type == Type::DateTime;
    const bool matters =
        op == Op::Equal || op == Op::NotEqual ||
        (isLeft ? op == Op::LessEqual || op == Op::Greater : op == Op::GreaterEqual || op == Op::Less);
    if (!matters || !(isLeft || isRight)) return;
    const Compared& timed = isLeft ? left : right;
    program_.timedDays.push_back({timed.begin, timed.end, left.begin, right.end});
}

Type Parser::parseLogic(Type left, bool isAnd, int strength) {
    const std::string_view where = isAnd ? "on both sides of 'and'" : "on both sides of 'or'";
    expectCondition(left, where);
    const auto skip = emit(isAnd ? Op::SkipIfFalse : Op::SkipIfTrue);
    expectCondition(parseBinary(strength + 1), where);
    emit(isAnd ? Op::And : Op::Or);
    landHere(skip);
    return Type::Boolean;
}

Type Parser::parseIn(Type left, bool negated) {
    std::size_t count = 0;
    const auto item = [&] {
        const Token name = lexer_.current();
        const auto reference = name.kind == Token::Kind::Name ? scope_.findName(name.text) : std::nullopt;
        const std::size_t begin = program_.code.size();
        Type type = Type::None;
        if (reference && reference->isList) {
            lexer_.next();
            type = reference->type;
            emit(Op::Reference, program_.references.size());
            program_.references.push_back(*reference);
        } else {
            type = parseBinary(kComparison + 1);
        }
        checkBinary("=", left, type);
        convert(operandFrom(begin, type), left, 0);
        if (isText(left) && !isText(type) && !isUnknown(type))
            throw ExpressionError{"A text cannot be among " + std::string(typeName(type)) + "s."};
        ++count;
    };
    if (take("(")) {
        do item();
        while (take(","));
        expect(")");
    } else {
        item();
    }
    emit(Op::In, count);
    if (negated) emit(Op::Not);
    return Type::Boolean;
}

Type Parser::parseUnary() {
    if (take("-")) {
        const Type type = parseBinary(kPower);
        if (!isNumeric(type) && !isUnknown(type))
            throw ExpressionError{"'-' needs a number, not " + std::string(typeName(type)) + "."};
        emit(Op::Negate);
        return type;
    }
    if (take("+")) {
        const Type type = parseBinary(kPower);
        if (!isNumeric(type) && !isUnknown(type))
            throw ExpressionError{"'+' needs a number, not " + std::string(typeName(type)) + "."};
        return type;
    }
    if (take("not")) {
        expectCondition(parseBinary(kNotStrength), "after 'not'");
        emit(Op::Not);
        return Type::Boolean;
    }
    return parsePrimary();
}

Type Parser::parsePrimary() {
    const Token token = lexer_.current();
    switch (token.kind) {
        case Token::Kind::Constant:
            lexer_.next();
            emit(Op::Constant, program_.constants.size(), token.begin);
            program_.constants.push_back(token.value);
            return typeOf(token.value);
        case Token::Kind::Column: {
            const auto number = static_cast<int>(std::get<std::int64_t>(token.value));
            const std::string name = "#" + std::to_string(number);
            const auto reference = scope_.findColumn(number);
            if (!reference) failUnknown(name, "There is no column " + name + ".");
            lexer_.next();
            return pushReference(*reference, name);
        }
        case Token::Kind::Name:
            return parseName();
        case Token::Kind::End:
            throw ExpressionError{"The expression ends too early."};
        default:
            break;
    }
    if (!take("(")) throw ExpressionError{"A value is missing before " + quotedForMessage(token.text) + "."};
    const Type type = parseBinary(1);
    expect(")");
    return type;
}

Type Parser::parseName() {
    const std::string name = lexer_.current().text;
    if (isReserved(name)) throw ExpressionError{"A value is missing before " + quotedForMessage(name) + "."};
    const bool isCall = lexer_.following() == '(';
    lexer_.next();
    if (isCall) return parseCall(name);
    const auto reference = scope_.findName(name);
    if (!reference) failUnknown(name, quotedForMessage(name) + " is no column, computed field or argument.");
    return pushReference(*reference, name);
}

void Parser::failUnknown(std::string_view name, std::string otherwise) const {
    const std::string problem = scope_.problemWith(name);
    throw ExpressionError{problem.empty() ? std::move(otherwise) : problem};
}

Type Parser::pushReference(const Reference& reference, std::string_view name) {
    if (reference.type == Type::Blob)
        throw ExpressionError{quotedForMessage(name) +
                              " holds a large object and cannot be used in an expression."};
    if (reference.isList)
        throw ExpressionError{quotedForMessage(name) +
                              " holds several values and can only stand after 'in'."};
    emit(Op::Reference, program_.references.size());
    program_.references.push_back(reference);
    return reference.type == Type::Timestamp ? Type::String : reference.type;
}

Type Parser::parseCall(const std::string& name) {
    expect("(");
    if (name == "if") return parseIf();
    if (name == "case") return parseCase();
    for (const AggregateFunction& aggregate : aggregateFunctions())
        if (aggregate.name == name) return parseAggregate(aggregate);

    const auto all = functions();
    const auto isNamed = [&](const Function& function) { return sameName(function.name, name); };
    const auto first = std::find_if(all.begin(), all.end(), isNamed);
    if (first == all.end()) throw ExpressionError{"There is no function " + quotedForMessage(name) + "."};
    const std::size_t begin = program_.code.size();
    std::vector<Type> types;
    if (!take(")")) {
        do types.push_back(parseBinary(1));
        while (take(","));
        expect(")");
    }
    const auto function =
        std::find_if(first, all.end(), [&](const Function& f) { return isNamed(f) && accepts(f, types); });
    if (function == all.end())
        throw ExpressionError{"The arguments do not fit " + std::string(first->name) + "(" +
                              std::string(first->hint) + ")."};
    if (function->arguments == "s" && isDateOrTime(function->result) && !isBlankText(begin))
        noteReadText(operandFrom(begin, types.front()), function->result);
    emit(Op::Call, static_cast<std::size_t>(function - all.begin()), types.size());
    if (begin == 0) program_.callEnd = program_.code.size();
    program_.changesByItself |= function->traits == Function::ChangesByItself;
    program_.countsRows |= function->traits == Function::CountsRows;
    return function->result == Type::None ? types.front() : function->result;
}

// As in date('') and date('00/00/0000'), which are no dates on purpose.
bool Parser::isBlankText(std::size_t begin) const {
    const Instruction& first = program_.code[begin];
    const auto* text =
        first.op == Op::Constant ? std::get_if<std::string>(&program_.constants[first.a]) : nullptr;
    return text && text->find_first_not_of(" 0/-.") == text->npos;
}

Type Parser::parseIf() {
    expectCondition(parseBinary(1), "first in if()");
    expect(",");
    const auto otherwise = emit(Op::JumpUnlessTrue);
    const Type first = parseBinary(1);
    expect(",");
    const auto end = emit(Op::Jump);
    landHere(otherwise);
    const Type second = parseBinary(1);
    expect(")");
    landHere(end);
    return commonType(first, second, "if()");
}

// case(value when a, b then result ... else result)
Type Parser::parseCase() {
    const Type subject = parseBinary(1);
    Type result = Type::None;
    std::vector<std::uint32_t> ends;
    if (!lexer_.current().is("when")) expect("when");
    while (take("when")) {
        emit(Op::Duplicate);
        std::size_t count = 0;
        do {
            const std::size_t begin = program_.code.size();
            const Type value = parseBinary(1);
            checkBinary("=", subject, value);
            convert(operandFrom(begin, value), subject, 0);
            ++count;
        } while (take(","));
        emit(Op::In, count);
        const auto next = emit(Op::JumpUnlessTrue);
        expect("then");
        emit(Op::Drop);
        result = commonType(result, parseBinary(1), "case()");
        ends.push_back(emit(Op::Jump));
        landHere(next);
    }
    emit(Op::Drop);
    if (take("else")) {
        result = commonType(result, parseBinary(1), "case()");
    } else {
        emit(Op::Constant, program_.constants.size());
        program_.constants.emplace_back();
    }
    expect(")");
    for (auto end : ends) landHere(end);
    return result;
}

Type Parser::parseAggregate(const AggregateFunction& function) {
    const std::size_t index = program_.aggregates.size();
    program_.aggregates.push_back({function.kind});
    emit(Op::Aggregate, index);
    const auto begin = static_cast<std::uint32_t>(program_.code.size());
    const Type type = parseBinary(1);
    if (function.numbersOnly && !isNumeric(type) && !isUnknown(type))
        throw ExpressionError{std::string(function.name) + "() needs numbers, not " +
                              std::string(typeName(type)) + "."};
    const int subtotalOf = groupOfSubtotal(begin);
    emit(Op::End);
    AggregateCall& call = program_.aggregates[index];
    call.subtotalOf = subtotalOf;
    call.begin = begin;
    call.end = static_cast<std::uint32_t>(program_.code.size());
    if (take("for")) parseRange(call);
    expect(")");
    switch (function.kind) {
        case AggregateKind::Count:
            return Type::Long;
        case AggregateKind::Average:
        case AggregateKind::Median:
            return type == Type::Decimal ? Type::Decimal : Type::Number;
        case AggregateKind::Deviation:
        case AggregateKind::PopulationDeviation:
        case AggregateKind::Variance:
        case AggregateKind::PopulationVariance:
            return Type::Number;
        case AggregateKind::Sum:
        case AggregateKind::First:
        case AggregateKind::Last:
        case AggregateKind::Minimum:
        case AggregateKind::Maximum:
        case AggregateKind::Mode:
            return type;
    }
    return Type::None;
}

// 0 when what begins there is more than a subtotal, or none.
int Parser::groupOfSubtotal(std::size_t begin) const {
    const Instruction& first = program_.code[begin];
    const std::size_t end = program_.code.size();
    if (first.op == Op::Reference && end == begin + 1) return program_.references[first.a].subtotalOf;
    const bool isAggregate = first.op == Op::Aggregate && end == program_.aggregates[first.a].end;
    return isAggregate ? program_.aggregates[first.a].group : 0;
}

void Parser::parseRange(AggregateCall& call) {
    if (take("all") || take("crosstab") || take("graph")) return;
    if (take("page")) {
        call.range = AggregateRange::Page;
        program_.changesByItself = true;
        return;
    }
    if (!take("group"))
        throw ExpressionError{"'for' needs all, page, group with its number, crosstab or graph."};
    const Token number = lexer_.current();
    const auto* level = std::get_if<std::int64_t>(&number.value);
    if (number.kind != Token::Kind::Constant || !level)
        throw ExpressionError{"'for group' needs the group's number."};
    if (*level < 1 || *level > scope_.groupCount())
        throw ExpressionError{"There is no group " + std::to_string(*level) + "."};
    call.range = AggregateRange::Group;
    call.group = static_cast<int>(*level);
    lexer_.next();
}

}  // namespace zve
