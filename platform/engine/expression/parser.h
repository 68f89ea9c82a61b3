// Which expressions are valid, and what people are told of one that isn't: reads an expression, checks its
// types and writes its program in one pass.
#pragma once

#include <string_view>
#include <vector>

#include "engine/expression/lexer.h"
#include "engine/expression/program.h"

namespace zve {

std::string_view typeName(Type type);  // for messages, with its article

class Parser {
  public:
    Parser(Lexer& lexer, const Scope& scope) : lexer_(lexer), scope_(scope) {}

    // Stops behind the expression. Throws ExpressionError.
    Program parse();

  private:
    Type parseBinary(int lowest);
    Type parseUnary();
    Type parsePrimary();
    Type parseName();
    Type parseCall(const std::string& name);
    Type parseIf();
    Type parseCase();
    Type parseAggregate(const AggregateFunction& function);
    void parseRange(AggregateCall& call);
    int groupOfSubtotal(std::size_t begin) const;
    Type parseIn(Type left, bool negated);
    Type parseLogic(Type left, bool isAnd, int strength);
    [[noreturn]] void failUnknown(std::string_view name, std::string otherwise) const;
    Type pushReference(const Reference& reference, std::string_view name);

    void checkBinary(const std::string& symbol, Type left, Type right) const;
    // The instructions of one value.
    struct Operand {
        Type type = Type::None;
        std::size_t begin = 0;
        std::size_t end = 0;
    };
    Operand operandFrom(std::size_t begin, Type type) const { return {type, begin, program_.code.size()}; }
    void makeComparable(const Operand& left, const Operand& right);
    bool isFixedFrom(std::size_t begin) const { return varyingEnd_ <= begin; }
    bool saysWords(const Operand& operand) const;
    void convert(const Operand& text, Type type, std::size_t below);
    void noteReadText(const Operand& text, Type type);
    struct Compared {
        Type type = Type::None;
        std::size_t begin = 0;  // in the text
        std::size_t end = 0;
    };
    void noteTimedDay(Op op, const Compared& left, const Compared& right);
    bool isBlankText(std::size_t begin) const;
    void expectCondition(Type type, std::string_view where) const;
    Type commonType(Type left, Type right, std::string_view where) const;

    bool take(std::string_view word);
    void expect(std::string_view symbol);
    std::uint32_t emit(Op op, std::size_t a = 0, std::size_t b = 0);
    void landHere(std::uint32_t jump) {
        program_.code[jump].a = static_cast<std::uint32_t>(program_.code.size());
    }

    Lexer& lexer_;
    const Scope& scope_;
    Program program_;
    std::size_t varyingEnd_ = 0;  // behind the last step whose value is another one in each row
    int depth_ = 0;
};

}  // namespace zve
