// Mutates valid expressions for a short while. EXPRESSION_FUZZ_SECONDS makes it run longer, and
// EXPRESSION_FUZZ_SEED starts it elsewhere.

#include <gtest/gtest.h>

#include <array>
#include <chrono>
#include <cstdlib>
#include <random>

#include "engine/format/display_format.h"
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

class Mutator {
  public:
    explicit Mutator(unsigned seed) : random_(seed) {}

    std::string next() {
        std::string text = seed();
        for (std::size_t i = pick(6); i > 0; --i) mutate(text);
        return text;
    }

  private:
    std::size_t pick(std::size_t count) { return random_() % count; }
    std::string seed() { return kSeeds[pick(kSeeds.size())]; }

    void mutate(std::string& text) {
        constexpr std::string_view kCharacters = "()'\"~#,;+-*/^=<>.:[]@%0123456789eE \\\xC3\xBC\xFF";
        const std::size_t at = pick(text.size() + 1);
        const std::size_t length = pick(12);
        const std::string other = seed();
        switch (pick(5)) {
            case 0:
                text.insert(at, 1, kCharacters[pick(kCharacters.size())]);
                break;
            case 1:
                text.erase(at, length);
                break;
            case 2:
                text.insert(at, other.substr(pick(other.size()), length));
                break;
            case 3:
                if (at < text.size()) text[at] = kCharacters[pick(kCharacters.size())];
                break;
            default:
                text.insert(at, std::string(1 + pick(30), kCharacters[pick(kCharacters.size())]));
        }
    }

    std::mt19937 random_;
};

double setting(const char* name, double otherwise) {
    const char* text = std::getenv(name);
    return text ? std::atof(text) : otherwise;
}

}  // namespace

TEST(ExpressionFuzz, EveryTextEndsInAValueOrAMessage) {
    const Employees rows;
    Mutator mutator(static_cast<unsigned>(setting("EXPRESSION_FUZZ_SEED", 1)));
    const auto end = std::chrono::steady_clock::now() +
                     std::chrono::duration<double>(setting("EXPRESSION_FUZZ_SECONDS", 0.5));
    std::size_t valid = 0;
    while (std::chrono::steady_clock::now() < end) {
        const std::string text = mutator.next();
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
            show(value, text);
        }
    }
    EXPECT_GT(valid, 0U);
}
