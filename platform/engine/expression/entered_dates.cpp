#include "engine/expression/entered_dates.h"

#include <algorithm>
#include <functional>

#include "ascii/ascii.h"
#include "engine/expression/functions.h"
#include "engine/expression/parser.h"
#include "engine/format/written_value.h"

namespace zve {
namespace {

std::vector<ReadText> readTextsOf(std::string_view text, const Scope& scope) {
    std::vector<ReadText> all;
    Lexer lexer(text);
    while (true) {
        const Program program = Parser(lexer, scope).parse();
        all.insert(all.end(), program.readTexts.begin(), program.readTexts.end());
        if (!lexer.current().is(",")) return all;
        lexer.next();
    }
}

std::string ownMoment(const std::string& written, Type type) {
    const Value value = writtenValue(written, type);
    if (isNull(value))
        throw ExpressionError{quotedForMessage(written) + " is not " + std::string(typeName(type)) + '.' +
                              std::string(faultOfDate(written, type))};
    const auto day = type == Type::DateTime ? writtenDay(written) : std::nullopt;
    return plainText(day ? Value(*day) : value);
}

}  // namespace

std::optional<std::string> withOwnMoments(const std::string& text, const Scope& scope, std::string& error) {
    try {
        std::vector<ReadText> texts = readTextsOf(text, scope);
        std::ranges::sort(texts, std::greater(), &ReadText::begin);  // the last one moves no other
        std::string own = text;
        for (const auto& [begin, type] : texts) {
            const Token written = Lexer(std::string_view(text).substr(begin)).current();
            const std::string moment = ownMoment(std::get<std::string>(written.value), type);
            // Quotes need no blank beside a word, as in "in'12/31/2010'".
            const bool isBehindWord = begin > 0 && continuesName(text[begin - 1]);
            const bool isBeforeWord = continuesName(text.c_str()[begin + written.end]);
            own.replace(begin, written.end, (isBehindWord ? " " : "") + moment + (isBeforeWord ? " " : ""));
        }
        return own;
    } catch (const ExpressionError& problem) {
        error = problem.message;
        return std::nullopt;
    }
}

std::string withWholeDays(const std::string& filter, std::string_view former, const Scope& scope) {
    Lexer lexer(filter);
    std::vector<TimedDay> days = Parser(lexer, scope).parse().timedDays;
    std::ranges::sort(days, std::greater(), &TimedDay::begin);  // the last one moves no other
    std::string whole = filter;
    const std::string_view text(filter);
    for (const TimedDay& day : days) {
        const auto comparison = text.substr(day.comparisonBegin, day.comparisonEnd - day.comparisonBegin);
        if (former.find(ascii::trimmed(comparison)) != former.npos) continue;
        const std::string_view timed = ascii::trimmed(text.substr(day.begin, day.end - day.begin));
        whole.replace(day.begin, timed.size(), "date(" + std::string(timed) + ')');
    }
    return whole;
}

}  // namespace zve
