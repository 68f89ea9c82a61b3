#include "engine/expression/expression.h"

#include "ascii/ascii.h"
#include "engine/expression/functions.h"
#include "engine/expression/parser.h"
#include "engine/format/calendar.h"

namespace zve {
namespace {

std::string pieceOf(const Lexer& lexer) {
    const Token& token = lexer.current();
    return quotedForMessage(lexer.text().substr(token.begin, token.end - token.begin));
}

}  // namespace

RowRange RowSource::groupRows(int, long) const {
    return {1, rowCount()};
}
RowRange RowSource::pageRows(long) const {
    return {1, rowCount()};
}
PagePosition RowSource::pagePosition(long) const {
    return {};
}
std::string RowSource::editText() const {
    return {};
}
DateTime RowSource::now() const {
    return currentDateTime();
}

Type Expression::type() const {
    return program_->type;
}
const std::vector<Reference>& Expression::references() const {
    return program_->references;
}
bool Expression::hasTotals() const {
    return !program_->aggregates.empty();
}
bool Expression::dependsOnAll() const {
    return hasTotals() || program_->countsRows;
}
int Expression::subtotalOf() const {
    return program_->subtotalOf;
}

bool Expression::isCallOf(std::string_view function) const {
    constexpr std::size_t kEnd = 1;
    const std::size_t end = program_->callEnd;
    return end && end + kEnd == program_->code.size() &&
           functions()[program_->code[end - 1].a].name == function;
}

std::optional<Expression> Expression::compile(std::string_view text, const Scope& scope, std::string& error,
                                              Purpose purpose) {
    try {
        Lexer lexer(text);
        auto program = std::make_shared<Program>(Parser(lexer, scope).parse());
        lexer.refuseDecimalComma();
        if (lexer.current().kind != Token::Kind::End)
            throw ExpressionError{pieceOf(lexer) + " is not expected here."};
        if (purpose == Purpose::Condition && program->type != Type::Boolean && program->type != Type::None)
            throw ExpressionError{"The expression must be a condition that is true or false."};
        return Expression(std::move(program));
    } catch (const ExpressionError& problem) {
        error = problem.message;
        return std::nullopt;
    }
}

std::optional<std::vector<Expression::ListItem>> Expression::compileList(std::string_view text,
                                                                         const Scope& scope,
                                                                         std::string& error) {
    std::vector<ListItem> items;
    try {
        Lexer lexer(text);
        std::size_t begin = 0;
        while (true) {
            Expression expression(std::make_shared<Program>(Parser(lexer, scope).parse()));
            const Token& behind = lexer.current();
            const bool atEnd = behind.kind == Token::Kind::End;
            if (!atEnd && !behind.is(",")) throw ExpressionError{pieceOf(lexer) + " is not expected here."};
            const std::string_view item = ascii::trimmed(text.substr(begin, behind.begin - begin));
            items.push_back({std::string(item), std::move(expression)});
            if (atEnd) return items;
            begin = behind.end;
            lexer.next();
        }
    } catch (const ExpressionError& problem) {
        error = problem.message;
        return std::nullopt;
    }
}

bool isCommentedOut(std::string_view text) {
    try {
        return Lexer(text).current().kind == Token::Kind::End;
    } catch (const ExpressionError&) {
        return false;
    }
}

}  // namespace zve
