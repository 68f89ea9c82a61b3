// Damages valid expressions. EXPRESSION_FUZZ_ROUNDS makes it run longer, and EXPRESSION_FUZZ_SEED starts it
// elsewhere.
#include <gtest/gtest.h>

#include <array>

#include "engine/format/display_format.h"
#include "tests/damage.h"
#include "tests/engine/expression_rows.h"

using namespace expression_test;

namespace {

constexpr std::array kSeeds = {
    "if(salary > 5000, 255, rgb(1, 2, 3)) + id ^ 2",
    "sum(salary for group 1) / count(id for all) * 100.00",
    "'Page ' + page() + ' of ' + string(pageCount(), '#,##0.00;[RED]-#,##0')",
    "case(name when 'Ann', 'Bob' then hired + 5 when 'x' then 2024-02-29 else relativeDate(today(), -1e9))",
    "name like '%n_' and not id in (wanted, 2, -3) or isNull(#3)",
    "mid(upper(name), pos(name, 'ö'), len(name) - 1) + replace(name, 'n', \"~~~\"\")",
    "string(datetime('10/11/12 5:6:7'), 'dddd d mmm yyyy hh:mm:ss:fff am/pm') + string(hired, '[date]')",
    "round(rate / 3, id) + truncate(salary, -2) + mod(id, salary) + sqrt(-1) + exp(1e9)",
    "median(salary) + stdev(rate for page) + mode(id) - var(id for crosstab) /* note */",
    "relativeTime(10:30, 99999) < 23:59:59.5 and hired - 2024-01-01 >= daysAfter(hired, today())",
    "string(id, '00.00E+00') + string(name, '@@-@') + string(-salary, \"(#,##0.###%);'a'\")",
    "9223372036854775807 * 9223372036854775807 - 999999999999999999.9 * 0.000000000000000001 / 3",
};

constexpr std::string_view kPieces[] = {
    "(",         ")",   "'",  "\"",       "~",   "#9",        ",",       ";",    "^",    " / 0",   "<=",
    ".",         ":",   "[",  "@",        "%",   "1e999",     "\\",      "ü",    "\xC3", "\xFF",   " in ",
    " for all)", "if(", "/*", "((((((((", "---", "999999999", "name + ", "null", "#1 ",  "wanted", "sum(id"};

TEST(ExpressionFuzz, EveryTextEndsInAValueOrAMessage) {
    const Employees rows;
    Damage random(setting("EXPRESSION_FUZZ_SEED", 1), kPieces);
    std::size_t valid = 0;
    for (unsigned round = setting("EXPRESSION_FUZZ_ROUNDS", 10'000); round > 0; --round) {
        std::string text = random.oneOf(kSeeds);
        for (std::size_t changes = random.below(6); changes > 0; --changes) random.damage(text);
        SCOPED_TRACE(text);
        std::string error;
        const auto expression = Expression::compile(text, rows, error);
        ASSERT_EQ(expression.has_value(), error.empty());
        if (!expression) continue;
        ++valid;
        Evaluator evaluator(*expression, rows);
        for (long row = 1; row <= rows.rowCount(); ++row) {
            const Value value = evaluator.evaluate(row);
            const Type declared = expression->type();
            const Type found = typeOf(value);
            ASSERT_TRUE(isNull(value) || declared == found || (isNumeric(declared) && isNumeric(found)))
                << static_cast<int>(declared) << " but " << static_cast<int>(found);
            show(value, text, typeOf(value));
        }
    }
    EXPECT_GT(valid, 0U);
}

}  // namespace
